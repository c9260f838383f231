#pragma once
#include "engine/game.h"
#include <string>
#include <string_view>

// The rules of a match, which players and scripts know by their names, as text.

struct Rules : GameRules {
    int dqflag = 0; // 1: touching the ground outside the dojo disqualifies at once
};

namespace rulebook {
std::string text(const Rules& rules, std::string_view rule); // empty for a rule that doesn't exist
// False, and nothing has changed, for a rule that doesn't exist or a text that isn't a value of it. Numbers outside of
// what a match can bear become the nearest that it can.
bool set(Rules& rules, std::string_view rule, std::string_view value);

int turnLength(const Rules& rules, int turn); // in frames; turns count from 0, the last length repeats
// How much of a turn the ghost shows. Each frame of it is worked out whenever a joint changes: a long turn has a bound.
int ghostLength(const Rules& rules, int turn);
}
