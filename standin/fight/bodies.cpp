#include "standin/fight/bodies.h"
#include "engine/world.h"
#include <algorithm>

using namespace space;

namespace {
constexpr int steps = 8;
constexpr double span = 0.01 / steps; // the seconds of a step
constexpr double friction = 0.9;
constexpr double slowestBounce = 0.5;
constexpr double slack = 0.3; // what has sunk into another leaves it at this speed, not at once

std::vector<Touch> touches; // of pairs that are near enough to meet in this frame

// How many balls of that thickness cover a side of a box, from end to end.
int feelersAlong(double side, double thickness) {
    const double room = side - 2 * thickness;
    if (thickness <= 0 || room < thickness) return 1;
    return room < 3 * thickness ? 2 : 3;
}
double feelerAt(int i, int count, double side, double thickness) {
    return count == 1 ? 0 : (side / 2 - thickness) * (2.0 * i / (count - 1) - 1);
}
void placeBoxFeelers(Solid& solid) {
    const Vector3Base& sides = solid.sides;
    const double thick = solid.thickness = std::min({sides.x, sides.y, sides.z}) / 2;
    const int across = feelersAlong(sides.x, thick), along = feelersAlong(sides.y, thick);
    const int up = feelersAlong(sides.z, thick);
    for (int i = 0; i < across * along * up; ++i)
        solid.feelers[solid.feelerCount++] = {feelerAt(i % across, across, sides.x, thick),
                                              feelerAt(i / across % along, along, sides.y, thick),
                                              feelerAt(i / across / along, up, sides.z, thick)};
}

double longestOf(int shape, const Vector3Base& sides) {
    if (shape == ODEBodyShapeType::BODY_BOX) return std::max({sides.x, sides.y, sides.z});
    return sides.x * 2 + (shape == ODEBodyShapeType::BODY_CYLINDER ? sides.y : 0);
}
// As if it were as hard to turn about each axis, which keeps thin limbs from whirling.
double inertia(double mass, int shape, const Vector3Base& sides) {
    const double longest = longestOf(shape, sides);
    return mass * std::max(longest * longest / 10, 0.005);
}

void measure(Solid& solid) {
    const Vector3Base& sides = solid.sides;
    solid.feelerCount = 0;
    if (solid.shape == ODEBodyShapeType::BODY_BOX) {
        placeBoxFeelers(solid);
        solid.reach = length(sides) / 2;
    } else {
        solid.thickness = sides.x;
        solid.feelers[solid.feelerCount++] = {};
        solid.reach = longestOf(solid.shape, sides) / 2;
    }
    if (solid.shape == ODEBodyShapeType::BODY_CYLINDER)
        for (const double end : {-sides.y / 2, sides.y / 2}) solid.feelers[solid.feelerCount++] = {0, 0, end};
    solid.light = solid.mass > 0 ? 1 / solid.mass : 0;
    solid.loose = solid.mass > 0 ? 1 / inertia(solid.mass, solid.shape, sides) : 0;
    solid.onFloor = false;
    solid.onlyByTip = true;
}

void turnBy(Solid& solid, const Vector3Base& angle) {
    const Turn change = Turn{0, angle.x / 2, angle.y / 2, angle.z / 2} * solid.motion.turn;
    Turn& turn = solid.motion.turn;
    turn = unit({turn.w + change.w, turn.x + change.x, turn.y + change.y, turn.z + change.z});
}
void push(Solid& solid, const Vector3Base& arm, const Vector3Base& push) {
    solid.motion.pos = solid.motion.pos + push * solid.light;
    turnBy(solid, cross(arm, push) * solid.loose);
}
double giveAt(const Solid& solid, const Vector3Base& arm, const Vector3Base& way) {
    const Vector3Base lever = cross(arm, way);
    return solid.light + dot(lever, lever) * solid.loose;
}

void flyOn(Solid& solid, const Vector3Base& gravity) {
    solid.before = solid.motion;
    if (!solid.light) return;
    solid.motion.velocity = solid.motion.velocity + gravity * span;
    solid.motion.pos = solid.motion.pos + solid.motion.velocity * span;
    turnBy(solid, solid.motion.spin * span);
}

// Turns both against each other by an angle about an axis, at most as far as that strength takes them.
void twist(Solid& parent, Solid& child, const Vector3Base& angle, double strength = 1e9) {
    const double size = length(angle), give = parent.loose + child.loose;
    if (size < 1e-12 || !give) return;
    const double force = std::min(size / give, strength * span * span);
    const Vector3Base turn = angle * (force / size);
    turnBy(parent, turn * -parent.loose);
    turnBy(child, turn * child.loose);
}

double angleBetween(const Solid& parent, const Solid& child, const Vector3Base& axis) {
    return angleAbout(inverse(parent.motion.turn) * child.motion.turn, axis);
}

void holdTurn(const Tie& tie, Solid& parent, Solid& child) {
    if (tie.kind == Tie::BALL) return;
    if (tie.kind == Tie::FIXED) {
        const Turn off = parent.motion.turn * tie.fixed * inverse(child.motion.turn);
        return twist(parent, child, Vector3Base{off.x, off.y, off.z} * (off.w < 0 ? -2 : 2));
    }
    const Vector3Base axis = parent.motion.turn * tie.axis;
    twist(parent, child, cross(child.motion.turn * tie.axis, axis));
    const double angle = angleBetween(parent, child, tie.axis), inside = std::clamp(angle, tie.back, tie.forward);
    if (tie.kind == Tie::MUSCLE)
        twist(parent, child, axis * ((tie.wanted - angle) * radians), tie.strength);
    else
        twist(parent, child, axis * ((inside - angle) * radians));
}

void holdPoint(Tie& tie, Solid& parent, Solid& child) {
    const Vector3Base parentArm = parent.motion.turn * tie.parentPoint, childArm = child.motion.turn * tie.childPoint;
    const Vector3Base gap = parent.motion.pos + parentArm - child.motion.pos - childArm;
    const double size = length(gap);
    if (size < 1e-12) return;
    const Vector3Base way = gap * (1 / size);
    const double give = giveAt(parent, parentArm, way) + giveAt(child, childArm, way);
    if (!give) return;
    tie.pull += size / give / span;
    push(parent, parentArm, gap * (-1 / give));
    push(child, childArm, gap * (1 / give));
}

// How a point of a solid has moved since the step began.
Vector3Base moved(const Solid& solid, const Vector3Base& arm) {
    const Vector3Base own = inverse(solid.motion.turn) * arm;
    return solid.motion.pos + arm - solid.before.pos - solid.before.turn * own;
}

// Moves two solids apart along a way that leads out of the second, and brakes what slides. Returns the blow it took.
double part(Solid& solid, const Vector3Base& arm, Solid* other, const Vector3Base& otherArm, const Vector3Base& way,
            double depth) {
    const double give = giveAt(solid, arm, way) + (other ? giveAt(*other, otherArm, way) : 0);
    if (!give) return 0;
    const auto slide = [&] { return moved(solid, arm) - (other ? moved(*other, otherArm) : Vector3Base{}); };
    const double met = -dot(slide(), way), apart = std::min(depth, std::max(met, 0.0) + slack * span);
    push(solid, arm, way * (apart / give));
    if (other) push(*other, otherArm, way * (-apart / give));
    if (met > slowestBounce * span) {
        solid.rebound = way * (solid.bounce * met / span);
        if (other) other->rebound = way * (-other->bounce * met / span);
    }

    const Vector3Base along = slide(), side = along - way * dot(along, way);
    const double far = length(side);
    if (far < 1e-12) return apart / give;
    const Vector3Base back = side * (-1 / far);
    const double sideGive = giveAt(solid, arm, back) + (other ? giveAt(*other, otherArm, back) : 0);
    const double brake = std::min(far / sideGive, friction * apart / give);
    push(solid, arm, back * brake);
    if (other) push(*other, otherArm, back * -brake);
    return apart / give;
}

void keepAboveFloor(Solid& solid) {
    if (!solid.light || solid.motion.pos.z > solid.reach) return;
    for (int i = 0; i < solid.feelerCount; ++i) {
        const Vector3Base arm = solid.motion.turn * solid.feelers[i] - Vector3Base{0, 0, solid.thickness};
        const double depth = -(solid.motion.pos.z + arm.z);
        if (depth <= 0) continue;
        part(solid, arm, nullptr, {}, {0, 0, 1}, depth);
        solid.onFloor = true;
        if (dot(solid.feelers[i], solid.tip) <= 0) solid.onlyByTip = false;
    }
}

// The way out of a solid for a point in its own frame, and how far that is; below 0 outside.
struct Exit {
    Vector3Base way;
    double depth;
};
Exit exitOf(const Solid& solid, const Vector3Base& point) {
    if (solid.shape != ODEBodyShapeType::BODY_BOX) {
        const double half = solid.shape == ODEBodyShapeType::BODY_CYLINDER ? solid.sides.y / 2 : 0;
        const Vector3Base out = point - Vector3Base{0, 0, std::clamp(point.z, -half, half)};
        const double away = length(out);
        return {away > 1e-9 ? out * (1 / away) : Vector3Base{1, 0, 0}, solid.sides.x - away};
    }
    const Vector3Base half = solid.sides * 0.5;
    const Vector3Base nearest = {std::clamp(point.x, -half.x, half.x), std::clamp(point.y, -half.y, half.y),
                                 std::clamp(point.z, -half.z, half.z)};
    const Vector3Base out = point - nearest;
    if (const double away = length(out); away > 1e-9) return {out * (1 / away), -away};
    const double x = half.x - std::fabs(point.x), y = half.y - std::fabs(point.y), z = half.z - std::fabs(point.z);
    if (x <= y && x <= z) return {{point.x < 0 ? -1.0 : 1.0, 0, 0}, x};
    if (y <= z) return {{0, point.y < 0 ? -1.0 : 1.0, 0}, y};
    return {{0, 0, point.z < 0 ? -1.0 : 1.0}, z};
}

double speedAt(const Solid& solid, const Vector3Base& arm, const Vector3Base& way) {
    return dot(solid.before.velocity + cross(solid.before.spin, arm), way);
}

void keepOutOf(Solid& solid, Solid& other, Touch& touch, bool swapped) {
    for (int i = 0; i < solid.feelerCount; ++i) {
        const Vector3Base centre = solid.motion.turn * solid.feelers[i];
        const Vector3Base point = solid.motion.pos + centre - other.motion.pos;
        const Exit exit = exitOf(other, inverse(other.motion.turn) * point);
        const double depth = exit.depth + solid.thickness;
        if (depth <= 0) continue;
        const Vector3Base way = other.motion.turn * exit.way, arm = centre - way * solid.thickness;
        const Vector3Base otherArm = point + way * exit.depth;
        if (!touch.force) {
            touch.pos = solid.motion.pos + arm;
            const double own = std::max(0.0, -speedAt(solid, arm, way));
            const double others = std::max(0.0, speedAt(other, otherArm, way));
            touch.firstSpeed = swapped ? others : own;
            touch.secondSpeed = swapped ? own : others;
        }
        touch.force += part(solid, arm, &other, otherArm, way, depth) / span;
    }
}

bool areHeld(const std::vector<Tie>& ties, int first, int second) {
    return std::ranges::any_of(ties, [&](const Tie& tie) {
        return (tie.parent == first && tie.child == second) || (tie.parent == second && tie.child == first);
    });
}
void findNeighbours(const std::vector<Solid>& solids, const std::vector<Tie>& ties) {
    touches.clear();
    for (int a = 0; a < int(solids.size()); ++a)
        for (int b = a + 1; b < int(solids.size()); ++b) {
            const Solid &first = solids[a], &second = solids[b];
            if (first.owner == second.owner && first.owner >= 0) continue;
            if ((!first.light && !second.light) || !first.reach || !second.reach) continue;
            const Vector3Base gap = first.motion.pos - second.motion.pos;
            const Vector3Base speed = first.motion.velocity - second.motion.velocity;
            const double near = first.reach + length(speed) * 0.01 + 0.02, both = near + second.reach;
            if (dot(gap, gap) > both * both || areHeld(ties, a, b)) continue;
            if (exitOf(second, inverse(second.motion.turn) * gap).depth > -near) touches.push_back({a, b});
        }
}

void settleSpeed(Solid& solid) {
    if (!solid.light) return;
    Vector3Base& velocity = solid.motion.velocity;
    velocity = (solid.motion.pos - solid.before.pos) * (1 / span);
    if (const double speed = length(solid.rebound); speed > 0)
        velocity = velocity + solid.rebound * (1 - dot(velocity, solid.rebound) / (speed * speed));
    solid.rebound = {};
    const Turn turned = solid.motion.turn * inverse(solid.before.turn);
    solid.motion.spin = Vector3Base{turned.x, turned.y, turned.z} * ((turned.w < 0 ? -2 : 2) / span);
}

// Flesh swings out, and sooner when it is tense.
void calm(const Tie& tie, Solid& parent, Solid& child) {
    if (tie.kind == Tie::FIXED || parent.loose + child.loose == 0) return;
    const double firmness = tie.kind == Tie::MUSCLE ? 20 : 3;
    const Vector3Base swing =
        (child.motion.spin - parent.motion.spin) * (firmness * span / (parent.loose + child.loose));
    parent.motion.spin = parent.motion.spin + swing * parent.loose;
    child.motion.spin = child.motion.spin - swing * child.loose;
}
}

