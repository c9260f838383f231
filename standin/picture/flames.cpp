#include "engine/clock.h"
#include "engine/options.h"
#include "standin/fight/appearance.h"
#include "standin/fight/fighters.h"
#include "standin/picture/arena.h"
#include <algorithm>
#include <cmath>
#include <random>

using namespace space;

// Flames: tongues of fire that rise from a part of a fighter's body. They burn at the clock's speed, also while a turn
// is planned.

namespace {

using namespace FlameSettingId;

struct Spark {
    Vector3Base pos, way;
    double age = 0, life = 1, size = 0, lastSize = 0;
    Color color, last;
};
struct Fire {
    std::vector<Spark> sparks;
    double due = 0; // that are to be born
    Vector3Base at; // where it burnt in the last frame
};
std::array<std::array<Fire, 5>, 4> fires;
double burntUntil = 0;

double random(double spread = 1) { // to either side
    static std::minstd_rand generator;
    return std::uniform_real_distribution<double>(-1, 1)(generator) * spread;
}

struct Burning {
    const Flame& flame;
    const Fighter& fighter;

    double part(int setting) const { return flame.settings[size_t(setting)] / 100.0; }
    bool is(int setting) const { return flame.settings[size_t(setting)] == 1; }
    Vector3Base vector(int x) const { return {part(x), part(x + 1), part(x + 2)}; }
    Vector3Base placeOf(int setting) const {
        const int body = std::clamp(flame.settings[size_t(setting)], 0, int(fighter.bodies.size()) - 1);
        return fighter.bodies[size_t(body)].pos;
    }
    Color color(int from, int spread) const {
        const auto channel = [&](int id, double by) {
            return std::clamp((flame.settings[size_t(id)] + by) / 255.0, 0.0, 1.0);
        };
        const double by = flame.settings[size_t(spread)];
        return {channel(from, random(by)), channel(from + 1, random(by)), channel(from + 2, random(by)),
                channel(from + 3, 0)};
    }

    Spark spark(const Vector3Base& at) const {
        const Vector3Base wide = vector(FLAME_RANDOM_DISPLACE_X) * (1 + random(part(FLAME_RANDOM_DISPLACE_RANDOM)));
        const double stray = 0.15 + part(FLAME_VELOCITY_RANDOM);
        Spark s;
        s.pos = at + Vector3Base{random(0.05 + wide.x), random(0.05 + wide.y), random(0.05 + wide.z)};
        s.way = vector(FLAME_VELOCITY_X) * 2 + Vector3Base{random(stray), random(stray), random(stray)};
        s.life = std::max(0.1, 1.5 * part(FLAME_AGE_LIMIT) * (1 + random(std::min(part(FLAME_AGE_SIGMA), 0.9))));
        s.age = std::min(part(FLAME_AGE_START), 0.9) * s.life;
        s.size = 0.25 * part(FLAME_SIZE) * (1 + random(part(FLAME_SIZE_RANDOM)));
        const double last = 0.25 * part(FLAME_TARGET_SIZE) * (1 + random(part(FLAME_TARGET_SIZE_RANDOM)));
        s.lastSize = s.size + (last - s.size) * std::min(1.0, 2 * part(FLAME_TARGET_SIZE_SCALE));
        s.color = color(FLAME_COLOR_R, FLAME_COLOR_RANDOM);
        s.last = color(FLAME_TARGET_COLOR_R, FLAME_TARGET_COLOR_RANDOM);
        return s;
    }

