#include "client/base/lines.h"
#include "client/data/request.h"
#include "client/progress/internal.h"
#include "client/progress/progress.h"
#include "client/store/store.h"
#include "engine/clock.h"
#include "engine/network.h"

// The bar over the notifications' tabs, and how many messages wait for the player.

namespace {

double asked = never;

void count(std::string_view reply) {
    const size_t key = reply.find("TOTALMSGS");
    const int unread = key == reply.npos ? 0 : digitsIn(linesOf(reply.substr(key))[0]).value_or(0);
    if (std::exchange(MV_MENU_NOTIFICATIONS_UNREAD_COUNT, unread) != unread) Notifications::refreshTabs();
}

MenuNavButton tab(int id, std::string_view key, int count, Callback<void()> show) {
    return {.text = tr(key),
            .misctext = count > 0 ? num(count) : "",
            .sectionId = id,
            .action =
                [id, show] {
                    MV_MENU_NOTIFICATIONS_LASTSCREEN = id;
                    const int before = std::exchange(MV_MENU_SPECIAL_SCREEN_ISOPEN, SideScreen::NOTIFICATIONS);
                    if (before != SideScreen::NOTIFICATIONS) Notifications::showNavigation(); // from the battle pass
                    show();
                },
            .right = true};
}

// Nothing of another tab stays below this one.
void showInstead(std::string_view text) {
    MVMenu::CurrentSection->kill(true);
    MVMenu::spawnPanel(MVMenu::CurrentSection)->addAdaptedText(text);
}
}

std::vector<MenuNavButton> Notifications::getNavigationButtons(bool showBack, Callback<void()> backAction) {
    const MenuNavButton back = showBack ? MenuNavButton{.text = tr("NAVBUTTONBACK"),
                                                        .action = backAction ? backAction : Callback<void()>(showMain)}
                                        : MenuNavButton{.text = tr("NAVBUTTONTOMAIN"), .action = quit};
    std::vector<MenuNavButton> buttons = {
        back, tab(LOGIN_REWARDS, "NAVBUTTONLOGINREWARDS"_key, 0, showLoginRewards),
        tab(QUESTS, "NAVBUTTONQUESTS"_key, MV_MENU_QUESTS_GLOBAL_COUNT + MV_MENU_QUESTS_COUNT,
            [] { Quests::showMain(); }),
        tab(MESSAGES, "MESSAGESTITLE"_key, MV_MENU_NOTIFICATIONS_UNREAD_COUNT, [] { prepareNotifications(); })};
    if (Rewards::isWaiting()) buttons[1].misctext = "!";
    return buttons;
}

void Notifications::showNavigation(std::vector<MenuNavButton> buttons, int tab) {
    MVMenu::showNavigationBar(std::move(buttons), {.customNav = true, .customNavHighlight = true, .selectedId = tab});
}

void Notifications::refreshTabs() {
    if (MV_MENU_SPECIAL_SCREEN_ISOPEN == SideScreen::NOTIFICATIONS && MVMenu::isAlive(MVMenu::MenuMain))
        showNavigation();
}

static void showLastTab() {
    MV_MENU_SPECIAL_SCREEN_ISOPEN = SideScreen::NOTIFICATIONS;
    MVMenu::OpenAgain = showLastTab;
    Notifications::showNavigation();
    for (const MenuNavButton& button : Notifications::getNavigationButtons())
        if (button.sectionId == MV_MENU_NOTIFICATIONS_LASTSCREEN) return Callback<void()>(button.action)();
}
void Notifications::showMain() {
    if (Rewards::isWaiting()) MV_MENU_NOTIFICATIONS_LASTSCREEN = LOGIN_REWARDS;
    showLastTab();
}

void Notifications::quit() { MVMenu::leaveSideScreen(); }

void Notifications::showLoginRewards() {
    const LoginRewards rewards = PlayerInfo::getLoginRewards();
    if (!rewards.days && !rewards.available && !rewards.timeLeft) {
        refresh_reward();
        return showInstead(tr("REWARDSCLAIMNETWORKERROR"));
    }
    if (!Store::Ready || !Rewards::ParseData()) return showInstead(tr("STOREDATALOADERROR"));
    Rewards::showMain(MVMenu::CurrentSection, rewards);
}

void Notifications::getTotalNotifications(bool forceReload) {
    if (!forceReload && clock_real() - asked <= period) return;
    asked = clock_real();
    Request::send({.call = get_notifications_count,
                   .name = "net_notifications",
                   .ofPlayer = true,
                   .success = count,
                   .failure = [] {}});
}

void Notifications::forgetCounts() {
    asked = never;
    MV_MENU_NOTIFICATIONS_COUNT = MV_MENU_NOTIFICATIONS_UNREAD_COUNT = MV_MENU_QUESTS_GLOBAL_COUNT =
        MV_MENU_QUESTS_COUNT = 0;
    MV_MENU_NOTIFICATION_LOGINREWARDS = false;
}
