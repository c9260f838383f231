#include "client/events/opener.h"
#include "standin/fight/fighters.h"
#include "standin/fight/match.h"
#include "tests/game.h"

using namespace EventScripts;

namespace {

struct Events : Game {
    Events() {
        match::begin();
        Tutorials::loadOverlay();
    }
    static void tear(std::initializer_list<int> joints) {
        for (const int joint : joints) fighters::pins[uke].torn[joint] = true;
    }
    static void injure(double injury) { fighters::pins[uke].injury = injury; }
    static void place(double height) {
        fighters::Pins& pins = fighters::pins[uke];
        pins.bodies.fill(Vector3Base{0, 0, height});
        for (int joint = 0; joint < 20; ++joint) pins.joints[joint] = {0, 0, height + get_joint_radius(uke, joint)};
    }
    static void hurry(double speed) { fighters::pins[tori].speeds[BODYPARTS::L_HAND] = Vector3Base{0, speed, 0}; }
};

TEST_F(Events, OpenersTellFinishedRunsFromOthers) {
    using namespace JOINTS;
    const struct {
        const char* name;
        void (*unfinished)();
        void (*finished)();
        int frames = 1;
    } runs[] = {
        {"openerchallenge", [] { tear({LUMBAR}); }, [] { tear({NECK}); }},
        {"openerch2", [] { tear({NECK}); }, [] { tear({L_KNEE}); }},
        {"openerch3", [] { injure(100'000.4); }, [] { injure(100'000.5); }},
        {"openerch4", [] { place(14.995); }, [] { place(15); }},
        {"openerch5", [] { place(0.345); }, [] { place(0.355); }, 200},
        {"openerch6",
         [] {
             tear({NECK, ABS});
         },
         [] { tear({R_WRIST}); }},
        {"openerch7", [] { hurry(39.994); }, [] { hurry(39.996); }},
    };
    for (const auto& run : runs) {
        const Opener& opener = *std::ranges::find(openers, std::string_view(run.name), &Opener::name);
        fighters::pins = {};
        start_new_game();
        beginRun();
        Tally tally;
        const auto pass = [&](void (*position)(), int frames) {
            position();
            fighters::show();
            while (frames--) opener.judge(tally);
            return REPLAY_CAN_BE_SUBMITTED;
        };
        EXPECT_FALSE(pass(run.unfinished, 1000)) << run.name;
        EXPECT_FALSE(pass(run.finished, run.frames - 1)) << run.name;
        EXPECT_TRUE(pass(run.finished, 1)) << run.name;
    }
}
}
