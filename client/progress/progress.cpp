#include "client/progress/progress.h"
#include "client/progress/battlepass.h"
#include "client/progress/internal.h"

// How the area comes into the menu.

void Progress::load() {
    MVMenu::SideScreens[SideScreen::NOTIFICATIONS] = {
        .open = Notifications::showMain, .quit = Notifications::quit, .owner = MVMenu::Screen::MEMBERS};
    BattlePass::loadBattlePass();
    Quests::load();
    forgetWithPlayer([] {
        Notifications::forgetCounts();
        Inbox::forget();
        Rewards::forget();
    });
}
