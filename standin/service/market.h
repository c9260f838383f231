#pragma once
#include "standin/journal.h"
#include <optional>
#include <string>

// The players' market: offers, requests and shops, as the service keeps them.
namespace market {
std::optional<std::string> answer(const Call& call);
void openPremiumShop();
std::optional<std::string>
picture(std::string_view file); // of the player's own shop, if he has given it one: "ann.tga"
}
