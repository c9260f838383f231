#include "client/base/characters.h"
#include "client/base/files.h"
#include "client/base/guard.h"
#include "client/data/downloader.h"
#include "client/data/player.h"
#include "client/menu/window.h"
#include "client/replays/internal.h"
#include "engine/camera.h"
#include "engine/files.h"
#include "engine/platform.h"

// The dialog that saves the fight, or the replay that plays. It is saved at once under a name of its own, so that the
// player can take his time to name it.

using namespace ReplaysInternal;

namespace {

ElementRef ReplaySaveOverlay; // of the open dialog

bool isAllowed(const std::string& name) {
    bool hasAny = false;
    for (const std::string_view c : splitCharacters(name)) {
        const bool counts = isLetter(c) || isDigit(c[0]);
        if (!counts && c != "-" && c != "_" && c != " ") return false;
        hasAny |= counts;
    }
    return hasAny && isReplayName(name);
}

// What was refused, if it can't be done. There is always one whole replay under the name.
ReplayError put(const std::string& saved, const std::string& target) {
    if (!Files::Exists("../" + target)) return moveReplay(saved, target);
    return replace_file(target, saved, true) ? ReplayError() : tr("EVENTSERRORSAVING");
}

void keep(const std::string& target) {
    const std::string saved = Replays::savedPath(SaveTempName);
    const bool isNamed = nameSavedReplay(saved, baseNameOf(target));
    if (const ReplayError problem = put(saved, target)) return MVMenu::showStatusMessage(*problem);
    followInCache({{target, ""}}); // what is known of an earlier one
    MVMenu::showStatusMessage(isNamed ? tr("REPLAYSSAVEREPLAYSUCCESS") + " " + belowReplays(target)
                                      : tr("REPLAYSERRORRENAMING"));
    ReplaySaveOverlay->kill();
    constexpr int reviewersQi = 20;
    if (isNamed && !TUTORIAL_ISACTIVE && MV_MENU_PLAYER_INFO.data.qi >= reviewersQi) guarded(request_app_review);
}

void save(std::string name) {
    if (name.ends_with(".rpl")) name.resize(name.size() - 4);
    if (name.empty()) return MVMenu::showStatusMessage(tr("REPLAYSERROREMPTYNAME"));
    if (!isAllowed(name)) return MVMenu::showStatusMessage(tr("REPLAYSERRORCHARACTERS"));
    const std::string target = "replay/" + Replays::SaveFolder + "/" + name + ".rpl";
    if (!Files::Exists("../" + target)) return keep(target);
    MVMenu::showConfirmationWindow([] { return tr("REPLAYWITHNAMEEXISTSPROMPT"); }, [target] { keep(target); });
}

void addFolders(const ElementRef& row, Area& rest) {
    const auto choose = [](const std::string& folder) { Replays::SaveFolder = folder; };
    auto folders = getReplayFoldersDropdownOptions({.choose = choose, .chosen = Replays::SaveFolder});
    if (folders.empty()) return;
    if (std::ranges::none_of(folders, &DropdownElement::selected)) folders[0].action(); // the last one is gone
    MVMenu::spawnDropdown(addPart(row, rest.takeLeft(row->size.w / 3, 10), {.shapeType = ROUNDED, .rounded = 4}),
                          std::move(folders),
                          {.maxHeight = WIN_H / 3,
                           .textSettings = {.scale = 0.8},
                           .listTextSettings = {.scale = 0.8, .alignment = LEFTMID}});
}

void fill(const MenuWindow& window, const Shared<std::string>& name) {
    const ElementRef& view = window.view;
    const auto [upper, between, lower] = inRows({view, 10, 10}, {40, REST, 45});
    const ElementRef row = addPart(view, upper);
    Area rest(row);
    addFolders(row, rest);
    auto field =
        MVMenu::spawnTextField2(row, rest, name, tr("REPLAYSENTERNAME"),
                                {.textAlign = CENTERMID, .textScale = 0.8, .maxLength = 80}); // of any alphabet
    field->addEnterAction([name] { save(*name); });
    MVMenu::spawnButtons(view, inColumns(lower, {REST, REST}, 10),
                         {{tr("BUTTONCANCEL"), [overlay = window.overlay] { overlay->kill(); }},
                          {tr("BUTTONSAVE"), [name] { save(*name); }}});
    field->btnDown(1, 0, 0);
}
}

std::string ReplaysInternal::freePath(const std::string& path) {
    const std::string start = path.substr(0, path.size() - 4);
    std::string free = path;
    for (int i = 2; Files::Exists("../" + free) || Downloader::isComing(free); ++i)
        free = start + "_" + num(i) + ".rpl";
    return free;
}

std::string Replays::savedPath(const std::string& name) { return "replay/my replays/" + name + ".rpl"; }

// The command doesn't tell whether it worked, but what it wrote can be seen where there was nothing before.
bool Replays::saveFight(const std::string& name, bool isSilent) {
    const std::string beside = SaveTempName + "-new";
    const bool isFree = !Files::Exists("../" + savedPath(name));
    delete_replay(belowReplays(savedPath(beside))); // of a game that was ended
    runCmd("savereplay " + (isFree ? name : beside), false, isSilent ? CMD_ECHO_FORCE_DISABLED : CMD_ECHO_DISABLED);
    const bool isSaved = isFree ? Files::Exists("../" + savedPath(name))
                                : nameSavedReplay(savedPath(beside), name) && !put(savedPath(beside), savedPath(name));
    if (!isSaved) MVMenu::showStatusMessage(tr("EVENTSERRORSAVING"));
    return isSaved;
}

void Replays::saveReplay() {
    if (MV_MENU_MAIN_ISOPEN || MVMenu::isAlive(ReplaySaveOverlay)) return;
    delete_replay(belowReplays(savedPath(SaveTempName))); // of a dialog that was cancelled
    if (!saveFight(SaveTempName, true)) return;
    const auto size = [] { return UIElementSize(std::max(WIN_W / 2, 400.), 180); };
    ReplaySaveOverlay =
        MVMenu::spawnWindow({.size = size,
                             .title = [] { return tr("REPLAYSSAVING"); },
                             .fill = [name = Shared<std::string>()](const MenuWindow& window) { fill(window, name); }});
    ReplaySaveOverlay->atEnd(enable_camera_movement);
}
