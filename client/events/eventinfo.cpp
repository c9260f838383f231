#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/data/player.h"
#include "client/data/request.h"
#include "client/data/texts.h"
#include "client/data/webpage.h"
#include "client/events/hub.h"
#include "client/home/news.h"
#include "client/menu/layout.h"
#include "client/menu/lists.h"
#include "client/menu/menu.h"
#include "client/store/store.h"
#include "client/tutorials/tutorials.h"
#include "client/ui/listen.h"
#include "client/ui/text.h"
#include "engine/console.h"
#include "engine/downloads.h"
#include "engine/network.h"
#include <cmath>

// What an event is about, what can be won, and the way into it.

using namespace EventsInternal;

namespace {

constexpr double barHeight = 60, rowHeight = 41;

// Rows between two bars: in the middle, or scrolling where there are too many.
class Rows {
    ScrollableList list;

public:
    Rows(const ElementRef& view, const Color& accent)
        : list(MVMenu::prepareScrollableList(view, {.firstBarSize = barHeight, .accentColor = accent})) {
        list.scrollBackground->bgColor = Color{0, 0, 0, 0};
    }
    double width() const { return list.listingHolder->size.w; }
    size_t count() const { return list.listingHolder->child.size(); }
    ElementRef add() { return addRow(list.listingHolder, rowHeight); }
    void addTitle(std::string_view text) {
        add()->addAdaptedText(text, {.font = FONTS::BIG, .maxscale = MVMenu::headingScale(0.6)});
    }
    void finish() {
        const std::vector<ElementRef> rows = list.listingHolder->child;
        const double room = list.listingHolder->size.h, all = rowHeight * double(rows.size());
        if (all > room)
            MVMenu::scrollRows(list, rows);
        else
            for (const ElementRef& row : rows) row->moveTo({}, row->shift.y + std::ceil((room - all) / 2));
    }
};

// ---- Its description

void addText(Rows& rows, const std::string& text) {
    const std::vector<std::string> lines = textAdapt(text, FONTS::LMEDIUM, 0.9, rows.width() - 80);
    for (size_t i = 0; i < lines.size(); i += 2) {
        auto row = rows.add();
        const std::string second = i + 1 < lines.size() ? lines[i + 1] : "";
        row->addCustomDisplay(true, [row = row.get(), first = lines[i], second] {
            row->uiText(first, {.font = FONTS::LMEDIUM, .align = CENTER, .scale = 0.85});
            if (!second.empty())
                row->uiText(second, {.y = rowHeight / 2, .font = FONTS::LMEDIUM, .align = CENTER, .scale = 0.85});
        });
    }
}

void showEventDescription(const ElementRef& view, const NewsEventItemData& event) {
    Rows rows(view, event.accentColor);
    for (const auto& [slot, section] : event.data) {
        if (rows.count()) rows.add();
        if (!section.imagetitle.empty()) {
            const double height = std::min(rowHeight, (rows.width() - 20) / 8);
            auto row = rows.add();
            addPart(row, centred(row, 8 * height, height), {.bgImage = section.imagetitle});
        } else if (!section.title.empty())
            rows.addTitle(section.title);
        if (!section.desc.empty()) addText(rows, section.desc);
    }
    rows.finish();
}

// ---- Its prizes

void showPrizeInfo(const ElementRef& row, const Prize& prize) {
    Area rest = inColumns(Area(row, 0, 2), {12, REST, 10})[1];
    addPart(row, centred(rest.takeStart(6, 10), 6), {.bgColor = *row->uiColor, .shapeType = ROUNDED, .rounded = 3});
    showPrizeIcon(row, rest.takeStart(rest.h, 10), prize);
    MVMenu::spawnLabel(row, rest, prize.itemname, {.align = LEFTMID});
}

void showEventPrizes(const ElementRef& view, const NewsEventItemData& event) {
    Rows rows(view, event.accentColor);
    rows.addTitle("Prizes");
    for (int slot = 1; event.prizes.contains(slot); ++slot) {
        const NewsEventPrizeBit& block = event.prizes.at(slot);
        if (slot > 1) rows.add();
        if (!block.info.empty()) {
            const ElementRef row = rows.add();
            MVMenu::spawnLabel(row, Area(row, 10, 2), block.info);
        }
        if (block.qc) showPrizeInfo(rows.add(), prizeOfQc(block.qc));
        if (block.st) showPrizeInfo(rows.add(), {num(block.st) + " " + tr("WORDDARIZAZIZUS"), prizeOfSt(1).icon});
        if (block.bpxp)
            showPrizeInfo(rows.add(), {numberFormat(block.bpxp) + " " + tr("BATTLEPASSEXPERIENCE"),
                                       "../textures/menu/battlepass/experience.tga"});
        for (const int item : block.itemids) showPrizeInfo(rows.add(), prizeOfItem(item));
    }
    rows.finish();
}

// ---- The way into it

// Until its files are there it can't be played.
void awaitFiles(const ElementRef& button, const NewsEventItemData& event) {
    const auto isAsked = std::make_shared<bool>(false);
    if (!EventsOnline::checkFiles(event.eventid, event.requireMod)) {
        *isAsked = true;
        const auto answered = [isAsked] { *isAsked = false; };
        Request::send({.call = [id = event.eventid] { download_server_file("tutorial_" + id, 0); },
                       .name = "eventfiles",
                       .success = answered,
                       .failure = answered});
    }
    if (!button) return;
    await(button, [button = button.get(), isAsked, id = event.eventid, frames = 0.]() mutable {
        const std::vector<std::string> downloads = get_downloads();
        const bool isComing = *isAsked || std::ranges::any_of(downloads, [&](const std::string& file) {
            return file.find(id) != file.npos;
        });
        if (isComing == button->isActive()) button->setActive(!isComing, true);
        frames += UIElement::frames;
        return !isComing && ((downloads.empty() && frames > 50) || frames > 600);
    });
}

void addButtons(const ElementRef& window, const NewsEventItemData& event) {
    const bool hasPage = !event.forumlink.empty(),
               canPlay = !event.eventid.empty() && !MV_MENU_PLAYER_INFO.username.empty();
    const double inset = std::clamp((window->size.w - 600) / 2, 10., 100.);
    Area row = Area(window, inset, 10).takeBottom(barHeight - 20);
    if (!hasPage || !canPlay) row = centred(row, 0.4 * row.w, row.h);
    const double width = hasPage && canPlay ? row.w / 2.2 : row.w;
    const ButtonColors colors{event.uiColor, event.buttonHoverColor, event.buttonPressedColor};
    const auto add = [&](const Area& place, std::string_view text, Callback<void()> action) {
        auto button = MVMenu::spawnButton(window, place, {}, std::move(action), colors);
        button->uiColor = event.accentColor;
        if (!text.empty()) button->addAdaptedText(text);
        return button;
    };
    if (hasPage) {
        auto button = add(row.takeLeft(width), {}, [page = event.forumlink] { openPage(page, false); });
        MVMenu::showTextExternal(button, tr("EVENTSVIEWONFORUM"), true);
    }
    ElementRef play;
    if (canPlay)
        play = add(row.takeRight(width), event.actionText.empty() ? tr("EVENTSPLAY") : event.actionText,
                   [id = event.eventid] {
                       close_menu();
                       EventsOnline::playEvent(id);
                   });
    if (!event.eventid.empty()) awaitFiles(play, event);
}

void addPicture(const ElementRef& window, const NewsEventItemData& event) {
    const std::string picture =
        event.image.empty() ? "../textures/menu/promo/events/" + event.eventid + ".tga" : event.image;
    if (!Files::Exists("../data/" + picture.substr(3))) return; // pictures are named from there
    addPart(window, Area(window, 0, barHeight),
            {.bgImage = picture, .imageColor = {1, 1, 1, 1 - event.overlaytransparency}, .disableUnload = true});
}

void addCloseButton(const ElementRef& window, const Area& place, const NewsEventItemData& event) {
    auto close = addPart(window, place,
                         {.bgColor = event.uiColor,
                          .hoverColor = event.buttonHoverColor,
                          .pressedColor = event.buttonPressedColor,
                          .shapeType = ROUNDED,
                          .rounded = 4,
                          .interactive = true});
    close->addChild({.shift = {5, 5}, .bgImage = MV_MENU_BUTTON_CROSSWHITE, .imageColor = event.accentColor});
    close->addMouseUpHandler([overlay = window->parent.get()] { overlay->kill(); });
}

void fillWindow(const ElementRef& window, const NewsEventItemData& event) {
    const auto [about, prizes] = inColumns(window, {0.6 * REST, event.prizes.empty() ? 0 : 0.4 * REST});
    const auto [title, closing] = inColumns(Area(window).takeTop(barHeight), {REST, barHeight});
    const UIElementOptions part{.shapeType = ROUNDED, .rounded = 4};
    if (!event.eventid.empty() || !event.image.empty()) addPicture(window, event);
    showEventDescription(addPart(window, about, part), event);
    if (!event.prizes.empty()) showEventPrizes(addPart(window, prizes, part), event);
    MVMenu::spawnTitle(window, Area(title, 15, 5), event.name, 0.65, LEFTMID);
    addButtons(window, event);
    addCloseButton(window, Area(closing, 10, 10), event);
}
}

