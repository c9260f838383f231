#pragma once
#include "engine/types.h"
#include <optional>
#include <string_view>

// 3D drawing in the current colour: into the world during "draw3d" and "post_draw3d", into a rectangle of the window
// after set_viewport during "draw_viewport". Positions are the centres of shapes. `nodepth` leaves the depth unwritten,
// so that later shapes aren't hidden behind this one.

// What follows is seen in that rectangle by a camera of its own, which looks along y at (0, 0, 10): a sphere of radius
// 1 there just fills a square.
void set_viewport(double x, double y, double width, double height);

// Viewports cover what was drawn in 2D, but for what lies on a higher level. "draw2d" calls this where such a level
// begins, and "draw_viewport" where the viewports begin that stand in it.
void begin_level();

// Render effects for the following 3D draws. Colours are ids of the palette.
struct DrawEffect {
    int id = 0; // a sum of EFFECT_TYPE bits
    int glowColor = 0;
    double glowIntensity = 0, ditherPixelSize = 0, rippleScale = 0;
    bool rippleEdgeGlow = true;
    int rippleColor = 0, shiftColor = 0;
    double shiftScale = 0, shiftPeriod = 1;
    bool operator==(const DrawEffect&) const = default;
};
void set_draw_effect(const DrawEffect& effect = {}); // without one: none

// Shapes turned by a matrix, and the same by angles about x, y and z in degrees.
void draw_box_m(const Vector3Base& pos, const Vector3Base& sides, const MatrixMV& rot = {}, int texture = -1,
                bool nodepth = false);
void draw_sphere_m(const Vector3Base& pos, double radius, const MatrixMV& rot = {}, int texture = -1,
                   bool nodepth = false);
void draw_capsule_m(const Vector3Base& pos, double length, double radius, const MatrixMV& rot = {}, int texture = -1,
                    bool nodepth = false); // its straight part has that length and lies along its own z axis
void draw_obj_m(int model, const Vector3Base& pos, const Vector3Base& scale, const MatrixMV& rot = {},
                bool nodepth = false);
void draw_box(const Vector3Base& pos, const Vector3Base& sides, const Vector3Base& angles = {}, int texture = -1,
              bool nodepth = false);
void draw_sphere(const Vector3Base& pos, double radius, const Vector3Base& angles = {}, int texture = -1,
                 bool nodepth = false);
void draw_capsule(const Vector3Base& pos, double length, double radius, const Vector3Base& angles = {},
                  int texture = -1, bool nodepth = false);
void draw_obj(int model, const Vector3Base& pos, const Vector3Base& scale, const Vector3Base& angles = {},
              bool nodepth = false);

// Flat on the ground; angles and slices as for draw_disk.
void draw_disk_3d(const Vector3Base& pos, double inner, double outer, int slices, int loops, double start, double sweep,
                  int blend);
void draw_line_3d(const Vector3Base& from, const Vector3Base& to, double width);

// Models: 128 slots, 0 to 127, which the caller hands out. The path has no ".obj"; an absolute one starts at the game's
// folder. False when the model or one of its textures can't be loaded: the slot then stays empty.
bool load_obj(int model, std::string_view path, bool absolute = true);
void unload_obj(int model);

// The ring that marks a disqualifying contact with the ground.
void draw_ground_impact(int player, double age = 0);
void clear_ground_impact(std::optional<int> player = {});
