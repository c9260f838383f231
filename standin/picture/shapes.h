#pragma once
#include "engine/draw3d.h"
#include <cstdint>
#include <vector>

// What is drawn in three dimensions, between the calls that ask for it and the GPU.

namespace Mesh {
enum {
    BOX,
    ROUNDED_BOX,
    SPHERE,
    CAPSULE,
    DISK,
    LINE,
    SMALL_SPHERE,
    HALF_SPHERE,
    GLOW,
    MODEL
}; // a model is MODEL and its slot
}

// One thing, as the GPU takes it. All meshes but the last two of a disk and a line are made the same way: from the
// middle to a corner of the core, whose half sides these are, and from there outwards by the radius. A sphere has no
// core, a box no radius. A model's own points are its corners.
struct Shape {
    float axes[3][3] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}; // a line's other end; a disk's start, sweep and slices; the
                                                          // way that a glow is drawn out
    float middle[3] = {};
    float core[3] = {}; // a disk's inner and outer radius; half a glow's width and length
    float radius = 0;   // a line's width, in layout units
    std::uint8_t color[4] = {255, 255, 255, 255};
    std::uint8_t end[4] = {255, 255, 255, 255}; // the colour runs on to this one along the texture's height
    bool operator==(const Shape&) const = default;
};

void place(Shape& shape, const Vector3Base& pos, const MatrixMV& rot, const Vector3Base& core, double radius);
void setColor(Shape& shape, const Color& color, const Color& end);
MatrixMV along(const Vector3Base& way); // turned so that its own z axis lies that way or just the other way round

struct Drawing {
    Shape shape;
    int mesh = Mesh::BOX, picture = -1; // one of textures::at
    int effect = 0;                     // in scene::effects
    bool nodepth = false;
    bool ghost = false; // see-through, but not from one part to the next
    bool operator==(const Drawing&) const = default;
};

using Drawings = std::vector<Drawing>;
void add(Drawings& drawings, Drawing drawing, const Color& color, const Color& end);
inline void add(Drawings& drawings, const Drawing& drawing, const Color& color) {
    add(drawings, drawing, color, color);
}
Drawing line(const Vector3Base& from, const Vector3Base& to, double width);
Drawing rod(const Vector3Base& from, const Vector3Base& to, double radius); // with round ends

Color faint(Color color, double alpha);
Color paletteOr(int color, const Color& fallback); // for what has none of the palette's

namespace scene {
inline std::vector<DrawEffect> effects; // of this frame; the first is none
}
int keepEffect(const DrawEffect& effect); // its place there
