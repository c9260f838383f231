#include "standin/picture/painter.h"
#include "engine/draw.h"
#include "standin/picture/gpu.h"
#include "standin/picture/models.h"
#include "standin/picture/shaders.h"
#include "standin/window.h"
#include <algorithm>
#include <cstddef>
#include <epoxy/gl.h>
#include <tuple>

using namespace space;

namespace {

// A mesh or a model on the GPU.
struct Loaded {
    long serial = -1;
    unsigned array = 0, vertices = 0, indices = 0;
    std::vector<unsigned> pictures;
    std::vector<Model::Part> parts;
};
std::array<Loaded, Mesh::MODEL + models::slots> meshes;
unsigned instances = 0;

struct Program {
    unsigned name = 0;
    int mesh = -1, stage = -1, effects = -1, glow = -1, ripple = -1, shift = -1, more = -1;
};
Program plain, withEffects, shadow;

enum Kind { SOLID, SEE_THROUGH, GHOST };

// Where a drawing comes in the order of painting: solid ones by their look, the others from far to near.
struct Rank {
    Kind kind = SOLID;
    std::uint64_t look = 0;
    double near = 0;
    const Drawing* drawing = nullptr;
    int mesh = 0;
    bool fromInside = false; // the camera is in it and sees its inner side

    bool operator<(const Rank& other) const {
        return std::tie(kind, look, other.near, drawing) < std::tie(other.kind, other.look, near, other.drawing);
    }
    // Whether one call may draw both.
    bool isLike(const Rank& other) const {
        const Drawing &a = *drawing, &b = *other.drawing;
        if (kind == SEE_THROUGH && a.mesh >= Mesh::MODEL) return false;
        return kind == other.kind && fromInside == other.fromInside && mesh == other.mesh && a.picture == b.picture &&
               a.effect == b.effect && a.nodepth == b.nodepth;
    }
};
std::vector<Rank> order;
std::vector<Shape> shapes; // in that order

bool isFlat(const Drawing& drawing) {
    return drawing.mesh == Mesh::DISK || drawing.mesh == Mesh::LINE || drawing.mesh == Mesh::GLOW;
}

Vector3Base vector(const float (&from)[3]) { return {from[0], from[1], from[2]}; }

bool contains(const Drawing& drawing, const Vector3Base& point) {
    if (drawing.mesh >= Mesh::DISK) return false;
    const Vector3Base away = point - vector(drawing.shape.middle);
    double outside = 0;
    for (int i = 0; i < 3; ++i) {
        const double beyond = std::fabs(dot(vector(drawing.shape.axes[i]), away)) - drawing.shape.core[i];
        if (beyond > 0) outside += beyond * beyond;
    }
    return outside <= drawing.shape.radius * drawing.shape.radius;
}

// The depth of its nearest point. What reaches behind the camera, such as a plate under everything, counts as far away.
double nearness(const Drawing& drawing, const Camera& camera, const Vector3Base& forward) {
    const Shape& shape = drawing.shape;
    const double middle = dot(vector(shape.middle) - camera.pos, forward);
    double reach = drawing.mesh == Mesh::DISK ? shape.core[1] : 0;
    if (!isFlat(drawing))
        for (int i = 0; i < 3; ++i) reach = std::hypot(reach, dot(vector(shape.axes[i]), forward) * shape.core[i]);
    reach += shape.radius;
    return middle > reach ? middle - reach : middle + reach;
}

int finenessOf(const Drawing& drawing, const Camera& camera) {
    if (drawing.mesh != Mesh::SPHERE) return drawing.mesh;
    const double distance = length(vector(drawing.shape.middle) - camera.pos);
    const double height = window.height * painter::canvasShare(false);
    const bool isSmall = drawing.shape.radius * height < 36 * distance; // pixels, or about that
    return isSmall ? Mesh::SMALL_SPHERE : Mesh::SPHERE;
}

void arrange(std::span<const Drawing> drawings, const Camera& camera) {
    const Vector3Base forward = camera::axes(camera).forward;
    std::uint64_t round = 0; // what leaves no depth keeps its place between the others
    bool nodepth = false;
    order.clear();
    for (const Drawing& drawing : drawings) {
        Rank place = {
            .drawing = &drawing, .mesh = finenessOf(drawing, camera), .fromInside = contains(drawing, camera.pos)};
        const bool isOpaque = drawing.shape.color[3] == 255 && drawing.shape.end[3] == 255 && drawing.picture < 0;
        place.kind = drawing.ghost ? GHOST : isOpaque && !isFlat(drawing) ? SOLID : SEE_THROUGH;
        if (place.kind == SOLID && drawing.nodepth != nodepth) {
            nodepth = drawing.nodepth;
            ++round;
        }
        if (place.kind != SEE_THROUGH)
            place.look =
                round << 40 | std::uint64_t(drawing.effect) << 20 | unsigned(place.mesh * 2 + place.fromInside);
        else
            place.near = nearness(drawing, camera, forward);
        order.push_back(place);
    }
    std::sort(order.begin(), order.end());
}

void discard(Loaded& mesh) {
    glDeleteVertexArrays(1, &mesh.array);
    glDeleteBuffers(1, &mesh.vertices);
    glDeleteBuffers(1, &mesh.indices);
    glDeleteTextures(int(mesh.pictures.size()), mesh.pictures.data());
    mesh = {};
}

void feed(int place, int numbers, unsigned type, size_t stride, size_t offset) {
    glEnableVertexAttribArray(unsigned(place));
    glVertexAttribPointer(unsigned(place), numbers, type, type == GL_UNSIGNED_BYTE, int(stride),
                          reinterpret_cast<const void*>(offset));
}

void upload(Loaded& mesh, const Model& model) {
    discard(mesh);
    mesh.serial = model.serial;
    mesh.parts = model.parts;
    for (const Image& image : model.pictures) mesh.pictures.push_back(gpu::load(image));
    glGenVertexArrays(1, &mesh.array);
    glBindVertexArray(mesh.array);
    glGenBuffers(1, &mesh.vertices);
    glBindBuffer(GL_ARRAY_BUFFER, mesh.vertices);
    glBufferData(GL_ARRAY_BUFFER, std::ptrdiff_t(model.vertices.size() * sizeof(Vertex)), model.vertices.data(),
                 GL_STATIC_DRAW);
    feed(0, 3, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, corner));
    feed(1, 3, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, outward));
    feed(2, 2, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, picture));
    for (unsigned place = 3; place <= 9; ++place) glVertexAttribDivisor(place, 1);
    glGenBuffers(1, &mesh.indices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, mesh.indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, std::ptrdiff_t(model.indices.size() * sizeof(std::uint32_t)),
                 model.indices.data(), GL_STATIC_DRAW);
}

