#pragma once
#include "engine/types.h"
#include <string>
#include <vector>

// What the engine's own texts stand on, in layout units.
struct Area {
    double x, y, w, h;
    bool holds(double px, double py) const { return px >= x && px < x + w && py >= y && py < y + h; }
};

namespace panel {
void use(const Color& color);
void fill(const Area& area, const Color& color, double radius = 6);
// What a text of that colour is read on, whatever lies behind it.
Color against(const Color& ink, double alpha = 0.8);
void writeOutlined(std::string_view text, double x, double y, int font, const Color& ink);

// What a key does, as a row of them says it: the key on a cap of its own, and the words after it.
struct Hint {
    std::string key, text;
    void (*drawMark)(double x, double y, double radius) = nullptr; // in place of the key
};
// In the window's middle; rows count from its bottom, and are smaller where it is narrow.
void drawHints(std::vector<Hint> hints, int row = 0);
constexpr double hintWidth = 440; // of an ordinary one
double hintTop(int row = 0);
}
