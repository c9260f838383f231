#include "standin/journeys/screen.h"
#include "client/base/text.h"
#include "client/ui/text.h"
#include "engine/globals.h"
#include "engine/text.h"
#include "standin/window.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace screen {
using journal::drawn;

namespace {

constexpr double leastAlpha = 1. / 512; // less than that leaves every pixel as it was

// Where each of them has its arguments.
constexpr size_t none = 100;
struct TextCall {
    std::string_view name;
    size_t x, y, font, scale = none, angle = none;
};
constexpr TextCall textCalls[] = {{"draw_text_angle_scale", 1, 2, 5, 4, 3},
                                  {"draw_text", 1, 2, 3},
                                  {"draw_right_text", 1, 2, 3},
                                  {"draw_centered_text", none, 1, 2},
                                  {"draw_boxed_text", 1, 2, 6}};

double overlap(double from, double to, double otherFrom, double otherTo) {
    return std::min(to, otherTo) - std::max(from, otherFrom);
}

// Around its top left corner, clockwise.
Box turned(const Box& box, double angle) {
    const double radians = angle * std::numbers::pi / 180, c = std::cos(radians), s = std::sin(radians);
    const double xs[] = {0, box.w * c, box.w * c - box.h * s, -box.h * s};
    const double ys[] = {0, box.w * s, box.w * s + box.h * c, box.h * c};
    const auto [left, right] = std::ranges::minmax(xs);
    const auto [top, bottom] = std::ranges::minmax(ys);
    return {box.x + left, box.y + top, right - left, bottom - top};
}
}

Box around(const Box& a, const Box& b) {
    const double x = std::min(a.x, b.x), y = std::min(a.y, b.y);
    return {x, y, std::max(a.right(), b.right()) - x, std::max(a.bottom(), b.bottom()) - y};
}
bool isInWindow(const Box& box) {
    return box.x < layoutWidth() && box.y < layoutHeight() && box.right() > 0 && box.bottom() > 0;
}
bool isSameRow(const Box& a, const Box& b) {
    return overlap(a.y, a.bottom(), b.y, b.bottom()) > std::min(a.h, b.h) / 2;
}
bool isSamePlace(const Box& a, const Box& b) {
    return isSameRow(a, b) && overlap(a.x, a.right(), b.x, b.right()) > std::min(a.w, b.w) / 2;
}
bool isBefore(const Box& a, const Box& b) { return isSameRow(a, b) ? a.x < b.x : a.y < b.y; }
double distance(const Box& a, const Box& b) {
    return std::hypot(std::max(0., -overlap(a.x, a.right(), b.x, b.right())),
                      std::max(0., -overlap(a.y, a.bottom(), b.y, b.bottom())));
}

std::optional<Seen> textOf(const Drawn& call) {
    if (call.color.a < leastAlpha) return {};
    const auto known = std::ranges::find(textCalls, call.name, &TextCall::name);
    if (known == std::end(textCalls)) return {};
    const int font = int(drawn.number(call, known->font, FONTS::SMALL));
    const double scale = drawn.number(call, known->scale, 1);
    Box box{drawn.number(call, known->x), drawn.number(call, known->y),
            get_string_length(drawn.text(call, 0), font) * scale, getFontMod(font) * 10 * scale};
    if (call.name == "draw_right_text") box.x = layoutWidth() - box.x - box.w;
    if (call.name == "draw_centered_text") box.x = (layoutWidth() - box.w) / 2;
    if (call.name == "draw_boxed_text") box.w = drawn.number(call, 3), box.h = drawn.number(call, 4);
    const double x = box.x, y = box.y;
    if (const double angle = drawn.number(call, known->angle)) box = turned(box, angle);
    if (!isInWindow(box)) return {};
    return Seen{box, x, y, scale, font, call.color, call.when};
}

std::string_view fileOf(const Drawn& call) {
    const std::string_view file = call.name == "draw_quad" ? drawn.text(call, 4) : "";
    return file == "-1" ? "" : file;
}
std::optional<Seen> pictureOf(const Drawn& call) {
    if (fileOf(call).empty()) return {};
    Seen seen{.color = call.color, .when = call.when};
    seen.box = {drawn.number(call, 0), drawn.number(call, 1), drawn.number(call, 2), drawn.number(call, 3)};
    seen.x = seen.box.x;
    seen.y = seen.box.y;
    if (const auto tint = drawn.list(call, 6); tint.size() == 4) seen.color = {tint[0], tint[1], tint[2], tint[3]};
    if (seen.color.a < leastAlpha || !isInWindow(seen.box)) return {};
    return seen;
}

std::vector<Seen> pictures(std::string_view pattern) {
    const journal::Pattern described(pattern);
    std::vector<Seen> found;
    for (const Drawn& call : drawn)
        if (const auto seen = pictureOf(call); seen && described.fits(fileOf(call))) found.push_back(*seen);
    return found;
}

std::string contents() {
    std::string lines;
    for (const Drawn& call : drawn) {
        const auto text = textOf(call), picture = text ? text : pictureOf(call);
        if (!picture) continue;
        const Box& box = picture->box;
        lines += "  " + num(std::round(box.x)) + "," + num(std::round(box.y)) + "  ";
        lines += text ? '"' + std::string(drawn.text(call, 0)) + '"' : std::string(fileOf(call));
        lines += '\n';
    }
    return lines;
}
}
