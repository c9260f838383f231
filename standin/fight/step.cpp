#include "standin/fight/anatomy.h"
#include "standin/fight/blows.h"
#include "standin/fight/fighters.h"
#include <algorithm>

using namespace space;

namespace {
constexpr double strength = 900;
constexpr double quick = 6; // degrees that a muscle turns a joint in a frame
constexpr double lead = 20; // degrees that it pulls ahead of where the joint is; more doesn't make it stronger

std::vector<Solid> solids; // 21 for each fighter, then the objects
std::vector<Tie> ties;

int solidOf(int player, int body) { return 21 * player + body; }
int solidOf(const Hold& hold) {
    return hold.kind == Hold::OBJECT ? solidOf(static_cast<int>(fighters::all.size()), hold.id)
                                     : solidOf(hold.player, hold.id);
}

// Where a limb ends, seen from the trunk.
Vector3Base tipOf(int body) {
    if (body == BODYPARTS::R_TRICEPS) return {-1, 0, 0};
    return body == BODYPARTS::L_TRICEPS ? Vector3Base{1, 0, 0} : Vector3Base{0, 0, -1};
}
void addParts(int player) {
    const Fighter& fighter = fighters::all[player];
    for (int i = 0; i < 21; ++i) {
        const Body& body = fighter.bodies[i];
        solids.push_back({.motion = body.motion,
                          .shape = body.shape,
                          .sides = body.sides,
                          .mass = anatomy::parts[i].mass,
                          .owner = player,
                          .tip = tipOf(i)});
    }
}
void addObject(const Object& object) {
    solids.push_back({.motion = object.body.motion,
                      .shape = object.body.shape,
                      .sides = object.body.sides,
                      .mass = object.flag & Object::STATIC ? 0 : object.mass,
                      .bounce = object.bounce});
}

// A joint turns toward the end of its way, holds where it is, or hangs loose.
void addJoint(int player, int id) {
    Joint& joint = fighters::all[player].joints[id];
    const anatomy::Hinge& hinge = anatomy::hinges[id];
    joint.stateBefore = joint.state;
    if (joint.dismembered) return;
    Tie tie = {.parent = solidOf(player, hinge.parent),
               .child = solidOf(player, hinge.child),
               .parentPoint = hinge.parentPoint(),
               .childPoint = hinge.childPoint(),
               .axis = hinge.axis,
               .back = hinge.back,
               .forward = hinge.forward,
               .strength = strength};
    const double angle = bodies::angleOf(tie, solids);
    if (joint.state == JOINT_STATE::FORWARD) joint.angle = std::min(joint.angle + quick, hinge.forward);
    if (joint.state == JOINT_STATE::BACK) joint.angle = std::max(joint.angle - quick, hinge.back);
    const bool loose = joint.state == JOINT_STATE::RELAX || joint.fractured;
    joint.angle = loose ? angle : std::clamp(joint.angle, angle - lead, angle + lead);
    tie.kind = loose ? Tie::HINGE : Tie::MUSCLE;
    tie.wanted = joint.angle;
    ties.push_back(tie);
}

void addHold(int player, int hand) {
    Fighter& fighter = fighters::all[player];
    Hold& hold = fighter.holds[hand];
    if (!fighter.grips[hand] || !fighters::rules.grip) hold = {};
    if (hold.player < 0) return;
    ties.push_back({.parent = solidOf(hold),
                    .child = solidOf(player, BODYPARTS::R_HAND + hand),
                    .parentPoint = hold.point,
                    .childPoint = hold.handPoint,
                    .kind = fighters::rules.grabmode ? Tie::BALL : Tie::FIXED,
                    .fixed = hold.turn});
}

// A hand that grips holds on to the first thing it touches.
void grab(int handSolid, int touched, const Vector3Base& pos) {
    const int count = static_cast<int>(fighters::all.size()), player = handSolid / 21;
    const int hand = handSolid % 21 - BODYPARTS::R_HAND;
    if (player >= count || hand < 0 || hand > 1) return;
    Fighter& fighter = fighters::all[player];
    Hold& hold = fighter.holds[hand];
    if (!fighter.grips[hand] || !fighters::rules.grip || hold.player >= 0) return;
    const int object = touched - solidOf(count, 0);
    if (object >= 0 && fighters::objects[object].flag & Object::NO_GRAB) return;

    const Motion &own = solids[handSolid].motion, &other = solids[touched].motion;
    hold.player = object >= 0 ? player : touched / 21;
    hold.kind = object >= 0 ? Hold::OBJECT : Hold::PART;
    hold.id = object >= 0 ? object : touched % 21;
    hold.point = inverse(other.turn) * (pos - other.pos);
    hold.handPoint = inverse(own.turn) * (pos - own.pos);
    hold.turn = inverse(other.turn) * own.turn;
}

// A hold that may turn breaks when it is pulled too hard, and the hand opens.
void loosen(const Tie& tie) {
    const int most = fighters::rules.tearthreshold;
    if (tie.kind != Tie::BALL || !most || tie.pull * blows::forceOf <= most) return;
    fighters::all[tie.child / 21].grips[tie.child % 21 - BODYPARTS::R_HAND] = 0;
}

void readBack(Body& body, const Solid& solid) {
    body.motion = solid.motion;
    body.onFloor = !solid.onFloor ? Body::ABOVE : solid.onlyByTip ? Body::BY_TIP : Body::LYING;
}
}

void fighters::step() {
    ++frame;
    while (!blows.empty() && blows.back().frame >= frame) blows.pop_back(); // from before a rewind
    solids.clear();
    ties.clear();
    const int count = static_cast<int>(all.size());
    for (int player = 0; player < count; ++player) addParts(player);
    for (const Object& object : objects) addObject(object);
    for (int player = 0; player < count; ++player) {
        for (const int joint : anatomy::fromGroin) addJoint(player, joint);
        for (const int hand : {0, 1}) addHold(player, hand);
    }

    blows::part();
    for (const Touch& touch : bodies::advance(solids, ties, gravity)) {
        blows::strike(touch);
        grab(touch.first, touch.second, touch.pos);
        grab(touch.second, touch.first, touch.pos);
    }
    for (const Tie& tie : ties) loosen(tie);
    for (int i = 0; i < 21 * count; ++i) readBack(all[i / 21].bodies[i % 21], solids[i]);
    for (size_t i = 0; i < objects.size(); ++i) readBack(objects[i].body, solids[21 * count + i]);
    blows::bleed();
    show();
}
