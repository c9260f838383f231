#include "client/store/internal.h"

StoreInternal::StoreWindow StoreInternal::openWindow(const UIElementSize& size) {
    const ElementRef overlay = MVMenu::spawnWindowOverlay({.withMouseHandler = true});
    return {overlay, overlay->addChild({.pos = {(WIN_W - size.w) / 2, (WIN_H - size.h) / 2},
                                        .size = size,
                                        .bgColor = MV_MENU_DEFAULT_BG_COLOR,
                                        .shapeType = ROUNDED,
                                        .rounded = 5,
                                        .interactive = true})};
}

void StoreInternal::StoreWindow::addTitle(const ElementRef& bar, const std::string& title) const {
    const double height = bar->size.h;
    bar->addChild({.shift = {height, 5}})->addAdaptedText(title, {.font = FONTS::BIG, .maxscale = 0.6});
    MVMenu::spawnCloseButton(bar, {5 - height, 5, height - 10, height - 10}, [overlay = overlay] { overlay->kill(); });
}
