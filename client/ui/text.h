#pragma once
#include <string>
#include <string_view>
#include <vector>

// How texts are broken into lines. Screens fit texts with `addAdaptedText` of UIElement and read its `dispstr`,
// `textScale` and `textFont`; what they draw by hand can be measured here.

double shownWidth(std::string_view text, int font); // at scale 1, its letters joined where the language joins them
double getFontMod(int font);                        // a line of text is this × 10 × its scale high

struct TextAdaptOptions {
    bool check = false;      // to see whether it fits: no word is broken
    bool textfield = false;  // every line break counts
    bool singleLine = false; // cropped around the cursor
    int textfieldIndex = 0;
};
std::vector<std::string> textAdapt(std::string_view text, int font, double scale, double maxWidth,
                                   const TextAdaptOptions& options = {});
