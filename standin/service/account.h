#pragma once
#include "engine/platform.h"
#include <string>
#include <string_view>

// The player's account as the service keeps it, and the engine's copy, which get_master gives.
namespace account {
inline PlayerMasterInfo service, known;
void login(std::string_view name); // raises "login"
void refresh();                    // the copy becomes current
}
