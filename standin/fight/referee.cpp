#include "standin/fight/referee.h"
#include "engine/globals.h"
#include "standin/fight/fighters.h"
#include "standin/fight/match.h"
#include <algorithm>
#include <cmath>

namespace {

int count() { return static_cast<int>(fighters::all.size()); }

bool isOutside(const Vector3Base& pos) {
    const Rules& rules = match::rules;
    const double x = std::abs(pos.x - 1), y = std::abs(pos.y + 0.1), size = rules.dojosize / 100.;
    return rules.dojosize && (rules.dojotype ? std::hypot(x, y) : std::max(x, y)) > size;
}
bool touchesOutside(const Fighter& fighter) {
    return std::ranges::any_of(fighter.bodies, [](const Body& body) { return body.onFloor && isOutside(body.pos); });
}

// Who has broken the rules of the floor, -1 for nobody.
int disqualified() {
    const Rules& rules = match::rules;
    if (!rules.disqualification) return -1;
    for (int i = 0; i < count(); ++i) {
        const bool outside = touchesOutside(fighters::all[i]);
        int& down = referee::verdict.down[i];
        const bool touches = outside || fighters::forbiddenOnFloor(i, rules.sumo) >= 0;
        down = touches ? down + 1 : std::max(0, down - 1); // one who bounces hasn't got up
        if (down > rules.dqtimeout || (outside && rules.dqflag)) return i;
    }
    return -1;
}

// The one with the highest score; -1 when two share it.
int leader(int except = -1) {
    int best = -1;
    bool shared = false;
    for (int i = 0; i < count(); ++i) {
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
    if (world.winner != WorldStateWinner::NONE) { // by somebody else
        verdict.end = world.match_frame;
        return {};
    }
    if (const int out = disqualified(); out >= 0) {
        verdict.out = out;
        world.winner = without(out);
        return GAMEOVER_TYPE::END_DQ;
    }
    const int first = leader();
    const bool enough = rules.winpoint && first >= 0 && fighters::all[first].score >= rules.winpoint;
    if (!enough && world.match_frame < world.game_frame) return {};
    const bool won = enough || (first >= 0 && count() > 1);
    world.winner = won ? first : rules.drawwinner - 1;
    return won ? GAMEOVER_TYPE::END_SCORE : GAMEOVER_TYPE::END_DRAW;
}
