#include "client/base/characters.h"
#include "client/base/text.h"
#include "client/tutorials/tutorials.h"
#include "engine/console.h"
#include "engine/globals.h"
#include "engine/hooks.h"
#include "standin/input.h"
#include "standin/journeys/play.h"
#include "standin/service/network.h"
#include "standin/talk/chat.h"
#include "standin/talk/console.h"
#include "standin/window.h"
#include <algorithm>
#include <ranges>

using journey::Action;

namespace {

enum Button { PRIMARY = 1, SECONDARY = 3 };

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
// Where both happen at once, the client has taken it if it took either.
void pressAndRelease(const auto& press, const auto& release) {
    press();
    const bool wasTaken = input::taken;
    release();
    input::taken = input::taken || wasTaken;
}

Callback<void()> click(Words& words) {
    const int button = takeButton(words);
    return [button, to = journey::place(words)] {
        input::move(to.x, to.y);
        pressAndRelease([&] { input::button(button, true); }, [&] { input::button(button, false); });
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
        for (const auto& keys : each) pressAndRelease([&] { pressKeys(keys); }, [&] { releaseKeys(keys); });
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
    return [command = words.text()] { chat::command(command); };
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

// As the Play button does, which closes the menu first.
Callback<void()> play(Words& words) {
    return [name = words.text()] {
        close_menu();
        if (parseNumber(name))
            Tutorials::runTutorial(name);
        else
            EventsOnline::playEvent(name);
    };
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

const std::map<std::string_view, Action> journey::actions = {
    {"move", move},   {"press", press},     {"release", release}, {"click", click},
    {"wheel", wheel}, {"key", key},         {"keydown", keydown}, {"keyup", keyup},
    {"type", type},   {"input", inputText}, {"answer", answer},   {"console", runCommand},
    {"raise", raise}, {"receive", receive}, {"deliver", deliver}, {"play", play}};
