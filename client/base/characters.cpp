/*
 * Reads UTF-8 text character by character, converts characters to code points and back, and
 * changes case. Every walk through a text steps by lengthAt, which never gives 0, so it ends on
 * broken text too. Cutting and cursor movement build on isWithin, which tells whether a character
 * hangs on the one before it. Case goes by the tables here and not by the system's locale. The
 * views that are returned point into the text they were given, which has to outlive them.
 */
#include "client/base/characters.h"
#include <algorithm>

namespace {

bool continues(char byte) { return (static_cast<unsigned char>(byte) & 0xC0) == 0x80; }

// `at` must lie within the text. 0xC0, 0xC1 and anything from 0xF5 on begin no valid character, so
// they count as single bytes. So does a first byte whose followers are missing: E2 82 at the end
// of a text gives two characters of one byte each.
size_t lengthAt(std::string_view text, size_t at) {
    const auto first = static_cast<unsigned char>(text[at]);
    const size_t length = first < 0xC2 ? 1 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : first < 0xF5 ? 4 : 1;
    if (at + length > text.size()) return 1;
    for (size_t i = 1; i < length; ++i)
        if (!continues(text[at + i])) return 1;
    return length;
}

// A lone byte from 0x80 on is a remnant of broken text. codePoint gives its bare value, which
// would pass for a real letter, so callers have to ask here first.
bool isBroken(std::string_view character) { return character.size() == 1 && (character[0] & 0x80); }

bool within(char32_t c, char32_t first, char32_t last) { return c >= first && c <= last; }

// Letters that stand side by side, the capital first.
bool isPaired(char32_t c) {
    // Capitals are even here and small letters odd, as 0x100 and 0x101, so the lowest bit alone
    // tells them apart. 0x130 and 0x131 are the Turkish i's, which pair with the plain letters
    // instead.
    return (within(c, 0x100, 0x137) && c != 0x130 && c != 0x131) || within(c, 0x14A, 0x177) ||
           within(c, 0x1A0, 0x1A5) || within(c, 0x1DE, 0x1EF) || within(c, 0x1F8, 0x21F) || within(c, 0x222, 0x233) ||
           within(c, 0x460, 0x481) || within(c, 0x48A, 0x4BF) || within(c, 0x4D0, 0x52F) || within(c, 0x1E00, 0x1E95) ||
           within(c, 0x1EA0, 0x1EFF);
}
bool isPairedOdd(char32_t c) {
    // The other way round: capitals are odd, as 0x139 with 0x13A.
    return within(c, 0x139, 0x148) || within(c, 0x179, 0x17E) || within(c, 0x1AF, 0x1B0) || within(c, 0x1CD, 0x1DC) ||
           within(c, 0x4C1, 0x4CE);
}

// Others: a row of capitals, and where that of the small ones begins.
struct Row {
    char32_t first, last, small;
};
// Gaps are meant: 0xD7 is the multiplication sign, and the final sigma 0x3C2 finds no row and
// stays as it is in upper case.
constexpr Row rows[] = {{0xC0, 0xD6, 0xE0},    {0xD8, 0xDE, 0xF8},    {0x178, 0x178, 0xFF},  {0x18F, 0x18F, 0x259},
                        {0x386, 0x386, 0x3AC}, {0x388, 0x38A, 0x3AD}, {0x38C, 0x38C, 0x3CC}, {0x38E, 0x38F, 0x3CD},
                        {0x391, 0x3A1, 0x3B1}, {0x3A3, 0x3AB, 0x3C3}, {0x400, 0x40F, 0x450}, {0x410, 0x42F, 0x430},
                        {0x531, 0x556, 0x561}};

char32_t capital(char32_t c) {
    if (c < 0x80) return within(c, 'a', 'z') ? c - 0x20 : c;
    if (c == 0x131) return 'I'; // the Turkish ones
    if (isPaired(c)) return c & ~char32_t(1);
    if (isPairedOdd(c)) return c % 2 ? c : c - 1;
    // The small row is as long as that of the capitals. 0x3CE lies in the one from 0x3CD, so it
    // becomes 0x3CE - 0x3CD + 0x38E = 0x38F.
    for (const Row& row : rows)
        if (within(c, row.small, row.small + row.last - row.first)) return c - row.small + row.first;
    return c;
}
char32_t small(char32_t c) {
    if (c < 0x80) return within(c, 'A', 'Z') ? c + 0x20 : c;
    if (c == 0x130) return 'i';
    if (isPaired(c)) return c | 1;
    if (isPairedOdd(c)) return c % 2 ? c + 1 : c;
    for (const Row& row : rows)
        if (within(c, row.first, row.last)) return c - row.first + row.small;
    return c;
}

constexpr char32_t joiner = 0x200D;

// Accents, vowel signs, variation selectors and skin tones. The joiner is among them, so that it
// stays with the character before it, while isWithin ties the next one to it.
bool isMark(char32_t c) {
    constexpr char32_t ranges[][2] = {
        {0x300, 0x36F},   {0x483, 0x489},   {0x591, 0x5BD},   {0x5BF, 0x5BF},     {0x5C1, 0x5C7},     {0x610, 0x61A},
        {0x64B, 0x65F},   {0x670, 0x670},   {0x6D6, 0x6ED},   {0xE31, 0xE31},     {0xE34, 0xE3A},     {0xE47, 0xE4E},
        {0xEB1, 0xEB1},   {0xEB4, 0xEBC},   {0xEC8, 0xECE},   {0xF71, 0xF84},     {0x102B, 0x103E},   {0x1160, 0x11FF},
        {0x17B4, 0x17D3}, {0x1AB0, 0x1AFF}, {0x1DC0, 0x1DFF}, {0x200C, joiner},   {0x20D0, 0x20FF},   {0x302A, 0x302F},
        {0x3099, 0x309A}, {0xFE00, 0xFE0F}, {0xFE20, 0xFE2F}, {0x1F3FB, 0x1F3FF}, {0xE0020, 0xE007F},
    };
    // Each block is 0x80 long, so the low seven bits give the place in it: 0x93F and 0x9BF are
    // both at 0x3F, and one set of places serves them all.
    const char32_t place = c & 0x7F; // the alphabets of India lie side by side, each ordered like the others
    const bool isIndian = within(c, 0x900, 0xDFF) && (place < 4 || place == 0x3C || within(place, 0x3E, 0x4D) ||
                                                      within(place, 0x55, 0x57) || within(place, 0x62, 0x63));
    return isIndian || std::ranges::any_of(ranges, [c](const auto& range) { return within(c, range[0], range[1]); });
}
bool isHalfFlag(std::string_view character) { return within(codePoint(character), 0x1F1E6, 0x1F1FF); }

// Whether the n-th character belongs to the one before it.
bool isWithin(const std::vector<std::string_view>& characters, int n) {
    // The first character has none before it, and there is none past the end. Both answers also
    // stop the loops of wholeUpTo and wholeFrom.
    if (n <= 0 || n >= int(characters.size())) return false;
    const auto at = characters.begin() + n;
    if (isMark(codePoint(*at)) || codePoint(at[-1]) == joiner) return true;
    if (!isHalfFlag(*at)) return false;
    // Flags are pairs of halves, so what counts is how many halves stand in a row right before
    // this one. In a run of four, the third has two before it and begins a new flag; the fourth
    // has three and belongs to the third.
    const auto halves = std::find_if_not(std::make_reverse_iterator(at), characters.rend(), isHalfFlag);
    return (halves - std::make_reverse_iterator(at)) % 2 != 0;
}

std::string mapped(std::string_view text, char32_t (*change)(char32_t)) {
    std::string result;
    result.reserve(text.size());
    for (size_t at = 0; at < text.size();) {
        const std::string_view character = text.substr(at, lengthAt(text, at));
        // A broken byte is kept as it is; through characterOf it would turn into a valid character
        // of two bytes.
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
// Zero or less gives 0, and a number past the last character gives the text's size.
size_t characterOffset(std::string_view text, int n) {
    size_t at = 0;
    for (; n > 0 && at < text.size(); --n) at += lengthAt(text, at);
    return at;
}
std::string_view characterRange(std::string_view text, int from, int count) {
    const size_t start = characterOffset(text, from);
    // The second search begins at `start`, so what lies before it isn't walked through twice.
    return text.substr(start, characterOffset(text.substr(start), count));
}
std::vector<std::string_view> splitCharacters(std::string_view text) {
    std::vector<std::string_view> characters;
    for (size_t at = 0; at < text.size(); at += characters.back().size())
        characters.push_back(text.substr(at, lengthAt(text, at)));
    return characters;
}

int wholeUpTo(std::string_view text, int n) {
    // One character more than n is taken, since the question is whether the n-th itself hangs on
    // its neighbour. For e, an accent and x, a place of 1 goes back to 0, and wholeFrom moves it
    // on to 2.
    const auto characters = splitCharacters(characterRange(text, 0, n + 1));
    while (isWithin(characters, n)) --n;
    return n;
}
int wholeFrom(std::string_view text, int n) {
    const auto characters = splitCharacters(text);
    while (isWithin(characters, n)) ++n;
    return n;
}
std::string_view shortened(std::string_view text, int most) { return characterRange(text, 0, wholeUpTo(text, most)); }
int backspace(std::string_view text, int cursor) {
    const int whole = wholeUpTo(text, cursor - 1);
    const std::string_view first = characterRange(text, whole, 1);
    // With e and an accent before the cursor, only the accent goes; a flag or a heart with its
    // selector goes whole. The second test is needed because isLetter also says yes to emoji from
    // 0x1F000 on.
    const bool isEmoji = !isLetter(first) || codePoint(first) >= 0x1F000;
    return isEmoji ? whole : cursor - 1;
}

char32_t codePoint(std::string_view character) {
    if (character.empty()) return 0;
    const auto first = static_cast<unsigned char>(character[0]);
    if (character.size() == 1) return first;
    // The longer the character, the fewer bits its first byte carries: 0x1F is the mask for two
    // bytes, 0x0F for three, 0x07 for four. E2 82 AC gives 2, then 0x82, then 0x20AC.
    char32_t code = first & (0x7F >> character.size());
    for (const char byte : character.substr(1)) code = code << 6 | (byte & 0x3F);
    return code;
}
std::string characterOf(char32_t c) {
    // Each byte after the first carries six bits, the highest ones first.
    const auto rest = [c](int shift) { return char(0x80 | (c >> shift & 0x3F)); };
    if (c < 0x80) return {char(c)};
    if (c < 0x800) return {char(0xC0 | c >> 6), rest(0)};
    if (c < 0x10000) return {char(0xE0 | c >> 12), rest(6), rest(0)};
    return {char(0xF0 | c >> 18), rest(12), rest(6), rest(0)};
}

bool isLetter(std::string_view character) {
    const char32_t c = codePoint(character);
    if (c < 0x80) return within(c, 'a', 'z') || within(c, 'A', 'Z');
    // Beyond ASCII a character is a letter unless it lies in one of these ranges of signs and
    // punctuation, so scripts that aren't named count as letters. The size is asked because a
    // broken byte has a code in this range too.
    return character.size() > 1 && c >= 0xAA && c != 0xD7 && c != 0xF7 && !within(c, 0xAB, 0xB4) &&
           !within(c, 0xB6, 0xB9) && !within(c, 0xBB, 0xBF) && !within(c, 0x2000, 0x2BFF) &&
           !within(c, 0x3000, 0x3004) && !within(c, 0x3008, 0x3020) && !within(c, 0xE000, 0xF8FF) &&
           !within(c, 0xFF01, 0xFF20);
}
std::string upperCase(std::string_view text) { return mapped(text, capital); }
std::string lowerCase(std::string_view text) { return mapped(text, small); }
