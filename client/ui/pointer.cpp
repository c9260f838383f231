#include "client/ui/finger.h"
#include "client/ui/registry.h"
#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/console.h"
#include "engine/platform.h"
#include "engine/sound.h"
#include "engine/world.h"
#include <algorithm>
#include <cmath>

bool receivesInput(const UIElement& e) { return (e.globalid == MV_MENU_MAIN_GLOBALID) == (MV_MENU_MAIN_ISOPEN == 1); }

namespace {

bool isUnder(UIElement& e, double x, double y) {
    if (!e.displayed || e.viewport) e.updateChildPos(); // others are where they were drawn
    return x > e.pos.x && x < e.pos.x + e.size.w && y > e.pos.y && y < e.pos.y + e.size.h;
}
void playSound(int sound) {
    if (sound >= 0) play_sound(sound);
}

bool rightIsDown = false;

// ---- Fingers, which the left button stands for

struct {
    Point at, aside; // where it came down, and from there to what it was meant for
    bool isDown = false, mayClick = false;
} finger;

// The nearest place in an element, a little off its edges.
Point placeIn(const UIElement& e, double x, double y) {
    const auto along = [](double at, double from, double length) {
        const double rim = std::min(fingerSlack(), length / 2);
        return std::clamp(at, from + rim, from + length - rim);
    };
    return {along(x, e.pos.x, e.size.w), along(y, e.pos.y, e.size.h)};
}
bool isButton(const UIElement& e) { return e.btnUp || e.btnDown; }
// How far off it is: 0 at its edge, 1 where it isn't meant any more. So a small button wins against a large one.
double wayTo(const UIElement& e, double x, double y) {
    const auto along = [&](double at, double from, double length) {
        const double room = isButton(e) ? std::max(fingerSlack(), (fingerSize() - length) / 2) : fingerSize() / 2;
        return std::max({0., from - at, at - from - length}) / room;
    };
    return std::hypot(along(x, e.pos.x, e.size.w), along(y, e.pos.y, e.size.h));
}
// What acts before the finger is lifted, as a slider does, leaves what is beside it to who scrolls.
bool leavesToScroll(const UIElement& e) { return e.list || ((!e.btnUp || e.btnHover) && isInList(e)); }
bool takesPress(const UIElement& wanted, const Point& at) {
    const UIElement* last = nullptr;
    UIMouseHandler.walkNewestFirst([&](UIElement& e) {
        if (!receivesInput(e) || !isUnder(e, at.x, at.y)) return false;
        last = &e;
        return last == &wanted || !e.clickThrough;
    });
    return last == &wanted;
}

struct NearMiss {
    const UIElement* element;
    Point at;
    double distance, way;
};

// What is under the finger leaves room for what lies on it, but for no more than a quarter of its own length.
bool leavesRoom(const UIElement& under, const NearMiss& miss) {
    const UIElement& e = *miss.element;
    const bool holds = e.pos.x >= under.pos.x && e.pos.y >= under.pos.y &&
                       e.pos.x + e.size.w <= under.pos.x + under.size.w &&
                       e.pos.y + e.size.h <= under.pos.y + under.size.h;
    return holds && under.btnUp && miss.distance < std::max(under.size.w, under.size.h) / 4;
}

// A finger is broader than many a button: one that comes down beside it, where nothing else is meant, is taken there.
// What is no button, as a bar between its buttons, keeps a near miss from its background alone.
Point aim(double x, double y) {
    const Point exact{x, y};
    if (!MV_MENU_MAIN_ISOPEN && get_world_state().selected_joint >= 0) return exact; // the finger is on a joint
    std::vector<const UIElement*> under;
    std::vector<NearMiss> misses;
    UIMouseHandler.walkNewestFirst([&](UIElement& e) {
        if (!receivesInput(e)) return false;
        if (isUnder(e, x, y)) {
            if (isButton(e)) under.push_back(&e);
            return !e.clickThrough;
        }
        const double way = wayTo(e, x, y);
        if (way >= 1 || leavesToScroll(e)) return false;
        const Point at = placeIn(e, x, y);
        misses.push_back({&e, at, std::hypot(at.x - x, at.y - y), way});
        return false;
    });
    std::erase_if(misses, [&](const NearMiss& miss) {
        const UIElement& e = *miss.element;
        const bool hasRoom = isButton(e) ? std::ranges::all_of(under, [&](auto* u) { return leavesRoom(*u, miss); })
                                         : under.size() == 1 && under[0] == e.parent.get();
        return !hasRoom || !takesPress(e, miss.at);
    });
    const auto nearest = std::ranges::min_element(
        misses, {}, [](const NearMiss& miss) { return std::pair(!isButton(*miss.element), miss.way); });
    return nearest == misses.end() ? exact : nearest->at;
}

// A swipe over the menu or a list clicks nothing. What follows the finger keeps it.
void giveUpClicks(double x, double y) {
    UIMouseHandler.walkNewestFirst([&](UIElement& e) {
        if (!receivesInput(e) || e.hoverState != BTN_DN || e.btnHover) return;
        if (!MV_MENU_MAIN_ISOPEN && !isInList(e)) return; // in the fight a thumb may slip
        e.hoverState = BTN_NONE;
        if (e.textfield) e.keyboard = false;
        e.btnUpOutside(MOUSE_LEFT, x, y);
    });
    forgetPresses();
}

void press(UIElement& e, int button, double x, double y) {
    if (button == MOUSE_LEFT) rememberPress(e);
    playSound(e.downSound);
    e.pressedRight = button == MOUSE_RIGHT && (e.pressedRight || e.hoverState != BTN_DN);
    e.hoverState = BTN_DN;
    e.btnDown(button, x, y);
    if (!e.textfield || !e.isactive) return; // or it has closed itself
    e.keyboard = true;
    disable_camera_movement();
}
}

