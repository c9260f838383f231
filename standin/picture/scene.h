#pragma once
#include "engine/types.h"

// The 3D part of a frame: the arena with its fighters, and what the client draws with draw3d.h.
namespace scene {
enum Pass { NONE, WORLD, VIEWPORT };
void begin();          // forgets the last frame's draws
void enter(Pass pass); // where the following 3D draws go

// For picture.cpp, with its GL context current and the frame's size set.
void renderWorld();
void renderViewports(); // over the 2D draws
void unload();          // gives up what lies on the GPU; it is built again when needed

// The camera that the game has chosen for this frame; the client may move it in "camera".
void aimCamera();
void dragCamera(double dx, double dy);
void zoomCamera(double steps);
struct Picked {
    int player = -1, joint = -1, body = -1;
};
Picked pick(double x, double y); // what lies under a point of the window
}
