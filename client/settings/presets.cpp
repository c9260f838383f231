#include "client/settings/internal.h"
#include "client/ui/lend.h"
#include "engine/platform.h"
#include <algorithm>

// Options that are set together, from the quickest picture to the finest.

namespace {

struct PresetOption {
    std::string_view name;
    std::array<int, 5> values;          // lowest, low, medium, high, highest
    std::array<int, 5> onPhones = {-1}; // likewise; the same if left out
};
// clang-format off
constexpr PresetOption options[] = {
    {"shaders", {0, 1, 1, 1, 1}},
    {"fluid", {0, 0, 2, 1, 1}},
    {"bloodstains", {0, 1, 1, 1, 1}, {0, 0, 1, 1, 1}},
    {"framerate", {30, 30, 60, 75, 75}, {30, 30, 30, 60, 60}},
    {"reflection", {0, 0, 0, 1, 1}},
    {"softshadow", {0, 0, 0, 1, 1}},
    {"ambientocclusion", {0, 0, 0, 1, 1}},
    {"bumpmapping", {0, 0, 1, 1, 1}},
    {"raytracing", {0, 0, 0, 0, 1}},
    {"trails", {0, 1, 1, 1, 1}},
    {"hair", {0, 1, 1, 1, 1}},
    {"hairquality", {0, 0, 0, 1, 1}},
    {"obj", {0, 0, 1, 1, 1}},
    {"bodytextures", {1, 1, 1, 1, 1}},
    {"effects", {0, 1, 3, 3, 3}},
    {"particles", {0, 1, 1, 1, 1}, {0, 0, 1, 1, 1}},
    {"fixedframerate", {1, 1, 1, 1, 1}},
    {"uilight", {1, 1, 0, 0, 0}},
    {"ghostobj", {0, 0, 1, 1, 1}, {0, 0, 0, 1, 1}}};
// clang-format on

int valueIn(const PresetOption& option, size_t preset) {
    return (is_mobile() && option.onPhones[0] >= 0 ? option.onPhones : option.values)[preset];
}

// Phones always draw with shaders, and say so.
bool isSet(const PresetOption& option, size_t preset) {
    if (option.name == "fixedframerate") return true;
    const int wanted = option.name == "shaders" && is_mobile() ? 1 : valueIn(option, preset);
    return get_option(option.name) == wanted;
}
}

int Settings::getGraphicsPreset() {
    for (size_t preset = 0; preset < 5; ++preset)
        if (std::ranges::all_of(options, [&](const PresetOption& option) { return isSet(option, preset); }))
            return int(preset) + 1;
    return 0;
}

void Settings::applyPreset(int preset) {
    SetMacResolution();
    for (const PresetOption& option : options) set(option.name, valueIn(option, size_t(preset) - 1));
    saveOptions();
    reloadGraphics();
}
