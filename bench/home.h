#pragma once
#include "standin/folder.h"
#include <string>
#include <unistd.h>

// The game's folder of a new player.
struct Home {
    Home() {
        launch.home = std::filesystem::temp_directory_path() / ("morvanta-bench-" + std::to_string(getpid()));
        folder::lay();
    }
    ~Home() { std::filesystem::remove_all(launch.home); }
};
