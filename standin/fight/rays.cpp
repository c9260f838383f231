#include "engine/world.h"
#include "standin/fight/ray.h"
#include "standin/journal.h"
#include "standin/picture/camera.h"
#include <algorithm>
#include <map>

using namespace space;

// Shapes that scripts place, unseen and untouched by the fight, and the rays that they send at them.

namespace {
struct Target {
    int shape;
    Vector3Base pos, sides;
    MatrixMV rot;
};
std::map<int, Target> targets;
int lastTarget = 0;

template <class Change>
void changeTarget(int id, const Change& change) {
    if (const auto target = targets.find(id); target != targets.end()) change(target->second);
}

std::optional<RayHit> shoot(const Vector3Base& from, const Vector3Base& way, const std::vector<int>& ignored) {
    std::optional<RayHit> first;
    for (const auto& [id, target] : targets) {
        if (std::ranges::find(ignored, id) != ignored.end()) continue;
        const auto share = meet(from, way, target.shape, target.sides, target.pos, target.rot);
        if (!share || *share > 1) continue;
        const double distance = *share * length(way);
        if (!first || distance < first->distance) first = {id, distance};
    }
    return first;
}
}

std::optional<int> create_raycast_body(int shape, const Vector3Base& pos, const Vector3Base& sides,
                                       const Vector3Base& angles) {
    journal::call("create_raycast_body", shape, pos, sides, angles);
    if (shape < ODEBodyShapeType::BODY_SPHERE || shape > ODEBodyShapeType::BODY_CYLINDER) return {};
    targets[++lastTarget] = {shape, pos, sides, toMatrix(fromAngles(angles.x, angles.y, angles.z))};
    return lastTarget;
}
void set_raycast_body_pos(int body, const Vector3Base& pos) {
    journal::call("set_raycast_body_pos", body, pos);
    changeTarget(body, [&](Target& target) { target.pos = pos; });
}
void set_raycast_body_rot(int body, const Vector3Base& angles) {
    journal::call("set_raycast_body_rot", body, angles);
    changeTarget(body, [&](Target& target) { target.rot = toMatrix(fromAngles(angles.x, angles.y, angles.z)); });
}
void set_raycast_body_rot_m(int body, const MatrixMV& rot) {
    journal::call("set_raycast_body_rot_m", body, rot);
    changeTarget(body, [&](Target& target) { target.rot = rot; });
}
void set_raycast_body_sides(int body, const Vector3Base& sides) {
    journal::call("set_raycast_body_sides", body, sides);
    changeTarget(body, [&](Target& target) { target.sides = sides; });
}
void destroy_raycast_body(int body) {
    journal::call("destroy_raycast_body", body);
    targets.erase(body);
}

std::optional<RayHit> shoot_ray(const Vector3Base& from, const Vector3Base& to, const std::vector<int>& ignored) {
    return shoot(from, to - from, ignored);
}
std::optional<RayHit> shoot_camera_ray(double x, double y, double length) {
    const Vector3Base way = camera::sight(x, y);
    return shoot(camera::view.pos, way * (length / space::length(way)), {});
}
