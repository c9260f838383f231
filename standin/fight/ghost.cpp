#include "standin/fight/ghost.h"
#include "standin/fight/course.h"
#include "standin/journal.h"
#include <algorithm>
#include <utility>

namespace {
std::vector<fighters::Moment> foreseen;
fighters::Moment seenFrom;
int seenGame = -1; // whose rules it shows

bool sameBody(const Body& a, const Body& b) { return a.motion == b.motion && a.sides == b.sides; }
bool sameObject(const Object& a, const Object& b) {
    return sameBody(a.body, b.body) && a.mass == b.mass && a.bounce == b.bounce && a.flag == b.flag;
}
bool sameJoint(const Joint& a, const Joint& b) {
    return a.state == b.state && a.dismembered == b.dismembered && a.fractured == b.fractured;
}
bool isStill(const Fighter& a, const Fighter& b) {
    return a.grips == b.grips && std::ranges::equal(a.joints, b.joints, sameJoint) &&
           std::ranges::equal(a.bodies, b.bodies, sameBody);
}

BodyGhostData ghostOf(const Body& body) {
    const space::Turn& turn = body.motion.turn;
    return {body.shape, body.sides, body.pos, {turn.w, turn.x, turn.y, turn.z}};
}
}

const std::vector<fighters::Moment>& ghost::ahead(int frames) {
    const bool still = std::exchange(seenGame, match::games) == match::games && fighters::frame == seenFrom.frame &&
                       std::ranges::equal(fighters::all, seenFrom.all, isStill) &&
                       std::ranges::equal(fighters::objects, seenFrom.objects, sameObject);
    if (still && frames == int(foreseen.size())) return foreseen;
    seenFrom = fighters::moment();
    const std::vector<Blow> blows = fighters::blows;
    foreseen.clear();
    for (int i = 0; i < frames; ++i) {
        fighters::step();
        foreseen.push_back(fighters::moment());
    }
    fighters::restore(seenFrom);
    fighters::blows = blows;
    return foreseen;
}

int get_ghost() { return ghost::mode; }
void set_ghost(int mode) {
    journal::call("set_ghost", mode);
    ghost::mode = std::clamp(mode, int(GhostMode::GHOST_NONE), int(GhostMode::GHOST_BOTH));
}

GhostFrameCache get_ghost_cache(int frame) {
    GhostFrameCache cache;
    if (frame < 0 || frame >= int(foreseen.size())) return cache;
    for (const Fighter& fighter : foreseen[frame].all) {
        PlayerGhostCache& player = cache.players.emplace_back();
        for (const Body& body : fighter.bodies) player.bodies.push_back(ghostOf(body));
        for (const Joint& joint : fighter.joints)
            player.joints.push_back({ODEBodyShapeType::BODY_SPHERE, {joint.radius, 0, 0}, joint.pos});
    }
    for (const Object& object : foreseen[frame].objects) cache.envs.push_back(ghostOf(object.body));
    return cache;
}