void UIElement::addMouseHandlers(Callback<bool(int, double, double)> down, Callback<void(int, double, double)> up,
                                 Callback<void(double, double)> hover, Callback<void(int, double, double)> rightUp,
                                 Callback<void(int, double, double)> upOutside) {
    if (down) btnDown = std::move(down);
    if (up) btnUp = std::move(up);
    if (hover) btnHover = std::move(hover);
    if (rightUp) btnRightUp = std::move(rightUp);
    if (upOutside) btnUpOutside = std::move(upOutside);
}

static void orderByHeight() {
    static long ordered = 0;
    putInOrder(UIMouseHandler, ordered, UIElement::liesBelow);
}

// What a press there would be for.
static const UIElement* elementAt(double x, double y) {
    const UIElement* under = nullptr;
    UIMouseHandler.walkNewestFirst([&](UIElement& e) {
        if (receivesInput(e) && !e.clickThrough && isUnder(e, x, y)) under = &e;
        return under != nullptr;
    });
    return under;
}
bool isWindowAt(double x, double y) {
    orderByHeight();
    const UIElement* under = elementAt(x, y);
    return under && std::ranges::find(UIWindows, under->window) != UIWindows.end();
}

// A step of the wheel belongs to the window that the pointer is over, whether or not something turns there.
static int turnWheel(int button, double x, double steps) {
    const UIElement* under = elementAt(MOUSE_X, MOUSE_Y);
    if (!under && !MV_MENU_MAIN_ISOPEN) return 0;
    const UIElement* window = under ? under->window : nullptr;
    UIMouseHandler.walkNewestFirst([&](UIElement& e) {
        return receivesInput(e) && e.scrollEnabled && (!window || e.window == window) && e.btnDown(button, x, steps);
    });
    return 1;
}

