#pragma once
#include "client/ui/palette.h"

// The pictures of the menu's frame. What they are stands in defines.cpp, so that another one costs one file.
using PicturePath = const char*;
extern const PicturePath MV_MENU_GAME_LOGO, MV_MENU_GAME_TITLE, MV_MENU_USERBAR_MAIN, MV_MENU_USERBAR_WIDE,
    MV_MENU_BLOODSPLATTER_LEFT, MV_MENU_BLOODSPLATTER_RIGHT, MV_MENU_BOTTOM_SMUDGE_BIG, MV_MENU_BOTTOM_SMUDGE_MEDIUM1,
    MV_MENU_BOTTOM_SMUDGE_MEDIUM2, MV_MENU_QUIT_BUTTON, MV_MENU_SETTINGS_BUTTON, MV_MENU_FRIENDS_BUTTON,
    MV_MENU_NOTIFICATIONS_BUTTON, MV_MENU_DISCORD_BUTTON, MV_MENU_BOUNTY_BUTTON, MV_MENU_BUTTON_CROSSWHITE;

extern const int MENU_VERSION;

inline constexpr int ORIENTATION_PORTRAIT = 1, ORIENTATION_LANDSCAPE = 2, ORIENTATION_LANDSCAPE_SHORTER = 3;

// The main sections, as the navigation bar numbers them, and the side screens over them.
namespace MenuSection {
enum {
    CLOSE = -1,
    HOME = 1,
    PLAY,
    PRACTICE,
    TOOLS = 5,
    STORE = 6,
    CLANS = 9,
    MARKET,
    BATTLEPASS,
    RANKING,
    NOTIFICATIONS = 101,
    FRIENDS
};
}
namespace SideScreen {
enum {
    NONE,
    INVENTORY,
    ROOMLIST,
    NOTIFICATIONS = 4,
    REPLAYS,
    SETTINGS,
    BOUNTIES,
    FRIENDS,
    STORE_SECTION,
    ACCOUNT,
    EVENT_INFO = 1000
};
}

// Where the menu was left. It reopens there.
inline int MV_LAST_MENU_SCREEN_OPEN = MenuSection::PLAY, MV_MENU_SPECIAL_SCREEN_ISOPEN = SideScreen::NONE;

// Set by the areas that they belong to. While a tutorial or the store's preview in game runs, the menu doesn't open.
inline bool TUTORIAL_ISACTIVE = false, STORE_VANILLA_PREVIEW = false;

inline double MV_MENU_GLOBAL_SCALE = 1; // below 1 in windows smaller than 1280 × 720
inline bool MV_MENU_POPUPS_DISABLED = false;

// What waits for the player; the badge of the notifications button shows the sum.
inline int MV_MENU_NOTIFICATIONS_COUNT = 0, MV_MENU_NOTIFICATIONS_UNREAD_COUNT = 0, MV_MENU_QUESTS_GLOBAL_COUNT = 0,
           MV_MENU_QUESTS_COUNT = 0;
inline bool MV_MENU_NOTIFICATION_LOGINREWARDS = false; // today's reward is counted
