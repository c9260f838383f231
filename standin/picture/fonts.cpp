#include "standin/picture/fonts.h"
#include "client/base/characters.h"
#include "client/base/text.h"
#include "engine/text.h"
#include "standin/folder.h"
#include "standin/journal.h"
#include <algorithm>
#include <ft2build.h>
#include <utility>
#include FT_FREETYPE_H

using fonts::Character;
using fonts::Font;
using fonts::Glyph;
using fonts::Typeface;

namespace {

enum { DISPLAY, COMIC, SANS, SANS_BOLD, WORLD, WORLD_BOLD, CHINESE, ASIAN, EMOJI };
struct File {
    const char* path;
    double line = 0, baseline = 0; // in em squares, where the file's own line is too high
};
constexpr File fontFiles[] = {
    {"/usr/share/fonts/truetype/reggae/ReggaeOne-Regular.ttf", 1.3, 1.04},
    {"/usr/share/fonts/opentype/comic-neue/ComicNeue-Bold.otf"},
    {"/usr/share/fonts/truetype/liberation/LiberationSans-Regular.ttf"},
    {"/usr/share/fonts/truetype/liberation/LiberationSans-Bold.ttf"},
    {"/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf"},
    {"/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf"},
    {"/usr/share/fonts/truetype/wqy/wqy-zenhei.ttc"},
    {"/usr/share/fonts/truetype/freefont/FreeSerif.ttf"},
    {"/usr/share/fonts/truetype/ancient-scripts/Symbola_hint.ttf"},
};

FT_Face openFile(int file) {
    static FT_Library library = nullptr;
    static std::array<FT_Face, std::size(fontFiles)> opened{};
    static std::array<bool, std::size(fontFiles)> tried{};
    if (std::exchange(tried[size_t(file)], true)) return opened[size_t(file)];
    if (!library) FT_Init_FreeType(&library);
    if (FT_New_Face(library, fontFiles[file].path, 0, &opened[size_t(file)]))
        log_line(std::string("missing font: ") + fontFiles[file].path);
    return opened[size_t(file)];
}

Typeface faces[] = {
    {58, {DISPLAY, COMIC, WORLD_BOLD, CHINESE}},
    {15, {SANS, WORLD, CHINESE}},
    {24, {DISPLAY, COMIC, WORLD_BOLD, CHINESE}},
    {36, {COMIC, WORLD_BOLD, CHINESE}},
    {24, {SANS_BOLD, WORLD_BOLD, CHINESE}},
    {30, {CHINESE, WORLD}},
    {48, {CHINESE, WORLD}},
    {30, {CHINESE, WORLD}},
    {48, {CHINESE, WORLD}},
    {96, {DISPLAY, COMIC, WORLD_BOLD, CHINESE}},
};
constexpr int builtIn = 2 * std::size(faces);

// By id: the ten faces, the same at twice the size, then what generate_font made.
std::vector<Font> known = [] {
    std::vector<Font> fonts;
    for (int id = 0; id < builtIn; ++id) fonts.push_back({&faces[size_t(id) % std::size(faces)], id < 10 ? 1. : 2.});
    return fonts;
}();
struct Wish {
    int font;
    double scale, thickness;
    bool operator==(const Wish&) const = default;
};
std::vector<Wish> wishes; // for the generated ones, in their order

constexpr char32_t separator = 0xE000, bullet = 0x2022, replacement = 0xFFFD;

// The display face is a Japanese one: its Greek and Cyrillic letters are as wide as its Kanji.
bool isTooWide(int file, char32_t character) { return file == DISPLAY && character >= 0x370 && character < 0x530; }
}

bool fonts::isUnseen(char32_t c) {
    return (c >= 0x200B && c <= 0x200F) || (c >= 0x202A && c <= 0x202E) || (c >= 0x2060 && c <= 0x206F) ||
           (c >= 0xFE00 && c <= 0xFE0F) || c == 0xFEFF || (c >= 0x1F3FB && c <= 0x1F3FF) || c >= 0xE0000;
}

