#include "client/base/files.h"
#include "client/base/lines.h"
#include "client/data/player.h"
#include "client/replays/internal.h"
#include "engine/console.h"
#include "engine/scripts.h"

// The player's replays: a folder, or what a search has found in it, and at the right the replay that is selected.

using namespace ReplaysInternal;

namespace {

constexpr const char *root = "replay", *saved = "replay/my replays", *autosaved = "replay/autosave";

double rowHeight() { return math::clamp(std::ceil(WIN_H / 20), 40, 55); }

struct Row {
    std::string text = {}, icon = {};
    Callback<void()> open = {};        // where it leads; without that it is a heading, or
    std::optional<size_t> replay = {}; // one of the list's replays
};
struct List {
    ElementRef panel, info;
    ReplayDirectoryRef folder;
    std::vector<Row> rows = {};
    ReplayList replays = {};
};
using ListRef = std::shared_ptr<List>;

SearchBar searchBar;          // stands in the current section, and is replaced with the list
Shared<double> position = 0.; // where the list is scrolled to, and which one it was:
std::string scrolled;

void showList(const ElementRef& panel, const ElementRef& info, const ReplayDirectoryRef& folder);

// ---- Rows

void click(const ListRef& list, size_t place, const ElementRef& row) {
    const ReplayRef& replay = list->replays[place];
    if (SelectedReplay.isDouble(replay)) return Replays::playReplay(*replay, list->replays, place);
    SelectedReplay.row.mark(row, MV_MENU_DEFAULT_LIGHTER_COLOR);
    Replays::showReplayInfo(list->info, list->replays, place);
}

void writeCell(const ElementRef& row, const Area& place, std::string_view text, int align, double scale = 0.75) {
    MVMenu::spawnLabel(row, Area(place, 10, 3), text, {.font = FONTS::LMEDIUM, .align = align, .maxscale = scale});
}
void fill(const ElementRef& row, const ReplayInfo& replay) {
    const auto [name, author, mod] = inColumns(row, {0.5 * REST, 0.27 * REST, 0.23 * REST});
    const std::string by =
        replay.author == "autosave" ? tr("REPLAYSAUTHORAUTOSAVE") : tr("REPLAYSAUTHORBY") + " " + replay.author;
    writeCell(row, name, replay.name, LEFTMID, 0.9);
    writeCell(row, author, by, LEFTMID);
    writeCell(row, mod, replay.mod, RIGHTMID);
}

ElementRef addRow(const ListRef& list, const ElementRef& holder, size_t place) {
    const Row& data = list->rows[place];
    auto row = MVMenu::spawnRow(holder, place, rowHeight());
    if (data.replay) {
        const ReplayRef& replay = list->replays[*data.replay];
        fill(row, *replay);
        if (replay == SelectedReplay.replay) SelectedReplay.row.mark(row, MV_MENU_DEFAULT_LIGHTER_COLOR);
        row->addMouseUpHandler([list, place = *data.replay, row] { click(list, place, row); });
    } else if (data.open) {
        Area rest(row);
        if (!data.icon.empty())
            addPart(row, centred(rest.takeStart(row->size.h), row->size.h - 16), {.bgImage = data.icon});
        writeCell(row, rest, data.text, LEFTMID, 0.9);
        row->addMouseUpHandler(data.open);
    } else {
        row->bgColor = MV_MENU_DEFAULT_DARKER_COLOR;
        row->deactivate(true);
        writeCell(row, row, data.text, CENTERMID, 0.8);
    }
    return row;
}

void addFolders(List& list) {
    const auto add = [&](const ReplayDirectoryRef& folder, const char* icon) {
        list.rows.push_back({folder->name, icon, [panel = list.panel, info = list.info, folder] {
                                 SelectedReplay.replay = nullptr;
                                 showList(panel, info, folder);
                             }});
    };
    if (const ReplayDirectoryRef above = list.folder->parent.lock()) add(above, "../textures/menu/general/back.tga");
    for (const ReplayDirectoryRef& below : list.folder->folders) add(below, "../textures/menu/general/folder.tga");
}
void addReplays(List& list, const ReplayList& replays) {
    for (const ReplayRef& replay : replays) {
        list.rows.push_back({.replay = list.replays.size()});
        list.replays.push_back(replay);
    }
}

void addFound(List& list) {
    const ReplaySearchResults found = Replays::findReplays(Replays::MV_MENU_REPLAYS_SEARCH, *list.folder);
    list.rows.push_back({.text = tr("REPLAYSBACKTOALLREPLAYS"), .open = [panel = list.panel, info = list.info] {
                             Replays::MV_MENU_REPLAYS_SEARCH.clear();
                             showList(panel, info, findFolder(SelectedFolder));
                         }});
    const std::string by = tr("REPLAYSMATCHBY") + " ";
    for (const auto& [heading, replays] : {std::pair(by + "name", &found.name),
                                           {by + "filename", &found.filename},
                                           {by + "author", &found.author},
                                           {by + "bouts", &found.bouts},
                                           {by + "mod", &found.mod},
                                           {by + "tags", &found.tags},
                                           {"hidden tags", &found.hiddentags}}) {
        if (replays->empty()) continue;
        list.rows.push_back({.text = heading});
        addReplays(list, *replays);
    }
}

// ---- Around them

void askToReset() { MVMenu::showConfirmationWindow(tr("REPLAYSREFRESHCACHEPROMPT"), Replays::ResetCache); }

void fillBar(const ElementRef& bar, const ReplayDirectory& folder) {
    const std::string& path = folder.fullname;
    const std::string title = tr("MAINMENUREPLAYSNAME") + (path == root ? "" : " - " + folder.name);
    Area left(bar, 0, 5), rest = path == autosaved ? Area() : left.takeRight(bar->size.w / 3);
    MVMenu::spawnTitle(bar, Area(left, 10, 0), title, 0.55, LEFTMID);
    if (path == autosaved) return;
    const auto addSquare = [&](const char* icon, Callback<void()> action) {
        MVMenu::spawnButton(bar, rest.takeLeft(rest.h, 5), {}, std::move(action))
            ->addChild({.shift = {5, 5}, .bgImage = icon});
    };
    if (path == root) addSquare("../textures/menu/general/buttons/reload.tga", askToReset);
    if (path != root && path != saved)
        addSquare("../textures/menu/general/buttons/edit.tga", Replays::showEditFolderWindow);
    MVMenu::spawnButton(bar, Area(rest, 0, 0, 5, 0), tr("REPLAYSADDFOLDER"), Replays::showNewFolderWindow);
}

void addSearchBar(const ElementRef& panel, const ElementRef& info, const ReplayDirectoryRef& folder) {
    if (searchBar.holder) searchBar.holder->kill();
    searchBar = MVMenu::spawnSearchBar(Replays::MV_MENU_REPLAYS_SEARCH, tr("SEARCHNOTE")).value_or(SearchBar());
    if (!searchBar.field) return;
    searchBar.field->addEnterAction([=](const std::string& text) {
        Replays::MV_MENU_REPLAYS_SEARCH = valuesOf(text).empty() ? "" : text;
        showList(panel, info, folder);
        if (searchBar.field) searchBar.field->btnDown(1, 0, 0);
    });
}

// The last scan has made all records anew. Where one was that has gone, the next one is.
std::optional<size_t> findChosen(const List& list, bool isAnother) {
    const ReplayRef& before = SelectedReplay.replay;
    if (!before || list.replays.empty()) return {};
    const auto found = std::ranges::find_if(
        list.replays, [&](const ReplayRef& replay) { return replay->filename == before->filename; });
    if (found != list.replays.end()) return size_t(found - list.replays.begin());
    return isAnother ? std::nullopt : std::optional(std::min(SelectedReplay.idx, list.replays.size() - 1));
}

void showList(const ElementRef& panel, const ElementRef& info, const ReplayDirectoryRef& folder) {
    const auto list = std::make_shared<List>(List{panel, info, folder});
    const bool isSearch = !Replays::MV_MENU_REPLAYS_SEARCH.empty();
    SelectedFolder = folder->fullname;
    if (isSearch) {
        addFound(*list);
    } else {
        addFolders(*list);
        addReplays(*list, folder->replays);
    }
    const std::string now = SelectedFolder + "\n" + Replays::MV_MENU_REPLAYS_SEARCH;
    const bool isAnother = std::exchange(scrolled, now) != now;
    if (isAnother) *position = 0;

    panel->kill(true);
    const ScrollableList parts = MVMenu::prepareScrollableList(
        panel, {.firstBarSize = std::max(50., std::ceil(WIN_H / 16)), .secondBarSize = rowHeight()});
    fillBar(parts.firstBar, *folder);
    MVMenu::addBottomBloodSmudge(parts.secondBar);
    addSearchBar(panel, info, folder);
    const std::optional<size_t> chosen = findChosen(*list, isAnother || isSearch);
    if (chosen || !isSearch) Replays::showReplayInfo(info, list->replays, chosen.value_or(0));
    MVMenu::scrollRows(
        parts,
        RowsOnDemand{list->rows.size(), rowHeight(),
                     [list, holder = parts.listingHolder](size_t place) { return addRow(list, holder, place); }},
        {.posShift = position});
    if (const auto row = std::ranges::find(list->rows, chosen, &Row::replay); chosen && row != list->rows.end())
        MVMenu::scrollIntoView(parts.listingHolder, double(row - list->rows.begin()) * rowHeight(), rowHeight());
}

void showLibrary(const ElementRef& panel, const ElementRef& info) {
    showList(panel, info, findFolder(SelectedFolder));
    if (MVMenu::StatusMessage) MVMenu::StatusMessage->view->reload();
}

void offerReset(const char* error) {
    MVMenu::spawnPanel(MVMenu::CurrentSection);
    MVMenu::showConfirmationWindow(tr("REPLAYSERRORLOADINGCACHE") + " " + error, Replays::ResetCache,
                                   {.cancelAction = MVMenu::leaveSideScreen});
}
}

