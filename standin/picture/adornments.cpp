#include "client/base/text.h"
#include "engine/draw.h"
#include "engine/options.h"
#include "standin/fight/anatomy.h"
#include "standin/fight/appearance.h"
#include "standin/fight/fighters.h"
#include "standin/fight/match.h"
#include "standin/picture/arena.h"
#include "standin/picture/models.h"
#include "standin/service/account.h"
#include <algorithm>
#include <cmath>
#include <deque>

using namespace space;

namespace {

// Models.

int slotOf(int player, const WornModel& worn) { return arena::isWorn(player, "obj") ? models::ofGame(worn.file) : -1; }

Vector3Base sizeOf(const Body& body) {
    const Vector3Base& s = body.sides;
    if (body.shape == ODEBodyShapeType::BODY_BOX) return s;
    return {s.x, s.x, body.shape == ODEBodyShapeType::BODY_SPHERE ? s.x : 2 * s.x + s.y};
}

void placeModel(Shape& shape, const Fighter& fighter, int at, bool dynamic) {
    constexpr double usual = 1.44; // of a model that doesn't follow the size of what it sits on
    const auto sized = [&](const Vector3Base& own) { return dynamic ? own * 2 : Vector3Base{usual, usual, usual}; };
    if (at < Look::firstJoint) {
        const Body& body = fighter.bodies[size_t(at)];
        return place(shape, body.pos, body.rot, sized(sizeOf(body)), 0);
    }
    if (at < Look::firstOnFloor) {
        const size_t id = size_t(at - Look::firstJoint);
        const Joint& joint = fighter.joints[id];
        const MatrixMV& rot = fighter.bodies[size_t(anatomy::hinges[id].child)].rot;
        return place(shape, joint.pos, rot, sized({joint.radius, joint.radius, joint.radius}), 0);
    }
    // On the floor below him, turned as he is.
    const Body& groin = fighter.bodies[BODYPARTS::GROIN];
    const double across = std::hypot(groin.rot.r0, groin.rot.r4);
    const double cosine = across > 0 ? groin.rot.r0 / across : 1, sine = across > 0 ? groin.rot.r4 / across : 0;
    const MatrixMV rot = {.r0 = cosine, .r1 = -sine, .r4 = sine, .r5 = cosine};
    place(shape, {groin.pos.x, groin.pos.y, 0}, rot, {usual, usual, usual}, 0);
}

// Those on joints may hide what state these are in, so the player can make them fainter.
double opacityOf(int at, const WornModel& worn) {
    const bool isOnJoint = at >= Look::firstJoint && at < Look::firstOnFloor;
    return worn.alpha / 255.0 * (isOnJoint ? std::clamp(get_option("jointobjopacity") / 100.0, 0., 1.) : 1);
}

// Hair. Each strand grows out of the head, so many degrees from its top to the left and the front, and soon bends
// backwards by its angle. Lengths are fiftieths of the head's width.

void addStrand(Drawings& drawings, const Body& head, const HairSettings& strand, int color) {
    enum { ENABLE = 1, X = 3, Y, ANGLE, SEGMENTS, START_RADIUS = 8, END_RADIUS, LENGTH, COLOR = 13 };
    if (strand[ENABLE] != 1 || strand[LENGTH] <= 0) return;
    const int most = get_option("hairquality") ? 50 : 4, segments = std::clamp(strand[SEGMENTS], 1, most);
    const double size = head.sides.x, unit = size * 2 / 50, step = std::min(strand[LENGTH], 500) * unit / segments;
    const Turn root = fromMatrix(head.rot) * about({0, 1, 0}, strand[X]) * about({1, 0, 0}, strand[Y]);
    Vector3Base from = root * Vector3Base{0, 0, size * 0.95}; // from the head's middle
    for (int i = 0; i < segments; ++i) {
        const double share = (i + 0.5) / segments, bent = strand[ANGLE] * std::min(1.0, share * 3);
        const double radius = (strand[START_RADIUS] + (strand[END_RADIUS] - strand[START_RADIUS]) * share) * unit;
        Vector3Base to = from + root * about({1, 0, 0}, -bent) * Vector3Base{0, 0, step};
        if (const double away = length(to); away < size) to = to * (size / std::max(away, 1e-6)); // it lies on the head
        add(drawings, rod(head.pos + from, head.pos + to, std::clamp(radius, 0.001, 0.1)),
            faint(paletteOr(color ? color : strand[COLOR], {0.15, 0.11, 0.1}), 1));
        from = to;
    }
}

// Trails: where hands and feet were in the frames before this one.

constexpr std::array limbs = {BODYPARTS::L_HAND, BODYPARTS::R_HAND, BODYPARTS::L_FOOT, BODYPARTS::R_FOOT};
struct Past {
    int frame = 0;
    std::deque<std::array<Vector3Base, limbs.size()>> places; // the latest first
};
std::array<Past, 4> pasts;

void trace(Past& past, const Fighter& fighter) {
    constexpr size_t longest = 40;
    const int passed = fighters::frame - std::exchange(past.frame, fighters::frame);
    if (passed < 0 || passed > 10) past.places.clear(); // another moment of the fight
    if (passed == 0 && !past.places.empty()) return;
    auto& now = past.places.emplace_front();
    for (size_t i = 0; i < limbs.size(); ++i) now[i] = fighter.bodies[size_t(limbs[i])].pos;
    if (past.places.size() > longest) past.places.pop_back();
}

void addTrail(Drawings& drawings, const Vector3Base& from, const Vector3Base& to, const Color& color, double left) {
    add(drawings, line(from, to, 14 * left), faint(color, color.a * left * 0.7));
}

void addTrails(Drawings& drawings, const Past& past, const Look& look) {
    for (size_t limb = 0; limb < limbs.size(); ++limb)
        if (const auto& color = look.trails[limb])
            for (size_t i = 1; i < past.places.size(); ++i)
                addTrail(drawings, past.places[i - 1][limb], past.places[i][limb], *color,
                         1 - double(i) / double(past.places.size()));
    for (const TrailPiece& piece : look.trailPieces)
        addTrail(drawings, piece.from, piece.to, look.trails[size_t(piece.limb)].value_or(Color{}), 1);
}
}

