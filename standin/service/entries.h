#pragma once
#include "standin/journal.h"
#include <optional>
#include <string>

// Runs that players hand in for an event, and the quickest of them.
namespace entries {
std::optional<std::string> answer(const Call& call);
}
