#pragma once
#include <string_view>

// Whether the client has a handler for an event under that hook set.
bool has_hook(std::string_view event, std::string_view set);

// Those of the scripts that players start. The client's own sets begin with "__".
void remove_script_hooks();