int UIElement::handleMouseDn(int button, double x, double y) {
    orderByHeight();
    rightIsDown |= button == MOUSE_RIGHT;
    forgetPresses();
    enable_camera_movement();
    UIKeyboardHandler.walk([](UIElement& e) { e.keyboard = e.permanentListener; });

    if (button >= MOUSE_WHEEL) return turnWheel(button, x, y);
    bool isAiming = is_mobile() && button == MOUSE_LEFT;
    const Point at = isAiming ? aim(x, y) : Point(x, y);
    if (button == MOUSE_LEFT) finger = {{x, y}, {}, true, true};
    ElementRef taker;
    UIMouseHandler.walkNewestFirst([&](UIElement& e) {
        if (!receivesInput(e)) return false;
        if (!isUnder(e, at.x, at.y)) return false;
        if (e.window->isWindow) e.window->rise();
        if (isAiming && isButton(e)) { // where the finger may roll a little, also at an edge
            const Point inside = placeIn(e, x, y);
            finger.aside = {inside.x - x, inside.y - y};
            isAiming = false;
        }
        if (!e.clickThrough) taker = e.shared_from_this();
        press(e, button, x, y);
        return taker != nullptr;
    });
    // A drag that begins on a button scrolls the list around it.
    if (taker && button == MOUSE_LEFT && taker->hoverState == BTN_DN && !taker->btnHover)
        pressListsAround(*taker, x, y);
    return taker != nullptr;
}

void UIElement::handleMouseUp(int button, double x, double y) {
    bool taken = false;
    orderByHeight();
    rightIsDown &= button != MOUSE_RIGHT;
    if (button == MOUSE_LEFT) handOnPresses(true);
    const Point at = button == MOUSE_LEFT ? Point(x + finger.aside.x, y + finger.aside.y) : Point(x, y);
    UIMouseHandler.walkNewestFirst([&](UIElement& e) {
        if (!receivesInput(e)) return false;
        if (button == MOUSE_RIGHT && isUnder(e, x, y)) {
            playSound(e.upSound);
            e.btnRightUp(button, x, y);
            return true;
        }
        if (button != MOUSE_LEFT || e.hoverState != BTN_DN) return false;
        e.hoverState = BTN_NONE;
        e.pressedRight = false;
        if (taken || !(isUnder(e, at.x, at.y) || wasPressedAt(e, at.x, at.y))) {
            e.btnUpOutside(button, x, y);
            return false;
        }
        if (!is_mobile()) e.hoverState = BTN_HVR; // no pointer remains after a touch
        playSound(e.upSound);
        taken = !e.clickThrough;
        e.btnUp(button, x, y);
        set_mouse_cursor(1);
        return false;
    });
    if (button != MOUSE_LEFT) return;
    finger = {};
    if (is_mobile()) handleMouseHover(x, y);
}

void UIElement::handleMouseHover(double x, double y) {
    MOUSE_X = x;
    MOUSE_Y = y;
    const bool isSwipe = std::max(std::fabs(x - finger.at.x), std::fabs(y - finger.at.y)) >= fingerSlack();
    if (isSwipe && std::exchange(finger.mayClick, false) && is_mobile()) giveUpClicks(x, y);
    bool covered = is_mobile() && !finger.isDown; // nothing is there any more
    orderByHeight();
    handOnPresses();
    UIMouseHandler.walkNewestFirst([&](UIElement& e) {
        if (!receivesInput(e)) return;
        if (e.hoverState == BTN_DN) { // follows the drag wherever the pointer is
            covered |= !e.hoverThrough;
            if (!e.pressedRight || rightIsDown) e.btnHover(x, y);
            return;
        }
        if ((covered && !e.scrollableListTouchScrollActive) || !isUnder(e, x, y)) {
            e.hoverState = BTN_NONE;
            return;
        }
        if (e.hoverState == BTN_NONE) {
            playSound(e.hoverSound);
            e.hoverClock = clock_real();
        }
        e.hoverState = BTN_HVR;
        covered |= !e.hoverThrough;
        e.btnHover(x, y);
        set_mouse_cursor(1);
    });
}
