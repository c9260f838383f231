#include "engine/draw.h"
#include "engine/options.h"
#include "standin/fight/appearance.h"
#include "standin/fight/fighters.h"
#include "standin/picture/arena.h"
#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

using namespace space;

// What blows leave behind: blood in the air and on the floor, and the lines that a comic would draw.

namespace {

Color bloodOf(int player) {
    const int own = looks::all[size_t(player)].blood;
    return get_color_rgba(own ? own : COLORS::BLOOD);
}

// ---- In the air

enum { CLASSIC = 1, MODERN }; // the option "blood"
enum { DROPS, FINE, COARSE }; // the option "fluid"

void addDrop(Drawings& drawings, const Drop& drop) {
    constexpr double exposure = 0.02; // seconds, for which a modern drop is seen on its way
    const Vector3Base way = get_option("blood") >= MODERN ? drop.velocity * exposure : Vector3Base{};
    add(drawings, rod(drop.pos - way * 0.5, drop.pos + way * 0.5, drop.radius), bloodOf(drop.player));
}

// Each hangs together with the nearest one that left the same wound, by a thread that grows thin as they part.
void addThreads(Drawings& drawings, int pieces) {
    constexpr double longest = 0.16;
    const auto& all = fighters::blood;
    for (auto drop = all.begin(); drop != all.end(); ++drop) {
        const auto apart = [&](const Drop& other) {
            return other.player == drop->player && other.age == drop->age ? length(other.pos - drop->pos) : longest;
        };
        const auto nearest = std::ranges::min_element(all.begin(), drop, {}, apart);
        if (nearest == drop || apart(*nearest) >= longest) continue;
        const double left = 1 - apart(*nearest) / longest, radius = std::min(drop->radius, nearest->radius);
        const Vector3Base way = nearest->pos - drop->pos;
        for (double i = 0; i < pieces; ++i) {
            const double middle = (i + 0.5) / pieces, waist = 1 - (1 - left) * 4 * middle * (1 - middle);
            add(drawings,
                rod(drop->pos + way * (i / pieces), drop->pos + way * ((i + 1) / pieces),
                    std::max(radius * waist, 0.002)),
                bloodOf(drop->player));
        }
    }
}

// ---- On the floor

struct Stain {
    int frame, player;
    Vector3Base pos;
    double radius;
};
std::vector<Stain> stains;
int stainedIn = 0; // the last frame

void stain(const Drop& drop) {
    constexpr size_t most = 400;
    const auto isThere = [&](const Stain& stain) { return stain.pos == drop.pos; };
    if (std::ranges::any_of(stains, isThere)) return;
    if (stains.size() == most) stains.erase(stains.begin());
    stains.push_back({fighters::frame, drop.player, drop.pos, drop.radius});
}

void addStains(Drawings& drawings) {
    constexpr double spreading = 30, widest = 4; // frames; times the drop's own size
    for (const Stain& stain : stains) {
        const double spread = std::min((fighters::frame - stain.frame) / spreading, 1.);
        Drawing drawing = {.mesh = Mesh::DISK};
        place(drawing.shape, {stain.pos.x, stain.pos.y, 0.003}, {.r0 = 0, .r4 = 360, .r8 = 0},
              {0, stain.radius * (1.5 + (widest - 1.5) * spread), 0}, 0);
        add(drawings, drawing, faint(bloodOf(stain.player), 0.85 - 0.2 * spread));
    }
}
}

void arena::bleed(Drawings& drawings) {
    const bool shaders = get_option("shaders"), stay = shaders && get_option("bloodstains");
    if (std::exchange(stainedIn, fighters::frame) > fighters::frame) // rewound, or another fight
        std::erase_if(stains, [](const Stain& stain) { return stain.frame > fighters::frame; });
    if (!get_option("blood")) return;
    const int fluid = shaders ? get_option("fluid") : DROPS;
    for (const Drop& drop : fighters::blood) {
        if (drop.pos.z <= drop.radius) {
            if (stay) stain(drop);
            continue;
        }
        addDrop(drawings, drop);
    }
    if (fluid) addThreads(drawings, fluid == FINE ? 5 : 1);
    if (stay) addStains(drawings);
}

// They stand before what was hit, and fly apart.
void arena::addComicLines(Drawings& drawings) {
    constexpr int lasts = 20, rays = 12;
    constexpr double weakest = 60;
    if (!isDressed() || !get_option("comicfx")) return;
    const camera::Axes view = camera::axes(camera::view);
    for (auto blow = fighters::blows.rbegin(); blow != fighters::blows.rend(); ++blow) {
        const int age = fighters::frame - blow->frame;
        if (age > lasts) break;
        if (age < 0 || blow->force < weakest || !isShown(blow->player)) continue;
        const Vector3Base hit = fighters::all[size_t(blow->player)].bodies[size_t(blow->body)].pos;
        const Vector3Base middle = hit - view.forward * 0.5;
        const double left = 1 - double(age) / lasts, size = std::min(blow->force / 250, 1.);
        for (int ray = 0; ray < rays; ++ray) {
            const double angle = (ray + 0.3 * (blow->frame % 7)) * 2 * std::numbers::pi / rays;
            const Vector3Base way = view.right * std::cos(angle) + view.up * std::sin(angle);
            const double from = 0.1 + 0.25 * (1 - left), length = (ray % 2 ? 0.1 : 0.2) * (0.6 + size) * left;
            const Vector3Base start = middle + way * from, end = middle + way * (from + length);
            add(drawings, line(start, end, (ray % 2 ? 4 : 9) * (0.6 + size)),
                ray % 2 ? Color{0.1, 0.08, 0.1, left} : Color{0.98, 0.75, 0.1, left});
        }
    }
}
