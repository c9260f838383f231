#include "client/base/characters.h"
#include "engine/text.h"
#include "standin/picture/fonts.h"
#include <algorithm>
#include <fribidi.h>
#include <numeric>

// Texts that run from right to left.

namespace {

struct Line {
    std::vector<FriBidiChar> characters;
    std::vector<std::string_view> colors; // the code in force at each of them
    bool isRightToLeft = false;

    explicit Line(std::string_view text) {
        std::string_view color = "^00";
        while (!text.empty()) {
            const auto [character, code, bytes] = fonts::first(text);
            if (code >= 0) color = text.substr(0, bytes);
            text.remove_prefix(bytes);
            if (!character) continue;
            characters.push_back(character);
            colors.push_back(color);
            isRightToLeft |= FRIBIDI_IS_RTL(fribidi_get_bidi_type(character));
        }
    }
};

// Joins letters as Arabic asks for, and puts them in the order in which they are seen.
std::string inOrderOfSight(std::string_view text) {
    Line line(text);
    if (!line.isRightToLeft) return std::string(text);
    auto& characters = line.characters;
    const int length = int(characters.size());
    std::vector<FriBidiCharType> types(characters.size());
    std::vector<FriBidiBracketType> brackets(characters.size());
    std::vector<FriBidiArabicProp> joining(characters.size());
    std::vector<FriBidiLevel> levels(characters.size());
    std::vector<FriBidiStrIndex> order(characters.size());
    std::iota(order.begin(), order.end(), 0);
    FriBidiParType direction = FRIBIDI_PAR_RTL; // also of a sentence that begins with a foreign name
    // Vowel marks are drawn over the letter that stands before them in the text: they stay behind it.
    constexpr FriBidiFlags flags = (FRIBIDI_FLAGS_DEFAULT & ~FRIBIDI_FLAG_REORDER_NSM) | FRIBIDI_FLAGS_ARABIC;

    fribidi_get_bidi_types(characters.data(), length, types.data());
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
        if (characters[i] == FRIBIDI_CHAR_FILL) continue; // went into the letter before it
        const std::string_view wanted = line.colors[size_t(order[i])];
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
