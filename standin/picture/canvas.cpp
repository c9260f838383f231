#include "standin/picture/canvas.h"
#include "standin/picture/gpu.h"
#include "standin/picture/textures.h"
#include "standin/window.h"
#include <algorithm>
#include <cstddef>
#include <epoxy/gl.h>

namespace canvas {
namespace {

// Every shape is a rectangle of pixels that holds it. Rectangles and what stands upright beside them begin and end at
// whole pixels, so that the pieces of a rounded box meet without a seam; all other edges are softened over a pixel.
const char* vertexShader = R"(#version 330
const uint PICTURE = 1u, LETTER = 2u, DISK = 3u, SLICE = 4u, LINE = 5u, TRIANGLE = 6u;
const float far = 1e6;

layout(location = 0) in vec4 place;
layout(location = 1) in vec2 more;
layout(location = 2) in uvec4 part;
layout(location = 3) in vec4 color;
layout(location = 4) in uvec2 kindAndExtra;
uniform vec2 window; // in pixels
uniform float scale; // pixels in a layout unit

out vec2 at;           // in the sheet; for round shapes in pixels from the centre
out vec4 inside;       // how many pixels from the straight edges
flat out vec2 ring;    // the radii between which it lies
flat out float reflex; // 1 for more than half a disk
flat out vec4 tint;
flat out vec4 bounds;        // within the sheet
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
    return mix(low, high, corner);
}

vec2 letter() {
    vec2 along = vec2(cos(place.z), sin(place.z)), reach = corner * part.zw * place.w;
    return place.xy + along * reach.x + vec2(-along.y, along.x) * reach.y;
}

vec2 disk() {
    vec2 centre = place.xy * scale;
    float start = more.x, sweep = more.y, radius = place.w * scale;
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
    float start = more.x, sweep = more.y;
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
    vec2 a = place.xy * scale, b = place.zw * scale, c = more * scale;
    float area = cross2(b - a, c - a);
    if (area == 0) return a;
    vec2 point = mix(min(a, min(b, c)) - 1, max(a, max(b, c)) + 1, corner);
    inside.xyz = sign(area) * vec3(cross2(b - a, point - a) / length(b - a), cross2(c - b, point - b) / length(c - b),
                                   cross2(a - c, point - c) / length(a - c));
    return point;
}

void main() {
    uint kind = kindAndExtra.x;
    inside = vec4(far);
    ring = vec2(-far, far);
    reflex = 0;
    tint = color;
    bounds = vec4(4); // a white place
    layerAndHalving = vec2(0);

    vec2 point;
    if (kind == LETTER) point = letter();
    else if (kind == DISK) point = disk();
    else if (kind == SLICE) point = slice();
    else if (kind == LINE) point = line();
    else if (kind == TRIANGLE) point = triangle();
    else point = rectangle();
    gl_Position = vec4(point / window * vec2(2, -2) + vec2(-1, 1), 0, 1);

    if (kind == PICTURE || kind == LETTER) {
        at = part.xy + corner * part.zw;
        vec2 shrinking = kind == LETTER ? vec2(1) : part.zw / max(abs(place.zw) * scale, 1);
        float halving = clamp(log2(max(shrinking.x, shrinking.y)) - 0.25, 0, 3);
        // No nearer to the part's edge than half a pixel of its halved copy: so what lies beside it never shows.
        vec2 margin = vec2(exp2(ceil(halving)) / 2), low = part.xy + margin;
        bounds = vec4(low, max(low, part.xy + part.zw - margin));
        layerAndHalving = vec2(kindAndExtra.y, halving);
    }
    tint.rgb *= tint.a;
    if (kind == DISK && kindAndExtra.y == 1u) tint.a = 0; // its light is added
}
)";

const char* fragmentShader = R"(#version 330
in vec2 at;
in vec4 inside;
flat in vec2 ring;
flat in float reflex;
flat in vec4 tint;
flat in vec4 bounds;
flat in vec2 layerAndHalving;
uniform sampler2DArray sheet;
uniform float side; // of the sheet
out vec4 color;

void main() {
    float distance = length(at);
    float sides = reflex > 0 ? max(inside.x, inside.y) : min(inside.x, inside.y);
    vec4 cover = clamp(vec4(sides, min(inside.z, inside.w), distance - ring.x, ring.y - distance) + 0.5, 0, 1);
    vec3 place = vec3(clamp(at, bounds.xy, bounds.zw) / side, layerAndHalving.x);
    color = textureLod(sheet, place, layerAndHalving.y) * tint * (cover.x * cover.y * cover.z * cover.w);
}
)";

