#include "engine/sound.h"
#include "standin/journal.h"
#include "standin/talk/settings.h"

// Sounds are noted and not heard.

namespace {
int volume = 100;
bool isCategory(int id) { return id >= 0 && id < SoundCategoryId::NUM_SOUND_CATEGORIES; }
}

SoundCategory get_sound_category(int category) {
    return isCategory(category) ? settings().sounds[category] : SoundCategory{};
}
void set_sound_category(int category, int enabled, int default_) {
    journal::call("set_sound_category", category, enabled, default_);
    if (isCategory(category)) settings().sounds[category] = {.enabled = enabled, .default_ = default_};
}

void play_sound(int sound, double volume) { journal::call("play_sound", sound, volume); }

int get_volume() { return volume; }
void set_volume(int to) {
    journal::call("set_volume", to);
    volume = to;
}
void disable_sound() { journal::call("disable_sound"); }
void enable_sound() { journal::call("enable_sound"); }
