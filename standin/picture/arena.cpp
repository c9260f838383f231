#include "standin/picture/arena.h"
#include "engine/appearance.h"
#include "engine/clock.h"
#include "engine/draw.h"
#include "engine/options.h"
#include "standin/fight/fighters.h"
#include "standin/fight/match.h"
#include "standin/picture/shaders.h"
#include <algorithm>
#include <epoxy/gl.h>

using namespace space;

namespace {

unsigned sky = 0, ground = 0;

// Tori wears white, uke blue.
constexpr Color clothes[] = {{0.97, 0.96, 0.93}, {0.36, 0.50, 0.70}, {0.62, 0.70, 0.58}, {0.72, 0.60, 0.50}};

void add(std::vector<Drawing>& drawings, int shape, const Vector3Base& sides, const Vector3Base& pos,
         const MatrixMV& rot, const Color& color, const Color& end, double rounding) {
    Drawing drawing;
    if (shape == ODEBodyShapeType::BODY_SPHERE) {
        drawing.mesh = Mesh::SPHERE;
        place(drawing.shape, pos, rot, {}, sides.x);
    } else if (shape == ODEBodyShapeType::BODY_CYLINDER) {
        drawing.mesh = Mesh::CAPSULE;
        place(drawing.shape, pos, rot, {0, 0, sides.y / 2}, sides.x);
    } else {
        const double radius = std::min({sides.x, sides.y, sides.z}) * rounding / 2;
        drawing.mesh = radius > 0 ? Mesh::ROUNDED_BOX : Mesh::BOX;
        place(drawing.shape, pos, rot, sides * 0.5 - Vector3Base{radius, radius, radius}, radius);
    }
    setColor(drawing.shape, color, end);
    drawings.push_back(drawing);
}

void addFighter(std::vector<Drawing>& drawings, int player) {
    const Fighter& fighter = fighters::all[size_t(player)];
    const Color& cloth = clothes[player % 4];
    const Color skin = {0.96, 0.86, 0.76};
    for (int i = 0; i < 21; ++i) {
        const Body& body = fighter.bodies[size_t(i)];
        const Color& color = i == BODYPARTS::HEAD ? skin : cloth;
        add(drawings, body.shape, body.sides, body.pos, body.rot, color, color, 0.35);
    }
    for (int i = 0; i < 20; ++i) {
        const Joint& joint = fighter.joints[size_t(i)];
        const JointColors own = get_joint_colors(player, i);
        const bool isRelaxed = joint.state == JOINT_STATE::RELAX;
        const int color = isRelaxed   ? (own.relax ? own.relax : int(COLORS::RELAX))
                          : own.force ? own.force
                                      : int(COLORS::HOLD);
        const Color shown = get_color_rgba(color);
        add(drawings, ODEBodyShapeType::BODY_SPHERE, {joint.radius, 0, 0}, joint.pos, {}, shown, shown, 0);
    }
}
}

bool arena::isShown(int player) { return player != 1 || get_option("uke"); }

void arena::gather(std::vector<Drawing>& drawings) {
    for (int player = 0; player < int(fighters::all.size()); ++player)
        if (isShown(player)) addFighter(drawings, player);
    for (const Object& object : fighters::objects)
        if (object.visibility)
            add(drawings, object.body.shape, object.body.sides, object.body.pos, object.body.rot, object.color,
                object.color, 0);
}

painter::Surroundings arena::surroundings() {
    using painter::four;
    painter::Surroundings s;
    const Vector3Base sun = {0.45, -0.42, 0.79};
    s.eye = four({}, clock_real());
    s.sun = four(sun * (1 / length(sun)), 0.9);
    s.sunshine = four({0.76, 0.74, 0.70}, 1.6);
    s.above = four({0.73, 0.76, 0.80});
    s.below = four({0.60, 0.58, 0.56});
    s.zenith = four({0.55, 0.72, 0.90}, 0.6);
    s.horizon = four({0.92, 0.95, 0.98}, 60);
    s.disc = four({1, 0.98, 0.9}, 1);
    s.beam = four({0.5, 0.45, 0.35});
    s.polarWay = four({0, 0, 1});
    s.ground = four({0.96, 0.96, 0.95});
    s.mirror = four({1, 1, 1}, 0.35);
    const GameRules& rules = match::rules;
    s.dojo = {1, -0.1f, float(rules.dojosize / 100.0), float(rules.dojotype)};
    return s;
}

void arena::paintSky() {
    if (!sky) sky = painter::program(shaders::everywhere, shaders::skyColor);
    glDepthMask(GL_FALSE);
    painter::paintSheet(sky, 3);
}
void arena::paintFloor() {
    if (!ground) ground = painter::program(shaders::floorPlace, shaders::floorColor);
    glDepthMask(GL_TRUE);
    glDisable(GL_CULL_FACE);
    glEnable(GL_POLYGON_OFFSET_FILL); // what lies on the floor wins
    glPolygonOffset(1, 1);
    painter::paintSheet(ground, 4);
    glDisable(GL_POLYGON_OFFSET_FILL);
}
void arena::unload() {
    glDeleteProgram(sky);
    glDeleteProgram(ground);
    sky = ground = 0;
}
