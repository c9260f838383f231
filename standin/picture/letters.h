#pragma once
#include "standin/picture/canvas.h"
#include "standin/picture/fonts.h"
#include "standin/picture/sheet.h"

// Letters as pixels. They are made at the size at which they are shown, so that no text is ever blurred.
namespace letters {

struct Letter {
    canvas::Shape shape = {}; // as the GPU gets it, with its place from the pen, which moves along the top of the line
    bool hasInk = false;
    unsigned life = 0; // of the sheet that it lies in
};

// The letters of a typeface at one size.
class Cut {
    fonts::Typeface& face;
    const double scale, outline; // to its size in layout units; in pixels
    std::vector<Letter> latin;
    std::unordered_map<char32_t, Letter> others;

    bool make(char32_t character, int part, Letter& letter) const;

public:
    const int halvings;   // of a pixel, in which a letter may begin
    const double stretch; // how much larger it is shown: 1, but for gigantic texts

    Cut(fonts::Typeface& face, double scale, double outline, double stretch);
    const Letter* letter(char32_t character, int part); // nullptr when the sheet is full
};
Cut& cut(const fonts::Font& font, double pixels); // that many to a layout unit; good for one life of the sheet
}
