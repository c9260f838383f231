#pragma once
#include "engine/callback.h"
#include <string_view>

// The client's scripts are compiled in. The engine finds them by their path below data/script, without an ending
// ("system/menu_main"), and runs them with ARG set: when the player opens the main menu, asks for a script on the
// console, or when the engine has something to show. get_files lists them as files ("belts.mvx") of their folder.

void add_script(std::string_view path, Callback<void()> script);

// The one function that the client offers: called once, before the first frame. It adds the client's scripts.
void start_client();
