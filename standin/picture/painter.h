#pragma once
#include "standin/picture/camera.h"
#include "standin/picture/shapes.h"
#include <array>
#include <span>
#include <string>

// Brings shapes to the GPU. All of it needs the GL context; what lies there is made when it is first needed.
namespace painter {

using Four = std::array<float, 4>;
Four four(const Vector3Base& vector, double more = 0);

// What every program knows of a picture; shaders.h tells what it means, in the same order.
struct Surroundings {
    std::array<Four, 4> toPicture = {}, toShadow = {};
    Four eye = {}, right = {}, up = {}, forward = {}, size = {};
    Four sun = {}, sunshine = {}, above = {}, below = {}, upward = {};
    Four zenith = {}, horizon = {}, disc = {}, beam = {}, polar = {}, polarWay = {};
    Four ground = {}, mirror = {}, dojo = {};
    std::array<Four, 85> balls = {};

    void lookFrom(const Camera& camera, double width, double height); // of the picture, in layout units
    void shadowAround(const Vector3Base& middle, double reach);       // once the sun is set
    bool operator==(const Surroundings&) const = default;
};
void surround(const Surroundings& surroundings); // for all that follows

struct Area { // of the window, in pixels from the top left
    double x, y, width, height;
    void include(const Area& other);
    bool operator==(const Area&) const = default;
};

// An antialiased picture as big as the window. It ends up in what was drawn to before: in its place, or laid over it.
// A blurred one is painted small, and so much sooner.
void beginCanvas(bool blurred);
double canvasShare(bool blurred);   // how large that is, as a part of the window's sides
void beginCanvas(const Area& used); // of which only that part is needed
void crop(const Area& area);        // within it; what follows lies before all that is there
void endCanvas(bool over);
void beginShadows(); // a picture of what the sun sees
void endShadows();

unsigned program(const std::string& vertexShader, const std::string& fragmentShader);
void paintSheet(unsigned program, int corners); // without anything fed in

void load(std::span<const Drawing> drawings, const Camera& camera);
enum Stage { SEEN, MIRRORED, SHADOWS };
void paint(Stage stage); // what was loaded

void unload();
void unloadCanvas();
}
