#include "client/ui/registry.h"
#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/console.h"
#include "engine/platform.h"
#include "engine/sound.h"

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

// A step of the wheel belongs to the window that the pointer is over, whether or not something turns there.
static int turnWheel(int button, double x, double steps) {
    const UIElement* under = nullptr;
    UIMouseHandler.walkNewestFirst([&](UIElement& e) {
        if (receivesInput(e) && !e.clickThrough && isUnder(e, MOUSE_X, MOUSE_Y)) under = &e;
        return under != nullptr;
    });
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
    int taken = 0;
    UIMouseHandler.walkNewestFirst([&](UIElement& e) {
        if (!receivesInput(e)) return false;
        if (!isUnder(e, x, y)) return false;
        if (e.window->isWindow) e.window->rise();
        press(e, button, x, y);
        taken = !e.clickThrough;
        return taken == 1;
    });
    return taken;
}

void UIElement::handleMouseUp(int button, double x, double y) {
    bool taken = false;
    orderByHeight();
    rightIsDown &= button != MOUSE_RIGHT;
    if (button == MOUSE_LEFT) handOnPresses(true);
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
        if (taken || !(isUnder(e, x, y) || wasPressedAt(e, x, y))) {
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
}

void UIElement::handleMouseHover(double x, double y) {
    MOUSE_X = x;
    MOUSE_Y = y;
    bool covered = false;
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
