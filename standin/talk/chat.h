#pragma once
#include <string>
#include <string_view>

// The chat that the player sees: lines above each other at the lower left, which fade, tabs for whispers, and the line
// that is typed.
namespace chat {
void clear();
void scroll(int rows); // up, or down if below 0
void draw();

int whisperTo(std::string_view player); // its tab, opened if there is none
void choose(int tab);
void close(int tab);
inline int tab = 0; // the one that is shown

// What is typed, in typing.cpp.
inline bool hotkey = true; // opens the line
bool isTyping();
void key(int code);
void type(std::string_view text);
void drawTyping(double x, double y, double width);
void send(std::string_view text, int tab);
void command(std::string_view text); // with or without its slash

// What the game says besides, in notes.cpp.
void emote(std::string_view text); // over the head of the player's fighter
void drawNotes();
}
