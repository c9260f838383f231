#include "client/base/helpers.h"
#include "client/settings/internal.h"
#include "client/ui/lend.h"
#include "engine/sound.h"

// What is heard: the rows of the third screen.

using namespace Settings;
using namespace SoundCategoryId;

namespace {

// What a category may play. The places are those in the dropdowns.
struct Mode {
    std::string_view name;
    SoundCategory switches;
};
constexpr Mode modes[] = {{"SETTINGSENABLED"_key, {.enabled = 1, .default_ = 0}},
                          {"SETTINGSONLYDEFAULTSOUNDS"_key, {.enabled = 1, .default_ = 1}},
                          {"SETTINGSDISABLED"_key, {.enabled = 0, .default_ = 0}}};

int placeOf(const SoundCategory& switches) { return switches.enabled != 1 ? 2 : switches.default_ == 1; }

constexpr std::pair<std::string_view, int> categories[] = {{"SETTINGSHITEFFECTS"_key, HIT},
                                                           {"SETTINGSGAMEOVER"_key, GAME_OVER},
                                                           {"SETTINGSREADY"_key, READY},
                                                           {"SETTINGSGRIP"_key, GRIP},
                                                           {"SETTINGSALERT"_key, SHOUT},
                                                           {"SETTINGSDISMEMBER"_key, DISMEMBER},
                                                           {"SETTINGSFIGHTALERT"_key, FIGHT_ALERT},
                                                           {"SETTINGSFREEZE"_key, FREEZE},
                                                           {"SETTINGSGRADING"_key, GRADING},
                                                           {"SETTINGSIMPACT"_key, IMPACT},
                                                           {"SETTINGSJOINT"_key, JOINT},
                                                           {"SETTINGSMENU"_key, MENU},
                                                           {"SETTINGSNONE"_key, NONE},
                                                           {"SETTINGSPAIN"_key, PAIN},
                                                           {"SETTINGSSELECTPLAYER"_key, SELECT_PLAYER},
                                                           {"SETTINGSSPLASH"_key, SPLASH},
                                                           {"SETTINGSSWOOSH"_key, SWOOSH}};
static_assert(std::size(categories) == NUM_SOUND_CATEGORIES);

SettingsItem volumeRow(std::string_view name, const std::string& option) {
    const auto percent = [](double value) { return math::round(std::floor(value) * 100 / 128); };
    return {.name = tr(name),
            .type = SettingControlType::SLIDER,
            .systemname = option,
            .val = double(shownValue(option)),
            .slider = {.minValue = 0, .maxValue = 128, .maxValueDisp = "100"},
            .label = [percent](double value) { return num(percent(value)); },
            .onMouseUp = [percent](double value) { play_sound(SoundId::SND_FIGHT_ALERT, percent(value)); }};
}

SettingsItem categoryRow(std::string_view name, int category) {
    SettingsItem row{
        .name = tr(name), .type = SettingControlType::DROPDOWN, .selected = getAdvancedAudioOption(category)};
    for (const Mode& mode : modes)
        row.dropdown.push_back({tr(mode.name), [category, switches = mode.switches] {
                                    leave(soundKey(category), switches.enabled, {.default_ = switches.default_});
                                    settingsApplyActivate();
                                }});
    return row;
}

void setAll(const SoundCategory& switches) {
    for (int category = 0; category < NUM_SOUND_CATEGORIES; ++category)
        set_sound_category(category, switches.enabled, switches.default_);
    SetMacResolution();
    saveOptions();
    reloadGraphics();
}

SettingsItem masterRow() {
    SettingsItem row{.name = tr("SETTINGSSOUNDMASTER"),
                     .type = SettingControlType::DROPDOWN,
                     .dropdown = {{.text = tr("SETTINGSCUSTOM")}},
                     .selected = getAdvancedAudioOptionMaster()};
    for (const Mode& mode : modes)
        row.dropdown.push_back({tr(mode.name), [switches = mode.switches] { setAll(switches); }});
    return row;
}
}

int Settings::getAdvancedAudioOption(int category) {
    const auto pending = Stored.find(soundKey(category));
    if (pending == Stored.end()) return placeOf(get_sound_category(category));
    return placeOf({.enabled = int(pending->second.value), .default_ = pending->second.default_});
}

int Settings::getAdvancedAudioOptionMaster() {
    const SoundCategory first = get_sound_category(0);
    for (int category = 1; category < NUM_SOUND_CATEGORIES; ++category) {
        const SoundCategory other = get_sound_category(category);
        if (other.enabled != first.enabled || other.default_ != first.default_) return 0;
    }
    return 1 + placeOf(first);
}

std::vector<SettingsSection> Settings::audioSections() {
    std::vector<SettingsItem> advanced;
    for (const auto& [name, category] : categories) advanced.push_back(categoryRow(name, category));
    return {{tr("SETTINGSGENERAL"),
             {volumeRow("SETTINGSEFFECTSVOLUME"_key, "soundvolume"),
              volumeRow("SETTINGSMUSICVOLUME"_key, "musicvolume"), masterRow()}},
            {tr("SETTINGSADVANCED"), std::move(advanced)}};
}
