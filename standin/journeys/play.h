#pragma once
#include "engine/callback.h"
#include "standin/clock.h"
#include "standin/journeys/screen.h"
#include "standin/journeys/words.h"
#include <map>
#include <string_view>
#include <vector>

// The parts of a journey's language. A new command is a function and a line in one of the tables.
namespace journey {

// What is done when its words are read.
struct Step {
    void (*run)(Words&);
    bool isRepeated = false; // prepares what isn't kept in the game's folder, and is done again for the next run
};
extern const std::map<std::string_view, Step> steps;

// What a player does or what happens to the game: the words are read first, and the result runs in the frame that
// follows.
using Action = Callback<void()> (*)(Words&);
extern const std::map<std::string_view, Action> actions;

struct Expectation {
    std::function<std::vector<long>()> find; // when each thing came that fits, as journal.h counts
    std::function<std::string()> instead;    // for the message: what is there
};
constexpr long always = 0; // for what is so and doesn't come
extern const std::map<std::string_view, Expectation (*)(Words&)> expectations;

void perform(const Command& command);
void expect(Words& words); // with what may stand before an expectation: no, N, now, then
void forget();
std::string story(); // what is on the screen, and what was called since `forget`

// The running game.
inline bool isRunning = false;
void frame(const Callback<void()>& player = {}); // throws before `start`

// Whether a lesson or the like has left something behind.
void awaitTaker(); // before the game begins
void checkStage(); // after each frame; throws
void clearStage(); // before the run ends, so that it shows

// Lets frames pass until `find` gives something, or gives its last result.
template <class F>
auto await(F find) {
    constexpr double patience = 20; // seconds of the game's clock
    auto found = find();
    for (double left = patience; !found && left > 0; left -= *clocks::step) {
        frame();
        found = find();
    }
    return found;
}

// What several commands read.
struct Point {
    double x = 0, y = 0;
};
Point place(Words& words); // to their end; waits until it is there

struct Key {
    int code = 0, scancode = 0;
};
std::vector<Key> keys(std::string_view name); // "a", "Escape", "122/26"; of "ctrl+k" both

std::optional<std::string> content(Words& words, std::string_view path); // as a pattern; nothing for `none`
}
