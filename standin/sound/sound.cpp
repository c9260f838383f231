#include "engine/sound.h"
#include "engine/options.h"
#include "standin/journal.h"
#include "standin/settings/settings.h"
#include "standin/sound/speakers.h"

namespace {
int volume = 100; // of all sounds
bool isEnabled = true;
bool isCategory(int id) { return id >= 0 && id < SoundCategoryId::NUM_SOUND_CATEGORIES; }
}

SoundCategory get_sound_category(int category) {
    return isCategory(category) ? settings().sounds[category] : SoundCategory{};
}
void set_sound_category(int category, int enabled, int default_) {
    journal::call("set_sound_category", category, enabled, default_);
    if (isCategory(category)) settings().sounds[category] = {.enabled = enabled, .default_ = default_};
}

void play_sound(int sound, std::optional<double> wanted) {
    journal::call("play_sound", sound, wanted.value_or(100));
    if (isEnabled) speakers::play(sound, wanted.value_or(get_option("soundvolume") / 1.28) * volume / 100);
}

int get_volume() { return volume; }
void set_volume(int to) {
    journal::call("set_volume", to);
    volume = to;
}
void disable_sound() {
    journal::call("disable_sound");
    isEnabled = false;
}
void enable_sound() {
    journal::call("enable_sound");
    isEnabled = true;
}
