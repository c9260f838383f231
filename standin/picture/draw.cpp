#include "engine/draw.h"
#include "standin/journal.h"
#include "standin/picture/canvas.h"
#include "standin/picture/picture.h"
#include "standin/picture/textures.h"
#include <algorithm>
#include <cmath>

using namespace canvas;

namespace {

float at(double value) { return static_cast<float>(value); }

// `region` is in the picture's pixels; an empty one is the whole picture.
void addPicture(const Shape& rectangle, int texture, const QuadRegion& region, double across = 1, double down = 1) {
    const int picture = textures::pictureOf(texture);
    if (picture < 0) return;
    Shape& shape = drawn.emplace_back(rectangle);
    shape.kind = PICTURE;
    shape.picture = static_cast<std::uint16_t>(picture);
    const float detail[] = {at(region.x), at(region.y), at(region.w), at(region.h)};
    std::ranges::copy(detail, shape.detail);
    shape.more[0] = at(across);
    shape.more[1] = at(down);
}
}

std::uint32_t canvas::packed(const Color& color) {
    const auto byte = [](double share) {
        return static_cast<std::uint32_t>((share > 0 ? std::min(share, 1.) : 0) * 255 + 0.5);
    };
    return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}

void set_color(double r, double g, double b, double a) {
    picture::color = {r, g, b, a};
    color = packed(picture::color);
}

void draw_quad(double x, double y, double width, double height, int texture) {
    const Shape rectangle{{at(x), at(y), at(width), at(height)}, {}, {}, color, RECTANGLE, 0};
    if (texture == -1) {
        journal::draw(picture::color, "draw_quad", x, y, width, height);
        drawn.push_back(rectangle);
        return;
    }
    journal::draw(picture::color, "draw_quad", x, y, width, height, journal::Texture{texture});
    addPicture(rectangle, texture, {});
}

void draw_quad(double x, double y, double width, double height, int texture, int mode, const Color& tint,
               const QuadRegion& region) {
    journal::draw(picture::color, "draw_quad", x, y, width, height, journal::Texture{texture}, mode, tint, region.w,
                  region.h, region.x, region.y);
    const Shape rectangle{{at(x), at(y), at(width), at(height)}, {}, {}, packed(tint), RECTANGLE, 0};
    if (mode == Draw2DQuadMode::ATLAS)
        addPicture(rectangle, texture, region);
    else if (mode == Draw2DQuadMode::PATTERNED && region.w > 0 && region.h > 0)
        addPicture(rectangle, texture, {}, width / region.w, height / region.h);
    else
        addPicture(rectangle, texture, {});
}

void draw_line(double x1, double y1, double x2, double y2, double width) {
    journal::draw(picture::color, "draw_line", x1, y1, x2, y2, width);
    const double half = width / 2, left = std::min(x1, x2), top = std::min(y1, y2);
    if (y1 == y2) // level and upright ones are sharp
        drawn.push_back({{at(left), at(y1 - half), at(std::fabs(x2 - x1)), at(width)}, {}, {}, color, RECTANGLE, 0});
    else if (x1 == x2)
        drawn.push_back({{at(x1 - half), at(top), at(width), at(std::fabs(y2 - y1))}, {}, {}, color, RECTANGLE, 0});
    else
        drawn.push_back({{at(x1), at(y1), at(x2), at(y2)}, {}, {at(width)}, color, LINE, 0});
}

void draw_triangle(const Vector3Base& a, const Vector3Base& b, const Vector3Base& c) {
    journal::draw(picture::color, "draw_triangle", a, b, c);
    drawn.push_back({{at(a.x), at(a.y), at(b.x), at(b.y)}, {at(c.x), at(c.y)}, {}, color, TRIANGLE, 0});
}

void draw_disk(double x, double y, double inner, double outer, int slices, int loops, double start, double sweep,
               int blend) {
    journal::draw(picture::color, "draw_disk", x, y, inner, outer, slices, loops, start, sweep, blend);
    if (!(outer > 0)) return;
    if (sweep < 0) start += sweep = std::max(sweep, -360.);
    sweep = std::min(std::fabs(sweep), 360.);
    const bool isPolygon = slices * 22.5 < sweep && slices > 0 && outer > 2; // finer ones look round
    drawn.push_back({{at(x), at(y), at(inner), at(outer)},
                     {at(start), at(sweep)},
                     {at(blend), at(slices)},
                     color,
                     isPolygon ? POLYGON : DISK,
                     0});
}
