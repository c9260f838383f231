#include "standin/fight/appearance.h"
#include "client/base/text.h"
#include "engine/draw.h"
#include "standin/folder.h"
#include "standin/journal.h"
#include <algorithm>

Look& looks::of(int player) {
    if (player < 0 || player >= int(all.size())) throw ScriptError("there is no player " + num(player));
    return all[player];
}

namespace {
constexpr size_t mostTrailPieces = 500;

JointColors& jointOf(int player, int joint) {
    if (joint < 0 || joint >= 20) throw ScriptError("there is no joint " + num(joint));
    return looks::of(player).joints[joint];
}
int valid(int color) {
    if (color < 0 || color >= COLORS::NUM_COLORS) throw ScriptError("there is no colour " + num(color));
    return color;
}
std::optional<Color> trailColor(int color) {
    return valid(color) ? std::optional(get_color_rgba(color)) : std::nullopt;
}
std::optional<Color>& trailOf(int player, int limb) {
    if (limb < 0 || limb >= 4) throw ScriptError("there is no limb " + num(limb));
    return looks::of(player).trails[limb];
}
Flame& flameOf(int player, int flame) {
    if (flame < 0 || flame >= 5) throw ScriptError("there is no flame " + num(flame));
    return player == -1 ? looks::ofScripts[flame] : looks::of(player).flames[flame];
}
int& settingOf(int player, int flame, int setting) {
    Flame& found = flameOf(player, flame);
    if (setting < 0 || setting >= int(found.settings.size())) throw ScriptError("there is no setting " + num(setting));
    return found.settings[setting];
}
}

void load_player(int player, std::string_view name) {
    journal::call("load_player", player, name);
    looks::wear(player, name);
}

// Joints.

JointColors get_joint_colors(int player, int joint) { return jointOf(player, joint); }
JointColor get_joint_color(int player, int joint) { return {jointOf(player, joint)}; }
void set_joint_color(int player, int relax, int force, std::optional<int> joint) {
    if (joint)
        journal::call("set_joint_color", player, relax, force, *joint);
    else
        journal::call("set_joint_color", player, relax, force);
    const JointColors colors = {valid(force), valid(relax)};
    if (joint)
        jointOf(player, *joint) = colors;
    else
        looks::of(player).joints.fill(colors);
}
void set_joint_relax_color(int player, int color) {
    journal::call("set_joint_relax_color", player, color);
    for (JointColors& joint : looks::of(player).joints) joint.relax = valid(color);
}
void set_joint_force_color(int player, int color) {
    journal::call("set_joint_force_color", player, color);
    for (JointColors& joint : looks::of(player).joints) joint.force = valid(color);
}
void set_selected_joint_relax_color(int player, int joint, int color) {
    journal::call("set_selected_joint_relax_color", player, joint, color);
    jointOf(player, joint).relax = valid(color);
}
void set_selected_joint_force_color(int player, int joint, int color) {
    journal::call("set_selected_joint_force_color", player, joint, color);
    jointOf(player, joint).force = valid(color);
}

// Colours of the whole fighter.

void set_joint_replay_color(int player, int color) {
    journal::call("set_joint_replay_color", player, color);
    looks::of(player).replayJoint = valid(color);
}
void set_blood_color(int player, int color) {
    journal::call("set_blood_color", player, color);
    looks::of(player).blood = valid(color);
}
void set_torso_color(int player, int color) {
    journal::call("set_torso_color", player, color);
    looks::of(player).torso = valid(color);
}
void set_ghost_color(int player, int color) {
    journal::call("set_ghost_color", player, color);
    looks::of(player).ghost = valid(color);
}
void set_ground_impact_color(int player, int color) {
    journal::call("set_ground_impact_color", player, color);
    looks::of(player).groundImpact = valid(color);
}
void set_gradient_primary_color(int player, int color) {
    journal::call("set_gradient_primary_color", player, color);
    looks::of(player).gradientPrimary = valid(color);
}
void set_gradient_secondary_color(int player, int color) {
    journal::call("set_gradient_secondary_color", player, color);
    looks::of(player).gradientSecondary = valid(color);
}
void set_gradient_color(int player, int primary, int secondary) {
    journal::call("set_gradient_color", player, primary, secondary);
    looks::of(player).gradientPrimary = valid(primary);
    looks::of(player).gradientSecondary = valid(secondary);
}
void set_hair_color(int player, int color) {
    journal::call("set_hair_color", player, color);
    looks::of(player).hairColor = valid(color);
}
void set_timex_color(int player, int color) {
    journal::call("set_timex_color", player, color);
    looks::of(player).timex = valid(color);
}
void set_body_color(int player, int body, int color) {
    journal::call("set_body_color", player, body, color);
    if (body < 0 || body >= 21) throw ScriptError("there is no body part " + num(body));
    looks::of(player).bodies[body] = valid(color);
}
void set_body_effect(int player, int slot, const DrawEffect& effect) {
    journal::call("set_body_effect", player, slot, effect.id);
    if (slot < 0 || slot >= 4) throw ScriptError("there is no effect " + num(slot));
    looks::of(player).effects[slot] = effect;
}

