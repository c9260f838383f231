#pragma once
#include <string>
#include <string_view>
#include <vector>

// A player's customs file, which the service writes and anybody may change. Its lines are a word, " 0;" and values.

std::vector<std::string> customsLines(std::string_view player); // none for a missing file
