#pragma once
#include "standin/journal.h"
#include <optional>
#include <string>

// The bounties that players have placed, before those that the service begins with.
namespace bounties {
std::optional<std::string> answer(const Call& call); // nothing for any other call
}
