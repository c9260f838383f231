#include "client/data/webpage.h"
#include "client/home/home.h"
#include "client/home/internal.h"
#include "client/menu/layout.h"
#include "client/store/store.h"
#include "engine/console.h"
#include "engine/downloads.h"
#include "engine/platform.h"
#include "engine/text.h"

// The buttons in the bottom corners, and the version.

namespace MVMenu {
namespace {

double buttonSize() { return 50 * MV_MENU_GLOBAL_SCALE; }

int waitingCount() {
    return MV_MENU_NOTIFICATIONS_COUNT + MV_MENU_NOTIFICATIONS_UNREAD_COUNT + MV_MENU_QUESTS_GLOBAL_COUNT +
           MV_MENU_QUESTS_COUNT;
}

ElementRef addButton(const ElementRef& bar, double x, const char* image, std::string_view caption,
                     Callback<void()> action) {
    const double size = buttonSize();
    auto button = bar->addChild({.pos = {x, 0},
                                 .size = {size, size},
                                 .bgImage = image,
                                 .imageColor = MV_MENU_DEFAULT_BG_COLOR,
                                 .imageHoverColor = MV_MENU_DEFAULT_LIGHTER_COLOR,
                                 .imagePressedColor = MV_MENU_DEFAULT_DARKER_COLOR,
                                 .disableUnload = true,
                                 .interactive = true});
    const ElementRef popup = is_mobile() ? nullptr : displayPopup(button, caption, {.side = POPUP_ABOVE});
    button->addMouseUpHandler([action, popup] {
        Store::endPreview();
        action();
        if (popup) popup->hide(true);
    });
    return button;
}

void addBadge(const ElementRef& button) {
    const double height = buttonSize() / 2;
    NotificationsCount = button->addChild({.pos = {-height, 0},
                                           .size = {height, height},
                                           .bgColor = MV_MENU_DEFAULT_ORANGE,
                                           .shapeType = ROUNDED,
                                           .rounded = height / 2,
                                           .uiColor = UICOLORBLACK});
    button->addCustomDisplay([badge = NotificationsCount, height, shown = -1]() mutable {
        const int count = waitingCount();
        if (badge->displayed != (count > 0)) badge->setVisible(count > 0);
        if (std::exchange(shown, count) == count) return;
        badge->size.w = std::clamp(shownWidth(num(count), FONTS::MEDIUM) * 0.9, height, 2 * height);
        badge->moveTo(-badge->size.w);
        badge->addAdaptedText(num(count), {.font = FONTS::MEDIUM, .maxscale = 0.7, .minscale = 0.1});
    });
}

void buildLeft(double margin) {
    const double s = MV_MENU_GLOBAL_SCALE, size = buttonSize();
    const bool isHidden = isAlive(BottomLeftBar) && !BottomLeftBar->displayed; // by a side screen
    if (isAlive(BottomLeftBar))
        BottomLeftBar->kill(true);
    else
        BottomLeftBar = MenuMain->addChild(
            {.pos = {margin * s - 10, -1.4 * size}, .size = {110 * s, size}, .interactive = is_mobile()});

    Area free(BottomLeftBar, 10);
    const auto add = [&](const char* image, std::string_view caption, Callback<void()> action) {
        return addButton(BottomLeftBar, free.takeLeft(size, 10).x, image, caption, std::move(action));
    };
    const auto toggle = [](int screen) { return [screen] { toggleSideScreen(screen); }; };
    if (!MV_MENU_PLAYER_INFO.username.empty()) {
        add(MV_MENU_FRIENDS_BUTTON, tr("FRIENDSLISTTITLE"), toggle(SideScreen::FRIENDS));
        addBadge(add(MV_MENU_NOTIFICATIONS_BUTTON, tr("NOTIFICATIONSTITLE"), toggle(SideScreen::NOTIFICATIONS)));
        add(MV_MENU_BOUNTY_BUTTON, tr("BOUNTIESTITLE"), toggle(SideScreen::BOUNTIES));
    }
    add(MV_MENU_DISCORD_BUTTON, tr("DISCORDSERVER"), [] {
        usage_event("discord");
        openPage(WEBSITE + "discord.php");
    });
    BottomLeftBar->size.w = free.x;
    if (isHidden) BottomLeftBar->hide();
}

void buildRight(double margin) {
    const double s = MV_MENU_GLOBAL_SCALE, size = buttonSize();
    if (isAlive(BottomRightBar))
        BottomRightBar->kill(true);
    else
        BottomRightBar = MenuMain->addChild(
            {.pos = {-(margin + 110) * s, -1.4 * size}, .size = {120 * s, size}, .interactive = is_mobile()});

    double x = -20 - size;
    if (!is_mobile()) {
        addButton(BottomRightBar, x, MV_MENU_QUIT_BUTTON, tr("QUITTITLE"), [] { open_menu(MenuId::DISPLAY_QUIT); });
        x -= size + 10;
    }
    addButton(BottomRightBar, x, MV_MENU_SETTINGS_BUTTON, tr("SETTINGSTITLE"),
              [] { toggleSideScreen(SideScreen::SETTINGS); });
}

void addVersion() {
    static ElementRef line;
    if (isAlive(line)) line->kill();
    const double height = 25 * std::max(MV_MENU_GLOBAL_SCALE, 0.5); // under the buttons in small windows too
    line = addPart(MenuMain, Area(MenuMain, std::max(SAFE_X, 10.)).takeBottom(height).takeRight(300));
    line->addCustomDisplay(
        true, [e = line.get(), version = "v" + MORVANTA_VERSION + BETA_VERSION + "." + BUILD_VERSION] {
            e->uiText(get_downloads().empty() ? version : tr("DOWNLOADINGFILESWAIT"),
                      {.font = FONTS::LMEDIUM, .align = RIGHTMID, .scale = 0.5, .col1 = Tint(0, 0, 0, 0.7)});
        });
}
}

void buildBottomBar(bool leftOnly) {
    if (!isAlive(MenuMain)) return;
    const double margin = std::max(SAFE_X, 45.);
    buildLeft(margin);
    if (leftOnly) return;
    buildRight(margin);
    addVersion();
}
}
