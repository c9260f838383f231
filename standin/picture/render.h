#pragma once
#include "standin/picture/painter.h"
#include <vector>

// How picture.cpp paints what lies in scene.h. First it asks for what there is to paint, and then paints only what
// isn't as it was.
namespace scene {
struct Viewport {
    painter::Area area;
    size_t first; // of its drawings; they end where the next viewport's begin
    bool operator==(const Viewport&) const = default;
};
// Two that are equal look the same.
struct Content {
    painter::Surroundings around;
    std::vector<Drawing> drawings;
    std::vector<DrawEffect> effects;
    std::vector<Viewport> viewports;
    bool operator==(const Content&) const = default;
};
Content world(); // as it is now
Content viewports(size_t level);

// With the GL context current and the frame's size set.
void paintWorld(const Content& world);
void paintViewports(const Content& viewports); // over what is there
void unload();                                 // gives up what lies on the GPU; it is built again when needed
}
