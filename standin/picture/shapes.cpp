#include "standin/picture/shapes.h"
#include "engine/draw.h"
#include "standin/fight/space.h"
#include <algorithm>

using namespace space;

namespace {
void put(float (&to)[3], double x, double y, double z) {
    to[0] = float(x);
    to[1] = float(y);
    to[2] = float(z);
}
void put(std::uint8_t (&to)[4], const Color& color) {
    const double channels[] = {color.r, color.g, color.b, color.a};
    for (int i = 0; i < 4; ++i) to[i] = channels[i] > 0 ? std::uint8_t(std::min(channels[i], 1.0) * 255 + 0.5) : 0;
}
}

void place(Shape& shape, const Vector3Base& pos, const MatrixMV& rot, const Vector3Base& core, double radius) {
    put(shape.axes[0], rot.r0, rot.r4, rot.r8);
    put(shape.axes[1], rot.r1, rot.r5, rot.r9);
    put(shape.axes[2], rot.r2, rot.r6, rot.r10);
    put(shape.middle, pos.x, pos.y, pos.z);
    put(shape.core, core.x, core.y, core.z);
    shape.radius = float(radius);
}
MatrixMV along(const Vector3Base& way) {
    const double sign = way.z < 0 ? -1 : 1;
    return toMatrix(space::unit({1 + way.z * sign, -way.y * sign, way.x * sign, 0}));
}
void setColor(Shape& shape, const Color& color, const Color& end) {
    put(shape.color, color);
    put(shape.end, end);
}

void add(Drawings& drawings, Drawing drawing, const Color& color, const Color& end) {
    setColor(drawing.shape, color, end);
    drawings.push_back(drawing);
}
Drawing line(const Vector3Base& from, const Vector3Base& to, double width) {
    Drawing drawing = {.mesh = Mesh::LINE};
    place(drawing.shape, from, {.r0 = to.x, .r4 = to.y, .r8 = to.z}, {}, width);
    return drawing;
}
Drawing rod(const Vector3Base& from, const Vector3Base& to, double radius) {
    const Vector3Base way = to - from;
    const double reach = length(way);
    const bool isBall = reach <= 0.002;
    Drawing drawing = {.mesh = isBall ? Mesh::SMALL_SPHERE : Mesh::CAPSULE};
    place(drawing.shape, from + way * 0.5, isBall ? MatrixMV{} : along(way * (1 / reach)), {0, 0, reach / 2}, radius);
    return drawing;
}

Color faint(Color color, double alpha) {
    color.a = alpha;
    return color;
}
Color paletteOr(int color, const Color& fallback) {
    return color > COLORS::NONE && color < COLORS::NUM_COLORS ? get_color_rgba(color) : fallback;
}

int keepEffect(const DrawEffect& effect) {
    if (!effect.id) return 0;
    const auto known = std::ranges::find(scene::effects, effect);
    const int place = int(known - scene::effects.begin());
    if (known == scene::effects.end()) scene::effects.push_back(effect);
    return place;
}
