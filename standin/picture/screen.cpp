#include "client/base/text.h"
#include "engine/camera.h"
#include "standin/fight/fighters.h"
#include "standin/fight/ray.h"
#include "standin/launch.h"
#include "standin/picture/arena.h"
#include "standin/picture/camera.h"
#include "standin/picture/scene.h"
#include "standin/window.h"
#include <algorithm>
#include <numbers>

// What of the world lies where in the window.

using namespace space;

namespace {

double halfHeight() { return std::tan(camera::view.fov / 2 * std::numbers::pi / 180); }

// In layout units, with the depth, which is below 0 behind the camera.
Vector3Base onScreen(const Vector3Base& point) {
    const auto axes = camera::axes(camera::view);
    const Vector3Base away = point - camera::view.pos;
    const double depth = dot(away, axes.forward);
    const double unit = layoutHeight() / 2 / halfHeight() / std::max(std::fabs(depth), 1e-6);
    return {layoutWidth() / 2 + dot(away, axes.right) * unit, layoutHeight() / 2 - dot(away, axes.up) * unit, depth};
}

const Fighter& fighter(int player) {
    if (player < 0 || player >= int(fighters::all.size())) throw ScriptError("there is no player " + num(player));
    return fighters::all[player];
}

// A journey names the part that it points at, whatever stands before it: the pointer is then just at its middle.
scene::Picked named(double x, double y) {
    const auto isThere = [&](const Vector3Base& pos) {
        const Vector3Base at = onScreen(pos);
        return std::hypot(at.x - x, at.y - y) < 0.001;
    };
    for (int player = 0; player < int(fighters::all.size()); ++player) {
        const Fighter& fighter = fighters::all[player];
        for (int i = 0; i < 20; ++i)
            if (isThere(fighter.joints[i].pos)) return {player, i, -1};
        for (int i = 0; i < 21; ++i)
            if (isThere(fighter.bodies[i].pos)) return {player, -1, i};
    }
    return {};
}
}

camera::Axes camera::axes(const Camera& camera) {
    const Vector3Base way = camera.lookat - camera.pos, side = cross(way, {0, 0, 1});
    const double distance = length(way), flat = length(side);
    if (distance < 1e-9) return {{0, 1, 0}, {0, 0, 1}, {-1, 0, 0}};
    const Vector3Base forward = way * (1 / distance);
    const Vector3Base right = flat > 1e-9 * distance ? side * (1 / flat) : Vector3Base{0, 1, 0}; // straight up or down
    return {right, cross(right, forward), forward};
}
Vector3Base camera::sight(double x, double y) {
    const Axes axes = camera::axes(view);
    const double unit = halfHeight() / (layoutHeight() / 2);
    return axes.forward + axes.right * ((x - layoutWidth() / 2) * unit) + axes.up * ((layoutHeight() / 2 - y) * unit);
}

Vector3Base get_screen_pos(double x, double y, double z) {
    const Vector3Base at = onScreen({x, y, z});
    const bool inView = at.z > 0 && at.x >= 0 && at.x <= layoutWidth() && at.y >= 0 && at.y <= layoutHeight();
    return {at.x, at.y, inView ? 0.0 : 1.0};
}
Vector3Base get_joint_screen_pos(int player, int joint) {
    if (joint < 0 || joint >= 20) throw ScriptError("there is no joint " + num(joint));
    return onScreen(fighter(player).joints[joint].pos);
}
Vector3Base get_body_screen_pos(int player, int body) {
    if (body < 0 || body >= 21) throw ScriptError("there is no body part " + num(body));
    return onScreen(fighter(player).bodies[body].pos);
}

// Joints lie half within the body and are what players reach for, so they win against what is only a little nearer.
scene::Picked scene::pick(double x, double y) {
    if (launch.journey)
        if (const Picked part = named(x, y); part.player >= 0) return part;
    constexpr double reach = 0.06;
    const Vector3Base way = camera::sight(x, y), from = camera::view.pos;
    Picked picked;
    double nearest = 1e300;
    const auto consider = [&](const std::optional<double>& distance, double bonus, const Picked& part) {
        if (!distance || *distance - bonus >= nearest) return;
        nearest = *distance - bonus;
        picked = part;
    };
    for (int player = 0; player < int(fighters::all.size()); ++player) {
        if (!arena::isShown(player)) continue;
        const Fighter& fighter = fighters::all[player];
        for (int i = 0; i < 21; ++i) {
            const Body& body = fighter.bodies[i];
            consider(meet(from, way, body.shape, body.sides, body.pos, body.rot), 0, {player, -1, i});
        }
        for (int i = 0; i < 20; ++i) {
            const Joint& joint = fighter.joints[i];
            consider(meet(from, way, ODEBodyShapeType::BODY_SPHERE, {joint.radius, 0, 0}, joint.pos, {}), reach,
                     {player, i, -1});
        }
    }
    return picked;
}
