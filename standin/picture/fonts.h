#pragma once
#include <array>
#include <string_view>
#include <unordered_map>
#include <vector>

struct FT_FaceRec_; // a font file, as FreeType opened it

// The game's fonts: which letters they have and how wide they are, in layout units.
namespace fonts {

inline bool isPlain(char byte) { return byte >= ' ' && byte != '^' && byte != '%'; } // ASCII, and no colour code

bool isUnseen(char32_t character); // it only tells how others are joined or ordered

struct Glyph {
    FT_FaceRec_* file = nullptr; // none when no font on this machine has the character
    unsigned index = 0;
    double advance = 0; // to the next letter
};

class Typeface {
    std::vector<int> files; // the first one that has a character gives it
    std::array<Glyph, 128> latin;
    std::unordered_map<char32_t, Glyph> others;
    std::vector<float> kerning = std::vector<float>(latin.size() * latin.size()); // between the characters of ASCII
    bool isOpen = false;

    Glyph find(char32_t character) const;
    void read();
    const Glyph& other(char32_t character);

public:
    const double lineHeight;
    double size = 0;     // of the em square
    double baseline = 0; // from the top of the line

    Typeface(double lineHeight, std::vector<int> files) : files(std::move(files)), lineHeight(lineHeight) {}
    void open() {
        if (!isOpen) read();
    }
    const Glyph& glyph(char32_t character) { return character < latin.size() ? latin[character] : other(character); }
    double plainLength(std::string_view text) const; // the same as length, and quick; negative if it isn't plain
    // What lies between them beyond the first one's advance.
    double kerned(char32_t before, char32_t after) const {
        const size_t all = latin.size();
        return before >= all || after >= all ? 0 : double(kerning[before * all + after]);
    }
};

struct Font {
    Typeface* face = nullptr;
    double scale = 1;   // 2 for the fonts 10 to 19
    double outline = 0; // in layout units, half of it outside the letters
};
const Font* find(int font); // with its face open; nullptr for an unknown id

// What a text is made of: characters, and codes that change the colour.
struct Character {
    char32_t code = 0; // 0 for what is neither drawn nor has a width
    int color = -1;    // of the palette
    unsigned bytes = 1;
};
Character firstSpecial(std::string_view text);
inline Character first(std::string_view text) { // of a text that isn't empty
    return isPlain(text[0]) ? Character{char32_t(text[0])} : firstSpecial(text);
}

double length(const Font& font, std::string_view text); // at scale 1, as the letters themselves ask for
}
