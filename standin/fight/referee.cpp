#include "standin/fight/referee.h"
#include "engine/globals.h"
#include "standin/fight/fighters.h"
#include "standin/fight/match.h"
#include <algorithm>
#include <cmath>

namespace {

constexpr double touch = 0.01; // how near the ground counts
constexpr Vector3Base middle = {1, -0.1, 0};

double lowest(const Body& body) {
    const Vector3Base& s = body.sides;
    const MatrixMV& r = body.rot;
    if (body.shape == ODEBodyShapeType::BODY_SPHERE) return body.pos.z - s.x;
    if (body.shape == ODEBodyShapeType::BODY_CYLINDER) return body.pos.z - s.x - std::abs(r.r10) * s.y / 2;
    return body.pos.z - (std::abs(r.r8) * s.x + std::abs(r.r9) * s.y + std::abs(r.r10) * s.z) / 2;
}

bool isOutside(const Vector3Base& pos, const Rules& rules) {
    if (rules.dojosize == 0) return false;
    const double x = std::abs(pos.x - middle.x), y = std::abs(pos.y - middle.y), half = rules.dojosize / 200.;
    return rules.dojotype ? std::hypot(x, y) > half : std::max(x, y) > half;
}

constexpr int handsAndFeet[] = {BODYPARTS::R_HAND, BODYPARTS::L_HAND, BODYPARTS::R_FOOT, BODYPARTS::L_FOOT};
constexpr int wristsAndAnkles[] = {JOINTS::R_WRIST, JOINTS::L_WRIST, JOINTS::R_ANKLE, JOINTS::L_ANKLE};
template <class List>
bool holds(const List& list, int id) {
    return std::ranges::find(list, id) != std::end(list);
}

enum Contact { NONE, FORBIDDEN, OUTSIDE };
Contact contact(const Fighter& fighter, const Rules& rules) {
    Contact worst = NONE;
    const auto touches = [&](const Vector3Base& pos, double height, bool allowed) {
        if (height > touch) return;
        if (isOutside(pos, rules)) worst = OUTSIDE;
        if (!allowed) worst = std::max(worst, FORBIDDEN);
    };
    for (int i = 0; i < 21; ++i) touches(fighter.bodies[i].pos, lowest(fighter.bodies[i]), holds(handsAndFeet, i));
    for (int i = 0; i < 20; ++i) {
        const Joint& joint = fighter.joints[i];
        touches(joint.pos, joint.pos.z - joint.radius, rules.sumo && holds(wristsAndAnkles, i));
    }
    return worst;
}

// The fighter who has broken the rules of the ground, -1 for none.
int disqualified(const Rules& rules) {
    if (!rules.disqualification) return -1;
    for (int i = 0; i < static_cast<int>(fighters::all.size()); ++i) {
        const Contact found = contact(fighters::all[i], rules);
        int& down = referee::verdict.down[i];
        down = found ? down + 1 : 0;
        if (down > rules.dqtimeout || (found == OUTSIDE && rules.dqflag)) return i;
    }
    return -1;
}

// The one with the highest score; -1 when two share it.
int leader(int except = -1) {
    int best = -1;
    bool shared = false;
    for (int i = 0; i < static_cast<int>(fighters::all.size()); ++i) {
        if (i == except) continue;
        const double ahead = best < 0 ? 1 : fighters::all[i].score - fighters::all[best].score;
        shared = ahead == 0 || (shared && ahead < 0);
        if (ahead > 0) best = i;
    }
    return shared ? -1 : best;
}
}

int referee::without(int player) { return leader(player); }

std::optional<int> referee::decide() {
    if (verdict.end >= 0) return {};
    WorldState& world = match::world;
    const Rules& rules = match::rules;
    if (world.winner != WorldStateWinner::NONE) { // decided from outside
        verdict.end = world.match_frame;
        return {};
    }
    if (const int out = disqualified(rules); out >= 0) {
        world.winner = without(out);
        return GAMEOVER_TYPE::END_DQ;
    }
    const int first = leader();
    const bool enough = rules.winpoint > 0 && first >= 0 && fighters::all[first].score >= rules.winpoint;
    if (!enough && world.match_frame < world.game_frame) return {};
    const bool won = enough || (first >= 0 && fighters::all.size() > 1);
    world.winner = won ? first : rules.drawwinner - 1;
    return won ? GAMEOVER_TYPE::END_SCORE : GAMEOVER_TYPE::END_DRAW;
}
