#pragma once
#include "client/ui/registry.h"
#include "standin/clock.h"
#include "standin/folder.h"
#include "standin/journal.h"
#include <gtest/gtest.h>
#include <unistd.h>

// A run without a window, in a folder of its own that goes with it. Clocks stand until a test moves them.
struct Game : testing::Test {
    Game() {
        launch.journey = journal::on = true;
        launch.service = false;
        launch.home = std::filesystem::temp_directory_path() / ("morvanta-" + std::to_string(getpid()));
        clocks::step = 0.02;
        folder::lay();
    }
    ~Game() override {
        UIElementManager.walk([](UIElement& e) { e.kill(); }); // what is open isn't lost memory
        std::filesystem::remove_all(launch.home);
    }
};
