#pragma once
#include <stdexcept>

// Red, green, blue and alpha, each 0 to 1.
struct Color {
    double r = 1, g = 1, b = 1, a = 1;
    bool operator==(const Color&) const = default;
};

inline constexpr int tori = 0, uke = 1; // the fighters, by number

struct Vector2Base {
    double x = 0, y = 0;
    bool operator==(const Vector2Base&) const = default;
};

// World units, z up; the floor is z = 0.
struct Vector3Base {
    double x = 0, y = 0, z = 0;
    bool operator==(const Vector3Base&) const = default;
};

// A rotation as three rows of four numbers, the fourth of each row unused. A point p of a shape's own frame lies at
// the shape's position plus the matrix times p: the columns are the shape's own axes in the world.
struct MatrixMV {
    double r0 = 1, r1 = 0, r2 = 0, r3 = 0;
    double r4 = 0, r5 = 1, r6 = 0, r7 = 0;
    double r8 = 0, r9 = 0, r10 = 1, r11 = 0;
    double r12 = 0, r13 = 0, r14 = 0, r15 = 0;
};

// Thrown by calls that name a fighter, joint or colour that doesn't exist. Callers that may hold a stale selection
// guard the call.
struct ScriptError : std::runtime_error {
    using std::runtime_error::runtime_error;
};
