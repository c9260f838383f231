#include "standin/picture/letters.h"
#include <algorithm>
#include <cmath>
#include <ft2build.h>
#include <map>
#include <utility>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H

using letters::Cut;
using letters::Letter;

namespace {

constexpr char32_t firstLatin = ' ', endLatin = 128;

std::map<std::tuple<const fonts::Typeface*, double, double>, Cut> cuts;
unsigned life = 0; // of the sheet that holds them

long fixed(double pixels) { return std::lround(pixels * 64); } // as FreeType counts them

FT_Glyph glyphShape(const fonts::Glyph& glyph, double size) {
    FT_Glyph shape = nullptr;
    if (!glyph.file || FT_Set_Char_Size(glyph.file, 0, fixed(size), 72, 72)) return nullptr;
    if (FT_Load_Glyph(glyph.file, glyph.index, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT)) return nullptr;
    FT_Get_Glyph(glyph.file->glyph, &shape);
    return shape;
}

void addOutline(FT_Glyph& shape, double thickness) {
    FT_Stroker stroker = nullptr;
    if (FT_Stroker_New(shape->library, &stroker)) return;
    FT_Stroker_Set(stroker, fixed(thickness / 2), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Glyph_StrokeBorder(&shape, stroker, false, true);
    FT_Stroker_Done(stroker);
}

Image imageOf(const FT_Bitmap& bitmap) {
    Image image{int(bitmap.width), int(bitmap.rows), {}};
    for (int y = 0; y < image.height; ++y)
        for (int x = 0; x < image.width; ++x) {
            const std::uint8_t ink = bitmap.buffer[y * bitmap.pitch + x];
            image.pixels.push_back({ink, ink, ink, ink});
        }
    return image;
}

bool putOnSheet(Letter& letter, int left, int top, const FT_Bitmap& bitmap) {
    sheet::Place place;
    if (!sheet::putLetter(imageOf(bitmap), place)) return false;
    letter.shape = {
        .place = {float(left), float(top), 0, 1}, .kind = canvas::LETTER, .extra = std::uint16_t(place.layer)};
    const int part[] = {place.x, place.y, place.width, place.height};
    std::ranges::transform(part, letter.shape.part, [](int side) { return std::uint16_t(side); });
    return true;
}
}

Cut::Cut(fonts::Typeface& face, double scale, double outline, double stretch)
    : face(face), scale(scale), outline(outline), halvings(face.lineHeight * scale < 48 ? 2 : 0), stretch(stretch) {
    latin.resize(size_t(endLatin - firstLatin) << halvings);
}

bool Cut::make(char32_t character, int part, Letter& letter) const {
    letter = {.life = sheet::life};
    FT_Glyph shape = glyphShape(face.glyph(character), face.size * scale);
    if (!shape) return true;
    if (outline > 0) addOutline(shape, outline);
    FT_Vector pen{part * 64 >> halvings, 0};
    bool fits = true;
    if (!FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, &pen, true)) {
        const auto* ink = reinterpret_cast<FT_BitmapGlyph>(shape);
        letter.hasInk = ink->bitmap.width > 0;
        if (letter.hasInk)
            fits = putOnSheet(letter, ink->left, int(std::lround(face.baseline * scale)) - ink->top, ink->bitmap);
    }
    FT_Done_Glyph(shape);
    return fits;
}

const Letter* Cut::letter(char32_t character, int part) {
    const bool isLatin = character >= firstLatin && character < endLatin;
    const char32_t key = ((isLatin ? character - firstLatin : character) << halvings) + char32_t(part);
    Letter& letter = isLatin ? latin[key] : others[key];
    return letter.life == sheet::life || make(character, part, letter) ? &letter : nullptr;
}

Cut& letters::cut(const fonts::Font& font, double pixels) {
    static struct {
        const fonts::Font* font;
        double pixels;
        Cut* cut;
    } last; // most texts are like the one before
    if (std::exchange(life, sheet::life) != sheet::life) {
        cuts.clear();
        last = {};
    }
    if (last.font == &font && last.pixels == pixels) return *last.cut;
    constexpr double largest = 600;
    const double asked = font.face->lineHeight * font.scale * pixels, step = asked < 48 ? 0.25 : 1;
    const double height = std::clamp(std::round(asked / step) * step, 1., largest);
    const double stretch = std::max(asked / largest, 1.);
    const double outline = std::round(font.outline * pixels / stretch * 4) / 4;
    const std::tuple key(font.face, height, outline);
    Cut& cut = cuts.try_emplace(key, *font.face, height / font.face->lineHeight, outline, stretch).first->second;
    last = {&font, pixels, &cut};
    return cut;
}
