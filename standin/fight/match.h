#pragma once
#include "engine/game.h"
#include "engine/world.h"
#include "standin/fight/rules.h"
#include "standin/input.h"
#include <optional>
#include <string>
#include <string_view>

// The course of a match: turns, game over, replays, rules, mods.
namespace match {
// What a match is at this moment. Journeys set any of it; everything counts on from what stands here.
inline WorldState world;   // as get_world_state gives it
inline Rules rules;        // in force
inline bool frozen = true; // a turn is being planned, or a replay is held
inline ReplaySpeed speed;

void begin();   // the first game of a run
bool runs();    // frames pass
bool advance(); // a frame of the fight or the replay, if one runs; whether the next is due with it, as at double speed
bool isOver();  // the fight has ended, and hasn't been replaced yet
void draw();    // names, scores and the clock, under the client's own drawing

bool loadMod(std::string_view name);    // "lm", "loadmod": a new game with that mod; false when there is none
bool saveReplay(std::string_view name); // "savereplay": replay/my replays/NAME.rpl
bool loadReplay(std::string_view path); // "loadreplay"; false when there is none
void startInRoom();                     // the room's next fight, also for who watches a replay meanwhile

// What a key does by itself when it is released and the client didn't keep it. False for a key without an action.
bool keyAction(int code, const input::Modifiers& with = {});

// The selection follows the pointer, unless the client refuses it.
void select(int player, int joint, int body);

// Where the replay's keyframes have the camera now; nothing while the player has it.
struct View {
    Vector3Base pos, lookat;
};
std::optional<View> keyframedView();
}
