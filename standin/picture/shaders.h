#pragma once
#include <string>

// The programs of the 3D picture. Light is reckoned in squared colours, which is near enough to how it adds up.
namespace shaders {

// What all of them know; painter.h holds the same in C++.
inline const std::string surroundings = R"(#version 330 core
layout(std140) uniform Surroundings {
    mat4 toPicture, toShadow;
    vec4 eye;                // w: the clock
    vec4 right, up, forward; // the sight through a point of the picture, each -1 to 1, is their sum
    vec4 size;               // of the picture in layout units; z: in pixels to a unit
    vec4 sun, sunshine;      // the way to it; its light. w: how dark shadows are; how soft
    vec4 above, below;       // the light that comes from everywhere. w: how deep textures are; how coarse
    vec4 upward;             // which way is above for it; w: how many balls keep it away
    vec4 zenith, horizon;    // w: how fast one turns into the other; how far one sees
    vec4 disc, beam;         // of the sun in the sky
    vec4 polar, polarWay;    // a glow somewhere else in it
    vec4 ground, mirror;     // the floor, and what it gives back
    vec4 dojo;               // its middle, half its size, and whether it is round
    vec4 balls[85];          // w: their radius; the first one holds all the others
};
uniform sampler2DShadow shadows;

const int BOX = 0, CAPSULE = 3, DISK = 4, LINE = 5, GLOW = 8, MODEL = 9; // meshes
const int SEEN = 0, MIRRORED = 1, SHADOWS = 2;                     // stages

vec3 squared(vec3 color) { return color * color; }

// Steep powers are left to multiplication: without a graphics card each pow is felt.
float steep(float t) { // to the 32nd
    t *= t;
    t *= t;
    t *= t;
    t *= t;
    return t * t;
}
vec3 glows(vec3 way) {
    float toSun = max(dot(way, sun.xyz), 0), toPolar = max(dot(way, polarWay.xyz), 0);
    float wide = toSun * toSun * toSun;
    return squared(beam.rgb) * (0.3 * wide * wide + 0.4 * steep(toSun)) + squared(polar.rgb) * 0.3 * toPolar * toPolar * toPolar;
}
vec3 sky(vec3 way) {
    vec3 color = mix(squared(horizon.rgb), squared(zenith.rgb), pow(clamp(way.z, 0, 1), zenith.w)) + glows(way);
    return mix(color, squared(disc.rgb), disc.a * smoothstep(0.9985, 0.9992, dot(way, sun.xyz)));
}
// What is beyond sight fades into the sky at the horizon.
vec3 faded(vec3 color, vec3 at, float sight) {
    vec2 way = at.xy - eye.xy;
    float far = dot(way, way) / (sight * sight);
    return mix(squared(horizon.rgb) + glows(vec3(normalize(way), 0)), color, exp(-far));
}
// How much of the light that comes from everywhere reaches a place between the balls.
float openness(vec3 at, vec3 outward) {
    vec3 away = at - balls[0].xyz;
    if (upward.w == 0 || dot(away, away) > balls[0].w * balls[0].w) return 1.0;
    float kept = 0;
    for (int i = 1; i <= int(upward.w); ++i) {
        vec3 way = balls[i].xyz - at;
        float near = balls[i].w * inversesqrt(max(dot(way, way), 1e-4));
        kept += near * near * max(dot(outward, way), 0) * near / balls[i].w;
    }
    return exp(-0.9 * kept);
}
vec3 ambience(vec3 at, vec3 outward) {
    return mix(squared(below.rgb), squared(above.rgb), dot(outward, upward.xyz) * 0.5 + 0.5) * openness(at, outward);
}
float sunlight(vec3 at) {
    if (sun.w == 0) return 1.0;
    vec3 place = (toShadow * vec4(at, 1)).xyz * 0.5 + 0.5;
    vec2 texel = 0.5 * sunshine.w / textureSize(shadows, 0);
    float lit = texture(shadows, place + vec3(texel, 0)) + texture(shadows, place - vec3(texel, 0)) +
                texture(shadows, place + vec3(texel.x, -texel.y, 0)) + texture(shadows, place + vec3(-texel.x, texel.y, 0));
    float edge = max(abs(place.x - 0.5), abs(place.y - 0.5));
    return 1.0 - sun.w * (1 - lit / 4) * (1 - smoothstep(0.42, 0.5, edge));
}
)";

