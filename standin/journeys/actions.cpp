#include "client/base/characters.h"
#include "client/base/text.h"
#include "engine/globals.h"
#include "engine/hooks.h"
#include "standin/folder.h"
#include "standin/input.h"
#include "standin/journeys/play.h"
#include "standin/journeys/values.h"
#include "standin/service/network.h"
#include "standin/talk/console.h"
#include "standin/talk/rooms.h"
#include "standin/window.h"
#include <algorithm>
#include <ranges>

using journey::Action;

namespace {

enum Button { PRIMARY = 1, SECONDARY = 3 };

// Preparations.

void text(Words& words) {
    const std::string key = words.text();
    set_language_text(key, words.text());
}

void file(Words& words) {
    const std::string path = words.text();
    const auto content = journey::content(words, path);
    if (!folder::find(path)) throw JourneyError("\"" + path + "\" is outside the game's folder");
    if (!content)
        folder::remove(path);
    else if (!folder::write(path, plain(*content)))
        throw JourneyError("can't write \"" + path + '"');
}

void serve(Words& words) {
    const std::string path = words.text();
    const auto content = journey::content(words, path);
    network::serve(path, content ? std::optional(plain(*content)) : std::nullopt);
}

// A request, a download or a command, as a journey describes it: its arguments are patterns.
Call described(Words& words) {
    Call call{words.text(), {}};
    while (!words.empty() && !words.take("->")) call.args.push_back(words.pattern());
    return call;
}
void reply(Words& words) {
    const Call call = described(words);
    network::reply(call, {.text = words.text()});
}
void fail(Words& words) {
    const Call call = described(words);
    network::reply(call, {.text = words.text(), .failed = true});
}
void hold(Words& words) { network::hold(described(words)); }
void free(Words& words) { network::free(described(words)); }

void setFields(Words& words, bool (*set)(std::string_view, std::string_view, std::string_view),
               void (*remove)(std::string_view)) {
    const std::string name = words.text();
    if (words.take("none")) return remove(name);
    do {
        const auto field = words.field();
        if (!field) throw JourneyError("a field is written FIELD=VALUE");
        const std::string value = plain(field->value);
        if (!set(name, field->name, value)) throw JourneyError(field->name + " can't be \"" + value + '"');
    } while (!words.empty());
}
void room(Words& words) { setFields(words, rooms::setRoom, rooms::closeRoom); }
void player(Words& words) { setFields(words, rooms::setPlayer, rooms::removePlayer); }

// What the player does.

int takeButton(Words& words) { return words.take("right") ? SECONDARY : PRIMARY; }

Callback<void()> move(Words& words) {
    return [to = journey::place(words)] { input::move(to.x, to.y); };
}
Callback<void()> press(Words& words) {
    const int button = takeButton(words);
    return [button, to = journey::place(words)] {
        input::move(to.x, to.y);
        input::button(button, true);
    };
}
Callback<void()> release(Words& words) {
    return [button = takeButton(words)] { input::button(button, false); };
}
Callback<void()> click(Words& words) {
    const int button = takeButton(words);
    return [button, to = journey::place(words)] {
        input::move(to.x, to.y);
        input::button(button, true);
        input::button(button, false);
    };
}
Callback<void()> wheel(Words& words) {
    return [steps = int(words.number())] { input::wheel(steps); };
}

void pressKeys(const std::vector<journey::Key>& keys) {
    for (const auto& [code, scancode] : keys) input::key(code, scancode, true);
}
void releaseKeys(const std::vector<journey::Key>& keys) {
    for (const auto& [code, scancode] : std::views::reverse(keys)) input::key(code, scancode, false);
}
Callback<void()> key(Words& words) {
    std::vector<std::vector<journey::Key>> each{journey::keys(words.text())};
    while (!words.empty()) each.push_back(journey::keys(words.text()));
    return [each] {
        for (const auto& keys : each) {
            pressKeys(keys);
            releaseKeys(keys);
        }
    };
}
Callback<void()> keydown(Words& words) {
    return [keys = journey::keys(words.text())] { pressKeys(keys); };
}
Callback<void()> keyup(Words& words) {
    return [keys = journey::keys(words.text())] { releaseKeys(keys); };
}

Callback<void()> type(Words& words) {
    return [text = words.text()] {
        for (const std::string_view letter : splitCharacters(text)) {
            const auto keys = journey::keys(letter);
            pressKeys(keys);
            if (letter != "\n" && letter != "\t") input::text(letter);
            releaseKeys(keys);
        }
    };
}
Callback<void()> inputText(Words& words) {
    return [text = words.text()] { input::text(text); };
}

Callback<void()> answer(Words& words) {
    const bool yes = words.take("yes");
    if (!yes && !words.take("no")) throw JourneyError("the answer is yes or no");
    const double x = words.empty() ? layoutWidth() * (yes ? 0.75 : 0.25) : words.number();
    words.end();
    if (!journey::await(dialog::isOpen)) throw JourneyError("no dialog box is open");
    return [yes, x] {
        dialog::answer(yes);
        input::move(x, input::y);
    };
}

// What else happens.

Callback<void()> runCommand(Words& words) {
    return [command = words.text()] { console::run(command); };
}
Callback<void()> raise(Words& words) {
    constexpr std::string_view withText[] = {
        "console",         "console_post",       "text_input", "downloader_complete",
        "roomlist_update", "filebrowser_select", "dropfile",   "command"};
    const std::string event = words.text();
    if (std::ranges::find(HookEvent::all, event) == std::end(HookEvent::all))
        throw JourneyError("there is no event \"" + event + '"');
    std::string text;
    if (std::ranges::find(withText, event) != std::end(withText) && !words.empty()) text = words.text();
    std::array<double, 3> numbers = {};
    for (double& number : numbers)
        if (!words.empty()) number = words.number();
    return [=] { call_hook_args(event, {text, {numbers[0], numbers[1], numbers[2]}}); };
}

Callback<void()> receive(Words& words) {
    constexpr std::string_view fields[] = {"type", "tab"};
    console::Line line{words.text(), MSGTYPE::USER};
    while (const auto field = words.field(fields))
        (field->name == "type" ? line.type : line.tab) = int(numberOr(field->value, 0));
    return [line] { console::print(line.text, line.type, line.tab); };
}

Callback<void()> deliver(Words& words) {
    return [path = words.text()] { network::deliver(path); };
}
}

const std::map<std::string_view, journey::Preparation> journey::preparations = {
    {"text", {text, true}},    {"file", {file, true}},     {"set", {journey::set, false}}, {"serve", {serve, false}},
    {"reply", {reply, false}}, {"fail", {fail, false}},    {"hold", {hold, false}},        {"free", {free, false}},
    {"room", {room, false}},   {"player", {player, false}}};

const std::map<std::string_view, Action> journey::actions = {
    {"move", move},     {"press", press},        {"release", release}, {"click", click},     {"wheel", wheel},
    {"key", key},       {"keydown", keydown},    {"keyup", keyup},     {"type", type},       {"input", inputText},
    {"answer", answer}, {"console", runCommand}, {"raise", raise},     {"receive", receive}, {"deliver", deliver}};
