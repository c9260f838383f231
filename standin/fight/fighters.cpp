#include "standin/fight/fighters.h"
#include "standin/fight/anatomy.h"
#include "standin/fight/numbers.h"
#include <algorithm>

using namespace space;

namespace {
constexpr Vector3Base middle = {1, -0.1, 0}; // of the arena
constexpr const char* names[] = {"Tori", "Uke", "Nage", "P4"};
std::vector<Object> ofMod; // as the mod places them

// Turns and places each part after the one that holds it, as the hinges' angles say.
void pose(Fighter& fighter) {
    for (const int id : anatomy::fromGroin) {
        const anatomy::Hinge& hinge = anatomy::hinges[id];
        const Motion& parent = fighter.bodies[hinge.parent].motion;
        Motion& child = fighter.bodies[hinge.child].motion;
        child.turn = parent.turn * about(hinge.axis, fighter.joints[id].angle);
        child.pos = parent.pos + parent.turn * hinge.parentPoint() - child.turn * hinge.childPoint();
    }
}

// With the sole of his lower foot at that point, turned like that from looking against y.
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
    pose(fighter);
    const Body &right = fighter.bodies[BODYPARTS::R_FOOT], &left = fighter.bodies[BODYPARTS::L_FOOT];
    const double sole = std::min(right.motion.pos.z, left.motion.pos.z) - right.sides.z / 2;
    Motion& groin = fighter.bodies[BODYPARTS::GROIN].motion;
    groin.turn = turn;
    groin.pos = pos - Vector3Base{0, 0, sole};
    pose(fighter);
    return fighter;
}

struct Start {
    Vector3Base pos;
    Turn turn;
};
// Face to face, or in a ring when there are more than two.
Start startOf(int player, int count, const GameRules& rules) {
    const Turn turn = about({0, 0, 1}, 180 + 360.0 / count * player);
    const auto pos = numbersIn(rules.engageplayerpos), angles = numbersIn(rules.engageplayerrot);
    const auto at = [&](const std::vector<double>& list, int i) {
        return 3 * player + i < int(list.size()) ? list[3 * player + i] : 0;
    };
    if (!pos.empty())
        return {middle + Vector3Base{at(pos, 0), at(pos, 1), at(pos, 2)},
                turn * fromAngles(at(angles, 0), at(angles, 1), at(angles, 2))};
    // The fists just don't meet at the usual distance of 100.
    const double apart = 0.4 * std::max(count, 2) - 0.1 + rules.engagedistance / 100.0;
    return {middle + turn * Vector3Base{0, apart / 2, rules.engageheight / 100.0},
            turn * about({0, 0, 1}, rules.engagerotation)};
}

Vector3Base seen(const std::optional<Vector3Base>& pin, const Vector3Base& real) { return pin ? *pin : real; }

void show(Body& body) {
    body.pos = body.motion.pos;
    body.rot = toMatrix(body.motion.turn);
    body.velocity = body.motion.velocity;
    body.spin = body.motion.spin;
}
void show(Fighter& fighter, const fighters::Pins& pins) {
    for (int i = 0; i < 21; ++i) {
        Body& body = fighter.bodies[i];
        show(body);
        body.pos = seen(pins.bodies[i], body.pos);
        body.velocity = seen(pins.speeds[i], body.velocity);
    }
    for (int i = 0; i < 20; ++i) {
        Joint& joint = fighter.joints[i];
        const anatomy::Hinge& hinge = anatomy::hinges[i];
        const Motion& child = fighter.bodies[hinge.child].motion;
        joint.pos = seen(pins.joints[i], child.pos + child.turn * hinge.childPoint());
        joint.dismembered |= pins.torn[i];
        joint.fractured |= pins.broken[i];
    }
    if (pins.name) fighter.name = *pins.name;
    if (pins.injury) fighter.injury = *pins.injury;
    if (pins.score) fighter.score = *pins.score;
}
}

Fighter& fighters::at(int player) {
    if (player < 0 || player >= int(all.size())) throw ScriptError("there is no player " + num(player));
    return all[player];
}
Body& fighters::bodyAt(int player, int body) {
    if (body < 0 || body >= int(anatomy::parts.size())) throw ScriptError("there is no body part " + num(body));
    return at(player).bodies[body];
}
Joint& fighters::jointAt(int player, int joint) {
    if (joint < 0 || joint >= int(anatomy::hinges.size())) throw ScriptError("there is no joint " + num(joint));
    return at(player).joints[joint];
}

void fighters::place(const GameRules& newRules) {
    rules = newRules;
    const auto pull = numbersIn(rules.gravity);
    gravity = pull.size() == 3 ? Vector3Base{pull[0], pull[1], pull[2]} : Vector3Base{};
    for (Pins& pin : pins) {
        pin.injury = pin.score = {};
        pin.torn = pin.broken = {};
    }
    frame = 0;
    blows.clear();
    clashes.clear();
    blood.clear();
    objects = ofMod;
    all.resize(std::clamp(rules.numplayers, 1, 4));
    for (int i = 0; i < int(all.size()); ++i) {
        const std::string name = all[i].name.empty() ? names[i] : all[i].name;
        const Start start = startOf(i, static_cast<int>(all.size()), rules);
        all[i] = standing(start.pos, start.turn);
        all[i].name = name;
    }
    show();
}

void fighters::setObjects(const std::vector<std::string>& modLines) { ofMod = readObjects(modLines); }

fighters::Moment fighters::moment() { return {frame, all, objects, blood, clashes}; }

void fighters::restore(const Moment& moment) {
    frame = moment.frame;
    all = moment.all;
    objects = moment.objects;
    blood = moment.blood;
    clashes = moment.clashes;
    show();
}

void fighters::show() {
    if (objects.size() < objectPins.size()) objects.resize(objectPins.size());
    for (size_t i = 0; i < all.size(); ++i) ::show(all[i], pins[i]);
    for (size_t i = 0; i < objects.size(); ++i) {
        ::show(objects[i].body);
        if (i < objectPins.size()) objects[i].body.pos = seen(objectPins[i], objects[i].body.pos);
    }
}

int fighters::forbiddenOnFloor(int player, bool sumo) {
    using namespace BODYPARTS;
    const auto allowed = [&](int body, int touch) {
        if (body == R_HAND || body == L_HAND || body == R_FOOT || body == L_FOOT) return true;
        const bool limb = body == R_TRICEPS || body == L_TRICEPS || body == R_LEG || body == L_LEG;
        return sumo && limb && touch == Body::BY_TIP;
    };
    for (int i = 0; i < 21; ++i)
        if (const int touch = all[player].bodies[i].onFloor; touch && !allowed(i, touch)) return i;
    return -1;
}
