#pragma once
#include <string>
#include <string_view>
#include <vector>

// How texts are broken into lines. Screens fit texts with `addAdaptedText` of UIElement and read its `dispstr`,
// `textScale` and `textFont`; what they draw by hand can be measured here.
//
// Arabic and Hebrew are kept as they are written and read, so that texts can be joined, cut and searched. A line is
// turned where it is drawn: elements do so, and who draws by hand draws `asSeen`.

std::string asSeen(std::string_view line);
double shownWidth(std::string_view text, int font); // at scale 1, as it is seen
std::string chatLine(std::string_view line); // "<Ann> hello", ready to be laid out: each part runs as its letters do
// The sign, a cursor or dots, stands right behind the letter before it, whichever way that runs.
std::string withSign(std::string_view before, std::string_view sign, std::string_view after = {});
double getFontMod(int font); // a line of text is this × 10 × its scale high

struct TextAdaptOptions {
    bool check = false;      // to see whether it fits: no word is broken
    bool textfield = false;  // every line break counts
    bool singleLine = false; // cropped around the cursor
    int textfieldIndex = 0;
};
std::vector<std::string> textAdapt(std::string_view text, int font, double scale, double maxWidth,
                                   const TextAdaptOptions& options = {});
