#include "client/scripts/internal.h"
#include "engine/hooks.h"
#include "engine/world.h"
#include "standin/fight/fighters.h"
#include "tests/game.h"
#include <algorithm>
#include <array>

namespace {

struct Scripts : Game {
    Scripts() { fighters::place({}); }
};

// Whatever it tried when tori got hurt becomes its habit, joint by joint.
TEST_F(Scripts, UkeBotLearnsFromEachJointThatItChanged) {
    ShelfScripts::ukebot();
    const auto habits = [](double hurt) {
        std::array<int, 20> moved{};
        for (int turn = 0; turn < 500; ++turn) {
            fighters::all[0].injury += hurt;
            call_hook("enter_freeze");
            for (int joint = 0; joint < 20; ++joint)
                moved[joint] += get_joint_info(1, joint).state != JOINT_STATE::HOLD;
        }
        return std::ranges::count_if(moved, [](int turns) { return turns > 250; });
    };
    clocks::seed(1);
    EXPECT_EQ(habits(4), 0); // 2000 in all is no success yet
    habits(500);
    EXPECT_GT(habits(0), 5);
}
}
