#pragma once
#include "engine/callback.h"
#include "standin/input.h"
#include "standin/journal.h"
#include <string>
#include <string_view>
#include <vector>

// The console's commands, the chat that it prints to, and the scripts that it starts.
namespace console {
struct Line {
    std::string text;
    int type = 0, tab = 0;
    long when = ++journal::noted;
};
inline std::vector<Line> lines; // what was printed, while journeys look

void print(std::string_view text, int type, int tab = 0); // through "console" and "console_post"
void show(std::string_view text, int type, int tab);      // past them
void run(std::string_view command, bool online = false);  // as run_cmd does, without counting as the client's call
bool knows(std::string_view command);                     // whether it is one of the console's own
void runStartupCommands();                                // the lines of profile.mvs

bool runScript(std::string_view path, std::string_view arg); // false when there is none by that path
bool isScriptFile(std::string_view path);                    // one that a player has put there
std::vector<std::string> scriptsIn(std::string_view folder); // as files of the game's folder: "belts.mvx"
void toggleMainMenu();                                       // escape
bool mainMenuIsOpen();

void draw();                    // the chat and what the game says besides, under the client's own drawing
bool click(double x, double y); // on the chat, where the client didn't keep the press

// While the dialog box or the chat's input line is open, keys and typed text are theirs: true when nobody else may see
// this one.
bool takesKey(int code, bool down);
bool takesText(std::string_view text);
// A key of the chat, at its release; false for any other.
bool keyAction(int code, const input::Modifiers& with = {});
}

// The engine's dialog box. Modal: while it is open no input reaches anybody else.
namespace dialog {
bool isOpen();
bool isRequest(); // its action is what a request of the client waits for, so no other answer may come before it
void draw();
bool takesButton(int button, bool down); // both halves of a click, so that the client never sees one of them
void click(double x, double y);
void key(int code);
void type(std::string_view text);
void answer(bool yes); // runs the action; the caller then moves the pointer once

// The engine's own questions, in the same box.
void ask(std::string_view message, std::string_view yes, Callback<void()> action, Callback<void()> refusal = {});
void askName(std::string_view message, std::string_view yes, Callback<void(std::string_view)> action,
             bool mayBeEmpty = false);
void tell(std::string_view text); // for a few seconds, over everything; nobody has to answer
}
