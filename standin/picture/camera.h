#pragma once
#include "standin/fight/space.h"

// From where a picture is seen.
struct Camera {
    Vector3Base pos, lookat;
    double fov = 49; // degrees, from the bottom edge to the top
};

namespace camera {
inline Camera view; // of the world, in this frame or as it was last drawn

// What the client lets the player do with it.
struct Freedom {
    double minimum = 0.4, maximum = 60, pace = 1;
    bool byKeys = true, byMouse = true;
};
inline Freedom freedom;

struct Axes {
    Vector3Base right, up, forward;
};
Axes axes(const Camera& camera);
Vector3Base sight(double x, double y); // the direction that a point of the window, in layout units, lies in
}
