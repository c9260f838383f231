#pragma once
#include <filesystem>
#include <string_view>

// How this run was started.
struct Launch {
    std::filesystem::path game = "game"; // the game's folder as it is shipped; never written to
    std::filesystem::path home;          // the player's copy, where this run reads and writes
    bool journey = false;                // a clock of its own, no window
    bool service = true; // the sample service answers, with all that a player finds; or a journey says what there is
    bool steam = false;
    bool touch = false; // the mouse plays a finger
};
inline Launch launch;

// "linux", "windows", "apple", "android" or "ios"; false for any other.
bool choose_platform(std::string_view name);
