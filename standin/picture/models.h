#pragma once
#include "standin/picture/image.h"
#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

// What shapes are made of: the built-in ones by makeMesh, the client's models from files.

struct Vertex {
    float corner[3] = {}, outward[3] = {}; // as told at Shape; a model's outward is its normal
    float picture[2] = {};                 // the texture's place, from its top left corner
};
struct Model {
    struct Part {
        int first = 0, count = 0; // indices
        int picture = -1;
    };
    std::vector<Vertex> vertices;
    std::vector<std::uint32_t> indices; // three a triangle
    std::vector<Part> parts;
    std::vector<Image> pictures;
    long serial = 0; // tells a model from one that had its slot before
};

Model makeMesh(int mesh); // one of Mesh, below MODEL

// Reads a Wavefront OBJ file with its textures: those of its material file, or else NAME_obj.tga beside it.
// Nothing, and a line in the log, for one that is broken, too big or lacks a texture.
std::optional<Model> readModel(std::string_view path); // from the game's folder, without ".obj"

namespace models {
inline long changes = 0;                   // of any slot
constexpr int ofClient = 128, slots = 192; // the client hands out the first ones, the others are the game's own
const Model* in(int slot);                 // nullptr for an empty one
// The slot of a model that the game itself draws, which is read again when its file has changed; -1 when it has none.
int ofGame(std::string_view path);
}