// The option "effects" may keep all that players wear to replays, or away.
bool arena::isDressed() {
    enum { NOWHERE, IN_REPLAYS };
    const int where = get_option("effects");
    return where == IN_REPLAYS ? match::world.replay_mode != 0 : where != NOWHERE;
}
bool arena::isWorn(int player, std::string_view option) {
    constexpr int onlyMine = 2;
    const std::string &name = fighters::all[size_t(player)].name, &mine = account::known.nick;
    const bool isMine = mine.empty() ? player == 0 : lower(name) == lower(mine);
    const int whose = get_option(option);
    return isDressed() && whose && (whose != onlyMine || isMine);
}

void arena::addModels(Drawings& drawings, int player, const Fighter& fighter) {
    for (const auto& [at, worn] : looks::all[size_t(player)].models) {
        const int slot = slotOf(player, worn);
        const double opacity = opacityOf(at, worn);
        if (slot < 0 || opacity <= 0) continue;
        Drawing drawing = {.mesh = Mesh::MODEL + slot};
        placeModel(drawing.shape, fighter, at, worn.dynamic);
        add(drawings, drawing, faint(paletteOr(worn.color, {}), opacity));
    }
}

bool arena::isReplaced(int player, int place) {
    const auto& worn = looks::all[size_t(player)].models;
    const auto model = worn.find(place);
    return model != worn.end() && model->second.partless && slotOf(player, model->second) >= 0;
}

void arena::adorn(Drawings& drawings, int player) {
    const Fighter& fighter = fighters::all[size_t(player)];
    const Look& look = looks::all[size_t(player)];
    addModels(drawings, player, fighter);
    if (isWorn(player, "hair"))
        for (const HairSettings& strand : look.hair)
            addStrand(drawings, fighter.bodies[BODYPARTS::HEAD], strand, look.hairColor);
    trace(pasts[size_t(player)], fighter);
    if (isWorn(player, "trails")) addTrails(drawings, pasts[size_t(player)], look);
}
