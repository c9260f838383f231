#pragma once
#include "standin/journal.h"
#include <optional>
#include <string>

// The rewards that players have won in the mod championship, whose other values are a reply's.
namespace championship {
std::optional<std::string> answer(const Call& call);
}
