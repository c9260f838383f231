#include "client/data/texts.h"
#include "client/events/race.h"

// The races, each by what it has of its own.

namespace EventScripts {
namespace {

constexpr const char *host = "copperkettle", *guest = "halloran", *second = "hazel", *third = "larkspur"; // accounts
constexpr Color red = {1, 0, 0, 0.5}, blue = {0, 0, 1, 0.5}, cyan = {0, 1, 1, 0.5};

bool EVENT_TOPLIST_DISPLAYED = true, WIPEOUT_TOPLIST_DISPLAYED = true;

// In the first races only the goal counts. Who takes over a run has withdrawn it.
Race olderRace(Race race) {
    race.finish = Finish::IN_GOAL;
    race.loopsAfterFinish.reset();
    race.afterRewind = AfterRewind::CHECKPOINTS_ANEW;
    race.editKeepsFinish = race.testsReplays = race.autosaves = race.hasScore = false;
    race.showsAllZones = race.resumesInStep = true;
    race.resumeSkip = 4;
    race.prizeSkip = 0;
    race.foldsAfter.reset();
    race.submit = wideSubmit;
    race.goal.color = red;
    return race;
}

// All of tori has to stand in a column. What is finished stays so when it is rewound.
Race columnRace(Race race) {
    race.afterRewind = AfterRewind::FINISHED_STAYS;
    race.editResetsTasks = false;
    race.rulesKey = RulesKey::HOLDS;
    race.goal.color = red;
    race.goal.column.rise = 500;
    for (Zone& zone : race.checkPoints) zone.column.rise = 500;
    return race;
}

constexpr int most = 9; // joints that may be outside of a zone in which the greater part of tori counts
}

const std::vector<Race> races = {
    {.name = "easterfest",
     .title = "Easter Festival ",
     .description = "Galvory's Easter Festival event entry",
     .goal = {.centre = {3.25, 45, 2}, .size = {20, 5, 4}, .color = red},
     .checkPoints = {{.centre = {11.5, 31.6, 6}, .rad = 2.25, .color = cyan, .column = {0, 6, 3}, .task = 0},
                     {.centre = {0, 0, -50}, .size = {1, 1, 1}, .visible = false, .task = 1, .costModifier = 1}},
     .goalOutside = most,
     .checkPointOutside = most,
     .bonusObject = 7},
    {.name = "easterfest2",
     .title = "Easter Festival ",
     .description = "Galvory's Easter Festival 2 event entry",
     .goal = {.centre = {3.3, 8.3, 0.25}, .size = {3.2, 2.2, 5}, .visible = false},
     .loopsAfterEnd = {},
     .loopsAfterFinish = {},
     .eggs = {15, 14, 13, 12, 9, 8, 7, 6, 3, 2}},

    columnRace({.name = "flashcourse",
                .title = "Flash Course ",
                .description = "Galvory's Flash Course event entry",
                .goal = {.centre = {0, 35.5, 0}, .rad = 2},
                .finish = Finish::BY_WINNING,
                .head = host,
                .resumeSkip = 4,
                .prizeSkip = 0,
                .toplist = &EVENT_TOPLIST_DISPLAYED,
                .showsFrames = true,
                .trigObjectId = 20}),
    columnRace({.name = "flashcourse2",
                .title = "Flash Course ",
                .description = "Galvory's Flash Course 2 event entry",
                .goal = {.centre = {11, 17, 0}, .rad = 2},
                .finish = Finish::BY_WINNING,
                .toplist = &EVENT_TOPLIST_DISPLAYED,
                .showsFrames = true,
                .trigObjectId = 32,
                .orbs = {{0, 250, {1.4, 0.2, 0.5, 1}}, {1, 75, {0, 1.5, 0.6, 1}}, {2, 150, {0.3, 0, 1.5, 1}}}}),
    {.name = "flashcourse3",
     .title = "Flash Course ",
     .description = "Galvory's Flash Course 3 event entry",
     .goal = {.centre = {11, 17, 0}, .rad = 2, .color = red, .column = {0.2, 0.2, 0}},
     .checkPoints = {{.centre = {5.5, 22.25, 36}, .rad = 4, .column = {0, 16, 8}, .task = 1, .costModifier = 1},
                     {.centre = {-19, 13, 36}, .rad = 6, .column = {0, 16, 8}, .task = 2, .costModifier = 1},
                     {.centre = {-35, 24.4, 36}, .rad = 5, .column = {0, 16, 8}, .task = 3, .costModifier = 1},
                     {.centre = {-23.5, -12, 36}, .rad = 4, .column = {0, 16, 8}, .task = 4, .costModifier = 1}},
     .finish = Finish::BY_WINNING,
     .afterRewind = AfterRewind::FINISHED_STAYS},
    columnRace({.name = "wipeoutwarrior",
                .title = "Wipeout Warrior ",
                .description = "Galvory's Wipeout Warrior event entry",
                .goal = {.centre = {12, -29.5, 0}, .rad = 3.15},
                .checkPoints = {{.centre = {-1, -29.25, 0.5}, .rad = 2.25, .task = 1}},
                .finish = Finish::BY_WINNING_AFTER_GOAL,
                .head = host,
                .resumeSkip = 4,
                .prizeSkip = 0,
                .foldsAfter = 12,
                .toplist = &WIPEOUT_TOPLIST_DISPLAYED}),
    {.name = "soccerleague",
     .title = "Soccer League ",
     .description = "Galvory's Soccer League entry",
     .goal = {.visible = false},
     .checkPoints = {{.centre = {-4, 10.94, 1.75}, .size = {6, 2, 3.3}, .color = cyan, .task = 0},
                     {.centre = {4, 10.94, 1.75}, .size = {6, 2, 3.3}, .color = red, .task = 1, .costModifier = 1}},
     .hasGoal = false,
     .finish = Finish::BY_WINNING,
     .joints = {JOINTS::NECK},
     .loopsAfterFinish = 20,
     .lost = "EVENTSLOSTSOCCER"_key},

    {.name = "vededazaziver5",
     .title = "Vede Daz Aziver ",
     .description = "Galvory's Vede Daz Aziver 5 entry",
     .goal = {.centre = {0, 34.4, 0}, .rad = 2, .color = red, .column = {0, 500, 0}},
     .checkPoints =
         {{.centre = {0.5, 23.9, 9}, .size = {3.49, 3.49, 3.5}, .color = blue, .task = 1, .costModifier = 1}},
     .goalOutside = 4,
     .checkPointOutside = 3,
     .loopsAfterEnd = 40,
     .loopsAfterFinish = {},
     .editStopsPlayback = true,
     .head = host,
     .resumeSkip = 4,
     .submit = {.widest = 420, .rounded = 5}},
    {.name = "vodezod2",
     .title = "Vodezod ",
     .description = "Galvory's Vodezod V2 event entry",
     .goal = {.centre = {0, -29, 1.9}, .rad = 3, .visible = false},
     .checkPoints = {{.centre = {-4, 16.9, 51.28}, .size = {5, 5, 6}, .color = red, .task = 1, .costModifier = 1},
                     {.centre = {4, 11.9, 9.33}, .size = {5, 5, 6}, .color = blue, .task = 2}},
     .finish = Finish::BY_WINNING,
     .goalOutside = most,
     .checkPointOutside = most,
     .afterRewind = AfterRewind::FINISHED_STAYS},
    columnRace({.name = "vodezod",
                .title = "Vodezod Rise Up ",
                .description = "Galvory's Vodezod Rise Up event entry",
                .goal = {.centre = {0, 49, 0}, .rad = 3.15},
                .checkPoints = {{.centre = {-6, 23.5, 0.5}, .rad = 5, .task = 1}},
                .finish = Finish::BY_WINNING_AFTER_GOAL,
                .joints = {JOINTS::NECK, JOINTS::CHEST, JOINTS::LUMBAR, JOINTS::ABS, JOINTS::R_PECS, JOINTS::L_PECS,
                           JOINTS::R_GLUTE, JOINTS::L_GLUTE, JOINTS::R_HIP, JOINTS::L_HIP, JOINTS::R_KNEE,
                           JOINTS::L_KNEE, JOINTS::R_ANKLE, JOINTS::L_ANKLE}, // all but the arms'
                .head = host,
                .prizeSkip = 0,
                .foldsAfter = {}}),

    olderRace({.name = "rovevarevev",
               .title = "Rovev ar Evev ",
               .description = "Galvory's Rovev ar Evev Event entry",
               .goal = {.centre = {0, 20, 0}, .rad = 3.25, .hasHeight = true},
               .checkPoints = {{.centre = {-9.02, -2.1, 4.2}, .size = {4, 2.95, 2.9}, .task = 1}},
               .editResetsTasks = false,
               .zonesFlash = true,
               .head = host,
               .rulesKey = RulesKey::HOLDS,
               .mainStep = "RovevArEvev"}),
    {.name = "rovevarevev2",
     .title = "Rovev ar Evev ",
     .description = "Galvory's Rovev ar Evev Event entry",
     .goal = {.centre = {-4, -32, 0}, .rad = 3.15, .hasHeight = true, .color = red},
     .checkPoints = {{.centre = {-19.7, -11.2, 9.8}, .rad = 2.25, .task = 1}},
     .finish = Finish::IN_GOAL,
     .loopsAfterFinish = {},
     .afterRewind = AfterRewind::ALL_ANEW,
     .editResetsTasks = false,
     .showsAllZones = true,
     .head = host,
     .resumeSkip = 4,
     .prizeSkip = 0,
     .resumesInStep = true,
     .autosaves = false,
     .hasScore = false,
     .foldsAfter = {},
     .rulesKey = RulesKey::HOLDS,
     .mainStep = "RovevArEvev"},
    olderRace({.name = "vededazaziver",
               .title = "Vede Daz Aziver ",
               .description = "Galvory's Vede Daz Aziver Event entry",
               .goal = {.centre = {1, -21.5, 3}, .rad = 2.5, .hasHeight = true},
               .checkPoints = {{.centre = {-4.7, -11, 1.5}, .size = {3.8, 4, 3.5}, .isLopsided = true, .task = 1}},
               .shift = {},
               .rewindsToHere = true,
               .editResetsTasks = false,
               .testsEachFrame = true,
               .zonesStay = true,
               .head = guest,
               .grips = Grips::STATES,
               .hasToggle = false,
               .offersReplays = false,
               .rulesKey = RulesKey::HOLDS,
               .mainStep = "VedeDazAziver"}),
    olderRace({.name = "vededazaziver2",
               .title = "Vede Daz Aziver ",
               .description = "Galvory's Vede Daz Aziver Event entry",
               .goal = {.centre = {-4, -32.5, 0.35}, .rad = 2.25, .hasHeight = true},
               .checkPoints = {{.centre = {-15, -20.1, 6.1}, .size = {2.95, 2.95, 3.6}, .task = 1}},
               .editResetsTasks = false,
               .zonesFlash = true,
               .head = second,
               .rulesKey = RulesKey::HOLDS,
               .mainStep = "VedeDazAziver"}),
    olderRace({.name = "vededazaziver3",
               .title = "Vede Daz Aziver ",
               .description = "Galvory's Vede Daz Aziver Event entry",
               .goal = {.centre = {0, 31, 1}, .rad = 2.25, .hasHeight = true},
               .checkPoints = {{.centre = {0, 21.9, 8.5}, .size = {10, 3.5, 3.25}, .task = 1}},
               .editResetsTasks = false,
               .zonesFlash = true,
               .head = third,
               .rulesKey = RulesKey::HOLDS,
               .mainStep = "VedeDazAziver"}),
    olderRace({.name = "vededazaziver4",
               .title = "Vede Daz Aziver ",
               .description = "Galvory's Vede Daz Aziver Event entry",
               .goal = {.centre = {0, 33, 0}, .rad = 2.5},
               .checkPoints = {{.centre = {-5, 18, 30}, .size = {3.5, 3.5, 3.5}, .task = 1}},
               .zonesFlash = true,
               .head = host,
               .mainStep = "VedeDazAziver"})};
}
