#include "standin/talk/chat.h"
#include "client/ui/look.h"
#include "client/ui/text.h"
#include "engine/chat.h"
#include "engine/clock.h"
#include "engine/draw.h"
#include "engine/options.h"
#include "engine/text.h"
#include "standin/fight/course.h"
#include "standin/journal.h"
#include "standin/talk/console.h"
#include "standin/talk/panel.h"
#include "standin/talk/words.h"
#include "standin/window.h"
#include <algorithm>
#include <deque>
#include <map>

namespace {

struct Message {
    std::string text;
    int type, tab;
    double since;
    double width = 0; // that the rows were made for
    std::vector<std::string> rows = {};
};
constexpr size_t mostMessages = 1000;
std::deque<Message> messages;

constexpr int compactRows = 10, fullRows = 20;             // the second while something is typed
constexpr double continued = 15;                           // how far the rows that go on with a message stand in
constexpr double rowHeight = 17, shownFor = 20, fades = 2; // seconds
int scrolled = 0;                                          // rows

struct Tab {
    std::string player;
    bool unread = false;
};
std::map<int, Tab> tabs; // of whispers
int tabsHiddenIn = -1;   // the game in which they were

double left() { return inUnits(window.safeLeft) + 15; }
double bottom() {
    const bool hasBar = match::world.replay_mode && !match::world.game_type; // of the player's own replays
    return layoutHeight() - inUnits(window.safeBottom) - (hasBar ? 160 : 70);
}
double width() { return std::clamp((layoutWidth() - panel::hintWidth) / 2 - left() - 10, 200., 560.); }

int colourOf(int type) {
    switch (type) {
    case MSGTYPE::SERVER:
        return COLORS::MSG_SERVER;
    case MSGTYPE::URL:
        return COLORS::MSG_URL;
    case MSGTYPE::INGAME:
        return COLORS::MSG_INGAME;
    case MSGTYPE::USER:
        return COLORS::MSG_USER;
    case MSGTYPE::PLAYER:
        return COLORS::MSG_PLAYER;
    case MSGTYPE::WHISPER:
        return COLORS::MSG_WHISPER;
    default:
        return COLORS::MSG_NOTYPE;
    }
}

const std::vector<std::string>& rowsOf(Message& message) {
    if (message.width != width()) {
        message.width = width();
        message.rows = wrapped(chatLine(message.text), FONTS::SMALL, message.width - continued);
    }
    return message.rows;
}

// What the game itself says is seen in every tab: a player may give commands in any.
bool isInTab(const Message& message) {
    const bool byPlayer = message.type >= MSGTYPE::USER && message.type < MSGTYPE::ECHO;
    return message.tab == chat::tab || (!message.tab && !byPlayer);
}

double visibility(const Message& message) {
    if (chat::isTyping() || scrolled) return 1;
    return std::clamp((message.since + shownFor - clock_real()) / fades, 0., 1.);
}

// Between `x` and the other edge, as the language is read.
void drawRow(const std::string& row, int type, double x, double indent, double y, double alpha) {
    if (row.find_first_not_of(' ') == row.npos) return;
    const double length = get_string_length(row, FONTS::SMALL);
    x += readsFromTheRight() ? width() - indent - length : indent;
    const Color color = get_color_rgba(colourOf(type));
    panel::use(panel::against(color, 0.8 * alpha));
    draw_quad(x - 5, y, length + 10, rowHeight);
    set_color(color.r, color.g, color.b, alpha);
    draw_text(row, x, y + 1, FONTS::SMALL);
}

void drawRows(double x, double y) {
    int skip = scrolled, room = get_cur_chat_lines();
    for (auto message = messages.rbegin(); message != messages.rend() && room > 0; ++message) {
        if (!isInTab(*message)) continue;
        const double alpha = visibility(*message);
        if (alpha <= 0) return;
        const auto& rows = rowsOf(*message);
        for (auto row = rows.rbegin(); row != rows.rend() && room > 0; ++row) {
            if (skip-- > 0) continue;
            const double indent = row + 1 == rows.rend() ? 0 : continued;
            drawRow(*row, message->type, x, indent, y -= rowHeight, alpha);
            --room;
        }
    }
}

// The main chat's tab and those of the whispers, from left to right, until `visit` gives true. It gets the tab's id,
// name, place and width.
constexpr double tabHeight = 20;
double tabsTop() { return bottom() + 5; }
template <class F>
bool walkTabs(F visit) {
    if (tabs.empty() || tabsHiddenIn == match::games) return false;
    double x = left() - 5;
    const auto next = [&](int id, std::string_view name) {
        const double w = get_string_length(name, FONTS::SMALL) + (id ? 32 : 16), at = x;
        x += w + 4;
        return visit(id, name, at, w);
    };
    if (next(0, "Chat")) return true;
    return std::ranges::any_of(tabs, [&](const auto& tab) { return next(tab.first, asSeen(tab.second.player)); });
}

void drawTabs() {
    walkTabs([](int id, std::string_view name, double x, double w) {
        if (id == chat::tab)
            set_color(0.67, 0.11, 0.11, 1);
        else if (id && tabs[id].unread)
            set_color(0.965, 0.606, 0.109, 1);
        else
            set_color(0.55, 0.05, 0.05, 0.7);
        draw_quad(x, tabsTop(), w, tabHeight);
        set_color(1, 1, 1, 1);
        draw_text(name, x + 8, tabsTop() + 3, FONTS::SMALL);
        if (id) draw_text("x", x + w - 16, tabsTop() + 2, FONTS::SMALL);
        return false;
    });
}
}

