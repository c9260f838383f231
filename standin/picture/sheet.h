#pragma once
#include "standin/picture/image.h"

// One big texture, in layers, that holds every picture and letter that 2D draws need: so a frame needs no change of
// textures. Nothing is taken out of it. When it is full, all of it is given up and what the frame still needs is put in
// again: a place is good for one life of the sheet.
namespace sheet {
constexpr int side = 2048;
inline unsigned life = 0;

struct Place {
    int layer = 0, x = 0, y = 0, width = 0, height = 0;
    unsigned life = 0;
    bool isLost() const { return life != sheet::life; }
};

// A place for a picture, or for a letter, which is never drawn smaller than it is. False when the sheet is full.
bool putPicture(const Image& image, Place& place);
bool putLetter(const Image& image, Place& place);

void begin();          // binds it; it is made when it is first needed
void renew(bool grow); // begins a new life, empty but for a white place in its first corner
void unload();
}
