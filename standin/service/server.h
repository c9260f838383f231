#pragma once
#include "standin/service/network.h"

// What the game's server answers and serves: the files below game/service. Journeys begin without them.
namespace server {
network::Answer answer(const Call& call);
std::optional<std::string> file(std::string_view path);
std::optional<std::string> kept(std::string_view path); // "service/market.txt": as players left it, or as it is shipped

// The files that a request for files brings, whether or not the server has them.
std::vector<std::string> announced(const Call& request, std::string_view reply);
std::string valueIn(std::string_view request, std::string_view name); // of "bountystats&username=ann"
}
