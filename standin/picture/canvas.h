#pragma once
#include "engine/types.h"
#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// What a frame draws in 2D, in the order of the calls. These only write a short record each; paint makes a picture of
// them when somebody looks.
namespace canvas {

// The numbers are those of the shader.
enum Kind : std::uint16_t { RECTANGLE, PICTURE, LETTER, DISK, SLICE, LINE, TRIANGLE, POLYGON, PATTERN };

// One record for all kinds, in layout units and degrees. It goes to the GPU as it is, all but polygons and patterns,
// which are made of slices and pictures.
struct Shape {
    float place[4]; // a corner and the size; a disk's centre and radii; a line's ends; a letter's corner in pixels,
                    // its angle in radians and how much it is stretched
    union {
        float more[2];         // a disk's start and sweep; a line's width; a triangle's third corner; a pattern's size
        std::uint16_t part[4]; // of a picture: a corner and the size
    };
    std::uint32_t color; // red in the lowest byte
    Kind kind;
    std::uint16_t extra; // which picture, and for the GPU the sheet's layer; whether a disk shines; a polygon's slices
};

struct Text {
    std::uint32_t shapesBefore, begin, length; // it is a part of `letters`
    int font;
    float x, y, angle, scale;
    std::uint32_t color;
};

// Grows to what the largest frame needed and stays so. A new record is as an earlier frame left it.
template <class T>
class Records {
    std::vector<T> all;
    T *next = nullptr, *end = nullptr;

    [[gnu::noinline]] void grow() {
        const size_t count = size();
        all.resize(std::max<size_t>(1024, 2 * count));
        next = all.data() + count;
        end = all.data() + all.size();
    }

public:
    T& add() {
        if (next == end) [[unlikely]]
            grow();
        return *next++;
    }
    void clear() { next = all.data(); }
    size_t size() const { return size_t(next - all.data()); }
    std::string_view bytes(size_t from, size_t to) const {
        return {reinterpret_cast<const char*>(all.data() + from), (to - from) * sizeof(T)};
    }
    const T* data() const { return all.data(); }
    const T& operator[](size_t i) const { return all[i]; }
};
inline Records<Shape> drawn;
inline Records<Text> texts;
inline std::string letters;
inline std::uint32_t color = ~0u; // the one in force

// A moment of the frame: what was drawn before it.
struct Mark {
    size_t shapes = 0, texts = 0;
    bool operator==(const Mark&) const = default;
};
inline Mark now() { return {drawn.size(), texts.size()}; }

std::uint32_t packed(const Color& color);

// Adds a text's letters as shapes for the GPU. False when the sheet is full.
bool addLetters(const Text& text, Records<Shape>& to);

std::string content(Mark from, Mark to);            // equal ones look the same
const Records<Shape>& assemble(Mark from, Mark to); // what the GPU gets; needs its context
void paint(Mark from, Mark to);                     // into the bound frame, which has the window's size
void unload();                                      // from the GPU
}
