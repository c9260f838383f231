#include "client/data/player.h"
#include "client/replays/internal.h"
#include "standin/frame.h"
#include "tests/screen.h"

// The replays' files, cache and folders, without their screens.

namespace {

struct Library : Game {
    Library() { MVMenu::load(); }
    static void replay(const std::string& path, const std::string& text = "FIGHTNAME 0; duel\n") {
        folder::write("replay/" + path, text);
    }
    static ReplayInfo read(const std::string& text, const std::string& path = "x.rpl") {
        replay(path, text);
        return ReplayInfo::FromReplay("replay/" + path);
    }
    static std::string cache() { return folder::read("replay/replaycache.dat").value_or(""); }
    static std::string cached(const std::string& path, const std::string& rest) {
        return "replay/" + path + "\t" + rest + "\t\n";
    }
    static void scan(bool includeEventTemp = false) {
        Replays::getReplayFiles(includeEventTemp);
        for (int i = 0; i < 10 && !Replays::CacheReady; ++i) play_frame();
        ASSERT_TRUE(Replays::CacheReady);
    }
    static std::string names(const ReplayList& list) {
        std::string all;
        for (const ReplayRef& r : list) all += r->name + " ";
        return all;
    }
    // The tree, a folder a line: its path, its replays' names.
    static std::string tree(const ReplayDirectory& folder = *Replays::RootFolder) {
        std::string all = folder.fullname + ": " + names(folder.replays) + "\n";
        for (const auto& below : folder.folders) all += tree(*below);
        return all;
    }
};
}

TEST_F(Library, readsWhatAReplaySaysOfItself) {
    const ReplayInfo r = read("FIGHTNAME 0;   Big kick  \r\nBOUT 0; [abc]Tori\nBOUT 1; Uke\nAUTHOR 0; (x)Ann\n"
                              "NEWGAME 0;500 10 data/mod/my%20aikido.mvm gravity=0\nCRUSH 0; 0\nCRUSH 1; 1 2 3 4 5 16\n"
                              "CRUSH 1; 0 1 2 3 4 5\nJOINT 0; 1 1\n#ENDFRAME 7\n");
    EXPECT_EQ(r.name, "Big kick");
    EXPECT_EQ(r.bouts, (std::vector<std::string>{"Tori", "Uke"}));
    EXPECT_EQ(r.author, "Ann");
    EXPECT_EQ(r.mod, "my aikido.mvm");
    EXPECT_EQ(r.hiddentags, "decap madman");
    EXPECT_EQ(read("CRUSH 0; 0\nCRUSH 1; 0 1 2 3 4 5\n").hiddentags, "decap madman"); // one of each fighter

    const ReplayInfo bare = read("AUTHOR 0; \nNEWGAME 0;\nFIGHTNAME 1; no\nFIGHT 0; duel alpha  beta");
    EXPECT_EQ(bare.author + bare.mod + bare.hiddentags, "autosaveclassic");
    EXPECT_EQ(bare.name, "duel");
    EXPECT_EQ(bare.bouts, (std::vector<std::string>{"alpha", "beta"}));
    EXPECT_EQ(ReplayInfo::FromReplay("replay/none.rpl").name, "replay/none.rpl");

    const std::pair<const char*, const char*> autosaves[] = {{"alpha_vs_beta-3_1", "alpha vs beta (3 - 1)"},
                                                             {"a-b_vs__c-12_0_2", "a-b vs c (12 - 0) 2"},
                                                             {"a-7", "a-7"},
                                                             {"x-3_", "x-3 "}};
    for (const auto& [file, name] : autosaves)
        EXPECT_EQ(read("FIGHTNAME 0; vs", std::string("autosave/") + file + ".rpl").name, name);
}

