#include "client/touch/internal.h"

// A phone is held in landscape. Upright it asks to be turned, over all that it shows.

namespace {

ElementRef notice;

int topLayer() { return MV_MENU_MAIN_ISOPEN ? MV_MENU_MAIN_GLOBALID : MV_MENU_HUB_GLOBALID; }

ElementRef spawnNotice(int layer) {
    const ElementRef overlay = MVMenu::spawnWindowOverlay({.globalid = layer});
    const ElementRef view = overlay->addChild({.bgColor = MV_MENU_DEFAULT_BG_COLOR});
    const double side = WIN_W / 2, top = WIN_H / 2 - side;
    view->addChild({.pos = {side / 2, top}, .size = {side, side}, .bgImage = "../textures/menu/general/turnphone.tga"});
    MVMenu::spawnLabel(view, {side / 4, top + side, side * 1.5, side / 2}, tr("HUDTURNPHONE"));
    return overlay;
}
}

void MVHud::askToTurn() {
    const bool isUpright = WIN_H > WIN_W;
    if (notice && (notice->destroyed || !isUpright || notice->globalid != topLayer() || notice->size.w != WIN_W))
        std::exchange(notice, nullptr)->kill();
    if (isUpright && !notice) notice = spawnNotice(topLayer());
}