// The whole picture at once: nothing is fed in.
inline const std::string everywhere = R"(
out vec2 place;
void main() {
    place = vec2(gl_VertexID == 1 ? 3 : -1, gl_VertexID == 2 ? 3 : -1);
    gl_Position = vec4(place, 1, 1);
}
)";

inline const std::string copyColor = R"(
in vec2 place;
out vec4 color;
uniform sampler2D picture;
void main() { color = texture(picture, place * 0.5 + 0.5); }
)";

// Below the horizon lies the sky that the floor mirrors.
inline const std::string skyColor = R"(
in vec2 place;
out vec4 color;
void main() {
    vec3 way = normalize(forward.xyz + place.x * right.xyz + place.y * up.xyz);
    float high = max(way.z, -way.z - 0.02); // the floor doesn't quite reach the horizon
    vec3 seen = sky(vec3(way.xy, high));
    color = vec4(sqrt(way.z < -0.02 ? seen * squared(mirror.rgb) : seen), 1);
}
)";

inline const std::string floorPlace = R"(
out vec3 at;
void main() {
    vec2 corner = vec2(gl_VertexID % 2, gl_VertexID / 2) * 2 - 1;
    at = vec3(eye.xy + corner * 1000, 0);
    gl_Position = toPicture * vec4(at, 1);
}
)";

inline const std::string floorColor = R"(
in vec3 at;
out vec4 color;

// Thin lines keep their weight when they are narrower than a pixel.
float lines(vec2 place, float width) {
    vec2 pixel = max(fwidth(place), 1e-5), drawn = clamp(vec2(width), pixel, vec2(0.5));
    vec2 near = 1 - abs(fract(place) * 2 - 1);
    vec2 line = smoothstep(drawn + pixel * 1.5, drawn - pixel * 1.5, near) * clamp(width / drawn, 0, 1);
    line = mix(line, vec2(width), clamp(pixel * 2 - 1, 0, 1));
    return mix(line.x, 1, line.y);
}
float band(float distance, float from, float to) {
    float pixel = fwidth(distance);
    return smoothstep(from - pixel, from + pixel, distance) * (1 - smoothstep(to - pixel, to + pixel, distance));
}

void main() {
    vec3 paint = ground.rgb;
    vec2 place = at.xy - dojo.xy;
    paint *= 1 - 0.13 * lines(place * 2, 0.014) - 0.15 * lines(place / 2, 0.008);
    if (dojo.z > 0) {
        float distance = dojo.w > 0 ? length(place) : max(abs(place.x), abs(place.y));
        paint *= mix(vec3(0.86, 0.88, 0.91), vec3(1), band(distance, -1, dojo.z));
        paint = mix(paint, vec3(0.72, 0.16, 0.14), 0.9 * band(distance, dojo.z - 0.06, dojo.z));
    }
    vec3 light = ambience(at, vec3(0, 0, 1)) + squared(sunshine.rgb) * max(sun.z, 0) * sunlight(at);
    vec3 way = normalize(eye.xyz - at);
    float low = 1 - max(way.z, 0), shine = low * low * low;
    color = vec4(sqrt(faded(squared(paint) * light, at, horizon.w)), ground.a * (1 - mirror.a * (0.25 + 0.75 * shine)));
}
)";

inline const std::string shapePlace = R"(
layout(location = 0) in vec3 corner;
layout(location = 1) in vec3 outward;
layout(location = 2) in vec2 picture;
layout(location = 3) in vec3 axisX;
layout(location = 4) in vec3 axisY;
layout(location = 5) in vec3 axisZ;
layout(location = 6) in vec3 middle;
layout(location = 7) in vec4 core; // w: the radius
layout(location = 8) in vec4 paintFrom;
layout(location = 9) in vec4 paintTo;
uniform int mesh, stage;
out vec3 at, own, normal;
out vec2 texel;
out vec4 paint;

