#include "engine/draw.h"
#include "engine/globals.h"
#include "engine/text.h"
#include "standin/picture/canvas.h"
#include "standin/picture/letters.h"
#include "standin/window.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace canvas {
namespace {

std::uint32_t colorOf(const Text& text, int code) {
    constexpr std::uint32_t alpha = 0xFF000000;
    if (code <= COLORS::NONE || code >= COLORS::NUM_COLORS) return text.color;
    return (packed(get_color_rgba(code)) & ~alpha) | (text.color & alpha);
}

// A text on its way from left to right, in pixels.
struct Line {
    double unit = window.scale / 10., x, y, angle = 0, along = 1, down = 0;

    Line(const Text& text, const fonts::Font& font)
        : x((text.x + font.outline / 2) * unit), y((text.y + font.outline / 2) * unit) {
        if (text.angle != 0) {
            angle = text.angle * std::numbers::pi / 180;
            along = std::cos(angle);
            down = std::sin(angle);
            if (std::fmod(text.angle, 90) != 0) return;
        }
        x = std::round(x); // then every letter lies on whole pixels
        y = std::round(y);
    }

    void place(Shape& letter, double pen, double stretch) const {
        const double right = pen + letter.place[0] * stretch, below = letter.place[1] * stretch;
        const double place[] = {x + right * along - below * down, y + right * down + below * along, angle, stretch};
        std::ranges::transform(place, letter.place, [](double value) { return static_cast<float>(value); });
    }
};
}

bool addLetters(const Text& text, Records<Shape>& to) {
    const fonts::Font* font = fonts::find(text.font);
    if (!font || !(text.scale > 0)) return true;
    std::string_view content(letters.data() + text.begin, text.length);
    const Line line(text, *font);
    const double scale = text.scale * line.unit;
    letters::Cut& cut = letters::cut(*font, scale);
    const bool isPlain = line.angle == 0 && cut.stretch == 1;
    const float x = static_cast<float>(line.x), y = static_cast<float>(line.y);
    const double size = font->scale * scale, parts = 1 << cut.halvings;

    double pen = 0;
    char32_t before = 0;
    std::uint32_t color = text.color;
    while (!content.empty()) {
        const auto [character, code, bytes] = fonts::first(content);
        content.remove_prefix(bytes);
        if (code >= 0 && !font->outline) color = colorOf(text, code);
        if (!character) continue;
        pen += font->face->kerned(before, character) * size;
        const int part = static_cast<int>(pen * parts + 0.5), whole = part >> cut.halvings;
        const letters::Letter* letter = cut.letter(character, part - (whole << cut.halvings));
        if (!letter) return false;
        if (letter->hasInk) {
            Shape& shape = to.add() = letter->shape;
            shape.color = color;
            if (isPlain) {
                shape.place[0] += x + static_cast<float>(whole);
                shape.place[1] += y;
            } else
                line.place(shape, whole, cut.stretch);
        }
        pen += font->face->glyph(character).advance * size;
        before = character;
    }
    return true;
}
}
