#include "standin/fight/blows.h"
#include "standin/fight/anatomy.h"
#include "standin/fight/fighters.h"
#include <algorithm>

using namespace space;

namespace {
constexpr double mildest = 20, slowest = 1; // what is weaker or slower is a push
constexpr double painOf = 40;               // damage for each unit of force
constexpr int blowLasts = 4, apart = 5;     // frames; parts that haven't come apart for so long still touch

constexpr size_t mostDrops = 200;
constexpr double dropsLast = 4; // seconds

// Every which way, but the same way at every run.
double scatter(int seed) {
    unsigned n = static_cast<unsigned>(seed) * 2654435761u;
    n = (n ^ (n >> 15)) * 2246822519u;
    return static_cast<double>((n ^ (n >> 13)) % 2001) / 1000 - 1;
}
void spill(int player, const Vector3Base& pos, int drops) {
    auto& blood = fighters::blood;
    for (int i = 0; i < drops && blood.size() < mostDrops; ++i) {
        const int id = blood.empty() ? 0 : blood.back().id + 1, seed = 4 * (id + 64 * fighters::frame);
        const Vector3Base speed = {1.5 * scatter(seed), 1.5 * scatter(seed + 1), 1.2 + scatter(seed + 2)};
        blood.push_back({id, player, pos, speed, 0.012 + 0.006 * scatter(seed + 3), 0});
    }
}

// Of the joints that hold a part, the one nearest to where it was hit bears the blow.
int bearer(const Fighter& fighter, int body, const Vector3Base& pos) {
    int nearest = -1;
    double least = 1e9;
    for (int i = 0; i < 20; ++i) {
        const anatomy::Hinge& hinge = anatomy::hinges[i];
        if ((hinge.parent != body && hinge.child != body) || fighter.joints[i].dismembered) continue;
        const Motion& child = fighter.bodies[hinge.child].motion;
        const double away = length(child.pos + child.turn * hinge.childPoint() - pos);
        if (away >= least) continue;
        least = away;
        nearest = i;
    }
    return nearest;
}

void tear(int player, int joint, const Vector3Base& pos) {
    if (joint < 0) return;
    fighters::all[player].joints[joint].dismembered = true;
    spill(player, pos, 25);
}

void strain(int player, int id, double force, const Vector3Base& pos) {
    if (id < 0) return;
    const GameRules& rules = fighters::rules;
    Joint& joint = fighters::all[player].joints[id];
    joint.bruise = std::min(1.0, joint.bruise + force / 1000);
    joint.fractured |= rules.fracture && force > rules.fracturethreshold;
    if (rules.dismemberment && force > rules.dismemberthreshold) tear(player, id, pos);
}

// What a blow scores: its damage, or one point where the mod counts those that are hard enough.
double worth(double force) {
    const double damage = force * painOf;
    const int threshold = fighters::rules.pointthreshold;
    return threshold ? damage >= threshold : damage;
}

void hurt(int player, int body, double force, const Vector3Base& pos) {
    if (force <= 0) return;
    Fighter& fighter = fighters::all[player];
    const double damage = force * painOf;
    const int joint = bearer(fighter, body, pos);
    fighters::blows.push_back({fighters::frame, player, body, joint, damage, force});
    fighter.injury += damage;
    fighter.bodies[body].bruise = std::min(1.0, fighter.bodies[body].bruise + force / 1000);
    if (force > 50) spill(player, pos, static_cast<int>(force / 25));
    strain(player, joint, force, pos);
}

// A blow hurts while it passes. Parts that stay jammed together after that only push, until they have come apart.
bool isBlow(const Touch& touch, bool isHard) {
    const int now = fighters::frame;
    const auto same = [&](const Clash& clash) { return clash.first == touch.first && clash.second == touch.second; };
    const auto known = std::ranges::find_if(fighters::clashes, same);
    if (known == fighters::clashes.end()) {
        if (isHard) fighters::clashes.push_back({touch.first, touch.second, now, now});
        return isHard;
    }
    known->last = now;
    return isHard && now - known->begun < blowLasts;
}
}

void blows::strike(const Touch& touch) {
    auto& all = fighters::all;
    const int first = touch.first / 21, second = touch.second / 21, count = static_cast<int>(all.size());
    if (first < count && second >= count && fighters::objects[touch.second - 21 * count].isDeadly())
        return tear(first, bearer(all[first], touch.first % 21, touch.pos), touch.pos);
    const double speed = touch.firstSpeed + touch.secondSpeed, force = touch.force * forceOf;
    if (first >= count || second >= count || !isBlow(touch, force >= mildest && speed >= slowest)) return;

    // Who comes faster hurts the other more.
    const double toFirst = force * touch.secondSpeed / speed, toSecond = force * touch.firstSpeed / speed;
    hurt(first, touch.first % 21, toFirst, touch.pos);
    hurt(second, touch.second % 21, toSecond, touch.pos);
    const bool others = fighters::rules.damage <= 1, own = fighters::rules.damage >= 1;
    all[first].score += others * worth(toSecond) + own * worth(toFirst);
    all[second].score += others * worth(toFirst) + own * worth(toSecond);
}

void blows::part() {
    std::erase_if(fighters::clashes, [](const Clash& clash) { return fighters::frame - clash.last >= apart; });
}

void blows::bleed() {
    for (Drop& drop : fighters::blood) {
        drop.age += 0.01;
        if (drop.pos.z <= drop.radius) {
            drop.velocity = {};
            continue;
        }
        drop.velocity = drop.velocity + fighters::gravity * 0.01;
        drop.pos = drop.pos + drop.velocity * 0.01;
        drop.pos.z = std::max(drop.pos.z, drop.radius);
    }
    std::erase_if(fighters::blood, [](const Drop& drop) { return drop.age > dropsLast; });
}
