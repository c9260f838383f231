#include "standin/picture/scene.h"
#include "engine/clock.h"
#include "standin/fight/fighters.h"
#include "standin/journal.h"
#include "standin/picture/arena.h"
#include "standin/picture/models.h"
#include "standin/picture/painter.h"
#include "standin/picture/picture.h"
#include "standin/picture/render.h"
#include "standin/picture/shapes.h"
#include "standin/picture/textures.h"
#include "standin/window.h"
#include <algorithm>
#include <utility>

using namespace space;

namespace {

struct Port { // a viewport as the client set it
    double x, y, width, height;
    size_t first; // of its drawings; they end where the next one's begin
    size_t level;
};

scene::Pass pass = scene::NONE;
std::vector<Drawing> inWorld, inViewports;
std::vector<Port> ports;
size_t level = 0; // of those that are opened
int effect = 0;
bool rendered = false; // something lies on the GPU

// What scripts work out may be no number at all, or too big for the GPU.
bool isSound(const Shape& shape) {
    float sum = shape.radius;
    for (int i = 0; i < 3; ++i)
        sum += shape.axes[i][0] + shape.axes[i][1] + shape.axes[i][2] + shape.middle[i] + shape.core[i];
    return std::isfinite(sum);
}

struct Surface {
    int texture = -1;
    bool nodepth = false;
};
void draw(int mesh, const Vector3Base& pos, const MatrixMV& axes, const Vector3Base& core, double radius,
          const Surface& surface = {}) {
    const bool isSeen = pass == scene::WORLD || (pass == scene::VIEWPORT && !ports.empty());
    if (!isSeen || !(picture::color.a > 0)) return;
    Drawing drawing = {
        .mesh = mesh, .picture = textures::pictureOf(surface.texture), .effect = effect, .nodepth = surface.nodepth};
    place(drawing.shape, pos, axes, core, radius);
    setColor(drawing.shape, picture::color, picture::color);
    if (isSound(drawing.shape)) (pass == scene::WORLD ? inWorld : inViewports).push_back(drawing);
}
void drawBox(const Vector3Base& pos, const Vector3Base& sides, const MatrixMV& rot, const Surface& surface) {
    draw(Mesh::BOX, pos, rot, sides * 0.5, 0, surface);
}
void drawBall(const Vector3Base& pos, double radius, const MatrixMV& rot, const Surface& surface) {
    if (radius > 0) draw(Mesh::SPHERE, pos, rot, {}, radius, surface);
}
void drawCapsule(const Vector3Base& pos, double length, double radius, const MatrixMV& rot, const Surface& surface) {
    if (radius > 0) draw(Mesh::CAPSULE, pos, rot, {0, 0, length / 2}, radius, surface);
}
void drawModel(int model, const Vector3Base& pos, const Vector3Base& scale, const MatrixMV& rot, bool nodepth) {
    if (models::in(model)) draw(Mesh::MODEL + model, pos, rot, scale, 0, {-1, nodepth});
}
MatrixMV turned(const Vector3Base& angles) { return toMatrix(fromAngles(angles.x, angles.y, angles.z)); }

// Along the line of sight; shadows are sharpest there.
double distanceToFight() {
    const auto& all = fighters::all;
    const Vector3Base fight = all.empty() ? camera::view.lookat : all[0].bodies[BODYPARTS::STOMACH].pos;
    return std::clamp(dot(fight - camera::view.pos, camera::axes(camera::view).forward), 2.0, 12.0);
}

// Stands still where no effect goes on with it.
float clockOf(const scene::Content& content, double now) {
    constexpr int lasting = EFFECT_TYPE::VORONOI | EFFECT_TYPE::COLORSHIFT;
    const auto isLasting = [](const Drawing& drawing) {
        return (scene::effects[size_t(drawing.effect)].id & lasting) != 0;
    };
    return std::ranges::any_of(content.drawings, isLasting) ? float(now) : 0;
}

template <class... A>
void note(std::string_view name, const A&... args) {
    journal::draw(picture::color, name, args...);
}
using journal::Texture;
}

