#include "engine/replays.h"
#include "client/base/helpers.h"
#include "engine/camera.h"
#include "engine/hooks.h"
#include "engine/options.h"
#include "standin/fight/fighters.h"
#include "standin/fight/match.h"
#include "standin/service/account.h"
#include "standin/service/uploads.h"
#include "tests/game.h"
#include <sstream>

namespace {

struct ReplayTest : Game {
    void SetUp() override { match::begin(); }
    void frames(int count) {
        while (count--)
            while (match::advance()) continue;
    }
    int frame() { return match::world.match_frame; }
    static std::string saved(std::string_view name) {
        return folder::read("replay/my replays/" + std::string(name) + ".rpl").value_or("");
    }
    // From the first turn on, without where the fighters stood.
    static std::string turns(std::string_view name) {
        std::istringstream in(saved(name));
        std::string text;
        for (std::string line; std::getline(in, line);) {
            if (text.empty() && !line.starts_with("FRAME")) continue;
            text += (line.starts_with("FRAME") ? line.substr(0, line.find(';') + 1) : line) + "\n";
        }
        return text;
    }
    // Where everything is, to compare two runs of the same match.
    static std::vector<double> bodies() {
        std::vector<double> numbers;
        for (const Fighter& fighter : fighters::all)
            for (const Body& body : fighter.bodies) numbers.insert(numbers.end(), {body.pos.x, body.pos.y, body.pos.z});
        return numbers;
    }
    static int state(int player, int joint) { return fighters::all[player].joints[joint].state; }
    // Tori lunges for two turns and stands at the third.
    void fight() {
        fighters::all[0].joints[JOINTS::R_KNEE].state = JOINT_STATE::FORWARD;
        fighters::all[0].grips = {1, 0};
        step_game();
        frames(20);
        fighters::all[0].joints[JOINTS::R_KNEE].state = JOINT_STATE::BACK;
        fighters::all[1].joints[JOINTS::NECK].state = JOINT_STATE::RELAX;
        fighters::all[0].grips = {0, 1};
        step_game();
        frames(20);
    }
};

TEST_F(ReplayTest, keepsWhatTheFightersWereTold) {
    fight();
    fighters::all[0].joints[JOINTS::ABS].state = JOINT_STATE::FORWARD;
    fighters::all[1].name = "Eve\nFRAME 0;";
    EXPECT_TRUE(match::saveReplay("first run"));
    EXPECT_TRUE(saved("first run")
                    .starts_with("FIGHTNAME 0; first run\nBOUT 0; Tori\nBOUT 1; EveFRAME 0;\nAUTHOR 0; Tori\n"
                                 "NEWGAME 0; 500 10 classic.mvm "));
    EXPECT_EQ(turns("first run"), "FRAME 0;\nJOINT 0; 16 1\nGRIP 0; 0 1\n"
                                  "FRAME 10;\nJOINT 0; 16 2\nGRIP 0; 1 2\nJOINT 1; 0 4\n"
                                  "FRAME 20;\nJOINT 0; 3 1\n");
    EXPECT_FALSE(match::saveReplay("../other"));
}

TEST_F(ReplayTest, playsTheSameFightAndHandsItOver) {
    fight();
    run_frames(80);
    frames(80);
    const auto there = bodies();
    match::saveReplay("duel");
    set_gamerule("gravity", "0 0 -3");
    start_new_game();

    open_replay("my replays/duel.rpl");
    EXPECT_EQ(frame(), 0);
    EXPECT_EQ(get_world_state().replay_mode, 1);
    frames(100);
    EXPECT_EQ(bodies(), there);
    edit_game();
    EXPECT_EQ(get_world_state().replay_mode, 0);
    EXPECT_TRUE(players_accept_input());
    frames(5);
    EXPECT_EQ(frame(), 100);

    rewind_replay();
    frames(700);
    EXPECT_EQ(frame(), 598);
    edit_game(); // it is fought on after its end, too
    for (const int turnEnds : {608, 618}) {
        match::keyAction(' ');
        frames(100);
        EXPECT_EQ(frame(), turnEnds);
    }
    rewind_replay();
    frames(800);
    EXPECT_EQ(frame(), 716);
}

TEST_F(ReplayTest, isTakenOverWithWhatWasPlannedThere) {
    fight();
    fighters::all[0].joints[JOINTS::CHEST].state = JOINT_STATE::FORWARD;
    rewind_replay();
    frames(10);
    edit_game();
    EXPECT_EQ(state(0, JOINTS::R_KNEE), JOINT_STATE::BACK); // the turn that begins here
    EXPECT_EQ(state(0, JOINTS::CHEST), JOINT_STATE::HOLD);  // that of the next one is forgotten
    match::saveReplay("again");
    EXPECT_TRUE(turns("again").ends_with("FRAME 10;\nJOINT 0; 16 2\nGRIP 0; 1 2\nJOINT 1; 0 4\n"));
}

TEST_F(ReplayTest, runsAtAnySpeedAndToAnyFrame) {
    fight();
    match::saveReplay("duel");
    for (const int cache : {0, 1}) {
        open_replay("my replays/duel.rpl", cache);
        EXPECT_EQ(get_replay_cache() > 0, cache == 1);
        frames(3);
        EXPECT_EQ(frame(), 3);
        rewind_replay();
        set_replay_speed(3);
        frames(10);
        EXPECT_EQ(frame(), 30);
        const auto at30 = bodies();
        set_replay_speed(0.1);
        frames(10);
        EXPECT_EQ(frame(), 31);
        set_replay_speed(-0.5);
        frames(12);
        EXPECT_EQ(frame(), 25);
        set_replay_speed(0);
        rewind_replay_to_frame(9999);
        EXPECT_EQ(frame(), 598);
        rewind_replay_to_frame(30);
        EXPECT_EQ(bodies(), at30);
        frames(5);
        EXPECT_EQ(frame(), 30);
        set_replay_speed(1);
        freeze_game();
        frames(5);
        EXPECT_EQ(frame(), 30);
        run_frames(4);
        frames(9);
        EXPECT_EQ(frame(), 34);
        set_replay_speed(0);
    }
}

TEST_F(ReplayTest, aRewoundReplayIsThereAgainAtOnce) {
    fight();
    match::saveReplay("duel");
    open_replay("my replays/duel.rpl", 1);
    frames(400);
    const auto there = bodies();
    const int worked = match::world.frame_tick;
    rewind_replay();
    rewind_replay_to_frame(400);
    EXPECT_EQ(bodies(), there);
    EXPECT_LE(match::world.frame_tick, worked + 1);
    folder::write("replay/my replays/duel.rpl", "NEWGAME 0; 500 classic.mvm\nFRAME 0;\nJOINT 1; 0 4 4 1\n");
    open_replay("my replays/duel.rpl", 1); // another one
    rewind_replay_to_frame(400);
    EXPECT_NE(bodies(), there);
}

TEST_F(ReplayTest, aPauseRemembersTheSpeed) {
    rewind_replay();
    set_replay_speed(2);
    toggle_game_pause();
    set_replay_speed(0.5, false);
    EXPECT_EQ(get_replay_speed().current, 2);
    EXPECT_EQ(get_replay_speed().previous, 0.5);
    frames(5);
    toggle_game_pause(true);
    EXPECT_EQ(frame(), 1);
    EXPECT_TRUE(is_game_paused());
    toggle_game_pause();
    frames(4);
    EXPECT_EQ(frame(), 3);
}

TEST_F(ReplayTest, playsWhatWasWrittenByHand) {
    folder::write("replay/hand.rpl", "NEWGAME 0;100 classic.mvm\r\nFRAME 0;\r\nJOINT 0; 4 1 5 2\r\nFRAME 30;\r\n"
                                     "FRAME 0; a new start\nGRIP 0; 12\nFRAME 10;\nJOINT 1; 0 4\n#ENDFRAME 7\n");
    open_replay("hand.rpl");
    EXPECT_EQ(get_world_state().game_frame, 100);
    frames(1);
    EXPECT_EQ(state(0, 4), JOINT_STATE::HOLD);
    EXPECT_EQ(fighters::all[0].grips, (std::array<int, 2>{0, 1}));
    frames(10);
    EXPECT_EQ(state(1, 0), JOINT_STATE::RELAX);
}

TEST_F(ReplayTest, brokenOnesLeaveTheGameAlone) {
    std::string torn = "NEWGAME 0; 99999999999 0,x gravity=1 =3 mod=\nFRAME -5;\nFRAME 1e99;\nFRAME 3;\nJOINT 0; 4\n"
                       "JOINT 9; 1 1\nJOINT 0; 77 1 3 9\nJOINT 0; 1e300 1\nCRUSH 0; 1e300\nGRIP 0; x\nCRUSH 99999; "
                       "1\nBOUT 5; x\nCAMERA 3; 1 1\nFRAME 7";
    torn += '\0';
    folder::write("replay/torn.rpl", torn);
    open_replay("torn.rpl");
    frames(20);
    EXPECT_EQ(frame(), 20);
    folder::write("replay/picture.rpl", std::string(5000, '\xff'));
    for (const std::string& path :
         {std::string("picture.rpl"), std::string("none.rpl"), std::string("../custom.cfg"), std::string("/etc/passwd"),
          std::string(), std::string("my replays"), std::string(5000, 'x')}) {
        open_replay(path);
        EXPECT_EQ(frame(), 20) << path;
    }
    EXPECT_NE(folder::read("stderr.txt")->find("there is no replay none.rpl"), std::string::npos);
    folder::write("replay/hasty.rpl", "NEWGAME 0; 100\nCAMERA 0; -1e18 1 0 0 2 0 0 0\n");
    open_replay("hasty"); // the ending may be left out
    frames(5);
    EXPECT_EQ(frame(), 0);
}

TEST_F(ReplayTest, noticesThatAFightGoesAnotherWay) {
    fight();
    match::saveReplay("duel");
    int fails = 0;
    add_hook("replay_integrity_fail", "test", [&] { ++fails; });
    open_replay("my replays/duel.rpl", 0, 0.001, 0.001);
    frames(50);
    EXPECT_EQ(fails, 0);
    std::string text = saved("duel");
    text.replace(text.find("gravity=0.00,0.00,-9.82"), 23, "gravity=0,0,3");
    folder::write("replay/other.rpl", text);
    open_replay("other.rpl");
    frames(50);
    EXPECT_EQ(fails, 0);
    open_replay("other.rpl", 0, 0.001);
    frames(50);
    EXPECT_EQ(fails, 1);
}

TEST_F(ReplayTest, keyframesMoveTheCameraAndStayWithTheReplay) {
    folder::write("replay/film.rpl", "NEWGAME 0; 100\nFIGHTNAME 0; film\nCAMERA 10; 1 1 0 0 2 0 0 0\n"
                                     "CAMERA 30; 0.5 0 4 0 2 0 0 1\nFRAME 0;\n#ENDFRAME 3\n");
    open_replay("film.rpl");
    EXPECT_FALSE(match::keyframedView());
    frames(20);
    EXPECT_EQ(match::keyframedView()->pos, (Vector3Base{2, 0, 2}));
    frames(30);
    EXPECT_EQ(frame(), 40); // at half the speed from frame 30 on
    EXPECT_EQ(match::keyframedView()->lookat, (Vector3Base{0, 0, 1}));
    toggle_game_pause();
    EXPECT_FALSE(match::keyframedView());

    save_camera_keyframe(30, 2, false, true);
    save_camera_keyframe();
    EXPECT_TRUE(delete_camera_keyframe(10));
    EXPECT_FALSE(delete_camera_keyframe(10));
    EXPECT_EQ(get_camera_keyframes_count(), 2);
    open_replay("film.rpl");
    const auto keys = get_camera_keyframes();
    ASSERT_EQ(keys.size(), 2u);
    EXPECT_EQ(keys[0].speed, 2);
    EXPECT_EQ(keys[0].pos, (Vector3Base{4, 0, 2}));
    EXPECT_EQ(keys[1].frame, 40);
    EXPECT_TRUE(folder::read("replay/film.rpl")->ends_with("FRAME 0;\n#ENDFRAME 3\n"));
}

TEST_F(ReplayTest, finishedMatchesAreSavedForThePlayerWhoWantsIt) {
    set_option("autosave", 1);
    for (int i = 0; i < 2; ++i) {
        fighters::all[0].name = "a/b";
        fighters::all[0].score = 2.5;
        set_gameover(GAMEOVER_TYPE::END_SCORE, 0);
        start_new_game();
    }
    EXPECT_EQ(folder::list("replay/autosave"),
              (std::vector<std::string>{"a_b_vs_Uke-3_0.rpl", "a_b_vs_Uke-3_0_2.rpl"}));
}

TEST_F(ReplayTest, theFolderIsPlayedRound) {
    for (const char* name : {"a", "b", "c"})
        folder::write("replay/x/" + std::string(name) + ".rpl", "NEWGAME 0; 10" + std::string(1, *name - 'a' + '0'));
    const auto length = [] { return get_world_state().game_frame; };
    open_replay("x/b.rpl");
    play_next_replay();
    EXPECT_EQ(length(), 102);
    play_next_replay();
    EXPECT_EQ(length(), 100);
    play_prev_replay();
    EXPECT_EQ(length(), 102);
}

TEST_F(ReplayTest, filesStayInTheirFolder) {
    folder::write("replay/my replays/a.rpl", "a");
    folder::write("replay/my replays/b.rpl", "b");
    EXPECT_FALSE(add_replay_subfolder("best"));
    EXPECT_TRUE(add_replay_subfolder("best"));
    for (const char* target : {"my replays/b.rpl", "../custom.cfg", "best/../../x", "/tmp/x", "none/a.rpl", "", "a\nb"})
        EXPECT_TRUE(rename_replay("my replays/a.rpl", target)) << target;
    EXPECT_EQ(saved("a"), "a");
    EXPECT_FALSE(rename_replay("my replays/a.rpl", "best/a.rpl"));
    EXPECT_TRUE(remove_replay_subfolder("best"));
    EXPECT_FALSE(rename_replay_subfolder("best", "good"));
    EXPECT_EQ(folder::read("replay/good/a.rpl"), "a");
    EXPECT_TRUE(delete_replay("good"));
    EXPECT_FALSE(delete_replay("good/a.rpl"));
    EXPECT_FALSE(remove_replay_subfolder("good"));
    EXPECT_TRUE(remove_replay_subfolder(""));
}

TEST_F(ReplayTest, theServiceRemembersUploadsAndVotes) {
    const auto ask = [](const char* call, std::vector<std::string> args) {
        return uploads::answer({call, std::move(args)}).value_or("");
    };
    account::service.nick = "Ann";
    folder::write("replay/mine.rpl", "FIGHTNAME 0; mine\n");
    const std::string reply = ask("upload_replay", {"Mine & yours", "Two\nlines", "kick split", "replay/mine.rpl"});
    ASSERT_TRUE(reply.starts_with("SUCCESS 0;"));
    const std::string id = reply.substr(10);
    EXPECT_EQ(uploads::file(std::stoi(id)), "FIGHTNAME 0; mine\n");
    for (const char* stars : {"2", "4"}) ask("open_dialog_box", {"101", "", id + ";" + stars + ";So; so", "0"});
    const std::string line =
        id + "\tMine & yours\tAnn\t" + getTimeISO().substr(0, 10) + "\tTwo lines\t0\t4\t1\tkick split\t4\t\n";
    for (const char* search : {"0", "0&replayname=mine %26&tags=split", "0&uploader=ann"})
        EXPECT_NE(ask("fetch_replay_results", {"1", "0", search}).find(line), std::string::npos) << search;
    EXPECT_EQ(ask("fetch_replay_results", {"5", "1", "ann"}), "#Total 1\n" + line);
    EXPECT_EQ(ask("fetch_replay_results", {"1", "0", "0&tags=none"}), "#Total 0\n");
    EXPECT_NE(ask("fetch_replay_comments", {id}).find("\tAnn\t4\tSo; so\t"), std::string::npos);
    EXPECT_TRUE(ask("upload_replay", {"x", "x", "", "replay/none.rpl"}).starts_with("ERROR 0;"));
}
}
