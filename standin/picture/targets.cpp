#include "engine/options.h"
#include "standin/picture/gpu.h"
#include "standin/picture/painter.h"
#include "standin/picture/picture.h"
#include "standin/picture/shaders.h"
#include "standin/window.h"
#include <algorithm>
#include <epoxy/gl.h>
#include <numbers>
#include <tuple>
#include <utility>

using namespace space;
using painter::Surroundings;

namespace {

constexpr int shadowSize = 512;
constexpr double nearest = 0.05, farthest = 3000;

struct Canvas {
    int width = 0, height = 0, samples = 0;
    unsigned many = 0, color = 0, depth = 0; // several samples a pixel
    unsigned one = 0, picture = 0;           // and what becomes of them
};
Canvas sharp, small, *inUse = &sharp;
unsigned shadowMap = 0, shadowTarget = 0, block = 0, copy = 0, nothing = 0;
int target = 0, frame[4] = {}; // what was drawn to before

struct Box { // in pixels from the bottom left, as the GPU counts them
    int left, bottom, width, height;
};
Box used; // of the canvas: the rest needn't be brought over

void remember() {
    glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &target);
    glGetIntegerv(GL_VIEWPORT, frame);
}
void goBack() {
    glBindFramebuffer(GL_FRAMEBUFFER, unsigned(target));
    glViewport(frame[0], frame[1], frame[2], frame[3]);
}

Box boxOf(const painter::Area& area) {
    const int left = int(std::round(area.x)), right = int(std::round(area.x + area.width));
    const int top = int(std::round(area.y)), bottom = int(std::round(area.y + area.height));
    return {left, inUse->height - bottom, right - left, bottom - top};
}
void keepWithin(const Box& box) {
    glEnable(GL_SCISSOR_TEST);
    glScissor(box.left, box.bottom, box.width, box.height);
}

void deleteCanvas() {
    glDeleteFramebuffers(1, &inUse->many);
    glDeleteFramebuffers(1, &inUse->one);
    glDeleteRenderbuffers(1, &inUse->color);
    glDeleteRenderbuffers(1, &inUse->depth);
    glDeleteTextures(1, &inUse->picture);
    *inUse = {};
}
unsigned buffer(unsigned format) {
    unsigned name = 0;
    glGenRenderbuffers(1, &name);
    glBindRenderbuffer(GL_RENDERBUFFER, name);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, inUse->samples, format, inUse->width, inUse->height);
    return name;
}
int samplesWanted() {
    int most = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    return get_option("antialiasing") > picture::isHurried ? std::min(most, 4) : 0; // 2: whatever it costs
}
void makeCanvas(int width, int height, int samples) {
    deleteCanvas();
    inUse->width = width;
    inUse->height = height;
    inUse->samples = samples;

    glGenFramebuffers(1, &inUse->many);
    glBindFramebuffer(GL_FRAMEBUFFER, inUse->many);
    inUse->color = buffer(GL_RGBA8);
    inUse->depth = buffer(GL_DEPTH_COMPONENT24);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, inUse->color);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, inUse->depth);

    glGenTextures(1, &inUse->picture);
    glBindTexture(GL_TEXTURE_2D, inUse->picture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glGenFramebuffers(1, &inUse->one);
    glBindFramebuffer(GL_FRAMEBUFFER, inUse->one);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, inUse->picture, 0);
}

void makeShadowMap() {
    glGenTextures(1, &shadowMap);
    glBindTexture(GL_TEXTURE_2D, shadowMap);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT24, shadowSize, shadowSize, 0, GL_DEPTH_COMPONENT, GL_FLOAT,
                 nullptr);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glGenFramebuffers(1, &shadowTarget);
    glBindFramebuffer(GL_FRAMEBUFFER, shadowTarget);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, shadowMap, 0);
    glDrawBuffer(GL_NONE);
    glReadBuffer(GL_NONE);
}

