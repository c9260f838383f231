#include "client/ui/registry.h"
#include <algorithm>

// What is pressed may be built anew before it is let go, as a row is when its list changes. The press then goes on in
// what stands for the same thing (`about`), wherever that lies by now.

namespace {

struct Press {
    std::weak_ptr<UIElement> element;
    std::string about;
    Rect inner, at; // its place in what stands for the thing, and in the window when the player pressed it
    bool isHandedOn = false;
};
std::vector<Press> presses; // of the left button, until it is pressed again
bool isHeld = false;

// The element or one around it.
const UIElement* findKnown(const UIElement& e) {
    const UIElement* known = &e;
    while (known && known->about.empty()) known = known->parent.get();
    return known;
}
Rect placeIn(const UIElement& outer, const UIElement& e) {
    const Point from = outer.getLocalPos(0, 0), to = e.getLocalPos(0, 0);
    return {from.x - to.x, from.y - to.y, e.size.w, e.size.h};
}

ElementRef findAgain(const Press& press) {
    ElementRef found;
    UIMouseHandler.walkNewestFirst([&](UIElement& e) {
        const UIElement* known = receivesInput(e) ? findKnown(e) : nullptr;
        if (known && known->about == press.about && placeIn(*known, e) == press.inner) found = e.shared_from_this();
        return found != nullptr;
    });
    return found;
}
}

void rememberPress(UIElement& e) {
    isHeld = true;
    if (const UIElement* known = findKnown(e))
        presses.push_back({.element = e.weak_from_this(),
                           .about = known->about,
                           .inner = placeIn(*known, e),
                           .at = {e.pos.x, e.pos.y, e.size.w, e.size.h}});
}
void forgetPresses() { presses.clear(); }

void handOnPresses(bool isReleased) {
    if (!std::exchange(isHeld, isHeld && !isReleased)) return;
    for (Press& press : presses) {
        const ElementRef before = press.element.lock();
        if (before && !before->destroyed) continue;
        const ElementRef now = findAgain(press);
        if (!now) continue;
        now->hoverState = BTN_DN;
        press.element = now;
        press.isHandedOn = true;
    }
}
bool wasPressedAt(const UIElement& e, double x, double y) {
    return std::ranges::any_of(presses, [&](const Press& press) {
        const Rect& at = press.at;
        return press.isHandedOn && press.element.lock().get() == &e && x > at.x && x < at.x + at.w && y > at.y &&
               y < at.y + at.h;
    });
}
