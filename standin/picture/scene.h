#pragma once
#include "engine/types.h"

// The 3D part of a frame: the arena with its fighters, and what the client draws with draw3d.h.
namespace scene {
enum Pass { NONE, WORLD, VIEWPORT };
void begin();          // forgets the last frame's draws
void enter(Pass pass); // where the following 3D draws go

// The camera that the game has chosen for this frame; the client may move it in "camera".
void aimCamera();
void placeCamera(const Vector3Base& pos, const Vector3Base& lookat); // it stays there until somebody moves it
void turnCamera(int player); // "zp": the game's own camera turns to a fighter, and the second time back to both
void dragCamera(double dx, double dy); // by mouse or finger, in layout units
void zoomCamera(double steps);         // of the wheel
// By the keys that are held in this frame, each number -1 to 1. Other switches of the client hold for these than for
// the two above.
void steerCamera(double right, double forth, double up);
struct Picked {
    int player = -1, joint = -1, body = -1;
    bool operator==(const Picked&) const = default;
};
Picked pick(double x, double y); // what lies under a point of the window
}
