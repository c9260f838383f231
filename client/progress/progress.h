#pragma once
#include "client/ui/element.h"

// What a player is rewarded for: the battle pass, quests, daily logins. And the messages that tell him.

// One reward: the first of these that there is.
struct BattlePassReward {
    int qc = 0, st = 0, bpxp = 0, itemid = 0;
    bool claimed = false, locked = false; // locked: not this player's yet
    bool premium = false;                 // of the battle pass's premium track
    bool static_ = false;                 // can't be clicked; others lead to the battle pass's claim
    std::optional<Color> bgColor = {}, hoverColor = {}, bgOutlineColor = {}; // those of its track
};

namespace Progress {
void load();
}

namespace BattlePass {
// A square tile, as large as fits into the middle of an element. Resting on it tells what it is.
void showPrizeItem(const ElementRef& viewElement, const BattlePassReward& prize);
}
