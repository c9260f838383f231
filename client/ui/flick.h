#pragma once
#include "client/ui/element.h"
#include "engine/clock.h"
#include <algorithm>
#include <utility>

// How fast a held pointer moves along a line, however many pictures are drawn while it does. Its moves are known
// picture by picture, and the first and the last of them may hold little: so several count together.
class Flick {
    struct Mark {
        double at = 0, time = 0;
    };
    Mark from, since, last;

public:
    // It was pressed, or last rested, somewhere between two pictures.
    void begin(double at) { from = since = last = {at, (UIElement::clock + clock_real()) / 2}; }
    void move(double at) {
        constexpr double enough = 0.05;
        if (last.time - since.time >= enough) from = std::exchange(since, last);
        last = {at, clock_real()};
    }
    double speed() const { return (last.at - from.at) / std::max(last.time - from.time, 1 / 60.); } // in a second
};
