#pragma once
#include "standin/journal.h"
#include <optional>
#include <string>

// The replays that players have uploaded, and what others say of them.
namespace uploads {
std::optional<std::string> file(int replay); // as the player downloads it

// Lists, comments, ratings and new replays. Nothing for any other call.
std::optional<std::string> answer(const Call& call);
}
