#pragma once
#include "standin/fight/space.h"
#include <array>
#include <vector>

// Rigid bodies, hinges and the floor. A frame passes in small steps; each lets everything fly on freely and then moves
// what has come apart or run into each other back to where it may be, and the speeds follow from that.

// Where a body is and how it moves.
struct Motion {
    Vector3Base pos, velocity, spin; // the spin in radians a second
    space::Turn turn;
    bool operator==(const Motion&) const = default;
};

struct Solid {
    Motion motion;
    int shape = 0; // of ODEBodyShapeType
    Vector3Base sides;
    double mass = 1;   // 0: nothing moves it
    double bounce = 0; // the share of its speed that it keeps when it springs back
    int owner = -1;    // solids with the same owner pass through each other, except those of nobody
    Vector3Base tip;   // the way to one of its ends, in its own frame
    bool onFloor = false, onlyByTip = false; // touched the floor in this frame; with that end alone

    // Filled in by advance().
    double light = 0, loose = 0; // how easily it moves and turns
    double reach = 0;            // no point of it is further away from its middle
    double thickness = 0;        // the radius of its feelers, the points where it touches others
    std::array<Vector3Base, 9> feelers;
    int feelerCount = 0;
    Motion before;
    Vector3Base rebound;
};

// Holds a point of one solid at a point of another. A hinge lets it turn about one axis, a muscle holds that turn at an
// angle, a ball joint lets it turn freely.
struct Tie {
    int parent = 0, child = 0;
    Vector3Base parentPoint, childPoint; // in their own frames
    enum Kind { BALL, HINGE, MUSCLE, FIXED } kind = HINGE;
    Vector3Base axis;             // the same in both frames
    double back = 0, forward = 0; // the ends of a hinge's way, in degrees
    double wanted = 0;            // a muscle's angle
    double strength = 0;          // the most that a muscle can turn with
    space::Turn fixed;            // how the child lies in the parent's frame, if it may not turn at all
    double pull = 0;              // what it took to hold them together in this frame, as mass times speed
};

struct Touch {
    int first = 0, second = 0;
    Vector3Base pos;
    double force = 0;                       // the blow that it took to keep them apart, as mass times speed
    double firstSpeed = 0, secondSpeed = 0; // towards each other, when they met
};

namespace bodies {
// What a force and a torque do to a motion in a frame.
void push(Motion& motion, const Vector3Base& force, double mass);
void twist(Motion& motion, const Vector3Base& torque, double mass, const Vector3Base& sides, int shape);
double angleOf(const Tie& tie, const std::vector<Solid>& solids); // how far its hinge is turned, in degrees
// One frame of 1/100 second. Returns what touched; the list is valid until the next call.
const std::vector<Touch>& advance(std::vector<Solid>& solids, std::vector<Tie>& ties, const Vector3Base& gravity);
}
