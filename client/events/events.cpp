#include "client/events/events.h"
#include "client/events/race.h"

// Which event has which step functions.

void EventScripts::load() {
    for (const Race& race : races)
        Tutorials::FunctionFiles[std::string("events/") + race.name] = [&race] { return raceSteps(race); };
}
