#include "client/events/events.h"
#include "client/events/opener.h"
#include "client/events/race.h"
#include "client/events/wall.h"
#include "engine/hooks.h"
#include "standin/fight/fighters.h"
#include "standin/fight/match.h"
#include "tests/game.h"
#include <fstream>

using namespace EventScripts;

namespace {

struct Events : Game {
    Events() {
        match::begin();
        Tutorials::loadOverlay();
        EventScripts::load();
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

// A step file as the game has it; journeys begin without.
TutorialSteps shippedSteps(const std::string& name) {
    for (const std::string& file : {name + ".dat", name + "_english.txt"}) {
        std::ifstream in(launch.game / "data/script/events" / file);
        folder::write("data/script/events/" + file, std::string(std::istreambuf_iterator<char>(in), {}));
    }
    EXPECT_TRUE(Tutorials::getLocalization(name, {}, "events/")) << name;
    return Tutorials::loadTutorial(name, "events/");
}

TEST_F(Events, OpenersThatAreResumedLeaveOutTheirIntroduction) {
    for (const Opener& opener : openers) {
        const TutorialSteps steps = shippedSteps(opener.name);
        const auto prepares = std::ranges::find(steps, "PrepareNewGame", &TutorialStep::customfunc);
        ASSERT_GT(steps.end() - prepares, opener.resumeSkip + 1) << opener.name;
        EXPECT_EQ(prepares[opener.resumeSkip]->customfunc, "PlayOpener") << opener.name;
        EXPECT_EQ(prepares[opener.resumeSkip + 1]->customfunc, "LoadReplay") << opener.name;
        for (const TutorialStepRef& step : steps)
            for (const std::string& key : {step->message, step->task})
                EXPECT_TRUE(key.empty() || Tutorials::getMessage(key)) << opener.name << " " << key;
    }
}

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

// Where tori is, in the places of the zones, which joints of his are far away, and who has won.
struct Position {
    Vector3Base place;
    int away = 0; // so many of the first joints
    int winner = WorldStateWinner::NONE;
};
void take(const Position& position) {
    fighters::Pins& pins = fighters::pins[tori];
    const Vector3Base place = {position.place.x + 1, position.place.y - 0.1, position.place.z};
    for (int joint = 0; joint < 20; ++joint)
        pins.joints[joint] = joint < position.away ? Vector3Base{90, 90, 0} : place;
    pins.bodies.fill(place);
    fighters::show();
    match::world.winner = position.winner;
}

// Whether the main step lets the run be submitted, or ends with it, within two frames.
bool isFinished(const std::string& name, const char* mainStep, const Position& position) {
    fighters::pins = {};
    start_new_game();
    Tutorials::CurrentTutorial = name;
    Tutorials::CurrentStep = std::make_shared<TutorialStep>();
    beginRun();
    const ElementRef view = Tutorials::MainView->addChild({});
    const auto reqTable = std::make_shared<TutorialStepRequirements>();
    Tutorials::FunctionFiles.at("events/" + name)().at(mainStep)(view, reqTable);
    take(position);
    for (int frame : {1, 2}) {
        match::world.match_frame = frame;
        call_hook("draw2d");
    }
    remove_hooks(Tutorials::StepHook);
    remove_hooks(Tutorials::StaticHook);
    view->kill();
    return REPLAY_CAN_BE_SUBMITTED || (reqTable->ready && !reqTable->skip);
}

TEST_F(Events, RacesAndWallsTellFinishedRunsFromOthers) {
    constexpr int none = WorldStateWinner::NONE, torisWin = WorldStateWinner::TORI, ukesWin = WorldStateWinner::UKE;
    constexpr Vector3Base elsewhere = {50, 50, 0};
    constexpr const char *race = "EventMain", *hole = "DeveVuZorOrur", *head = "ZizoReDadEdov";
    constexpr Position before = {{0, -14.89, 4}}, behind = {{0, -14.9, 4}};
    const struct {
        const char *name, *mainStep;
        Position unfinished, finished;
    } runs[] = {
        {"easterfest", race, {{3.25, 45, 2}, 10}, {{3.25, 45, 2}, 9}},
        {"flashcourse", race, {{0, 35.5, 0}, 0, none}, {elsewhere, 0, torisWin}},
        {"flashcourse2", race, {{11, 17, 0}, 0, none}, {elsewhere, 0, torisWin}},
        {"flashcourse3", race, {{11, 17, 0}, 0, none}, {elsewhere, 0, torisWin}},
        {"wipeoutwarrior", race, {elsewhere, 0, torisWin}, {{12, -26.36, 9}, 0, torisWin}},
        {"soccerleague", race, {elsewhere, 0, ukesWin}, {elsewhere, 0, torisWin}},
        {"vededazaziver5", race, {{2, 34.4, 9}, 5}, {{2, 34.4, 9}, 4}},
        {"vodezod2", race, {{0, -29, 0}, 0, none}, {elsewhere, 0, torisWin}},
        {"vodezod", race, {{0, 52.16, 9}, 0, torisWin}, {{0, 52.14, 9}, 0, torisWin}},
        {"rovevarevev", "RovevArEvev", {{0, 20, 3.26}}, {{0, 20, 3.25}}},
        {"rovevarevev2", "RovevArEvev", {{-4, -32, 3}, 1}, {{-4, -32, 3}}},
        {"vededazaziver", "VedeDazAziver", {{0, -21.4, 5.6}}, {{0, -21.4, 5.5}}},
        {"vededazaziver2", "VedeDazAziver", {{-4, -32.5, -0.78}}, {{-4, -32.5, -0.77}}},
        {"vededazaziver3", "VedeDazAziver", {{0, 31, 3.26}}, {{0, 31, 3.25}}},
        {"vededazaziver4", "VedeDazAziver", {{0, 35.51, 40}}, {{0, 35.49, 40}}},
        {"devevuzororur", hole, before, behind},
        {"devevuzororur2", hole, before, behind},
        {"devevuzororur3", hole, before, behind},
        {"devevuzororur4", hole, before, behind},
        {"devevuzororur5", hole, before, behind},
        {"devevuzororur6", hole, before, behind},
        {"devevuzororur8", hole, before, behind},
        {"zizoredadedov", head, {{0, 8.25, 0.5}, 0, torisWin}, {{0, 8.24, 0.5}, 0, torisWin}},
        {"zizoredadedov2", head, {{0, 23.4, 0.5}, 0, none}, {{0, 41.8, 0.5}, 0, torisWin}},
    };
    for (const auto& run : runs) {
        EXPECT_FALSE(isFinished(run.name, run.mainStep, run.unfinished)) << run.name;
        EXPECT_TRUE(isFinished(run.name, run.mainStep, run.finished)) << run.name;
    }
    EXPECT_EQ(races.size() + holesInTheWall.size() + headsInTheBox.size(), std::size(runs) + 1);
}

TEST_F(Events, EggsCountAsLongAsTheyAreInTheNest) {
    fighters::objectPins.assign(16, Vector3Base{50, 50, 0});
    EXPECT_FALSE(isFinished("easterfest2", "EventMain", {}));
    fighters::objectPins[15] = {4.3, 9.31, 0.25};
    EXPECT_FALSE(isFinished("easterfest2", "EventMain", {}));
    fighters::objectPins[15] = {4.3, 9.29, 0.25};
    EXPECT_TRUE(isFinished("easterfest2", "EventMain", {}));
}

TEST(Turns, BeginAgainWhereTheFramesFallBack) {
    const Turns turns = readTurns({"JOINT 0; 1 1", "FRAME 0; 1 2", "FRAME 10;", "JOINT 0; 3 1 3 2 25 1 4 7", "FRAME 0;",
                                   "JOINT 1; 5 1", "GRIP 0; 0 1", "FRAME 15;", "GRIP 0; 2 0", "#ENDFRAME 15"});
    ASSERT_EQ(turns.size(), 2u);
    EXPECT_TRUE(turns[0].moves.empty());
    EXPECT_EQ(turns[0].grip, (std::map<int, int>{{BODYPARTS::R_HAND, 1}}));
    EXPECT_EQ(turns[1], (Turn{15, {}, {{BODYPARTS::L_HAND, 0}}}));
    EXPECT_EQ(readTurns({"FRAME 5;", "JOINT 0; 3 1 3 2 25 1 4 7"}).at(0).moves, (std::map<int, int>{{3, 2}}));
}

TEST(Entries, HaveNamesThatAreFiles) {
    const std::pair<const char*, const char*> names[] = {
        {"/run.rpl", "run"},    {"//run.rpl.rpl", "/run.rpl"},
        {"run.RPL", "run.RPL"}, {"/.rpl", ""},
        {" run ", "run"},       {"seventeen byte \u00f6\u00f6", "seventeen byte \u00f6"}};
    for (const auto& [typed, name] : names) EXPECT_EQ(entryName(typed, 17), name);
    EXPECT_EQ(entryName(std::string(50, 'a'), {}).size(), 50u);
}
}
