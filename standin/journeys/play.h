#pragma once
#include "engine/callback.h"
#include "standin/clock.h"
#include "standin/journeys/screen.h"
#include "standin/journeys/words.h"
#include <map>
#include <string_view>
#include <vector>

// What commands do. A new one is a line in one of the tables at the end of its file.
namespace journey {

// The running game.
void frame(const Callback<void()>& player = {}); // throws before `start`
void run(double seconds);

constexpr double patience = 20; // seconds of the game's clock that an expectation waits

// Lets frames pass until `find` gives something, or gives its last result.
template <class F>
auto await(F find) {
    const int most = *clocks::step > 0 ? int(patience / *clocks::step) : 1000;
    auto found = find();
    for (int passed = 0; !found && passed < most; ++passed) {
        frame();
        found = find();
    }
    return found;
}

// A place on the screen, to the end of the words; waits until it is there.
struct Point {
    double x = 0, y = 0;
};
Point place(Words& words);

struct Key {
    int code = 0, scancode = 0;
};
std::vector<Key> keys(std::string_view name); // "a", "Escape", "122/26"; of "ctrl+k" both

std::optional<std::string> content(Words& words, std::string_view path); // as a pattern; nothing for `none`

// Commands that prepare something and let no time pass.
struct Preparation {
    void (*run)(Words&);
    bool isKept; // in the game's folder; what isn't has to be done again for the next run
};
extern const std::map<std::string_view, Preparation> preparations;

// Commands that act on the game: they read their words and return what happens in the frame that follows.
using Action = Callback<void()> (*)(Words&);
extern const std::map<std::string_view, Action> actions;

// Expectations.
struct Expectation {
    std::function<std::vector<long>()> find; // when each thing came that fits, as journal.h counts
    std::function<std::string()> instead;    // for the message: what is there
};
constexpr long always = 0; // for what is so and doesn't come
extern const std::map<std::string_view, Expectation (*)(Words&)> expectations;

void expect(Words& words); // with what may stand before an expectation: no, N, now, then
void forget();
std::string story(); // what is on the screen, and what was called since `forget`
}
