#pragma once
#include "engine/draw3d.h"
#include <array>
#include <optional>
#include <string>
#include <string_view>

// How the fighters look. Colours are ids of the palette, 0 for none. With each new game and replay the fighters wear
// their own customs again; only flames stay as they were set.

void load_player(int player, std::string_view name); // puts on that player's customs, as they were downloaded

struct JointColors {
    int force = 0, relax = 0;
};
JointColors get_joint_colors(int player, int joint);
struct JointColor {
    JointColors joint;
};
JointColor get_joint_color(int player, int joint);
void set_joint_color(int player, int relax, int force, std::optional<int> joint = {}); // without a joint: all
void set_joint_relax_color(int player, int color);
void set_joint_force_color(int player, int color);
void set_selected_joint_relax_color(int player, int joint, int color);
void set_selected_joint_force_color(int player, int joint, int color);
void set_joint_replay_color(int player, int color);

void set_blood_color(int player, int color);
void set_torso_color(int player, int color);
void set_ghost_color(int player, int color);
void set_ground_impact_color(int player, int color);
void set_gradient_primary_color(int player, int color);
void set_gradient_secondary_color(int player, int color);
void set_gradient_color(int player, int primary, int secondary);
void set_hair_color(int player, int color);
void set_body_color(int player, int body, int color);
void set_timex_color(int player, int color);
void set_body_effect(int player, int slot, const DrawEffect& effect);

namespace BodyTrail {
enum { LEFT_HAND, RIGHT_HAND, LEFT_LEG, RIGHT_LEG };
}
void set_trail_color(int player, int color);
void set_separate_trail_color(int player, int limb, int color);
void set_separate_trail_color(int player, int limb, double r, double g, double b, double a);
void add_trail_particle(int player, int limb, const Vector3Base& from, const Vector3Base& to);

// Hair: 16 slots of 17 numbers each: slot, enable, style, x, y, angle, segments, slices, start radius, end radius, base
// length, start length, end length, colour, texture mode, blender, stiffness.
using HairSettings = std::array<int, 17>;
void set_hair_settings(int player, const HairSettings& settings);
void reset_hair(int player); // builds the hair from its slots

// Flames: five, 0 to 4, of 53 settings each.
namespace FlameSettingId {
// clang-format off
enum {
    FLAME_BODYPART, FLAME_TIMESTEP, FLAME_DAMPING, FLAME_BLEND, FLAME_SINK, FLAME_COLOR_R, FLAME_COLOR_G, FLAME_COLOR_B,
    FLAME_COLOR_A, FLAME_COLOR_RANDOM, FLAME_TARGET_COLOR_R, FLAME_TARGET_COLOR_G, FLAME_TARGET_COLOR_B,
    FLAME_TARGET_COLOR_A, FLAME_TARGET_COLOR_RANDOM, FLAME_TARGET_COLOR_SCALE, FLAME_AGE_START, FLAME_AGE_LIMIT,
    FLAME_AGE_SIGMA, FLAME_EMIT_SCALE, FLAME_EMIT_AMOUNT, FLAME_SIZE, FLAME_SIZE_RANDOM, FLAME_TARGET_SIZE,
    FLAME_TARGET_SIZE_SCALE, FLAME_TARGET_SIZE_RANDOM, FLAME_RANDOM_DISPLACE_X, FLAME_RANDOM_DISPLACE_Y,
    FLAME_RANDOM_DISPLACE_Z, FLAME_RANDOM_DISPLACE_RANDOM, FLAME_ROTATABLE, FLAME_GRAVITY_X, FLAME_GRAVITY_Y,
    FLAME_GRAVITY_Z, FLAME_VELOCITY_X, FLAME_VELOCITY_Y, FLAME_VELOCITY_Z, FLAME_VELOCITY_RANDOM, FLAME_ORBIT,
    FLAME_ORBIT_BODYPART, FLAME_ORBIT_MAGNITUDE, FLAME_ORBIT_EPSILON, FLAME_GRAVITATE, FLAME_GRAVITATE_MAGNITUDE,
    FLAME_GRAVITATE_EPSILON, FLAME_GRAVITATE_MAX_RADIUS, FLAME_FOLLOW, FLAME_FOLLOW_MAGNITUDE, FLAME_FOLLOW_EPSILON,
    FLAME_SINK_BODY, FLAME_SINK_BODY_BODYPART, FLAME_SINK_BODY_RADIUS, FLAME_ROTATABLE_GRAVITY, NUM_FLAME_SETTINGS
};
// clang-format on
static_assert(NUM_FLAME_SETTINGS == 53);
}
int get_flame_setting(int player, int flame, int setting);
// Player -1 is the flame that a script manages by itself.
void set_flame_setting(int setting, int value, int flame = 0, int player = 0);
bool get_flame_playback();
void set_flame_playback(bool playing);
void set_flame_texture(int player, std::string_view folder, std::string_view name);
bool load_flame_texture(std::string_view path, int flame);
void step_flames(); // advances the flames that scripts manage

// Calls of the old shop, kept for players' scripts.
struct MorvashopPlayerColors {
    int blood_color = 0, torso_color = 0, ghost_color = 0, impact_color = 0, grad_sec_color = 0, grad_pri_color = 0;
    int grip_color = 0, timex_color = 0, text_color = 0;
    double lh_trail_r = 0, lh_trail_g = 0, lh_trail_b = 0, lh_trail_a = 0;
    double rh_trail_r = 0, rh_trail_g = 0, rh_trail_b = 0, rh_trail_a = 0;
    double ll_trail_r = 0, ll_trail_g = 0, ll_trail_b = 0, ll_trail_a = 0;
    double rl_trail_r = 0, rl_trail_g = 0, rl_trail_b = 0, rl_trail_a = 0;
};
MorvashopPlayerColors set_morvashop(int player);
void uninit_morvashop();
void set_body_texture(int body, std::string_view file);
