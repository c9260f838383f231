#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/data/player.h"
#include "client/home/home.h"
#include "client/settings/internal.h"
#include "client/ui/lend.h"
#include "engine/console.h"
#include "engine/files.h"
#include "engine/platform.h"

// How the game plays: the rows of the fourth screen.

using namespace Settings;

namespace {

SettingsItem keyRow(std::string_view name, const std::string& option) {
    return {.name = tr(name),
            .type = SettingControlType::INPUT,
            .systemname = option,
            .val = double(shownValue(option)),
            .hidden = is_mobile(),
            .inputspecial = true};
}

// A switch that is a bit of another option, until it has been changed.
SettingsItem bitRow(std::string_view name, const std::string& key, int bit) {
    return {.name = tr(name), .systemname = key, .val = double(pendingOr(key, bit != 0))};
}

// ---- The language

void chooseLanguage(const std::string& name) {
    set_language(name);
    MVMenu::GetTranslation(get_language());
    SetMacResolution();
    saveOptions();
    reload_graphics();
    MVMenu::rebuild();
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
            choiceRow(is_mobile() ? "SETTINGSMOUSEBUTTONSMOBILE"_key : "SETTINGSMOUSEBUTTONS"_key, "mousebuttons",
                      {{left, 1}, {right, 2}, {both, 3}}),
            hiddenIf(!is_mobile(), choiceRow("SETTINGSJOINTSTATEWHEEL"_key, "tooltipmode",
                                             {{left, 0}, {both, 1}, {right, 2}, {tr("SETTINGSDISABLED"), 3}})),
            hiddenIf(is_mobile(), toggleRow("SETTINGSMOUSESCROLLCONTROLS"_key, "scrollcontrols")),
            withHint(toggleRow("SETTINGSGAMERULES"_key, "rememberrules"), "SETTINGSGAMERULESHINT"_key),
            withHint(toggleRow("SETTINGSBACKGROUNDCLICK"_key, "backgroundclick"), "SETTINGSBACKGROUNDCLICKHINT"_key),
            toggleRow("SETTINGSAUTOUPDATE"_key, "autoupdate")};
}

// ---- Replays

// What the cache does, which isn't always what was asked for: there may be too little memory.
int replayCachePlace() {
    const int state = get_option("sysreplaycache");
    return pendingOr("replaycache", state || !get_option("replaycache") ? state : -1) + 1;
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
            choiceRow("SETTINGSREPLAYMEMSIZE"_key, "memsize", std::move(sizes)),
            choiceRow("SETTINGSAUTOSAVE"_key, "autosave",
                      {{tr("SETTINGSDISABLED"), 0}, {tr("SETTINGSENABLED"), 1}, {tr("SETTINGSAUTOSAVEONLYMINE"), 2}}),
            choiceRow("SETTINGSKEYFRAMESAVING"_key, "keyframesavemode",
                      {{tr("SETTINGSKEYFRAMESAVEMODE1"), 0}, {tr("SETTINGSKEYFRAMESAVEMODE2"), 1}})};
}

// ---- The camera

SettingsItem focusRow() {
    SettingsItem row = choiceRow("SETTINGSCAMERAFOCUS"_key, "camerafocus",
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
            .val = double(shownValue(option)),
            .hidden = !is_mobile(),
            .slider = {.minValue = 50, .maxValue = 200, .minValueDisp = "0.5x", .maxValueDisp = "2x"},
            .label = [step](double value) { return num(step(value) / 100) + "x"; },
            .kept = step};
}

std::vector<SettingsItem> cameraRows() {
    const int inverted = get_option("invertedcam");
    return {focusRow(), sensitivityRow("SETTINGSCAMERASENSITIVITY"_key, "camerasensitivityh"),
            sensitivityRow("SETTINGSCAMERAYSENSITIVITY"_key, "camerasensitivityy"),
            bitRow("SETTINGSCAMERAINVERTX"_key, "invertedcamx", inverted & 1),
            bitRow("SETTINGSCAMERAINVERTY"_key, "invertedcamy", inverted & 2)};
}

// ---- Chat and the game's own windows

std::vector<SettingsItem> chatRows() {
    const int censor = get_option("chatcensor");
    return {keyRow("SETTINGSCHATTOGGLE"_key, "chattoggle"),
            bitRow("SETTINGSPROFANITYFILTER"_key, "chatcensor", censor & 1),
            bitRow("SETTINGSHIDEECHO"_key, "chatcensorhidesystem", censor & 2),
            toggleRow("SETTINGSPLAYERTEXTUCUSTOM"_key, "playertext")};
}

// When broadcasts are shown, and whether tournaments' are left out, are one option.
constexpr int withoutTournaments = 4;

SettingsItem broadcastsRow() {
    const std::string_view names[] = {"SETTINGSDISABLED"_key, "SETTINGSSHOWINMP"_key, "SETTINGSALWAYSSHOW"_key};
    SettingsItem row{.name = tr("SETTINGSBROADCASTS"),
                     .type = SettingControlType::DROPDOWN,
                     .selected = shownValue("showbroadcast") % withoutTournaments};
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
            .val = double(!(shownValue("showbroadcast") & withoutTournaments)),
            .action = [](int value) {
                const int mode = shownValue("showbroadcast") % withoutTournaments;
                leave("showbroadcast", (1 - value) * withoutTournaments + mode);
            }};
}

std::vector<SettingsItem> hudRows() {
    return {toggleRow("SETTINGSTOOLTIP"_key, "tooltip"), toggleRow("SETTINGSJOINTFLASH"_key, "jointflash"),
            hiddenIf(is_mobile(), toggleRow("SETTINGSMOVEMEMORY"_key, "movememory")), broadcastsRow(),
            tournamentsRow()};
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
             {withHint(toggleRow("SETTINGSSUBMITUSAGE"_key, "usagestats"), "SETTINGSSUBMITUSAGEDESC"_key)}},
            {tr("SETTINGSSTORAGEMANAGEMENT"), storageRows()}};
}
