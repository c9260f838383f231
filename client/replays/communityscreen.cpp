#include "client/base/files.h"
#include "client/base/lines.h"
#include "client/base/outside.h"
#include "client/data/downloader.h"
#include "client/data/player.h"
#include "client/replays/internal.h"
#include "engine/downloads.h"
#include "engine/text.h"

// The community's replays, a page of them, and at the right the one that is selected.

using namespace ReplaysInternal;

namespace {

constexpr int pageSize = 100;
constexpr double serverRow = 50;

int SelectedServerReplay = 0; // that replay is selected whenever it is listed

struct Page {
    std::vector<ReplayServerInfo> replays;
    ElementRef info = {};
    size_t selected = 0;
    Marked row = {};
    DoubleClick<size_t> isDouble;
};
using PageRef = std::shared_ptr<Page>;

void write(const ElementRef& parent, const Rect& rect, const std::string& text, int align = LEFTMID,
           double scale = 0.7) {
    MVMenu::spawnLabel(parent, rect, text, {.font = FONTS::LMEDIUM, .align = align, .maxscale = scale});
}

// ---- Watching and keeping one

std::string downloaded(const std::string& name) { return "replay/downloads/" + name + ".rpl"; }

void download(const ReplayServerInfo& replay, const std::string& name, const ElementRef& owner,
              Callback<void(bool hasCome)> done) {
    const std::string file = downloaded(name);
    download_replay(replay.id, name);
    Downloader::await(
        file, [file, done] { done(Files::Exists("../" + file)); }, owner);
}

void showServerReplayPreview(const ReplayServerInfo& replay) {
    const Wait wait(tr("REPLAYSDOWNLOADINGREPLAY"));
    const std::string file = downloaded(ServerTempName);
    delete_replay(belowReplays(file)); // so that the last one isn't taken for it
    download(replay, ServerTempName, wait.overlay, [wait, file](bool hasCome) {
        if (hasCome) return openReplay(wait, file, ReplayInfo::FromReplay(file).mod);
        wait.overlay->kill();
        MVMenu::showStatusMessage(tr("REPLAYSDOWNLOADFAILED"));
    });
}

// As the replay is called, as far as a file can be.
std::string fileNameFor(const ReplayServerInfo& replay) {
    std::string name = replay.name;
    for (char& c : name)
        if (std::string_view(" /\\:*?\"<>|").find(c) != std::string_view::npos || (c >= 0 && c < 32) || c == 127)
            c = '_';
    if (name.starts_with('.')) name[0] = '_';
    if (!isReplayName(replaced(name, "..", ""))) name = "replay_" + num(replay.id);
    return baseNameOf(freePath(downloaded(name)));
}

void save(const ReplayServerInfo& replay) {
    const std::string name = fileNameFor(replay);
    const double width = WIN_W / 3;
    auto notice = MVMenu::MenuMain->addChild(
        {.pos = {width, -60}, .size = {width, 60}, .bgColor = {0, 0, 0, 0.8}, .uiColor = UICOLORWHITE});
    notice->addAdaptedText(tr("REPLAYSDOWNLOADINGREPLAY"), {.font = FONTS::LMEDIUM});
    followInCache({{downloaded(name), ""}});            // of an earlier one
    download(replay, name, {}, [notice](bool hasCome) { // he hears of it wherever he is by then
        notice->kill();
        MVMenu::showStatusMessage(tr(hasCome ? "REPLAYSREPLAYSAVEDINFO" : "REPLAYSDOWNLOADFAILED"));
    });
}

// ---- The selected one

void showServerReplayInfo(const ElementRef& panel, const ReplayServerInfo& replay) {
    panel->kill(true);
    MVMenu::addBottomBloodSmudge(panel, 2);
    constexpr double gap = 10;
    const double height = panel->size.h, line = height * 5 / 8 / 10;
    Area rest(panel, gap, gap);
    const auto next = [&](double lines, double after = 0) { return rest.takeTop(lines * line, after * line); };
    MVMenu::spawnTitle(panel, next(2.5), replay.name, 0.65);
    write(panel, next(1), tr("REPLAYSBY") + " " + replay.author, CENTERMID, 0.8);
    write(panel, next(1, 0.1), tr("REPLAYSUPLOADEDON") + " " + replay.date, CENTERMID);
    const ElementRef rating = MVMenu::spawnButton(
        panel, next(1.8, 0.2), {}, [replay] { Replays::showReplayVoteWindow(replay); }, MV_MENU_BUTTON_TRANS);
    Replays::showReplayRating(rating, replay, true);
    if (lower(replay.author) == lower(MV_MENU_PLAYER_INFO.username)) rating->deactivate(true);
    write(panel, next(3.4), tr("REPLAYSDESC") + ": " + replay.description, LEFT);

    const auto [above, buttons] = inRows({panel, gap, gap}, {REST, 3 * std::min(height / 8 - gap, 64.) + 2 * gap});
    const auto showMore = [replay] { Replays::getServerReplays(REPLAYS_BY_UPLOADER, 1, encoded(replay.author)); };
    MVMenu::spawnButtons(panel, inRows(buttons, 3, gap),
                         {{tr("REPLAYSSAVEREPLAY"), [replay] { save(replay); }},
                          {tr("REPLAYSVIEWCOMMENTS"), [replay] { Replays::showReplayComments(replay); }},
                          {tr("REPLAYSMOREBY") + " " + replay.author, showMore}});
}

// ---- The list

void displayTags(const ElementRef& element, const ReplayServerInfo& replay) {
    constexpr double scale = 0.55;
    Flow flow(element->size, element->size.h, 5);
    for (const std::string_view tag : valuesOf(replay.tags))
        if (const auto rect = flow.place(shownWidth(tag, FONTS::LMEDIUM) * scale + 10))
            addPart(element, *rect, {.bgColor = MV_MENU_DEFAULT_DARKEST_COLOR, .shapeType = ROUNDED, .rounded = 3})
                ->addAdaptedText(tag, {.font = FONTS::LMEDIUM, .maxscale = scale, .minscale = scale});
}

void select(const PageRef& page, size_t place, const ElementRef& row) {
    const ReplayServerInfo& replay = page->replays[place];
    SelectedServerReplay = replay.id;
    page->selected = place;
    page->row.mark(row, MV_MENU_DEFAULT_LIGHTER_COLOR);
    showServerReplayInfo(page->info, replay);
}
void click(const PageRef& page, size_t place, const ElementRef& row) {
    if (page->isDouble(place, 0.45)) return showServerReplayPreview(page->replays[place]);
    select(page, place, row);
}

ElementRef addRow(const PageRef& page, const ElementRef& holder, size_t place) {
    const ReplayServerInfo& replay = page->replays[place];
    auto row = MVMenu::spawnRow(holder, place, serverRow);
    constexpr double gap = 10; // after each
    const auto [upper, lower] = inRows({row, gap, 4}, {REST, REST});
    const auto [name, rating, author, date] = inColumns(upper, {0.42 * REST, 0.15 * REST, 0.25 * REST, 0.18 * REST});
    const auto [tags, downloads] = inColumns(lower, {0.75 * REST, 0.25 * REST});
    write(row, Area(name, 0, 0, gap, 0), replay.name, LEFTMID, 0.85);
    Replays::showReplayRating(addPart(row, {rating, 0, 0, gap, 0}), replay);
    write(row, Area(author, 0, 0, gap, 0), tr("REPLAYSBY") + " " + replay.author);
    write(row, Area(date, 0, 0, gap, 0), replay.date, RIGHTMID);
    displayTags(addPart(row, {tags, 0, 2, gap, 0}), replay);
    write(row, Area(downloads, 0, 0, gap, 0),
          counted(replay.downloads, "REPLAYSONEDOWNLOAD"_key, "REPLAYSDOWNLOADS"_key), RIGHTMID, 0.6);
    if (place == page->selected) page->row.mark(row, MV_MENU_DEFAULT_LIGHTER_COLOR);
    row->addMouseUpHandler([page, place, row] { click(page, place, row); });
    return row;
}

void fillBar(const ElementRef& bar) {
    const auto& [action, offset, search] = Replays::ServerCacheSettings;
    const int total = Replays::ServerCacheTotal;
    const double side = bar->size.h - 20;
    Area rest(bar, 10, 5, 0, 5);
    MVMenu::spawnHelpMark(bar, centred(rest.takeLeft(side, 10), side), tr("REPLAYSCOMMUNITYDOUBLECLICKINFO"),
                          {.side = POPUP_RIGHT}, MV_MENU_BUTTON_TRANS);
    const std::string_view order = action == REPLAYS_BY_RATING       ? "REPLAYSFILTERSRATING"_key
                                   : action == REPLAYS_BY_POPULARITY ? "REPLAYSFILTERSPOPULARITY"_key
                                                                     : "REPLAYSFILTERSDATE"_key;
    const auto [title, pager] = inColumns(rest, {REST, REST});
    MVMenu::spawnTitle(bar, title, total ? tr("REPLAYSREPLAYS") + " " + tr(order) : tr("REPLAYSCOMMUNITYNOFOUND"), 0.55,
                       LEFTMID);
    if (total)
        MVMenu::spawnPager(addPart(bar, {pager, 0, 0, 5, 0}), offset / pageSize + 1, (total + pageSize - 1) / pageSize,
                           [](int page) { Replays::getServerReplays({}, (page - 1) * pageSize); });
}
}

