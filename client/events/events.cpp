#include "client/events/events.h"
#include "client/events/opener.h"
#include "client/events/race.h"

// Which event has which step functions.

void EventScripts::load() {
    for (const Race& race : races)
        Tutorials::FunctionFiles[std::string("events/") + race.name] = [&race] { return raceSteps(race); };
    for (const Opener& opener : openers)
        Tutorials::FunctionFiles[std::string("events/") + opener.name] = [&opener] { return openerSteps(opener); };
}
