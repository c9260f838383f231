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
    if (get_shader_option(SKY_ON).r <= 0) return;
    s.zenith = four(setting(SKY_COLOR), std::max(get_shader_option(SKY_BLEND_POWER).r, 0.05));
    s.disc = four(setting(SUN_COLOR), 1);
    s.beam = four(setting(SUNBEAM_COLOR, 0.5));
    s.polar = four(setting(POLAR_LIGHT_COLOR));
    s.polarWay = four(direction(POLAR_LIGHT_DIR));
}
}

painter::Surroundings arena::surroundings() {
    using namespace ShaderOptionId;
    const bool isSharp = get_shader_option(SHARP_SHADOW).r > 0;
    painter::Surroundings s;
    s.sun = four(direction(SUN_LIGHT_DIR), 0.9);
    s.sunshine = four(setting(SUNSHINE_COLOR, 0.76), isSharp ? 0 : get_option("softshadow") ? 2.4 : 1.7);
    s.above = four(setting(AMBIENT_COLOR, 1.4));
    s.below = four(setting(AMBIENT_COLOR, 1.1));
    s.upward = four(direction(AMBIENT_LIGHT_DIR));
    setSky(s);
    s.ground = four(setting(FLOOR_COLOR), get_shader_option(FLOOR_COLOR).a);
    s.mirror = four(setting(MIRROR_COLOR), get_option("reflection") ? 0.5 : 0);
    const Rules& rules = match::rules;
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