void console::show(std::string_view text, int type, int tab) {
    if (journal::on) lines.push_back({std::string(text), type, tab});
    if (tab && !tabs.contains(tab)) tabs[tab].player = senderOf(text);
    if (tab) tabs[tab].unread = tab != chat::tab;
    messages.push_back({std::string(text), type, tab, clock_real()});
    if (messages.size() > mostMessages) messages.pop_front();
}
void chat::clear() {
    messages.clear();
    scrolled = 0;
}
void chat::scroll(int rows) { scrolled = std::clamp(scrolled + rows, 0, std::max(get_total_chat_lines() - 1, 0)); }

void chat::draw() {
    drawRows(left(), bottom());
    drawTabs();
    if (isTyping()) drawTyping(left() - 5, tabsTop() + tabHeight + 5, width() + 10);
}

void console::draw() {
    if (mainMenuIsOpen()) return; // which covers all of it
    chat::drawNotes();
    if (get_option("chat")) chat::draw();
}
bool console::click(double x, double y) {
    if (!get_option("chat") || y < tabsTop() || y > tabsTop() + tabHeight) return false;
    return walkTabs([&](int id, std::string_view, double from, double w) {
        if (x < from || x > from + w) return false;
        if (id && x > from + w - 20)
            chat::close(id);
        else
            chat::choose(id);
        return true;
    });
}

int chat::whisperTo(std::string_view player) {
    for (const auto& [id, tab] : tabs)
        if (sameName(tab.player, player)) return id;
    const int id = tabs.empty() ? 1 : tabs.rbegin()->first + 1;
    tabs[id].player = player;
    return id;
}
void chat::choose(int id) {
    tab = id;
    scrolled = 0;
    if (id) tabs[id].unread = false;
}
void chat::close(int id) {
    if (!tabs.erase(id)) return;
    std::erase_if(messages, [&](const Message& message) { return message.tab == id; });
    if (tab == id) choose(0);
}

std::string get_chat_tab_name(int tab) {
    const auto found = tabs.find(tab);
    return found == tabs.end() ? "" : found->second.player;
}
void close_chat_tab(int tab) {
    journal::call("close_chat_tab", tab);
    chat::close(tab);
}
void hide_chat_button() {
    journal::call("hide_chat_button");
    tabsHiddenIn = match::games;
}

void draw_chat_messages(double x, double y) { drawRows(x, y + get_cur_chat_lines() * rowHeight); }
void draw_chat_message(int message, double x, double y) {
    if (message < 0 || message >= get_total_chat_lines()) return;
    for (const std::string& row : rowsOf(messages[message])) {
        drawRow(row, messages[message].type, x, 0, y, 1);
        y += rowHeight;
    }
}
int get_chat_type(int message) {
    return message >= 0 && message < get_total_chat_lines() ? messages[message].type : MSGTYPE::NONE;
}
int get_total_chat_lines() { return int(messages.size()); }
int get_cur_chat_lines() { return chat::isTyping() ? fullRows : compactRows; }
int get_compact_chat_lines() { return compactRows; }
int get_full_mode_chat_lines() { return fullRows; }
