#pragma once
#include "engine/types.h"
#include <array>

// How a fighter is made: his parts as they lie when he stands upright at the origin, looks against y and stretches his
// arms out to the sides, and the hinges between them. So a model or picture made for that pose fits each part.
namespace anatomy {
struct Part {
    const char* name;
    int shape;
    Vector3Base sides, pos;
    double mass;
};
extern const std::array<Part, 21> parts;

// A hinge turns its child by an angle in degrees, 0 in that pose; its state "forward" turns it about the axis, "back"
// against it.
struct Hinge {
    const char* name;
    int parent, child;
    Vector3Base pos, axis;
    double back, forward; // how far it goes
    double stance;        // ready to fight
    double radius;
    const char *forwardWord, *backWord;

    Vector3Base parentPoint() const; // where it sits, in the frames of both parts
    Vector3Base childPoint() const;
};
extern const std::array<Hinge, 20> hinges;
extern const std::array<int, 20> fromGroin; // the hinges, each after the one that holds its parent
}
