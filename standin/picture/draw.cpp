#include "engine/draw.h"
#include "standin/journal.h"
#include "standin/picture/canvas.h"
#include "standin/picture/picture.h"
#include "standin/picture/textures.h"
#include <algorithm>
#include <cmath>

namespace canvas {
namespace {

// Written in place: a record that is put together first and copied then costs several times as much.
Shape& add(Kind kind, double a, double b, double c, double d) {
    Shape& shape = drawn.add();
    shape.place[0] = static_cast<float>(a);
    shape.place[1] = static_cast<float>(b);
    shape.place[2] = static_cast<float>(c);
    shape.place[3] = static_cast<float>(d);
    shape.color = color;
    shape.kind = kind;
    return shape;
}
void addMore(Shape& shape, double a, double b) {
    shape.more[0] = static_cast<float>(a);
    shape.more[1] = static_cast<float>(b);
}

void addRectangle(double x, double y, double width, double height) { add(RECTANGLE, x, y, width, height); }

void addDisk(double x, double y, double inner, double outer, int slices, int /*loops*/, double start, double sweep,
             int blend) {
    if (!(outer > 0)) return;
    if (sweep < 0) start += sweep = std::max(sweep, -360.);
    sweep = std::min(std::fabs(sweep), 360.);
    const bool isPolygon = slices > 0 && slices * 22.5 < sweep && outer > 2; // finer ones look round
    Shape& shape = add(isPolygon ? POLYGON : DISK, x, y, inner, outer);
    addMore(shape, start, sweep);
    shape.extra = static_cast<std::uint16_t>(isPolygon ? slices : blend != 0);
}

void addPicture(double x, double y, double width, double height, int picture, int mode, const Color& tint,
                const QuadRegion& region) {
    const bool isPattern = mode == Draw2DQuadMode::PATTERNED && region.w > 0 && region.h > 0;
    Shape& shape = add(isPattern ? PATTERN : PICTURE, x, y, width, height);
    shape.color = packed(tint);
    shape.extra = static_cast<std::uint16_t>(picture);
    if (isPattern) return addMore(shape, region.w, region.h);
    const QuadRegion part = mode == Draw2DQuadMode::ATLAS ? region : QuadRegion{};
    const double pixels[] = {part.x, part.y, part.w, part.h};
    for (int i = 0; i < 4; ++i) shape.part[i] = static_cast<std::uint16_t>(std::clamp(pixels[i] + 0.5, 0., 65535.));
}

void addLine(double x1, double y1, double x2, double y2, double width) {
    if (y1 == y2) // level and upright ones are sharp
        addRectangle(std::min(x1, x2), y1 - width / 2, std::fabs(x2 - x1), width);
    else if (x1 == x2)
        addRectangle(x1 - width / 2, std::min(y1, y2), width, std::fabs(y2 - y1));
    else
        addMore(add(LINE, x1, y1, x2, y2), width, 0);
}

// Apart from the calls themselves, which so keep their arguments in registers when nobody wants them noted.
template <auto add, class... A>
[[gnu::noinline]] void noted(const char* name, A... arguments) {
    journal::draw(picture::color, name, arguments...);
    add(arguments...);
}
}

std::uint32_t packed(const Color& color) {
    const auto byte = [](double share) {
        const double low = share > 0 ? share : 0, within = low < 1 ? low : 1; // 0 for what is no number
        return static_cast<std::uint32_t>(static_cast<int>(within * 255 + 0.5));
    };
    return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}
}

void set_color(double r, double g, double b, double a) {
    picture::color = {r, g, b, a};
    canvas::color = canvas::packed(picture::color);
}

void draw_quad(double x, double y, double width, double height, int texture) {
    if (texture != -1) return draw_quad(x, y, width, height, texture, Draw2DQuadMode::NORMAL, picture::color);
    if (journal::on) return canvas::noted<canvas::addRectangle>("draw_quad", x, y, width, height);
    canvas::addRectangle(x, y, width, height);
}

void draw_quad(double x, double y, double width, double height, int texture, int mode, const Color& tint,
               const QuadRegion& region) {
    journal::draw(picture::color, "draw_quad", x, y, width, height, journal::Texture{texture}, mode, tint, region.w,
                  region.h, region.x, region.y);
    const int picture = textures::pictureOf(texture);
    if (picture >= 0) canvas::addPicture(x, y, width, height, picture, mode, tint, region);
}

void draw_line(double x1, double y1, double x2, double y2, double width) {
    journal::draw(picture::color, "draw_line", x1, y1, x2, y2, width);
    canvas::addLine(x1, y1, x2, y2, width);
}

void draw_triangle(const Vector3Base& a, const Vector3Base& b, const Vector3Base& c) {
    journal::draw(picture::color, "draw_triangle", a, b, c);
    canvas::addMore(canvas::add(canvas::TRIANGLE, a.x, a.y, b.x, b.y), c.x, c.y);
}

void draw_disk(double x, double y, double inner, double outer, int slices, int loops, double start, double sweep,
               int blend) {
    if (journal::on)
        return canvas::noted<canvas::addDisk>("draw_disk", x, y, inner, outer, slices, loops, start, sweep, blend);
    canvas::addDisk(x, y, inner, outer, slices, loops, start, sweep, blend);
}
