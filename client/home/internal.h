#pragma once

inline constexpr int BattlePassQi = 20; // that a player needs for the battle pass

// What loadHome hands the menu's frame.
namespace MVMenu {
void buildUserBar();
void buildBottomBar(bool leftOnly);
}
