#pragma once
#include "engine/draw.h"

// Buttons that are drawn over the game by hand, not by the toolkit.

enum LessonButtonState { BTN_UP = 1, BTN_HOVER, BTN_DOWN };

struct LessonButton {
    double x = 0, y = 0, w = 0, h = 0;
    int state = BTN_UP;

    bool holds(double atX, double atY) const { return atX > x && atX < x + w && atY > y && atY < y + h; }
    void follow(double atX, double atY, bool pressed) {
        state = !holds(atX, atY) ? BTN_UP : pressed ? BTN_DOWN : BTN_HOVER;
    }
};

// The colour of a text that is a button.
inline void select_color_links(int state, const Color& up, double alpha = 1) {
    const Color color = state == BTN_UP ? up : state == BTN_DOWN ? Color{0.16, 0.66, 0.86} : Color{0.82, 0.39, 0.39};
    setColor(color, alpha);
}
