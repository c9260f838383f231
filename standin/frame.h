#pragma once
#include "engine/callback.h"
#include <string_view>

// Begins a run, before its first frame: the client's scripts, the first game, the player's start-up commands, and the
// main menu, which takes the launch arguments.
void start_game(std::string_view arg = {}, std::string_view arg1 = {});

// One picture: the clocks, what the player does, finished requests and downloads, then each frame that is due, of the
// fight and drawn. The window hands in its events, a journey its own calls of input.h; so both happen at the same
// moment.
void play_frame(const Callback<void()>& player = {});