void scene::begin() {
    pass = NONE;
    inWorld.clear();
    inViewports.clear();
    ports.clear();
    effects.assign(1, {});
    effect = 0;
    level = 0;
}
void scene::enter(Pass next) { pass = next; }

void set_viewport(double x, double y, double width, double height) {
    note("set_viewport", x, y, width, height);
    if (pass == scene::VIEWPORT) ports.push_back({x, y, width, height, inViewports.size(), level});
}
void begin_level() {
    if (pass != scene::VIEWPORT)
        picture::beginLevel();
    else
        level = std::min(level + 1, picture::levels());
}
void set_draw_effect(const DrawEffect& wanted) {
    note("set_draw_effect", wanted.id, wanted.glowColor, wanted.glowIntensity, wanted.ditherPixelSize,
         wanted.rippleScale, wanted.rippleEdgeGlow, wanted.rippleColor, wanted.shiftColor, wanted.shiftScale,
         wanted.shiftPeriod);
    effect = keepEffect(wanted);
}

void draw_box_m(const Vector3Base& pos, const Vector3Base& sides, const MatrixMV& rot, int texture, bool nodepth) {
    note("draw_box_m", pos, sides, rot, Texture{texture}, nodepth);
    drawBox(pos, sides, rot, {texture, nodepth});
}
void draw_sphere_m(const Vector3Base& pos, double radius, const MatrixMV& rot, int texture, bool nodepth) {
    note("draw_sphere_m", pos, radius, rot, Texture{texture}, nodepth);
    drawBall(pos, radius, rot, {texture, nodepth});
}
void draw_capsule_m(const Vector3Base& pos, double length, double radius, const MatrixMV& rot, int texture,
                    bool nodepth) {
    note("draw_capsule_m", pos, length, radius, rot, Texture{texture}, nodepth);
    drawCapsule(pos, length, radius, rot, {texture, nodepth});
}
void draw_obj_m(int model, const Vector3Base& pos, const Vector3Base& scale, const MatrixMV& rot, bool nodepth) {
    note("draw_obj_m", model, pos, scale, rot, nodepth);
    drawModel(model, pos, scale, rot, nodepth);
}
void draw_box(const Vector3Base& pos, const Vector3Base& sides, const Vector3Base& angles, int texture, bool nodepth) {
    note("draw_box", pos, sides, angles, Texture{texture}, nodepth);
    drawBox(pos, sides, turned(angles), {texture, nodepth});
}
void draw_sphere(const Vector3Base& pos, double radius, const Vector3Base& angles, int texture, bool nodepth) {
    note("draw_sphere", pos, radius, angles, Texture{texture}, nodepth);
    drawBall(pos, radius, turned(angles), {texture, nodepth});
}
void draw_capsule(const Vector3Base& pos, double length, double radius, const Vector3Base& angles, int texture,
                  bool nodepth) {
    note("draw_capsule", pos, length, radius, angles, Texture{texture}, nodepth);
    drawCapsule(pos, length, radius, turned(angles), {texture, nodepth});
}
void draw_obj(int model, const Vector3Base& pos, const Vector3Base& scale, const Vector3Base& angles, bool nodepth) {
    note("draw_obj", model, pos, scale, angles, nodepth);
    drawModel(model, pos, scale, turned(angles), nodepth);
}

void draw_disk_3d(const Vector3Base& pos, double inner, double outer, int slices, int loops, double start, double sweep,
                  int blend) {
    note("draw_disk_3d", pos, inner, outer, slices, loops, start, sweep, blend);
    draw(Mesh::DISK, pos, {.r0 = start, .r4 = sweep, .r8 = double(slices)}, {inner, outer, 0}, 0);
}
void draw_line_3d(const Vector3Base& from, const Vector3Base& to, double width) {
    note("draw_line_3d", from, to, width);
    draw(Mesh::LINE, from, {.r0 = to.x, .r4 = to.y, .r8 = to.z}, {}, width);
}

