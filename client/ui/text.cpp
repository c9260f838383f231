#include "client/ui/text.h"
#include "client/base/characters.h"
#include "client/base/helpers.h"
#include "client/ui/element.h"
#include "engine/clock.h"
#include "engine/console.h"
#include "engine/draw.h"
#include "engine/text.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

bool isBlank(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }
std::string_view trimRight(std::string_view text) {
    while (!text.empty() && isBlank(text.back())) text.remove_suffix(1);
    return text;
}
std::string_view trim(std::string_view text) {
    while (!text.empty() && isBlank(text.front())) text.remove_prefix(1);
    return trimRight(text);
}

// These aren't seen: they tell how the letters around them are ordered and joined. The first two are letters of no
// shape that run from the left and from the right, others stand around a text with a direction of its own.
constexpr std::string_view fromTheLeft = "\u200E", fromTheRight = "\u200F", joiner = "\u200D", ownBegin = "\u2068",
                           ownEnd = "\u2069";

// Hebrew, Arabic and their neighbours, and the joined forms of both.
bool hasLettersFromTheRight(std::string_view text) {
    return text.starts_with(fromTheRight) ||
           std::ranges::adjacent_find(text, [](unsigned char first, unsigned char second) {
               return (first >= 0xD6 && first <= 0xDF) || (first == 0xEF && second >= 0xAC && second <= 0xBB);
           }) != text.end();
}

class Ruler {
    int font;
    double scale;

public:
    Ruler(int font, double scale) : font(font), scale(scale) {}
    double operator()(std::string_view text) const { return shownWidth(text, font) * scale; }
};

std::string cropToCursor(std::string_view text, const Ruler& width, double maxWidth, int cursor) {
    if (maxWidth <= 0) return {};
    while (!text.empty()) {
        const double w = width(text);
        if (w <= maxWidth) break;
        const int length = countCharacters(text);
        int step = std::max(2, length - int(std::ceil(length / w * maxWidth))), last = length;
        while (1 + step >= cursor && step > 1) {
            --step;
            --last;
        }
        const int from = wholeFrom(text, step - 1);
        text = characterRange(text, from, wholeUpTo(text, last) - from);
    }
    return std::string(text);
}

// What is placed on a line as a whole: a word with the blanks around it. At the text's last line break it ends.
std::string_view nextWord(std::string_view rest) {
    size_t end = 0;
    while (end < rest.size() && isBlank(rest[end])) ++end;
    while (end < rest.size() && !isBlank(rest[end])) ++end;
    const size_t wordEnd = end;
    while (end < rest.size() && isBlank(rest[end])) ++end;
    const size_t lineBreak = rest.substr(wordEnd, end - wordEnd).rfind('\n');
    if (lineBreak != rest.npos && rest.find('\n', end) == rest.npos) end = wordEnd + lineBreak + 1;
    return rest.substr(0, end);
}
// In a field every line break counts.
std::string_view nextUnit(std::string_view rest, bool textfield) {
    const std::string_view word = nextWord(rest);
    return textfield ? word.substr(0, std::min(word.find('\n'), word.size() - 1) + 1) : word;
}

// Only as much of a text is measured as it takes: it may be very long.
bool isWider(std::string_view text, const Ruler& width, double maxWidth) {
    for (int characters = 128;; characters *= 2) {
        const std::string_view start = characterRange(text, 0, characters);
        if (width(start) > maxWidth) return true;
        if (start.size() == text.size()) return false;
    }
}

// The start of a unit that is too wide for any line.
std::string_view cutToWidth(std::string_view unit, const Ruler& width, double maxWidth) {
    while (isBlank(unit.back()) && isWider(trimRight(unit), width, maxWidth)) {
        const size_t blank = std::ranges::find_if(unit, isBlank) - unit.begin();
        if (blank + 1 >= unit.size()) break;
        unit = unit.substr(0, blank + 1);
    }
    if (!isWider(trimRight(unit), width, maxWidth)) return unit;
    const auto fits = [&](int characters) { return width(trimRight(characterRange(unit, 0, characters))) <= maxWidth; };
    int low = 0, high = 1; // the widest start that fits
    while (fits(high)) low = std::exchange(high, 2 * high);
    while (low + 1 < high) {
        const int middle = (low + high) / 2;
        (fits(middle) ? low : high) = middle;
    }
    const std::string_view whole = shortened(unit, low);
    return whole.empty() ? characterRange(unit, 0, low) : whole;
}