Glyph Typeface::find(char32_t character) const {
    if (isUnseen(character)) return {};
    for (const int name : files) {
        const FT_Face file = isTooWide(name, character) ? nullptr : openFile(name);
        const unsigned index = file ? FT_Get_Char_Index(file, character == separator ? bullet : character) : 0;
        if (!index || FT_Load_Glyph(file, index, FT_LOAD_NO_SCALE)) continue;
        return {file, index, size * double(file->glyph->metrics.horiAdvance) / file->units_per_EM};
    }
    return character == replacement ? Glyph{} : find(replacement);
}

void Typeface::read() {
    isOpen = true;
    files.insert(files.end(), {ASIAN, EMOJI}); // players write in any face
    const FT_Face file = openFile(files[0]);
    if (!file) return;
    const auto& [path, ownLine, ownBaseline] = fontFiles[files[0]];
    const double em = file->units_per_EM, free = file->height - (file->ascender - file->descender);
    size = lineHeight / (ownLine > 0 ? ownLine : file->height / em);
    baseline = size * (ownBaseline > 0 ? ownBaseline : (free / 2 + file->ascender) / em);
    for (char32_t c = 0; c < latin.size(); ++c) latin[c] = find(c);
    if (!FT_HAS_KERNING(file)) return;
    for (size_t before = ' '; before < latin.size(); ++before)
        for (size_t c = ' '; c < latin.size(); ++c) {
            FT_Vector moved{};
            FT_Get_Kerning(file, latin[before].index, latin[c].index, FT_KERNING_UNSCALED, &moved);
            kerning[before * latin.size() + c] = float(double(moved.x) * size / em);
        }
}

double Typeface::plainLength(std::string_view text) const {
    double letters = 0, between = 0; // apart, so that neither sum waits for the other
    const float* pairs = kerning.data();
    size_t before = 0;
    for (const char byte : text) {
        if (!isPlain(byte)) return -1;
        const auto character = static_cast<size_t>(byte);
        letters += latin[character].advance;
        between += double(pairs[before * latin.size() + character]);
        before = character;
    }
    return letters + between;
}

const Glyph& Typeface::other(char32_t character) {
    const auto known = others.find(character);
    return known != others.end() ? known->second : others.emplace(character, find(character)).first->second;
}

const Font* fonts::find(int font) {
    if (font < 0 || size_t(font) >= known.size()) return nullptr;
    known[size_t(font)].face->open();
    return &known[size_t(font)];
}

Character fonts::firstSpecial(std::string_view text) {
    const char byte = text[0];
    if (static_cast<unsigned char>(byte) >= 128) {
        const std::string_view character = characterRange(text, 0, 1);
        return {codePoint(character), -1, unsigned(character.size())};
    }
    if (const auto code = colorCodeAt(text); !code.empty())
        return {0, wholeNumber(code.substr(1)), unsigned(code.size())};
    if (byte == '\n' || byte == '\r') return {};
    return {char32_t(std::max(byte, ' '))};
}

double fonts::length(const Font& font, std::string_view text) {
    const double plain = font.face->plainLength(text);
    if (plain >= 0) return plain * font.scale;
    double length = 0;
    char32_t before = 0;
    while (!text.empty()) {
        const Character next = first(text);
        text.remove_prefix(next.bytes);
        if (!next.code) continue;
        length += font.face->glyph(next.code).advance + font.face->kerned(before, next.code);
        before = next.code;
    }
    return length * font.scale;
}

int generate_font(int font, double scale, double thickness) {
    const Wish wish{font, scale, thickness};
    const auto earlier = std::ranges::find(wishes, wish);
    if (earlier != wishes.end()) return builtIn + int(earlier - wishes.begin());
    journal::call("generate_font", font, scale, thickness);
    if (font < 0 || font >= builtIn || !(scale > 0) || !(thickness >= 0)) return -1;
    const Font source = known[size_t(font)];
    known.push_back({source.face, source.scale * scale, thickness});
    wishes.push_back(wish);
    return int(known.size()) - 1;
}

double get_string_length(std::string_view text, int font, bool) {
    const Font* known = fonts::find(font);
    return known ? fonts::length(*known, text) : 0;
}
