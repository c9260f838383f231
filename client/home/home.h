#pragma once
#include "client/data/player.h"
#include "client/menu/menu.h"

// The part of the menu that knows the areas: the user bar, the bottom bar, the default tabs, the home screen with its
// news, the sections of tiles. And the openers of the areas' screens, which do nothing while an area isn't there.

struct MVHeadAvatarViewport {
    ElementRef view;
    Element3DRef objectViewport, rootHolder; // turning the holder turns the head
};

namespace MVMenu {
inline ElementRef UserBar, NotificationsCount;
inline bool UserBarHasWarnings = false;                 // it marks the account
inline std::shared_ptr<ServerUserinfo> UserAccountInfo; // what was last asked for
inline constexpr double AccountInfoStalePeriod = 300;   // seconds
inline int CurrentAnnouncementId = 1;                   // the news tile that is shown

void loadHome();          // hands the frame what is built here
void RefreshData();       // offers, account and news, after a login and from time to time
void refreshIfOutdated(); // as the option "autoupdate" has it

// A player's head in a square element. With extraSize it has room for large hats around it.
MVHeadAvatarViewport showPlayerHeadAvatar(const ElementRef& viewElement, PlayerInfo player, bool extraSize = false);

void showHome();
void showPlaySection();
void showPracticeSection();
void showToolsSection();
void showHotkeys();

void showStoreMain();
void showClans(const std::string& clantag = {});
void showMarket();
void showReplays();
void showNotifications();
void showSettings();
void showFriendsList();
void showBounties();
void showRanking();
void showBattlepass();
}
