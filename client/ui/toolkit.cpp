#include "client/ui/toolkit.h"
#include "client/ui/keys.h"
#include "client/ui/registry.h"
#include "client/ui/stage.h"
#include "engine/clock.h"
#include "engine/hooks.h"
#include "engine/keyboard.h"
#include "engine/options.h"
#include "engine/window.h"
#include <algorithm>
#include <map>

namespace {

constexpr const char* hookSet = "__uiManager";

void sampleFrame() {
    UIElement::lightUIMode = get_option("uilight") == 1;
    constexpr double aSecond = 60, most = 6; // after a pause things go on where they were
    const double now = clock_real(), passed = now - std::exchange(UIElement::clock, now);
    UIElement::frames = std::clamp(passed * aSecond, 0., most);
    UIElement::WorldState = get_world_state();
}

void measureWindow() {
    const WindowSize window = get_window_size();
    const WindowSafeSize safe = get_window_safe_size();
    WIN_W = window.width;
    WIN_H = window.height;
    SCREEN_RATIO = WIN_W / WIN_H;
    SAFE_X = std::max<double>(safe.x, WIN_W - safe.width - safe.x); // one margin serves both sides
    SAFE_Y = std::max<double>(safe.y, WIN_H - safe.height - safe.y);
}

void rememberHeld(int key, bool isPressed) {
    static std::map<int, HeldKeys> pressed;
    if (isPressed) pressed[key] = {get_keyboard_ctrl() > 0, get_keyboard_alt() > 0, get_shift_key_state() > 0};
    HeldWithKey = pressed[key];
    if (!isPressed) pressed.erase(key);
}

// Keys and text reach elements only while one of them holds the keyboard; otherwise they are the game's.
auto hearKeys(bool isPressed) {
    return [isPressed](int key, int scancode) {
        rememberHeld(key, isPressed);
        const auto handle = isPressed ? UIElement::handleKeyDown : UIElement::handleKeyUp;
        return (MV_MENU_INPUT_ISACTIVE && handle(key)) || Stage::keeps(key, scancode, isPressed);
    };
}
}

void loadToolkit() {
    static bool loaded = false;
    sampleFrame();
    measureWindow();
    if (std::exchange(loaded, true)) return;
    MV_MENU_DEBUG = get_option("menudebug") != 0;

    add_hook("mouse_button_down", hookSet, [](int button, double x, double y) {
        return UIElement::handleMouseDn(button, x, y) == 1 || MV_MENU_MAIN_ISOPEN == 1;
    });
    add_hook("mouse_button_up", hookSet, UIElement::handleMouseUp);
    add_hook("mouse_move", hookSet, UIElement::handleMouseHover);
    for (const char* event : {"joint_select", "body_select"}) // no fighter is found through a window
        add_hook(event, hookSet, [](int, int part) { return part >= 0 && isWindowAt(MOUSE_X, MOUSE_Y); });
    add_hook("key_down", hookSet, hearKeys(true));
    add_hook("key_up", hookSet, hearKeys(false));
    add_hook("text_input", hookSet,
             [](std::string_view text) { return MV_MENU_INPUT_ISACTIVE ? UIElement::handleInput(text) : 0; });
    add_hook("leave_game", hookSet, Stage::keepOutOfRoom);
    add_hook("new_mp_game", hookSet, Stage::leave);
    add_hook("draw2d", hookSet, sampleFrame);
    add_hook("resolution_changed", hookSet, measureWindow);
}
