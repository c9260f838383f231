#include "standin/fight/match.h"
#include "engine/hooks.h"
#include "standin/frame.h"
#include "tests/game.h"

namespace {

struct MatchTest : Game {
    std::vector<std::string> events;
    void SetUp() override {
        match::begin();
        for (const char* event : {"leave_game", "match_begin", "new_game", "enter_freeze", "exit_freeze", "end_game"})
            add_hook(event, "test", [this, event] { events.emplace_back(event); });
    }
    std::vector<std::string> passed() { return std::exchange(events, {}); }
    void frames(int count) {
        while (count--) match::advance();
    }
    void space() { match::keyAction(' '); }
};
using Events = std::vector<std::string>;

TEST_F(MatchTest, aTurnRunsForItsLengthAndFreezesAgain) {
    set_gamerule("turnframes", "10,20");
    start_new_game();
    EXPECT_EQ(passed(), (Events{"leave_game", "match_begin", "new_game", "enter_freeze"}));
    frames(5);
    EXPECT_EQ(match::world.match_frame, 0);
    for (const int end : {10, 30, 50}) {
        space();
        EXPECT_EQ(passed(), Events{"exit_freeze"});
        frames(40);
        EXPECT_EQ(match::world.match_frame, end);
        EXPECT_EQ(passed(), Events{"enter_freeze"});
    }
    EXPECT_EQ(get_world_state().match_turn, 3);
}

TEST_F(MatchTest, theNextGameFollowsTheEnd) {
    run_frames(490);
    frames(490);
    space();
    frames(10);
    EXPECT_EQ(match::world.match_frame, 500);
    EXPECT_EQ(events.back(), "end_game");
    frames(97);
    EXPECT_EQ(match::world.match_frame, 597);
    EXPECT_EQ(events.back(), "end_game");
    frames(1);
    EXPECT_EQ(match::world.match_frame, 0);
    EXPECT_EQ(events.back(), "enter_freeze");
}
}