// Trails.

void set_trail_color(int player, int color) {
    journal::call("set_trail_color", player, color);
    looks::of(player).trails.fill(trailColor(color));
}
void set_separate_trail_color(int player, int limb, int color) {
    journal::call("set_separate_trail_color", player, limb, color);
    trailOf(player, limb) = trailColor(color);
}
void set_separate_trail_color(int player, int limb, double r, double g, double b, double a) {
    journal::call("set_separate_trail_color", player, limb, r, g, b, a);
    trailOf(player, limb) = Color{r, g, b, a};
}
void add_trail_particle(int player, int limb, const Vector3Base& from, const Vector3Base& to) {
    journal::call("add_trail_particle", player, limb, from, to);
    trailOf(player, limb);
    auto& pieces = looks::of(player).trailPieces;
    if (pieces.size() == mostTrailPieces) pieces.erase(pieces.begin());
    pieces.push_back({limb, from, to});
}

// Hair.

void set_hair_settings(int player, const HairSettings& settings) {
    std::apply([&](const auto&... numbers) { journal::call("set_hair_settings", player, numbers...); }, settings);
    const int slot = settings[0];
    if (slot < 0 || slot >= 16) throw ScriptError("there is no hair slot " + num(slot));
    looks::of(player).hairSlots[slot] = settings;
}
void reset_hair(int player) {
    journal::call("reset_hair", player);
    looks::of(player).hair = looks::of(player).hairSlots;
}

// Flames.

int get_flame_setting(int player, int flame, int setting) { return settingOf(player, flame, setting); }
void set_flame_setting(int setting, int value, int flame, int player) {
    journal::call("set_flame_setting", setting, value, flame, player);
    settingOf(player, flame, setting) = value;
}
bool get_flame_playback() { return looks::flamesPlay; }
void set_flame_playback(bool playing) {
    journal::call("set_flame_playback", playing);
    looks::flamesPlay = playing;
}
void set_flame_texture(int player, std::string_view folder, std::string_view name) {
    journal::call("set_flame_texture", player, folder, name);
    for (Flame& flame : looks::of(player).flames) flame.texture = std::string(folder) + "/" + std::string(name);
}
bool load_flame_texture(std::string_view path, int flame) {
    journal::call("load_flame_texture", path, flame);
    if (!folder::read(path)) return false;
    flameOf(-1, flame).texture = path;
    return true;
}
void step_flames() {
    journal::call("step_flames");
    ++looks::scriptSteps;
}

// Calls of the old shop.

MorvashopPlayerColors set_morvashop(int player) {
    journal::call("set_morvashop", player);
    const Look& look = looks::of(player);
    const auto trail = [&](int limb) { return look.trails[limb].value_or(Color{0, 0, 0, 0}); };
    const Color lh = trail(BodyTrail::LEFT_HAND), rh = trail(BodyTrail::RIGHT_HAND);
    const Color ll = trail(BodyTrail::LEFT_LEG), rl = trail(BodyTrail::RIGHT_LEG);
    return {.blood_color = look.blood,
            .torso_color = look.torso,
            .ghost_color = look.ghost,
            .impact_color = look.groundImpact,
            .grad_sec_color = look.gradientSecondary,
            .grad_pri_color = look.gradientPrimary,
            .timex_color = look.timex,
            .lh_trail_r = lh.r,
            .lh_trail_g = lh.g,
            .lh_trail_b = lh.b,
            .lh_trail_a = lh.a,
            .rh_trail_r = rh.r,
            .rh_trail_g = rh.g,
            .rh_trail_b = rh.b,
            .rh_trail_a = rh.a,
            .ll_trail_r = ll.r,
            .ll_trail_g = ll.g,
            .ll_trail_b = ll.b,
            .ll_trail_a = ll.a,
            .rl_trail_r = rl.r,
            .rl_trail_g = rl.g,
            .rl_trail_b = rl.b,
            .rl_trail_a = rl.a};
}
void uninit_morvashop() {
    journal::call("uninit_morvashop");
    for (Look& look : looks::all) {
        look.trails = {};
        look.trailPieces.clear();
    }
}
void set_body_texture(int body, std::string_view file) {
    journal::call("set_body_texture", body, file);
    if (body < 0 || body >= 21) throw ScriptError("there is no body part " + num(body));
    looks::all[0].textures[body] = file;
}
