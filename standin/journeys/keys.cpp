#include "client/base/text.h"
#include "standin/input.h"
#include "standin/journeys/play.h"
#include <SDL_keyboard.h>
#include <algorithm>

namespace {

constexpr std::pair<std::string_view, const char*> shortNames[] = {{"ctrl", "Left Ctrl"}, {"shift", "Left Shift"},
                                                                   {"alt", "Left Alt"},   {" ", "Space"},
                                                                   {"\n", "Return"},      {"\t", "Tab"}};

journey::Key keyNamed(std::string_view name) {
    if (const size_t slash = name.find('/'); slash != name.npos && slash > 0) {
        const auto code = parseNumber(name.substr(0, slash)), scancode = parseNumber(name.substr(slash + 1));
        if (code && scancode) return {int(*code), int(*scancode)};
    }
    const auto known = std::ranges::find(shortNames, lower(name), &std::pair<std::string_view, const char*>::first);
    const std::string full(known == std::end(shortNames) ? name : known->second);
    const SDL_Keycode code = SDL_GetKeyFromName(full.c_str());
    if (code == SDLK_UNKNOWN) throw JourneyError("there is no key \"" + full + "\"");
    return {input::keyCode(code), int(SDL_GetScancodeFromName(full.c_str()))};
}
}

std::vector<journey::Key> journey::keys(std::string_view name) {
    std::vector<Key> found;
    for (size_t plus; (plus = name.find('+', 1)) != name.npos && plus + 1 < name.size(); name.remove_prefix(plus + 1))
        found.push_back(keyNamed(name.substr(0, plus)));
    found.push_back(keyNamed(name));
    return found;
}