// Nothing for a model that has been unloaded since it was drawn.
const Loaded* onGpu(int mesh) {
    Loaded& there = meshes[size_t(mesh)];
    if (mesh < Mesh::MODEL) {
        if (there.serial < 0) upload(there, makeMesh(mesh));
        return &there;
    }
    const Model* model = models::in(mesh - Mesh::MODEL);
    if (model && model->serial != there.serial) upload(there, *model);
    if (!model) discard(there);
    return model ? &there : nullptr;
}

void setColor(int place, int color, double more) {
    const Color c = color > COLORS::NONE && color < COLORS::NUM_COLORS ? get_color_rgba(color) : Color{};
    glUniform4f(place, float(c.r), float(c.g), float(c.b), float(more));
}
void use(painter::Stage stage, const Drawing& look) {
    const bool isPlain = !look.effect;
    Program& program = stage == painter::SHADOWS ? shadow : isPlain ? plain : withEffects;
    if (!program.name) {
        const std::string color =
            shaders::shapeInput + (isPlain ? shaders::plain : shaders::effects) + shaders::shapeColor;
        program.name = painter::program(shaders::shapePlace, stage == painter::SHADOWS ? shaders::nothing : color);
        const auto find = [&](const char* name) { return glGetUniformLocation(program.name, name); };
        program = {program.name, find("mesh"),   find("stage"), find("effects"),
                   find("glow"), find("ripple"), find("shift"), find("more")};
    }
    glUseProgram(program.name);
    glUniform1i(program.mesh, std::min(look.mesh, int(Mesh::MODEL)));
    glUniform1i(program.stage, stage);
    if (stage == painter::SHADOWS || isPlain) return;
    const DrawEffect& effect = scene::effects[size_t(look.effect)];
    glUniform1i(program.effects, effect.id);
    setColor(program.glow, effect.glowColor, effect.glowIntensity);
    setColor(program.ripple, effect.rippleColor, effect.rippleScale);
    setColor(program.shift, effect.shiftColor, effect.shiftScale);
    glUniform3f(program.more, float(std::max(effect.ditherPixelSize, 1.0)), effect.rippleEdgeGlow,
                float(effect.shiftPeriod > 0 ? effect.shiftPeriod : 1));
}

