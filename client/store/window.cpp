#include "client/store/internal.h"

StoreInternal::StoreWindow StoreInternal::openWindow(const std::string& title, const UIElementSize& size) {
    constexpr double bar = 50;
    auto overlay = MVMenu::spawnWindowOverlay({.withMouseHandler = true});
    auto window = overlay->addChild({.pos = {(WIN_W - size.w) / 2, (WIN_H - size.h) / 2},
                                     .size = size,
                                     .bgColor = MV_MENU_DEFAULT_BG_COLOR,
                                     .shapeType = ROUNDED,
                                     .rounded = 5,
                                     .interactive = true});
    window->addChild({.pos = {bar, 5}, .size = {size.w - 2 * bar, bar - 10}})
        ->addAdaptedText(title, {.font = FONTS::BIG, .maxscale = 0.6});
    MVMenu::spawnCloseButton(window, {-bar + 5, 5, bar - 10, bar - 10}, [overlay] { overlay->kill(); });
    return {overlay, window->addChild({.pos = {0, bar}, .size = {size.w, size.h - bar}})};
}
