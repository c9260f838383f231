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
    int endtimeraw = 0;               // seconds since it ended, below 0 until it does, 0 when that isn't known
    int qc = -1, st = -1, itemid = 0; // the first two are below 0 when the reply doesn't have them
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
    const double half = block->size.w / 2;
    auto [head, text] = inColumns(block, {known ? half : 10, REST});
    text.takeRight(10);
    if (known)
        MVMenu::showPlayerHeadAvatar(addPart(block, centred(head, std::min(half, head.h - 20))),
                                     PlayerInfo::Get(*known));
    download_head(winner);
    const int above = known ? LEFTBOT : int(CENTERBOT), below = known ? LEFT : int(CENTER);
    const auto [title, name] = inRows(text, {REST, REST});
    MVMenu::spawnTitle(block, title, tr("EVENTSWONBY"), 0.6, above);
    MVMenu::spawnTitle(block, name, known.value_or(winner), 0.8, below);
}

void showPrizes(const ElementRef& block, const PassedEventResult& result) {
    std::vector<Prize> prizes;
    if (result.qc >= 0) prizes.push_back(prizeOfQc(result.qc));
    if (result.st >= 0) prizes.push_back(prizeOfSt(result.st));
    if (result.itemid) prizes.push_back(prizeOfItem(result.itemid));
    const Area all = centred(block, double(prizes.size()) * block->size.w / 3, block->size.h);
    for (size_t i = 0; const Area& column : inColumns(all, prizes.size())) {
        const auto [icon, name] = inRows(column, {REST, REST});
        showPrizeIcon(block, centred(icon, std::min({icon.w, icon.h, 64.})), prizes[i]);
        MVMenu::spawnTitle(block, Area(name, 5), prizes[i++].itemname, 0.6);
    }
}

void showPassedEventWinners(const ElementRef& area, const PassedEventResult& result) {
    auto [title, ended, rest] = inRows(area, {45, 25, REST}, 3);
    MVMenu::spawnTitle(area, title, result.eventname, 0.65, CENTERBOT);
    if (result.endtimeraw) MVMenu::spawnLabel(area, ended, timeOf(-result.endtimeraw));
    rest.takeTop(4);
    if (result.endtimeraw > 0) {
        rest.takeTop(10);
        auto block = addPart(area, Area(rest.takeTop(result.winner.empty() ? 40 : rest.h / 2 - 5), 10));
        if (result.winner.empty())
            block->addAdaptedText(tr("EVENTSJUDGINGINPROGRESS"));
        else
            showWinner(block, result.winner);
    }
    showPrizes(addPart(area, centred(rest, rest.w, std::min(150., rest.h))), result);
}

void showPassedEventButtons(const ElementRef& row, const PassedEvent& event) {
    MVMenu::Buttons buttons;
    if (event.activeId)
        buttons.emplace_back(tr("EVENTSVIEWMOREINFO"), [id = *event.activeId] { Events::showEventInfo(id); });
    buttons.emplace_back(tr("EVENTSPLAY"), [name = event.shortname] {
        close_menu();
        EventsOnline::playEvent(name);
    });
    const double each = row->size.w / 3, all = event.activeId ? 2 * each + 10 : each;
    const std::vector<Area> places = inColumns(centred(row, all, row->size.h), buttons.size(), 10);
    for (const ElementRef& button : MVMenu::spawnButtons(row, places, buttons))
        button->hoverSound = SoundId::SND_MENU_CLICK;
}

void showPassedEventInfo(const ElementRef& pane, const PassedEvent& event) {
    pane->kill(true);
    MVMenu::addBottomBloodSmudge(pane, 2);
    const auto [result, buttons] = inRows(Area(pane, 10, 10), {REST, 40});
    auto area = addPart(pane, result);
    showPassedEventButtons(addPart(pane, buttons), event);
    const auto mark = MVMenu::displayLoadingMark(area, tr("EVENTSLOADING"));
    const auto tell = [area, mark](const std::string& text) {
        mark.kill();
        area->addAdaptedText(text);
    };
    const auto fail = [tell] { tell(tr("ACCOUNTINFOERROR")); };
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
         .refused = tell,
         .failure = fail});
}

// ---- The list

void addCaption(const ElementRef& row, std::string_view text) {
    MVMenu::spawnTitle(row, Area(row, 10, 5), text, 0.5, LEFTMID);
}
void fillRow(const ElementRef& row, const PassedEvent& event) {
    Area rest(row, 10, 2);
    if (event.live()) {
        auto badge = addPart(row, Area(rest.takeLeft(60, 10), 0, 10),
                             {.bgColor = MV_MENU_DEFAULT_ORANGE,
                              .shapeType = ROUNDED,
                              .rounded = 4,
                              .uiColor = UICOLORBLACK,
                              .uiShadowColor = Color{0, 0, 0, 0}});
        MVMenu::spawnLabel(badge, Area(badge, 4, 2), upperCase(tr("EVENTSLIVE")), {.font = FONTS::LMEDIUM});
    }
    MVMenu::spawnLabel(row, rest, event.name, {.align = LEFTMID});
}

// The first one is chosen.
void listEvents(const ScrollableList& list, const ElementRef& pane, const std::vector<PassedEvent>& events) {
    constexpr double rowHeight = 50;
    std::vector<ElementRef> rows;
    const Marked marked;
    bool hasLive = false, hasEnded = false;
    const auto addRow = [&] { return rows.emplace_back(MVMenu::spawnRow(list.listingHolder, rows.size(), rowHeight)); };
    const auto addCaptionRow = [&](std::string_view text) {
        auto row = addRow();
        row->deactivate(true);
        addCaption(row, text);
    };
    for (const PassedEvent& event : events) {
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

void showAll(const ElementRef& view, bool insteadOfTiles) {
    view->kill(true);
    const auto [left, pane] = MVMenu::addPanels(view, {0.35 * REST, 0.65 * REST});
    News::Changed.listen(left, [=] { insteadOfTiles ? showTiles(view) : showAll(view, false); });
    const ScrollableList list = MVMenu::prepareScrollableList(left);
    MVMenu::addBottomBloodSmudge(list.secondBar, 1);
    MVMenu::spawnTitle(list.firstBar, Area(list.firstBar, 10, 5), tr("EVENTSVIEWIGNALLEVENTS"));
    const auto current = News::getEvents();
    if (current.empty())
        return list.listingView->addAdaptedText(tr("NOTHINGTOSHOW"),
                                                {.font = FONTS::BIG, .maxscale = MVMenu::headingScale(0.75)});
    listEvents(list, pane, findEvents(current));
}
}

void Events::showPassedEvents(const ElementRef& view, bool noBack) {
    if (!noBack) {
        showNavigation(true);
        MVMenu::OpenAgain = [] { showPassedEvents(MVMenu::CurrentSection); };
    }
    showAll(view, noBack);
}
