#include "client/events/hub.h"
#include "client/data/player.h"
#include "client/data/texts.h"
#include "client/home/home.h"
#include "client/home/news.h"
#include "client/menu/layout.h"
#include "client/menu/menu.h"
#include <cmath>

// The events that the news tell of, as tiles.

using namespace EventsInternal;

void EventsInternal::showNavigation(bool showBack, std::optional<int> event) {
    std::vector<MenuNavButton> buttons{{.text = tr("NAVBUTTONTOMAIN"), .action = Events::quit}};
    if (showBack)
        buttons.push_back(
            {.text = tr("NAVBUTTONBACK"), .action = [] { Events::showEventsHome(MVMenu::CurrentSection); }});
    if (event)
        buttons.push_back(
            {.text = tr("EVENTSEVENTINFO"), .action = [event] { Events::showEventInfo(*event); }, .right = true});
    MVMenu::clearNavSection();
    MVMenu::showNavigationBar(buttons, {.customNav = true});
}

std::string EventsInternal::timeOf(int secondsLeft) {
    if (secondsLeft > 0) return tr("EVENTSENDSIN") + " " + MVMenu::getTime(secondsLeft, 2);
    return tr("EVENTSENDED") + " " + MVMenu::getTime(-secondsLeft, 2) + " " + tr("EVENTSENDEDAGO");
}

void EventsInternal::onOtherPlayer(const ElementRef& owner, Callback<void()> show) {
    ProfileChanged.listen(owner, [show, player = MV_MENU_PLAYER_INFO.username] {
        if (MV_MENU_PLAYER_INFO.username != player) show();
    });
}

namespace Events {
void quit() {
    MVMenu::clearNavSection();
    MVMenu::showNavigationBar();
    MV_MENU_EVENTS_OPEN = false;
    MV_MENU_SPECIAL_SCREEN_ISOPEN = SideScreen::NONE;
    MVMenu::openMenu(MV_LAST_MENU_SCREEN_OPEN);
}

void showEventsHome(const ElementRef& view) {
    showNavigation(false);
    MVMenu::OpenAgain = [] { showEventsHome(MVMenu::CurrentSection); };
    MV_MENU_EVENTS_OPEN = true;
    showTiles(view);
}
}

void EventsInternal::showTiles(const ElementRef& view) {
    view->kill(true);
    News::getNews();
    std::vector<NewsItemRef> events = News::Cache;
    std::erase_if(events, [](const NewsItemRef& item) { return !item->isEvent || item->isBattlePass; });
    if (events.size() < 2) return Events::showPassedEvents(view, true);

    const auto [current, all] = inColumns(view, {3 * REST, REST});
    const size_t rows = events.size() > 3 ? 2 : 1;
    const std::vector<Area> columns = inColumns(current, (events.size() + rows - 1) / rows);
    for (size_t i = 0; i < events.size(); ++i) {
        const bool isUpper = rows == 2 && i % 2 == 0, isAlone = isUpper && i + 1 == events.size();
        MenuSectionButton data = *events[i];
        data.image2 = data.image;
        data.ratio2 = data.ratio;
        data.action = [item = events[i]] { News::open(item); };
        const Area column(columns[i / rows], 5);
        auto tile = MVMenu::spawnTile(view, isAlone ? column : inRows(column, rows, 10)[i % rows]);
        MVMenu::showHomeButton(tile, data, {.smudge = isUpper && !isAlone ? std::nullopt : std::optional(int(i) + 1)});
    }
    auto tile = MVMenu::spawnTile(view, Area(all, 5));
    News::Changed.listen(tile, [view] { showTiles(view); });
    MVMenu::showHomeButton(tile,
                           {.title = tr("EVENTSALLEVENTS"),
                            .subtitle = tr("EVENTSALLEVENTSDESC"),
                            .ratio = 0.3,
                            .action = [view] { Events::showPassedEvents(view); }},
                           {.smudge = 3});
}
