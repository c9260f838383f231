#include "client/community/community.h"
#include "client/home/home.h"
#include "client/home/internal.h"
#include "client/home/news.h"
#include "client/progress/progress.h"
#include "client/rooms/rooms.h"
#include "client/store/store.h"
#include "engine/clock.h"
#include "engine/options.h"
#include "engine/platform.h"

// The default tabs, the ways into the areas' screens, and what is asked of the server again and again.

namespace MVMenu {
namespace {

std::vector<MenuNavButton> mainNavigationButtons() {
    const PlayerInfo& me = MV_MENU_PLAYER_INFO;
    const bool isGuest = me.username.empty(), onPhone = is_mobile();
    const auto section = [](std::string_view name, int id) { return MenuNavButton{.text = tr(name), .sectionId = id}; };

    std::vector<MenuNavButton> buttons = {section("NAVBUTTONNEWS"_key, MenuSection::HOME),
                                          section("NAVBUTTONPLAY"_key, MenuSection::PLAY),
                                          section("NAVBUTTONPRACTICE"_key, MenuSection::PRACTICE)};
    if (News::HasUnreadNews) buttons[0].misctext = "!";
    if (!isGuest) {
        buttons.push_back(section("NAVBUTTONSTORE"_key, MenuSection::STORE));
        if (!Store::Discounts.list.empty()) buttons.back().misctext = tr("STORESALE1") + tr("STORESALE2");
        buttons.push_back(section("NAVBUTTONMARKET"_key, MenuSection::MARKET));
        buttons.push_back(section("MAINMENUCLANSNAME"_key, MenuSection::CLANS));
    }
    buttons.push_back(onPhone ? section("MAINMENUCLOSE"_key, MenuSection::CLOSE)
                              : section("NAVBUTTONTOOLS"_key, MenuSection::TOOLS));
    buttons.back().right = true;
    // What the server has yet to tell of keeps its place: no tab moves under the pointer.
    if (!isGuest && me.data.qi >= BattlePass::QiRequirement) {
        buttons.push_back(section("BATTLEPASSTITLE"_key, MenuSection::BATTLEPASS));
        buttons.back().hidden = !BattlePass::UserData;
        buttons.back().right = !onPhone;
        if (BattlePass::hasReward()) buttons.back().misctext = "!";
    }
    if (!isGuest) {
        buttons.push_back(section("NAVBUTTONRANKING"_key, MenuSection::RANKING));
        buttons.back().hidden = !Ranking::isSeasonOn();
        buttons.back().right = !onPhone;
    }
    return buttons;
}

// Rewards and messages name the store's items.
bool refusesNotifications(int screen) {
    if (screen != SideScreen::NOTIFICATIONS || Store::Ready) return false;
    showStatusMessage(tr("STOREDATALOADERROR"));
    return true;
}
}

void loadHome() {
    refuseSideScreen = refusesNotifications;
    getMainNavigationButtons = mainNavigationButtons;
    showUserBar = buildUserBar;
    showBottomBar = buildBottomBar;
    Sections[MenuSection::HOME] = {showHome};
    Sections[MenuSection::PLAY] = {showPlaySection};
    Sections[MenuSection::PRACTICE] = {showPracticeSection};
    Sections[MenuSection::TOOLS] = {showToolsSection};
    Sections[MenuSection::NOTIFICATIONS] = {showNotifications};
    Sections[MenuSection::FRIENDS] = {showFriendsList};
    forgetWithPlayer([] {
        UserAccountInfo = nullptr;
        CurrentAnnouncementId = 1;
    });
    PlayerInfoSources::accountWarned = [] {
        if (isAlive(UserBar) && !UserBarHasWarnings) buildUserBar();
    };
    Store::OffersChanged.listen(reloadNavigationIfNeeded); // its tab tells of them
    BattlePass::UserDataChanged.listen(reloadNavigationIfNeeded);
    News::load();
}

void RefreshData() {
    if (Store::LastUpdate || !Store::Download()) Store::GetPlayerOffers(); // which a new catalogue brings along
    UserAccountInfo = PlayerInfo::getServerUserinfo();
    News::refresh();
}
void refreshIfOutdated() {
    const double period = get_option("autoupdate") == 1 ? 600 : 86400;
    if (News::LastRefresh < clock_real() - period) RefreshData();
}

void showStoreMain() { openSection(MenuSection::STORE); }
void showClans(const std::string& clantag) {
    clantag.empty() ? void(openSection(MenuSection::CLANS)) : Clans::showMain(clantag);
}
void showMarket() { openSection(MenuSection::MARKET); }
void showRanking() { openSection(MenuSection::RANKING); }
void showBattlepass() { openSection(MenuSection::BATTLEPASS); }
void showReplays() { openSideScreen(SideScreen::REPLAYS); }
void showNotifications() { openSideScreen(SideScreen::NOTIFICATIONS); }
void showSettings() { openSideScreen(SideScreen::SETTINGS); }
void showFriendsList() { openSideScreen(SideScreen::FRIENDS); }
void showBounties() { openSideScreen(SideScreen::BOUNTIES); }
}
