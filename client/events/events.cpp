#include "client/events/events.h"
#include "client/events/opener.h"
#include "client/events/race.h"
#include "client/events/wall.h"

// Which event has which step functions.

namespace {
template <class Event>
void add(const std::vector<Event>& events, StepFunctions (*stepsOf)(const Event&)) {
    for (const Event& event : events)
        Tutorials::FunctionFiles[std::string("events/") + event.name] = [&event, stepsOf] { return stepsOf(event); };
}
}

void EventScripts::load() {
    add(races, raceSteps);
    add(holesInTheWall, holeSteps);
    add(headsInTheBox, headSteps);
    add(openers, openerSteps);
}
