#pragma once
#include "standin/picture/image.h"
#include "standin/picture/sheet.h"
#include <string>
#include <string_view>
#include <vector>

// The client's textures. What a frame has drawn outlives its unloading until the next one begins: draws keep the
// picture and not the texture's id, which may name another one by then.
namespace textures {

struct Picture {
    std::string path; // from the game's folder
    Image image;
    int wrapMode = 0;
    sheet::Place place; // for 2D draws
    unsigned name = 0;  // for 3D ones
};

inline std::vector<int> pictures; // by texture id; -1 where none is loaded
inline int pictureOf(int texture) { return size_t(texture) < pictures.size() ? pictures[size_t(texture)] : -1; }
Picture& at(int picture);
// A file that the game itself draws with: it takes none of the client's ids, and is read again when it has changed.
// -1 when there is no such picture.
int ofGame(std::string_view path);

inline long changes = 0; // of what a picture is or how it is drawn

void beginFrame(); // gives up what was unloaded
void unload();     // from the GPU
}