void feedShapes(size_t first) {
    const size_t start = first * sizeof(Shape);
    glBindBuffer(GL_ARRAY_BUFFER, instances);
    for (size_t axis = 0; axis < 3; ++axis)
        feed(int(3 + axis), 3, GL_FLOAT, sizeof(Shape), start + offsetof(Shape, axes) + axis * sizeof(Shape::axes[0]));
    feed(6, 3, GL_FLOAT, sizeof(Shape), start + offsetof(Shape, middle));
    feed(7, 4, GL_FLOAT, sizeof(Shape), start + offsetof(Shape, core)); // with the radius
    feed(8, 4, GL_UNSIGNED_BYTE, sizeof(Shape), start + offsetof(Shape, color));
    feed(9, 4, GL_UNSIGNED_BYTE, sizeof(Shape), start + offsetof(Shape, end));
}

void paintAlike(size_t first, size_t end, painter::Stage stage) {
    const Rank& place = order[first];
    const Drawing& look = *place.drawing;
    const Loaded* mesh = onGpu(place.mesh);
    if (!mesh) return;
    use(stage, look);
    glBindVertexArray(mesh->array);
    feedShapes(first);
    glDepthMask(!look.nodepth && !isFlat(look));
    if (look.mesh >= Mesh::DISK) // open, or wound either way
        glDisable(GL_CULL_FACE);
    else
        glEnable(GL_CULL_FACE);
    glCullFace(place.fromInside != (stage == painter::MIRRORED) ? GL_FRONT : GL_BACK);
    for (const Model::Part& part : mesh->parts) {
        if (part.picture >= 0)
            glBindTexture(GL_TEXTURE_2D, mesh->pictures[size_t(part.picture)]);
        else
            gpu::texture(look.picture);
        glDrawElementsInstanced(GL_TRIANGLES, part.count, GL_UNSIGNED_INT,
                                reinterpret_cast<const void*>(size_t(part.first) * sizeof(std::uint32_t)),
                                int(end - first));
    }
}

// Calls a function with the bounds of each run of drawings that are like each other.
template <class F>
void eachRun(size_t first, size_t end, F&& run) {
    for (size_t next = 0; first < end; first = next) {
        next = first + 1;
        while (next < end && order[first].isLike(order[next])) ++next;
        run(first, next);
    }
}

// First only the depth, then what is nearest: so nothing shows through from behind in the same thing.
void paintAsOne(size_t first, size_t end) {
    const auto paint = [](size_t from, size_t to) { paintAlike(from, to, painter::SEEN); };
    glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
    eachRun(first, end, paint);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    eachRun(first, end, paint);
}
}

void painter::load(std::span<const Drawing> drawings, const Camera& camera) {
    arrange(drawings, camera);
    shapes.clear();
    for (const Rank& place : order) shapes.push_back(place.drawing->shape);
    if (!instances) glGenBuffers(1, &instances);
    glBindBuffer(GL_ARRAY_BUFFER, instances);
    glBufferData(GL_ARRAY_BUFFER, std::ptrdiff_t(shapes.size() * sizeof(Shape)), shapes.data(), GL_STREAM_DRAW);
}

void painter::paint(Stage stage) {
    if (stage == MIRRORED)
        glEnable(GL_CLIP_DISTANCE0); // nothing from below the floor
    else
        glDisable(GL_CLIP_DISTANCE0);
    const size_t ghosts = size_t(std::ranges::find(order, GHOST, &Rank::kind) - order.begin());
    eachRun(0, ghosts, [&](size_t first, size_t end) {
        const Rank& place = order[first];
        const bool isModel = place.drawing->mesh >= Mesh::MODEL && !place.drawing->nodepth;
        if (stage == SEEN && place.kind == SEE_THROUGH && isModel)
            paintAsOne(first, end);
        else if (stage == SEEN || (place.kind == SOLID && !place.fromInside && !place.drawing->nodepth))
            paintAlike(first, end, stage);
    });
    if (stage == SEEN) paintAsOne(ghosts, order.size());
}

void painter::unload() {
    unloadCanvas();
    std::ranges::for_each(meshes, discard);
    glDeleteBuffers(1, &instances);
    instances = 0;
    for (Program* program : {&plain, &withEffects, &shadow}) {
        glDeleteProgram(program->name);
        *program = {};
    }
}
