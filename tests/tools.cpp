/*
 * Feeds short texts, many of them malformed, to the code that reads game rules, stored moves,
 * atmospheres, scripts and flames, and compares what was kept with what should be. Where storage
 * is involved the order of calls matters: a file is written, read into memory, changed through the
 * tool and then read back as plain text. Rule changes leave no file, so their test looks through
 * journal::calls for the commands that were sent.
 */
#include "client/data/texts.h"
#include "client/menu/menu.h"
#include "client/tools/animation.h"
#include "client/tools/internal.h"
#include "engine/game.h"
#include "standin/journal.h"
#include "tests/game.h"

// What the tools know and keep, without their windows.

namespace {

using Flames::FlameSearch;

// Gives these tests a suite name of their own while the fixture stays that of Game.
struct Tool : Game {};

// Asks isListed about one rule at a time, but hands it the whole rule list and the pending changes
// as well, since whether a rule shows can depend on another rule's value. Names come out in the
// order of getRules, each followed by a space.
std::string listedWith(const GameruleChanges& changes, std::string_view search = "") {
    const auto rules = Gamerules::getRules();
    std::string names;
    for (const Gamerule& rule : rules)
        if (Gamerules::isListed(rule, search, rules, changes)) names += rule.name + " ";
    return names;
}
}

TEST_F(Tool, rulesAreListedWithWhatTheyDependOn) {
    MVMenu::GetTranslation(); // has their titles
    // Pads both sides with spaces so that only a whole name matches: "grip" would not be found
    // inside a longer name.
    const auto has = [](const std::string& names, const char* name) {
        return (" " + names).find(" " + std::string(name) + " ") != std::string::npos;
    };
    const std::string usual = listedWith({});
    EXPECT_TRUE(usual.starts_with("mod numplayers matchframes turnframes dojosize engagedistance ")) << usual;
    for (const char* name : {"flags", "dojotype", "sumo", "tearthreshold"}) EXPECT_FALSE(has(usual, name)) << name;
    // An emptied dojosize brings up dojotype, whereas the untouched one above doesn't. A check
    // that turned the text into a number first would miss the difference.
    EXPECT_TRUE(has(listedWith({{"dojosize", {"", true}}}), "dojotype")) << "an empty text isn't 0";
    EXPECT_TRUE(has(listedWith({{"dojosize", {"400", true}}}), "sumo")) << "one of two is enough";
    EXPECT_TRUE(has(listedWith({{"grabmode", {"1"}}}), "tearthreshold"));
    EXPECT_FALSE(has(listedWith({{"grabmode", {"1"}}, {"grip", {"0"}}}), "tearthreshold")) << "it needs both";
    // Rule names are lower case, so "Dojo" can only match through other text such as the titles
    // loaded above, and case counts. dojotype appears although dojosize is unchanged, because a
    // search passes over the dependencies.
    EXPECT_EQ(listedWith({}, "Dojo"), "dojosize dojotype ") << "a search asks for nothing else";
    EXPECT_EQ(listedWith({}, "DOJO"), "");
}

TEST_F(Tool, rulesAreReadAsTheirEditorsShowThem) {
    // Values are dealt out three to a place. The gap between two commas keeps its position as an
    // empty text, so 3 stays third and 4 opens the second place; what is missing at the end is
    // filled with empty texts.
    const auto places = Gamerules::parseEngageValue("1,,3,4");
    EXPECT_EQ(places[0], (std::array<std::string, 3>{"1", "", "3"}));
    EXPECT_EQ(places[1], (std::array<std::string, 3>{"4", "", ""}));
    // Up to 100 the slider and the speed are the same number. Beyond it one slider unit is worth
    // 8: position 120 gives 100 + 20 * 8 = 260, and 150 gives 500.
    for (const auto& [speed, position] : {std::pair{57, 57.}, {100, 100.}, {260, 120.}, {500, 150.}}) {
        EXPECT_EQ(Gamerules::sliderOfGhostSpeed(speed), position);
        EXPECT_EQ(Gamerules::ghostSpeedOfSlider(position), speed);
    }
    // Positions between the marks fall to the lower multiple of 20: 102.4 works out at 119.2 and
    // becomes 100, 149.9 at 499.2 and becomes 480. Rounding to the nearest would give 120 and 500.
    EXPECT_EQ(Gamerules::ghostSpeedOfSlider(102.4), 100);
    EXPECT_EQ(Gamerules::ghostSpeedOfSlider(149.9), 480);
}

