#include "standin/fight/ray.h"
#include "engine/world.h"
#include <algorithm>

using namespace space;

namespace {

// In the shape's own frame from here on.
Vector3Base turnBack(const MatrixMV& m, const Vector3Base& v) {
    return {m.r0 * v.x + m.r4 * v.y + m.r8 * v.z, m.r1 * v.x + m.r5 * v.y + m.r9 * v.z,
            m.r2 * v.x + m.r6 * v.y + m.r10 * v.z};
}

// The first of the two places where a t² + 2 b t + c is 0, which is where a ray enters something round.
std::optional<double> entry(double a, double b, double c) {
    const double root = b * b - a * c;
    if (root < 0 || a <= 0) return {};
    const double first = (-b - std::sqrt(root)) / a;
    if (first < 0) return {};
    return first;
}

std::optional<double> meetSphere(const Vector3Base& from, const Vector3Base& way, double radius) {
    return entry(dot(way, way), dot(from, way), dot(from, from) - radius * radius);
}

std::optional<double> meetCapsule(const Vector3Base& from, const Vector3Base& way, double radius, double length) {
    const auto side = entry(way.x * way.x + way.y * way.y, from.x * way.x + from.y * way.y,
                            from.x * from.x + from.y * from.y - radius * radius);
    if (side && std::fabs(from.z + way.z * *side) <= length / 2) return side;
    const auto top = meetSphere(from - Vector3Base{0, 0, length / 2}, way, radius);
    const auto bottom = meetSphere(from + Vector3Base{0, 0, length / 2}, way, radius);
    return !top || (bottom && *bottom < *top) ? bottom : top;
}

std::optional<double> meetBox(const Vector3Base& from, const Vector3Base& way, const Vector3Base& sides) {
    double enters = -1e300, leaves = 1e300;
    for (const auto axis : {&Vector3Base::x, &Vector3Base::y, &Vector3Base::z}) {
        const double start = from.*axis, step = way.*axis, half = sides.*axis / 2;
        if (step == 0 && std::fabs(start) > half) return {};
        if (step == 0) continue;
        const double one = (-half - start) / step, other = (half - start) / step;
        enters = std::max(enters, std::min(one, other));
        leaves = std::min(leaves, std::max(one, other));
    }
    if (enters < 0 || enters > leaves) return {};
    return enters;
}
}

std::optional<double> meet(const Vector3Base& from, const Vector3Base& way, int shape, const Vector3Base& sides,
                           const Vector3Base& pos, const MatrixMV& rot) {
    const Vector3Base start = turnBack(rot, from - pos), along = turnBack(rot, way);
    if (shape == ODEBodyShapeType::BODY_SPHERE) return meetSphere(start, along, sides.x);
    if (shape == ODEBodyShapeType::BODY_CYLINDER) return meetCapsule(start, along, sides.x, sides.y);
    return meetBox(start, along, sides);
}
