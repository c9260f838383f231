#include "client/base/helpers.h"
#include "client/community/community.h"
#include "client/settings/internal.h"
#include "client/ui/lend.h"
#include "engine/globals.h"
#include "engine/sound.h"
#include "engine/window.h"

// Changes that wait for Apply, and how they reach the engine.

namespace {

constexpr std::string_view soundPrefix = "soundcat";

std::optional<int> pending(std::string_view option) {
    const auto found = Settings::Stored.find(option);
    if (found == Settings::Stored.end()) return {};
    return int(math::round(found->second.value));
}

// Two switches that the engine keeps as the bits of one option.
void pack(const std::string& option, const std::string& first, const std::string& second) {
    const auto one = pending(first), two = pending(second);
    if (!one && !two) return;
    const int now = get_option(option);
    Settings::Stored.erase(first);
    Settings::Stored.erase(second);
    Settings::Stored[option] = {.value = double(one.value_or(now & 1) + 2 * two.value_or((now & 2) / 2))};
}

void keepResolution() {
    const auto fullscreen = pending("fullscreen");
    if (!fullscreen) return;
    if (!*fullscreen) return Settings::SETTINGS_LAST_RESOLUTION.reset();
    const WindowSize size = get_window_size();
    if (!Settings::SETTINGS_LAST_RESOLUTION)
        Settings::SETTINGS_LAST_RESOLUTION = {size.physicalWidth, size.physicalHeight};
}

void write(const std::string& key, const StoredSetting& change) {
    const int value = int(math::round(change.value));
    if (key.starts_with(soundPrefix))
        set_sound_category(wholeNumber(key.substr(soundPrefix.size())), value, change.default_);
    else
        Settings::set(key, value);
}
}

bool Settings::isRenderers(std::string_view option) { return in_array(option, GraphicsOption::all); }
void Settings::set(std::string_view option, int value) {
    const auto own = std::ranges::find(GraphicsOption::all, option);
    own == std::end(GraphicsOption::all) ? set_option(option, value)
                                         : set_graphics_option(int(own - GraphicsOption::all), value);
}

std::string Settings::soundKey(int category) { return std::string(soundPrefix) + num(category); }

int Settings::pendingOr(std::string_view option, int otherwise) { return pending(option).value_or(otherwise); }
int Settings::shownValue(std::string_view option) { return pendingOr(option, get_option(option)); }

void Settings::SetChatCensorSettings() { pack("chatcensor", "chatcensor", "chatcensorhidesystem"); }
void Settings::SetInvertedCameraSettings() { pack("invertedcam", "invertedcamx", "invertedcamy"); }

// There the renderer takes the window's size from these options.
void Settings::SetMacResolution(std::optional<int> width, std::optional<int> height) {
    if (PLATFORM != "APPLE") return;
    const WindowSize size = get_window_size();
    set_option("width", width.value_or(size.physicalWidth));
    set_option("height", height.value_or(size.physicalHeight));
}

bool Settings::applyStored() {
    SetChatCensorSettings();
    SetInvertedCameraSettings();
    keepResolution();
    bool reload = false;
    for (const auto& [key, change] : Stored) {
        write(key, change);
        reload |= change.reload || isRenderers(key);
    }
    if (Stored.contains("dpiawareness")) MVMenu::showStatusMessage(tr("SETTINGSAPPLIEDAFTERRESTART"));
    if (pending("showbroadcast")) Broadcasts::load();
    if (reload) SetMacResolution(pending("width"), pending("height"));
    Stored.clear();
    saveOptions();
    return reload;
}

Settings::GraphicsLevel Settings::GetLevel() {
    if (!get_option("shaders")) return GRAPHICS_LOW;
    constexpr std::pair<std::string_view, int> weights[] = {{"reflection", 1}, {"ambientocclusion", 2}, {"fluid", 1},
                                                            {"raytracing", 4}, {"softshadow", 1},       {"effects", 1},
                                                            {"obj", 1},        {"particles", 1}};
    int cost = 0;
    for (const auto& [option, weight] : weights) cost += get_option(option) ? weight : 0;
    return cost >= 6 ? GRAPHICS_HIGH : GRAPHICS_MEDIUM;
}
