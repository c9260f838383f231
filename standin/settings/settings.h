#pragma once
#include "engine/sound.h"
#include <array>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>

// What the player has settled, behind engine/options.h, sound.h and the language. A run begins with what custom.cfg
// keeps.
struct Settings {
    std::unordered_map<std::string_view, int> options; // by their names in GameOption
    std::map<std::string_view, int> staged;            // those that wait for reload_graphics
    std::array<SoundCategory, SoundCategoryId::NUM_SOUND_CATEGORIES> sounds;
    std::string language = "english"; // as the language files are named
    std::string worldShader = "default.inc";
};
Settings& settings();
Settings read_settings(); // as a start finds them

bool load_world_shader(std::string_view name); // below data/shader; false when there is none by that name
