#pragma once
#include "engine/types.h"
#include <array>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// What the client asked of the engine, for journeys to look at. Every engine function that does something notes itself
// first: journal::call("play_sound", sound, volume). Queries aren't noted. Outside journeys this costs one test.
//
// Arguments are texts, numbers, colours, vectors, matrices and lists of numbers; a texture's id is given as
// journal::Texture{id} and noted as the path of its file.

struct Call {
    std::string name;
    std::vector<std::string> args;
    long when = 0; // counts all that was noted, drawing calls too
};

// One drawing call. Thousands are made in a frame, and a journey may look at a thousand frames: so the arguments stay
// as they came, in buffers that journal::drawn keeps.
struct Drawn {
    std::string_view name;
    Color color; // the one in force
    long when = 0;
    std::uint32_t first = 0, count = 0; // its arguments
};

namespace journal {

struct Texture {
    int id = -1;
};
std::string word(Texture texture); // "-1" for none

// A record is its numbers.
inline std::array<double, 1> numbersOf(double number) { return {number}; }
inline std::array<double, 4> numbersOf(const Color& c) { return {c.r, c.g, c.b, c.a}; }
inline std::array<double, 3> numbersOf(const Vector3Base& v) { return {v.x, v.y, v.z}; }
inline std::array<double, 12> numbersOf(const MatrixMV& m) {
    return {m.r0, m.r1, m.r2, m.r3, m.r4, m.r5, m.r6, m.r7, m.r8, m.r9, m.r10, m.r11};
}
inline std::vector<double> numbersOf(const std::vector<int>& list) { return {list.begin(), list.end()}; }

std::string word(std::span<const double> numbers); // as a player's scripts would write them: "500", "1,0,0,0.5"
template <class T>
std::string word(const T& argument) {
    if constexpr (std::is_convertible_v<T, std::string_view>)
        return std::string(std::string_view(argument));
    else
        return word(std::span<const double>(numbersOf(argument)));
}

// What was drawn in the last frame, 2D and 3D in the order of the calls.
class Frame {
    struct Argument {
        std::uint32_t at, size;
        bool isText;
    };
    std::vector<Drawn> calls;
    std::vector<Argument> arguments;
    std::vector<double> numbers;
    std::string letters;

    template <class T>
    void note(const T& argument) {
        if constexpr (std::is_same_v<T, Texture>) {
            note(word(argument));
        } else if constexpr (std::is_convertible_v<T, std::string_view>) {
            const std::string_view text(argument);
            arguments.push_back({std::uint32_t(letters.size()), std::uint32_t(text.size()), true});
            letters.append(text);
        } else {
            const auto values = numbersOf(argument);
            arguments.push_back({std::uint32_t(numbers.size()), std::uint32_t(values.size()), false});
            numbers.insert(numbers.end(), values.begin(), values.end());
        }
    }

public:
    template <class... A>
    void add(std::string_view name, const Color& color, long when, const A&... args) {
        calls.push_back({name, color, when, std::uint32_t(arguments.size()), sizeof...(args)});
        (note(args), ...);
    }
    void clear();

    auto begin() const { return calls.begin(); }
    auto end() const { return calls.end(); }
    size_t size() const { return calls.size(); }
    bool empty() const { return calls.empty(); }
    const Drawn& operator[](size_t i) const { return calls[i]; }

    // An argument by its place; empty, or `missing`, if the call has none there or one of the other kind.
    std::string_view text(const Drawn& call, size_t argument) const;
    std::span<const double> list(const Drawn& call, size_t argument) const;
    double number(const Drawn& call, size_t argument, double missing = 0) const;
    Call written(const Drawn& call) const;
};

inline bool on = false;
inline long noted = 0;
inline std::vector<Call> calls; // since the journey last forgot them
inline Frame drawn;

template <class... A>
void call(std::string_view name, const A&... args) {
    if (on) calls.push_back({std::string(name), {word(args)...}, ++noted});
}
// Runs an engine function for the engine itself: it notes its call first, and that one isn't the client's.
template <class F>
void unnoted(F f) {
    const size_t first = calls.size();
    f();
    if (on && calls.size() > first) calls.erase(calls.begin() + std::ptrdiff_t(first));
}
// `name` is a literal.
template <class... A>
void draw(const Color& color, std::string_view name, const A&... args) {
    if (on) drawn.add(name, color, ++noted, args...);
}

// What a journey expects of a word: `*` stands for anything (`\*` and `\\` for themselves), "2..5" for a number
// between, a number with decimals is right when it rounds to the digits written, a whole one to within 0.001. A picture
// may leave out folders before its name, or begin with "../" as scripts write it.
class Pattern {
    std::vector<std::string> pieces; // between the stars
    size_t climb = 0;                // how much of the first one only leads up to other folders
    struct Range {
        double low, high;
        bool isWritten; // as "2..5"
    };
    std::optional<Range> range;
    std::vector<Pattern> items; // of a list of numbers

public:
    explicit Pattern(std::string_view described);
    bool fits(std::string_view word) const;
    bool fits(std::span<const double> numbers) const;
    bool fitsText(std::string_view text) const;         // letter by letter
    bool begins(std::span<const double> numbers) const; // the last ones may be left out, as a colour's alpha
    bool isRange() const { return range && range->isWritten; }

private:
    bool fitsFrom(size_t begin, std::string_view text) const; // without what stands before in the first piece
};

// A call as a journey describes it. Arguments left out at the end may be anything, and a record may be written as one
// word or number by number.
class Description {
    Pattern name;
    std::vector<Pattern> args;

public:
    explicit Description(const Call& described);
    bool fits(const Call& made) const;
    bool fits(const Frame& frame, const Drawn& made) const;
    bool fitsName(std::string_view made) const { return name.fitsText(made); }
};
inline bool fits(const Call& described, const Call& made) { return Description(described).fits(made); }
}
