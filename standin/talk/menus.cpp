#include "engine/console.h"
#include "engine/game.h"
#include "engine/hooks.h"
#include "engine/scripts.h"
#include "standin/folder.h"
#include "standin/hooks.h"
#include "standin/launch.h"
#include "standin/picture/gpu.h"
#include "standin/service/account.h"
#include "standin/talk/console.h"
#include "standin/talk/rooms.h"
#include "standin/talk/words.h"
#include "standin/window.h"
#include <SDL.h>
#include <map>

// The scripts that the engine starts, and its own menus.

namespace {

constexpr std::string_view mainMenu = "system/menu_main";
std::map<std::string, Callback<void()>, std::less<>> scripts;
int errors = 0; // of scripts

// "/belts.mvx" and "data/script/belts" are the script "belts".
std::string_view scriptName(std::string_view path) {
    if (path.starts_with("data/script/")) path.remove_prefix(12);
    if (path.starts_with('/')) path.remove_prefix(1);
    if (path.ends_with(".mvx")) path.remove_suffix(4);
    return path;
}

void playFreely() {
    if (console::mainMenuIsOpen()) console::runScript(mainMenu, "");
    rooms::leave();
    journal::unnoted([] { start_new_game(); });
    console::runScript("system/mods", ""); // to choose what is played
}
void quit() {
    SDL_Event event{.type = SDL_QUIT};
    if (gpu::screen) SDL_PushEvent(&event);
}

// The client's own windows.
std::string_view scriptOf(int menu) {
    using namespace MenuId;
    return menu == DISPLAY_RULES ? "system/gamerules" : menu == DISPLAY_MODS ? "system/mods" : "";
}

// Menus that this engine doesn't have, and what does their work.
std::string_view insteadOf(int menu) {
    using namespace MenuId;
    switch (menu) {
    case DISPLAY_MULTI:
        return "Rooms are in the main menu; or type /join NAME";
    case DISPLAY_REPLAY:
        return "Replays are in the main menu; or type /loadreplay PATH";
    case DISPLAY_SCRIPTS:
        return "Scripts are in the main menu; or type /ls PATH";
    case DISPLAY_SHADERS:
        return "There is no menu for shaders here: type /lws NAME";
    case DISPLAY_SAVE:
        return "Type /savereplay NAME to save this fight";
    case DISPLAY_CUSTOM_PLAYER:
        return "Type /loadplayer 0 NAME to wear what that player wears";
    case DISPLAY_MOD_MAKER:
        return "There is no mod maker in this game";
    default:
        return "This game has no such menu";
    }
}
}

void add_script(std::string_view path, Callback<void()> script) {
    scripts.insert_or_assign(std::string(scriptName(path)), std::move(script));
}

bool console::isScriptFile(std::string_view path) {
    const std::string file = "data/script/" + std::string(scriptName(path));
    return folder::read(file + ".mvx") || folder::read(file);
}

std::vector<std::string> console::scriptsIn(std::string_view folder) {
    std::vector<std::string> names;
    for (const auto& [name, script] : scripts) {
        const std::string file = "data/script/" + name + ".mvx";
        const size_t slash = file.rfind('/');
        if (std::string_view(file).substr(0, slash) == folder) names.push_back(file.substr(slash + 1));
    }
    return names;
}

bool console::runScript(std::string_view path, std::string_view arg) {
    const auto found = scripts.find(scriptName(path));
    if (found == scripts.end()) return false;
    ARG = arg;
    try {
        found->second();
    } catch (const std::exception& error) {
        ++errors;
        log_line("script " + std::string(path) + ": " + error.what());
    }
    return true;
}

// The client draws its main menu under this hook set, from its opening to its end.
bool console::mainMenuIsOpen() { return has_hook("draw2d", "__mvMainMenuVisual"); }

void console::toggleMainMenu() {
    const bool before = mainMenuIsOpen();
    runScript(mainMenu, "");
    if (mainMenuIsOpen() == before) call_hook("leave_game");
}

namespace {
void askWhoPlays() {
    const bool isSomebody = !account::known.nick.empty();
    std::string question = spoken("Play under which name?");
    if (isSomebody) question += "\n" + spoken("Without one you log out.");
    dialog::askName(
        question, spoken("Log in"), [](std::string_view name) { account::login(name); }, isSomebody);
}
}

void open_menu(int menu) {
    journal::call("open_menu", menu);
    if (menu == MenuId::DISPLAY_MAIN) return console::toggleMainMenu();
    if (const std::string_view script = scriptOf(menu); !script.empty()) {
        console::runScript(script, "");
        return;
    }
    // A journey says itself what follows: who logs in, which game begins.
    if (!launch.service && menu != MenuId::DISPLAY_MOD_MAKER) return;
    switch (menu) {
    case MenuId::DISPLAY_FREE:
        playFreely();
        break;
    case MenuId::DISPLAY_LOGIN:
        askWhoPlays();
        break;
    case MenuId::DISPLAY_QUIT:
        dialog::ask(spoken("Leave the game?"), spoken("Quit"), quit);
        break;
    default:
        console::print(insteadOf(menu), MSGTYPE::INGAME);
        if (console::mainMenuIsOpen()) dialog::tell(insteadOf(menu)); // which covers the chat
    }
}
void close_menu() {
    journal::call("close_menu");
    if (console::mainMenuIsOpen()) console::runScript(mainMenu, "");
}

void set_mouse_cursor(int state, bool now) {
    journal::call("set_mouse_cursor", state, now);
    window.cursor = state;
}
void set_build_version(std::string_view version) { journal::call("set_build_version", version); }
void usage_event(std::string_view name, double value) { journal::call("usage_event", name, value); }

void reset_server() {
    journal::call("reset_server");
    rooms::send("reset");
}
int get_errno() { return errors; }
void run_tutorial(int tutorial) {
    journal::call("run_tutorial", tutorial);
    const std::string script = "tutorial/tutorial" + std::to_string(tutorial);
    if (!console::runScript(script, "")) log_line("there is no script " + script);
}
