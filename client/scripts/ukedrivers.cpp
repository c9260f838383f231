#include "client/base/helpers.h"
#include "client/scripts/internal.h"
#include "client/ui/stage.h"
#include "engine/clock.h"
#include "engine/console.h"
#include "engine/world.h"
#include <array>
#include <memory>

// Three that play uke: one opens like a player and goes on by chance, one moves by chance alone, and one learns.

namespace {

constexpr int joints = 20;
using Moves = std::array<int, joints>; // a state for each joint

int anyState() { return JOINT_STATE::FORWARD + int(table::randomPlace(4)); }

// ---- opener

constexpr Moves openings[] = {{3, 3, 3, 3, 2, 2, 3, 2, 2, 3, 3, 3, 3, 3, 3, 3, 3, 3, 3, 3},  // easy
                              {3, 2, 1, 2, 2, 3, 3, 2, 3, 3, 3, 3, 1, 1, 1, 2, 3, 3, 3, 3},  // standard
                              {4, 2, 3, 3, 2, 4, 4, 1, 4, 4, 4, 4, 3, 4, 3, 4, 4, 4, 4, 4},  // limp
                              {4, 2, 1, 4, 2, 4, 4, 1, 4, 4, 4, 4, 4, 4, 4, 3, 4, 4, 4, 4}}; // limp, the other way

void changeHalf() {
    for (int joint = 0; joint < joints; ++joint)
        if (random_number() > 0.5) set_joint_state(uke, joint, anyState());
}
void do_opening() {
    const Moves& opening = openings[table::randomPlace(std::size(openings))];
    for (int joint = 0; joint < joints; ++joint) set_joint_state(uke, joint, opening[joint]);
}
void firststep() {
    do_opening();
    Stage::hear("exit_freeze", "opener", changeHalf);
}

// ---- random

bool isAlone() { return get_world_state().num_players < 2; } // tori, in some mods

void joint_random() {
    if (isAlone()) return;
    for (int joint = 0; joint < joints; ++joint) set_joint_state(uke, joint, anyState());
    for (const int hand : {BODYPARTS::L_HAND, BODYPARTS::R_HAND}) set_grip_info(uke, hand, int(table::randomPlace(3)));
}
void startRandom() {
    if (get_world_state().replay_mode) return; // which begins like a game, but not for them
    runCmd("echo random.mvx");
    if (isAlone()) echo("There is no uke in this mod.");
    joint_random();
}

// ---- ukebot

class UkeBot {
    Moves genes;
    int calls = 5; // every fifth one decides
    double injury = 0;
    int changed = -1, drawn = 0; // the joint that was last moved by chance, and how

    void decide() {
        for (int joint = 0; joint < joints; ++joint) {
            const bool byChance = table::randomPlace(5) == 3;
            if (byChance) {
                changed = joint;
                drawn = anyState();
            }
            set_joint_state(uke, joint, byChance ? drawn : genes[joint]);
        }
    }

public:
    UkeBot() { genes.fill(JOINT_STATE::HOLD); }

    void choose() {
        if (calls != 5) {
            ++calls;
            return;
        }
        decide();
        const auto opponent = get_player_info(tori);
        if (opponent && opponent->injury - injury > 2000) {
            if (changed >= 0) genes[changed] = drawn;
            injury = opponent->injury;
        }
        calls = 1;
    }
};
}

void ShelfScripts::opener() {
    Stage::hear("new_game", "opener", [] {
        runCmd("echo opener.mvx");
        Stage::hear("exit_freeze", "opener", firststep);
    });
    Stage::hear("exit_freeze", "opener", firststep);
}

void ShelfScripts::randomUke() {
    startRandom();
    Stage::hear("new_game", "random_uke", startRandom);
    Stage::hear("enter_freeze", "random_uke", joint_random);
}

void ShelfScripts::ukebot() {
    const auto bot = std::make_shared<UkeBot>();
    Stage::hear("new_game", "random_uke", [bot] { // one of the two, when both are started
        if (!get_world_state().replay_mode) bot->choose();
    });
    Stage::hear("enter_freeze", "uke_bot", [bot] { bot->choose(); });
}
