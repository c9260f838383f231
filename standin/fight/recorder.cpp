#include "engine/platform.h"
#include "standin/fight/course.h"
#include "standin/fight/fighters.h"
#include <algorithm>
#include <array>

using recorder::recording;

namespace {

constexpr int parts = 22; // joints and hands

int state(const Fighter& fighter, int part) {
    if (part < JointChange::rightHand) return fighter.joints[part].state;
    return fighter.grips[part - JointChange::rightHand] ? JointChange::GRIP : JointChange::RELEASE;
}
void setState(Fighter& fighter, int part, int state) {
    if (part < JointChange::rightHand)
        fighter.joints[part].state = state;
    else
        fighter.grips[part - JointChange::rightHand] = state == JointChange::GRIP;
}

// What the turns so far add up to.
std::array<std::array<int, parts>, 4> told;

void forget() {
    for (auto& fighter : told) {
        fighter.fill(JOINT_STATE::HOLD);
        fighter[JointChange::rightHand] = fighter[JointChange::leftHand] = JointChange::RELEASE;
    }
}
void remember(const Recording::Turn& turn) {
    for (const JointChange& change : turn.changes) told[change.player][change.part] = change.state;
}

Recording::Turn& turnAt(int frame) {
    if (!recording.turns.empty() && recording.turns.back().frame == frame) return recording.turns.back();
    Recording::Turn& turn = recording.turns.emplace_back(Recording::Turn{frame});
    for (const Fighter& fighter : fighters::all) {
        const Motion& groin = fighter.bodies[BODYPARTS::GROIN].motion;
        turn.stances.push_back({groin.pos, groin.velocity});
    }
    return turn;
}
}

void recorder::begin(const Mod& mod) {
    recording = {.mod = mod};
    forget();
}

void recorder::note(bool turn) {
    const int frame = match::world.match_frame;
    if (!recording.turns.empty() && recording.turns.back().frame > frame) takeOver(frame);
    if (turn) turnAt(frame);
    for (int player = 0; player < static_cast<int>(fighters::all.size()); ++player)
        for (int part = 0; part < parts; ++part) {
            const int now = state(fighters::all[player], part);
            if (now != std::exchange(told[player][part], now)) turnAt(frame).set({player, part, now});
        }
}

const Recording::Turn* recorder::tell(int frame) {
    const auto turn = std::ranges::lower_bound(recording.turns, frame, {}, &Recording::Turn::frame);
    if (turn == recording.turns.end() || turn->frame != frame) return nullptr;
    for (const JointChange& change : turn->changes)
        if (change.player < static_cast<int>(fighters::all.size()))
            setState(fighters::all[change.player], change.part, change.state);
    match::world.match_turn = static_cast<int>(turn - recording.turns.begin());
    match::world.turn_frame = 0;
    if (const auto following = turn + 1; following != recording.turns.end())
        match::world.match_turn_frame = following->frame - frame;
    return &*turn;
}

void recorder::takeOver(int frame) {
    std::erase_if(recording.turns, [&](const Recording::Turn& turn) { return turn.frame > frame; });
    forget();
    for (const Recording::Turn& turn : recording.turns) remember(turn);
    const auto played = [=](const Recording::Turn& turn) { return turn.frame < frame; };
    match::world.match_turn = static_cast<int>(std::ranges::count_if(recording.turns, played));
}

void recorder::sign() {
    const std::string nick = get_master().master.nick;
    recording.author = nick.empty() && !fighters::all.empty() ? fighters::all[0].name : nick; // a guest's
    recording.players.clear();
    recording.torn.clear();
    for (const Fighter& fighter : fighters::all) {
        recording.players.push_back(fighter.name);
        auto& torn = recording.torn.emplace_back();
        for (int joint = 0; joint < 20; ++joint)
            if (fighter.joints[joint].dismembered) torn.push_back(joint);
    }
}
