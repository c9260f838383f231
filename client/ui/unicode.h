#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Text whose characters are written as escapes, "\u00e9". Characters above U+FFFF have none.
class UnicodeString {
public:
    inline static constexpr const char* ver = "5.60";
    std::string data;

    static UnicodeString New(std::string data) { return {std::move(data)}; }
    static UnicodeString FromUTF8(std::string_view text); // empty for text that can't be written so
    std::string ToUTF8() const;                           // of "%u00e9" too
};

// Functions over the bytes of UTF-8 text, with positions from 1 and negative ones from the end. What is out of range or
// broken throws, but for Len, Sub, Bytes and Force. Screens that count characters use client/base/characters.h.
namespace UTF8 {
inline constexpr const char* ver = "5.60";

std::string Char(const std::vector<long>& codePoints);
struct Code {
    int position;
    std::string_view bytes;
};
std::vector<Code> Codes(std::string_view text); // each character with where it begins
int Bytes(std::string_view character);          // that follow its first one
std::vector<long> Codepoint(std::string_view text, int i = 1, std::optional<int> j = {});
int Len(std::string_view text, int i = 1, int j = -1); // -1 for broken text
std::optional<int> Offset(std::string_view text, int n, std::optional<int> i = {});
std::string Sub(std::string_view text, int i, std::optional<int> j = {}); // by characters
std::string Force(std::string_view text);                                 // broken bytes become U+FFFD
}
