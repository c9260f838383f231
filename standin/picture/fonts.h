#pragma once
#include <array>
#include <string_view>
#include <unordered_map>
#include <vector>

struct FT_FaceRec_; // a font file, as FreeType opened it

// The game's fonts: which letters they have and how wide they are, in layout units.
namespace fonts {

struct Glyph {
    FT_FaceRec_* file = nullptr; // none when no font on this machine has the character
    unsigned index = 0;
    double advance = 0; // to the next letter
};

class Typeface {
    std::vector<int> files; // the first one that has a character gives it
    std::array<Glyph, 128> latin;
    std::unordered_map<char32_t, Glyph> others;
    std::vector<float> kerning; // between the characters of ASCII
    bool isOpen = false;

    Glyph find(char32_t character) const;

public:
    const double lineHeight;
    double size = 0;     // of the em square
    double baseline = 0; // from the top of the line

    Typeface(double lineHeight, std::vector<int> files) : files(std::move(files)), lineHeight(lineHeight) {}
    void open(); // reads the files, once
    const Glyph& glyph(char32_t character);
    double kerned(char32_t before, char32_t after) const; // what lies between them beyond the first one's advance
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
};
Character next(std::string_view& text); // takes it off the front

double length(const Font& font, std::string_view text); // at scale 1, as the letters themselves ask for
}
