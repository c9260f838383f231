#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/scripts/worldbuilder.h"
#include "engine/draw.h"
#include "engine/text.h"

// The help is a text file. A line may begin with how it and the plain ones below it look, "!<cFF80001 >": centred (or
// l, r), a colour, the font 0, 1 or 2 (big, small or medium), and a 1 for a shadow.

namespace {

constexpr size_t prefixLength = 12;
constexpr int mostLines = 27;

struct Format {
    char justification = 'l';
    Color color{0, 0, 0, 1};
    int font = FONTS::SMALL;
    bool shadow = false;
    double height = 18;
};

int hextodec(std::string_view digits) { return int(std::strtol(std::string(digits).c_str(), nullptr, 16)); }

void setFont(Format& format, char digit) {
    const struct {
        int font;
        double height;
    } fonts[] = {{FONTS::BIG, 55}, {FONTS::SMALL, 18}, {FONTS::MEDIUM, 28}};
    const auto& [font, height] = fonts[digit >= '0' && digit <= '2' ? digit - '0' : 1];
    format.font = font;
    format.height = height;
}
Format readFormat(std::string_view line) {
    Format format;
    format.justification = lower(line.substr(2, 1))[0];
    const auto channel = [line](size_t at) { return hextodec(line.substr(at, 2)) / 255.; };
    format.color = {channel(3), channel(5), channel(7), 1};
    setFont(format, line[9]);
    format.shadow = line[10] == '1';
    return format;
}

void write(const std::string& text, const Format& format, double y, double aside) {
    if (format.justification == 'l') draw_text(text, 30 - aside, y, format.font);
    if (format.justification == 'c') draw_centered_text(aside ? text + " " : text, y, format.font);
    if (format.justification == 'r') draw_right_text(text, 60 + aside, y, format.font);
}
}

WorldBuilder::HelpText::HelpText() : textbuffer(Files::Open("help.wbt").readAll()) {}

void WorldBuilder::HelpText::scroll(int lines) {
    const int to = filepos + lines;
    if (to >= 0 && to < int(textbuffer.size())) filepos = to;
}

void WorldBuilder::HelpText::helpscreen() const {
    set_color(1, 1, 1, 0.8);
    draw_quad(20, 20, 760, 560);
    Format format;
    double y = 30;
    for (int i = filepos; i < std::min(filepos + mostLines, int(textbuffer.size())); ++i) {
        std::string text = textbuffer[size_t(i)];
        if (text.starts_with("!<") && text.size() >= prefixLength) {
            format = readFormat(text);
            text.erase(0, prefixLength);
        }
        if (y + format.height > 580) return;
        if (format.shadow) {
            set_color(0, 0, 0, 0.8);
            write(text, format, y + format.height / 10, format.height / 10);
        }
        set_color(format.color.r, format.color.g, format.color.b, 1);
        write(text, format, y, 0);
        y += format.height;
    }
}
