#pragma once
#include <map>
#include <string>
#include <string_view>

// Whether the client has a handler for an event under that hook set.
bool has_hook(std::string_view event, std::string_view set);

// How many handlers there are of each event, by the event and their hook set. Sets that are numbered count as one.
std::map<std::string, int> count_hooks();

// Those of the scripts that players start. The client's own sets begin with "__".
void remove_script_hooks();
