#pragma once
#include "client/events/internal.h"

// Opener challenges: tori plays the first turns of a replay that comes with the event, and the player goes on from
// there. The table in openers.cpp tells for each what has to come of it.

namespace EventScripts {

// What a run has brought so far, as far as its event counts it.
struct Tally {
    double height = 0, maxVelocity = 0; // the most that there was
    int frames = 0, maxFrames = 0;      // for which uke has been in the air: now, and at the longest
    double part = 0;                    // of the main task, at the best moment; 1 is all of it
};
inline Tally tally; // what the opener has brought counts when the player takes over

struct Opener {
    const char* name;
    int openerStopframe; // where the player takes over
    std::vector<std::pair<const char*, const char*>> rules;
    bool hasMod = false; // its own, in place of the usual one
    std::string_view head = {};
    int resumeSkip = 7;

    void (*judge)(Tally& tally) = nullptr; // what a frame has brought; without it the match must only come to its end
    bool testsOpener = true;               // also the frames before the player takes over
    bool testsReplays = true;              // also those that play
    bool testsEachFrame = false;           // also a match frame that was tested

    bool hasToggle = true, offersReplays = true, autosaves = true, marksTask = true;
    bool showsUke = true;       // his ghost and his injury
    bool showsFloor = false;    // Ctrl+V shows how low uke may come
    bool rewindsToHere = false; // also when a replay is rewound: it stops where the key was pressed
    RulesKey rulesKey = RulesKey::TOGGLES_WITH_CTRL;
    SubmitSize submit = {.widthPart = 1, .widest = 500, .height = 60};
};

double injuryOfUke(); // a whole number
StepFunctions openerSteps(const Opener& opener);
extern const std::vector<Opener> openers;
}
