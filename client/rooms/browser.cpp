#include "client/rooms/internal.h"
#include "client/tools/tools.h"

// The screen of the rooms on offer: the list at the left, what is known of the selected one at the right.

using namespace RoomListInternal;

namespace {

DoubleClick<std::string> isDouble; // on the room of that name

// What the callbacks of one built screen share.
struct Browser {
    ElementRef listArea;
    Marked marked = {};
};
using BrowserRef = std::shared_ptr<Browser>;
std::string chosen;       // the room that is shown beside the list, by its name
bool isOwnChoice = false; // of the player, who hasn't just found it there
void showBeside(const RoomRef& room) {
    if (room->name != chosen) isOwnChoice = false;
    chosen = room->name;
    showRoomInfo(room);
}

void showRoomList(const BrowserRef& browser, bool reloadFeatured);

// ---- Columns

struct Column {
    std::string_view header;
    double share; // of the width, without the gaps
    const char* field;
    bool order; // when it is first chosen
};
constexpr Column columns[] = {{"ROOMLISTROOMID"_key, 0.05, "id", SORT_ASCENDING},
                              {"ROOMLISTROOMNAME"_key, 0.15, "name", SORT_ASCENDING},
                              {"ROOMLISTROOMDESC"_key, 0.35, "desc_clean", SORT_ASCENDING},
                              {"ROOMLISTROOMMOD"_key, 0.2, "mod", SORT_ASCENDING},
                              {"ROOMLISTROOMMINBELT"_key, 0.075, "min_belt", SORT_ASCENDING},
                              {"ROOMLISTROOMMAXBELT"_key, 0.075, "max_belt", SORT_DESCENDING},
                              {"ROOMLISTROOMPLAYERS"_key, 0.1, "num_players", SORT_DESCENDING}};
constexpr int columnCount = std::size(columns);

std::array<Area, columnCount> cellsOf(const Area& row) {
    const double gap = std::min(10., row.w / 50);
    std::array<double, columnCount> widths;
    std::ranges::transform(columns, widths.begin(), [](const Column& column) { return column.share * REST; });
    std::array<Area, columnCount> cells;
    divide({row, gap, 0}, false, widths, gap, cells);
    return cells;
}

std::string GetSortNameFromId(std::string_view field) {
    if (field == "name") return tr("ROOMLISTSORTEDBYNAME");
    if (field == "num_players") return tr("ROOMLISTSORTEDBYPLAYERS");
    const auto column = std::ranges::find(columns, field, &Column::field);
    return column == std::end(columns) ? "" : tr(column->header);
}

// All headers are as large as the longest one can be.
void showRoomListLegend(const ElementRef& bar, double width, const BrowserRef& browser) {
    std::vector<ElementRef> labels;
    double scale = 1;
    for (int i = 0; i < columnCount; ++i) {
        auto header = addPart(bar, cellsOf({0, 0, width, bar->size.h})[size_t(i)],
                              {.bgColor = MV_MENU_DEFAULT_DARKER_COLOR,
                               .hoverColor = MV_MENU_DEFAULT_DARKEST_COLOR,
                               .pressedColor = MV_MENU_DEFAULT_LIGHTER_COLOR,
                               .interactive = true});
        header->addMouseUpHandler([browser, &column = columns[i]] {
            chooseSorting(column.field, column.order);
            if (!isOwnChoice) chosen.clear();
            showRoomList(browser, false);
        });
        labels.push_back(MVMenu::spawnLabel(header, Area(header, 2, 2), tr(columns[i].header),
                                            {.font = FONTS::LMEDIUM, .maxscale = 0.7}));
        scale = std::min(scale, labels.back()->textScale);
    }
    for (int i = 0; i < columnCount; ++i)
        labels[size_t(i)]->addAdaptedText(tr(columns[i].header), {.font = FONTS::LMEDIUM, .maxscale = scale});
}

// ---- Rows

AdaptedTextOptions cellText(int align) { return {.font = FONTS::LMEDIUM, .align = align, .maxscale = 0.65}; }

void showDescription(const ElementRef& row, Area cell, const RoomListInfoExtended& room, double opacity) {
    const bool isRanked = room.is_ranked;
    if (isRanked || room.is_password_protected) {
        const double side = std::min(cell.h - 20, 32.);
        auto icon = addPart(row, centred(cell.takeStart(side, 5), side),
                            {.bgImage = isRanked ? "../textures/menu/general/buttons/ranked.tga"
                                                 : "../textures/menu/general/buttons/locked.tga",
                             .imageColor = {1, 1, 1, opacity},
                             .interactive = true,
                             .clickThrough = true,
                             .hoverThrough = true});
        MVMenu::displayPopup(icon, tr(isRanked ? "ROOMLISTRANKED"_key : "ROOMLISTPRIVATEINFO"_key),
                             {.side = POPUP_BELOW});
    }
    // Its own colours show as a rim around the words.
    AdaptedTextOptions text = cellText(LEFTMID);
    if (room.desc != room.desc_clean) {
        AdaptedTextOptions rim = text;
        rim.shadow = 2;
        MVMenu::spawnLabel(row, cell, room.desc, rim);
    }
    MVMenu::spawnLabel(row, cell, room.desc_clean, text);
}

void showBelt(const ElementRef& row, const Area& cell, int limit, double opacity) {
    const PlayerInfoBelt belt = PlayerInfo::getBeltFromQi(limit);
    auto icon = addPart(row, centred(cell, std::min(cell.w, cell.h - 6)),
                        {.bgImage = belt.icon,
                         .imageColor = {1, 1, 1, limit ? opacity : 0.6 * opacity},
                         .interactive = true,
                         .clickThrough = true,
                         .hoverThrough = true});
    MVMenu::displayPopup(
        icon, limit ? num(limit) + " " + tr("WORDQI") + "\n" + belt.title() : tr("ROOMLISTCREATENORESTRICTIONS"),
        {.side = POPUP_BELOW});
}

void showRoomListButton(const ElementRef& row, const RoomRef& room) {
    const double opacity = matchesBelt(*room) ? 1 : 0.6;
    row->uiColor = Color{1, 1, 1, opacity};
    row->about = room->name;
    const auto cells = cellsOf(row);
    MVMenu::spawnLabel(row, cells[0], num(room->id), cellText(CENTERMID));
    MVMenu::spawnLabel(row, cells[1], room->name, cellText(LEFTMID));
    showDescription(row, cells[2], *room, opacity);
    MVMenu::spawnLabel(row, cells[3], Mods::NameOf(room->mod), cellText(CENTERMID));
    showBelt(row, cells[4], room->min_belt, opacity);
    showBelt(row, cells[5], room->max_belt, opacity);
    MVMenu::spawnLabel(row, cells[6], num(room->num_players) + " / " + num(room->max_clients), cellText(CENTERMID));
}

ElementRef addCaption(const ElementRef& holder, size_t place, double height, const std::string& text,
                      std::string_view help = {}) {
    auto row = addRow(holder, height, place);
    Area rest(row, 10, 0, 10, 6);
    if (constexpr double side = 24; !help.empty())
        MVMenu::spawnHelpMark(row, rest.takeStart(side, 10).takeBottom(side), help);
    MVMenu::spawnLabel(row, rest, text, {.align = LEFTBOT, .maxscale = 0.8});
    return row;
}

void addRooms(const ScrollableList& list, double height, const std::vector<RoomRef>& rooms, const Marked& marked,
              bool fromTop) {
    const ElementRef& holder = list.listingHolder;
    std::vector<ElementRef> rows = showRoomListFeatured(holder, height, marked);
    const auto addHeading = [&](const std::string& text, std::string_view help = {}) {
        rows.push_back(addCaption(holder, rows.size(), height, text, help));
    };
    const RoomListFilters& filters = RoomList::Filters;
    const bool isGrouped = in_array("id", filters.SortBy);
    if (!isGrouped) addHeading(tr("ROOMLISTSORTEDBY") + " " + GetSortNameFromId(filters.SortBy[0]));
    RoomRef shown;
    size_t place = 0; // of its row
    bool hasPrivate = false;
    for (const RoomRef& room : rooms) {
        if (isGrouped && !shown && room->is_official)
            addHeading(tr("ROOMLISTOFFICIALROOMS"), tr("ROOMLISTOFFICIALROOMSINFO"));
        if (isGrouped && !room->is_official && !std::exchange(hasPrivate, true)) addHeading(tr("ROOMLISTPRIVATEROOMS"));
        const ElementRef row = MVMenu::spawnRow(holder, rows.size(), height);
        row->onShow = [row = row.get(), room] { // hundreds of rooms aren't filled in until they are scrolled to
            if (row->child.empty()) showRoomListButton(row->shared_from_this(), room);
        };
        row->addMouseUpHandler(selectOrJoin(room, [row, marked] { marked.mark(row, MV_MENU_DEFAULT_LIGHTER_COLOR); }));
        if (!shown || room->name == chosen) {
            shown = room;
            place = rows.size();
        }
        rows.push_back(row);
    }
    fromTop |= chosen.empty();
    marked.mark(rows[place], MV_MENU_DEFAULT_LIGHTER_COLOR);
    showBeside(shown);
    MVMenu::scrollRows(list, rows);
    if (!fromTop) MVMenu::scrollIntoView(holder, double(place) * height, height);
}

void showRoomList(const BrowserRef& browser, bool reloadFeatured) {
    const ElementRef& area = browser->listArea;
    browser->marked = {};
    area->kill(true);
    const double height = math::clamp(WIN_H / 20, 45, 70);
    const ScrollableList list = MVMenu::prepareScrollableList(area, {.firstBarSize = height});
    showRoomListLegend(list.firstBar, list.listingHolder->size.w, browser);
    MVMenu::addBottomBloodSmudge(list.secondBar, 1);
    const std::vector<RoomRef> rooms = RoomList::getFilteredList();
    showRoomInfo(nullptr);
    if (rooms.empty())
        return list.listingView->addChild({.shift = {20, 20}})->addAdaptedText(tr("ROOMLISTNOMATCHINGROOMSFOUND"));
    if (reloadFeatured) chooseFeatured(rooms);
    addRooms(list, height, rooms, browser->marked, !reloadFeatured); // who has sorted them looks for the first ones
}

// ---- The screen

void showNoRooms(const ElementRef& panel) {
    auto [text, button] = inRows(panel, {REST, REST});
    MVMenu::spawnLabel(panel, Area(text, 10, 10),
                       UpdateError.empty() ? tr("ROOMLISTEMPTY") : tr("ROOMLISTUPDATEFAIL") + "\n" + UpdateError,
                       {.align = CENTERBOT});
    MVMenu::spawnButton(panel, centred(button.takeTop(50), std::min(400., button.w - 20), 50), tr("WORDREFRESHACTION"),
                        RefreshData);
}

void refresh() {
    ResetCache(true);
    RoomList::showMain();
}
std::vector<MenuNavButton> GetNavigationButtons() {
    return {{.text = tr("NAVBUTTONTOMAIN"), .action = MVMenu::leaveSideScreen},
            {.text = tr("WORDREFRESHACTION"), .action = refresh, .right = true},
            {.text = tr("ROOMLISTFILTERS"), .action = showFilters, .right = true}};
}
}

Callback<void()> RoomListInternal::selectOrJoin(const RoomRef& room, Callback<void()> select) {
    return [room, select] {
        if (isDouble(room->name)) return Connect(*room);
        select();
        showBeside(room);
        isOwnChoice = true;
    };
}

void RoomList::showMain() {
    const ElementRef section = MVMenu::beginSideScreen(SideScreen::ROOMLIST, GetNavigationButtons());
    if (isStale()) {
        RefreshData();
        MVMenu::awaitData(MVMenu::spawnPanel(section), {.message = tr("ROOMLISTUPDATING"),
                                                        .isThere = [] { return !isStale(); },
                                                        .show = showMain,
                                                        .askAgain = RefreshData});
        return;
    }
    Updated.listen(section->addChild({}), showMain);
    if (Cache.empty()) return showNoRooms(MVMenu::spawnPanel(section));
    const auto [list, info] = MVMenu::addPanels(section, {REST, std::min(300., section->size.w / 4 + 15)});
    const auto browser = std::make_shared<Browser>(Browser{list});
    prepareInfoView(info);
    showRoomList(browser, true);
    FiltersChanged.listen(list, [browser] { showRoomList(browser, true); });
}
