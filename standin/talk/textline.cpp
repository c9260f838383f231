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
    const std::string added(shortened(commandText(typed), most - countCharacters(text)));
    text.insert(characterOffset(text, cursor), added);
    cursor += countCharacters(added);
}

void TextLine::key(int code) {
    const auto erase = [&](int from, int to) {
        const size_t start = characterOffset(text, from);
        text.erase(start, characterOffset(text, to) - start);
        cursor = from;
    };
    const int end = countCharacters(text), next = std::min(wholeFrom(text, cursor + 1), end);
    if (code == KEYS::BACKSPACE && cursor > 0) erase(backspace(text, cursor), cursor);
    if (code == KEYS::DELETE) erase(cursor, next);
    if (code == KEYS::LEFT) cursor = wholeUpTo(text, std::max(cursor - 1, 0));
    if (code == KEYS::RIGHT) cursor = next;
    if (code == KEYS::HOME) cursor = 0;
    if (code == KEYS::END) cursor = end;
    if (code == 'v' && get_keyboard_ctrl()) type(get_clipboard_text().value_or(""));
}

void TextLine::draw(double x, double y, double width, int font) const {
    const auto part = [&](int from, int to) { return characterRange(text, from, to - from); };
    int first = 0, last = countCharacters(text);
    while (first < cursor && shownWidth(part(first, cursor), font) > width) first = wholeFrom(text, first + 1);
    while (last > cursor && shownWidth(part(first, last), font) > width) last = wholeUpTo(text, last - 1);
    constexpr std::string_view here = "\uFFFC"; // finds the cursor's place among letters that run from the right
    std::string seen = asSeen(withSign(part(first, cursor), here, part(cursor, last)));
    const size_t at = seen.find(here);
    seen.erase(at, here.size());
    draw_text(seen, x, y, font);
    const double before = get_string_length(std::string_view(seen).substr(0, at), font);
    if (std::fmod(clock_real(), 1) < 0.6) draw_quad(x + before, y, 1, getFontMod(font) * 10);
}

void listen_for_text(bool on) {
    if (!gpu::screen) return;
    if (on)
        SDL_StartTextInput();
    else if (!input::textEnabled)
        SDL_StopTextInput();
}