TEST_F(Tool, rulesAreAppliedWhereTheyWereChanged) {
    const auto rules = Gamerules::getRules();
    // matchframes gets the value it already has, so no call may come out for it. Six zeros for
    // engageplayerpos, even with one spelled 0.0, shrink to a single 0, but engageplayerrot is
    // sent in full.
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
    // The first TURN has no move to belong to, and "empty" has no turns, so neither yields a move.
    // For punch a later line replaces an earlier one of the same kind: the second DESC wins, and
    // so does the second TURN 2.
    const auto moves = MoveMemoryInternal::read("TURN 1; 1 1 \n"
                                                "NAME empty\nDESC nothing\n\n"
                                                "NAME punch\r\nDESC first\nDESC hard\nMOD judo.mvm\n"
                                                "TURN 2; 4 1 20 1 \nTURN 2; 5 2 \nTURN 4; \nTURN x; 1 1\n"
                                                "NAME\nTURN 1; 3 9 7\n");
    ASSERT_EQ(moves.size(), 2);
    EXPECT_EQ(moves[0].id, 2) << "that of its line, whatever was dropped";
    EXPECT_EQ(moves[0].name + moves[0].desc + moves[0].mod, "punchhardjudo");
    // The highest turn number, not the count of entries: turns 2 and 4 are stored, and 4 is the
    // answer. A turn without joints still counts, while "TURN x" is dropped.
    EXPECT_EQ(moves[0].turns(), 4);
    EXPECT_EQ(moves[0].movements, (std::map<int, MemoryMove::Turn>{{2, {{5, 2}}}, {4, {}}}));
    EXPECT_EQ(moves[1].name, "NAME");
    // Numbers are taken in pairs of joint and state, so the 7 left without a partner is ignored.
    EXPECT_EQ(moves[1].movements.at(1), (MemoryMove::Turn{{3, 9}}));
}

// Follows one storage file through taking over an older file, appending, deleting and failing to
// open. The steps build on each other and can't be reordered.
TEST_F(Tool, noMoveIsLost) {
    constexpr const char *file = "data/script/system/movememory.mm", *legacy = "data/script/system/data.mm";
    folder::write(legacy, "NAME old\nTURN 1; 1 1 \n");
    ASSERT_TRUE(MoveMemory::getOpeners()) << "an older game's";
    ASSERT_EQ(MoveMemory::Storage.size(), 1);
    // The line break in the name has to become a space when written, or the rest would be read
    // back as a second NAME line and split the move in two.
    const MemoryMove added{.name = "new\nNAME trick", .mod = "class", .movements = {{1, {{4, 2}}}, {2, {}}}};
    EXPECT_TRUE(added.writeToFile());
    EXPECT_FALSE(MemoryMove{.movements = added.movements}.writeToFile()) << "it has no name";
    // Storage was filled before the new move was appended, so it knows only the old one. Deleting
    // must therefore work on the current file; writing Storage back would wipe out the new move.
    EXPECT_TRUE(MoveMemory::deleteMove(MoveMemory::Storage[0]));
    EXPECT_EQ(folder::read(file), "\nNAME new NAME trick\nMOD class\nTURN 1; 4 2 \nTURN 2; \n")
        << "what was stored since the last reading stays";
    EXPECT_EQ(MoveMemory::getSuggestedMoves().size(), 1);
    EXPECT_TRUE(MoveMemory::isMoveStored(MoveMemory::Storage[0]));
    EXPECT_TRUE(MoveMemory::deleteMove(MoveMemory::Storage[0]));
    // Reading again with nothing left must succeed with an empty list and not bring the older
    // game's move back.
    EXPECT_TRUE(MoveMemory::getOpeners());
    EXPECT_TRUE(MoveMemory::Storage.empty()) << "the older game's were taken over once";

    // One that can't be opened isn't begun anew.
    folder::remove(file);
    // A directory under the file's name makes every attempt to open it fail. The file has to be
    // removed first, as create_directories can't put a directory where a regular file stands.
    std::filesystem::create_directories(launch.home / file);
    EXPECT_FALSE(MoveMemory::getOpeners());
    EXPECT_FALSE(added.writeToFile());
    EXPECT_TRUE(std::filesystem::is_directory(launch.home / file));
}

// ---- Atmospheres

