#pragma once
#include "client/data/player.h"
#include "client/menu/menu.h"
#include "client/ui/listen.h"

// What a player is rewarded for: the battle pass, quests, daily logins. And the messages that tell him.

// One reward: the first of these that there is.
struct BattlePassReward {
    int qc = 0, st = 0, bpxp = 0, itemid = 0;
    bool claimed = false, locked = false; // locked: not this player's yet
    bool premium = false;                 // of the battle pass's premium track
    bool static_ = false;                 // can't be clicked; others lead to the battle pass's claim
    std::optional<Color> bgColor = {}, hoverColor = {}, bgOutlineColor = {}; // those of its track
};

// How far the player has come in the battle pass.
struct BattlePassUserData {
    int level = 0, level_premium = 0; // the last ones whose rewards he has
    int xp = 0, level_available = 0;  // the last level that his experience reaches
    bool premium = false;
    int qi = 0;            // of the player at that time
    int upgrade_price = 0; // of the next level, in Dariz Azizus
    bool operator==(const BattlePassUserData&) const = default;
};

namespace Progress {
void load();
}

inline constexpr int BATTLEPASS_SUBSCRIPTION_ITEM = 3613; // the premium pass
inline constexpr int BATTLEPASS_PURCHASE_LEVEL = 130;     // by the engine's dialog box

// A season of levels with a reward each, and further ones for who has bought the premium pass.
namespace BattlePass {
inline constexpr const char* ver = "5.65";
inline constexpr int QiRequirement = 20; // from which on it is offered

inline std::optional<BattlePassUserData> UserData; // nothing until it has come
inline Change UserDataChanged;
// Asks for it anew. A view that waits for it is told when there is none.
void getUserData(const ElementRef& view = nullptr);
bool hasReward(); // one waits to be claimed

void showMain(); // in the current section

// A square tile, as large as fits into the middle of an element. Resting on it tells what it is.
void showPrizeItem(const ElementRef& viewElement, const BattlePassReward& prize);
}

// ---- The notifications: a side screen with a tab each for the login rewards, the quests and the player's messages.

// The tab that was open last. The screen comes back to it, unless a login reward waits.
inline int MV_MENU_NOTIFICATIONS_LASTSCREEN = 2;

namespace Notifications {
inline constexpr const char* ver = "5.72";
enum Tab { LOGIN_REWARDS = 1, QUESTS, MESSAGES };

void showMain();
void quit(); // back to the main section

// The bar over each of the tabs. With `showBack` it leads back to where the player came from, by `backAction`, instead
// of to the main menu.
std::vector<MenuNavButton> getNavigationButtons(bool showBack = false, Callback<void()> backAction = {});
void showNavigation(std::vector<MenuNavButton> buttons = getNavigationButtons(),
                    int tab = MV_MENU_NOTIFICATIONS_LASTSCREEN); // which is marked

void showLoginRewards(); // the calendar, in the current section

// Asks how many messages wait for the player, every two minutes at most unless told to. The menu's badge shows them.
void getTotalNotifications(bool forceReload = false);
}

// ---- The quests

// The category that was open last on their screen, from 1: repeating, limited, ranked, the battle pass's.
inline int MV_MENU_QUESTS_ACTIVE_SECTION = 1;

namespace Quests {
inline constexpr const char* ver = "5.70";

// In the current section, under the notifications' bar. With `navBack` that leads back to where the player came from.
void showMain(bool navBack = false, Callback<void()> backFunc = {});

void addBattlePassQuests();                  // once the battle pass's data have come: the daily login counts for it
bool updateLoginQuestStatus(bool completed); // false while there is no such quest
}

// ---- The login rewards

namespace Rewards {
inline constexpr const char *ver = "5.70", *HookName = "__mvRewardsManager";
bool ParseData(); // what each day brings; false while that isn't known
void showMain(const ElementRef& view, LoginRewards state);
}
