#pragma once
#include "client/menu/layout.h"
#include "client/menu/menu.h"
#include "client/settings/settings.h"
#include "engine/options.h"
#include <map>

// What the area's files share with nobody else.

namespace SettingsScreen {
enum { SETTINGS_GRAPHICS = 1, SETTINGS_EFFECTS, SETTINGS_AUDIO, SETTINGS_OTHER };
}
enum class SettingControlType { TOGGLE, SLIDER, DROPDOWN, INPUT, BUTTON };

// A change that waits for Apply.
struct StoredSetting {
    double value = 0;
    bool reload = false; // the renderer starts anew; for its own options in any case
    int default_ = 0;    // of a sound category
};

struct SettingsItem {
    std::string name;
    SettingControlType type = SettingControlType::TOGGLE;
    std::string systemname = {}; // of the change that it leaves
    double val = 0;
    std::string hint = {};
    bool hidden = false;
    bool reload = false;             // tells so on the Apply button
    StoredSetting change = {};       // what it leaves, but for the value
    bool redraw = false;             // other rows depend on it
    Callback<void(int)> action = {}; // of a toggle, in place of leaving a change; of a button

    std::vector<DropdownElement> dropdown = {};
    int selected = 0; // of the dropdown's elements, from 0

    std::string text = {};                                            // of a button
    bool inputspecial = false;                                        // an input that takes a key
    Callback<std::string(const std::string&)> valueVerifyAction = {}; // gives what is kept of a typed text
    SliderSettings slider = {};
    Callback<std::string(double)> label = {}; // of a slider's value
    Callback<double(double)> kept = {};       // what the slider leaves for it
    Callback<void(double)> onMouseUp = {};
};
struct SettingsSection {
    std::string name;
    std::vector<SettingsItem> items;
};

// ---- pending.cpp

struct WindowResolution {
    int width = 0, height = 0; // in pixels
};
namespace Settings {
inline std::map<std::string, StoredSetting, std::less<>> Stored; // by the option's name
inline std::optional<WindowResolution> SETTINGS_LAST_RESOLUTION; // from before the window filled the display

bool isRenderers(std::string_view option);
void set(std::string_view option, int value); // the renderer's own wait until it reloads
int shownValue(std::string_view option);      // the pending one, or else the engine's
int pendingOr(std::string_view option, int otherwise);
void SetChatCensorSettings(); // two switches become one option, as the next two do
void SetInvertedCameraSettings();
void SetMacResolution(std::optional<int> width = {}, std::optional<int> height = {}); // before the renderer reloads
bool applyStored(); // writes and saves all that is pending; true when the renderer must reload
std::string soundKey(int category);

// ---- screen.cpp

void showSettings(int id, bool keepStoredSettings = false); // the latter keeps the place in the list
void redrawSettings();
void settingsApplyActivate(bool restart = false);
void reloadGraphics(); // and shows what it has changed

// ---- graphics.cpp, audio.cpp, other.cpp

std::vector<SettingsSection> getSettingsData(int id);
std::vector<SettingsSection> graphicsSections();
std::vector<SettingsSection> effectsSections();
std::vector<SettingsSection> audioSections();
std::vector<SettingsSection> otherSections();
std::vector<SettingsItem> getResolutionItems();
std::vector<DropdownElement> getLanguageDropdown();

int getAdvancedAudioOption(int category); // the place in a dropdown of what is chosen
int getAdvancedAudioOptionMaster();       // of what the engine has for all of them

// ---- presets.cpp

int getGraphicsPreset(); // 0: none of them
void applyPreset(int preset);

// ---- rows.cpp: what most rows are

struct Choice {
    std::string text;
    int value = 0;
    bool hidden = false;
};
SettingsItem toggleRow(std::string_view name, const std::string& option, StoredSetting change = {});
// Each choice leaves its value. Selected is the one whose value is shown, or else the first.
SettingsItem choiceRow(std::string_view name, const std::string& option, std::vector<Choice> choices,
                       StoredSetting change = {}, bool redraw = false);
SettingsItem selecting(int place, SettingsItem item); // in place of it
SettingsItem withHint(SettingsItem item, std::string_view hint);
SettingsItem hiddenIf(bool hidden, SettingsItem item);
void leave(const std::string& option, double value, StoredSetting change = {}); // a pending change
}

// ---- payments.cpp
struct HistoryPayment {
    std::string name;
    double price = 0;
    std::string currency, provider; // "steam" or "paypal"
    bool recurring = false;
    std::int64_t time = 0;
    std::string id; // of the transaction
};
struct PaymentHistory {
    std::string username;
    std::vector<HistoryPayment> payments; // the server's order
};
namespace MVMenu {
inline std::optional<PaymentHistory> UserPaymentHistory;
std::vector<HistoryPayment> readPayments(std::string_view reply);
std::string priceOf(const HistoryPayment& payment);
std::string timeOf(const HistoryPayment& payment);

// "Refresh", at the right end of a list's bar.
ElementRef spawnRefreshButton(const ElementRef& bar, double margin, double height, Callback<void()> action);
}
