#include "engine/appearance.h"
#include "engine/files.h"
#include "engine/hooks.h"
#include "standin/fight/appearance.h"
#include "standin/fight/course.h"
#include "standin/fight/fighters.h"
#include "standin/fight/ghost.h"
#include "standin/service/account.h"
#include "standin/talk/console.h"
#include "tests/game.h"
#include <algorithm>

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

TEST_F(MatchTest, runsFramesThroughTheEndsOfTurns) {
    passed();
    run_frames(0);
    run_frames(-5);
    frames(2);
    EXPECT_EQ(match::world.match_frame, 0);
    run_frames(500);
    EXPECT_EQ(match::world.match_frame, 0);
    frames(12);
    EXPECT_EQ(match::world.match_frame, 12);
    run_frames(13);
    frames(50);
    EXPECT_EQ(match::world.match_frame, 25);
    EXPECT_EQ(passed(), (Events{"exit_freeze", "enter_freeze"}));
    space();
    frames(50);
    EXPECT_EQ(match::world.match_frame, 35);
}

TEST_F(MatchTest, framesPassInTheirOrder) {
    std::vector<int> seen;
    add_hook("enter_frame", "test", [&] {
        seen.push_back(get_world_state().match_frame);
        if (seen.back() == 3) run_frames(2); // a new end, from within
    });
    run_frames(3);
    frames(9);
    EXPECT_EQ(seen, (std::vector<int>{1, 2, 3, 4, 5}));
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

    set_gameover_timelimit(-1);
    run_frames(700);
    frames(800);
    EXPECT_EQ(match::world.match_frame, 700);
    set_gameover_timelimit(4);
    frames(200);
    EXPECT_EQ(match::world.match_frame, 700); // frozen
    unfreeze_game();
    frames(1);
    EXPECT_EQ(match::world.match_frame, 0);
}

TEST_F(MatchTest, whoPlaysAloneGoesOnHimself) {
    launch.service = true;
    set_gameover(GAMEOVER_TYPE::END_SCORE, 1);
    unfreeze_game();
    frames(20);
    space();
    EXPECT_EQ(match::world.match_frame, 20) << "he may have meant another turn";
    frames(300);
    EXPECT_EQ(match::world.match_frame, match::afterwards);
    EXPECT_TRUE(match::isOver());
    space();
    EXPECT_EQ(match::world.match_frame, 0);
    EXPECT_FALSE(match::isOver());
}

TEST_F(MatchTest, freezingInTheMiddleOfATurn) {
    unfreeze_game(); // nothing is under way
    frames(3);
    space();
    frames(4);
    freeze_game();
    frames(3);
    EXPECT_EQ(match::world.match_frame, 4);
    EXPECT_EQ(is_game_frozen(), 1);
    unfreeze_game();
    frames(30);
    EXPECT_EQ(match::world.match_frame, 10);
    step_game(true);
    frames(30);
    EXPECT_EQ(match::world.match_frame, 11);
}

TEST_F(MatchTest, whatHandlersDoToTheGameStands) {
    int games = 0;
    add_hook("new_game", "restart", [&] {
        if (++games == 1) start_new_game();
    });
    add_hook("leave_game", "refuse", [] { return 1; });
    match::loadMod("classic");
    EXPECT_EQ(games, 2);
    add_hook("enter_frame", "again", [] {
        if (get_world_state().match_frame == 5) rewind_replay();
    });
    run_frames(8);
    frames(6);
    EXPECT_EQ(get_world_state().replay_mode, 1);
    EXPECT_EQ(match::world.match_frame, 1);
}

TEST_F(MatchTest, editingARewoundFightTellsTheClient) {
    run_frames(20);
    frames(20);
    passed();
    rewind_replay();
    EXPECT_EQ(passed(), Events{"leave_game"});
    frames(7);
    int mode = -1;
    add_hook("enter_freeze", "mode", [&] { mode = get_world_state().replay_mode; });
    edit_game();
    EXPECT_EQ(passed(), (Events{"leave_game", "enter_freeze"}));
    EXPECT_EQ(mode, 1);
    EXPECT_EQ(get_world_state().replay_mode, 0);
    edit_game(); // it already is
    EXPECT_EQ(passed(), Events{});
}

TEST_F(MatchTest, thePreviewFollowsTheRules) {
    const auto height = [](const std::vector<Fighter>& all) { return all[0].bodies[BODYPARTS::HEAD].pos.z; };
    for (const char* gravity : {"0 0 -9.82", "0 0 30"}) {
        set_gamerule("gravity", gravity);
        start_new_game();
        const double foreseen = height(ghost::ahead(20).back().all);
        run_frames(20);
        frames(20);
        EXPECT_EQ(height(fighters::all), foreseen) << gravity;
    }
}

