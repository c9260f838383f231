#include "client/events/hub.h"
#include "client/data/player.h"
#include "client/data/texts.h"
#include "client/home/home.h"
#include "client/home/news.h"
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

    const UIElementSize size = view->size;
    const size_t rows = events.size() > 3 ? 2 : 1, columns = (events.size() + rows - 1) / rows;
    const double width = 0.75 * size.w / double(columns), height = rows == 2 ? size.h / 2 - 5 : size.h;
    for (size_t i = 0; i < events.size(); ++i) {
        const bool isUpper = rows == 2 && i % 2 == 0, isAlone = isUpper && i + 1 == events.size();
        MenuSectionButton data = *events[i];
        data.image2 = data.image;
        data.ratio2 = data.ratio;
        data.action = [item = events[i]] { News::open(item); };
        const double y = rows == 2 && i % 2 ? height + 10 : 0;
        auto tile = MVMenu::spawnTile(
            view, {5 + width * double(i / rows), y, width - 10, rows == 1 || isAlone ? size.h : height});
        MVMenu::showHomeButton(tile, data, {.smudge = isUpper && !isAlone ? std::nullopt : std::optional(int(i) + 1)});
    }
    auto all = MVMenu::spawnTile(view, {size.w * 0.75 + 5, 0, size.w / 4 - 10, size.h});
    News::Changed.listen(all, [view] { showTiles(view); });
    MVMenu::showHomeButton(all,
                           {.title = tr("EVENTSALLEVENTS"),
                            .subtitle = tr("EVENTSALLEVENTSDESC"),
                            .ratio = 0.3,
                            .action = [view] { Events::showPassedEvents(view); }},
                           {.smudge = 3});
}