TEST_F(Tool, animationsReckonAsTheirLanguageSays) {
    Animation::Scope scope{.X = 5, .pos = {1, 2, 3}, .size = {4, 5, 6}};
    // "none" means the text was refused by read, -1 that it ran without returning a number. The
    // scope is captured by reference, so what one row assigns to X is still there in the next.
    const auto value = [&](const std::string& text) {
        const auto animation = Animation::read(text);
        return animation ? num(animation->run(scope).value_or(-1)) : "none";
    };
    // The rows depend on their order. X starts at 5, the elseif row makes it 6 and "X = X + 1"
    // makes it 7, which the next row returns. In the first row powers bind before the minus and
    // group from the right: -(2^2) + 2^(3^0) = -4 + 2.
    for (const auto& [text, expected] : std::vector<std::pair<const char*, const char*>>{
             {"return -2^2 + 2^3^0", "-2"},
             {"return 10 - 4 - 3 * 2 % 4", "4"},
             {"return -7 % 3", "2"},
             {"return 1 / 0", "0"}, // an object can't go there
             {"return entity.pos.y * entity.size.z", "12"},
             {"return math.max(1, 4, math.clamp(9, 0, 7), math.round(-2.5))", "7"},
             {"return (X > 4 and 1 or 2) + (not 0 and 10 or 20)", "21"}, // 0 is no untruth
             {"if X < 5 then return 1 elseif X == 5 then X = X + 1; return X else return 3 end", "6"},
             {"X = X + 1", "-1"},
             {"return X", "7"},
             {"X = 8; return (1 == 1) + 1", "0"},
             {"return X", "8"},
             {"return math.sin()", "0"},
             {"return true", "none"},
             {"return 1 return 2", "none"},
             {"return os.clock()", "none"},
             {"Y = 1", "none"},
             {"return 1 +", "none"},
             {"return 2x", "none"},
         })
        EXPECT_EQ(value(text), expected) << text;
    // Deep nesting and very long sums are valid in form, yet must be refused and not exhaust the
    // stack.
    EXPECT_EQ(value("return " + std::string(5000, '(') + "1" + std::string(5000, ')')), "none");
    std::string sum = "return 1";
    for (int i = 0; i < 5000; ++i) sum += "+1";
    EXPECT_EQ(value(sum), "none");
}

TEST_F(Tool, atmosphereFilesAreReadLineByLine) {
    // Settings belong to the object opened by the last env_obj, and "player" ends it, so the pos 7
    // 7 7 after it must not move the first object. Indents, a trailing \r and both spellings of
    // colour are accepted.
    const Atmosphere read = Atmospheres::ParseFile("# a comment\n"
                                                   "pos 9 9 9\n"
                                                   "shader old/dusk\nshader ../../night\n"
                                                   "shaderopt 4 1 2 3\nshaderopt sky_on 0 0 0 0\n"
                                                   "env_obj one\r\n"
                                                   "  shape custom models/tree\n"
                                                   "\tpos 1 x 3 4\n"
                                                   "color 255 128 0 1\ncol 1 2\n"
                                                   "randomcolour 2 0 0 0\nrandomcolor_precision 10\n"
                                                   "rotate 0 X=X+1 2\n"
                                                   "player 0\npos 7 7 7\nopt hud 0\nopt MenuDebug 1\nopt hud\n"
                                                   "env_obj two\nshape cone\nmax_level 1\nmin_level x\ncount many\n");
    // The extension is added on reading. The second shader line climbs out of its folder, so it is
    // ignored and the first one stays.
    EXPECT_EQ(read.shader, "old/dusk.inc");
    EXPECT_EQ(read.shaderopts.size(), 1);
    EXPECT_EQ(read.opts, (std::vector<std::pair<std::string, int>>{{"hud", 0}}));
    ASSERT_EQ(read.entities.size(), 2);
    const AtmosphereEntity3D &one = read.entities[0], &two = read.entities[1];
    EXPECT_EQ(one.model, "models/tree");
    // A word where a number belongs counts as 0 and the surplus fourth value is dropped.
    EXPECT_EQ(one.pos, (Vector3Base{1, 0, 3}));
    // Channels are divided by 256, not 255: 255 gives 0.99609375 and 128 gives 0.5. The last value
    // is taken as it is.
    EXPECT_EQ(one.color, (Color{0.99609375, 0.5, 0, 1}));
    EXPECT_EQ(one.rcolor.by[0], 2);
    EXPECT_EQ(one.rcolor.precision, 10);
    // Each axis holds either a number or the text of an expression, hence the std::get by type.
    EXPECT_EQ(std::get<std::string>(one.rotation[1]), "X=X+1");
    EXPECT_EQ(std::get<double>(one.rotation[2]), 2);
    // Unreadable values leave usable ones behind: "cone" ends as CUBE, "many" as a count of 1 and
    // "x" as level 0.
    EXPECT_TRUE(two.shape == CUBE && two.count == 1 && two.max_level == 1 && two.min_level == 0 && !two.animated);
}