    void push(Spark& s, double time, const Vector3Base& at, const Vector3Base& moved) const {
        s.way = s.way + vector(FLAME_GRAVITY_X) * (8 * time);
        if (is(FLAME_GRAVITATE)) s.way = s.way + (at - s.pos) * (10 * part(FLAME_GRAVITATE_MAGNITUDE) * time);
        if (is(FLAME_ORBIT)) { // around an upright axis through that part
            const Vector3Base from = s.pos - placeOf(FLAME_ORBIT_BODYPART);
            s.way = s.way + Vector3Base{-from.y, from.x, 0} * (20 * part(FLAME_ORBIT_MAGNITUDE) * time);
        }
        if (is(FLAME_FOLLOW)) s.pos = s.pos + moved * part(FLAME_FOLLOW_MAGNITUDE);
        s.way = s.way * std::exp(-(1.2 - part(FLAME_DAMPING)) * 3 * time);
        s.pos = s.pos + s.way * time;
        s.age += time;
    }
    bool isOut(const Spark& s) const {
        const bool isSunk = is(FLAME_SINK_BODY) &&
                            length(s.pos - placeOf(FLAME_SINK_BODY_BODYPART)) < part(FLAME_SINK_BODY_RADIUS) * 0.5;
        return s.age >= s.life || isSunk || (is(FLAME_SINK) && s.pos.z < 0);
    }
};

void burn(Fire& fire, const Burning& burning, double time) {
    constexpr size_t most = 150;
    const Vector3Base at = burning.placeOf(FLAME_BODYPART), moved = at - std::exchange(fire.at, at);
    for (Spark& spark : fire.sparks) burning.push(spark, time, at, moved);
    std::erase_if(fire.sparks, [&](const Spark& spark) { return burning.isOut(spark); });
    const double amount = burning.part(FLAME_EMIT_AMOUNT) * (0.5 + 2.5 * burning.part(FLAME_EMIT_SCALE));
    for (fire.due = std::min(fire.due + 200 * amount * time, 50.0); fire.due >= 1; --fire.due)
        if (fire.sparks.size() < most) fire.sparks.push_back(burning.spark(at));
}

void addSpark(Drawings& drawings, const Spark& s, double colorSpeed) {
    const double age = s.age / s.life, turned = std::min(1.0, age * colorSpeed),
                 size = (s.size + (s.lastSize - s.size) * age) * (1 - 0.5 * age);
    const auto mix = [&](double from, double to) { return from + (to - from) * turned; };
    const Color color = {mix(s.color.r, s.last.r), mix(s.color.g, s.last.g), mix(s.color.b, s.last.b),
                         mix(s.color.a, s.last.a) * (1 - age * age)};
    if (size <= 0.001 || color.a <= 0.01) return;
    const double speed = length(s.way), tall = 1.4 + std::min(speed, 1.5);
    const Vector3Base way = speed > 0.01 ? s.way * (1 / speed) : Vector3Base{0, 0, 1};
    Drawing drawing = {.mesh = Mesh::GLOW};
    place(drawing.shape, s.pos, {.r0 = way.x, .r4 = way.y, .r8 = way.z}, {3 * size, 3 * size * tall, 0}, 0);
    add(drawings, drawing, color);
}
}

// The player may have it run with the fight: slowly where a replay does, and not at all where it stands.
double arena::clock() {
    constexpr double aSecond = 60; // in frames of the fight
    static double time = 0, lastClock = 0;
    static int lastMoment = 0;
    const double now = clock_real(), passed = now - std::exchange(lastClock, now);
    const int frames = std::abs(fighters::frame - std::exchange(lastMoment, fighters::frame));
    return time += get_option("effectsvariablespeed") ? std::min(frames, 6) / aSecond : passed;
}

void arena::burn(Drawings& drawings) {
    const double now = clock(), time = std::clamp(now - std::exchange(burntUntil, now), 0.0, 0.1);
    for (int player = 0; player < int(fighters::all.size()); ++player) {
        if (!isWorn(player, "particles")) continue;
        for (size_t slot = 0; slot < fires[size_t(player)].size(); ++slot) {
            const Flame& flame = looks::all[size_t(player)].flames[slot];
            Fire& fire = fires[size_t(player)][slot];
            const Burning burning{flame, fighters::all[size_t(player)]};
            if (looks::flamesPlay) ::burn(fire, burning, time * (0.4 + burning.part(FLAME_TIMESTEP)));
            if (!isShown(player)) continue;
            for (const Spark& spark : fire.sparks)
                addSpark(drawings, spark, 3 * burning.part(FLAME_TARGET_COLOR_SCALE));
        }
    }
}