void Replays::showServerReplays() {
    const auto page = std::make_shared<Page>(Page{.replays = ServerCache});
    const ElementRef section = MVMenu::beginSideScreen(SideScreen::REPLAYS, getNavigationButtons(true));
    MVMenu::OpenAgain = showServerReplays;
    const double width = section->size.w;
    const auto [panel, info] =
        MVMenu::addPanels(section, {REST, std::min(std::max(width / 4, 350.), width * 0.4)}, true);
    page->info = info;
    if (const auto known = std::ranges::find(page->replays, SelectedServerReplay, &ReplayServerInfo::id);
        known != page->replays.end())
        page->selected = size_t(known - page->replays.begin());

    const ScrollableList list = MVMenu::prepareScrollableList(panel, {});
    fillBar(list.firstBar);
    MVMenu::addBottomBloodSmudge(list.secondBar);
    MVMenu::scrollRows(
        list,
        RowsOnDemand{page->replays.size(), serverRow,
                     [page, holder = list.listingHolder](size_t place) { return addRow(page, holder, place); }},
        {.scrollSpeed = 0.5});
    if (page->replays.empty()) return;
    showServerReplayInfo(page->info, page->replays[page->selected]);
    SelectedServerReplay = page->replays[page->selected].id;
    MVMenu::scrollIntoView(list.listingHolder, double(page->selected) * serverRow, serverRow);
}

