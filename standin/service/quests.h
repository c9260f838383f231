#pragma once
#include "standin/journal.h"
#include <optional>
#include <string>

// What players are to do, and how far each of them has come: game/service/quests.txt.
namespace quests {
void watch();                                        // the player's fights, which move them
std::string file();                                  // as the client downloads them
std::string globalFile();                            // those that never end
std::optional<std::string> answer(const Call& call); // claims; nothing for any other call
}
