#include "client/base/helpers.h"
#include "client/data/texts.h"
#include "client/tools/internal.h"
#include "engine/clock.h"
#include "engine/world.h"

// The mods of the game's folder, of which a double click loads one.

namespace {

const Tools::WindowPlace DisplayPos;

struct Click {
    double time = 0;
    std::string mod;
};
std::optional<Click> lastClick;

void clickMod(const std::string& path) {
    const double now = clock_real();
    if (!lastClick || lastClick->mod != path || lastClick->time + 0.5 <= now) {
        lastClick = {now, path};
        return;
    }
    runCmd("loadmod " + path);
    if (Mods::StartNewGame && UIElement::WorldState.game_type == 1) runCmd("reset");
}
}

void Mods::showMain() {
    const ElementRef view = Tools::openWindow(MainElement, DisplayPos).view;
    LanguageChanged.listen(view, showMain);
    ModListOptions mods{.list = MVMenu::prepareScrollableList(view, {.firstBarSize = 45, .secondBarSize = 70}),
                        .choose = clickMod,
                        .byPath = true};
    const ElementRef &top = mods.list.firstBar, &bottom = mods.list.secondBar;
    const double side = 35;
    const auto help = top->addChild({.pos = {5, 5},
                                     .size = {side, side},
                                     .bgColor = MV_MENU_DEFAULT_DARKEST_COLOR,
                                     .hoverColor = MV_MENU_DEFAULT_LIGHTER_COLOR,
                                     .shapeType = ROUNDED,
                                     .rounded = side / 2,
                                     .interactive = true});
    MVMenu::displayHelpPopup(help, "Double click on a mod to load it", {.side = POPUP_RIGHT});
    mods.title = top->addChild({.pos = {side + 15, 5}, .size = {top->size.w - side - 25, side}});

    const Shared<ModListOptions> shown;
    mods.field = Tools::spawnSearchField(mods.list, [shown] {
        *ListShift = 0;
        SpawnMainList(*shown);
    });
    *shown = mods;
    Tools::spawnOption(bottom, bottom->size.w - 10, tr("MODSRESTARTGAME"), StartNewGame,
                       [](bool on) { StartNewGame = on; });
    RefreshCurrentFolder();
    SpawnMainList(mods);
}
void Mods::Quit() { Tools::closeWindow(MainElement); }
