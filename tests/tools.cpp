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
