#pragma once
#include "engine/game.h"
#include "engine/world.h"
#include "standin/fight/bodies.h"
#include <array>
#include <optional>
#include <string>
#include <vector>

// The fighters and objects of a fight. They are moved by the rules in bodies.h, the same way at every run and on every
// machine; a physics engine would take that over behind this header.

struct Body {
    Vector3Base pos, sides, velocity, spin;
    MatrixMV rot;
    int shape = ODEBodyShapeType::BODY_BOX;
    double bruise = 0; // 0 to 1
    Motion motion;     // where the fight has it; pos, rot, velocity and spin are what is seen of it
    enum { ABOVE, BY_TIP, LYING };
    int onFloor = ABOVE; // BY_TIP: only with the end of a limb that is further from the trunk
};
struct Joint {
    Vector3Base pos;
    double radius = 0;
    int state = JOINT_STATE::HOLD;
    int stateBefore = JOINT_STATE::HOLD; // what it was when the last frame passed
    bool dismembered = false, fractured = false;
    double bruise = 0;
    double angle = 0; // where its muscle wants it, in degrees
};
// What a gripping hand has taken hold of.
struct Hold {
    enum { PART, OBJECT };
    int player = -1, kind = PART, id = 0; // the player is the holder himself for an object, -1 for nothing
    Vector3Base point, handPoint;         // where, in the frames of what is held and of the hand
    space::Turn turn;                     // how the hand lies on it
};
struct Fighter {
    std::string name;
    std::array<Body, 21> bodies;
    std::array<Joint, 20> joints;
    std::array<int, 2> grips = {}; // right hand, left hand
    std::array<Hold, 2> holds;
    double injury = 0, score = 0;
};
struct Object {
    enum { DEADLY = 6, STATIC = 8, NO_GRAB = 16 }; // in flag
    Body body;
    Color color;
    int flag = 0, visibility = 1;
    double bounce = 0, mass = 1;
    bool isDeadly() const { return (flag & DEADLY) == DEADLY; }
};
// What a part took in a collision.
struct Blow {
    int frame = 0, player = 0, body = 0;
    int joint = -1; // the one that had to bear it
    double damage = 0, force = 0;
};
// Parts of two fighters that have hit each other and haven't come apart since.
struct Clash {
    int first = 0, second = 0; // as step.cpp counts solids
    int begun = 0, last = 0;   // frames
};
struct Drop { // of blood
    int id = 0, player = 0;
    Vector3Base pos, velocity;
    double radius = 0, age = 0;
};

namespace fighters {
inline std::vector<Fighter> all;    // tori, uke ...
inline std::vector<Object> objects; // of the mod
inline std::vector<Drop> blood;
inline std::vector<Blow> blows; // of the match, frame by frame
inline std::vector<Clash> clashes;
inline int frame = 0;       // since place()
inline GameRules rules;     // of the last place()
inline Vector3Base gravity; // by these rules

// Throw for who or what doesn't exist.
Fighter& at(int player);
Body& bodyAt(int player, int body);
Joint& jointAt(int player, int joint);

// The object blocks of a mod, for every place() from now on; other lines are passed over.
void setObjects(const std::vector<std::string>& modLines);
std::vector<Object> readObjects(const std::vector<std::string>& modLines);
void place(const GameRules& rules); // at the start of a match; names stay
void step();                        // one match frame

// The state of all of it at one frame, for seeking, ghosts and rewinding.
struct Moment {
    int frame = 0;
    std::vector<Fighter> all;
    std::vector<Object> objects;
    std::vector<Drop> blood;
    std::vector<Clash> clashes;
};
Moment moment();
void restore(const Moment& moment);

// A part that touches the floor although the rules allow only hands and feet there, or with `sumo` wrists and ankles
// too; -1 when there is none.
int forbiddenOnFloor(int player, bool sumo);

// What a journey has set. It is seen in place of what the fight makes of it, which goes on underneath: names, places
// and speeds until they are set again or the client moves that part; injuries, scores and torn joints until the next
// place(). Call show() after a change.
struct Pins {
    std::array<std::optional<Vector3Base>, 21> bodies, speeds;
    std::array<std::optional<Vector3Base>, 20> joints;
    std::optional<std::string> name;
    std::optional<double> injury, score;
    std::array<bool, 20> torn = {}, broken = {};
};
inline std::array<Pins, 4> pins;
inline std::vector<std::optional<Vector3Base>> objectPins; // one beyond the mod's objects makes a new one
void show();
}
