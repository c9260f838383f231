#include "standin/journeys/screen.h"
#include <cmath>

// Boxes that a player clicks without reading: they are known by how the menu draws them. A check box and a text field
// are a frame with a box one unit inside it, a slider's knob is a round shape.

namespace screen {
using journal::drawn;

namespace {

struct Shape {
    Seen seen;
    bool isRound = false;
};

bool isNear(double a, double b) { return std::fabs(a - b) < 0.01; }
bool isInside(const Box& outer, const Box& inner) {
    return isNear(inner.x, outer.x + 1) && isNear(inner.y, outer.y + 1) && isNear(inner.w, outer.w - 2) &&
           isNear(inner.h, outer.h - 2);
}

// A rounded shape begins with its four corners, from the top left to the bottom right one.
bool areCorners(size_t first) {
    for (size_t i = first; i < first + 4; ++i)
        if (i >= drawn.size() || drawn[i].name != "draw_disk" || drawn[i].color != drawn[first].color) return false;
    return isNear(drawn.number(drawn[first], 6), -180) && isNear(drawn.number(drawn[first], 7), 90);
}
Shape roundedShape(size_t first) {
    const Drawn &from = drawn[first], &to = drawn[first + 3];
    const double r = drawn.number(from, 3), end = drawn.number(to, 3);
    Shape shape;
    shape.seen.box = {drawn.number(from, 0) - r, drawn.number(from, 1) - r};
    shape.seen.box.w = drawn.number(to, 0) + end - shape.seen.box.x;
    shape.seen.box.h = drawn.number(to, 1) + end - shape.seen.box.y;
    shape.isRound = isNear(shape.seen.box.w, 2 * r) && isNear(shape.seen.box.h, 2 * r);
    return shape;
}

std::vector<Shape> shapes() {
    constexpr size_t roundedPieces = 7;
    std::vector<Shape> found;
    for (size_t i = 0; i < drawn.size(); ++i) {
        const Drawn& call = drawn[i];
        const bool isRounded = areCorners(i);
        if (!isRounded && (call.name != "draw_quad" || !fileOf(call).empty())) continue;
        Shape shape = isRounded ? roundedShape(i) : Shape();
        if (!isRounded)
            shape.seen.box = {drawn.number(call, 0), drawn.number(call, 1), drawn.number(call, 2),
                              drawn.number(call, 3)};
        shape.seen.color = call.color;
        shape.seen.when = call.when;
        found.push_back(shape);
        if (isRounded) i += roundedPieces - 1;
    }
    return found;
}

// The hint of an empty field is half transparent, and its cursor is no text. What was drawn before lies under it.
bool isEmpty(const Box& field, long when) {
    for (const Drawn& call : drawn) {
        if (call.when < when) continue;
        const auto text = textOf(call);
        if (text && text->color.a > 0.5 && drawn.text(call, 0) != "|" && isSamePlace(text->box, field)) return false;
    }
    return true;
}
}

std::vector<Seen> boxes() {
    std::vector<Seen> found;
    const std::vector<Shape> all = shapes();
    for (size_t i = 0; i < all.size(); ++i) {
        const Box& box = all[i].seen.box;
        if (!isInWindow(box) || all[i].seen.color.a < 1) continue; // a scroll bar's thumb lets the list shine through
        const bool isFramed = i > 0 && isInside(all[i - 1].seen.box, box);
        if (all[i].isRound || (isFramed && (isNear(box.w, box.h) || isEmpty(box, all[i].seen.when))))
            found.push_back(all[i].seen);
    }
    return found;
}
}
