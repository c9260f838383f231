#include "standin/fight/fighters.h"
#include "standin/fight/anatomy.h"
#include <algorithm>

using namespace space;

namespace {
constexpr Vector3Base middle = {1, -0.1, 0}; // of the arena
constexpr const char* names[] = {"Tori", "Uke", "Nage", "P4"};

// Turns and places each part after the one that holds it, as the hinges' angles say.
void pose(Fighter& fighter) {
    for (const int id : anatomy::fromGroin) {
        const anatomy::Hinge& hinge = anatomy::hinges[id];
        const Motion& parent = fighter.bodies[hinge.parent].motion;
        Motion& child = fighter.bodies[hinge.child].motion;
        child.turn = parent.turn * about(hinge.axis, fighter.joints[id].angle);
        child.pos = parent.pos + parent.turn * (hinge.pos - anatomy::parts[hinge.parent].pos) -
                    child.turn * (hinge.pos - anatomy::parts[hinge.child].pos);
    }
}

double lowest(const Fighter& fighter) {
    double height = 1e9;
    for (const int foot : {BODYPARTS::R_FOOT, BODYPARTS::L_FOOT}) {
        const Body& body = fighter.bodies[foot];
        height = std::min(height, body.motion.pos.z - body.sides.z / 2);
    }
    return height;
}

void look(Fighter& fighter) {
    for (Body& body : fighter.bodies) {
        body.pos = body.motion.pos;
        body.rot = toMatrix(body.motion.turn);
        body.velocity = body.motion.velocity;
        body.spin = body.motion.spin;
    }
    for (int i = 0; i < 20; ++i) {
        const anatomy::Hinge& hinge = anatomy::hinges[i];
        const Motion& child = fighter.bodies[hinge.child].motion;
        fighter.joints[i].pos = child.pos + child.turn * (hinge.pos - anatomy::parts[hinge.child].pos);
    }
}

// Ready to fight at that point of the floor, turned by that angle from looking along y.
Fighter standing(const Vector3Base& pos, const Turn& turn) {
    Fighter fighter;
    for (int i = 0; i < 21; ++i) {
        fighter.bodies[i].sides = anatomy::parts[i].sides;
        fighter.bodies[i].shape = anatomy::parts[i].shape;
    }
    for (int i = 0; i < 20; ++i) {
        fighter.joints[i].radius = anatomy::hinges[i].radius;
        fighter.joints[i].angle = anatomy::hinges[i].stance;
    }
    Motion& groin = fighter.bodies[BODYPARTS::GROIN].motion;
    groin.turn = turn;
    pose(fighter);
    groin.pos = pos - Vector3Base{0, 0, lowest(fighter)};
    pose(fighter);
    look(fighter);
    return fighter;
}
}

void fighters::place(const GameRules& rules) {
    const int count = std::clamp(rules.numplayers, 1, 4);
    const double distance = 0.5 + rules.engagedistance / 100.0;
    all.resize(count);
    for (int i = 0; i < count; ++i) {
        const Turn turn = about({0, 0, 1}, 360.0 / count * i + rules.engagerotation);
        const std::string name = all[i].name.empty() ? names[i] : all[i].name;
        all[i] = standing(middle + turn * Vector3Base{0, -distance / 2, rules.engageheight / 100.0}, turn);
        all[i].name = name;
    }
}

void fighters::step() {}

fighters::Moment fighters::moment() { return {all, objects}; }

void fighters::restore(const Moment& moment) {
    all = moment.all;
    objects = moment.objects;
}
