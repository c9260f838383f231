#pragma once
#include <string>
#include <string_view>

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