// Halves a small picture and doubles it again, by way of what is drawn to.
void blur() {
    const int width = inUse->width, height = inUse->height;
    const auto resize = [](unsigned from, int w, int h, unsigned to, int newW, int newH) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
        glBlitFramebuffer(0, 0, w, h, 0, 0, newW, newH, GL_COLOR_BUFFER_BIT, GL_LINEAR);
    };
    resize(inUse->one, width, height, unsigned(target), width / 2, height / 2);
    resize(unsigned(target), width / 2 - 1, height / 2 - 1, inUse->one, width, height); // beyond lies something else
}

void begin(const painter::Area& area, double share) {
    const int width = int(window.width * share), height = int(window.height * share), samples = samplesWanted();
    remember();
    if (!shadowMap) makeShadowMap();
    if (std::tie(inUse->width, inUse->height, inUse->samples) != std::tie(width, height, samples))
        makeCanvas(width, height, samples);
    used = share < 1 ? Box{0, 0, width, height} : boxOf(area);
    glBindFramebuffer(GL_FRAMEBUFFER, inUse->many);
    glViewport(0, 0, width, height);
    keepWithin(used);
    glDepthMask(GL_TRUE);
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glEnable(GL_BLEND);
    // Colours end up weighted by their alpha, as the whole is laid over another picture.
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D, shadowMap);
    glActiveTexture(GL_TEXTURE0);
}

// The rows of a matrix, each with what it adds at the origin, as the GPU's columns.
std::array<painter::Four, 4> columns(const std::array<std::pair<Vector3Base, double>, 4>& rows) {
    std::array<painter::Four, 4> matrix;
    for (size_t i = 0; i < 4; ++i) {
        matrix[0][i] = float(rows[i].first.x);
        matrix[1][i] = float(rows[i].first.y);
        matrix[2][i] = float(rows[i].first.z);
        matrix[3][i] = float(rows[i].second);
    }
    return matrix;
}
}

painter::Four painter::four(const Vector3Base& v, double more) {
    return {float(v.x), float(v.y), float(v.z), float(more)};
}

void Surroundings::lookFrom(const Camera& camera, double width, double height) {
    const auto axes = camera::axes(camera);
    const double tall = std::tan(camera.fov / 2 * std::numbers::pi / 180), wide = tall * width / height;
    const double depth = (farthest + nearest) / (farthest - nearest);
    const auto row = [&](const Vector3Base& axis) { return std::pair(axis, -dot(axis, camera.pos)); };
    toPicture = columns(
        {row(axes.right * (1 / wide)), row(axes.up * (1 / tall)), row(axes.forward * depth), row(axes.forward)});
    toPicture[3][2] -= float(2 * farthest * nearest / (farthest - nearest));
    eye = four(camera.pos, eye[3]);
    right = four(axes.right * wide);
    up = four(axes.up * tall);
    forward = four(axes.forward);
    size = {float(width), float(height), float(height / 2 / tall), 0};
}

// The map moves by whole dots, so that shadows don't flicker while the camera follows the fight.
void Surroundings::shadowAround(const Vector3Base& middle, double reach) {
    constexpr double depth = 30;
    const auto axes = camera::axes({{sun[0], sun[1], sun[2]}, {}});
    const double dots = shadowSize / (2 * reach);
    const auto row = [&](const Vector3Base& axis) {
        return std::pair(axis * (1 / reach), -std::round(dot(axis, middle) * dots) / dots / reach);
    };
    toShadow = columns({row(axes.right),
                        row(axes.up),
                        std::pair(axes.forward * (1 / depth), -dot(axes.forward, middle) / depth),
                        {{}, 1}});
}

void painter::surround(const Surroundings& surroundings) {
    if (!block) glGenBuffers(1, &block);
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, block);
    glBufferData(GL_UNIFORM_BUFFER, sizeof surroundings, &surroundings, GL_STREAM_DRAW);
}

