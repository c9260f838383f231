#include "client/events/events.h"

// Which event has which step functions.

void EventScripts::load() {}
