#pragma once
#include <string>
#include <string_view>

// Every text that a player reads, by its key. Write keys out where they are used: a check finds them then.
const std::string& tr(std::string_view key); // empty for a key without a text
bool hasText(std::string_view key);

namespace MVMenu {
// Loads the texts of a language, English ones for what it lacks, and sets the fonts and alignments that it reads with.
// False when there are no texts at all.
bool GetTranslation(std::string_view language = "english");
const std::string& textLanguage(); // whose texts are loaded
}
