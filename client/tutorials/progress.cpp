#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/data/player.h"
#include "client/data/texts.h"
#include "client/menu/menu.h"
#include "client/rooms/rooms.h"
#include "client/tutorials/internal.h"
#include "engine/console.h"
#include "engine/platform.h"
#include <map>

// How far the player has come with the lessons, and where he can go on.

using namespace TutorialsInternal;

namespace {

constexpr const char* progressFile = "../data/tutorials/config.cfg";
constexpr int lessonCount = 5;

std::optional<int> valueOf(std::string_view line, std::string_view key) {
    return line.starts_with(key) ? parseWhole(line.substr(std::min(key.size() + 1, line.size())), 1) : std::nullopt;
}
}

bool TutorialsInternal::UpdateConfig(bool next) {
    const auto id = lessonNumber();
    if (!id) return false;
    if (get_tutorial_level() < *id || *id > 4) set_tutorial_level(*id);
    int candidate = Tutorials::getConfig().next;
    if (*id >= candidate) candidate = next ? *id + 1 : *id;
    File file = Files::Open(progressFile, FILES_MODE_WRITE);
    if (!file) return false;
    file.writeLine("NEXT " + num(candidate));
    file.writeLine("LAST " + num(*id));
    return file.close();
}

std::optional<int> TutorialsInternal::lessonNumber() { return parseWhole(Tutorials::CurrentTutorial, 1); }

std::vector<TutorialInfo> TutorialsInternal::getAllTutorials() {
    return {{1, tr("TUTORIALSINTRONAME"), tr("TUTORIALSINTRODESC")},
            {2, tr("TUTORIALSPUNCHNAME"), tr("TUTORIALSPUNCHDESC")},
            {3, tr("TUTORIALSKICKNAME"), tr("TUTORIALSKICKDESC")},
            {4, tr("TUTORIALSCHALLENGEUKENAME"), tr("TUTORIALSCHALLENGEUKEDESC")},
            {5, tr("TUTORIALSCOMEBACKPRACTICENAME"), tr("TUTORIALSCOMEBACKPRACTICEDESC")}};
}

Tutorials::Progress Tutorials::getConfig() {
    Progress progress;
    for (const std::string& line : Files::Open(progressFile).readAll()) {
        if (const auto next = valueOf(line, "NEXT")) progress.next = *next;
        if (const auto last = valueOf(line, "LAST")) progress.last = *last;
    }
    return progress;
}

// The fullest room of beginners that still has a place.
void Tutorials::beginnerConnect() {
    const auto rooms = RoomList::countPlayers([](std::string_view room) {
        return RoomList::isNumberedRoom(room, "beginner") || room.find("aifight1") != room.npos;
    });
    quit();
    std::string room = "aifight1";
    for (const auto& [name, count] : rooms) {
        room = name;
        if (count < 5) break;
    }
    runCmd("jo " + room);
    close_menu();
}

// ---- The menu

namespace {

MenuSectionButton tileOf(const TutorialInfo& info) {
    return {.title = info.title,
            .subtitle = info.subtitle,
            .image = "../textures/menu/tutorial" + num(info.id) + ".tga",
            .ratio = 0.5,
            .action = [id = info.id] { Tutorials::runTutorial(num(id)); },
            .quit = true,
            .disableUnload = true};
}
void makeTall(MenuSectionButton& tile, int id) {
    tile.image = "../textures/menu/tutorial" + num(id) + "_small.tga";
    tile.ratio = 1.055;
}

std::vector<MenuNavButton> getNavigationButtons() {
    return {{.text = tr("NAVBUTTONBACK"), .action = [] {
                 MVMenu::clearNavSection();
                 MVMenu::showNavigationBar();
                 MVMenu::openMenu(MV_LAST_MENU_SCREEN_OPEN);
             }}};
}
}

void Tutorials::showAllTutorials(int featured) {
    std::vector<TutorialInfo> lessons = getAllTutorials();
    featured = std::clamp(featured, 1, lessonCount);
    size_t place = size_t(featured) - 1; // two of the others fill a column, so that it begins one
    if (featured % 2 == 0) std::swap(lessons[place], lessons[place - 1]), --place;
    std::vector<MenuSectionButton> tiles;
    for (size_t i = 0; i < lessons.size(); ++i) {
        MenuSectionButton tile = tileOf(lessons[i]);
        tile.size = 1. / 3;
        if (i == place)
            makeTall(tile, featured);
        else
            tile.vsize = 0.5;
        tile.locked = int(i) >= featured && MV_MENU_PLAYER_INFO.data.qi < 20 * int(i + 1);
        tiles.push_back(std::move(tile));
    }
    MVMenu::showSection(tiles, {}, tr("TUTORIALSLOCKED"));
    ProfileChanged.listen(MVMenu::CurrentSection->addChild({.size = {0, 0}}),
                          [featured, before = MV_MENU_PLAYER_INFO.data.qi] { // which opens the tiles
                              if (MV_MENU_PLAYER_INFO.data.qi == before) return;
                              MVMenu::CurrentSection->kill(true);
                              showAllTutorials(featured);
                          });
}

static void openAllTutorials(int featured) {
    MVMenu::clearNavSection();
    MVMenu::OpenAgain = [featured] { openAllTutorials(featured); };
    Tutorials::showAllTutorials(featured);
    MVMenu::showNavigationBar(getNavigationButtons(), {.customNav = true});
}

std::vector<MenuSectionButton> Tutorials::getMainMenuButtons() {
    auto [next, last] = getConfig();
    next = std::min(next, lessonCount);
    last = std::min(last, lessonCount);
    MenuSectionButton all{.title = tr("TUTORIALSVIEWALLNAME"),
                          .subtitle = tr("TUTORIALSVIEWALLDESC"),
                          .action = [featured = next] { openAllTutorials(featured); },
                          .disableUnload = true};
    if (next == 5 && last >= 4) {
        next = 4;
        last = 5;
    } else if (last == 1)
        last = next;

    const std::vector<TutorialInfo> lessons = getAllTutorials();
    MenuSectionButton nextTile = tileOf(lessons[next - 1]);
    if (next == last) {
        nextTile.size = all.size = 0.5;
        all.image = "../textures/menu/tutorials_all.tga";
        all.ratio = 0.5;
        return {nextTile, all};
    }
    MenuSectionButton lastTile = tileOf(lessons[last - 1]);
    makeTall(lastTile, last);
    nextTile.size = 0.47;
    lastTile.size = 0.235;
    all.size = 0.295;
    all.image = "../textures/menu/tutorials_all_small.tga";
    all.ratio = 0.819;
    return {nextTile, lastTile, all};
}
