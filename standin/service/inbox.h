#pragma once
#include "standin/journal.h"
#include <optional>
#include <string>

// The messages that wait for every player: game/service/messages. Nothing for any other call.
namespace inbox {
std::optional<std::string> answer(const Call& call);
}
