#pragma once
#include <string>
#include <string_view>

// Pages that open in the player's browser.

inline const std::string WEBSITE = "https://morvanta.example/", FORUM = "https://forum.morvanta.example/";

// Every address goes through this, the game's own ones too. Only http and https are opened; with `login` the player is
// logged in there, on the hosts above and on no other.
void openPage(std::string_view address, bool login = false);

bool isOwnPage(std::string_view address); // on the game's own site, its forum and all that belongs to it
