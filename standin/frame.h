#pragma once
#include "engine/callback.h"

// One frame: the clocks, what the player does, finished requests and downloads, what of the fight passes meanwhile, then
// the picture. The window hands in its events, a journey its own calls of input.h; so both happen at the same moment.
void play_frame(const Callback<void()>& player = {});
