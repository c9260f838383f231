#include "client/base/helpers.h"
#include "client/data/texts.h"
#include "client/tools/internal.h"
#include "engine/platform.h"
#include "engine/world.h"

// The mods of the game's folder, of which a double click loads one.

namespace {

const Tools::WindowPlace modsPlace;

DoubleClick<std::string> isDouble;

void clickMod(const std::string& path) {
    if (!isDouble(path)) return;
    runCmd("loadmod " + path);
    if (Mods::StartNewGame && UIElement::WorldState.game_type == GameType::MULTIPLAYER) runCmd("reset");
}

void fillMods(const ElementRef& view, const Shared<std::string>& search) {
    using namespace Mods;
    ModListOptions mods{.list = MVMenu::prepareScrollableList(view, {.firstBarSize = 45, .secondBarSize = 70}),
                        .choose = clickMod,
                        .byPath = true};
    const ElementRef &top = mods.list.firstBar, &bottom = mods.list.secondBar;
    const auto [help, title] = inColumns({top, 5, 5, 10, 5}, {35, REST}, 10);
    MVMenu::spawnHelpMark(top, help, is_mobile() ? "Tap a mod twice to load it" : "Double click on a mod to load it",
                          {.side = POPUP_RIGHT}, MV_MENU_BUTTON_DARKEST);
    mods.title = addPart(top, title);

    const Shared<ModListOptions> shown;
    mods.field = Tools::spawnSearchField(mods.list, search, [shown] {
        *ListShift = 0;
        SpawnMainList(*shown);
    });
    *shown = mods;
    Tools::spawnOption(bottom, {bottom, 5, 5}, tr("MODSRESTARTGAME"), StartNewGame, [](bool on) { StartNewGame = on; });
    SpawnMainList(mods);
}
}

void Mods::showMain() {
    RefreshCurrentFolder();
    Tools::openWindow(MainElement, modsPlace, {.fill = [search = Shared<std::string>()](const MoveableWindow& window) {
                          fillMods(window.view, search);
                      }});
}
void Mods::Quit() { Tools::closeWindow(MainElement); }
