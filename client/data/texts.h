#pragma once
#include "client/ui/listen.h"
#include <initializer_list>
#include <string>
#include <string_view>

// Every text that a player reads, by its key. Keys are written out, so that a check finds them: `tr("BUTTONCANCEL")`,
// and "BUTTONCANCEL"_key where they stand in a table. One that is put together chooses from such a table.
const std::string& tr(std::string_view key); // empty for a key without a text
bool hasText(std::string_view key);
// With what follows it, a blank before each. A language of another order says where they go: "Möchtest du {1} kaufen".
std::string tr(std::string_view key, std::initializer_list<std::string_view> rest);
// "1 fight", "2 fights", and the key of the word alone.
std::string counted(double count, std::string_view one, std::string_view many);
std::string_view forCount(double count, std::string_view one, std::string_view many);
// A name as it reads within a line, where only German ones keep their capitals.
std::string withinLine(std::string_view name);
std::string questionMark();
inline Change LanguageChanged; // who is open over the game shows his texts anew
constexpr std::string_view operator""_key(const char* key, size_t length) { return {key, length}; }

// Loads the texts of a language, English ones for what it lacks, and sets the fonts and alignments that it reads with.
// False when there are no texts at all.
bool loadTexts(std::string_view language);

namespace MVMenu {
const std::string& textLanguage(); // whose texts are loaded
double headingScale(double scale); // for FONTS::BIG, which is a small one in some languages

inline const std::string EmptyLine = "\n\uE000\n"; // between two lines; a bare one would be left out

std::string getTime(double seconds, int cut = 0); // "2 days 3 hours"; cut keeps the first groups
}
