#include "client/ui/stage.h"
#include "client/base/guard.h"
#include "client/base/helpers.h"
#include "client/ui/keys.h"
#include "client/ui/lend.h"
#include "engine/camera.h"
#include "engine/chat.h"
#include "engine/game.h"
#include "engine/keyboard.h"
#include "engine/options.h"
#include "engine/rooms.h"
#include "engine/rulenames.h"
#include "engine/world.h"

namespace {

ElementRef act;           // nothing while the game is the player's own
Callback<void()> putBack; // what whoever has the game may change at will
std::string nextGame;     // the hook set that waits for it
Callback<bool(Callback<void()> go)> question;
bool isChatClosed = false;

// The player's rules, for his next game. One that he begins himself has those that he has chosen for it.
std::map<std::string_view, std::string> rules;
bool hasChosen = false;

void rememberRules() {
    rules["mod"] = get_gamerule("mod");
    for (const std::string_view rule : GameRuleName::all) rules[rule] = get_gamerule(rule);
}
void giveRulesBack() {
    const auto set = [](std::string_view rule) {
        if (get_gamerule(rule) != rules[rule]) set_gamerule(rule, rules[rule]);
    };
    set("mod");
    std::ranges::for_each(GameRuleName::all, set);
}

void remember() {
    rememberRules();
    putBack = [ghost = get_ghost(), camera = get_camera_mode().mode, player = get_world_state().selected_player] {
        set_ghost(ghost);
        set_camera_mode(camera);
        enable_mouse_camera_movement();
        disable_player_select(-1);
        select_player(player, true);
    };
}

void change(const Callback<void(const ElementRef& act)>& begin) {
    Stage::leave();
    if (get_room_info()) start_new_game(); // of his own: the room goes on without him
    const ElementRef taken = act = UIElement::make({});
    Stage::Changed.tellNow();
    remember();
    if (!guarded([&] { begin(taken); }) && act == taken) Stage::leave();
}
}

void Stage::take(Callback<void(const ElementRef& act)> begin) {
    const auto go = [begin = std::move(begin)] { change(begin); };
    if (!question(go)) go();
}
void Stage::askFirst(Callback<bool(Callback<void()> go)> asked) { question = std::move(asked); }

int Stage::keepOutOfRoom() {
    const auto room = get_room_info();
    if (!room || !isTaken()) return 0;
    const auto go = [name = room->name] {
        leave();
        runCmd("jo " + name);
    };
    if (question(go)) return 1;
    leave();
    return 0;
}

void Stage::leave() {
    const ElementRef left = std::exchange(act, nullptr);
    if (!left) return;
    question = {};
    remove_hooks(nextGame);
    if (std::exchange(isChatClosed, false)) openChat();
    left->kill();
    putBack();
    if (!hasChosen) giveRulesBack();
    Changed.tellNow();
}
void Stage::quit() {
    leave();
    start_new_game();
}

void Stage::play(const Callback<void()>& begin, Callback<void()> next) {
    remove_hooks(nextGame);
    if (begin) {
        begin();
        giveRulesBack();
    }
    nextGame = listenOnce("new_game", [next] {
        hasChosen = true;
        guarded([&] { next(); });
        hasChosen = false;
    });
}

bool Stage::isTaken() { return act != nullptr; }

void Stage::setOption(const std::string& name, int value) {
    act ? lendOption(act, name, value) : set_option(name, value);
}

void Stage::closeChat() {
    isChatClosed = isTaken();
    chat_input_deactivate();
}
void Stage::openChat() {
    if (!isChatClosed && !MV_MENU_MAIN_ISOPEN) chat_input_activate();
}

void Stage::hear(std::string_view event, std::string_view set, HookHandler handler) {
    constexpr std::string_view ofGame[] = {
        "draw2d", "draw_viewport", "mouse_button_down", "mouse_button_up", "mouse_move", "key_down", "key_up"};
    const bool restsInMenu = in_array(event, ofGame);
    const auto hears = [=, with = act] { return (!act || act == with) && !(restsInMenu && MV_MENU_MAIN_ISOPEN); };
    add_hook_handler(event, set, HookHandler([hears, handler = std::move(handler)](const HookArgs& args) {
                         return hears() ? handler(args) : 0;
                     }));
}

namespace {
int questions = 0; // that lie over the game
}
void Stage::keepKeys(const ElementRef& question) {
    ++questions;
    question->atEnd([] { --questions; });
}

// The open menu keeps all but those of the window. Who has the game keeps those that lead to another replay, mod or
// rules. These act when they are let go: the press may show an event's rules.
bool Stage::keeps(int key, int scancode, bool isPressed) {
    const bool withCtrl = HeldWithKey.ctrl;
    if (MV_MENU_MAIN_ISOPEN || questions)
        return key != KEYS::ESCAPE && !(key >= KEYS::F1 && key <= KEYS::F15) && !(withCtrl && key == KEYS::ENTER);
    const bool opensReplay = scancode == 47 || scancode == 48; // the brackets, on every layout
    return isTaken() && withCtrl && (opensReplay || key == 'm' || (key == 'g' && !isPressed));
}