void painter::Area::include(const Area& other) {
    const double right = std::max(x + width, other.x + other.width),
                 bottom = std::max(y + height, other.y + other.height);
    x = std::min(x, other.x);
    y = std::min(y, other.y);
    width = right - x;
    height = bottom - y;
}

double painter::canvasShare(bool blurred) {
    constexpr double mostPixels = 1280 * 720; // that a processor keeps up with
    if (blurred) return 0.25;
    return picture::isHurried ? std::min(std::sqrt(mostPixels / window.width / window.height), 1.) : 1;
}
void painter::beginCanvas(bool blurred) {
    const double share = canvasShare(blurred);
    inUse = share < 1 ? &small : &sharp;
    begin({0, 0, double(window.width), double(window.height)}, share);
}
void painter::beginCanvas(const Area& used) {
    inUse = &sharp;
    begin(used, 1);
}

void painter::crop(const Area& area) {
    const Box box = boxOf(area);
    glViewport(box.left, box.bottom, box.width, box.height);
    keepWithin(box);
    glDepthMask(GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT);
}

void painter::endCanvas(bool over) {
    const bool isWhole = !over && inUse == &sharp; // it needs no way round
    glBindFramebuffer(GL_READ_FRAMEBUFFER, inUse->many);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, isWhole ? unsigned(target) : inUse->one);
    keepWithin(used);
    const int left = std::max(used.left, 0), bottom = std::max(used.bottom, 0),
              right = std::min(used.left + used.width, inUse->width),
              top = std::min(used.bottom + used.height, inUse->height);
    glBlitFramebuffer(left, bottom, right, top, left, bottom, right, top, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    if (inUse == &small) {
        glDisable(GL_SCISSOR_TEST);
        if (picture::isBlurred) blur();
    }
    goBack();
    if (isWhole) return glDisable(GL_SCISSOR_TEST);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glBlendFunc(GL_ONE, over ? GL_ONE_MINUS_SRC_ALPHA : GL_ZERO);
    glBindTexture(GL_TEXTURE_2D, inUse->picture);
    if (!copy) copy = program(shaders::everywhere, shaders::copyColor);
    paintSheet(copy, 3);
    glDisable(GL_SCISSOR_TEST);
}

void painter::beginShadows() {
    remember();
    if (!shadowMap) makeShadowMap();
    glBindFramebuffer(GL_FRAMEBUFFER, shadowTarget);
    glViewport(0, 0, shadowSize, shadowSize);
    glDisable(GL_SCISSOR_TEST);
    glDepthMask(GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(1.5, 2);
}
void painter::endShadows() {
    glDisable(GL_POLYGON_OFFSET_FILL);
    goBack();
}

unsigned painter::program(const std::string& vertexShader, const std::string& fragmentShader) {
    const unsigned name =
        gpu::program((shaders::surroundings + vertexShader).c_str(), (shaders::surroundings + fragmentShader).c_str());
    if (const unsigned at = glGetUniformBlockIndex(name, "Surroundings"); at != GL_INVALID_INDEX)
        glUniformBlockBinding(name, at, 0);
    glUseProgram(name);
    glUniform1i(glGetUniformLocation(name, "shadows"), 1);
    return name;
}
void painter::paintSheet(unsigned program, int corners) {
    if (!nothing) glGenVertexArrays(1, &nothing);
    glBindVertexArray(nothing);
    glUseProgram(program);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, corners);
}

void painter::unloadCanvas() {
    for (Canvas* each : {&sharp, &small}) {
        inUse = each;
        deleteCanvas();
    }
    glDeleteTextures(1, &shadowMap);
    glDeleteFramebuffers(1, &shadowTarget);
    glDeleteBuffers(1, &block);
    glDeleteVertexArrays(1, &nothing);
    glDeleteProgram(copy);
    shadowMap = shadowTarget = block = nothing = copy = 0;
}
