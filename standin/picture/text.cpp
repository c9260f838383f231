#include "engine/text.h"
#include "engine/camera.h"
#include "standin/journal.h"
#include "standin/picture/canvas.h"
#include "standin/picture/fonts.h"
#include "standin/picture/picture.h"
#include "standin/window.h"
#include <cmath>

namespace {

void addText(std::string_view text, double x, double y, int font, double angle = 0, double scale = 1) {
    constexpr std::string_view separator = "\uE000\n"; // alone in its line the bullet parts paragraphs
    if (separator.starts_with(text)) return;
    canvas::Text& record = canvas::texts.add();
    record.shapesBefore = static_cast<std::uint32_t>(canvas::drawn.size());
    record.begin = static_cast<std::uint32_t>(canvas::letters.size());
    record.length = static_cast<std::uint32_t>(text.size());
    record.font = font;
    record.x = static_cast<float>(x);
    record.y = static_cast<float>(y);
    record.angle = static_cast<float>(angle);
    record.scale = static_cast<float>(scale);
    record.color = canvas::color;
    canvas::letters.append(text);
}

// As many words as fit a width, at least one, with the blank or line break that follows them.
std::string_view takeFitting(std::string_view& text, int font, double width) {
    size_t end = 0;
    for (size_t next = 0; next < text.size() && (end == 0 || text[end - 1] != '\n'); end = next) {
        next = std::min(text.find_first_of(" \n", next), text.size() - 1) + 1;
        if (end > 0 && get_string_length(text.substr(0, next), font) > width) break;
    }
    const std::string_view line = text.substr(0, end);
    text.remove_prefix(end);
    return line;
}
}

void draw_text(std::string_view text, double x, double y, int font) {
    journal::draw(picture::color, "draw_text", text, x, y, font);
    addText(text, x, y, font);
}
void draw_right_text(std::string_view text, double right, double y, int font) {
    journal::draw(picture::color, "draw_right_text", text, right, y, font);
    addText(text, layoutWidth() - right - get_string_length(text, font), y, font);
}
void draw_centered_text(std::string_view text, double y, int font) {
    journal::draw(picture::color, "draw_centered_text", text, y, font);
    addText(text, (layoutWidth() - get_string_length(text, font)) / 2, y, font);
}
void draw_text_angle_scale(std::string_view text, double x, double y, double angle, double scale, int font) {
    journal::draw(picture::color, "draw_text_angle_scale", text, x, y, angle, scale, font);
    addText(text, x, y, font, angle, scale);
}
void draw_boxed_text(std::string_view text, double x, double y, double width, double height, double lineHeight,
                     int font) {
    journal::draw(picture::color, "draw_boxed_text", text, x, y, width, height, lineHeight, font);
    for (double top = y; !text.empty() && top + lineHeight <= y + height; top += lineHeight)
        addText(takeFitting(text, font, width), x, top, font);
}

// It faces the player, whatever its angles.
void draw_text_3d(std::string_view text, double x, double y, double z, double angleX, double angleY, double angleZ,
                  double size, int font) {
    journal::draw(picture::color, "draw_text_3d", text, x, y, z, angleX, angleY, angleZ, size, font);
    const fonts::Font* known = fonts::find(font);
    const Vector3Base foot = get_screen_pos(x, y, z), top = get_screen_pos(x, y, z + size);
    if (!known || foot.z != 0 || top.z != 0) return;
    const double height = std::hypot(top.x - foot.x, top.y - foot.y);
    addText(text, top.x, top.y, font, 0, height / (known->face->lineHeight * known->scale));
}
