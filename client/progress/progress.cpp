#include "client/progress/progress.h"
#include "client/data/downloader.h"
#include "client/home/home.h"
#include "client/progress/battlepass.h"
#include "client/progress/internal.h"
#include "engine/hooks.h"

// How the area comes into the menu.

namespace {

// The open screen is another player's.
void showAnew() {
    if (!MVMenu::isAlive(MVMenu::MenuMain) || MV_MENU_SPECIAL_SCREEN_ISOPEN != SideScreen::NOTIFICATIONS) return;
    MV_MENU_PLAYER_INFO.username.empty() ? MVMenu::leaveSideScreen() : MVMenu::showNotifications();
}
}

void Progress::load() {
    MVMenu::SideScreens[SideScreen::NOTIFICATIONS] = {Notifications::showMain, Notifications::quit};
    BattlePass::loadBattlePass();
    Quests::load();
    forgetWithPlayer([] {
        Notifications::forgetCounts();
        Inbox::forget();
        remove_hooks(Rewards::HookName); // a claim that was to be repeated
        if (MV_MENU_SPECIAL_SCREEN_ISOPEN == SideScreen::NOTIFICATIONS) Downloader::SafeCall(showAnew);
    });
}
