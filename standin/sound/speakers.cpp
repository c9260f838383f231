#include "standin/sound/speakers.h"
#include "client/base/text.h"
#include "engine/options.h"
#include "standin/folder.h"
#include "standin/settings/settings.h"
#include <SDL_mixer.h>
#include <algorithm>
#include <fcntl.h>
#include <map>
#include <numeric>
#include <unistd.h>

namespace {

using namespace SoundCategoryId;

// The sounds in the order of their ids, several of a kind together.
struct Kind {
    const char* file;
    int count, category;
};
constexpr Kind kinds[] = {{"pain", 8, PAIN},
                          {"hit_head", 3, HIT},
                          {"hit", 5, HIT},
                          {"impact_hard", 2, IMPACT},
                          {"impact_soft", 2, IMPACT},
                          {"impact_mini", 2, IMPACT},
                          {"dismember", 5, DISMEMBER},
                          {"swoosh_hand", 1, SWOOSH},
                          {"swoosh_feet", 1, SWOOSH},
                          {"swoosh_body", 1, SWOOSH},
                          {"foot_step", 1, IMPACT},
                          {"menu_click", 1, MENU},
                          {"select_player", 1, SELECT_PLAYER},
                          {"joint_hold", 1, JOINT},
                          {"joint_over", 1, JOINT},
                          {"joint_change", 1, JOINT},
                          {"fight_alert", 1, FIGHT_ALERT},
                          {"win", 1, GAME_OVER},
                          {"dq", 1, GAME_OVER},
                          {"draw", 1, GAME_OVER},
                          {"splash", 9, SPLASH},
                          {"slowdown", 1, NONE},
                          {"grading", 1, GRADING},
                          {"ready", 1, READY},
                          {"kiai", 1, SHOUT},
                          {"shout", 1, SHOUT},
                          {"freeze_enter", 1, FREEZE},
                          {"freeze_exit", 1, FREEZE},
                          {"grip", 1, GRIP},
                          {"neck_fracture", 1, DISMEMBER},
                          {"trigger", 8, NONE},
                          {"decap", 1, DISMEMBER},
                          {"message", 1, NONE}};
static_assert(std::accumulate(std::begin(kinds), std::end(kinds), 0,
                              [](int all, const Kind& kind) { return all + kind.count; }) == SoundId::SND_MESSAGE + 1);

bool hasDevice = false;
std::map<int, Mix_Chunk*> loaded; // nothing for a file that can't be read

// The device's driver writes to the terminal what it misses.
class Hushed {
    int terminal = dup(STDERR_FILENO);

public:
    Hushed() {
        const int nowhere = ::open("/dev/null", O_WRONLY);
        dup2(nowhere, STDERR_FILENO);
        close(nowhere);
    }
    ~Hushed() {
        dup2(terminal, STDERR_FILENO);
        close(terminal);
    }
};

Mix_Chunk* load(const Kind& kind, int place) {
    const std::string name = kind.file + (kind.count > 1 ? num(place + 1) : "");
    const auto file = folder::find("data/sounds/" + name + ".wav");
    return file ? Mix_LoadWAV(file->c_str()) : nullptr;
}
}

void speakers::open() {
    const Hushed hushed;
    hasDevice = Mix_OpenAudio(44100, MIX_DEFAULT_FORMAT, 2, 1024) == 0;
    if (hasDevice) Mix_AllocateChannels(24);
}

bool speakers::isOpen() { return hasDevice; }

void speakers::play(int sound, double volume) {
    if (!hasDevice || sound < 0 || sound > SoundId::SND_MESSAGE || !get_option("sound")) return;
    const Kind* kind = kinds;
    int place = sound;
    for (; place >= kind->count; ++kind) place -= kind->count;
    if (!get_sound_category(kind->category).enabled) return;
    const auto [chunk, isNew] = loaded.try_emplace(sound);
    if (isNew) chunk->second = load(*kind, place);
    if (!chunk->second) return;
    const int channel = Mix_PlayChannel(-1, chunk->second, 0);
    if (channel >= 0) Mix_Volume(channel, int(std::clamp(volume, 0., 100.) / 100 * MIX_MAX_VOLUME));
}
