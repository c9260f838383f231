#include "client/base/characters.h"
#include "client/ui/look.h"
#include "engine/text.h"
#include "standin/picture/fonts.h"
#include <algorithm>
#include <fribidi.h>
#include <numeric>
#include <span>

// Lines with letters that run from right to left.

namespace {

struct Line {
    std::vector<FriBidiChar> characters;
    std::vector<std::string_view> colors; // the code in force at each of them
    std::vector<FriBidiCharType> types;

    explicit Line(std::string_view text) {
        std::string_view color = "^00";
        while (!text.empty()) {
            const auto [character, code, bytes] = fonts::first(text);
            if (code >= 0) color = text.substr(0, bytes);
            text.remove_prefix(bytes);
            if (!character) continue;
            characters.push_back(character);
            colors.push_back(color);
        }
        types.resize(characters.size());
        fribidi_get_bidi_types(characters.data(), int(types.size()), types.data());
    }
};

using Types = std::span<FriBidiCharType>;

bool isFromTheLeft(FriBidiCharType type) { return type == FRIBIDI_TYPE_LTR; }
bool isFromTheRight(FriBidiCharType type) { return FRIBIDI_IS_STRONG(type) && FRIBIDI_IS_RTL(type); }
bool isStrong(FriBidiCharType type) { return FRIBIDI_IS_STRONG(type); }

// A text runs as the game's language does, or as its own letters if all of them run the other way: "שלום!". A number
// before them counts the lines: "2. אבי".
bool runsFromTheRight(Types types, bool isWholeLine) {
    if (std::ranges::none_of(types, isFromTheRight)) return false;
    const auto first = std::ranges::find_if(types, [](auto type) { return isStrong(type) || FRIBIDI_IS_NUMBER(type); });
    return readsFromTheRight() ||
           (std::ranges::none_of(types, isFromTheLeft) && !(isWholeLine && FRIBIDI_IS_NUMBER(*first)));
}

// In a sentence from the left, a number that follows a name stays behind it: "אבי 12 points".
void keepNumbersBehindNames(Types types) {
    bool isWord = false; // but for its brackets the word is a number
    for (auto type = types.begin(); type != types.end(); ++type) {
        if (FRIBIDI_IS_SPACE(*type)) isWord = true;
        if (isStrong(*type)) isWord = false;
        if (!isWord || *type != FRIBIDI_TYPE_EN) continue;
        const auto next = std::find_if(type, types.end(), isStrong);
        if (next == types.end() || isFromTheLeft(*next)) *type = FRIBIDI_TYPE_LTR;
    }
}

// Of the line, and of the texts within it that have a direction of their own.
FriBidiParType chooseDirections(Types types) {
    FriBidiParType ofLine = FRIBIDI_PAR_LTR;
    for (auto begin = types.begin();;) {
        const auto end = std::find_if(begin, types.end(), [](auto type) { return FRIBIDI_IS_ISOLATE(type); });
        const Types part(begin, end);
        const bool isFirst = begin == types.begin(), isOwn = !isFirst && begin[-1] != FRIBIDI_TYPE_PDI;
        const bool fromTheRight = isFirst || isOwn ? runsFromTheRight(part, isFirst) : ofLine == FRIBIDI_PAR_RTL;
        if (isFirst && fromTheRight) ofLine = FRIBIDI_PAR_RTL;
        if (isOwn) begin[-1] = fromTheRight ? FRIBIDI_TYPE_RLI : FRIBIDI_TYPE_LRI;
        if (!fromTheRight) keepNumbersBehindNames(part);
        // FriBidi would ask the next such text, too, on which side of its last letter a sign at its end stands.
        if (isOwn && !part.empty() && part.back() == FRIBIDI_TYPE_ON)
            part.back() = fromTheRight ? FRIBIDI_TYPE_RTL : FRIBIDI_TYPE_LTR;
        if (end == types.end()) return ofLine;
        begin = end + 1;
    }
}

// Joins letters as Arabic asks for, and puts them in the order in which they are seen.
std::string inOrderOfSight(std::string_view text) {
    Line line(text);
    auto& [characters, colors, types] = line;
    if (std::ranges::none_of(types, isFromTheRight)) return std::string(text);
    const int length = int(characters.size());
    std::vector<FriBidiBracketType> brackets(characters.size());
    std::vector<FriBidiArabicProp> joining(characters.size());
    std::vector<FriBidiLevel> levels(characters.size());
    std::vector<FriBidiStrIndex> order(characters.size());
    std::iota(order.begin(), order.end(), 0);
    FriBidiParType direction = chooseDirections(types);
    // Vowel marks are drawn over the letter that stands before them in the text: they stay behind it.
    constexpr FriBidiFlags flags = (FRIBIDI_FLAGS_DEFAULT & ~FRIBIDI_FLAG_REORDER_NSM) | FRIBIDI_FLAGS_ARABIC;

    fribidi_get_bracket_types(characters.data(), length, types.data(), brackets.data());
    if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), length, &direction, levels.data()))
        return std::string(text);
    fribidi_get_joining_types(characters.data(), length, joining.data());
    fribidi_join_arabic(types.data(), length, levels.data(), joining.data());
    fribidi_shape(flags, levels.data(), length, joining.data(), characters.data());
    if (!fribidi_reorder_line(flags, types.data(), length, 0, direction, levels.data(), characters.data(),
                              order.data()))
        return std::string(text);

    std::string result;
    std::string_view color = "^00";
    for (size_t i = 0; i < characters.size(); ++i) {
        if (fonts::isUnseen(characters[i])) continue; // has done its work, or went into the letter before it
        const std::string_view wanted = colors[size_t(order[i])];
        if (wanted != color) result += color = wanted;
        result += characterOf(characters[i]);
    }
    return result;
}
}

std::string localize_rtl(std::string_view text) {
    std::string result;
    while (!text.empty()) {
        const size_t end = std::min({text.find('\n'), text.find("\\n"), text.size()});
        result += inOrderOfSight(text.substr(0, end));
        text.remove_prefix(end);
        const size_t lineEnd = text.starts_with('\n') ? 1 : std::min<size_t>(text.size(), 2);
        result += text.substr(0, lineEnd);
        text.remove_prefix(lineEnd);
    }
    return result;
}
std::string convert_rtl(std::string_view text) { return localize_rtl(text); }
