#include "standin/picture/canvas.h"
#include "standin/picture/gpu.h"
#include "standin/picture/textures.h"
#include "standin/window.h"
#include <algorithm>
#include <cstddef>
#include <epoxy/gl.h>

using namespace canvas;

namespace {

// Every shape is a rectangle of pixels that holds it. Rectangles and what stands upright beside them begin and end at
// whole pixels, so that the pieces of a rounded box meet without a seam; all other edges are softened over a pixel.
const char* vertexShader = R"(#version 330
const uint PICTURE = 1u, TURNED = 2u, DISK = 3u, SLICE = 4u, LINE = 5u, TRIANGLE = 6u;
const float far = 1e6;

layout(location = 0) in vec4 place;
layout(location = 1) in vec4 detail;
layout(location = 2) in vec2 more;
layout(location = 3) in vec4 color;
layout(location = 4) in uvec2 kindAndLayer;
uniform vec2 window; // in pixels
uniform float scale; // pixels in a layout unit

out vec2 at;           // within the picture, repeated from 1 on; for round shapes in pixels from the centre
out vec4 inside;       // how many pixels from the straight edges
flat out vec2 ring;    // the radii between which it lies
flat out float reflex; // 1 for more than half a disk
flat out vec4 tint, piece, bounds;
flat out vec2 layerAndHalving;

vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1);

vec2 whole(vec2 pixels) { return ceil(pixels - 0.51); }
vec2 towards(float degrees) { return vec2(sin(radians(degrees)), cos(radians(degrees))); }
float cross2(vec2 a, vec2 b) { return a.x * b.y - a.y * b.x; }

vec2 rectangle() {
    vec2 start = place.xy * scale, size = place.zw * scale, thickness = min(abs(size), 1);
    vec2 low = whole(start), high = whole(start + size);
    for (int i = 0; i < 2; ++i)
        if (thickness[i] < 1) { // paler instead of thinner than a pixel
            low[i] = floor(start[i] + size[i] / 2);
            high[i] = low[i] + 1;
        }
    tint.a *= thickness.x * thickness.y;
    at = corner * more;
    return mix(low, high, corner);
}

vec2 turned() {
    vec2 along = vec2(cos(more.x), sin(more.x)), size = place.zw * scale;
    at = corner;
    return place.xy * scale + along * corner.x * size.x + vec2(-along.y, along.x) * corner.y * size.y;
}

vec2 disk() {
    vec2 centre = place.xy * scale;
    float start = detail.x, sweep = detail.y, radius = place.w * scale;
    ring = vec2(place.z > 0 ? place.z * scale : -far, radius);
    if (mod(start, 90) == 0 && (sweep == 90 || sweep == 180)) {
        vec2 first = sign(towards(start + 45)), last = sign(towards(start + sweep - 45));
        vec2 low = min(min(first, last), 0), high = max(max(first, last), 0);
        at = mix(low, high, corner) * radius;
        return mix(whole(centre + low * radius), whole(centre + high * radius), corner);
    }
    at = (corner * 2 - 1) * (radius + 1);
    if (sweep < 360) {
        vec2 from = towards(start), to = towards(start + sweep);
        inside.xy = vec2(cross2(at, from), cross2(to, at));
        reflex = sweep > 180 ? 1 : 0;
    }
    return centre + at;
}

vec2 slice() {
    float start = detail.x, sweep = detail.y;
    vec2 radii = place.zw * scale, from = towards(start), to = towards(start + sweep), mid = towards(start + sweep / 2);
    at = (corner * 2 - 1) * (radii.y + 1);
    float reach = dot(at, mid), apothem = cos(radians(sweep / 2));
    // Each pixel belongs to one slice alone. Their common edge lies a bit aside, where no pixel has its middle.
    inside = vec4((cross2(at, from) + 0.0078) * 1000, (cross2(to, at) - 0.0078) * 1000, radii.y * apothem - reach,
                  radii.x > 0 ? reach - radii.x * apothem : far);
    return place.xy * scale + at;
}

vec2 line() {
    vec2 from = place.xy * scale, to = place.zw * scale, along = normalize(to - from), across = vec2(-along.y, along.x);
    float width = more.x * scale, side = (corner.y * 2 - 1) * (max(width, 1) / 2 + 1);
    tint.a *= min(width, 1);
    vec2 point = mix(from - along, to + along, corner.x) + across * side;
    inside = vec4(dot(point - from, along), dot(to - point, along), vec2(side, -side) + max(width, 1) / 2);
    return point;
}

vec2 triangle() {
    vec2 a = place.xy * scale, b = place.zw * scale, c = detail.xy * scale;
    float area = cross2(b - a, c - a);
    if (area == 0) return a;
    vec2 point = mix(min(a, min(b, c)) - 1, max(a, max(b, c)) + 1, corner);
    inside.xyz = sign(area) * vec3(cross2(b - a, point - a) / length(b - a), cross2(c - b, point - b) / length(c - b),
                                   cross2(a - c, point - c) / length(a - c));
    return point;
}

