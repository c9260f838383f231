#pragma once
#include "engine/types.h"
#include <string_view>

// Settings of the game: whole numbers by name. They change at once and are kept over the game's end only by
// save_custom_config.
int get_option(std::string_view name); // 0 for a name that no option has
void set_option(std::string_view name, int value);
void save_custom_config();

// Those that the renderer owns, by their ids. They are staged, and take effect with reload_graphics.
namespace GraphicsOption {
// clang-format off
inline constexpr std::string_view all[] = {
    "shaders", "fluid", "reflection", "softshadow", "ambientocclusion", "bumpmapping", "raytracing", "bodytextures",
    "highdpi", "borderless", "itemeffects", "dpiscale"};
// clang-format on
}
void set_graphics_option(int id, int value);
void reload_graphics();

// The world's shader settings: four numbers each. The colours from CUSTOM_COLOR_TEXT on stand for the palette's
// colours TEXT to MSG_URLSEL, in the same order.
namespace ShaderOptionId {
// clang-format off
enum {
    BACKGROUND_COLOR, MIRROR_COLOR, FLOOR_COLOR, SUNSHINE_COLOR, AMBIENT_COLOR, FOG_DISTANCE, SHARP_SHADOW, SKY_ON,
    AMBIENT_LIGHT_DIR, SUN_LIGHT_DIR, SUNBEAM_COLOR, SUN_COLOR, SKY_COLOR, POLAR_LIGHT_COLOR, POLAR_LIGHT_DIR,
    SKY_BLEND_POWER, CUSTOM_COLOR_TEXT, CUSTOM_COLOR_TEXT_BG, CUSTOM_COLOR_TEXT_SEL, CUSTOM_COLOR_TEXT_DISABLED,
    CUSTOM_COLOR_MENU_TEXT, CUSTOM_COLOR_MENU_TEXT_BG, CUSTOM_COLOR_MENU_TEXT_SEL, CUSTOM_COLOR_MENU_TEXT_DISABLED,
    CUSTOM_COLOR_MSG_NOTYPE, CUSTOM_COLOR_MSG_WHISPER, CUSTOM_COLOR_MSG_SERVER, CUSTOM_COLOR_MSG_SRVURL,
    CUSTOM_COLOR_MSG_INGAME, CUSTOM_COLOR_MSG_GAMURL, CUSTOM_COLOR_MSG_USER, CUSTOM_COLOR_MSG_PLAYER,
    CUSTOM_COLOR_MSG_URL, CUSTOM_COLOR_MSG_URLSEL, NUM_SHADER_OPTIONS
};
// clang-format on
}
Color get_shader_option(int id); // colours as they are; a direction in the first three numbers
// Rebuilding the sky is costly: of many settings only the last one should. The resolution is for previews.
bool set_shader_option(int id, const Color& value, bool rebuildSky = true, int skyResolution = 0);
