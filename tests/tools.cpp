#include "client/tools/internal.h"
#include "engine/game.h"
#include "standin/journal.h"
#include "tests/game.h"

// What the tools know and keep, without their windows.

namespace {

struct Tool : Game {};

std::string listedWith(const GameruleChanges& changes, std::string_view search = "") {
    const auto rules = Gamerules::getRules();
    std::string names;
    for (const Gamerule& rule : rules)
        if (Gamerules::isListed(rule, search, rules, changes)) names += rule.name + " ";
    return names;
}
}

TEST_F(Tool, rulesAreListedWithWhatTheyDependOn) {
    const auto has = [](const std::string& names, const char* name) {
        return (" " + names).find(" " + std::string(name) + " ") != std::string::npos;
    };
    const std::string usual = listedWith({});
    EXPECT_TRUE(usual.starts_with("mod numplayers matchframes turnframes dojosize engagedistance ")) << usual;
    for (const char* name : {"flags", "dojotype", "sumo", "tearthreshold"}) EXPECT_FALSE(has(usual, name)) << name;
    EXPECT_TRUE(has(listedWith({{"dojosize", {"", true}}}), "dojotype")) << "an empty text isn't 0";
    EXPECT_TRUE(has(listedWith({{"dojosize", {"400", true}}}), "sumo")) << "one of two is enough";
    EXPECT_TRUE(has(listedWith({{"grabmode", {"1"}}}), "tearthreshold"));
    EXPECT_FALSE(has(listedWith({{"grabmode", {"1"}}, {"grip", {"0"}}}), "tearthreshold")) << "it needs both";
    EXPECT_EQ(listedWith({}, "Dojo"), "dojosize dojotype ") << "a search asks for nothing else";
    EXPECT_EQ(listedWith({}, "DOJO"), "");
}

TEST_F(Tool, rulesAreReadAsTheirEditorsShowThem) {
    const auto places = Gamerules::parseEngageValue("1,,3,4");
    EXPECT_EQ(places[0], (std::array<std::string, 3>{"1", "", "3"}));
    EXPECT_EQ(places[1], (std::array<std::string, 3>{"4", "", ""}));
    for (const auto& [speed, position] : {std::pair{57, 57.}, {100, 100.}, {260, 120.}, {500, 150.}}) {
        EXPECT_EQ(Gamerules::sliderOfGhostSpeed(speed), position);
        EXPECT_EQ(Gamerules::ghostSpeedOfSlider(position), speed);
    }
    EXPECT_EQ(Gamerules::ghostSpeedOfSlider(102.4), 100);
    EXPECT_EQ(Gamerules::ghostSpeedOfSlider(149.9), 480);
}

TEST_F(Tool, rulesAreAppliedWhereTheyWereChanged) {
    const auto rules = Gamerules::getRules();
    Gamerules::apply(rules, {{"matchframes", {rules[2].gameValue, true}},
                             {"grip", {"1"}},
                             {"engageplayerpos", {"0,0,0,0.0,0,0", true}},
                             {"engageplayerrot", {"0,0,0,0,0,0", true}}});
    std::string calls;
    for (const auto& call : journal::calls)
        if (call.name == "set_gamerule") calls += call.args[0] + "=" + call.args[1] + " ";
    EXPECT_EQ(calls, "grip=1 engageplayerpos=0 engageplayerrot=0,0,0,0,0,0 ");
}

// ---- Move memory

TEST_F(Tool, movesAreReadFromTheirFile) {
    const auto moves = MoveMemoryInternal::read("TURN 1; 1 1 \n"
                                                "NAME empty\nDESC nothing\n\n"
                                                "NAME punch\r\nDESC first\nDESC hard\nMOD judo.mvm\n"
                                                "TURN 2; 4 1 20 1 \nTURN 2; 5 2 \nTURN 4; \nTURN x; 1 1\n"
                                                "NAME\nTURN 1; 3 9 7\n");
    ASSERT_EQ(moves.size(), 2);
    EXPECT_EQ(moves[0].id, 2) << "that of its line, whatever was dropped";
    EXPECT_EQ(moves[0].name + moves[0].desc + moves[0].mod, "punchhardjudo");
    EXPECT_EQ(moves[0].turns(), 4);
    EXPECT_EQ(moves[0].movements, (std::map<int, MemoryMove::Turn>{{2, {{5, 2}}}, {4, {}}}));
    EXPECT_EQ(moves[1].name, "NAME");
    EXPECT_EQ(moves[1].movements.at(1), (MemoryMove::Turn{{3, 9}}));
}

TEST_F(Tool, noMoveIsLost) {
    constexpr const char *file = "data/script/system/movememory.mm", *legacy = "data/script/system/data.mm";
    folder::write(legacy, "NAME old\nTURN 1; 1 1 \n");
    ASSERT_TRUE(MoveMemory::getOpeners()) << "an older game's";
    ASSERT_EQ(MoveMemory::Storage.size(), 1);
    const MemoryMove added{.name = "new\nNAME trick", .mod = "class", .movements = {{1, {{4, 2}}}, {2, {}}}};
    EXPECT_TRUE(added.writeToFile());
    EXPECT_FALSE(MemoryMove{.movements = added.movements}.writeToFile()) << "it has no name";
    EXPECT_TRUE(MoveMemory::deleteMove(MoveMemory::Storage[0]));
    EXPECT_EQ(folder::read(file), "\nNAME new NAME trick\nMOD class\nTURN 1; 4 2 \nTURN 2; \n")
        << "what was stored since the last reading stays";
    EXPECT_EQ(MoveMemory::getSuggestedMoves().size(), 1);
    EXPECT_TRUE(MoveMemory::isMoveStored(MoveMemory::Storage[0]));
    EXPECT_TRUE(MoveMemory::deleteMove(MoveMemory::Storage[0]));
    EXPECT_TRUE(MoveMemory::getOpeners());
    EXPECT_TRUE(MoveMemory::Storage.empty()) << "the older game's were taken over once";

    // One that can't be opened isn't begun anew.
    folder::remove(file);
    std::filesystem::create_directories(launch.home / file);
    EXPECT_FALSE(MoveMemory::getOpeners());
    EXPECT_FALSE(added.writeToFile());
    EXPECT_TRUE(std::filesystem::is_directory(launch.home / file));
}
