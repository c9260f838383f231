#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/home/home.h"
#include "client/menu/player.h"
#include "client/settings/internal.h"
#include "engine/console.h"
#include "engine/files.h"
#include "engine/platform.h"

// How the game plays: the rows of the fourth screen.

using namespace Settings;

namespace {

SettingsItem toggle(std::string_view name, const std::string& option) {
    return showing(get_option(option), toggleRow(name, option));
}
SettingsItem choice(std::string_view name, const std::string& option, std::vector<Choice> choices) {
    return selecting(get_option(option), choiceRow(name, option, std::move(choices)));
}
SettingsItem keyRow(std::string_view name, const std::string& option) {
    return {.name = tr(name),
            .type = SettingControlType::INPUT,
            .systemname = option,
            .val = double(get_option(option)),
            .hidden = is_mobile(),
            .inputspecial = true};
}

// ---- The language

void chooseLanguage(const std::string& name) {
    set_language(name);
    MVMenu::GetTranslation(get_language());
    SetMacResolution();
    save_custom_config();
    reload_graphics();
    rebuildMenu();
    settingsApplyActivate();
}

// ---- Playing

SettingsItem hotkeysRow() {
    return {.name = tr("MAINMENUHOTKEYSNAME"),
            .type = SettingControlType::BUTTON,
            .hidden = is_mobile(),
            .action = [](int) { MVMenu::showHotkeys(); },
            .text = tr("PRESSTOSHOW")};
}

std::vector<SettingsItem> gameplayRows() {
    const std::string &left = tr("SETTINGSMOUSEBUTTONS1"), &right = tr("SETTINGSMOUSEBUTTONS2"),
                      &both = tr("SETTINGSMOUSEBUTTONS0");
    return {hotkeysRow(),
            keyRow("SETTINGSREPLAYHUDTOGGLE"_key, "replayhudtoggle"),
            selecting(std::max(get_option("mousebuttons") - 1, 0),
                      choiceRow(is_mobile() ? "SETTINGSMOUSEBUTTONSMOBILE"_key : "SETTINGSMOUSEBUTTONS"_key,
                                "mousebuttons", {{left, 1}, {right, 2}, {both, 3}})),
            hiddenIf(!is_mobile(), choice("SETTINGSJOINTSTATEWHEEL"_key, "tooltipmode",
                                          {{left, 0}, {both, 1}, {right, 2}, {tr("SETTINGSDISABLED"), 3}})),
            hiddenIf(is_mobile(), toggle("SETTINGSMOUSESCROLLCONTROLS"_key, "scrollcontrols")),
            withHint(toggle("SETTINGSGAMERULES"_key, "rememberrules"), "SETTINGSGAMERULESHINT"_key),
            withHint(toggle("SETTINGSBACKGROUNDCLICK"_key, "backgroundclick"), "SETTINGSBACKGROUNDCLICKHINT"_key),
            toggle("SETTINGSAUTOUPDATE"_key, "autoupdate")};
}

// ---- Replays

// What the cache does, which isn't always what was asked for: there may be too little memory.
int replayCachePlace() {
    const int state = get_option("sysreplaycache");
    return state || !get_option("replaycache") ? state + 1 : 0;
}

std::vector<SettingsItem> replayRows() {
    std::vector<Choice> sizes;
    for (const int frames : {1024, 2048, 4096, 8192})
        sizes.push_back({num(frames) + " " + tr("SETTINGSREPLAYFRAMES"), int(sizes.size())});
    return {selecting(replayCachePlace(), choiceRow("SETTINGSREPLAYCACHE"_key, "replaycache",
                                                    {{tr("SETTINGSDISABLEDREPLAYCACHEMEMORY"), -1, true},
                                                     {tr("SETTINGSDISABLED"), 0},
                                                     {tr("SETTINGSREPLAYCACHESECONDPLAYTHROUGH"), 1},
                                                     {tr("SETTINGSENABLED"), 2}})),
            choice("SETTINGSREPLAYMEMSIZE"_key, "memsize", std::move(sizes)),
            choice("SETTINGSAUTOSAVE"_key, "autosave",
                   {{tr("SETTINGSDISABLED"), 0}, {tr("SETTINGSENABLED"), 1}, {tr("SETTINGSAUTOSAVEONLYMINE"), 2}}),
            choice("SETTINGSKEYFRAMESAVING"_key, "keyframesavemode",
                   {{tr("SETTINGSKEYFRAMESAVEMODE1"), 0}, {tr("SETTINGSKEYFRAMESAVEMODE2"), 1}})};
}

// ---- The camera

SettingsItem focusRow() {
    SettingsItem row = choice("SETTINGSCAMERAFOCUS"_key, "camerafocus",
                              {{tr("SETTINGSCAMERAFOCUSNONE"), 0},
                               {tr("SETTINGSCAMERAFOCUSPLAYER"), 1},
                               {tr("SETTINGSCAMERAFOCUSJOINT"), 2}});
    for (DropdownElement& element : row.dropdown)
        element.action = [choose = element.action] {
            leave("focuscam", 0); // the older option for the same
            choose();
        };
    return row;
}

SettingsItem sensitivityRow(std::string_view name, const std::string& option) {
    const auto step = [](double value) { return math::round(std::floor(value) / 10) * 10; };
    return {.name = tr(name),
            .type = SettingControlType::SLIDER,
            .systemname = option,
            .val = double(get_option(option)),
            .hidden = !is_mobile(),
            .slider = {.minValue = 50, .maxValue = 200, .minValueDisp = "0.5x", .maxValueDisp = "2x"},
            .label = [step](double value) { return num(step(value) / 100) + "x"; },
            .kept = step};
}

std::vector<SettingsItem> cameraRows() {
    const int inverted = get_option("invertedcam");
    return {focusRow(), sensitivityRow("SETTINGSCAMERASENSITIVITY"_key, "camerasensitivityh"),
            sensitivityRow("SETTINGSCAMERAYSENSITIVITY"_key, "camerasensitivityy"),
            showing((inverted & 1) != 0, toggleRow("SETTINGSCAMERAINVERTX"_key, "invertedcamx")),
            showing((inverted & 2) != 0, toggleRow("SETTINGSCAMERAINVERTY"_key, "invertedcamy"))};
}

// ---- Chat and the game's own windows

std::vector<SettingsItem> chatRows() {
    const int censor = get_option("chatcensor");
    return {keyRow("SETTINGSCHATTOGGLE"_key, "chattoggle"),
            showing(censor % 2, toggleRow("SETTINGSPROFANITYFILTER"_key, "chatcensor")),
            showing(censor > 1, toggleRow("SETTINGSHIDEECHO"_key, "chatcensorhidesystem")),
            toggle("SETTINGSPLAYERTEXTUCUSTOM"_key, "playertext")};
}

// When broadcasts are shown, and whether tournaments' are left out, are one option.
constexpr int withoutTournaments = 4;

SettingsItem broadcastsRow() {
    const std::string_view names[] = {"SETTINGSDISABLED"_key, "SETTINGSSHOWINMP"_key, "SETTINGSALWAYSSHOW"_key};
    SettingsItem row{.name = tr("SETTINGSBROADCASTS"),
                     .type = SettingControlType::DROPDOWN,
                     .selected = get_option("showbroadcast") % withoutTournaments};
    for (int mode = 0; mode < int(std::size(names)); ++mode)
        row.dropdown.push_back({tr(names[mode]), [mode] {
                                    const int kept = shownValue("showbroadcast") & withoutTournaments;
                                    leave("showbroadcast", mode ? mode + kept : 0);
                                    settingsApplyActivate();
                                }});
    return row;
}
SettingsItem tournamentsRow() {
    return {.name = tr("SETTINGSBROADCASTSAUTO"),
            .val = double(!(get_option("showbroadcast") & withoutTournaments)),
            .action = [](int value) {
                const int mode = shownValue("showbroadcast") % withoutTournaments;
                leave("showbroadcast", (1 - value) * withoutTournaments + mode);
            }};
}

std::vector<SettingsItem> hudRows() {
    return {toggle("SETTINGSTOOLTIP"_key, "tooltip"), toggleRow("SETTINGSJOINTFLASH"_key, "jointflash"),
            hiddenIf(is_mobile(), toggle("SETTINGSMOVEMEMORY"_key, "movememory")), broadcastsRow(), tournamentsRow()};
}

// ---- Storage

void tellCleared(std::optional<int> error, std::string_view success) {
    if (error == 0) return MVMenu::showStatusMessage(tr(success));
    MVMenu::showStatusMessage(tr("SETTINGSDATACLEARFAILURE") + (error ? " (err " + num(*error) + ")" : ""));
}

SettingsItem clearRow(std::string_view name, std::string_view hint, Callback<void(int)> clear) {
    return {.name = tr(name),
            .type = SettingControlType::BUTTON,
            .hint = tr(hint),
            .action = std::move(clear),
            .text = tr("SETTINGSCLEARDATABUTTON")};
}

std::vector<SettingsItem> storageRows() {
    return {clearRow("SETTINGSCACHEFILES"_key, "SETTINGSCACHEFILESINFO"_key,
                     [](int) { tellCleared(remove_cache(), "SETTINGSCACHECLEARSUCCESS"_key); }),
            hiddenIf(!is_mobile(), clearRow("SETTINGSCUSTOMSFILES"_key, "SETTINGSCUSTOMSFILESINFO"_key, [](int) {
                tellCleared(remove_customs(), "SETTINGSCUSTOMSCLEARSUCCESS"_key);
                PlayerInfo::refreshBalances();
            }))};
}
}

