#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/console.h"
#include "engine/keyboard.h"
#include "engine/options.h"
#include "standin/fight/course.h"
#include "standin/fight/fighters.h"
#include "standin/fight/referee.h"
#include "standin/journal.h"
#include "standin/picture/picture.h"
#include "standin/picture/scene.h"
#include "standin/talk/console.h"
#include "standin/window.h"
#include <algorithm>
#include <ctime>

using match::world;

namespace {

// The selected fighter, while he can be told what to do.
Fighter* mine() { return players_accept_input() ? &fighters::all[world.selected_player] : nullptr; }

// Hold and relax, or contract and extend: the first of the two, or the second when the joint has the first.
void toggleJoint(int first, int second) {
    Fighter* fighter = mine();
    if (!fighter || world.selected_joint < 0 || world.selected_joint >= 20) return;
    int& state = fighter->joints[world.selected_joint].state;
    state = state == first ? second : first;
}
void holdOrRelaxAll() {
    Fighter* fighter = mine();
    if (!fighter) return;
    const bool held = std::ranges::all_of(
        fighter->joints, [](int s) { return s == JOINT_STATE::HOLD; }, &Joint::state);
    for (Joint& joint : fighter->joints) joint.state = held ? JOINT_STATE::RELAX : JOINT_STATE::HOLD;
}
void toggleHand() {
    Fighter* fighter = mine();
    const int hand = world.selected_body - BODYPARTS::R_HAND;
    if (fighter && (hand == 0 || hand == 1)) fighter->grips[hand] = !fighter->grips[hand];
}
void toggleHands() {
    if (Fighter* fighter = mine()) fighter->grips.fill(!std::max(fighter->grips[0], fighter->grips[1]));
}
// Who ends turns in haste presses the key once more than there are turns: that mustn't hide how the fight ended.
void endTurn(bool single) {
    constexpr int haste = 60; // frames
    if (world.replay_mode)
        journal::unnoted([] { start_new_game(true); }); // or the next fight of the room that it is watched from
    else if (!match::isOver() || world.game_type)
        match::step(single);
    else if (world.match_frame - referee::verdict.end >= haste)
        match::start();
}
void toggleGhost(int mode) {
    journal::unnoted([mode] { set_ghost(get_ghost() == mode ? int(GhostMode::GHOST_NONE) : mode); });
}

std::string dated(std::string_view name) {
    const std::time_t now = clock_date();
    char date[32];
    std::strftime(date, sizeof date, " %Y-%m-%d %H-%M-%S", std::localtime(&now));
    return std::string(name) + date;
}
void save() {
    if (console::runScript("system/replay_save", "")) return;
    const std::string name = dated("fight");
    if (match::saveReplay(name)) console::print("Saved " + name + ".rpl", MSGTYPE::INGAME);
}
void photograph() {
    const std::string path = "screenshots/" + dated("fight") + ".png";
    if (picture::keep(path)) console::print("Saved " + path, MSGTYPE::INGAME);
}

// At the frame that is shown, or where its turn began.
void keepKeyframe(bool atTurn) {
    journal::unnoted([atTurn] {
        if (atTurn)
            save_camera_keyframe(world.match_frame - world.turn_frame, 1);
        else
            save_camera_keyframe();
    });
}
void forgetKeyframes() {
    for (const CameraKeyFrame& key : get_camera_keyframes())
        journal::unnoted([&] { delete_camera_keyframe(key.frame); });
}
void changeSpeed(double change) {
    if (world.replay_mode) journal::unnoted([=] { set_replay_speed(get_replay_speed().current + change); });
}

void toggleFullscreen() {
    journal::unnoted([] { set_option("fullscreen", !get_option("fullscreen")); });
    fit_window();
}

// clang-format off
bool withCtrl(int code) {
    switch (code) {
    case 'z': journal::unnoted(undo_move_changes); break;
    case 'm': return console::runScript("system/mods", "");
    case 'g': return console::runScript("system/gamerules", "");
    case 'h': return console::runScript("system/atmo", "");
    case '[': playback::openNeighbour(-1); break;
    case ']': playback::openNeighbour(1); break;
    case KEYS::ENTER: toggleFullscreen(); break;
    default: return false;
    }
    return true;
}
// clang-format on
}

bool match::keyAction(int code, const input::Modifiers& with) {
    const bool shift = with.shift, other = with.ctrl || with.alt;
    if (with.ctrl && code != 'k') return withCtrl(code);
    if (with.alt && code != 'k') {
        if (code == 'm') journal::unnoted([] { open_menu(MenuId::DISPLAY_MOD_MAKER); });
        return code == 'm';
    }
    if (code >= '1' && code <= '5') {
        journal::unnoted([code] { set_camera_mode(code - '1'); });
        return true;
    }
    if (code == '6' || code == '7') { // the usual camera, but for one fighter
        scene::turnCamera(code - '6');
        return true;
    }
    if (world.game_type && (code == 'e' || code == 'r' || code == 'p')) return false; // a room's fight is everybody's
    if (world.game_type && code == ' ' && !players_accept_input()) return false; // and its turns end for those in it
    // clang-format off
    switch (code) {
    case ' ': endTurn(shift); break;
    case 'e': playback::edit(); break;
    case 'r': playback::rewind(); break;
    case 'p': pause(shift); break;
    case 'f': save(); break;
    case 'x': toggleJoint(JOINT_STATE::HOLD, JOINT_STATE::RELAX); break;
    case 'z': toggleJoint(JOINT_STATE::FORWARD, JOINT_STATE::BACK); break;
    case 'c': holdOrRelaxAll(); break;
    case 'l': toggleHand(); break;
    case 'v': toggleHands(); break;
    case 'g': toggleGhost(GhostMode::GHOST_SELECTED); break;
    case 'b': toggleGhost(GhostMode::GHOST_BOTH); break;
    case 'k': shift ? forgetKeyframes() : keepKeyframe(other != (get_option("keyframesavemode") > 0)); break;
    case '<': case ',': if (shift) changeSpeed(-0.1); break;
    case '>': case '.': if (shift) changeSpeed(0.1); break;
    case 286: case 287: case 288: case 289: photograph(); break; // F5 to F8
    default: return false;
    }
    // clang-format on
    return true;
}
