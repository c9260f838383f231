#include "client/ui/registry.h"

namespace {

// A relative move across the near edge keeps the place and changes the edge that it is measured from.
double moved(double shift, double by, double parentSize) {
    const double next = shift + by;
    return next < 0 && shift >= 0 ? next - parentSize : next;
}
double fromNearEdge(double shift, double parentSize) { return shift < 0 ? parentSize + shift : shift; }
}

void UIElement::moveTo(std::optional<double> x, std::optional<double> y, bool relative) {
    if (parent) {
        if (x) shift.x = relative ? ::moved(shift.x, *x, parent->size.w) : *x;
        if (y) shift.y = relative ? ::moved(shift.y, *y, parent->size.h) : *y;
    } else {
        if (x) pos.x = relative ? pos.x + *x : *x;
        if (y) pos.y = relative ? pos.y + *y : *y;
    }
    invalidatePosition();
}

void UIElement::invalidatePosition() { moved = true; }

void UIElement::derivePos() {
    static long places = 0; // of all elements: each has a number, by which children know that theirs is out of date
    if (parent && parent->viewport) return;
    if (!moved && (!parent || placedIn == parent->placed)) return;
    if (parent) {
        pos = {parent->pos.x + fromNearEdge(shift.x, parent->size.w),
               parent->pos.y + fromNearEdge(shift.y, parent->size.h)};
        placedIn = parent->placed;
    }
    placed = ++places;
    moved = false;
}
void UIElement::updateChildPos() {
    if (parent) parent->updateChildPos();
    derivePos();
}

void UIElement::updatePos() {
    updateChildPos();
    updateBelow();
}
void UIElement::updateBelow() {
    if (viewport) return;
    for (const auto& e : child) {
        e->derivePos();
        e->updateBelow();
    }
}

// From the root down to here, each element once in a visit: what isn't shown costs nothing.
void UIElement::refreshPos(long visit) {
    if (visited == visit) return;
    visited = visit;
    if (parent) parent->refreshPos(visit);
    derivePos();
}

Point UIElement::getLocalPos(std::optional<double> x, std::optional<double> y) const {
    const double px = x.value_or(MOUSE_X), py = y.value_or(MOUSE_Y);
    if (!parent) return {px - pos.x, py - pos.y};
    const Point outer = parent->getLocalPos(px, py);
    return {outer.x - fromNearEdge(shift.x, parent->size.w), outer.y - fromNearEdge(shift.y, parent->size.h)};
}
