#include "standin/picture/arena.h"
#include "engine/options.h"
#include "standin/fight/match.h"
#include "standin/picture/shaders.h"
#include <algorithm>
#include <epoxy/gl.h>

using namespace space;
using painter::four;

namespace {

unsigned sky = 0, ground = 0;

// A setting of the world shader; its colours are shared out between sun and sky so that a white floor stays white.
Vector3Base setting(int id, double share = 1) {
    const Color value = get_shader_option(id);
    return {value.r * share, value.g * share, value.b * share};
}
Vector3Base direction(int id) {
    const Vector3Base way = setting(id);
    const double size = length(way);
    return size > 0 ? way * (1 / size) : Vector3Base{0, 0, 1};
}

void setSky(painter::Surroundings& s) {
    using namespace ShaderOptionId;
    const double sight = std::max(get_shader_option(FOG_DISTANCE).r + 40, 4.0);
    s.zenith = s.horizon = four(setting(BACKGROUND_COLOR), sight);
    s.zenith[3] = 1;
    if (get_shader_option(SKY_ON).r <= 0 || !get_option("shaders")) return;
    s.zenith = four(setting(SKY_COLOR), std::max(get_shader_option(SKY_BLEND_POWER).r, 0.05));
    s.disc = four(setting(SUN_COLOR), 1);
    s.beam = four(setting(SUNBEAM_COLOR, 0.5));
    s.polar = four(setting(POLAR_LIGHT_COLOR));
    s.polarWay = four(direction(POLAR_LIGHT_DIR));
}

// The parts of the fighters, as far as they keep light from each other and from the floor.
void addBalls(painter::Surroundings& s) {
    constexpr double reach = 1;
    Vector3Base low = {1e9, 1e9, 1e9}, high = low * -1;
    size_t count = 0;
    for (int player = 0; player < int(fighters::all.size()); ++player) {
        if (!arena::isShown(player)) continue;
        for (const Body& body : fighters::all[size_t(player)].bodies) {
            const Vector3Base& sides = body.sides;
            const bool isBox = body.shape == ODEBodyShapeType::BODY_BOX;
            const double radius = isBox ? (sides.x + sides.y + sides.z) / 6 : sides.x;
            s.balls[++count] = four(body.pos, radius);
            low = {std::min(low.x, body.pos.x), std::min(low.y, body.pos.y), std::min(low.z, body.pos.z)};
            high = {std::max(high.x, body.pos.x), std::max(high.y, body.pos.y), std::max(high.z, body.pos.z)};
        }
    }
    if (!count) return;
    s.upward[3] = float(count);
    s.balls[0] = four((low + high) * 0.5, length(high - low) / 2 + reach);
}
}

painter::Surroundings arena::surroundings() {
    using namespace ShaderOptionId;
    const bool isSharp = get_shader_option(SHARP_SHADOW).r > 0, shaders = get_option("shaders");
    painter::Surroundings s;
    s.sun = four(direction(SUN_LIGHT_DIR), shaders ? 0.9 : 0);
    s.sunshine = four(setting(SUNSHINE_COLOR, 0.76), isSharp ? 0 : get_option("softshadow") ? 2.4 : 1.7);
    s.above = four(setting(AMBIENT_COLOR, 1.4));
    s.below = four(setting(AMBIENT_COLOR, 1.1));
    s.upward = four(direction(AMBIENT_LIGHT_DIR));
    setSky(s);
    s.ground = four(setting(FLOOR_COLOR), get_shader_option(FLOOR_COLOR).a);
    s.mirror = four(setting(MIRROR_COLOR), shaders && get_option("reflection") ? 0.5 : 0);
    const Rules& rules = match::rules;
    s.below[3] = float(std::clamp(get_option("mipmaplevels") - 1, 0, 2));
    if (shaders && get_option("bumpmapping")) s.above[3] = 0.006f;
    if (shaders && get_option("ambientocclusion")) addBalls(s);
    s.dojo = {1, -0.1f, float(rules.dojosize / 100.0), float(rules.dojotype)};
    return s;
}

void arena::paintSky() {
    if (!sky) sky = painter::program(shaders::everywhere, shaders::skyColor);
    glDepthMask(GL_FALSE);
    glDisable(GL_BLEND);
    painter::paintSheet(sky, 3);
    glEnable(GL_BLEND);
}
void arena::paintFloor(bool isSolid) {
    if (!ground) ground = painter::program(shaders::floorPlace, shaders::floorColor);
    glDepthMask(GL_TRUE);
    glDisable(GL_CULL_FACE);
    glEnable(GL_POLYGON_OFFSET_FILL); // what lies on the floor wins
    glPolygonOffset(1, 1);
    if (isSolid) glDisable(GL_BLEND);
    painter::paintSheet(ground, 4);
    glEnable(GL_BLEND);
    glDisable(GL_POLYGON_OFFSET_FILL);
}
void arena::unload() {
    glDeleteProgram(sky);
    glDeleteProgram(ground);
    sky = ground = 0;
}
