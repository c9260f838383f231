#include "standin/talk/console.h"
#include "standin/input.h"
#include <utility>

bool console::takesKey(int, bool) { return dialog::isOpen(); }
bool console::takesText(std::string_view) { return dialog::isOpen(); }
bool console::keyAction(int) { return false; }

bool dialog::takesButton(int button, bool down) {
    static bool pressed = false;
    const bool clicked = std::exchange(pressed, isOpen() && down && button == 1) && !down;
    if (!isOpen()) return false;
    if (clicked) click(input::x, input::y);
    return true;
}
