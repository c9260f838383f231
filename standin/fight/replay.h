#pragma once
#include "engine/camera.h"
#include "standin/fight/mods.h"
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// A match as it is kept: what it was fought with, and what the fighters did at each turn. The rest follows from that,
// as bodies move the same way at every run.

struct JointChange {
    static constexpr int rightHand = 20, leftHand = 21;
    enum { GRIP = 1, RELEASE };
    int player, part; // a joint or one of the hands
    int state;        // a joint's state, GRIP or RELEASE
};
struct Recording {
    struct Stance { // of a fighter's groin when the turn began, to tell whether the fight still goes the same way
        Vector3Base pos, velocity;
    };
    struct Turn {
        int frame = 0;
        std::vector<JointChange> changes = {};
        std::vector<Stance> stances = {};
        void set(const JointChange& change);
    };
    Mod mod; // with the rules as they were in force
    std::string name, author;
    std::vector<std::string> players;
    std::vector<std::vector<int>> torn; // joints of each player
    std::vector<Turn> turns;            // in the order of their frames
    std::vector<CameraKeyFrame> keyframes;
};

namespace replay {
constexpr double slowest = 0.01, fastest = 10; // that a keyframe may ask for

// The text of a replay's file, a thing a line: a word in capitals, a number, ";" and the values.
//   FIGHTNAME 0; the name        BOUT 1; uke's name        AUTHOR 0; who saved it        CRUSH 1; uke's torn joints
//   NEWGAME 0; match and turn frames, the mod, the other rules as rule=value
//   CAMERA 120; a keyframe: speed, 1 when it glides to the next, from where, at what
//   FRAME 30; a turn begins: each fighter's stance
//   JOINT 0; tori's joints with their states      GRIP 0; left hand, right hand
std::string write(const Recording& recording);
// Nothing for a text that is no replay. Lines that can't be read are passed over and counted.
std::optional<Recording> read(std::string_view text, int& unreadable);
std::optional<Recording> load(const std::string& path); // of the file; what is wrong with it goes to the log

std::optional<std::string> locate(std::string_view path); // below the replay folder; nothing outside of it

// The same text with other keyframes; what it holds besides stays.
std::string withKeyframes(std::string_view text, const std::vector<CameraKeyFrame>& keyframes);
}
