#include "client/ui/stage.h"
#include "client/base/guard.h"
#include "client/base/helpers.h"
#include "client/ui/lend.h"
#include "engine/chat.h"
#include "engine/game.h"
#include "engine/keyboard.h"
#include "engine/options.h"
#include "engine/rooms.h"

namespace {

constexpr const char* stageSet = "__uiStage";
ElementRef act; // nothing while the game is the player's own
Callback<bool(Callback<void()> go)> question;
bool isChatClosed = false;

void change(const Callback<void(const ElementRef& act)>& begin) {
    Stage::leave();
    runCmd("unload", false, CMD_ECHO_FORCE_DISABLED); // scripts of the player's move his fighters
    if (get_room_info()) start_new_game();            // of his own: the room goes on without him
    Stage::Changed.tell();
    const ElementRef taken = act = UIElement::make({});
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
    return room && question([name = room->name] {
               leave();
               runCmd("jo " + name);
           });
}

void Stage::leave() {
    const ElementRef left = std::exchange(act, nullptr);
    if (!left) return;
    question = {};
    remove_hooks(stageSet);
    if (std::exchange(isChatClosed, false)) openChat();
    left->kill();
    Changed.tell();
}

void Stage::play(const Callback<void()>& begin, Callback<void()> next) {
    remove_hooks(stageSet);
    begin();
    add_hook("new_game", stageSet, [next] { next(); });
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

void Stage::hear(std::string_view event, std::string_view stageSet, HookHandler handler) {
    constexpr std::string_view resting[] = {
        "draw2d", "draw_viewport", "mouse_button_down", "mouse_button_up", "mouse_move", "key_down", "key_up"};
    if (!in_array(event, resting)) return add_hook_handler(event, stageSet, std::move(handler));
    add_hook_handler(event, stageSet, HookHandler([handler = std::move(handler)](const HookArgs& args) {
                         return MV_MENU_MAIN_ISOPEN ? 0 : handler(args);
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
// rules.
bool Stage::keeps(int key, int scancode) {
    constexpr int escape = 27, enter = 13, f1 = 282, f15 = 296;
    const bool withCtrl = get_keyboard_ctrl() > 0;
    if (MV_MENU_MAIN_ISOPEN || questions)
        return key != escape && !(key >= f1 && key <= f15) && !(withCtrl && key == enter);
    const bool opensReplay = scancode == 47 || scancode == 48; // the brackets, on every layout
    return isTaken() && withCtrl && (opensReplay || key == 'm' || key == 'g');
}