void placeShape() {
    own = corner * core.xyz + outward * core.w;
    mat3 turn = mat3(axisX, axisY, axisZ);
    at = middle + turn * own;
    vec3 squeezed = core.w > 0 ? outward : outward * core.yzx * core.zxy * sign(core.x * core.y * core.z + 1e-30);
    normal = turn * squeezed;
}
// One end of a slice to the next, from the inner edge to the outer one.
void placeDisk() {
    float slice = axisX.z > 0 ? round(corner.x * axisX.z) / axisX.z : corner.x;
    float angle = radians(axisX.x + axisX.y * slice);
    own = vec3(sin(angle), cos(angle), 0) * mix(core.x, core.y, corner.y);
    at = middle + own;
    normal = vec3(0, 0, 1);
}
void placeLine() {
    vec3 other = axisX, way = normalize(other - middle + 1e-9);
    at = mix(middle, other, corner.x);
    vec3 across = normalize(cross(way, at - eye.xyz) + 1e-9);
    at += across * corner.y * core.w * 0.5 * dot(at - eye.xyz, forward.xyz) / size.z;
    own = at;
    normal = normalize(eye.xyz - at);
}
void placeGlow() { // it faces the viewer
    own = corner;
    normal = normalize(eye.xyz - middle);
    at = middle + normalize(cross(axisX, normal) + 1e-9) * corner.x * core.x + axisX * corner.y * core.y;
}

void main() {
    if (mesh == DISK) placeDisk();
    else if (mesh == LINE) placeLine();
    else if (mesh == GLOW) placeGlow();
    else placeShape();
    texel = picture;
    paint = mix(paintFrom, paintTo, mesh == CAPSULE ? picture.x : picture.y);
    gl_Position = stage == SHADOWS ? toShadow * vec4(at, 1) : toPicture * vec4(at.xy, stage == MIRRORED ? -at.z : at.z, 1);
    gl_ClipDistance[0] = at.z;
}
)";

inline const std::string nothing = "void main() {}";

inline const std::string shapeInput = R"(
in vec3 at, own, normal;
in vec2 texel;
in vec4 paint;
out vec4 color;
uniform int mesh, stage;
uniform sampler2D picture;
)";

inline const std::string shapeColor = R"(
// A texture that repeats must not bring its other end in at an edge.
vec2 inside(vec2 place) {
    vec2 edge = 0.5 / textureSize(picture, 0);
    return mesh == MODEL ? place : clamp(place, edge, 1 - edge);
}
// Models may be open, and wound either way.
vec3 towards(vec3 way) {
    vec3 n = normalize(normal);
    if (mesh != MODEL) return gl_FrontFacing == (stage != MIRRORED) ? n : -n;
    vec3 flat_ = cross(dFdx(at), dFdy(at));
    return dot(n, flat_) * dot(flat_, way) < 0 ? -n : n;
}

// What is brighter in the texture stands out.
vec3 raised(vec3 n, float height) {
    vec3 right = dFdx(at), up = dFdy(at), a = cross(up, n), b = cross(n, right);
    float area = dot(right, a);
    vec3 slope = sign(area) * (dFdx(height) * a + dFdy(height) * b);
    return normalize(abs(area) * n - above.w * slope);
}

