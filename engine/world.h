#pragma once
#include "engine/globals.h"
#include "engine/types.h"
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// The fight as it stands. Players are 0 (tori), 1 (uke) and in some mods 2 and 3; joints, bodies and joint states are
// those of JOINTS, BODYPARTS and JOINT_STATE. Calls for a player or a part that doesn't exist throw.

namespace WorldStateWinner {
enum { NONE = -1, TORI, UKE };
}
namespace GameType {
enum { SINGLEPLAYER, MULTIPLAYER }; // the latter in a room
}
struct WorldState {
    int game_type = GameType::SINGLEPLAYER;
    int game_paused = 0;
    int replay_mode = 0; // 0 while the fight is played or edited
    int match_frame = 0, turn_frame = 0, turn_timeout = 0, reaction_time = 0;
    int game_frame = 0; // the length of the match
    int frame_tick = 0;
    int num_players = 2, num_bouts = 0;
    int selected_player = -1, selected_joint = -1, selected_body = -1;
    int match_turn = 0, match_turn_frame = 0;
    int winner = WorldStateWinner::NONE;
};
WorldState get_world_state();

// Body parts.
namespace ODEBodyShapeType {
enum { BODY_SPHERE, BODY_BOX, BODY_CYLINDER };
}
struct BodyInfo {
    std::string name, mod_name; // "R_HAND"; as the mod calls it
    Vector3Base pos;
    MatrixMV rot;
    Vector3Base sides; // a box's sides; a sphere's radius in x; a capsule's radius in x and its straight length in y
    int shape = ODEBodyShapeType::BODY_BOX;
};
BodyInfo get_body_info(int player, int body);
void set_body_pos(int player, int body, double x, double y, double z);
void set_body_sides(int player, int body, double x, double y, double z);
void set_body_rotation(int player, int body, double x, double y, double z);
void set_body_rotation_m(int player, int body, const MatrixMV& rot);
Vector3Base get_body_linear_vel(int player, int body); // world units a second
void set_body_linear_vel(int player, int body, double x, double y, double z);
Vector3Base get_body_angular_vel(int player, int body);
void set_body_angular_vel(int player, int body, double x, double y, double z);
void set_body_force(int player, int body, double x, double y, double z);
void set_body_torque(int player, int body, double x, double y, double z);

// Joints.
struct JointInfo {
    int state = 0;
    std::string screen_state; // in the joint's own words
    std::string name, mod_name;
};
JointInfo get_joint_info(int player, int joint);
std::string get_joint_state_name(int joint, int state);
void set_joint_state(int player, int joint, int state, bool effects = false); // effects: the sound, and the ghost anew
void undo_move_changes();
bool get_joint_dismember(int player, int joint);
bool get_joint_fracture(int player, int joint);
void dismember_joint(int player, int joint);
void fracture_joint(int player, int joint);
Vector3Base get_joint_pos(int player, int joint);
Vector3Base get_joint_pos2(int player, int joint);
void set_joint_pos(int player, int joint, double x, double y, double z);
double get_joint_radius(int player, int joint);
void set_joint_radius(int player, int joint, double radius);

// Hands, by body part (R_HAND, L_HAND): 0 open, 1 gripping.
int get_grip_info(int player, int hand);
void set_grip_info(int player, int hand, int grip);
struct GripLock {
    int player = -1; // -1: nothing is held
    int kind = 0, id = 0;
    Vector3Base anchor;
};
GripLock get_grip_lock(int player, int hand);

// Fighters.
struct FightPlayerInfo {
    std::string name;
    double injury = 0, score = 0;
    int num_textures = 0;
};
std::optional<FightPlayerInfo> get_player_info(int player);
double get_score(int player);
void set_score(int player, double score);
void set_player_relax(int player);

// The ghost, a preview of the coming turn.
namespace GhostMode {
enum { GHOST_NONE, GHOST_SELECTED, GHOST_BOTH };
}
int get_ghost();
void set_ghost(int mode); // off and on again computes the preview afresh
struct BodyGhostData {
    int shape = 0;
    Vector3Base sides, pos;
    double quat[4] = {1, 0, 0, 0};
};
struct PlayerGhostCache {
    std::vector<BodyGhostData> bodies, joints;
};
struct GhostFrameCache {
    std::vector<PlayerGhostCache> players;
    std::vector<BodyGhostData> envs;
};
GhostFrameCache get_ghost_cache(int frame);

// Damage.
struct FrameBodyInfo {
    double damage = 0;
};
struct FrameJointInfo : FrameBodyInfo {
    double dm_damage = 0, dm_health = 0, fract_health = 0, speed = 0, torque = 0;
};
FrameBodyInfo get_body_on_frame_info(int player, int body, int frame);
FrameJointInfo get_joint_on_frame_info(int player, int joint, int frame);
double get_body_bruise(int player, int body);
std::vector<double> get_body_bruise(int player);
double get_joint_bruise(int player, int joint);
std::vector<double> get_joint_bruise(int player);

std::vector<int> get_active_bloods(); // ids of the particles
Vector3Base get_blood_pos(int blood);
double get_blood_radius(int blood);
Vector3Base get_blood_vel(int blood);
double get_blood_age(int blood);

// Objects that the mod places in the world, by their number from 0.
Vector3Base get_obj_pos(int object);
void set_obj_pos(int object, double x, double y, double z);
Vector3Base get_obj_sides(int object);
void set_obj_sides(int object, double x, double y, double z);
MatrixMV get_obj_rot(int object);
void set_obj_rot(int object, double x, double y, double z);
void set_obj_rot_m(int object, const MatrixMV& rot);
void set_obj_force(int object, double x, double y, double z);
Color get_obj_color(int object);
void set_obj_color(int object, double r, double g, double b, double a);
Vector3Base get_obj_linear_vel(int object);
void set_obj_linear_vel(int object, double x, double y, double z);
Vector3Base get_obj_angular_vel(int object);
void set_obj_angular_vel(int object, double x, double y, double z);
int get_obj_flag(int object);
void set_obj_flag(int object, int flags);
int get_obj_vis(int object);
void set_obj_vis(int object, int visibility);
double get_obj_bounce(int object);
void set_obj_bounce(int object, double bounce);
double get_obj_mass(int object);
void set_obj_mass(int object, double mass);
int get_obj_shape(int object);

// Rays.
std::optional<int> create_raycast_body(int shape, const Vector3Base& pos, const Vector3Base& sides,
                                       const Vector3Base& angles = {});
void set_raycast_body_pos(int body, const Vector3Base& pos);
void set_raycast_body_rot(int body, const Vector3Base& angles);
void set_raycast_body_rot_m(int body, const MatrixMV& rot);
void set_raycast_body_sides(int body, const Vector3Base& sides);
void destroy_raycast_body(int body);
struct RayHit {
    int body = 0;
    double distance = 0;
};
std::optional<RayHit> shoot_ray(const Vector3Base& from, const Vector3Base& to, const std::vector<int>& ignored = {});
std::optional<RayHit> shoot_camera_ray(double x, double y, double length = 1000);