TEST_F(Library, writesANewNameAndNothingElse) {
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"\nFIGHTNAME 0; old\r\nFIGHTNAME 1; old\nFRAME 0; 1\n\n", "new one",
         "\nFIGHTNAME 0; new one\nFIGHTNAME 1; new one\nFRAME 0; 1\n\n"},
        {"FIGHT 0; old alpha beta\nFRAME 0;", "new one",
         "FIGHT 0; new_one alpha beta\nFIGHTNAME 0; new one\nFRAME 0;\n"},
        {"FIGHTNAME 0; a\nFIGHT 0; old alpha\nFIGHTNAME 0; b\n", "c",
         "FIGHTNAME 0; c\nFIGHT 0; c alpha\nFIGHTNAME 0; c\n"}};
    for (const auto& [before, name, after] : cases) {
        ReplayInfo r = read(before);
        const auto players = r.bouts;
        r.name = name;
        EXPECT_FALSE(r.UpdateFile());
        EXPECT_EQ(folder::read("replay/x.rpl"), after);
        EXPECT_EQ(ReplayInfo::FromReplay("replay/x.rpl").name, name);
        EXPECT_EQ(ReplayInfo::FromReplay("replay/x.rpl").bouts, players);
    }
    EXPECT_EQ(ReplayInfo("replay/none.rpl").UpdateFile(), tr("REPLAYSERRORREADINGFILE"));
}

TEST_F(Library, aScanReadsEachFileOnce) {
    replay("B.rpl");
    replay("a.rpl",
           "FIGHTNAME 0; sharp\tkick\nBOUT 0; Ann\nBOUT 1; Bob\nAUTHOR 0; Ann\nNEWGAME 0;aikido.mvm\nCRUSH 0; 0\n");
    for (const char* hidden :
         {"system/x.rpl", "deep/system/x.rpl", ".x/x.rpl", "old.stuff/x.rpl", "--onlinereplaytempfile.rpl", ".x.rpl",
          "my replays/--localreplaytempfile.rpl", "notes.txt", "README"})
        replay(hidden);
    replay("my replays/--eventtmpflash.rpl");
    replay("my replays/v1.2/x.rpl");
    for (const char* file : {"b", "A"})
        replay(std::string("autosave/") + file + ".rpl", "FIGHTNAME 0; " + std::string(file));
    scan();
    EXPECT_EQ(tree(), "replay: sharp\tkick duel \nreplay/autosave: A b \nreplay/deep: \nreplay/my replays: \nreplay/my "
                      "replays/v1.2: duel \n");
    EXPECT_NE(cache().find(cached("a.rpl", "sharp kick\tAnn\taikido.mvm\tAnn Bob\t\tdecap\t0")), std::string::npos);

    // What the cache says counts, for the very same file alone, and the last line of several.
    const std::string lines = cached("b.rpl", "no\tx\tx\t\t\t\t0") + "rubbish\n" +
                              cached("B.rpl", "no\tx\tx\t\t\t\t0") +
                              cached("B.rpl", "Known\tEve\tjudo.mvm\tEve\tOtto\tKICK\tmadman\t1");
    folder::write("replay/replaycache.dat", lines + "replay/a.r");
    scan(true);
    const auto& root = Replays::RootFolder->replays;
    EXPECT_EQ(names(root), "sharp\tkick Known ");
    EXPECT_EQ(root[1]->bouts, (std::vector<std::string>{"Eve", "Otto"}));
    EXPECT_EQ(root[1]->tags, "kick");
    EXPECT_TRUE(root[1]->uploaded);
    EXPECT_EQ(names(ReplaysInternal::findFolder("replay/my replays")->replays), "duel ");
    EXPECT_TRUE(cache().starts_with(lines + "replay/a.r\n" +
                                    cached("a.rpl", "sharp kick\tAnn\taikido.mvm\tAnn Bob\t\tdecap\t0")));
    const std::string all = cache();
    scan(true);
    EXPECT_EQ(cache(), all);
}

