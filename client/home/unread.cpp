#include "client/base/lines.h"
#include "client/home/home.h"
#include "client/home/internal.h"
#include "client/menu/request.h"
#include "engine/clock.h"
#include "engine/network.h"

// What waits for the player, as the badge of the notifications button counts it.

namespace {

constexpr double period = 120, never = -1000; // seconds
double asked = never;

void count(std::string_view reply) {
    const size_t key = reply.find("TOTALMSGS");
    MV_MENU_NOTIFICATIONS_UNREAD_COUNT = key == reply.npos ? 0 : digitsIn(linesOf(reply.substr(key))[0]).value_or(0);
}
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

void MVMenu::forgetNotifications() {
    asked = never;
    MV_MENU_NOTIFICATIONS_COUNT = MV_MENU_NOTIFICATIONS_UNREAD_COUNT = MV_MENU_QUESTS_GLOBAL_COUNT =
        MV_MENU_QUESTS_COUNT = MV_MENU_QUEST_NOTIFICATIONS = 0;
    MV_MENU_NOTIFICATION_LOGINREWARDS = false;
}