std::vector<std::string> wrap(std::string_view rest, const Ruler& width, double maxWidth,
                              const TextAdaptOptions& options) {
    std::vector<std::string> lines;
    std::string line;
    std::string_view word; // what is left of it
    bool broken = false;
    while (!rest.empty()) {
        if (word.empty()) word = nextUnit(rest, options.textfield);
        const std::string_view unit = options.check ? word : cutToWidth(word, width, maxWidth);
        if (unit.empty()) break; // not even a character fits
        if (!line.empty() && (broken || width(line + std::string(unit)) > maxWidth)) {
            lines.push_back(std::move(line));
            line.clear();
        }
        line += unit;
        broken = unit.find('\n') != unit.npos;
        word.remove_prefix(unit.size());
        rest.remove_prefix(unit.size());
    }
    lines.push_back(std::move(line));
    for (size_t i = 1; i < lines.size(); ++i) {
        const std::string& before = lines[i - 1];
        const bool goesOn = before.rfind(ownBegin) + 1 > before.rfind(ownEnd) + 1; // neither is npos + 1, which is 0
        if (goesOn && hasLettersFromTheRight(lines[i])) lines[i].insert(0, ownBegin);
    }
    return lines;
}

std::string cutShort(std::string_view line) { return withSign(shortened(line, countCharacters(line) - 1), "..."); }

int fontOf(std::optional<int> font) { return font.value_or(FONTS::MEDIUM); }
double lineHeight(int font, double scale) { return getFontMod(font) * 10 * scale; }
}

std::string asSeen(std::string_view line) {
    return hasLettersFromTheRight(line) ? localize_rtl(line) : std::string(line);
}
double shownWidth(std::string_view text, int font) {
    return get_string_length(hasLettersFromTheRight(text) ? localize_rtl(text) : text, font);
}

std::string chatLine(std::string_view line) {
    const bool isFromTheRight = readsFromTheRight();
    const size_t end = line.find("> ") + 1;
    if (!end || (!isFromTheRight && !hasLettersFromTheRight(line))) return std::string(line);
    std::string apart(isFromTheRight ? fromTheRight : "");
    for (const std::string_view part : {ownBegin, line.substr(0, end), ownEnd, line.substr(end, 1), ownBegin})
        apart += part;
    return apart.append(line.substr(end + 1));
}

std::string withSign(std::string_view before, std::string_view sign, std::string_view after) {
    std::string_view join, direction;
    if (hasLettersFromTheRight(before)) {
        const std::string_view last = characterRange(before, countCharacters(before) - 1);
        const bool isFromTheRight = hasLettersFromTheRight(last);
        if (isFromTheRight && hasLettersFromTheRight(characterRange(after, 0, 1)))
            join = joiner;
        else if (isLetter(last))
            direction = isFromTheRight ? fromTheRight : fromTheLeft;
    }
    std::string text(before);
    for (const std::string_view part : {join, sign, direction, join, after}) text += part;
    return text;
}

double getFontMod(int font) {
    constexpr double factors[] = {5.8, 1.5, 2.4, 3.6, 2.4, 3, 4.8, 3, 4.8, 9.6};
    return factors[font % 10] * (font >= 10 && font < 20 ? 2 : 1);
}

std::vector<std::string> textAdapt(std::string_view text, int font, double scale, double maxWidth,
                                   const TextAdaptOptions& options) {
    const double began = MV_MENU_DEBUG ? clock_real() : 0;
    const std::string whole = replaced(std::string(text), "\\n", "\n");
    const Ruler width(font, scale);
    auto lines = options.textfield && options.singleLine
                     ? std::vector{cropToCursor(trim(whole), width, maxWidth, options.textfieldIndex)}
                     : wrap(trim(whole), width, maxWidth, options);
    if (const double seconds = MV_MENU_DEBUG ? clock_real() - began : 0; seconds > 0.01)
        echo("Warning: slow text adapt call on string " + std::string(characterRange(lines[0], 0, 10)) + " - " +
             num(seconds) + " seconds");
    return lines;
}

bool UIElement::uiTextFits(std::string_view text, const UITextOptions& o) {
    const int font = fontOf(o.font);
    const double height = lineHeight(font, o.scale);
    const auto lines = textAdapt(
        text, font, o.scale, size.w,
        {.check = true, .textfield = o.textfield, .singleLine = textfieldsingleline, .textfieldIndex = textfieldindex});
    const size_t first = firstLineInView(lines, height, o.textfield);
    if (height > size.h) return false;
    for (size_t i = first; i < lines.size(); ++i) {
        if (shownWidth(lines[i], font) * o.scale > size.w) return false;
        if (i + 1 < lines.size() && size.h <= double(i - first + 2) * height)
            return false; // every line but the last needs room for one more
    }
    return true;
}

void UIElement::layOut(std::string_view text, const UITextOptions& o) {
    const int font = fontOf(o.font);
    if (str != text || dispstr.empty()) {
        str = text;
        dispstr =
            textAdapt(text, font, o.scale, size.w,
                      {.textfield = o.textfield, .singleLine = textfieldsingleline, .textfieldIndex = textfieldindex});
        measuredFont = -1;
    }
    if (std::exchange(measuredFont, font) == font) return;
    drawnLines.clear();
    for (const std::string& line : dispstr) {
        std::string seen = asSeen(line);
        const double length = get_string_length(seen, font);
        drawnLines.push_back({length, std::move(seen)});
    }
}

