#pragma once
#include "standin/picture/fonts.h"
#include "standin/picture/sheet.h"

// Letters as pixels. They are made at the size at which they are shown, so that no text is ever blurred.
namespace letters {

struct Letter {
    sheet::Place place;
    int left = 0, top = 0; // from the pen, which moves along the top of the line
};

// The letters of a typeface at one size.
class Cut {
    fonts::Typeface& face;
    const double scale, outline; // to its size in layout units; in pixels
    std::vector<Letter> latin;
    std::unordered_map<char32_t, Letter> others;

    bool make(char32_t character, int part, Letter& letter) const;

public:
    const int parts;      // of a pixel, where a letter may begin
    const double stretch; // how much larger it is shown: 1, but for gigantic texts

    Cut(fonts::Typeface& face, double scale, double outline, double stretch);
    const Letter* letter(char32_t character, int part); // nullptr when the sheet is full
};
Cut& cut(const fonts::Font& font, double pixels); // that many to a layout unit; good for one life of the sheet
}
