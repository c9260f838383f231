#include "client/settings/internal.h"
#include <algorithm>

// What most rows are.

void Settings::leave(const std::string& option, double value, StoredSetting change) {
    change.value = value;
    Stored[option] = change;
}

SettingsItem Settings::toggleRow(std::string_view name, const std::string& option, StoredSetting change) {
    return {.name = tr(name), .systemname = option, .val = double(shownValue(option)), .change = change};
}

SettingsItem Settings::choiceRow(std::string_view name, const std::string& option, std::vector<Choice> choices,
                                 StoredSetting change, bool redraw) {
    SettingsItem item{.name = tr(name), .type = SettingControlType::DROPDOWN};
    const auto selected = std::ranges::find(choices, shownValue(option), &Choice::value);
    item.selected = selected == choices.end() ? 0 : int(selected - choices.begin());
    for (Choice& choice : choices) {
        const auto choose = [option, value = choice.value, change, redraw] {
            leave(option, value, change);
            settingsApplyActivate();
            if (redraw) redrawSettings();
        };
        item.dropdown.push_back({.text = std::move(choice.text), .action = choose, .hidden = choice.hidden});
    }
    return item;
}

SettingsItem Settings::selecting(int place, SettingsItem item) {
    item.selected = place;
    return item;
}
SettingsItem Settings::withHint(SettingsItem item, std::string_view hint) {
    item.hint = tr(hint);
    return item;
}
SettingsItem Settings::hiddenIf(bool hidden, SettingsItem item) {
    item.hidden = hidden;
    return item;
}

std::vector<SettingsSection> Settings::getSettingsData(int id) {
    switch (id) {
    case SettingsScreen::SETTINGS_EFFECTS:
        return effectsSections();
    case SettingsScreen::SETTINGS_AUDIO:
        return audioSections();
    case SettingsScreen::SETTINGS_OTHER:
        return otherSections();
    default:
        return graphicsSections();
    }
}
