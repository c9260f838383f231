#pragma once
#include <string>
#include <string_view>
#include <vector>

// The console's commands, the chat that it prints to, and the scripts that it starts.
namespace console {
struct Line {
    std::string text;
    int type = 0, tab = 0;
};
inline std::vector<Line> lines; // what was printed

void print(std::string_view text, int type, int tab = 0);    // through "console" and "console_post"
bool runScript(std::string_view path, std::string_view arg); // false when there is none by that path
void runStartupCommands();                                   // the lines of profile.mvs
void toggleMainMenu();                                       // escape
void draw();                                                 // the chat, under the client's own drawing
}

// The engine's dialog box. Modal: while it is open neither input nor a task reaches anybody else.
namespace dialog {
bool isOpen();
void draw();
void click(double x, double y);
void answer(bool yes); // runs the action; the caller then moves the pointer once
}
