#include "client/home/home.h"
#include "client/tools/internal.h"
#include "client/touch/touch.h"
#include "engine/platform.h"
#include "engine/world.h"

namespace {

std::map<int, MoveMemoryToolbar> Toolbar; // by the fighter

double toolbarWidth() {
    const double width = std::min(WIN_W / 4, 400.);
    return is_mobile() ? std::min(width, 3.1 * MVHud::DefaultButtonSize() - SAFE_X) : width;
}

// One above the other, tori's at the bottom.
void fixToolbarOrder() {
    double y = WIN_H - std::max(SAFE_Y, is_mobile() ? 3.5 * MVHud::DefaultSmallerButtonSize() : 50);
    for (const auto& [player, bar] : Toolbar) {
        y -= bar.view->size.h;
        bar.view->moveTo(WIN_W - std::max(SAFE_X, 10.) - bar.view->size.w, y);
    }
}

void showText(const ElementRef& label, std::string_view text) {
    label->addAdaptedText(text, {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.8});
}
}

void MoveMemoryInternal::showToolbar(int player, std::string_view text, Callback<void()> close, Callback<void()> save) {
    killToolbar(player);
    if (MoveMemory::TutorialMode) return;
    const double h = std::min(WIN_H / 10, 60.), w = toolbarWidth(), side = h - 14;
    const ElementRef view = UIElement::make({.globalid = MV_MENU_HUB_GLOBALID, .size = {w, h}});
    const ElementRef box = view->addChild({.pos = {0, 2},
                                           .size = {w, h - 4},
                                           .bgColor = MV_MENU_DEFAULT_BG_COLOR_TRANS,
                                           .shapeType = ROUNDED,
                                           .rounded = 5,
                                           .interactive = true});
    if (const auto fighter = get_player_info(player))
        MVMenu::showPlayerHeadAvatar(box->addChild({.size = {h - 4, h - 4}}), PlayerInfo::Get(fighter->name));
    double right = w - side - 5;
    Tools::spawnIconButton(box, {right, 5, side, side}, MV_MENU_BUTTON_CROSSWHITE, std::move(close));
    if (save) {
        right -= side + 5;
        Tools::spawnIconButton(box, {right, 5, side, side}, "../textures/menu/general/buttons/savewhite.tga",
                               std::move(save));
    }
    const ElementRef label = box->addChild({.pos = {h, 4}, .size = {right - h - 5, h - 12}});
    showText(label, text);
    Toolbar[player] = {view, label};
    listen(view, "resolution_changed", fixToolbarOrder);
    view->killAction = [player] {
        Toolbar.erase(player);
        fixToolbarOrder();
    };
    fixToolbarOrder();
}
bool MoveMemoryInternal::updateToolbar(int player, std::string_view text) {
    const auto bar = Toolbar.find(player);
    if (bar == Toolbar.end()) return false;
    showText(bar->second.infoText, text);
    return true;
}
void MoveMemoryInternal::killToolbar(int player) {
    if (const auto bar = Toolbar.find(player); bar != Toolbar.end()) ElementRef(bar->second.view)->kill();
}
