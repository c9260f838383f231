#include "client/base/characters.h"
#include <algorithm>

namespace {

bool continues(char byte) { return (static_cast<unsigned char>(byte) & 0xC0) == 0x80; }

size_t lengthAt(std::string_view text, size_t at) {
    const auto first = static_cast<unsigned char>(text[at]);
    const size_t length = first < 0xC2 ? 1 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : first < 0xF5 ? 4 : 1;
    if (at + length > text.size()) return 1;
    for (size_t i = 1; i < length; ++i)
        if (!continues(text[at + i])) return 1;
    return length;
}

bool isBroken(std::string_view character) { return character.size() == 1 && (character[0] & 0x80); }

bool within(char32_t c, char32_t first, char32_t last) { return c >= first && c <= last; }

// Letters that stand side by side, the capital first.
bool isPaired(char32_t c) {
    return within(c, 0x100, 0x137) || within(c, 0x14A, 0x177) || within(c, 0x460, 0x481) || within(c, 0x48A, 0x4BF) ||
           within(c, 0x4D0, 0x52F) || within(c, 0x1E00, 0x1E95) || within(c, 0x1EA0, 0x1EFF);
}
bool isPairedOdd(char32_t c) { return within(c, 0x139, 0x148) || within(c, 0x179, 0x17E) || within(c, 0x4C1, 0x4CE); }

char32_t capital(char32_t c) {
    if (within(c, 'a', 'z') || (within(c, 0xE0, 0xFE) && c != 0xF7)) return c - 0x20;
    if ((within(c, 0x3B1, 0x3C9) && c != 0x3C2) || within(c, 0x430, 0x44F)) return c - 0x20;
    if (within(c, 0x450, 0x45F)) return c - 0x50;
    if (c == 0xFF) return 0x178;
    if (isPaired(c) && c != 0x131) return c & ~char32_t(1);
    if (isPairedOdd(c)) return c % 2 ? c : c - 1;
    return c;
}
char32_t small(char32_t c) {
    if (within(c, 'A', 'Z') || (within(c, 0xC0, 0xDE) && c != 0xD7)) return c + 0x20;
    if ((within(c, 0x391, 0x3A9) && c != 0x3A2) || within(c, 0x410, 0x42F)) return c + 0x20;
    if (within(c, 0x400, 0x40F)) return c + 0x50;
    if (c == 0x178) return 0xFF;
    if (isPaired(c) && c != 0x130) return c | 1;
    if (isPairedOdd(c)) return c % 2 ? c + 1 : c;
    return c;
}

std::string mapped(std::string_view text, char32_t (*change)(char32_t)) {
    std::string result;
    result.reserve(text.size());
    for (size_t at = 0; at < text.size();) {
        const std::string_view character = text.substr(at, lengthAt(text, at));
        const char32_t from = codePoint(character), to = isBroken(character) ? from : change(from);
        result += to == from ? std::string(character) : characterOf(to);
        at += character.size();
    }
    return result;
}
}

int countCharacters(std::string_view text) {
    int count = 0;
    for (size_t at = 0; at < text.size(); at += lengthAt(text, at)) ++count;
    return count;
}
size_t characterOffset(std::string_view text, int n) {
    size_t at = 0;
    for (; n > 0 && at < text.size(); --n) at += lengthAt(text, at);
    return at;
}
std::string_view characterRange(std::string_view text, int from, int count) {
    const size_t start = characterOffset(text, from);
    return text.substr(start, characterOffset(text.substr(start), count));
}
std::vector<std::string_view> splitCharacters(std::string_view text) {
    std::vector<std::string_view> characters;
    for (size_t at = 0; at < text.size(); at += characters.back().size())
        characters.push_back(text.substr(at, lengthAt(text, at)));
    return characters;
}

char32_t codePoint(std::string_view character) {
    if (character.empty()) return 0;
    const auto first = static_cast<unsigned char>(character[0]);
    if (character.size() == 1) return first;
    char32_t code = first & (0x7F >> character.size());
    for (const char byte : character.substr(1)) code = code << 6 | (byte & 0x3F);
    return code;
}
std::string characterOf(char32_t c) {
    const auto rest = [c](int shift) { return char(0x80 | (c >> shift & 0x3F)); };
    if (c < 0x80) return {char(c)};
    if (c < 0x800) return {char(0xC0 | c >> 6), rest(0)};
    if (c < 0x10000) return {char(0xE0 | c >> 12), rest(6), rest(0)};
    return {char(0xF0 | c >> 18), rest(12), rest(6), rest(0)};
}

bool isLetter(std::string_view character) {
    const char32_t c = codePoint(character);
    if (c < 0x80) return within(c, 'a', 'z') || within(c, 'A', 'Z');
    return character.size() > 1 && c >= 0xAA && c != 0xD7 && c != 0xF7 && !within(c, 0xAB, 0xB4) &&
           !within(c, 0xB6, 0xB9) && !within(c, 0xBB, 0xBF) && !within(c, 0x2000, 0x2BFF) &&
           !within(c, 0x3000, 0x3004) && !within(c, 0x3008, 0x3020) && !within(c, 0xE000, 0xF8FF) &&
           !within(c, 0xFF01, 0xFF20);
}
std::string upperCase(std::string_view text) { return mapped(text, capital); }
std::string lowerCase(std::string_view text) { return mapped(text, small); }