unsigned program = 0, buffer = 0, fields = 0;
Records<Shape> ready; // for the GPU

// From a picture's own pixels to the sheet's.
bool findPart(Shape& shape) {
    textures::Picture& picture = textures::at(shape.extra);
    const sheet::Place& place = picture.place;
    if (place.isLost() && !sheet::putPicture(picture.image, picture.place)) return false;
    const auto move = [&](int side, int all, int placed, int first) {
        const int from = std::min<int>(shape.part[side], all - 1), most = all - from;
        const int length = shape.part[side + 2] ? std::min<int>(shape.part[side + 2], most) : most;
        shape.part[side] = std::uint16_t(first + from * placed / all);
        shape.part[side + 2] = std::uint16_t(std::max(length * placed / all, 1));
    };
    move(0, picture.image.width, place.width, place.x);
    move(1, picture.image.height, place.height, place.y);
    shape.extra = std::uint16_t(place.layer);
    return true;
}

bool placePicture(const Shape& picture) {
    Shape& shape = ready.add() = picture;
    shape.kind = PICTURE;
    return findPart(shape);
}

bool placePattern(const Shape& pattern) {
    const Image& image = textures::at(pattern.extra).image;
    const auto [x, y, width, height] = pattern.place;
    float across = pattern.more[0], down = pattern.more[1];
    if (width / across * height / down > 10000) { // finer than anyone could see
        across = width;
        down = height;
    }
    const auto share = [](int pixels, float part) { return std::uint16_t(std::max(float(pixels) * part + 0.5F, 1.F)); };
    for (float top = 0; top < height; top += down)
        for (float left = 0; left < width; left += across) {
            const float w = std::min(across, width - left), h = std::min(down, height - top);
            Shape tile{{x + left, y + top, w, h}, {}, pattern.color, PICTURE, pattern.extra};
            tile.part[2] = share(image.width, w / across);
            tile.part[3] = share(image.height, h / down);
            if (!placePicture(tile)) return false;
        }
    return true;
}

bool addSlices(const Shape& polygon) {
    const float sweep = polygon.more[1] / float(polygon.extra);
    for (int i = 0; i < polygon.extra; ++i) {
        Shape& slice = ready.add() = polygon;
        slice.kind = SLICE;
        slice.more[0] += float(i) * sweep;
        slice.more[1] = sweep;
    }
    return true;
}

bool addShape(const Shape& shape) {
    if (shape.color >> 24 == 0) return true; // nothing to see
    switch (shape.kind) {
    case PICTURE:
        return placePicture(shape);
    case PATTERN:
        return placePattern(shape);
    case POLYGON:
        return addSlices(shape);
    default:
        ready.add() = shape;
        return true;
    }
}

bool addShapes(size_t from, size_t to) { return std::all_of(drawn.data() + from, drawn.data() + to, addShape); }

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
    field(1, 2, GL_FLOAT, false, offsetof(Shape, more));
    field(3, 4, GL_UNSIGNED_BYTE, true, offsetof(Shape, color));
    const auto wholeField = [](unsigned index, int size, size_t offset) {
        glVertexAttribIPointer(index, size, GL_UNSIGNED_SHORT, sizeof(Shape), reinterpret_cast<void*>(offset));
    };
    wholeField(2, 4, offsetof(Shape, part));
    wholeField(4, 2, offsetof(Shape, kind));
    for (unsigned index = 0; index < 5; ++index) {
        glEnableVertexAttribArray(index);
        glVertexAttribDivisor(index, 1);
    }
}
}

std::string content(Mark from, Mark to) {
    std::string all(drawn.bytes(from.shapes, to.shapes));
    all += texts.bytes(from.texts, to.texts);
    const auto letter = [](size_t text) { return text < texts.size() ? texts[text].begin : letters.size(); };
    return all.append(letters, letter(from.texts), letter(to.texts) - letter(from.texts));
}

const Records<Shape>& assemble(Mark from, Mark to) {
    glActiveTexture(GL_TEXTURE0);
    sheet::begin();
    for (bool isFresh = false; !collect(from, to); isFresh = true) sheet::renew(isFresh);
    return ready;
}

void paint(Mark from, Mark to) {
    if (!program) build();
    assemble(from, to);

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

void unload() {
    if (!program) return;
    glDeleteProgram(program);
    glDeleteBuffers(1, &buffer);
    glDeleteVertexArrays(1, &fields);
    program = 0;
    sheet::unload();
}
}
