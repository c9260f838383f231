#pragma once
#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// A number as the game writes it wherever it joins one into a text: up to 14 digits, "110.5", "500".
std::string num(double value);
inline std::string num(std::integral auto value) { return std::to_string(value); }

// Of ASCII alone, as names and files that programs read have them; `isLetter` of characters.h knows all alphabets.
constexpr bool isDigit(char c) { return c >= '0' && c <= '9'; }
constexpr bool isLatinLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
constexpr bool isLetterOrDigit(char c) { return isLatinLetter(c) || isDigit(c); }
constexpr bool isControl(char c) { return (c >= 0 && c < ' ') || c == 127; }

// The number that a text is, blanks around it allowed; nothing for any other text.
std::optional<double> parseNumber(std::string_view text);
// The same for what may be missing or broken.
inline double numberOr(std::string_view text, double fallback) { return parseNumber(text).value_or(fallback); }

// A whole number of a reply or a file, within bounds; a fraction is cut. Whatever says how much to build, to keep or to
// wait for is read with one of these.
std::optional<int> parseWhole(std::string_view text, int least = -1'000'000'000, int most = 1'000'000'000);
inline int wholeNumber(std::string_view text, int most = 1'000'000'000, int otherwise = 0) {
    return parseWhole(text, 0, most).value_or(otherwise);
}

std::string lower(std::string_view text);                                           // ASCII letters; the rest stays
std::string replaced(std::string text, std::string_view what, std::string_view by); // wherever it stands
std::string inLines(std::string_view first, std::string_view second);               // or the one that there is
std::string_view trimmed(std::string_view text);                                    // without blanks at its ends
std::vector<std::string_view> split(std::string_view text, char separator);         // empty parts stay

// "^07" or "%107", after which a text has another colour; nothing where none stands.
std::string_view colorCodeAt(std::string_view text, size_t at = 0);
