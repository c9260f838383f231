#include "engine/clock.h"
#include "engine/draw.h"
#include "engine/options.h"
#include "standin/fight/appearance.h"
#include "standin/fight/fighters.h"
#include "standin/fight/ghost.h"
#include "standin/fight/match.h"
#include "standin/fight/referee.h"
#include "standin/journal.h"
#include "standin/picture/arena.h"
#include "standin/picture/camera.h"
#include "standin/picture/textures.h"
#include <algorithm>

using namespace space;

namespace {

// Tori wears white, uke blue.
constexpr Color clothes[] = {{0.97, 0.96, 0.93}, {0.36, 0.50, 0.70}, {0.62, 0.70, 0.58}, {0.72, 0.60, 0.50}};
constexpr Color ghosts[] = {
    {0.60, 0.52, 0.86}, {0.30, 0.66, 0.90}, {0.42, 0.66, 0.34}, {0.82, 0.50, 0.34}}; // unlike them
constexpr Color skin = {0.96, 0.86, 0.76};
constexpr const char* face = "custom/tori/head.tga"; // of who has none of his own

struct Impact {
    bool shown = false;
    double since = 0;
};
std::array<Impact, 4> impacts; // that the client has asked for

Color mix(const Color& from, const Color& to, double share) {
    return {from.r + (to.r - from.r) * share, from.g + (to.g - from.g) * share, from.b + (to.b - from.b) * share,
            from.a + (to.a - from.a) * share};
}
Vector3Base unit(const Vector3Base& way) { return way * (1 / std::max(length(way), 1e-9)); }

Drawing shapeOf(int shape, const Vector3Base& sides, const Vector3Base& pos, const MatrixMV& rot, double rounding = 0) {
    Drawing drawing;
    if (shape == ODEBodyShapeType::BODY_SPHERE) {
        drawing.mesh = Mesh::SPHERE;
        place(drawing.shape, pos, rot, {}, sides.x);
    } else if (shape == ODEBodyShapeType::BODY_CYLINDER) {
        drawing.mesh = Mesh::CAPSULE;
        place(drawing.shape, pos, rot, {0, 0, sides.y / 2}, sides.x);
    } else {
        const double radius = std::min({sides.x, sides.y, sides.z}) * rounding / 2;
        drawing.mesh = radius > 0 ? Mesh::ROUNDED_BOX : Mesh::BOX;
        place(drawing.shape, pos, rot, sides * 0.5 - Vector3Base{radius, radius, radius}, radius);
    }
    return drawing;
}
Drawing partOf(const Fighter& fighter, int i) {
    const Body& body = fighter.bodies[size_t(i)];
    return shapeOf(body.shape, body.sides, body.pos, body.rot, 0.35);
}
Drawing ballOf(const Joint& joint, double scale = 1) {
    return shapeOf(ODEBodyShapeType::BODY_SPHERE, {joint.radius * scale, 0, 0}, joint.pos, {});
}

Vector3Base middleOf(const Drawing& drawing) {
    const auto& [x, y, z] = drawing.shape.middle;
    return {x, y, z};
}

bool isTorso(int body) {
    using namespace BODYPARTS;
    return body == BREAST || body == CHEST || body == R_PECS || body == L_PECS;
}

void addPart(Drawings& drawings, int player, int i) {
    const Fighter& fighter = fighters::all[size_t(player)];
    const Look& look = looks::all[size_t(player)];
    const bool isHead = i == BODYPARTS::HEAD;
    const std::string& own = look.textures[size_t(i)];
    Drawing part = partOf(fighter, i);
    if (arena::hasItemEffects()) part.effect = keepEffect(look.effects[isHead ? Look::HEAD : Look::BODY]);
    if (!own.empty() && arena::isWorn(player, "bodytextures")) part.picture = textures::ofGame(own);
    if (part.picture < 0 && isHead) part.picture = textures::ofGame(face);

    const Color& cloth = clothes[player];
    Color from = isTorso(i) ? paletteOr(look.torso, cloth) : paletteOr(look.gradientPrimary, cloth);
    Color to = isTorso(i) ? from : paletteOr(look.gradientSecondary, cloth);
    if (isHead) from = to = skin;
    if (look.bodies[size_t(i)]) from = to = get_color_rgba(look.bodies[size_t(i)]);
    if (part.picture >= 0) from = to = {};
    const double hurt = get_option("bruise") ? fighter.bodies[size_t(i)].bruise * 0.5 : 0;
    const Color bruise = {0.45, 0.08, 0.16};
    add(drawings, part, mix(from, bruise, hurt), mix(to, bruise, hurt));
}

// As in that state, whatever the joint is in.
Color jointColor(int player, int i, int state) {
    const Joint& joint = fighters::all[size_t(player)].joints[size_t(i)];
    const Look& look = looks::all[size_t(player)];
    const JointColors& own = look.joints[size_t(i)];
    const WorldState& world = match::world;
    const bool isSelected = players_accept_input() && world.selected_player == player && world.selected_joint == i;
    if (joint.dismembered) return get_color_rgba(look.blood ? look.blood : COLORS::BLOOD);
    if (joint.fractured) return get_color_rgba(COLORS::FRACTURE);
    if (match::world.replay_mode && look.replayJoint) return get_color_rgba(look.replayJoint);
    if (state == JOINT_STATE::RELAX)
        return get_color_rgba(own.relax ? own.relax : isSelected ? COLORS::RELAX_SEL : COLORS::RELAX);
    return get_color_rgba(own.force ? own.force : isSelected ? COLORS::HOLD_SEL : COLORS::HOLD);
}

// A joint's state is seen on it, whatever its colours are: one that holds is a ball, a relaxed one is smaller, and one
// that moves has half of the ball around the small one. It is the right half for forward and the left one for back, as
// the player sees it.
void addJoint(Drawings& drawings, int player, int i) {
    constexpr double small = 0.72;
    const Joint& joint = fighters::all[size_t(player)].joints[size_t(i)];
    const Look& look = looks::all[size_t(player)];
    const auto add = [&](Drawing drawing, int state) {
        if (arena::hasItemEffects())
            drawing.effect = keepEffect(look.effects[state == JOINT_STATE::RELAX ? Look::RELAX : Look::FORCE]);
        ::add(drawings, drawing, jointColor(player, i, state));
    };
    if (joint.state == JOINT_STATE::HOLD || joint.dismembered || joint.fractured)
        return add(ballOf(joint), JOINT_STATE::HOLD);
    add(ballOf(joint, small), JOINT_STATE::RELAX);
    if (joint.state == JOINT_STATE::RELAX) return;

    // Its flat side lies in the line of sight, so that just half of it is seen.
    const camera::Axes view = camera::axes(camera::view);
    const Vector3Base x = unit(joint.pos - camera::view.pos);
    const Vector3Base side = (view.right * 0.77 + view.up * 0.64) * (joint.state == JOINT_STATE::FORWARD ? 1 : -1);
    const Vector3Base z = unit(side - x * dot(side, x)), y = cross(z, x);
    const double r = joint.radius;
    Drawing half = {.mesh = Mesh::HALF_SPHERE};
    place(half.shape, joint.pos, {x.x, y.x, z.x, 0, x.y, y.y, z.y, 0, x.z, y.z, z.z}, {r, r, r}, r);
    add(half, joint.state);
}

void addFighter(Drawings& drawings, int player) {
    for (int i = 0; i < 21; ++i)
        if (!arena::isReplaced(player, i)) addPart(drawings, player, i);
    for (int i = 0; i < 20; ++i)
        if (!arena::isReplaced(player, Look::firstJoint + i)) addJoint(drawings, player, i);
}

// A bright shell around the joint or hand that the player would change.
void addSelection(Drawings& drawings) {
    const WorldState& world = match::world;
    if (!players_accept_input() || !get_option("jointflash")) return;
    const Fighter& fighter = fighters::all[size_t(world.selected_player)];
    constexpr Color glow = {1, 0.93, 0.45, 0.45};
    if (world.selected_joint >= 0) add(drawings, ballOf(fighter.joints[size_t(world.selected_joint)], 1.25), glow);
    if (world.selected_body != BODYPARTS::R_HAND && world.selected_body != BODYPARTS::L_HAND) return;
    const Body& hand = fighter.bodies[size_t(world.selected_body)];
    add(drawings, shapeOf(hand.shape, hand.sides * 1.25, hand.pos, hand.rot, 0.35), glow);
}

// The coming turn, played over and over with a rest at its end.
void addGhosts(Drawings& drawings) {
    const Rules& rules = match::rules;
    if (ghost::mode == GhostMode::GHOST_NONE || !is_game_frozen()) return;
    const int frames = rulebook::ghostLength(rules, match::world.match_turn);
    const double pace = 60 * (rules.ghostcustom && rules.ghostspeed ? rules.ghostspeed / 100.0 : 1);
    const double lasts = frames / pace, rest = 0.8;
    const double reached = std::fmod(clock_real(), lasts + rest) * pace;
    const auto& ahead = ghost::ahead(frames);
    if (ahead.empty()) return;
    const auto& moment = ahead[size_t(std::clamp(int(reached), 0, int(ahead.size()) - 1))];
    for (int player = 0; player < int(moment.all.size()); ++player) {
        if (!arena::isShown(player)) continue;
        if (ghost::mode == GhostMode::GHOST_SELECTED && match::world.selected_player != player) continue;
        const Fighter &now = fighters::all[size_t(player)], &then = moment.all[size_t(player)];
        const Color color = paletteOr(looks::all[size_t(player)].ghost, ghosts[player]);
        // What hardly moves would only blur the fighter himself.
        const auto addMoved = [&](Drawing drawing, const Vector3Base& way) {
            drawing.ghost = true;
            const double alpha = std::min((length(way) - 0.03) * 6, 0.45);
            if (alpha > 0.05) add(drawings, drawing, faint(color, alpha));
        };
        for (size_t i = 0; i < 21; ++i) addMoved(partOf(then, int(i)), then.bodies[i].pos - now.bodies[i].pos);
        for (size_t i = 0; i < 20; ++i) addMoved(ballOf(then.joints[i]), then.joints[i].pos - now.joints[i].pos);
        if (!get_option("ghostobj")) continue;
        Drawings before, after;
        arena::addModels(before, player, now);
        arena::addModels(after, player, then);
        for (size_t i = 0; i < after.size(); ++i) addMoved(after[i], middleOf(after[i]) - middleOf(before[i]));
    }
}

void addRing(Drawings& drawings, const Vector3Base& pos, int player, double age, double strength) {
    const Color color = paletteOr(looks::all[size_t(player)].groundImpact, {0.85, 0.1, 0.1});
    const double radius = 0.2 + 0.4 * (1 - std::exp(-4 * age));
    Drawing ring = {.mesh = Mesh::DISK};
    place(ring.shape, {pos.x, pos.y, 0.004}, {.r0 = 0, .r4 = 360, .r8 = 0}, {radius * 0.9, radius, 0}, 0);
    add(drawings, ring, faint(color, 0.9 * strength));
    place(ring.shape, {pos.x, pos.y, 0.004}, {.r0 = 0, .r4 = 360, .r8 = 0}, {0, radius * 0.9, 0}, 0);
    add(drawings, ring, faint(color, 0.15 * strength));
}

// Where a fighter lies on the floor, or the place below him that is nearest to it.
Vector3Base lowest(int player) {
    const auto& bodies = fighters::all[size_t(player)].bodies;
    const int touching = fighters::forbiddenOnFloor(player, match::rules.sumo);
    if (touching >= 0) return bodies[size_t(touching)].pos;
    return std::ranges::min(bodies, {}, [](const Body& body) { return body.pos.z; }).pos;
}

void addRings(Drawings& drawings) {
    constexpr double lasts = 3;
    for (int player = 0; player < int(fighters::all.size()); ++player) {
        Impact& impact = impacts[size_t(player)];
        const double age = clock_real() - impact.since;
        impact.shown = impact.shown && age < lasts;
        const int down = match::rules.disqualification ? referee::verdict.down[size_t(player)] : 0;
        if (impact.shown)
            addRing(drawings, lowest(player), player, age, std::min(1.0, lasts - age));
        else if (down > 0)
            addRing(drawings, lowest(player), player, down / 100.0, 1);
    }
}
}

bool arena::hasItemEffects() { return get_option("shaders") && get_option("itemeffects"); }
bool arena::isShown(int player) { return player != 1 || get_option("uke"); }

void arena::gather(Drawings& drawings) {
    for (int player = 0; player < int(fighters::all.size()); ++player)
        if (isShown(player)) {
            addFighter(drawings, player);
            adorn(drawings, player);
        }
    for (const Object& object : fighters::objects)
        if (object.visibility)
            add(drawings, shapeOf(object.body.shape, object.body.sides, object.body.pos, object.body.rot),
                object.color);
    bleed(drawings);
    addComicLines(drawings);
    burn(drawings);
    addRings(drawings);
    addSelection(drawings);
    addGhosts(drawings);
}

void draw_ground_impact(int player, double age) {
    journal::call("draw_ground_impact", player, age);
    fighters::at(player);
    impacts[size_t(player)] = {true, clock_real() - age};
}
void clear_ground_impact(std::optional<int> player) {
    journal::call("clear_ground_impact", player.value_or(-1));
    for (int i = 0; i < int(impacts.size()); ++i)
        if (!player || *player == i) impacts[size_t(i)].shown = false;
}
