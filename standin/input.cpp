#include "standin/input.h"
#include "engine/hooks.h"
#include "standin/fight/match.h"
#include "standin/picture/scene.h"
#include "standin/talk/console.h"
#include <map>

namespace {

enum Button { PRIMARY = 1, SECONDARY = 3, WHEEL_UP = 4, WHEEL_DOWN = 5 };
constexpr int escape = 27;

bool dragging = false;        // the camera, with the secondary button
std::map<int, bool> heldKeys; // by code: whether the client kept the press

void pick() {
    const scene::Picked picked = scene::pick(input::x, input::y);
    match::select(picked.player, picked.joint, picked.body);
}
void keyAction(int code) {
    if (code == escape)
        console::toggleMainMenu();
    else if (!console::keyAction(code))
        match::keyAction(code);
}
}

void input::move(double toX, double toY) {
    const double dx = toX - x, dy = toY - y;
    x = toX;
    y = toY;
    if (dialog::isOpen()) return;
    call_hook("mouse_move", x, y);
    if (dragging)
        scene::dragCamera(dx, dy);
    else
        pick();
}

void input::button(int button, bool down) {
    if (dialog::takesButton(button, down)) return;
    taken = call_hook(down ? "mouse_button_down" : "mouse_button_up", button, x, y) != 0;
    if (button == SECONDARY) dragging = down && !taken;
}

void input::wheel(int steps) {
    if (steps == 0 || dialog::isOpen()) return;
    taken = call_hook("mouse_button_down", steps > 0 ? WHEEL_UP : WHEEL_DOWN, x, steps) != 0;
    if (!taken) scene::zoomCamera(steps);
}

void input::key(int code, int scancode, bool down) {
    taken = console::takesKey(code, down) || call_hook(down ? "key_down" : "key_up", code, scancode) != 0;
    if (down) {
        heldKeys[code] = taken;
        return;
    }
    const auto press = heldKeys.extract(code);
    if (!taken && press && !press.mapped()) keyAction(code);
}
bool input::held(int code) { return heldKeys.contains(code); }

void input::text(std::string_view text) {
    if (!console::takesText(text) && textEnabled) call_hook_text("text_input", text);
}

void input::dropFile(std::string_view path) {
    if (!dialog::isOpen()) call_hook_text("dropfile", path);
}
