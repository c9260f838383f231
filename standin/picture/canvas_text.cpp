#include "engine/draw.h"
#include "engine/globals.h"
#include "engine/text.h"
#include "standin/launch.h"
#include "standin/picture/canvas.h"
#include "standin/picture/letters.h"
#include "standin/window.h"
#include <algorithm>
#include <cmath>
#include <numbers>

using namespace canvas;

namespace {

std::uint32_t colorOf(const Text& text, int code) {
    constexpr std::uint32_t alpha = 0xFF000000;
    if (code <= COLORS::NONE || code >= COLORS::NUM_COLORS) return text.color;
    return (packed(get_color_rgba(code)) & ~alpha) | (text.color & alpha);
}

// A text on its way from left to right, in pixels.
struct Line {
    double unit = window.scale / 10., x, y, angle, along, down;

    Line(const Text& text, const fonts::Font& font)
        : x((text.x + font.outline / 2) * unit),
          y((text.y + font.outline / 2) * unit),
          angle(text.angle * std::numbers::pi / 180),
          along(std::cos(angle)),
          down(std::sin(angle)) {
        if (std::fmod(text.angle, 90) != 0) return;
        x = std::round(x); // then every letter lies on whole pixels
        y = std::round(y);
    }

    void place(const letters::Letter& letter, double pen, double stretch, Shape& shape) const {
        const auto& [layer, left, top, width, height, life] = letter.place;
        const double right = pen + letter.left * stretch, below = letter.top * stretch;
        const double place[] = {x + right * along - below * down, y + right * down + below * along, angle, stretch};
        const int part[] = {left, top, width, height};
        std::ranges::transform(place, shape.place, [](double value) { return static_cast<float>(value); });
        std::ranges::transform(part, shape.part, [](int value) { return static_cast<std::uint16_t>(value); });
        shape.kind = LETTER;
        shape.extra = static_cast<std::uint16_t>(layer);
    }
};

// In a journey letters are 10 units apart whatever their font. They are made as small as that asks for.
struct Spacing {
    double scale = 1, gap = 0;
    Spacing(const fonts::Font& font, int id, std::string_view content) {
        if (!launch.journey) return;
        const double room = get_string_length(content, id), natural = fonts::length(font, content);
        if (room <= 0 || natural <= 0) return;
        scale = std::min(1., room / natural);
        gap = (room - natural * scale) / room * 10;
    }
};
}

bool canvas::addLetters(const Text& text, Records<Shape>& to) {
    const fonts::Font* font = fonts::find(text.font);
    if (!font || !(text.scale > 0)) return true;
    std::string_view content(letters.data() + text.begin, text.length);
    const Spacing spacing(*font, text.font, content);
    Line line(text, *font);
    const double full = text.scale * line.unit, scale = full * spacing.scale;
    line.y += std::round(font->face->lineHeight * font->scale * (full - scale) / 2);
    letters::Cut& cut = letters::cut(*font, scale);

    double pen = 0;
    char32_t before = 0;
    std::uint32_t color = text.color;
    while (!content.empty()) {
        const auto [character, code, bytes] = fonts::first(content);
        content.remove_prefix(bytes);
        if (code >= 0) color = colorOf(text, code);
        if (!character) continue;
        pen += font->face->kerned(before, character) * font->scale * scale;
        const double part = std::round(pen * cut.parts), whole = std::floor(part / cut.parts);
        const letters::Letter* letter = cut.letter(character, int(part - whole * cut.parts));
        if (!letter) return false;
        if (letter->place.width) {
            Shape& shape = to.add();
            line.place(*letter, whole, cut.stretch, shape);
            shape.color = color;
        }
        pen += font->face->glyph(character).advance * font->scale * scale + spacing.gap * full;
        before = character;
    }
    return true;
}
