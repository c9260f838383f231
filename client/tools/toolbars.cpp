#include "client/home/home.h"
#include "client/tools/internal.h"
#include "client/touch/touch.h"
#include "engine/platform.h"
#include "engine/world.h"

namespace {

// A line at the window's edge for each fighter who records or plays a move.
struct Toolbar {
    ElementRef view, label;
    Wording text;
    void write() const { label->addAdaptedText(text(), {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.8}); }
};
std::map<int, Toolbar> toolbars; // by the fighter

double toolbarWidth() {
    const double width = std::min(WIN_W / 4, 400.);
    return is_mobile() ? std::min(width, 3.1 * MVHud::DefaultButtonSize() - SAFE_X) : width;
}

// One above the other, tori's at the bottom.
void fixToolbarOrder() {
    double y = WIN_H - std::max(SAFE_Y, is_mobile() ? 3.5 * MVHud::DefaultSmallerButtonSize() : 50);
    for (const auto& [player, bar] : toolbars) {
        y -= bar.view->size.h;
        bar.view->moveTo(WIN_W - std::max(SAFE_X, 10.) - bar.view->size.w, y);
    }
}

void fillToolbar(int player, const Callback<void()>& close, const Callback<void()>& save) {
    Toolbar& bar = toolbars[player];
    bar.view->size = {toolbarWidth(), std::min(WIN_H / 10, 60.)};
    const ElementRef box =
        addPart(bar.view, {bar.view, 0, 2},
                {.bgColor = MV_MENU_DEFAULT_BG_COLOR_TRANS, .shapeType = ROUNDED, .rounded = 5, .interactive = true});
    Area rest(box, 0, 5, 5, 5);
    const Area avatar = rest.takeLeft(box->size.h, 4);
    if (const auto fighter = get_player_info(player))
        MVMenu::showPlayerHeadAvatar(addPart(box, centred(avatar, box->size.h)), PlayerInfo::Get(fighter->name));
    Tools::spawnIconButton(box, rest.takeRight(rest.h, 5), MV_MENU_BUTTON_CROSSWHITE, close);
    if (save)
        Tools::spawnIconButton(box, rest.takeRight(rest.h, 5), "../textures/menu/general/buttons/savewhite.tga", save);
    bar.label = addPart(box, rest);
    bar.write();
    fixToolbarOrder();
}
}

void MoveMemoryInternal::showToolbar(int player, Wording text, Callback<void()> close, Callback<void()> save) {
    killToolbar(player);
    if (MoveMemory::TutorialMode) return;
    const ElementRef view = UIElement::make({});
    toolbars[player] = {.view = view, .text = std::move(text)};
    MVMenu::keepFilled(view, [=] { fillToolbar(player, close, save); });
    view->killAction = [player] {
        toolbars.erase(player);
        fixToolbarOrder();
    };
}
bool MoveMemoryInternal::updateToolbar(int player) {
    const auto bar = toolbars.find(player);
    if (bar == toolbars.end()) return false;
    bar->second.write();
    return true;
}
void MoveMemoryInternal::killToolbar(int player) {
    if (const auto bar = toolbars.find(player); bar != toolbars.end()) ElementRef(bar->second.view)->kill();
}
