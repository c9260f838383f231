#pragma once
#include "engine/types.h"
#include <concepts>
#include <string>
#include <string_view>
#include <vector>

// What the client asked of the engine, for journeys to look at. Every engine function that does something notes itself
// first: journal::call("play_sound", sound, volume). Queries aren't noted. Outside journeys this costs one test.

struct Call {
    std::string name;
    std::vector<std::string> args;
};
struct Drawn {
    Call call;
    Color color; // the colour in force
};

namespace journal {
inline bool on = false;
inline std::vector<Call> calls;  // since the journey last forgot them
inline std::vector<Drawn> drawn; // in the last frame, 2D and 3D in the order of the calls

std::string word(double value); // as a player's scripts would write it: "500", "0.5"
inline std::string word(std::string_view text) { return std::string(text); }
inline std::string word(const std::string& text) { return text; }
inline std::string word(const char* text) { return text; }
std::string word(const Color& color);        // "1,0,0,1"
std::string word(const Vector3Base& vector); // "0,0,10"
std::string word(const MatrixMV& matrix);    // its twelve numbers
std::string word(const std::vector<int>& numbers);
inline std::string word(std::integral auto number) { return word(static_cast<double>(number)); }

template <class... A>
void call(std::string_view name, const A&... args) {
    if (on) calls.push_back({std::string(name), {word(args)...}});
}
template <class... A>
void draw(const Color& color, std::string_view name, const A&... args) {
    if (on) drawn.push_back({{std::string(name), {word(args)...}}, color});
}

// Whether a call is one that a journey describes: `*` stands for anything, "2..5" for a number between, a number with
// decimals is right when it rounds to the digits written, and arguments left out at the end may be anything.
bool fits(const Call& described, const Call& made);
bool fits(std::string_view described, std::string_view word);
}