// Those that the engine has. One may lack the menu's texts.
std::vector<DropdownElement> Settings::getLanguageDropdown() {
    std::vector<DropdownElement> choices;
    for (std::string name : get_files("data/language", "txt")) {
        if (name.ends_with(".txt")) name.resize(name.size() - 4);
        const bool isTranslated = Files::Exists("system/language/" + name + ".txt");
        choices.push_back({.text = name + (isTranslated ? "" : " (" + tr("SETTINGSBASEHUDONLY") + ")"),
                           .action = [name] { chooseLanguage(name); },
                           .selected = lower(name) == lower(get_language())});
    }
    return choices;
}

std::vector<SettingsSection> Settings::otherSections() {
    SettingsItem language{
        .name = tr("SETTINGSGAMELANGUAGE"), .type = SettingControlType::DROPDOWN, .dropdown = getLanguageDropdown()};
    for (size_t i = 0; i < language.dropdown.size(); ++i)
        if (language.dropdown[i].selected) language.selected = int(i);
    return {{tr("SETTINGSLANGUAGE"), {language}},
            {tr("SETTINGSGAMEPLAY"), gameplayRows()},
            {tr("SETTINGSREPLAYS"), replayRows()},
            {tr("SETTINGSCAMERA"), cameraRows()},
            {tr("SETTINGSCHAT"), chatRows()},
            {tr("SETTINGSMODERNHUD"), hudRows()},
            {tr("SETTINGSUSAGEREPORTING"),
             {withHint(toggle("SETTINGSSUBMITUSAGE"_key, "usagestats"), "SETTINGSSUBMITUSAGEDESC"_key)}},
            {tr("SETTINGSSTORAGEMANAGEMENT"), storageRows()}};
}