std::vector<MenuNavButton> Replays::getNavigationButtons(bool isOnline) {
    std::vector<MenuNavButton> buttons{{.text = tr("NAVBUTTONTOMAIN"), .action = MVMenu::leaveSideScreen}};
    if (isOnline) {
        buttons.push_back({.text = tr("REPLAYSLOCAL"), .action = showMain, .right = true});
        buttons.push_back({.text = tr("REPLAYSSEARCH"), .action = showSearchWindow, .right = true});
    } else
        buttons.push_back({.text = tr("REPLAYSCOMMUNITY"),
                           .action =
                               [] {
                                   usage_event("replaysonline");
                                   getServerReplays();
                               },
                           .right = true,
                           .hidden = MV_MENU_PLAYER_INFO.username.empty()});
    return buttons;
}

void Replays::showMain() {
    usage_event("replays");
    const ElementRef section = MVMenu::beginSideScreen(SideScreen::REPLAYS, getNavigationButtons());
    try {
        getReplayFiles();
    } catch (const std::exception& error) {
        return offerReset(error.what());
    }
    MV_MENU_REPLAYS_ONLINE = false;
    SelectedReplay = {.replay = SelectedReplay.replay, .idx = SelectedReplay.idx};
    const auto [list, info] =
        MVMenu::addPanels(section, {REST, std::max(section->size.w / 4, std::min(280., section->size.w * 0.4))}, true);
    if (CacheReady) return showLibrary(list, info);
    MVMenu::awaitData(list, {.message = tr("REPLAYSUPDATINGCACHE"),
                             .isThere = [] { return CacheReady; },
                             .show = [=] { showLibrary(list, info); }});
}

void Replays::ResetCache() {
    if (!Files::Open(CacheFile, FILES_MODE_WRITE).close()) MVMenu::showStatusMessage(tr("REPLAYSERRORREFRESHINGCACHE"));
    SelectedFolder = root;
    showMain();
}

void Replays::load() {
    const auto open = [] {
        if (!MV_MENU_REPLAYS_ONLINE || MV_MENU_PLAYER_INFO.username.empty()) return showMain();
        MVMenu::spawnPanel(MVMenu::beginSideScreen(SideScreen::REPLAYS, getNavigationButtons(true)));
        getServerReplays();
    };
    MVMenu::SideScreens[SideScreen::REPLAYS] = {.open = open, .withoutLeftBar = true, .owner = MVMenu::Screen::PLAYERS};
    add_script("system/replay_save", saveReplay);
    add_script("system/replay_hud", [] { toggleHud(); });
    loadHud();
}
