#pragma once
#include "client/base/lines.h"
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Commands, chat lines and small files, piece by piece.

std::string_view takeWord(std::string_view& text);           // the first one, and the blanks around it, leave the text
std::vector<std::string> linesOfFile(std::string_view path); // of the game's folder; none if it is missing

// The text as lines that fit a width, ready to be drawn; a colour that a code has set goes on in the next line.
std::vector<std::string> wrapped(std::string_view text, int font, double width);

std::string senderOf(std::string_view line); // who wrote a chat line: "^07<^05[tag]Ann^07> hello"

// "[tag]Ann", as rooms write her, is the player Ann.
std::string_view bareName(std::string_view name);
bool sameName(std::string_view a, std::string_view b); // whatever the case and the tags

// The engine's own texts in the player's language: data/language/german.txt has a line for each, the English text, a
// TAB and what it is there. What a language lacks stays English.
std::string spoken(std::string_view english);
