#pragma once
#include "client/progress/progress.h"
#include <vector>

// What the files of the battle pass share with nobody else.

struct BattlePassLevel {
    int level = 0;
    int xp = 0, xp_total = 0; // that it takes from the level before, and from the start
    int qc = 0, st = 0, itemid = 0;
    int qc_premium = 0, st_premium = 0, itemid_premium = 0;
};

namespace BattlePass {
// ---- battlepass.cpp: the levels and the player's place among them

// From the first level on. Nothing until they have come, none where there is no season.
inline std::optional<std::vector<BattlePassLevel>> LevelData;
int MaxLevelPrizes();                      // the most rewards of one level, at least 2
const BattlePassLevel* levelAt(int level); // nothing for one that the season doesn't have
int getTimeLeft();                         // seconds, below 0 once the season is over

void loadBattlePass();

// What a claim would give: now, or if the player had reached a level or bought the premium pass.
struct RewardsIf {
    std::optional<int> level = {};
    bool premium = false;
};
std::vector<BattlePassReward> getUserAvailableRewards(const RewardsIf& override = {});

// ---- battlepassclaim.cpp: windows that show them first

void spawnPrizeClaimWindow();
void spawnPurchaseLevelWindow();
void spawnPurchasePrimeWindow();
}
