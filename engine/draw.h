#pragma once
#include "engine/globals.h"
#include "engine/types.h"
#include <optional>
#include <string>
#include <string_view>

// 2D drawing, in the window's layout units from its top left corner. Nothing is kept between frames. What is drawn
// later covers what was drawn before, by its alpha. The calls are made for every visible element in every frame: they
// append to buffers and allocate nothing once these have grown.

void set_color(double r, double g, double b, double a); // for all that follows, in 2D and 3D

namespace Draw2DQuadMode {
enum { NORMAL, PATTERNED, ATLAS };
}
// The part of a texture that is drawn, in its pixels; for a pattern the size that the texture repeats at.
struct QuadRegion {
    double w = 0, h = 0, x = 0, y = 0;
};
void draw_quad(double x, double y, double width, double height, int texture = -1); // a texture is tinted by the colour
void draw_quad(double x, double y, double width, double height, int texture, int mode, const Color& tint,
               const QuadRegion& region = {});

void draw_line(double x1, double y1, double x2, double y2, double width);
void draw_triangle(const Vector3Base& a, const Vector3Base& b, const Vector3Base& c);

// A disk, a ring or a sector of one. Degrees; 0 points down, 90 to the right. Few slices make a polygon; 0 lets the
// engine choose a smooth edge.
void draw_disk(double x, double y, double inner, double outer, int slices, int loops, double start, double sweep,
               int blend);

// Textures. Paths start at data/script, "../" at data, "../../" at the game's folder. The same path gives the same id,
// and one unload frees it for all; ids are small numbers, the lowest free one first. -1 is no texture.
int load_texture(std::string_view path);
void unload_texture(int texture);
// Nothing on success, else an error text.
std::optional<std::string> set_texture_wrapmode(int texture, int mode);
// A texture that runs from one colour to another, as it lies over a body part: 0 gives a vertical run, 15 and 16 a
// horizontal one. The caller unloads it. Negative on failure.
int generate_texture_gradient(const Color& from, const Color& to, int body = BODYPARTS::HEAD);
int generate_texture_gradient(int fromColor, int toColor, int body = BODYPARTS::HEAD);

// The palette. An id outside it throws.
struct ColorInfo {
    std::string name, game_name; // the second one is shown to players
    double r = 1, g = 1, b = 1;
};
ColorInfo get_color_info(int color);
Color get_color_rgba(int color);
