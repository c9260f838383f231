/*
 * Writes small tutorial files, loads them through Tutorials and checks the steps and texts that
 * result. The helpers use one tutorial number throughout, so every load replaces the file of the
 * one before. The last two tests turn to the language files and to names that lead out of the
 * tutorial folder.
 */
#include "client/tutorials/tutorials.h"
#include "client/menu/menu.h"
#include "tests/game.h"

namespace {

struct StepFiles : Game {
    StepFiles() { MVMenu::load(); }
    static TutorialSteps load(const std::string& lines) {
        folder::write("data/tutorials/tutorial7.dat", lines);
        return Tutorials::loadTutorial("7");
    }
    // The only step, with these lines.
    static TutorialStep step(const std::string& lines) { return *load("STEP\n" + lines + "\n").at(0); }
};

TEST_F(StepFiles, NumbersStepsByTheirPlace) {
    // Ids count from 1 in file order, so the 12 after STEP is ignored. DELAY stands before the
    // first STEP and must not leak into it.
    const TutorialSteps steps =
        load("EVENTNAME 0;Race\nDELAY 3\nSTEP 12\nADVANCE;\nSTEPSKIP -1\r\nSTEP\nADVANCE\nSTEPFALLBACK 0\n");
    ASSERT_EQ(steps.size(), 2u);
    EXPECT_EQ(steps[0]->id, 1);
    EXPECT_EQ(steps[0]->skip, -1);
    EXPECT_FALSE(steps[0]->delay);
    EXPECT_EQ(steps[1]->fallback, 0);
    EXPECT_EQ(Tutorials::TotalSteps, 2);
}

TEST_F(StepFiles, ReadsGamesAndReplays) {
    EXPECT_EQ(step("NEWGAME;").mod, "");
    EXPECT_EQ(step("NEWGAME classic").mod, "classic");
    // NEWGAME sets a delay of 0 when the step names none, but leaves an earlier DELAY alone.
    EXPECT_EQ(step("NEWGAME").delay, 0);
    EXPECT_EQ(step("DELAY 1.5\nNEWGAME").delay, 1.5);
    const struct {
        const char *line, *replay;
        int cache;
    } replays[] = {
        {"LOADREPLAY intro 1", "intro", 1}, {"LOADREPLAY tut_2", "tut_2", 2}, {"LOADREPLAY tut-a", "tut-a", 0}};
    for (const auto& [line, replay, cache] : replays) {
        EXPECT_EQ(step(line).replay, replay);
        EXPECT_EQ(step(line).cached, cache) << line;
    }
    EXPECT_EQ(step("LOADPLAYER 1 Bob7").loadplayers, (std::map<int, std::string>{{1, "Bob7"}}));
    // Without a leading number the name goes to player 0. A digit inside the name, as in Bob7, is
    // not taken for the player.
    EXPECT_EQ(step("LOADPLAYER SENSEI").loadplayers, (std::map<int, std::string>{{0, "SENSEI"}}));
}

TEST_F(StepFiles, TellsKeywordsThatBeginAlikeApart) {
    // All of these begin with TASK, so a reader matching by prefix alone would mix them up. Only
    // one closing semicolon is cut from the text: "MAIN;;" becomes "MAIN;".
    const TutorialStep tasks = step("TASKOPT 2\tKEY\nTASKADD 1\tMORE\nTASKOPTCOMPLETE 2\nTASKCOMPLETE\nTASK MAIN;;");
    EXPECT_EQ(tasks.task, "MAIN;");
    EXPECT_TRUE(tasks.marktaskcomplete);
    EXPECT_EQ(tasks.taskoptcomplete, 2);
    ASSERT_EQ(tasks.taskoptional.size(), 1u);
    EXPECT_EQ(tasks.taskoptional[0].text, "KEY");

    const TutorialStep damage = step("DAMAGE\nDAMAGE x\nDAMAGEOPT 20");
    EXPECT_FALSE(damage.damage);
    EXPECT_EQ(damage.damageopt, 20);

    // The bare keyword gives no value at all, while a space after it gives an empty text. Keys are
    // stored in lower case.
    EXPECT_FALSE(step("KEYBOARDUNLOCK").keystounlock);
    EXPECT_EQ(step("KEYBOARDUNLOCK ZX").keystounlock, "zx");
    EXPECT_EQ(step("KEYBOARDUNLOCK ").keystounlock, "");
    const TutorialStep option = step("OPT tooltip 1\nOPT p4 0");
    EXPECT_EQ(option.opts[0].value, 1);
    EXPECT_EQ(option.opts[1].value, 0); // the name's digit is none of the value
}

TEST_F(StepFiles, ReadsMovesAndLeavesOutWhatNoJointIs) {
    // "nose" is no joint, so its line is dropped and only the optional move remains. HOLDALL
    // expands to one entry for each of the 20 joints; UKE is stored under 1 and TORI under 0.
    const TutorialStep moves = step("MOVEJOINTOPTIONAL r_knee back 3\nMOVEJOINT nose hold\nMOVEPLAYER UKE HOLDALL\n"
                                    "MOVEPLAYER TORI neck relax");
    ASSERT_EQ(moves.movejoint.size(), 1u);
    EXPECT_EQ(moves.movejoint[0].joint, JOINTS::R_KNEE);
    EXPECT_EQ(moves.movejoint[0].state, JOINT_STATE::BACK);
    EXPECT_EQ(moves.movejoint[0].optTask, 3);
    EXPECT_EQ(moves.moveplayer.at(1).size(), 20u);
    EXPECT_EQ(moves.moveplayer.at(0).at(0).state, JOINT_STATE::RELAX);
}

TEST_F(StepFiles, FillTextsThatALanguageLacks) {
    // English is the base and the chosen language is laid over it. A text ends at the next tab, so
    // B is "two". In the other file B has a key but no text, and that blank wins over English;
    // only the absent C falls back.
    folder::write("data/tutorials/tutorial7_english.txt", "# A comment\nA\tone\nB\ttwo\tthree\nC\tfour\n");
    folder::write("data/tutorials/tutorial7_arabic.txt", "A\tuno\nB\n");
    EXPECT_TRUE(Tutorials::getLocalization("7", "arabic"));
    EXPECT_EQ(Tutorials::getText("A"), "uno");
    EXPECT_EQ(Tutorials::getText("B"), "");
    EXPECT_EQ(Tutorials::getText("C"), "four");
    // A language without a file still succeeds on English alone, and nothing of the language
    // loaded before may remain.
    EXPECT_TRUE(Tutorials::getLocalization("7", "german"));
    EXPECT_EQ(Tutorials::getText("B"), "two");
    EXPECT_FALSE(Tutorials::getLocalization("8"));
}

TEST_F(StepFiles, AreNeverOpenedOutsideTheirFolder) {
    // The file holds a proper step, so an empty result can't be put down to its content.
    folder::write("data/secret.dat", "STEP\n");
    EXPECT_TRUE(Tutorials::loadTutorial("../../secret").empty());
}
}
