#include "client/base/text.h"
#include "standin/fight/anatomy.h"
#include "standin/fight/appearance.h"
#include "standin/fight/fighters.h"
#include "standin/journal.h"
#include "standin/talk/words.h"
#include <algorithm>

// What scripts ask of the fighters and their parts.

using namespace space;
using fighters::bodyAt, fighters::jointAt, fighters::pins;

namespace {
int handOf(int body) {
    if (body != BODYPARTS::R_HAND && body != BODYPARTS::L_HAND) throw ScriptError("part " + num(body) + " is no hand");
    return body - BODYPARTS::R_HAND;
}

template <class Part>
std::vector<double> bruises(const Part& parts) {
    std::vector<double> all;
    for (const auto& part : parts) all.push_back(part.bruise);
    return all;
}
}

// Body parts.

BodyInfo get_body_info(int player, int body) {
    const Body& part = bodyAt(player, body);
    const char* name = anatomy::parts[body].name;
    return {spoken(name), name, part.pos, part.rot, part.sides, part.shape};
}
void set_body_pos(int player, int body, double x, double y, double z) {
    journal::call("set_body_pos", player, body, x, y, z);
    Motion& motion = bodyAt(player, body).motion;
    motion.pos = {x, y, z};
    motion.velocity = {};
    pins[player].bodies[body].reset();
    fighters::show();
}
void set_body_sides(int player, int body, double x, double y, double z) {
    journal::call("set_body_sides", player, body, x, y, z);
    bodyAt(player, body).sides = {x, y, z};
}
void set_body_rotation(int player, int body, double x, double y, double z) {
    journal::call("set_body_rotation", player, body, x, y, z);
    bodyAt(player, body).motion.turn = fromAngles(x, y, z);
    fighters::show();
}
void set_body_rotation_m(int player, int body, const MatrixMV& rot) {
    journal::call("set_body_rotation_m", player, body, rot);
    bodyAt(player, body).motion.turn = fromMatrix(rot);
    fighters::show();
}
Vector3Base get_body_linear_vel(int player, int body) { return bodyAt(player, body).velocity; }
void set_body_linear_vel(int player, int body, double x, double y, double z) {
    journal::call("set_body_linear_vel", player, body, x, y, z);
    bodyAt(player, body).motion.velocity = {x, y, z};
    pins[player].speeds[body].reset();
    fighters::show();
}
Vector3Base get_body_angular_vel(int player, int body) { return bodyAt(player, body).spin; }
void set_body_angular_vel(int player, int body, double x, double y, double z) {
    journal::call("set_body_angular_vel", player, body, x, y, z);
    bodyAt(player, body).motion.spin = {x, y, z};
    fighters::show();
}
void set_body_force(int player, int body, double x, double y, double z) {
    journal::call("set_body_force", player, body, x, y, z);
    bodies::push(bodyAt(player, body).motion, {x, y, z}, anatomy::parts[body].mass);
    fighters::show();
}
void set_body_torque(int player, int body, double x, double y, double z) {
    journal::call("set_body_torque", player, body, x, y, z);
    Body& part = bodyAt(player, body);
    bodies::twist(part.motion, {x, y, z}, anatomy::parts[body].mass, part.sides, part.shape);
    fighters::show();
}

// Joints.

