#pragma once
#include "engine/callback.h"
#include <string_view>

// Begins a run, before its first frame: the client's scripts, the first game, the player's start-up commands, and the
// main menu, which takes the launch arguments.
void start_game(std::string_view arg = {}, std::string_view arg1 = {});

// One frame: the clocks, what the player does, finished requests and downloads, what of the fight passes meanwhile,
// then the picture. The window hands in its events, a journey its own calls of input.h; so both happen at the same
// moment.
void play_frame(const Callback<void()>& player = {});