void bodies::push(Motion& motion, const Vector3Base& force, double mass) {
    if (mass > 0) motion.velocity = motion.velocity + force * (0.01 / mass);
}
void bodies::twist(Motion& motion, const Vector3Base& torque, double mass, const Vector3Base& sides, int shape) {
    if (mass > 0) motion.spin = motion.spin + torque * (0.01 / inertia(mass, shape, sides));
}

double bodies::angleOf(const Tie& tie, const std::vector<Solid>& solids) {
    return angleBetween(solids[tie.parent], solids[tie.child], tie.axis);
}

const std::vector<Touch>& bodies::advance(std::vector<Solid>& solids, std::vector<Tie>& ties,
                                          const Vector3Base& gravity) {
    for (Solid& solid : solids) measure(solid);
    findNeighbours(solids, ties);
    for (int step = 0; step < steps; ++step) {
        for (Solid& solid : solids) flyOn(solid, gravity);
        for (Tie& tie : ties) {
            holdTurn(tie, solids[tie.parent], solids[tie.child]);
            holdPoint(tie, solids[tie.parent], solids[tie.child]);
        }
        for (Touch& touch : touches) {
            keepOutOf(solids[touch.first], solids[touch.second], touch, false);
            keepOutOf(solids[touch.second], solids[touch.first], touch, true);
        }
        for (Solid& solid : solids) keepAboveFloor(solid);
        for (Solid& solid : solids) settleSpeed(solid);
        for (const Tie& tie : ties) calm(tie, solids[tie.parent], solids[tie.child]);
    }
    std::erase_if(touches, [](const Touch& touch) { return !touch.force; });
    return touches;
}
