#include "engine/clock.h"
#include "engine/game.h"
#include "engine/options.h"
#include "engine/sound.h"
#include "standin/fight/course.h"
#include "standin/fight/fighters.h"
#include "standin/fight/match.h"
#include "standin/fight/referee.h"
#include "standin/sound/speakers.h"
#include <algorithm>
#include <map>
#include <utility>

// What is heard of the fighters: what the player does to them, and what they do to each other.

namespace {

// Bodies that touch go on hitting each other: of each kind one sound is heard at a time.
enum class Noise { HIT, FALL, SWING, BLOOD };
bool isDue(Noise noise) {
    static std::map<Noise, double> next;
    const double now = clock_real();
    if (now < next[noise]) return false;
    next[noise] = now + (noise == Noise::HIT ? 0.08 : 0.3);
    return true;
}

void sound(int id, double part = 1) { speakers::play(id, get_option("soundvolume") / 1.28 * part); }

// The number of something, and whether it has grown since the last time.
struct Count {
    size_t before = 0;
    bool grows(size_t now) { return now > std::exchange(before, now); }
};

void playHit(int frame) {
    const Blow* hardest = nullptr;
    for (const Blow& blow : fighters::blows)
        if (blow.frame == frame && (!hardest || blow.force > hardest->force)) hardest = &blow;
    if (!hardest || !isDue(Noise::HIT)) return;
    const double part = std::clamp(hardest->force / 150, 0.25, 1.);
    const bool isHead = hardest->body == BODYPARTS::HEAD;
    sound(isHead ? SoundId::SND_HIT_HEAD1 + frame % 3 : SoundId::SND_HIT1 + frame % 5, part);
    if (hardest->force > 100) sound(SoundId::SND_PAIN1 + frame % 8, part);
}

double speedOf(const Body& body) { return space::length(body.velocity); }
void playMoves(int frame) {
    static Count lying, swinging, drops;
    size_t down = 0, quick = 0;
    for (const Fighter& fighter : fighters::all) {
        down += size_t(std::ranges::count(fighter.bodies, int(Body::LYING), &Body::onFloor));
        for (const int limb : {BODYPARTS::R_HAND, BODYPARTS::L_HAND, BODYPARTS::R_FOOT, BODYPARTS::L_FOOT})
            quick += speedOf(fighter.bodies[size_t(limb)]) > 6;
    }
    if (lying.grows(down) && isDue(Noise::FALL)) sound(SoundId::SND_IMPACT_SOFT1 + frame % 2, 0.7);
    if (swinging.grows(quick) && isDue(Noise::SWING)) sound(SoundId::SND_SWOOSH_HAND + frame % 2, 0.5);
    if (drops.grows(fighters::blood.size()) && isDue(Noise::BLOOD)) sound(SoundId::SND_SPLASH0 + frame % 9, 0.5);
}
}

void speakers::followFight() {
    if (!isOpen()) return;
    static Count torn;
    const int frame = fighters::frame;
    size_t now = 0;
    for (const Fighter& fighter : fighters::all)
        now += size_t(std::ranges::count(fighter.joints, true, &Joint::dismembered));
    if (torn.grows(now)) sound(SoundId::SND_DISMEMBER1 + frame % 5);
    if (referee::verdict.end == match::world.match_frame && referee::verdict.end > 0)
        sound(match::world.winner == WorldStateWinner::NONE ? SoundId::SND_DRAW : SoundId::SND_WIN);
    playHit(frame);
    playMoves(frame);
}

void speakers::followPlan() {
    if (!isOpen()) return;
    struct Plan {
        int game = -1, player = -1;
        bool frozen = false;
        std::vector<int> joints = {}, grips = {};
    };
    static Plan before;
    Plan now{match::games, match::world.selected_player, is_game_frozen() != 0};
    for (const Fighter& fighter : fighters::all) {
        for (const Joint& joint : fighter.joints) now.joints.push_back(joint.state);
        now.grips.insert(now.grips.end(), fighter.grips.begin(), fighter.grips.end());
    }
    const Plan last = std::exchange(before, now);
    if (last.game != now.game || match::world.replay_mode) return;
    if (last.frozen != now.frozen) return sound(now.frozen ? SoundId::SND_FREEZE_ENTER : SoundId::SND_FREEZE_EXIT, 0.6);
    if (!now.frozen) return;
    if (last.player != now.player && now.player >= 0) sound(SoundId::SND_SELECT_PLAYER, 0.5);
    if (last.joints != now.joints) sound(SoundId::SND_JOINT_CHANGE, 0.5);
    if (last.grips != now.grips) sound(SoundId::SND_GRIP, 0.6);
}
