#pragma once
#include "client/ui/element.h"

// Races and challenges against the clock: what their step files ask for by name, and the menu's screens about them.

namespace EventScripts {
void load();
}

inline bool MV_MENU_EVENTS_OPEN = false; // the overview leads to what else is shown

namespace Events {
void quit(); // back to the main section
void showEventsHome(const ElementRef& view);
void showPassedEvents(const ElementRef& view, bool noBack = false);
bool showEventInfo(int event = 1); // false when it can't be shown yet, which the player is told
void showBattlepassInfo();
void loadModChampionship(const ElementRef& view, std::optional<int> event = {});
}