bool Events::showEventInfo(int id) {
    if (!Store::Ready) return MVMenu::showStatusMessage(tr("EVENTSWAITFORSTORE")), false;
    const auto events = News::getEvents();
    const auto found = events.find(id);
    if (found == events.end()) return MVMenu::showStatusMessage(tr("EVENTSWAITFORNEWS")), false;
    const NewsEventItemData& event = found->second;

    MV_MENU_SPECIAL_SCREEN_ISOPEN = SideScreen::EVENT_INFO;
    const ElementRef overlay =
        MVMenu::spawnWindowOverlay({.withMouseHandler = true, .killAction = [] {
                                        if (MV_MENU_SPECIAL_SCREEN_ISOPEN == SideScreen::EVENT_INFO)
                                            MV_MENU_SPECIAL_SCREEN_ISOPEN = SideScreen::NONE;
                                    }});
    onOtherPlayer(overlay, [overlay, id] { // guests can't play
        overlay->kill();
        showEventInfo(id);
    });
    const double side = std::min(WIN_H - 200, (WIN_W - 200) / 2); // small windows are filled more
    const double s = std::max(side, std::min(WIN_H - 200, 400.)),
                 width = std::max(2 * side - 200, std::min(WIN_W - 100, 640.));
    const Area place = inRows(overlay, {5 * REST, s, 3 * REST})[1]; // a little below the middle
    fillWindow(addPart(overlay, centred(place, width, s),
                       {.bgColor = event.accentColor,
                        .shapeType = ROUNDED,
                        .rounded = 4,
                        .uiColor = event.uiColor,
                        .interactive = true}),
               event);
    return true;
}

void Events::showBattlepassInfo() {
    News::getNews();
    for (const NewsItemRef& item : std::vector(News::Cache))
        if (item->isBattlePass) showEventInfo(item->eventid.value_or(1));
}