void UIElement::uiText(std::string_view text, const UITextOptions& o) {
    layOut(text, o);
    const int font = fontOf(o.font);
    const double height = lineHeight(font, o.scale), all = double(dispstr.size()) * height;
    const double left = pos.x + o.x, boxTop = pos.y + o.y;
    double top = boxTop;
    if (o.align >= 3) {
        top += o.align >= 6 ? (size.h - all) / 2 : size.h - all;
        const double step = o.align >= 6 ? height / 2 : height;
        while (top < boxTop && top + height < boxTop + size.h) top += step;
    }

    const size_t first = firstLineInView(dispstr, height, o.textfield);
    for (size_t i = first; i < dispstr.size(); ++i) {
        const bool isLast = i + 1 == dispstr.size(), isCut = !isLast && size.h <= double(i - first + 2) * height;
        DrawnLine& line = drawnLines[i];
        if (isCut && line.cut.empty()) line.cut = asSeen(cutShort(dispstr[i]));
        const double free = o.align % 3 ? size.w - line.length * o.scale : 0;
        drawLine(isCut ? line.cut : line.seen, left + (o.align % 3 == 1 ? free / 2 : free),
                 top + double(i - first) * height, font, o);
        if (isCut) return;
    }
}

// A field follows its cursor, whose line is the last one that is seen once it lies beyond the first screenful.
size_t UIElement::firstLineInView(const std::vector<std::string>& lines, double height, bool textfield) const {
    if (!textfield || double(lines.size()) * height <= size.h) return 0;
    int characters = 0;
    size_t line = 0;
    while (line + 1 < lines.size() && (characters += countCharacters(lines[line])) <= textfieldindex) ++line;
    const auto inView = size_t(std::max(std::ceil(size.h / height) - 1, 1.)); // but for the last, each needs more room
    ++line;
    return line > inView ? line - inView : 0;
}

void UIElement::drawLine(const std::string& line, double x, double y, int font, const UITextOptions& o) const {
    if (o.angle != 0) { // about the element's middle
        const double turn = o.angle * std::numbers::pi / 180, along = std::cos(turn), down = std::sin(turn);
        const double middleX = pos.x + size.w / 2, middleY = pos.y + size.h / 2;
        const double right = x - middleX, below = y - middleY;
        x = middleX + right * along - below * down;
        y = middleY + right * down + below * along;
    }
    if (!o.nosmooth) {
        constexpr double error = 1e-6; // of sums: what stands on a whole pixel stays there
        x = std::floor(x + error);
        y = std::floor(y + error);
    }
    if (o.shadow > 0) {
        const Color& color = o.col2 ? **o.col2 : uiShadowColor ? **uiShadowColor : DEFSHADOWCOLOR;
        const double offset = shadowOffset.value_or(o.shadow / 2);
        setColor(color);
        draw_text_angle_scale(line, x - offset, y - offset, o.angle, o.scale,
                              shadowFontid ? *shadowFontid : generate_font(font, 1, o.shadow));
    }
    const Color& color = o.col1 ? **o.col1 : uiColor ? **uiColor : DEFTEXTCOLOR;
    if (color.a == 0) return;
    setColor(color);
    draw_text_angle_scale(line, x, y, o.angle, o.scale, font);
    if (font != 0 && font != 9) return;
    setColor(color, o.intensity.value_or(color.a)); // again, to make the big fonts solid
    draw_text_angle_scale(line, x, y, o.angle, o.scale, font);
    draw_text_angle_scale(line, x, y, o.angle, o.scale, font);
}

void UIElement::addAdaptedText(std::string_view text, const AdaptedTextOptions& o) {
    UITextOptions fitted{.x = o.x,
                         .y = o.y,
                         .font = fontOf(o.font),
                         .align = o.align,
                         .scale = o.maxscale,
                         .shadow = o.shadow,
                         .col1 = o.col1,
                         .col2 = o.col2,
                         .intensity = o.intensity,
                         .textfield = o.textfield};
    while (fitted.scale > o.minscale && !uiTextFits(text, fitted)) fitted.scale -= 0.05;
    textScale = fitted.scale;
    textFont = *fitted.font;
    shadowFontid.reset();
    if (o.shadow > 0) shadowFontid = generate_font(textFont, 1, o.shadow);
    str.clear();
    dispstr.clear();
    addCustomDisplay(o.override, [this, shown = std::string(text), fitted](bool first) {
        first ? layOut(shown, fitted) : uiText(shown, fitted);
    });
}
