#pragma once
#include "standin/journal.h"
#include <string>
#include <string_view>
#include <vector>

// What a player sees of the last frame, worked out from its drawing calls.
namespace screen {

struct Box {
    double x = 0, y = 0, w = 0, h = 0;
    double right() const { return x + w; }
    double bottom() const { return y + h; }
    double middleX() const { return x + w / 2; }
    double middleY() const { return y + h / 2; }
};
Box around(const Box& a, const Box& b);
bool isInWindow(const Box& box);              // in part at least
bool isSamePlace(const Box& a, const Box& b); // a text and its shadow
bool isSameRow(const Box& a, const Box& b);
bool isBefore(const Box& a, const Box& b); // down the screen, and to the right within a row
double distance(const Box& a, const Box& b);

// Something on the screen. A text may be made of several drawn ones: then the box holds all of them, and the rest is
// that of the first.
struct Seen {
    Box box;
    double x = 0, y = 0; // where it was drawn; of a turned text that is no corner of the box
    double scale = 1;
    int font = 0;
    Color color;
    long when = 0; // it was drawn, as journal.h counts
};

// All places of a text or a picture, as a journey writes them, in the order of drawing.
std::vector<Seen> texts(std::string_view pattern);
std::vector<Seen> pictures(std::string_view pattern);
std::vector<Seen> boxes(); // check boxes, sliders' knobs and empty fields

// For messages.
std::string nearestText(std::string_view pattern); // the one most like it, as it was drawn; empty if there is none
std::string contents();                            // a line for each text and picture

// How a text that was drawn lies; nothing for other calls, and for texts that no player sees.
std::optional<Seen> textOf(const Drawn& call);
std::optional<Seen> pictureOf(const Drawn& call);
std::string_view fileOf(const Drawn& call); // of the texture that a quad shows; empty without one
}
