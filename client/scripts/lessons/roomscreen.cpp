#include "client/scripts/lessons/roomscreen.h"
#include "client/base/text.h"
#include "client/ui/text.h"
#include "engine/draw.h"
#include "engine/text.h"
#include "engine/world.h"

namespace {

constexpr Color red{0.72, 0.3, 0.3}, blue{0.16, 0.66, 0.86}, grey{0.2, 0.2, 0.2}, pale{0.7, 0.7, 0.7}, green{0, 1, 0};

// Around those rows of the list.
void drawPanel(double width, double y, double height, double alpha) {
    set_color(0, 0, 0, alpha - 0.2);
    draw_quad(width - 161, y, 152, height);
    set_color(1, 1, 1, alpha - 0.05);
    draw_quad(width - 160, y + 1, 150, height - 2);
}

void drawFighters() {
    setColor(blue);
    draw_text("Maple", 10, 50, FONTS::MEDIUM);
    draw_text("Black Belt, Rank 503", 10, 80);
    setColor(red);
    draw_right_text("Birch", 10, 50, FONTS::MEDIUM);
    draw_right_text("Banana Belt, Rank 42", 10, 80);
}

// Both halves empty within it.
void drawTimer(double width, double seconds) {
    constexpr double turn = 18;
    if (seconds >= turn) return;
    const double sweep = 180 - 180 / turn * seconds;
    setColor(red, 0.5);
    draw_disk(width / 2, 60, 20, 40, 100, 1, 180, sweep, 0);
    setColor(blue, 0.5);
    draw_disk(width / 2, 60, 20, 40, 100, 1, 0, sweep, 0);
}

void drawFramesLeft() {
    const WorldState world = get_world_state();
    if (world.game_frame <= world.match_frame) return;
    set_color(1, 0.8, 0, 1);
    draw_centered_text(num(world.game_frame - world.match_frame), 0, FONTS::BIG);
}
}

void RoomScreen::draw(double width, double alpha, double seconds) const {
    if (panel == FIGHTING) drawPanel(width, 139, 42, alpha);
    if (panel == WAITING) drawPanel(width, 178, 55, alpha);
    if (panel == SPECTATORS) drawPanel(width, 229, 42, alpha);
    drawFighters();

    const std::pair<std::string, Color> rows[] = {{"~[Oak]Birch", red}, {"[Oak]Maple", blue}, {"Hazel", grey},
                                                  {"~(g)Rowan", grey},  {playername, green},  {"Tori", pale},
                                                  {"Uke", pale}};
    double y = 143;
    for (const auto& [name, color] : rows) {
        setColor(color);
        draw_right_text(asSeen(name), 20, y);
        y += 18;
    }
    drawTimer(width, seconds);
    drawFramesLeft();
}
