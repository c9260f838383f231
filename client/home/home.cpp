#include "client/home/home.h"
#include "client/events/events.h"
#include "client/home/news.h"
#include "client/menu/layout.h"
#include "client/tutorials/tutorials.h"
#include "client/ui/listen.h"
#include "engine/console.h"
#include "engine/draw.h"

// The news: a carousel that turns every ten seconds, the featured event, and the way to all events.

namespace MVMenu {
namespace {

constexpr double turnEvery = 10, bannerRatio = 1.513;

struct Home {
    ElementRef area, top; // the carousel, and what is drawn over its tiles
    std::vector<NewsItemRef> items;
    std::vector<ElementRef> tiles;
    HomeButton first;
    double start = 0; // of the tile that is shown
    bool paused = false;
};
using HomeRef = std::shared_ptr<Home>;

std::string eventName(const std::string& title) {
    std::string name;
    for (const char c : lower(title))
        if (isLetterOrDigit(c)) name += c;
    return name.empty() ? "untitled" : name;
}

// The item as a tile that also reports the click and remembers that it was read.
MenuSectionButton tileOf(const HomeRef& home, const NewsItemRef& item, const char* event) {
    MenuSectionButton tile = *item;
    tile.action = [home, item, event] {
        usage_event(event + eventName(item->title));
        News::open(item);
        home->paused = true;
    };
    return tile;
}

void addNewCaption(const ElementRef& tile, const NewsItemRef& item, bool atRight) {
    if (item->isRead) return;
    item->newCaption = tile->addChild({.pos = {atRight ? -85 : 0, atRight ? 5 : 0},
                                       .size = {80, 30},
                                       .bgColor = MV_MENU_DEFAULT_ORANGE,
                                       .shapeType = ROUNDED,
                                       .rounded = 15,
                                       .uiColor = UICOLORBLACK});
    item->newCaption->addAdaptedText(tr("WORDNEW") + "!", {.font = FONTS::BIG, .maxscale = MVMenu::headingScale(0.45)});
}

void turn(const HomeRef& home, int direction) {
    const int count = int(home->tiles.size()), shown = CurrentAnnouncementId;
    if (shown < 1 || shown > count) return;
    home->tiles[shown - 1]->hide(true);
    CurrentAnnouncementId = (shown - 1 + direction + count) % count + 1;
    home->tiles[CurrentAnnouncementId - 1]->show(true);
    home->top->reload();
    home->start = UIElement::clock;
    home->paused = false;
    UIElement::handleMouseHover(MOUSE_X, MOUSE_Y);
}

void addProgress(const HomeRef& home) {
    const auto &picture = home->first.imageBoundary, &band = home->first.button;
    const bool isCut = picture->size.h < home->first.image->size.h; // by the text, whose width the bar takes
    const double width = isCut ? band->size.w : picture->size.w;
    const double x = (home->area->size.w - width) / 2;
    const double y = picture->pos.y + picture->size.h - home->area->pos.y - 5;
    auto bar = home->top->addChild({.pos = {x, y}, .size = {0, 5}, .bgColor = UICOLORWHITE});
    bar->addCustomDisplay(
        [home, bar = bar.get(), width] {
            const double passed = (UIElement::clock - home->start) / turnEvery;
            bar->bgColor->a = home->paused ? 0 : 1;
            bar->size.w = width * std::clamp(passed, 0., 1.);
        },
        true);
}

void addArrow(const HomeRef& home, int direction, const char* image) {
    const auto& picture = home->first.image;
    const double y = picture->pos.y - home->area->pos.y + picture->size.h / 2 - 32;
    auto arrow = home->top->addChild({.pos = {direction < 0 ? 10 : -74, y},
                                      .size = {64, 64},
                                      .bgImage = image,
                                      .imageColor = {1, 1, 1, 0.7},
                                      .imageHoverColor = UICOLORWHITE,
                                      .imagePressedColor = MV_MENU_DEFAULT_LIGHTEST_COLOR,
                                      .disableUnload = true,
                                      .interactive = true,
                                      .hoverThrough = true});
    arrow->addMouseUpHandler([home, direction] { turn(home, direction); });
}

void showCarousel(const HomeRef& home) {
    home->top = home->area->addChild({});
    // Drawn before the tiles, so that no frame has two of them.
    inEachFrame(home->area, [home] {
        if (home->tiles.size() > 1 && !home->paused && UIElement::clock > home->start + turnEvery) turn(home, 1);
    });
    for (size_t i = 0; i < home->items.size(); ++i) {
        auto tile = spawnTile(home->area, Area(home->area));
        const auto parts = showHomeButton(tile, tileOf(home, home->items[i], "newsview"), {.smudge = 1});
        if (i == 0) home->first = parts;
        addNewCaption(tile, home->items[i], false);
        tile->hide(true);
        home->tiles.push_back(tile);
    }
    if (home->tiles.empty()) return;
    if (CurrentAnnouncementId > int(home->tiles.size())) CurrentAnnouncementId = 1;
    home->tiles[CurrentAnnouncementId - 1]->show(true);
    home->start = UIElement::clock;
    if (home->tiles.size() > 1) {
        addProgress(home);
        addArrow(home, -1, "../textures/menu/general/buttons/arrowleft.tga");
        addArrow(home, 1, "../textures/menu/general/buttons/arrowright.tga");
    }
    home->top->reload();
}

void showEvents(const HomeRef& home, const NewsItemRef& featured, const Area& place) {
    const MenuSectionButton allEvents{
        .title = tr("EVENTSALLEVENTS"), .ratio = 0.3, .action = [] { Events::showEventsHome(CurrentSection); }};
    if (featured && featured->id.value_or(0) > 9) {
        const auto [picturePlace, rest] = inRows(place, {(place.w - 10) / bannerRatio + 10, REST}, 10);
        const ElementRef banner = spawnTile(CurrentSection, picturePlace), all = spawnTile(CurrentSection, rest);
        MenuSectionButton picture = tileOf(home, featured, "eventfeatured");
        picture.title = picture.subtitle = "";
        showHomeButton(banner, picture);
        addNewCaption(banner, featured, true);
        showHomeButton(all, allEvents, {.smudge = 2});
        return;
    }
    // Without a banner one tile takes all of the height.
    MenuSectionButton tile = allEvents;
    if (featured) {
        const bool isGuest = MV_MENU_PLAYER_INFO.username.empty();
        tile = tileOf(home, featured, "eventfeatured");
        if (!isGuest) {
            tile.title = allEvents.title;
            tile.subtitle = featured->title;
            tile.action = allEvents.action;
        }
    }
    showHomeButton(spawnTile(CurrentSection, place), tile, {.smudge = 2});
}

// The last featured item that the player hasn't read, or any of those that he has.
NewsItemRef chooseFeatured(const std::vector<NewsItemRef>& featured) {
    for (size_t i = featured.size(); i-- > 0;)
        if (!featured[i]->isRead) return featured[i];
    return featured.empty() ? nullptr : featured[table::randomPlace(featured.size())];
}

void waitForNews() {
    auto panel = spawnPanel(CurrentSection);
    awaitData(panel, {.message = tr("NEWSDOWNLOADING"),
                      .isThere = [] { return News::getNews(); },
                      .show =
                          [panel] {
                              panel->kill();
                              showHome();
                          },
                      .askAgain = News::refresh});
}
}

void showHome() {
    if (!isAlive(CurrentSection)) CreateCurrentSectionView();
    if (!News::getNews()) return waitForNews();
    usage_event("news");

    const double bannerHeight = 0.7 * CurrentSection->size.h - 15; // at most
    const auto [carousel, events] =
        inColumns(Area(CurrentSection, 5), {REST, std::min(bannerHeight * bannerRatio, WIN_W / 3)}, 10);
    const auto home = std::make_shared<Home>();
    std::vector<NewsItemRef> featured;
    for (const NewsItemRef& item : News::Cache) (item->featured ? featured : home->items).push_back(item);
    std::ranges::stable_partition(home->items, [](const NewsItemRef& item) { return !item->isRead; });

    home->area = addPart(CurrentSection, carousel);
    showCarousel(home);
    showEvents(home, chooseFeatured(featured), events);
    if (std::ranges::any_of(News::Cache, [](const NewsItemRef& item) { return item->id.has_value(); })) return;
    News::Changed.listen(home->area, [] { // the built-in ones give way to those that come late
        CurrentSection->kill(true);
        showHome();
    });
}
}
