#include "client/base/helpers.h"
#include "client/tutorials/tutorials.h"
#include "engine/clock.h"
#include "engine/game.h"
#include "engine/world.h"
#include <cmath>

// What the lesson of comebacks and its practice share: whenever tori scores, Uke is somewhere else.

namespace {

// All of him, to a place at least that far from tori on both axes.
void moveUkeAway(double distance) {
    const Vector3Base from = get_body_info(tori, BODYPARTS::STOMACH).pos,
                      old = get_body_info(uke, BODYPARTS::STOMACH).pos;
    const auto draw = [distance](double near, double middle) {
        const double whole = std::floor(2000 * distance + 1), least = 0.8 * distance;
        for (int tries = 0; tries < 1000; ++tries) {
            const double at = (std::floor(random_number() * whole) - 1000 * distance) / 1000 + middle;
            if (std::abs(at - near) >= least) return at;
        }
        return near + least; // tori is too far off to be missed
    };
    const double x = draw(from.x, 1) - old.x, y = draw(from.y, -0.1) - old.y;
    for (int body = BODYPARTS::HEAD; body <= BODYPARTS::L_FOOT; ++body) {
        const Vector3Base pos = get_body_info(uke, body).pos;
        set_body_pos(uke, body, pos.x + x, pos.y + y, pos.z);
    }
    set_joint_state(uke, JOINTS::NECK, JOINT_STATE::HOLD);
}
}

void Comeback::start(const std::string& mod) {
    const ComebackSettings& s = COMEBACK_SETTINGS;
    const std::string rules[] = {"numplayers " + num(s.numplayers), "matchframes " + num(s.matchframes),
                                 "turnframes " + num(s.turnframes), "gravity 0.00 0.00 " + num(s.gravity)};
    runCmd("loadmod " + mod, false, CMD_ECHO_FORCE_DISABLED);
    for (const std::string& rule : rules) runCmd("set " + rule, false, CMD_ECHO_FORCE_DISABLED);
    start_new_game();
}

void Comeback::reset() {
    COMEBACK_LAST_SCORE = COMEBACK_SCORE = 0;
    COMEBACK_DISPLACE = 2;
}

void Comeback::setStartPose() {
    using namespace JOINTS;
    for (const int joint : {R_HIP, L_HIP, R_GLUTE, L_GLUTE, R_SHOULDER, L_SHOULDER, ABS})
        set_joint_state(uke, joint, JOINT_STATE::BACK, true);
    for (const int joint : {R_PECS, L_PECS, R_ELBOW, L_ELBOW}) set_joint_state(uke, joint, JOINT_STATE::FORWARD, true);
}

void Comeback::follow(int first) {
    const double score = std::ceil(get_score(tori));
    if (std::exchange(COMEBACK_LAST_SCORE, score) == score) return;
    const WorldState world = get_world_state();
    if (world.winner != WorldStateWinner::NONE || world.replay_mode || world.match_frame < first) return;
    moveUkeAway(COMEBACK_DISPLACE);
    ++COMEBACK_SCORE;
    if (COMEBACK_DISPLACE < 6) COMEBACK_DISPLACE += 0.5;
}

std::vector<Comeback::Setting> Comeback::settings(const std::string& word) {
    return {{"matchframes",
             &ComebackSettings::matchframes,
             {{2000, "2000"}, {4000, "4000"}, {8000, "8000"}, {endless, word.empty() ? num(endless) : word}}},
            {"turnframes", &ComebackSettings::turnframes, {{30, "30"}, {50, "50"}, {70, "70"}}},
            {"gravity", &ComebackSettings::gravity, {{-9.87, "-9.87"}, {-20, "-20"}, {-30, "-30"}}}};
}
