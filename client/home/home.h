#pragma once
#include "client/menu/menu.h"
#include "client/menu/player.h"

// What of the menu knows the areas: the user bar, the bottom bar, the default tabs, the home screen with its news, the
// sections of tiles. And the openers of the areas' screens, which do nothing while an area isn't there.
namespace MVMenu {
inline ElementRef UserBar, NotificationsCount;
inline std::shared_ptr<ServerUserinfo> UserAccountInfo;
inline constexpr double AccountInfoStalePeriod = 300; // seconds
inline int CurrentAnnouncementId = 1;                 // the news tile that is shown

void loadHome();    // hands the frame what is built here
void RefreshData(); // offers, account and news, after a login and from time to time
void refreshIfOutdated();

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
void showScripts();
void showSettings();
void showFriendsList();
void showBounties();
void showRanking();
void showBattlepass();
}