// ---- The search

void Replays::showSearchWindow() {
    struct Filter {
        std::string_view label, field;
        Shared<std::string> text = {};
    };
    const std::vector<Filter> filters{{"REPLAYSFILTERSNAME"_key, "replayname"},
                                      {"REPLAYSFILTERSBY"_key, "uploader"},
                                      {"REPLAYSFILTERSBYTAG"_key, "tags"}};
    for (const std::string& part : explode(ServerCacheSettings.search, "&"))
        for (const Filter& filter : filters)
            if (part.starts_with(std::string(filter.field) + "="))
                *filter.text = decoded(part.substr(filter.field.size() + 1));

    const MenuWindow window = MVMenu::spawnWindow({500, 330}, tr("REPLAYSCOMMUNITYTITLEINFO"));
    FormRows rows(window.view->addChild({.shift = {10, 10}}), 5, 55);
    for (const Filter& filter : filters)
        fillWithField(rows.addLabelled(tr(filter.label)), filter.text, {}, {.textScale = 0.8});
    const Shared<int> order = REPLAYS_BY_DATE;
    fillWithDropdown(rows.addLabelled(tr("SEARCHFILTERORDER")),
                     {{.text = tr("REPLAYSFILTERSDATE"), .action = [order] { *order = REPLAYS_BY_DATE; }},
                      {.text = tr("REPLAYSFILTERSPOPULARITY"), .action = [order] { *order = REPLAYS_BY_POPULARITY; }}});
    fillWithButton(rows.add(), tr("BUTTONSEARCH"), [window, filters, order] {
        std::string search = "0";
        for (const Filter& filter : filters)
            if (!filter.text->empty()) search += param(filter.field, *filter.text);
        window.overlay->kill();
        getServerReplays(*order, 0, search);
    });
}
