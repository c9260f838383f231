#include "client/base/characters.h"
#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/base/outside.h"
#include "client/data/request.h"
#include "client/data/texts.h"
#include "client/events/hub.h"
#include "client/home/home.h"
#include "client/home/news.h"
#include "client/menu/layout.h"
#include "client/menu/lists.h"
#include "client/menu/menu.h"
#include "client/store/store.h"
#include "client/tutorials/tutorials.h"
#include "client/ui/listen.h"
#include "engine/console.h"
#include "engine/downloads.h"
#include "engine/files.h"
#include "engine/network.h"
#include "engine/sound.h"

// All events that the game has the steps of, and how they have ended.

using namespace EventsInternal;

namespace {

struct PassedEvent {
    std::string shortname, name; // the latter as players read it
    std::optional<int> activeId; // in the news, while it is on
    bool live() const { return activeId.has_value(); }
};

// The steps' file says it before the first step.
std::string nameIn(const std::string& file, const std::string& otherwise) {
    constexpr std::string_view key = "EVENTNAME 0;";
    std::string name = otherwise;
    for (const std::string& line : Files::Open("../data/script/events/" + file).readAll()) {
        if (line.starts_with("STEP")) break;
        if (line.starts_with(key)) name = line.substr(key.size());
    }
    return name;
}

std::vector<PassedEvent> findEvents(const std::map<int, NewsEventItemData>& current) {
    std::vector<PassedEvent> events;
    for (const std::string& file : get_files("data/script/events", "dat")) {
        PassedEvent event{.shortname = file.substr(0, file.rfind('.'))};
        event.name = nameIn(file, event.shortname);
        for (const auto& [id, known] : current)
            if (known.eventid == event.shortname) event.activeId = id;
        events.push_back(std::move(event));
    }
    return table::qsort(events, {{&PassedEvent::name}, {&PassedEvent::live, SORT_DESCENDING}});
}

// ---- How one has ended

struct PassedEventResult {
    std::string winner, eventname;
    int endtimeraw = 0; // seconds since it ended, below 0 until it does, 0 when that isn't known
    int qc = 0, st = 0, itemid = 0;
};
PassedEventResult readResult(std::string_view reply) {
    PassedEventResult result;
    const std::pair<std::string_view, int PassedEventResult::*> numbers[] = {
        {"ENDTIME", &PassedEventResult::endtimeraw},
        {"REWARDQC", &PassedEventResult::qc},
        {"REWARDST", &PassedEventResult::st},
        {"REWARDITEM", &PassedEventResult::itemid}};
    for (const std::string_view text : linesOf(reply)) {
        const WordLine line(text);
        if (line.is("WINNER", 0) && line.value.size() > 1) result.winner = line.value;
        if (line.is("EVENTNAME", 0)) result.eventname = line.value;
        for (const auto& [word, field] : numbers)
            if (line.is(word, 0)) result.*field = parseWhole(line.value).value_or(0);
    }
    return result;
}

// A winner whose looks are known is shown as his folder writes him.
std::optional<std::string> knownPlayer(const std::string& name) {
    for (const std::string& folder : get_files("custom", ""))
        if (lower(folder) == lower(name)) return folder;
    return {};
}

void showWinner(const ElementRef& block, const std::string& winner) {
    const auto known = knownPlayer(winner);
    const double h = block->size.h, side = std::min(block->size.w / 2, h - 20), left = known ? block->size.w / 2 : 10,
                 width = block->size.w - left - 10;
    if (known)
        MVMenu::showPlayerHeadAvatar(
            block->addChild({.pos = {block->size.w / 4 - side / 2, (h - side) / 2}, .size = {side, side}}),
            PlayerInfo::Get(*known));
    download_head(winner);
    const int above = known ? LEFTBOT : int(CENTERBOT), below = known ? LEFT : int(CENTER);
    MVMenu::spawnTitle(block, {left, 0, width, h / 2}, tr("EVENTSWONBY"), 0.6, above);
    MVMenu::spawnTitle(block, {left, h / 2, width, h / 2}, known.value_or(winner), 0.8, below);
}

void showPrizes(const ElementRef& block, const PassedEventResult& result) {
    std::vector<Prize> prizes{prizeOfQc(result.qc), prizeOfSt(result.st)};
    if (result.itemid) prizes.push_back(prizeOfItem(result.itemid));
    const double width = block->size.w / 3, h = block->size.h / 2, icon = std::min({h, width, 64.}),
                 left = (block->size.w - width * double(prizes.size())) / 2;
    for (size_t i = 0; i < prizes.size(); ++i) {
        const double x = left + width * double(i);
        showPrizeIcon(block, {x + (width - icon) / 2, (h - icon) / 2, icon, icon}, prizes[i]);
        MVMenu::spawnTitle(block, {x + 5, h, width - 10, h}, prizes[i].itemname, 0.6);
    }
}

void showPassedEventWinners(const ElementRef& area, const PassedEventResult& result) {
    const double w = area->size.w;
    MVMenu::spawnTitle(area, {0, 0, w, 45}, result.eventname, 0.65, CENTERBOT);
    if (result.endtimeraw) MVMenu::spawnLabel(area, {0, 48, w, 25}, timeOf(-result.endtimeraw));
    double y = 80, left = area->size.h - y;
    if (result.endtimeraw > 0) {
        const double height = result.winner.empty() ? 40 : left / 2 - 10;
        auto block = area->addChild({.pos = {10, y + 10}, .size = {w - 20, height}});
        if (result.winner.empty())
            block->addAdaptedText(tr("EVENTSJUDGINGINPROGRESS"));
        else
            showWinner(block, result.winner);
        y += height + 10;
        left -= height + 10;
    }
    const double height = std::min(150., left);
    showPrizes(area->addChild({.pos = {0, y + (left - height) / 2}, .size = {w, height}}), result);
}

void showPassedEventButtons(const ElementRef& row, const PassedEvent& event) {
    const double w = row->size.w, h = row->size.h;
    const auto add = [&](double x, std::string_view text, Callback<void()> action) {
        MVMenu::spawnButton(row, {x, 0, w / 3, h}, text, std::move(action))->hoverSound = SoundId::SND_MENU_CLICK;
    };
    if (event.activeId) add(w / 6 - 5, tr("EVENTSVIEWMOREINFO"), [id = *event.activeId] { Events::showEventInfo(id); });
    add(event.activeId ? w / 2 + 5 : w / 3, tr("EVENTSPLAY"), [name = event.shortname] {
        close_menu();
        EventsOnline::playEvent(name);
    });
}

void showPassedEventInfo(const ElementRef& pane, const PassedEvent& event) {
    pane->kill(true);
    MVMenu::addBottomBloodSmudge(pane, 2);
    auto area = pane->addChild({.pos = {10, 10}, .size = {pane->size.w - 20, pane->size.h - 60}});
    showPassedEventButtons(pane->addChild({.pos = {10, -50}, .size = {pane->size.w - 20, 40}}), event);
    const auto mark = MVMenu::displayLoadingMark(area, tr("EVENTSLOADING"));
    const auto fail = [area, mark] {
        mark.kill();
        area->addAdaptedText(tr("ACCOUNTINFOERROR"));
    };
    Request::send(
        {.call = [name = event.shortname] { download_server_info("passed_event_info" + param("eventid", name)); },
         .name = "passedEventInfoFetch",
         .owner = area,
         .success =
             [=](const std::string& reply) {
                 const PassedEventResult result = readResult(reply);
                 if (result.eventname.empty()) return fail();
                 await(area, [=] {
                     if (!Store::Ready) return false; // which knows the prizes
                     mark.kill();
                     showPassedEventWinners(area, result);
                     return true;
                 });
             },
         .failure = fail});
}

// ---- The list

void addCaption(const ElementRef& row, std::string_view text) {
    MVMenu::spawnTitle(row, Area(row, 10, 5), text, 0.5, LEFTMID);
}
void fillRow(const ElementRef& row, const PassedEvent& event) {
    double x = 10;
    if (event.live()) {
        auto badge = row->addChild({.pos = {x, 12},
                                    .size = {60, row->size.h - 24},
                                    .bgColor = MV_MENU_DEFAULT_ORANGE,
                                    .shapeType = ROUNDED,
                                    .rounded = 4,
                                    .uiColor = UICOLORBLACK,
                                    .uiShadowColor = Color{0, 0, 0, 0}});
        MVMenu::spawnLabel(badge, {4, 2, 52, badge->size.h - 4}, upperCase(tr("EVENTSLIVE")), {.font = FONTS::LMEDIUM});
        x += 70;
    }
    MVMenu::spawnLabel(row, {x, 2, row->size.w - x - 10, row->size.h - 4}, event.name, {.align = LEFTMID});
}

void showAll(const ElementRef& view, bool insteadOfTiles) {
    constexpr double rowHeight = 50;
    view->kill(true);
    const auto [left, pane] = MVMenu::addPanels(view, {0.35 * REST, 0.65 * REST});
    News::Changed.listen(left, [=] { insteadOfTiles ? showTiles(view) : showAll(view, false); });
    const ScrollableList list = MVMenu::prepareScrollableList(left);
    MVMenu::addBottomBloodSmudge(list.secondBar, 1);
    MVMenu::spawnTitle(list.firstBar, {10, 5, left->size.w - 20, 40}, tr("EVENTSVIEWIGNALLEVENTS"));
    const auto current = News::getEvents();
    if (current.empty())
        return list.listingView->addAdaptedText(tr("NOTHINGTOSHOW"), {.font = FONTS::BIG, .maxscale = 0.75});

    std::vector<ElementRef> rows;
    const Marked marked;
    bool hasLive = false, hasEnded = false;
    const auto addRow = [&] { return rows.emplace_back(MVMenu::spawnRow(list.listingHolder, rows.size(), rowHeight)); };
    const auto addCaptionRow = [&](std::string_view text) {
        auto row = addRow();
        row->deactivate(true);
        addCaption(row, text);
    };
    for (const PassedEvent& event : findEvents(current)) {
        if (event.live() && !std::exchange(hasLive, true)) addCaptionRow(tr("EVENTSLIVEEVENTS"));
        if (!event.live() && !std::exchange(hasEnded, true) && hasLive) addCaptionRow(tr("EVENTSENDEDEVENTS"));
        auto row = addRow();
        fillRow(row, event);
        const auto choose = [=] {
            marked.mark(row, MV_MENU_DEFAULT_DARKEST_COLOR);
            showPassedEventInfo(pane, event);
        };
        row->addMouseUpHandler(choose);
        if (!marked.element()) choose();
    }
    MVMenu::scrollRows(list, rows);
}
}

void Events::showPassedEvents(const ElementRef& view, bool noBack) {
    if (!noBack) showNavigation(true);
    showAll(view, noBack);
}
