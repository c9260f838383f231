#pragma once
#include <string>
#include <string_view>

// The console, the engine's own menus and its dialog box. In texts, "^" and two digits or "%" and three digits select a
// colour of the palette for what follows.

// Prints a line in the chat. It passes the "console" event first, unless it is told not to.
void echo(std::string_view text, int tab = 0, bool nocallback = false);

// Gives the console a command, or with `online` the server of the player's room. A local command has done its work when
// the call returns; the lines that it prints pass the "console" event inside the call.
void run_cmd(std::string_view command, bool online = false, bool silent = false);

namespace MenuId {
// clang-format off
enum {
    DISPLAY_FREE = 1, DISPLAY_MULTI, DISPLAY_SETUP, DISPLAY_QUIT, DISPLAY_RULES, DISPLAY_REPLAY, DISPLAY_MODS,
    DISPLAY_SCRIPTS, DISPLAY_SHADERS, DISPLAY_SAVE, DEPRECATED, DISPLAY_CUSTOM_PLAYER, DISPLAY_SUBMENU_TUTORIAL,
    DISPLAY_ABOUT, DISPLAY_BUY_CREDIT, DISPLAY_SOUNDS, DISPLAY_MOD_MAKER, DISPLAY_LOGIN, DISPLAY_MAIN, DISPLAY_CHAT
};
// clang-format on
}
void open_menu(int menu); // DISPLAY_MAIN runs the main menu's script before it returns
void close_menu();

// Asks the player, and on a yes performs the server action with that id. While the box is open the client gets no
// input. With `network` the action runs as a network task, so that the call can stand in a request; a no starts none.
void open_dialog_box(int action, std::string_view message, std::string_view data = {}, bool network = false);

void set_hint_override(std::string_view text = {}); // in place of the hint line, until it is called without a text
void set_mouse_cursor(int state, bool now = false); // for this frame; 1 points at something to click

std::string get_language(); // as in the names of the language files
void set_language(std::string_view language, bool deferred = false);

void set_build_version(std::string_view version); // for the engine's error reports
void usage_event(std::string_view name, double value = 0);

void reset_server();
int get_errno();
void run_tutorial(int tutorial);
