#pragma once
#include "engine/game.h"
#include "engine/world.h"
#include "standin/fight/space.h"
#include <array>
#include <string>
#include <vector>

// The bodies of a fight. What a physics engine would take over stands behind this header: they move by simple rules
// here, the same way at every run.

// Where the fight has a body. What is seen of it may have been set by a journey instead.
struct Motion {
    Vector3Base pos, velocity, spin;
    space::Turn turn;
};
struct Body {
    Vector3Base pos, sides, velocity, spin;
    MatrixMV rot;
    int shape = ODEBodyShapeType::BODY_BOX;
    double bruise = 0;
    Motion motion;
};
struct Joint {
    Vector3Base pos;
    double radius = 0;
    int state = JOINT_STATE::HOLD;
    bool dismembered = false, fractured = false;
    double bruise = 0;
    double angle = 0; // where its muscle wants it, in degrees
};
struct Fighter {
    std::string name;
    std::array<Body, 21> bodies;
    std::array<Joint, 20> joints;
    std::array<int, 2> grips = {}; // right hand, left hand
    double injury = 0, score = 0;
};
struct Object {
    Body body;
    Color color;
    int flag = 0, visibility = 1;
    double bounce = 0, mass = 1;
};

namespace fighters {
inline std::vector<Fighter> all;    // tori, uke ...
inline std::vector<Object> objects; // of the mod

void setObjects(const std::vector<std::string>& modLines); // the object blocks of a mod; other lines are passed over
void place(const GameRules& rules);                        // at the start of a match
void step();                                               // one match frame

// The state of all of it at one frame, for seeking, ghosts and rewinding.
struct Moment {
    std::vector<Fighter> all;
    std::vector<Object> objects;
};
Moment moment();
void restore(const Moment& moment);
}