JointInfo get_joint_info(int player, int joint) {
    const int state = jointAt(player, joint).state;
    const char* name = anatomy::hinges[joint].name;
    return {state, get_joint_state_name(joint, state), spoken(name), name};
}
std::string get_joint_state_name(int joint, int state) {
    if (joint < 0 || joint >= int(anatomy::hinges.size())) throw ScriptError("there is no joint " + num(joint));
    const anatomy::Hinge& hinge = anatomy::hinges[joint];
    return state == JOINT_STATE::FORWARD ? spoken(hinge.forwardWord)
           : state == JOINT_STATE::BACK  ? spoken(hinge.backWord)
           : state == JOINT_STATE::HOLD  ? spoken("Holding")
           : state == JOINT_STATE::RELAX ? spoken("Relaxing")
                                         : "";
}
// The ghost looks at the joints itself, so `effects` has nothing left to do.
void set_joint_state(int player, int joint, int state, bool effects) {
    journal::call("set_joint_state", player, joint, state, effects);
    Joint& part = jointAt(player, joint);
    if (state >= JOINT_STATE::FORWARD && state <= JOINT_STATE::RELAX) part.state = state;
}
void undo_move_changes() {
    journal::call("undo_move_changes");
    for (Fighter& fighter : fighters::all)
        for (Joint& joint : fighter.joints) joint.state = joint.stateBefore;
}
void set_player_relax(int player) {
    journal::call("set_player_relax", player);
    for (Joint& joint : fighters::at(player).joints) joint.state = JOINT_STATE::RELAX;
}
bool get_joint_dismember(int player, int joint) { return jointAt(player, joint).dismembered; }
bool get_joint_fracture(int player, int joint) { return jointAt(player, joint).fractured; }
void dismember_joint(int player, int joint) {
    journal::call("dismember_joint", player, joint);
    jointAt(player, joint).dismembered = true;
}
void fracture_joint(int player, int joint) {
    journal::call("fracture_joint", player, joint);
    jointAt(player, joint).fractured = true;
}
Vector3Base get_joint_pos(int player, int joint) { return jointAt(player, joint).pos; }
Vector3Base get_joint_pos2(int player, int joint) { return jointAt(player, joint).pos; }
void set_joint_pos(int player, int joint, double x, double y, double z) {
    journal::call("set_joint_pos", player, joint, x, y, z);
    const Joint& part = jointAt(player, joint);
    pins[player].joints[joint].reset();
    fighters::show();
    Motion& held = bodyAt(player, anatomy::hinges[joint].child).motion;
    held.pos = held.pos + Vector3Base{x, y, z} - part.pos;
    fighters::show();
}
double get_joint_radius(int player, int joint) { return jointAt(player, joint).radius; }
void set_joint_radius(int player, int joint, double radius) {
    journal::call("set_joint_radius", player, joint, radius);
    jointAt(player, joint).radius = radius;
}

// Hands.

int get_grip_info(int player, int hand) { return fighters::at(player).grips[handOf(hand)]; }
void set_grip_info(int player, int hand, int grip) {
    journal::call("set_grip_info", player, hand, grip);
    fighters::at(player).grips[handOf(hand)] = grip != 0;
}
GripLock get_grip_lock(int player, int hand) {
    const Hold& hold = fighters::at(player).holds[handOf(hand)];
    const Body& own = bodyAt(player, hand);
    return {hold.player, hold.kind, hold.id, own.pos + own.motion.turn * hold.handPoint};
}

// Fighters.

std::optional<FightPlayerInfo> get_player_info(int player) {
    if (player < 0 || player >= int(fighters::all.size())) return {};
    const Fighter& fighter = fighters::all[player];
    const auto worn = std::ranges::count_if(looks::of(player).textures, [](const auto& file) { return !file.empty(); });
    return FightPlayerInfo{fighter.name, fighter.injury, fighter.score, static_cast<int>(worn)};
}
double get_score(int player) { return fighters::at(player).score; }
void set_score(int player, double score) {
    journal::call("set_score", player, score);
    fighters::at(player).score = score;
    pins[player].score.reset();
}

// Damage.

FrameBodyInfo get_body_on_frame_info(int player, int body, int frame) {
    bodyAt(player, body);
    FrameBodyInfo info;
    for (const Blow& blow : fighters::blows)
        if (blow.frame == frame && blow.player == player && blow.body == body) info.damage += blow.damage;
    return info;
}
FrameJointInfo get_joint_on_frame_info(int player, int joint, int frame) {
    jointAt(player, joint);
    FrameJointInfo info;
    for (const Blow& blow : fighters::blows) {
        if (blow.frame != frame || blow.player != player || blow.joint != joint) continue;
        info.damage += blow.damage;
        info.dm_damage = std::max(info.dm_damage, blow.force);
    }
    info.dm_health = std::max(0.0, fighters::rules.dismemberthreshold - info.dm_damage);
    info.fract_health = std::max(0.0, fighters::rules.fracturethreshold - info.dm_damage);
    return info;
}
double get_body_bruise(int player, int body) { return bodyAt(player, body).bruise; }
std::vector<double> get_body_bruise(int player) { return bruises(fighters::at(player).bodies); }
double get_joint_bruise(int player, int joint) { return jointAt(player, joint).bruise; }
std::vector<double> get_joint_bruise(int player) { return bruises(fighters::at(player).joints); }

std::vector<int> get_active_bloods() {
    std::vector<int> ids;
    for (const Drop& drop : fighters::blood) ids.push_back(drop.id);
    return ids;
}
namespace {
Drop dropOf(int id) {
    const auto drop = std::ranges::find(fighters::blood, id, &Drop::id);
    return drop == fighters::blood.end() ? Drop{} : *drop;
}
}
Vector3Base get_blood_pos(int blood) { return dropOf(blood).pos; }
double get_blood_radius(int blood) { return dropOf(blood).radius; }
Vector3Base get_blood_vel(int blood) { return dropOf(blood).velocity; }
double get_blood_age(int blood) { return dropOf(blood).age; }