scene::Content scene::world() {
    Content world;
    arena::gather(world.drawings);
    world.drawings.insert(world.drawings.end(), inWorld.begin(), inWorld.end());
    world.effects = effects;
    world.around = arena::surroundings();
    world.around.eye[3] = clockOf(world, arena::clock());
    world.around.lookFrom(camera::view, layoutWidth(), layoutHeight());
    const double away = distanceToFight();
    const Vector3Base middle = camera::view.pos + camera::axes(camera::view).forward * away;
    world.around.shadowAround(middle, std::max(away, 3.0));
    return world;
}
void scene::paintWorld(const Content& world) {
    rendered = true;
    painter::surround(world.around);
    painter::load(world.drawings, camera::view);
    if (world.around.sun[3] > 0) {
        painter::beginShadows();
        painter::paint(painter::SHADOWS);
        painter::endShadows();
    }
    painter::beginCanvas(picture::isBlurred);
    const bool isSolid = world.around.ground[3] >= 1 && !(world.around.mirror[3] > 0);
    if (isSolid) arena::paintFloor(true); // then the sky is reckoned only above it
    arena::paintSky();
    if (world.around.mirror[3] > 0) painter::paint(painter::MIRRORED);
    if (!isSolid) arena::paintFloor(false);
    painter::paint(painter::SEEN);
    painter::endCanvas(false);
}

scene::Content scene::viewports(size_t level) {
    Content content;
    const double pixels = window.height / layoutHeight();
    for (size_t i = 0; i < ports.size(); ++i) {
        const Port& port = ports[i];
        if (port.level != level || !(port.width > 0) || !(port.height > 0)) continue;
        const painter::Area area = {port.x * pixels, port.y * pixels, port.width * pixels, port.height * pixels};
        content.viewports.push_back({area, content.drawings.size()});
        const auto end = i + 1 < ports.size() ? inViewports.begin() + long(ports[i + 1].first) : inViewports.end();
        content.drawings.insert(content.drawings.end(), inViewports.begin() + long(port.first), end);
    }
    if (content.viewports.empty()) return content;
    content.effects = effects;
    // The light comes over the viewer's left shoulder, so that what faces the viewer has just its own colour.
    content.around.eye[3] = clockOf(content, clock_real());
    content.around.sun = painter::four({-0.35, -0.8, 0.49});
    content.around.sunshine = painter::four({0.83, 0.83, 0.83});
    content.around.above = painter::four({0.76, 0.76, 0.76});
    content.around.below = painter::four({0.56, 0.56, 0.56});
    content.around.horizon[3] = 1e9f;
    return content;
}
void scene::paintViewports(const Content& content) {
    const auto& [all, drawings, effects, viewports] = content;
    if (viewports.empty()) return;
    rendered = true;
    const Camera camera = {{0, -2, 10}, {0, 0, 10}, 60};
    painter::Surroundings around = all;
    painter::Area used = viewports[0].area;
    for (const Viewport& viewport : viewports) used.include(viewport.area);
    painter::beginCanvas(used);
    for (size_t i = 0; i < viewports.size(); ++i) {
        const auto& [area, first] = viewports[i];
        const size_t end = i + 1 < viewports.size() ? viewports[i + 1].first : drawings.size();
        painter::crop(area);
        around.lookFrom(camera, inUnits(area.width), inUnits(area.height));
        painter::surround(around);
        painter::load(std::span(drawings).subspan(first, end - first), camera);
        painter::paint(painter::SEEN);
    }
    painter::endCanvas(true);
}

void scene::unload() {
    if (!std::exchange(rendered, false)) return; // without a context there is nothing to give up
    painter::unload();
    arena::unload();
}
