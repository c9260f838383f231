#include "client/touch/internal.h"

// A phone is held in landscape. Upright it asks to be turned, over all that it shows.

namespace {

ElementRef notice;

int topLayer() { return MV_MENU_MAIN_ISOPEN ? MV_MENU_MAIN_GLOBALID : MV_MENU_HUB_GLOBALID; }

ElementRef spawnNotice(int layer) {
    const ElementRef overlay = MVMenu::spawnWindowOverlay({.globalid = layer});
    const ElementRef view = overlay->addChild({.bgColor = MV_MENU_DEFAULT_BG_COLOR});
    const double side = WIN_W / 2;
    auto [above, below] = inRows(view, {REST, REST});
    addPart(view, centred(above.takeBottom(side), side), {.bgImage = "../textures/menu/general/turnphone.tga"});
    MVMenu::spawnTitle(view, Area(below.takeTop(side), side / 8), tr("HUDTURNPHONE"), 3);
    return overlay;
}
}

void MVHud::askToTurn() {
    const bool isUpright = WIN_H > WIN_W;
    if (notice && (notice->destroyed || !isUpright || notice->globalid != topLayer() || notice->size.w != WIN_W))
        std::exchange(notice, nullptr)->kill();
    if (isUpright && !notice) notice = spawnNotice(topLayer());
}
