#pragma once
#include "client/events/internal.h"

// Races: tori is to bring his joints through zones into the goal, in as few frames as he can. The table in races.cpp
// has a line for whatever an event does in a way of its own.

namespace EventScripts {

struct Zone {
    Vector3Base centre;
    Vector3Base size = {};   // of a box. Its faces belong to it.
    double rad = 0;          // of an upright column instead, as high as the sky
    bool hasHeight = false;  // the column isn't: it ends half its radius below its centre, and a radius above it
    bool isLopsided = false; // toward positive x and y the box reaches out for all of its size
    Color color = {0, 0, 1, 0.3};
    struct {
        double rad = 0, length = 1000, rise = 0;
    } column = {}; // as it is drawn; without a radius: its own
    bool visible = true;
    std::optional<int> task = {}; // the optional one that passing it completes
    int costModifier = 0;         // what missing it adds to the result, in 10,000 frames
};

enum class Finish { IN_GOAL, BY_WINNING, IN_GOAL_OR_BY_WINNING, BY_WINNING_AFTER_GOAL };

// What a rewound run keeps of its zones and tasks.
enum class AfterRewind {
    ZONES_ANEW,       // they are passed again, and the marks of a finished run stay meanwhile
    FINISHED_STAYS,   // all of a finished run, and nothing of another
    CHECKPOINTS_ANEW, // only the goal
    ALL_ANEW          // nothing, though the run can still be submitted
};

// How a run goes on, which is alike in events of a time.
struct Flow {
    // Its replay starts over that many frames after the match's end, and after the run's.
    std::optional<int> loopsAfterEnd = 0, loopsAfterFinish = 40;
    AfterRewind afterRewind = AfterRewind::ZONES_ANEW;
    bool editKeepsFinish = true;
    bool testsReplays = true;   // also those that play
    bool showsAllZones = false; // also passed ones, wherever they are shown anew
    int resumeSkip = 5, prizeSkip = 3;
    bool resumesInStep = false; // a saved run has a step of its own
    bool autosaves = true, hasScore = true;
    std::optional<double> foldsAfter = 10; // the task window
    SubmitSize submit = {};
};

struct Orb {
    int id = 0; // of the mod's object
    int cost = 100;
    Color color = {};
    Vector3Base pos = {};
    bool touched = false;
};

struct Race {
    const char* name;
    std::string_view title, description; // for friends, and of an entry; the event's number follows the title
    Zone goal = {};
    std::vector<Zone> checkPoints = {};
    bool hasGoal = true; // or only its mod knows when it is over
    Finish finish = Finish::IN_GOAL_OR_BY_WINNING;

    // Joints that count, and how many of them may be outside.
    std::vector<int> joints = {};
    int goalOutside = 0, checkPointOutside = 0;
    Vector3Base shift = {-1, 0.1, 0}; // from the engine's places to the zones'

    Flow flow = {};
    bool rewindsToHere = false; // also when a replay is rewound: it stops where the key was pressed
    bool editResetsTasks = true, editStopsPlayback = false;
    bool testsEachFrame = false; // also a match frame that was tested
    bool zonesFlash = false;     // a passed one lights up before it fades
    bool zonesStay = false;      // or stays as it is

    std::string_view head = {};
    Grips grips = Grips::CHANGES;
    bool hasToggle = true, offersReplays = true;
    RulesKey rulesKey = RulesKey::TOGGLES;
    const char* mainStep = "EventMain";

    std::optional<bool>* toplist = nullptr; // whether the player has it unfolded
    bool showsFrames = false;
    int trigObjectId = 0; // counted from 1: it glows the brighter the nearer tori comes to the goal
    std::vector<Orb> orbs = {};
    int bonusObject = 0;        // in the goal at the finish it passes the last checkpoint
    std::vector<int> eggs = {}; // objects: the run counts from the last that came into the goal, and each one counts
    std::string_view lost = {}; // what uke's win means
};

StepFunctions raceSteps(const Race& race);
extern const std::vector<Race> races;

// Whether a fighter's part is in a zone.
bool isInside(const Zone& zone, const Vector3Base& place);
}
