#pragma once
#include "engine/types.h"
#include <cstdint>
#include <string>
#include <vector>

// What a frame draws in 2D, in the order of the calls. The drawing calls only append here; paint() makes a picture of
// it when somebody looks.
namespace canvas {

// The numbers are those of the shader.
enum Kind : std::uint16_t { RECTANGLE, PICTURE, TURNED, DISK, SLICE, LINE, TRIANGLE, POLYGON };

// All kinds share one record, which goes to the GPU as it is.
struct Shape {
    float place[4];  // in layout units: a corner and the size; a disk's centre and radii; the ends of a line
    float detail[4]; // the part of a picture; a disk's start and sweep; a triangle's third corner
    float more[2];   // how often a picture is repeated; how far it is turned; a line's width; a disk's blend and slices
    std::uint32_t color;
    std::uint16_t kind;
    std::uint16_t picture; // its place among the textures; for the GPU the sheet's layer
};

struct Text {
    size_t shapesBefore, begin, length; // its letters are in `letters`
    float x, y, angle, scale;
    std::uint32_t color;
    int font;
};

inline std::vector<Shape> drawn;
inline std::vector<Text> texts;
inline std::string letters;
inline std::uint32_t color = ~0u; // the one in force; red in the lowest byte

// A moment of the frame: what was drawn before it.
struct Mark {
    size_t shapes = 0, texts = 0;
};
inline Mark now() { return {drawn.size(), texts.size()}; }

// Appends a text's letters as shapes for the GPU. False when the sheet is full.
bool addLetters(const Text& text, std::vector<Shape>& to);

std::uint32_t packed(const Color& color);

void paint(Mark from, Mark to); // into the bound frame, which has the window's size
void unload();                  // from the GPU
}
