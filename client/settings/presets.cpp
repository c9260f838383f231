#include "client/settings/internal.h"
#include "client/ui/lend.h"
#include "engine/platform.h"
#include <algorithm>

// Options that are set together, from the quickest picture to the finest.

namespace {

struct PresetOption {
    std::string_view name;
    std::optional<int> graphics;
    std::array<int, 5> values;          // lowest, low, medium, high, highest
    std::array<int, 5> onPhones = {-1}; // likewise; the same if left out
};
// clang-format off
constexpr PresetOption options[] = {
    {"shaders", GraphicsOption::SHADERS, {0, 1, 1, 1, 1}},
    {"fluid", GraphicsOption::FLUID_BLOOD, {0, 0, 2, 1, 1}},
    {"bloodstains", {}, {0, 1, 1, 1, 1}, {0, 0, 1, 1, 1}},
    {"framerate", {}, {30, 30, 60, 75, 75}, {30, 30, 30, 60, 60}},
    {"reflection", GraphicsOption::REFLECTIONS, {0, 0, 0, 1, 1}},
    {"softshadow", GraphicsOption::SOFT_SHADOWS, {0, 0, 0, 1, 1}},
    {"ambientocclusion", GraphicsOption::AMBIENT_OCCLUSION, {0, 0, 0, 1, 1}},
    {"bumpmapping", GraphicsOption::BUMP_MAPPING, {0, 0, 1, 1, 1}},
    {"raytracing", GraphicsOption::RAY_TRACING, {0, 0, 0, 0, 1}},
    {"trails", {}, {0, 1, 1, 1, 1}},
    {"hair", {}, {0, 1, 1, 1, 1}},
    {"hairquality", {}, {0, 0, 0, 1, 1}},
    {"obj", {}, {0, 0, 1, 1, 1}},
    {"bodytextures", GraphicsOption::BODY_TEXTURES, {1, 1, 1, 1, 1}},
    {"effects", {}, {0, 1, 3, 3, 3}},
    {"particles", {}, {0, 1, 1, 1, 1}, {0, 0, 1, 1, 1}},
    {"fixedframerate", {}, {1, 1, 1, 1, 1}},
    {"uilight", {}, {1, 1, 0, 0, 0}},
    {"ghostobj", {}, {0, 0, 1, 1, 1}, {0, 0, 0, 1, 1}}};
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
    for (const PresetOption& option : options) {
        const int value = valueIn(option, size_t(preset) - 1);
        option.graphics ? set_graphics_option(*option.graphics, value) : set_option(option.name, value);
    }
    saveOptions();
    reloadGraphics();
}
