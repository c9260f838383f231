#include "standin/talk/textline.h"
#include "client/base/characters.h"
#include "client/base/outside.h"
#include "client/ui/text.h"
#include "engine/clock.h"
#include "engine/draw.h"
#include "engine/keyboard.h"
#include "engine/text.h"
#include "standin/input.h"
#include "standin/picture/gpu.h"
#include <SDL.h>
#include <algorithm>
#include <cmath>

void TextLine::put(std::string_view whole) {
    text = whole;
    cursor = countCharacters(text);
}

void TextLine::type(std::string_view typed) {
    const std::string added(characterRange(commandText(typed), 0, most - countCharacters(text)));
    text.insert(characterOffset(text, cursor), added);
    cursor += countCharacters(added);
}

void TextLine::key(int code) {
    const auto erase = [&](int from) {
        const size_t start = characterOffset(text, from);
        text.erase(start, characterOffset(text, from + 1) - start);
    };
    const int end = countCharacters(text);
    if (code == KEYS::BACKSPACE && cursor > 0) erase(--cursor);
    if (code == KEYS::DELETE) erase(cursor);
    if (code == KEYS::LEFT) cursor = std::max(cursor - 1, 0);
    if (code == KEYS::RIGHT) cursor = std::min(cursor + 1, end);
    if (code == KEYS::HOME) cursor = 0;
    if (code == KEYS::END) cursor = end;
    if (code == 'v' && get_keyboard_ctrl()) type(get_clipboard_text().value_or(""));
}

void TextLine::draw(double x, double y, double width, int font) const {
    const auto lengthOf = [&](int from, int count) {
        return get_string_length(characterRange(text, from, count), font);
    };
    int first = 0, count = countCharacters(text);
    while (first < cursor && lengthOf(first, cursor - first) > width) ++first;
    for (count -= first; count > 0 && lengthOf(first, count) > width;) --count;
    draw_text(characterRange(text, first, count), x, y, font);
    if (std::fmod(clock_real(), 1) < 0.6) draw_quad(x + lengthOf(first, cursor - first), y, 1, getFontMod(font) * 10);
}

void listen_for_text(bool on) {
    if (!gpu::screen) return;
    if (on)
        SDL_StartTextInput();
    else if (!input::textEnabled)
        SDL_StopTextInput();
}
