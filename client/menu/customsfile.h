#pragma once
#include <string>
#include <string_view>
#include <vector>

// A player's customs file, which the service writes and anybody may change. Its lines are a word, " 0;" and values.

std::vector<std::string> customsLines(std::string_view player); // none for a missing file
std::vector<std::string_view> valuesOf(std::string_view text);  // with blanks between them
// A number from 0 to `most`, or else `otherwise`.
int wholeNumber(std::string_view text, int most = 1'000'000'000, int otherwise = 0);