TEST_F(MatchTest, theClientMayRefuseASelection) {
    const auto selected = [] {
        const WorldState w = get_world_state();
        return std::vector<int>{w.selected_player, w.selected_joint, w.selected_body};
    };
    match::select(1, 4, -1);
    EXPECT_EQ(selected(), (std::vector<int>{1, 4, -1}));
    add_hook("joint_select", "test", [](int player, int joint) { return player == 1 && joint == 5; });
    match::select(1, 5, -1);
    EXPECT_EQ(selected(), (std::vector<int>{1, 4, -1}));
    match::select(-1, -1, -1);
    EXPECT_EQ(selected(), (std::vector<int>{1, -1, -1}));

    disable_player_select(1);
    EXPECT_EQ(selected()[0], 0);
    match::select(1, 6, -1);
    select_player(1);
    EXPECT_EQ(selected(), (std::vector<int>{0, -1, -1}));
    disable_player_select(0);
    EXPECT_FALSE(players_accept_input());
    disable_player_select(-1);
    select_player(1);
    EXPECT_TRUE(players_accept_input());
    select_player(9);
    EXPECT_EQ(selected()[0], 1);
}

TEST_F(MatchTest, keysChangeTheSelectedFighter) {
    auto& [right, left] = fighters::all[0].grips;
    const auto knee = [] { return fighters::all[0].joints[JOINTS::R_KNEE].state; };
    match::select(0, JOINTS::R_KNEE, BODYPARTS::L_HAND);
    for (const auto& [key, state] : {std::pair('x', JOINT_STATE::RELAX),
                                     {'x', JOINT_STATE::HOLD},
                                     {'z', JOINT_STATE::FORWARD},
                                     {'z', JOINT_STATE::BACK},
                                     {'c', JOINT_STATE::HOLD},
                                     {'c', JOINT_STATE::RELAX}}) {
        match::keyAction(key);
        EXPECT_EQ(knee(), state) << key;
    }
    match::keyAction('l');
    EXPECT_EQ(std::pair(right, left), std::pair(0, 1));
    match::keyAction('v');
    EXPECT_EQ(std::pair(right, left), std::pair(0, 0));
    match::keyAction('v');
    EXPECT_EQ(std::pair(right, left), std::pair(1, 1));
    space();
    match::keyAction('x'); // not while the turn runs
    EXPECT_EQ(knee(), JOINT_STATE::RELAX);
}

TEST_F(MatchTest, whatWasTriedOnComesOffWithTheNextGame) {
    folder::write("custom/ann/item.dat", "FORCOL 0;0 12\n");
    account::known.nick = "Ann";
    call_hook("login");
    set_joint_force_color(0, 7);
    console::run("obj load data/models/store/1.obj 0 0 33 255 0 0 0");
    console::run("objjoint load data/models/store/1.obj 0 20");
    EXPECT_EQ(looks::of(0).models.size(), 1u);
    start_new_game();
    EXPECT_EQ(get_joint_colors(0, 0).force, 12);
    EXPECT_TRUE(looks::of(0).models.empty());
    folder::write("replay/a.rpl", "NEWGAME 0; 10\nBOUT 0; Eve\nBOUT 1; [clan]Ann\n");
    open_replay("a");
    EXPECT_EQ(get_joint_colors(0, 0).force, 0);
    EXPECT_EQ(get_joint_colors(1, 0).force, 12);
}

TEST_F(MatchTest, winnersFollowFromTheRules) {
    struct Case {
        const char *rule, *value;
        double tori, uke;
        int winner, frame;
    };
    const Case cases[] = {{"matchframes", "20", 5, 3, 0, 20},  {"matchframes", "20", 3, 5, 1, 20},
                          {"matchframes", "20", 5, 5, -1, 20}, {"drawwinner", "2", 5, 5, 1, 20},
                          {"winpoint", "100", 99, 100, 1, 1},  {"winpoint", "100", 99, 98, 0, 20},
                          {"numplayers", "1", 5, 0, -1, 20}};
    for (const Case& c : cases) {
        match::next = mods::classic();
        set_gamerule("matchframes", "20");
        set_gamerule(c.rule, c.value);
        start_new_game();
        fighters::all[0].score = c.tori;
        if (fighters::all.size() > 1) fighters::all[1].score = c.uke;
        run_frames(30);
        while (events.back() != "end_game") frames(1);
        EXPECT_EQ(get_world_state().winner, c.winner) << c.rule;
        EXPECT_EQ(match::world.match_frame, c.frame) << c.rule;
    }
}

