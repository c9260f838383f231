#pragma once
#include "engine/draw.h"

// For what scripts draw over the game by hand.
inline void draw_rounded_quad(double x, double y, double width, double height, double radius) {
    const double right = x + width - radius, bottom = y + height - radius;
    draw_quad(x + radius, y, width - 2 * radius, height);
    for (const double side : {x, right}) draw_quad(side, y + radius, radius, height - 2 * radius);
    draw_disk(x + radius, y + radius, 0, radius, 32, 1, 180, 90, 0);
    draw_disk(right, y + radius, 0, radius, 32, 1, 90, 90, 0);
    draw_disk(x + radius, bottom, 0, radius, 32, 1, 270, 90, 0);
    draw_disk(right, bottom, 0, radius, 32, 1, 0, 90, 0);
}