void main() {
    uint kind = kindAndLayer.x;
    bool hasPicture = kind == PICTURE || kind == TURNED;
    at = vec2(0.5);
    inside = vec4(far);
    ring = vec2(-far, far);
    reflex = 0;
    tint = color;
    piece = hasPicture ? detail : vec4(0, 0, 8, 8); // a white place

    vec2 point;
    if (kind == TURNED) point = turned();
    else if (kind == DISK) point = disk();
    else if (kind == SLICE) point = slice();
    else if (kind == LINE) point = line();
    else if (kind == TRIANGLE) point = triangle();
    else point = rectangle();
    gl_Position = vec4(point / window * vec2(2, -2) + vec2(-1, 1), 0, 1);

    // Sampled no nearer to the piece's edge than half a pixel of the halved copy: what lies beside it never shows.
    vec2 shrinking = hasPicture ? piece.zw * (kind == TURNED ? vec2(1) : more) / max(abs(place.zw) * scale, 1) : vec2(1);
    float halving = clamp(log2(max(shrinking.x, shrinking.y)) - 0.25, 0, 3);
    vec2 margin = vec2(exp2(ceil(halving)) / 2), low = piece.xy + margin;
    bounds = vec4(low, max(low, piece.xy + piece.zw - margin));
    layerAndHalving = vec2(hasPicture ? kindAndLayer.y : 0u, halving);
    tint.rgb *= tint.a;
    if (kind == DISK || kind == SLICE) tint.a *= 1 - more.x; // light that is added
}
)";

const char* fragmentShader = R"(#version 330
in vec2 at;
in vec4 inside;
flat in vec2 ring;
flat in float reflex;
flat in vec4 tint, piece, bounds;
flat in vec2 layerAndHalving;
uniform sampler2DArray sheet;
uniform float side;
out vec4 color;

void main() {
    float distance = length(at);
    float sides = reflex > 0 ? max(inside.x, inside.y) : min(inside.x, inside.y);
    vec4 cover = clamp(vec4(sides, min(inside.z, inside.w), distance - ring.x, ring.y - distance) + 0.5, 0, 1);
    vec2 point = clamp(piece.xy + fract(at) * piece.zw, bounds.xy, bounds.zw);
    color = textureLod(sheet, vec3(point / side, layerAndHalving.x), layerAndHalving.y) * tint *
            (cover.x * cover.y * cover.z * cover.w);
}
)";

unsigned program = 0, buffer = 0, fields = 0;
std::vector<Shape> ready; // for the GPU; kept, so that it grows only once

bool choosePart(Shape& shape) {
    textures::Picture& picture = textures::at(shape.picture);
    sheet::Place& place = picture.place;
    if (place.isLost() && !sheet::putPicture(picture.image, place)) return false;
    const auto within = [](float& from, float& length, int all, int placed, int first) {
        const float share = float(placed) / float(all);
        from = std::clamp(from, 0.f, float(all - 1));
        length = std::clamp(length > 0 ? length : float(all), 1.f, float(all) - from) * share;
        from = from * share + float(first);
    };
    within(shape.detail[0], shape.detail[2], picture.image.width, place.width, place.x);
    within(shape.detail[1], shape.detail[3], picture.image.height, place.height, place.y);
    shape.picture = std::uint16_t(place.layer);
    return true;
}

void addSlices(Shape disk) {
    const int slices = int(disk.more[1]);
    disk.kind = SLICE;
    disk.detail[1] /= float(slices);
    for (int i = 0; i < slices; ++i, disk.detail[0] += disk.detail[1]) ready.push_back(disk);
}

bool addShapes(size_t from, size_t to) {
    for (size_t i = from; i < to; ++i) {
        const Shape& shape = drawn[i];
        if (shape.kind == POLYGON) {
            addSlices(shape);
            continue;
        }
        ready.push_back(shape);
        if (shape.kind == PICTURE && !choosePart(ready.back())) return false;
    }
    return true;
}

bool collect(Mark from, Mark to) {
    ready.clear();
    size_t done = from.shapes;
    for (size_t i = from.texts; i < to.texts; ++i) {
        const Text& text = texts[i];
        if (!addShapes(done, text.shapesBefore) || !addLetters(text, ready)) return false;
        done = text.shapesBefore;
    }
    return addShapes(done, to.shapes);
}

void build() {
    program = gpu::program(vertexShader, fragmentShader);
    glGenVertexArrays(1, &fields);
    glBindVertexArray(fields);
    glGenBuffers(1, &buffer);
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    const auto field = [](unsigned index, int size, unsigned type, bool isShare, size_t offset) {
        glVertexAttribPointer(index, size, type, isShare, sizeof(Shape), reinterpret_cast<void*>(offset));
    };
    field(0, 4, GL_FLOAT, false, offsetof(Shape, place));
    field(1, 4, GL_FLOAT, false, offsetof(Shape, detail));
    field(2, 2, GL_FLOAT, false, offsetof(Shape, more));
    field(3, 4, GL_UNSIGNED_BYTE, true, offsetof(Shape, color));
    glVertexAttribIPointer(4, 2, GL_UNSIGNED_SHORT, sizeof(Shape), reinterpret_cast<void*>(offsetof(Shape, kind)));
    for (unsigned index = 0; index < 5; ++index) {
        glEnableVertexAttribArray(index);
        glVertexAttribDivisor(index, 1);
    }
}
}

void canvas::paint(Mark from, Mark to) {
    if (!program) build();
    glActiveTexture(GL_TEXTURE0);
    sheet::begin();
    for (bool isFresh = false; !collect(from, to); isFresh = true) sheet::renew(isFresh);

    glUseProgram(program);
    glUniform2f(glGetUniformLocation(program, "window"), float(window.width), float(window.height));
    glUniform1f(glGetUniformLocation(program, "scale"), float(window.scale) / 10);
    glUniform1f(glGetUniformLocation(program, "side"), sheet::side);
    for (const unsigned off : {GL_DEPTH_TEST, GL_CULL_FACE, GL_SCISSOR_TEST}) glDisable(off);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glBindVertexArray(fields);
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    glBufferData(GL_ARRAY_BUFFER, long(ready.size() * sizeof(Shape)), ready.data(), GL_STREAM_DRAW);
    glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, int(ready.size()));
}

void canvas::unload() {
    if (!program) return;
    glDeleteProgram(program);
    glDeleteBuffers(1, &buffer);
    glDeleteVertexArrays(1, &fields);
    program = 0;
    sheet::unload();
}
