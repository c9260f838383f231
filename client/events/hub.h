#pragma once
#include "client/events/events.h"
#include "client/menu/widgets.h"

// What the screens about events share.

namespace EventsInternal {
// hub.cpp
void showNavigation(bool showBack, std::optional<int> event = {}); // over the emptied section
void showTiles(const ElementRef& view);
void onOtherPlayer(const ElementRef& owner, Callback<void()> show); // who has logged in meanwhile
std::string timeOf(int secondsLeft);                                // "Ends in 2 days", "Ended 3 hours ago"

// prizes.cpp
struct Prize {
    std::string itemname;
    ImagePath icon;
    int itemid = 0; // of one of the store's
};
Prize prizeOfQc(int amount);
Prize prizeOfSt(int amount);
Prize prizeOfItem(int itemid);
void showPrizeIcon(const ElementRef& parent, const Rect& rect, const Prize& prize);
}