// By older versions, or on a system that has changed a capital. What else they say may be another file's.
TEST_F(Library, tagsFollowAFileThatIsWrittenOtherwise) {
    for (const char* file : {"my_duel", "a b", "a_b", "New"}) replay(std::string(file) + ".rpl");
    const std::string tagged = "x\tx\tx\t\tkick\t\t1";
    folder::write("replay/replaycache.dat",
                  cached("My duel.rpl", tagged) + cached("a b.rpl", tagged) + cached("my replays/new.rpl", tagged));
    scan();
    std::string tags;
    for (const ReplayRef& r : Replays::RootFolder->replays) tags += r->name + ":" + r->tags + " ";
    EXPECT_EQ(tags, "x:kick duel: duel:kick duel: ");
    EXPECT_NE(cache().find(cached("my_duel.rpl", "duel\tautosave\tclassic\t\tkick\t\t1")), std::string::npos);
}

TEST_F(Library, linesFollowTheirFiles) {
    for (const char* file : {"a b", "A_b", "c", "x/d", "x/y/d", "xx"}) replay(std::string(file) + ".rpl");
    scan();
    const ReplayList root = Replays::RootFolder->replays;
    ASSERT_EQ(names(root), "duel duel duel duel ");
    ReplayInfo next = *root[0];
    next.name = "night duel";
    next.filename = "replay/c.rpl"; // whose own file is gone by then
    next.tags = "kick";
    replay("c.rpl", "FIGHTNAME 0; duel\n");
    EXPECT_TRUE(Replays::updateReplayCache(*root[0], &next));
    EXPECT_EQ(folder::read("replay/c.rpl"), "FIGHTNAME 0; night duel\n");
    const std::string bare = "duel\tautosave\tclassic\t\t\t\t0"; // at the old line's place
    EXPECT_TRUE(cache().starts_with(cached("A_b.rpl", bare) +
                                    cached("c.rpl", "night duel\tautosave\tclassic\t\tkick\t\t0") +
                                    cached("xx.rpl", bare)))
        << cache();
    EXPECT_TRUE(Replays::updateReplayCache(next));
    EXPECT_EQ(cache().find("replay/c.rpl"), std::string::npos);

    ReplaysInternal::followInCache({{"replay/x/d.rpl", "replay/z/d.rpl"}, {"replay/xx.rpl", ""}});
    EXPECT_NE(cache().find("replay/z/d.rpl\tduel"), std::string::npos);
    EXPECT_NE(cache().find("replay/x/y/d.rpl\tduel"), std::string::npos);
    EXPECT_EQ(cache().find("replay/xx.rpl"), std::string::npos);
}

TEST_F(Library, findsByTheFirstWord) {
    const auto add = [](const std::string& path, const std::string& name, const std::string& players,
                        const std::string& mod) {
        replay(path, "FIGHTNAME 0; " + name + "\nBOUT 0; " + players + "\nBOUT 1; Toribot\nAUTHOR 0; Ann\nNEWGAME 0;" +
                         mod + "\n");
    };
    add("big.rpl", "big kick", "Eve", "aikido.mvm");
    add("deep/small.rpl", "kick", "Eve", "judo.mvm");
    add("tori.rpl", "tori rematch", "Tori", "judo.mvm");
    scan();
    const auto find = [](std::string_view text, std::string_view in = "replay") {
        return Replays::findReplays(text, *ReplaysInternal::findFolder(in));
    };
    EXPECT_EQ(names(find("KICK").name), "kick big kick ");
    EXPECT_EQ(names(find(" kick  aikido ").name), "big kick ");
    EXPECT_EQ(names(find("kick", "replay/deep").name), "kick ");
    EXPECT_EQ(names(find("Tori").name), "tori rematch ");
    EXPECT_EQ(names(find("Tori").bouts), "kick big kick "); // once each
    EXPECT_EQ(names(find("mvm").mod), "kick big kick tori rematch ");
    for (const char* nothing : {"", "  ", "k.ck", "%w"}) EXPECT_EQ(names(find(nothing).name), "") << nothing;
}

