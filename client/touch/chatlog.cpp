#include "client/base/helpers.h"
#include "client/community/community.h"
#include "client/touch/internal.h"
#include "client/ui/text.h"
#include "engine/clock.h"
#include "engine/draw.h"
#include "engine/options.h"

// What was said, as touch screens show it. Elsewhere the engine does.

namespace MVHudInternal {
namespace {

// The code right before the name tag's end colours its opening bracket too.
std::string withTagColor(std::string_view line) {
    const size_t end = line.find('>');
    for (const size_t length : {3, 4})
        if (end != line.npos && end >= length)
            if (const auto code = colorCodeAt(line, end - length); code.size() == length)
                return std::string(code) + std::string(line);
    return std::string(line);
}
}

void keepMessage(std::string_view text, int type, int tab) {
    static long number = 0;
    std::string line = type > MSGTYPE::SERVER ? withTagColor(text) : std::string(text);
    if (get_option("chatcensor") & 1) line = ChatIgnore::FilterInput(line).line;
    if (ChatMessages.size() >= ChatMaxHistory) ChatMessages.pop_front();
    ChatMessages.push_back(std::make_shared<ChatMessage>(
        ChatMessage{.number = ++number, .text = line, .tab = tab, .clock = clock_real()}));
}

std::optional<Color> getLastColorFromString(std::string_view text) {
    std::optional<Color> last;
    for (size_t i = 0; i < text.size(); ++i) {
        const std::string_view code = colorCodeAt(text, i);
        if (code.empty()) continue;
        i += code.size() - 1;
        const int id = wholeNumber(code.substr(1));
        if (id >= COLORS::NUM_COLORS) continue;
        const ColorInfo color = get_color_info(id);
        last = {color.r, color.g, color.b, 1};
    }
    return last;
}

int chatFont() { return FONTS::SMALL + 10; } // the same in a higher resolution

const std::vector<ChatLine>& layOutMessage(ChatMessage::Layout& layout, const std::string& text, double scale,
                                           double width) {
    if (layout.width == width) return layout.lines;
    layout = {width};
    std::optional<Color> color;
    for (std::string& line : textAdapt(chatLine(text), chatFont(), scale, width)) {
        const auto next = getLastColorFromString(line);
        layout.lines.push_back({std::move(line), color});
        if (next) color = next;
    }
    return layout.lines;
}
}
