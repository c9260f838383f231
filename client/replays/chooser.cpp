#include "client/data/player.h"
#include "client/replays/internal.h"

// Lets the player take one of his own replays into an event.

using namespace ReplaysInternal;

namespace {

ElementRef chooser; // that is open

// His own, and those that were saved by themselves while he fought.
bool checkReplay(const ReplayInfo& replay, const std::string& mod) {
    if (!mod.empty() && modName(replay.mod) != modName(mod)) return false;
    const std::string by = replay.author != "autosave" ? replay.author : replay.bouts.empty() ? "" : replay.bouts[0];
    return !by.empty() && lower(by) == lower(MV_MENU_PLAYER_INFO.username);
}
void checkFolder(const ReplayDirectory& folder, const std::string& mod, ReplayList& found) {
    for (const ReplayRef& replay : folder.replays)
        if (checkReplay(*replay, mod)) found.push_back(replay);
    for (const ReplayDirectoryRef& below : folder.folders) checkFolder(*below, mod, found);
}

void showRow(const ElementRef& row, const ReplayInfo& replay) {
    const auto [left, right] = inColumns({row, 10, 3}, {REST, REST}, 10);
    const bool isEventTemp = replay.name.starts_with(EventTempPrefix);
    MVMenu::spawnLabel(row, left, isEventTemp ? "Autosaved Replay" : replay.name,
                       {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.8});
    MVMenu::spawnLabel(row, right, belowReplays(replay.filename),
                       {.font = FONTS::LMEDIUM, .align = RIGHTMID, .maxscale = 0.7, .col1 = {1, 1, 1, 0.6}});
}

void showReplays(const std::string& mod, const Callback<void(const std::string&)>& choose) {
    const ElementRef overlay = chooser;
    auto panel =
        addPart(overlay, {overlay, overlay->size.w / 5, overlay->size.h / 4},
                {.bgColor = MV_MENU_DEFAULT_BG_COLOR, .shapeType = ROUNDED, .rounded = 5, .interactive = true});
    ReplayList replays;
    checkFolder(*Replays::RootFolder, mod, replays);
    const auto fill = [replays, choose, overlay](const ElementRef& row, size_t place) {
        showRow(row, *replays[place]);
        row->addMouseUpHandler([overlay, choose, path = belowReplays(replays[place]->filename)] {
            overlay->kill();
            choose(path);
        });
    };
    const ScrollableList list = MVMenu::showList(panel, {.title = tr("REPLAYSSELECTREPLAYTOPROCEED"),
                                                         .emptyText = tr("REPLAYSCOMMUNITYNOFOUND"),
                                                         .count = replays.size(),
                                                         .rowHeight = 45,
                                                         .fill = fill,
                                                         .firstBarSize = 60,
                                                         .secondBarSize = 45,
                                                         .smudge = 0});
    MVMenu::spawnCloseButton(list.firstBar, {-50, 5, 45, 45}, [overlay] { overlay->kill(); });
}
}

void Replays::showCustomReplaySelection(const ElementRef& view, const std::string& mod,
                                        Callback<void(const std::string& path)> choose) {
    if (MVMenu::isAlive(chooser)) return;
    try {
        getReplayFiles(true);
    } catch (const std::exception& error) {
        return MVMenu::showStatusMessage(tr("REPLAYSERRORLOADIGNCACHESHORT") + ": " + error.what());
    }
    chooser = view->addChild({.bgColor = {0, 0, 0, 0.1}, .interactive = true});
    chooser->addMouseUpHandler([overlay = chooser] { overlay->kill(); });
    MVMenu::awaitData(chooser, {.message = tr("MESSAGEPLEASEWAIT"),
                                .isThere = [] { return CacheReady; },
                                .show = [mod, choose] { showReplays(mod, choose); }});
}