void main() {
    vec4 surface = paint * texture(picture, inside(texel), below.w);
    if (surface.a < 0.004) discard;
    if (mesh == DISK || mesh == LINE) {
        color = surface;
        return;
    }
    if (mesh == GLOW) { // a tongue of fire: hot within, and pointed where it goes
        float wide = own.x * (1.3 + 0.6 * own.y), within = max(1 - wide * wide - own.y * own.y, 0);
        color = vec4(mix(surface.rgb, vec3(1), 0.7 * within * within * within), surface.a * within);
        return;
    }
    vec3 way = normalize(eye.xyz - at), n = towards(way);
    if (above.w > 0) n = raised(n, dot(surface.rgb, vec3(0.3, 0.6, 0.1)));
    float facing = max(dot(n, way), 0), light = max(dot(n, sun.xyz), 0);
    vec3 tint = shifted(squared(surface.rgb));
    if (light > 0) light *= sunlight(at + n * 0.02);
    light = toned(light);
    vec3 seen = tint * (ambience(at, n) + squared(sunshine.rgb) * light);
    seen += squared(sunshine.rgb) * light * (mesh == BOX ? 0.0 : 0.12) * steep(max(dot(n, normalize(way + sun.xyz)), 0));
    seen = glowing(seen, facing);
    bool isAround = mesh != MODEL && gl_FrontFacing == (stage == MIRRORED); // a sky of the client's own
    if (!isAround) seen = faded(seen, at, 3 * horizon.w);                   // scenery stands out from the haze
    if (stage == MIRRORED) seen = squared(mirror.rgb) * mix(sky(vec3(-way.xy, abs(way.z))), seen, exp(-at.z * 1.2));
    color = vec4(dithered(sqrt(seen)), surface.a);
}
)";

inline const std::string plain = R"(
vec3 shifted(vec3 tint) { return tint; }
float toned(float light) { return light; }
vec3 glowing(vec3 seen, float facing) { return seen; }
vec3 dithered(vec3 seen) { return seen; }
)";

inline const std::string effects = R"(
uniform int effects;
uniform vec4 glow, ripple, shift; // colours; w: intensity; cells to a unit of length; waves to a unit
uniform vec3 more;                // the size of a dither's dots; whether ripples keep to the edge; a wave's seconds
const int CELSHADED = 1, FRESNEL = 2, DITHERING = 4, VORONOI = 8, COLORSHIFT = 16;

vec3 shifted(vec3 tint) {
    if ((effects & COLORSHIFT) == 0) return tint;
    float wave = sin(6.2832 * (dot(own, vec3(0.3, 0.4, 0.86)) * shift.w + eye.w / more.z));
    return mix(tint, squared(shift.rgb), smoothstep(-0.7, 0.7, wave));
}
float toned(float light) {
    if ((effects & CELSHADED) == 0) return light;
    return 0.45 * smoothstep(0.05, 0.08, light) + 0.5 * smoothstep(0.5, 0.53, light);
}
vec3 scattered(vec3 cell) {
    cell = vec3(dot(cell, vec3(127.1, 311.7, 74.7)), dot(cell, vec3(269.5, 183.3, 246.1)),
                dot(cell, vec3(113.5, 271.9, 124.6)));
    return 0.5 + 0.4 * sin(eye.w * 0.8 + 6.2832 * fract(sin(cell) * 43758.5453));
}
// Bright where two cells meet.
float veins(vec3 place) {
    vec3 cell = floor(place), within = place - cell;
    float first = 9, second = 9;
    for (int i = 0; i < 27; ++i) {
        vec3 next = vec3(i % 3, i / 3 % 3, i / 9) - 1;
        float distance = length(next + scattered(cell + next) - within);
        second = min(second, max(first, distance));
        first = min(first, distance);
    }
    return 1.0 - smoothstep(0.02, 0.22, second - first);
}
vec3 glowing(vec3 seen, float facing) {
    if ((effects & CELSHADED) != 0) seen *= smoothstep(0.22, 0.3, facing);
    if ((effects & VORONOI) != 0)
        seen = mix(seen, squared(ripple.rgb) * 1.2, veins(own * ripple.w) * (more.y > 0 ? 1 - facing * 0.85 : 1));
    if ((effects & FRESNEL) != 0) seen += squared(glow.rgb) * glow.w * 0.1 * pow(1 - facing, 2);
    return seen;
}
vec3 dithered(vec3 seen) {
    if ((effects & DITHERING) == 0) return seen;
    ivec2 dot_ = ivec2(gl_FragCoord.xy / more.x) & 3;
    const float order[16] = float[](0, 8, 2, 10, 12, 4, 14, 6, 3, 11, 1, 9, 15, 7, 13, 5);
    return floor(seen * 4 + (order[dot_.x + dot_.y * 4] + 0.5) / 16) / 4;
}
)";
}
