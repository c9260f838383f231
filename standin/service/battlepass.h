#pragma once
#include "standin/journal.h"
#include <optional>
#include <string>

// The season's battle pass, as the service keeps it for each player.
namespace battlepass {
void earn(int xp); // for quests and daily logins
void openPremium();
std::optional<std::string> answer(const Call& call); // nothing for any other call
}
