#include "standin/talk/panel.h"
#include "client/ui/look.h"
#include "engine/draw.h"
#include "engine/globals.h"
#include "engine/text.h"
#include "standin/journal.h"
#include "standin/window.h"
#include <algorithm>

void panel::use(const Color& color) { set_color(color.r, color.g, color.b, color.a); }

void panel::fill(const Area& a, const Color& color, double radius) {
    use(color);
    draw_quad(a.x + radius, a.y, a.w - 2 * radius, a.h);
    draw_quad(a.x, a.y + radius, radius, a.h - 2 * radius);
    draw_quad(a.x + a.w - radius, a.y + radius, radius, a.h - 2 * radius);
    const double right = a.x + a.w - radius, low = a.y + a.h - radius;
    draw_disk(a.x + radius, a.y + radius, 0, radius, 0, 1, -180, 90, 0);
    draw_disk(right, a.y + radius, 0, radius, 0, 1, 90, 90, 0);
    draw_disk(a.x + radius, low, 0, radius, 0, 1, -90, 90, 0);
    draw_disk(right, low, 0, radius, 0, 1, 0, 90, 0);
}

Color panel::against(const Color& ink, double alpha) {
    const bool isLight = 0.3 * ink.r + 0.6 * ink.g + 0.1 * ink.b > 0.5;
    return isLight ? Color{0.08, 0.08, 0.1, alpha} : Color{1, 1, 1, alpha};
}
void panel::writeOutlined(std::string_view text, double x, double y, int font, const Color& ink) {
    constexpr double edge = 4;
    journal::unnoted([&] {
        use(against(ink));
        draw_text(text, x - edge / 2, y - edge / 2, generate_font(font, 1, edge));
    });
    use(ink);
    draw_text(text, x, y, font);
}

namespace {
constexpr double hintHeight = 24;
}
double panel::hintTop(int row) {
    return layoutHeight() - inUnits(window.safeBottom) - 8 - hintHeight - row * (hintHeight + 4);
}

void panel::drawHints(std::vector<Hint> hints, int row) {
    for (Hint& hint : hints)
        for (std::string* text : {&hint.key, &hint.text}) *text = localize_rtl(*text);
    constexpr double gap = 18, inCap = 8, after = 6, markRadius = 8;
    const double top = hintTop(row);
    const int font = FONTS::SMALL;
    const auto widthOf = [font](std::string_view text) { return get_string_length(text, font); };
    const auto headOf = [&](const Hint& hint) {
        return hint.drawMark ? 2 * markRadius + after : hint.key.empty() ? 0 : widthOf(hint.key) + 2 * inCap + after;
    };
    const auto tailOf = [&](const Hint& hint) { return hint.text.empty() ? 0 : widthOf(hint.text) + gap; };
    double width = gap;
    for (const Hint& hint : hints) width += headOf(hint) + tailOf(hint);
    const double scale = std::min(1., (layoutWidth() - 20) / width), height = hintHeight * scale;
    const bool fromTheRight = readsFromTheRight();
    const auto place = [&](double x, double size) { return fromTheRight ? layoutWidth() - x - size : x; };
    double x = (layoutWidth() - width * scale) / 2 + gap * scale;
    fill({x - gap * scale, top, width * scale, height}, {1, 1, 1, 0.75}, height / 2);
    const auto write = [&](std::string_view text, const Color& color, double at) {
        use(color);
        draw_text_angle_scale(text, place(at, widthOf(text) * scale), top + 4 * scale, 0, scale, font);
    };
    for (const Hint& hint : hints) {
        const double head = headOf(hint) * scale;
        if (hint.drawMark)
            hint.drawMark(place(x + markRadius * scale, 0), top + height / 2, markRadius * scale);
        else if (head) {
            fill({place(x, head - after * scale), top + 3 * scale, head - after * scale, height - 6 * scale},
                 {0.2, 0.2, 0.22, 1}, 4 * scale);
            write(hint.key, {1, 1, 1, 1}, x + inCap * scale);
        }
        write(hint.text, {0.1, 0.1, 0.1, 1}, x + head);
        x += head + tailOf(hint) * scale;
    }
}