TEST_F(Library, refusesNamesThatWouldHideAFile) {
    using namespace ReplaysInternal;
    for (const char* name : {"", "..", "a/b", "a\\b", "a..b", "a\nb", ".x", "--localreplaytempfile", "--eventtmpx"}) {
        EXPECT_FALSE(isReplayName(name)) << name;
        EXPECT_FALSE(isFolderName(name)) << name;
    }
    for (const char* name : {"system", "old.stuff"}) {
        EXPECT_TRUE(isReplayName(name)) << name;
        EXPECT_FALSE(isFolderName(name)) << name;
    }
    EXPECT_TRUE(isFolderName("v1.2 (old)"));

    replay("a.rpl", "a");
    replay("b.rpl", "b");
    EXPECT_TRUE(moveReplay("replay/a.rpl", "replay/b.rpl"));
    EXPECT_EQ(folder::read("replay/b.rpl"), "b");
    EXPECT_FALSE(moveReplay("replay/a.rpl", "replay/c.rpl"));
}

TEST(ReplaySpeeds, areFinerWhereItMatters) {
    using namespace ReplaysInternal;
    const std::pair<double, double> values[] = {{-1, -1.5}, {-0.9, -1.3}, {-0.75, -1}, {-0.375, -0.5}, {-0.005, 0},
                                                {0.5, 0.5}, {1, 1},       {1.25, 1.5}, {1.5, 2},       {2, 4}};
    for (const auto& [value, speed] : values) {
        EXPECT_NEAR(getSpeedFromSliderValue(value), speed, 1e-9) << value;
        if (value != -0.005) {
            EXPECT_NEAR(getSliderValueFromSpeed(speed), value, 1e-9) << speed;
        }
    }
    const auto steps = [](double speed, int direction, int count) {
        while (count--) speed = nextSpeed(speed, direction).value_or(speed);
        return speed;
    };
    EXPECT_EQ(steps(1, 1, 9), 4);
    EXPECT_EQ(steps(1, -1, 9), 0.1);
    EXPECT_EQ(steps(0.1, -1, 10), 0);
    EXPECT_EQ(steps(0, -1, 99), -1.5);
    EXPECT_FALSE(nextSpeed(3.7, 1)); // refused, not cut short
}

// What events let the player choose from.
struct ReplayChooser : Screen {
    std::vector<std::string> chosen;
    ReplayChooser() {
        MVMenu::load();
        MV_MENU_PLAYER_INFO.username = "Ann";
        const auto add = [](const std::string& path, const std::string& name, const std::string& lines) {
            folder::write("replay/" + path + ".rpl", "FIGHTNAME 0; " + name + "\n" + lines);
        };
        const std::string mine = "AUTHOR 0; ann\n", mod = "NEWGAME 0; 100 data/mod/race.mvm\n";
        add("x/deep", "Deep", mine + mod);
        add("my replays/--eventtmprace", "--eventtmprace", mine + mod);
        add("autosave/first", "First", "BOUT 0; Ann\n" + mod);
        add("autosave/second", "Second", "BOUT 0; Eve\nBOUT 1; Ann\n" + mod);
        add("others", "Others", "AUTHOR 0; Eve\nBOUT 0; Ann\n" + mod);
        add("classic", "Classic", mine);
    }
    void open(const std::string& mod) {
        Replays::showCustomReplaySelection(root, mod, [this](const std::string& path) { chosen.push_back(path); });
        wait(0.1);
    }
};

TEST_F(ReplayChooser, offersThePlayersOwnOfThatMod) {
    open("race");
    open("classic"); // one at a time
    EXPECT_TRUE(texts().starts_with("[First][autosave/first.rpl][Autosaved Replay][my replays/--eventtmprace.rpl]"
                                    "[Deep][x/deep.rpl][" +
                                    tr("REPLAYSSELECTREPLAYTOPROCEED")))
        << texts();
    click(WIN_W / 2, WIN_H / 4 + 60 + 50); // the second row
    EXPECT_EQ(chosen, std::vector<std::string>{"my replays/--eventtmprace.rpl"});
    wait(0.1);
    EXPECT_EQ(texts(), "");

    open("classic.mvm");
    EXPECT_NE(texts().find("Classic"), std::string::npos);
    click(5, 5); // beside it
    open("none");
    EXPECT_NE(texts().find(tr("REPLAYSCOMMUNITYNOFOUND")), std::string::npos);
    EXPECT_EQ(chosen.size(), 1);
}
