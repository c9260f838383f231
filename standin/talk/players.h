#pragma once
#include <string_view>

// What the engine keeps about other players, from run to run.
namespace players {
void befriend(std::string_view name);
void unfriend(std::string_view name);

void ignore(std::string_view name, int mode); // a sum of IGNORE_MODE; 0 takes the name off the list
int ignoredFor(std::string_view name);
}
