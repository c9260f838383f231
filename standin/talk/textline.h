#pragma once
#include <string>
#include <string_view>

namespace Key {
// clang-format off
enum {
    BACKSPACE = 8, RETURN = 13, ESCAPE = 27, DELETE = 127, ENTER = 271, UP = 273, DOWN, RIGHT, LEFT, HOME = 278, END,
    PAGE_UP, PAGE_DOWN
};
// clang-format on
inline bool isReturn(int code) { return code == RETURN || code == ENTER; }
}

// A line that the player types into one of the engine's own boxes.
struct TextLine {
    std::string text;
    int cursor = 0; // characters before it
    int most = 256; // characters

    void put(std::string_view whole);
    void type(std::string_view typed);
    void key(int code); // moves the cursor, deletes, pastes
    void draw(double x, double y, double width, int font) const;
};

void listen_for_text(bool on); // whether the desktop is to send what is typed into one