// ---- Scripts

TEST_F(Tool, scriptsAreScannedForWhatReachesFurther) {
    const auto risks = [](std::string_view text) {
        const ScriptRisks found = Scripts::scan(text);
        return std::string(found.fileAccess ? "files " : "") + (found.otherScripts ? "others" : "");
    };
    EXPECT_EQ(risks("f = io.popen('x')"), "files ");
    // The scan looks for "io", one character and "open", so audio:open() is reported too. In
    // "version = opened" more than one character lies between them, and nothing is found.
    EXPECT_EQ(risks("radio = 1; audio:open()"), "files ") << "any letter may stand between";
    EXPECT_EQ(risks("Files.Open('a')"), "files ");
    EXPECT_EQ(risks("version = opened"), "");
    EXPECT_EQ(risks("require('system.menu') dofile(\"morvaui/x\")"), "");
    EXPECT_EQ(risks("require('system.menu') require('mine')"), "others") << "every call of a line counts";
    // Starting with system isn't enough: a path that climbs out again counts as another script,
    // and so does a folder whose name merely begins with system.
    EXPECT_EQ(risks("dofile('system/../mine')"), "others");
    EXPECT_EQ(risks("dofile('systems/x')"), "others");
}

// ---- Flames

TEST_F(Tool, flamesCostWhatTheyAreMadeOf) {
    using namespace FlameSettingId;
    FlameSettings flame;
    flame.fill(0);
    // Starts from a copy of the all-zero flame every time, so the cases don't add up and each
    // result is the base of 18000 plus what its own changes cost.
    const auto cost = [&](std::initializer_list<std::pair<int, int>> changes) {
        FlameSettings changed = flame;
        for (const auto& [id, value] : changes) changed[size_t(id)] = value;
        return Flames::getFlameCostEstimate(changed);
    };
    EXPECT_EQ(cost({}), 18000);
    EXPECT_EQ(cost({{FLAME_COLOR_RANDOM, 37}}), 19400);
    // Size counts, not sign: -100 adds 10000, where a signed sum would make the flame cheaper.
    EXPECT_EQ(cost({{FLAME_GRAVITY_Z, -100}}), 28000);
    EXPECT_EQ(cost({{FLAME_COLOR_R, 255}}), 18000) << "without a scale the target colour doesn't count";
    EXPECT_EQ(cost({{FLAME_COLOR_R, 255}, {FLAME_TARGET_COLOR_SCALE, 1}}), 20500);
    EXPECT_EQ(cost({{FLAME_BLEND, 1}, {FLAME_ORBIT, 1}, {FLAME_SINK, 1}}), 48000);
    EXPECT_EQ(cost({{FLAME_SIZE, 50}, {FLAME_TARGET_SIZE_SCALE, 1}, {FLAME_TARGET_SIZE_RANDOM, 20}}), 29000);
}

TEST_F(Tool, flamesAreReadFromFilesAndReplies) {
    // Anything that isn't part of a number separates. In "5--6" the first minus ends the 5 and the
    // second is the sign of the 6. Huge numbers are capped at 1000000 instead of overflowing.
    EXPECT_EQ(Flames::valuesIn("4 -30 x5--6 99999999999999"), (std::vector<int>{4, -30, 5, -6, 1000000}));
    folder::write("data/flames_stored.dat",
                  "# mine\nFLAME ;1 2\nFLAME none;\nFLAME same;1 2 \nFLAME same;1 2 \r\nFLAME odd; \n");
    const auto stored = Flames::readStored();
    ASSERT_EQ(stored.size(), 2);
    // Both flames have the same name and values, so the line number, counted from 1 with comments
    // and unusable lines included, is what tells them apart.
    EXPECT_EQ(stored[1].line, 5);
    Flames::removeStored(stored[1]);
    // Removing rewrites the file with the remaining readable flames only: one twin stays, while
    // the comment and the incomplete lines go.
    EXPECT_EQ(folder::read("data/flames_stored.dat"), "FLAME same;1 2 \n");

    EXPECT_TRUE(Flames::readSearch("SEARCHNAMES;\n1\ta\tb\tc\n1\ta\tb\tc\td\t\n").isEmpty())
        << "the first row says how many values there are";
    const auto found =
        Flames::readSearch("1\ta\tb\tc\t\nSEARCHOWNER;2\n\n1\ta\tb\tc\t\n2\ta\tb\tc\td\te\t\n3\ta\tb\t\t\n");
    EXPECT_EQ(found.found[FlameSearch::OWNER].size(), 2);
}
