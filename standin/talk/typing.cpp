#include "client/base/outside.h"
#include "engine/chat.h"
#include "engine/draw.h"
#include "engine/globals.h"
#include "engine/hooks.h"
#include "engine/keyboard.h"
#include "engine/options.h"
#include "standin/input.h"
#include "standin/journal.h"
#include "standin/service/account.h"
#include "standin/settings/settings.h"
#include "standin/talk/chat.h"
#include "standin/talk/console.h"
#include "standin/talk/crowd.h"
#include "standin/talk/rooms.h"
#include "standin/talk/textline.h"
#include <algorithm>
#include <deque>
#include <map>

// The chat's input line, and who gets the keyboard.

namespace {

TextLine line;
bool typing = false;
std::deque<std::string> history;
size_t recalled = 0; // its place in the history; past the end is what is being typed

void open(bool opened) {
    if (typing == opened) return;
    typing = opened;
    recalled = history.size();
    line.put("");
    listen_for_text(typing);
}

void remember(std::string_view text) {
    history.emplace_back(text);
    if (history.size() > 100) history.pop_front();
}
void recall(size_t place) {
    recalled = std::min(place, history.size());
    line.put(recalled < history.size() ? history[recalled] : "");
}

void submit() {
    const std::string text = line.text;
    open(false);
    if (text.empty()) return;
    remember(withoutPassword(text));
    if (text.size() > 1 && text[0] == '/' && text[1] != ' ')
        chat::command(text);
    else
        chat::send(text, chat::tab);
}
}

// The console's own command or else one for the room. What nobody knows is offered to the client.
void chat::command(std::string_view text) {
    if (text.starts_with('/')) text.remove_prefix(1);
    const bool known = console::knows(text), inRoom = rooms::current();
    if (known || inRoom || !call_hook_text("command", text)) console::run(text, !known && inRoom);
}

bool chat::isTyping() { return typing; }
void chat::type(std::string_view text) { line.type(text); }
void chat::key(int code) {
    if (code == KEYS::ESCAPE) return open(false);
    if (KEYS::isEnter(code)) return submit();
    if (code == KEYS::UP) return recall(recalled ? recalled - 1 : 0);
    if (code == KEYS::DOWN) return recall(recalled + 1);
    if (code == KEYS::PAGE_UP || code == KEYS::PAGE_DOWN)
        console::keyAction(code);
    else
        line.key(code);
}
void chat::drawTyping(double x, double y, double width) {
    set_color(0.55, 0.05, 0.05, 1);
    draw_quad(x, y, width, 24);
    set_color(1, 1, 1, 1);
    draw_quad(x + 1, y + 1, width - 2, 22);
    set_color(0.05, 0.05, 0.05, 1);
    line.draw(x + 6, y + 4, width - 16, FONTS::SMALL);
}

void chat::send(std::string_view text, int tab) {
    const std::string& nick = account::known.nick;
    const std::string said = "^07<^05" + (nick.empty() ? "You" : nick) + "^07> " + std::string(text);
    if (tab) {
        console::print(said, MSGTYPE::WHISPER, tab);
        crowd::hear(get_chat_tab_name(tab));
    } else if (rooms::current())
        rooms::say(text);
    else
        console::print(said, MSGTYPE::USER);
}

bool console::takesKey(int code, bool down) {
    static std::map<int, bool> pressed; // whether the press was ours: then nobody else hears of the release
    if (!down) {
        const auto key = pressed.extract(code);
        return dialog::isOpen() || (key && key.mapped());
    }
    const bool open = dialog::isOpen() || typing;
    const auto [key, isNew] = pressed.try_emplace(code, open);
    const bool decides = KEYS::isEnter(code) || code == KEYS::ESCAPE; // held down it doesn't answer the next question
    if (open && (isNew || !decides)) dialog::isOpen() ? dialog::key(code) : chat::key(code);
    return open || key->second;
}
bool console::takesText(std::string_view text) {
    if (dialog::isOpen())
        dialog::type(text);
    else if (typing)
        chat::type(text);
    else
        return false;
    return true;
}

bool console::keyAction(int code, const input::Modifiers& with) {
    constexpr int page = 10, all = 1 << 20; // rows
    if (!code || with.ctrl || with.alt) return false;
    if (code == 't' || KEYS::isEnter(code)) {
        if (!chat::hotkey || !get_option("chat") || mainMenuIsOpen()) return false;
        open(true);
    } else if (code == KEYS::PAGE_UP || code == KEYS::PAGE_DOWN)
        chat::scroll(code == KEYS::PAGE_UP ? page : -page);
    else if (code == KEYS::HOME || code == KEYS::END)
        chat::scroll(code == KEYS::HOME ? all : -all);
    else if (code == get_option("chattoggle"))
        settings().options["chat"] = !get_option("chat");
    else if (code == get_option("replayhudtoggle"))
        return runScript("system/replay_hud", "");
    else
        return false;
    return true;
}

void chat_input_activate() {
    journal::call("chat_input_activate");
    chat::hotkey = true;
}
void chat_input_deactivate() {
    journal::call("chat_input_deactivate");
    chat::hotkey = false;
    open(false);
}
bool chat_input_is_active() { return typing; }
void chat_input_clear() {
    journal::call("chat_input_clear");
    line.put("");
}

std::vector<std::string> get_chat_history() { return {history.begin(), history.end()}; }
void add_chat_history(std::string_view text) {
    journal::call("add_chat_history", text);
    remember(text);
}
void send_chat_message(std::string_view text, int tab) {
    journal::call("send_chat_message", text, tab);
    chat::send(text, tab);
}
