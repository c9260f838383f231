#include "client/data/request.h"
#include "client/progress/internal.h"
#include "engine/console.h"
#include "engine/network.h"

// The player's messages, beside the one that is open.

namespace {

constexpr double rowHeight = 50;

struct Screen {
    ElementRef panel, loading; // of the open message
    NotificationMessageRef open;
    Marked marked;                // its row
    Shared<double> position = 0.; // of the list
};
using ScreenRef = std::shared_ptr<Screen>;

void tell(const ElementRef& view, const std::string& text) {
    view->addChild({.shift = {20, 20}})->addAdaptedText(text);
}
void showError(const ElementRef& view) { tell(view, tr("ERRORTRYAGAIN")); }

void fillRow(const ElementRef& row, const NotificationMessage& message) {
    Area rest(row, 10, 0);
    const Area aside = rest.takeRight(row->size.w / 3 - 10, 5);
    const auto [user, date] = inRows({aside, 0, 4}, {REST, REST});
    if (!message.read) {
        const Area mark = rest.takeStart(std::min(60., row->size.w / 6), 10);
        addPart(row, {mark, 0, 13}, {.bgColor = MV_MENU_DEFAULT_BLUE, .shapeType = ROUNDED, .rounded = 12})
            ->addChild({.shift = {6, 2}})
            ->addAdaptedText(tr("WORDNEW"), {.maxscale = 0.7});
    }
    MVMenu::spawnLabel(row, rest, message.title, {.align = LEFTMID, .maxscale = 0.8, .col1 = message.textColor});
    AdaptedTextOptions sender{.align = RIGHTBOT, .maxscale = 0.75};
    if (message.nameColor) sender.col1 = *message.nameColor;
    MVMenu::spawnLabel(row, user, message.user, sender);
    MVMenu::spawnLabel(row, date, message.date, {.font = FONTS::LMEDIUM, .align = RIGHT, .maxscale = 0.6});
}

void markRead(const ScreenRef& screen) {
    if (std::exchange(screen->open->read, true)) return;
    if (const ElementRef& row = screen->marked.element(); MVMenu::isAlive(row)) {
        row->kill(true);
        fillRow(row, *screen->open);
    }
    if (MV_MENU_NOTIFICATIONS_UNREAD_COUNT <= 0) return;
    --MV_MENU_NOTIFICATIONS_UNREAD_COUNT;
    Notifications::showNavigation();
}

void loadNotificationText(const ScreenRef& screen) {
    const auto message = screen->open;
    const auto show = [screen, message] { Notifications::showNotificationText(screen->panel, message); };
    screen->panel->kill(true);
    if (message->text) return show();
    screen->loading = MVMenu::displayLoadingMark(screen->panel, tr("NOTIFICATIONSLOADINGPM"));
    Request::send({.call = [id = message->id] { get_notifications_pmtext(id); },
                   .name = "net_notifications",
                   .during = screen->loading,
                   .ofPlayer = true,
                   .success =
                       [screen, message, show](const std::string& reply) {
                           message->text = Notifications::fixBBCode(reply);
                           show();
                           markRead(screen);
                       },
                   .refused = [screen](const std::string& why) { tell(screen->panel, why); },
                   .failure = [screen] { showError(screen->panel); },
                   .isWritten = true});
}

void fillHead(const ElementRef& bar) {
    MVMenu::spawnTitle(bar, Area(bar, bar->size.h, 5), tr("NOTIFICATIONSHEADER"));
    auto button = MVMenu::spawnButton(
        bar, Area(bar, 10, 7).takeRight(bar->size.h - 14), {}, [] { Notifications::prepareNotifications(true); },
        MV_MENU_BUTTON_TRANS);
    button->addChild({.shift = {5, 5}, .bgImage = "../textures/menu/general/buttons/reload.tga"});
}

void listMessages(const ElementRef& panel, const ScreenRef& screen) {
    panel->kill(true);
    const auto messages = Inbox::messages();
    const auto fill = [screen, messages](const ElementRef& row, size_t place) {
        fillRow(row, *messages[place]);
        if (messages[place] == screen->open) screen->marked.mark(row, MV_MENU_DEFAULT_DARKEST_COLOR);
        row->addMouseUpHandler([screen, message = messages[place], row = row.get()] {
            if (MVMenu::isAlive(screen->loading)) return; // one at a time
            screen->open = message;
            screen->marked.mark(row->shared_from_this(), MV_MENU_DEFAULT_DARKEST_COLOR);
            loadNotificationText(screen);
        });
    };
    const ScrollableList list = MVMenu::showList(panel, {.emptyText = tr("NOTIFICATIONSEMPTY"),
                                                         .count = messages.size(),
                                                         .rowHeight = rowHeight,
                                                         .fill = fill,
                                                         .position = screen->position});
    fillHead(list.firstBar);
}

void showNotifications(const ElementRef& view) {
    usage_event("notifications");
    view->kill(true);
    const auto [panel, open] = MVMenu::addPanels(view, {0.4 * REST, 0.6 * REST}, true);
    const auto screen = std::make_shared<Screen>();
    screen->panel = open;
    if (!Inbox::messages().empty()) screen->open = Inbox::messages()[0];
    listMessages(panel, screen);
    Inbox::Changed.listen(panel, [panel = panel.get(), screen] { // who reads another message goes on
        const bool isReading = in_array(screen->open, Inbox::messages());
        isReading ? listMessages(panel->shared_from_this(), screen) : Notifications::prepareNotifications();
    });
    if (screen->open) loadNotificationText(screen);
}
}

void Notifications::prepareNotifications(bool forceReload) {
    if (!MVMenu::isAlive(MVMenu::CurrentSection)) MVMenu::CreateCurrentSectionView();
    const ElementRef section = MVMenu::CurrentSection;
    if (!forceReload && Inbox::isCurrent()) return showNotifications(section);
    section->kill(true);
    getTotalNotifications(true);
    const ElementRef panel = MVMenu::spawnPanel(section);
    Request::send({.call = [] { get_notifications(); },
                   .name = "net_notifications",
                   .during = MVMenu::displayLoadingMark(panel, tr("NOTIFICATIONSLOADING")),
                   .ofPlayer = true,
                   .success =
                       [section, panel](const std::string& reply) {
                           if (!Inbox::getNetworkNotifications(reply)) return showError(panel);
                           showNavigation();
                           showNotifications(section);
                       },
                   .refused = [panel](const std::string& why) { tell(panel, why); },
                   .failure = [panel] { showError(panel); }});
}