TEST_F(MatchTest, aModMayCountHardBlowsInPlaceOfDamage) {
    set_gamerule("pointthreshold", "100");
    set_gamerule("engagedistance", "50");
    start_new_game();
    for (Joint& joint : fighters::all[0].joints) joint.state = JOINT_STATE::FORWARD;
    run_frames(100);
    frames(100);
    const auto hard = [](const Blow& blow) { return blow.player == 1 && blow.damage >= 100; };
    const auto count = std::ranges::count_if(fighters::blows, hard);
    EXPECT_GT(count, 0);
    EXPECT_EQ(get_score(0), count);
}

TEST_F(MatchTest, whoFallsOrLeavesTheDojoIsOut) {
    set_gamerule("disqualification", "1");
    set_gamerule("dqtimeout", "5");
    start_new_game();
    for (Joint& joint : fighters::all[1].joints) joint.state = JOINT_STATE::RELAX;
    run_frames(499);
    while (events.back() != "end_game") frames(1);
    EXPECT_EQ(get_world_state().winner, 0);

    set_gamerule("dojosize", "50"); // both begin outside
    set_gamerule("dqflag", "1");
    start_new_game();
    space();
    frames(3);
    EXPECT_GE(get_world_state().winner, 0);
}

TEST_F(MatchTest, rulesAreReadStrictlyAndBear) {
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"matchframes", "1000", "1000"},
        {"matchframes", "0", "1"},
        {"matchframes", "1e8", "1000000"},
        {"matchframes", "12a", "1000000"},
        {"matchframes", "", "1000000"},
        {"numplayers", "900", "4"},
        {"ghostspeed", "57.9", "57"},
        {"turnframes", "10,,20", "10,20"},
        {"turnframes", "10,x", "10,20"},
        {"turnframes", ",", "10,20"},
        {"turnframes", "0,-5", "1,1"},
        {"gravity", "0 0 -15", "0 0 -15"},
        {"gravity", "0 0", "0 0 -15"},
        {"gravity", "0.00 0.00 -1e9", "0.00 0.00 -1000"},
        {"engageplayerpos", "-10,-21,1,0,8,1", "-10,-21,1,0,8,1"},
        {"engageplayerpos", "1,,3", "1,0,3"},
        {"engageplayerpos", "0,0.0,0", ""},
        {"ed", "175", "175"},
        {"flags", "6", "6"},
        {"grip", "1", "1"},
        {"flags", "nan", "2"},
        {"rubbish", "1", ""},
        {"mod", "rubbish", "classic.mvm"}};
    for (const auto& [rule, value, kept] : cases) {
        set_gamerule(rule, value);
        EXPECT_EQ(get_gamerule(rule), kept) << rule << " " << value;
    }
    EXPECT_EQ(get_game_rules().matchframes, 500);
    set_gamerule("turnframes", "1000000");
    start_new_game();
    EXPECT_EQ(get_game_rules().matchframes, 1000000);
    EXPECT_EQ(rulebook::ghostLength(match::rules, 0), 500); // each of its frames costs
    EXPECT_EQ(get_game_rules().dismemberment, 1);
    frames(3);
    space();
    frames(3);
    set_default_rules();
    EXPECT_EQ(get_gamerule("matchframes"), "500");
}

TEST_F(MatchTest, aModAddsToTheClassicOne) {
    folder::write(
        "data/mod/a/hall.mvm",
        "# A hall\r\nturnframes 30 \r\nnonsense 5\n\nenv_obj 1\n    shape box\n    pos 1 2 3\n"
        "    color 1 0 0 1\n    rot 0 0 0\n    sides 1 1 1\n    material steel\n    mass 1\n    flag 8\n#END 1\n");
    for (const char* name : {"a/hall.mvm", "/a/hall", "hall.mvm", "data/mod/a/hall.mvm"}) {
        match::loadMod("classic");
        EXPECT_TRUE(match::loadMod(name)) << name;
        EXPECT_EQ(get_game_rules().mod, "a/hall.mvm");
    }
    EXPECT_EQ(get_game_rules().turnframes, "30");
    EXPECT_EQ(get_game_rules().matchframes, 500);
    EXPECT_EQ(fighters::objects.size(), 1u);
    EXPECT_NE(folder::read("stderr.txt")->find("\"nonsense 5\" is no rule"), std::string::npos);
    passed();
    for (const std::string& name :
         {std::string("none"), std::string(), std::string("a"), std::string("../../x"), std::string(5000, 'x')})
        EXPECT_FALSE(match::loadMod(name)) << name;
    EXPECT_EQ(passed(), Events{});

    EXPECT_TRUE(export_mod("data/mod/downloads/copy.mvm"));
    EXPECT_TRUE(match::loadMod("copy"));
    EXPECT_EQ(get_game_rules().turnframes, "30");
    EXPECT_EQ(fighters::objects.size(), 1u);
}
}
