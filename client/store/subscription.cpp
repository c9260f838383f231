#include "client/store/internal.h"

// The window of the one subscription that the game has.

void Store::showPrime() {
    const StoreItem item = getItemInfo(4342);
    if (!item.itemid) return;
    showStoreSection(MVMenu::CurrentSection, StoreInternal::Tabs::Account);

    auto overlay = MVMenu::spawnWindowOverlay({.withMouseHandler = true});
    const double w = std::min(0.8 * WIN_W, 900.), h = std::min(0.7 * WIN_H, 420.), bar = 55, left = h - bar;
    auto window = overlay->addChild({.pos = {(WIN_W - w) / 2, (WIN_H - h) / 2},
                                     .size = {w, h},
                                     .bgColor = MV_MENU_DEFAULT_BG_COLOR,
                                     .shapeType = ROUNDED,
                                     .rounded = 5,
                                     .interactive = true});
    auto title = window->addChild(
        {.size = {w, bar}, .bgColor = MV_MENU_DEFAULT_DARKER_COLOR, .shapeType = ROUNDED, .rounded = {5, 0}});
    title->addChild({.shift = {bar + 10, 5}})->addAdaptedText(item.itemname, {.font = FONTS::BIG, .maxscale = 0.7});
    MVMenu::spawnCloseButton(title, {-bar, 0, bar, bar}, [overlay] { overlay->kill(); });

    constexpr double iconSize = 256;
    StoreInternal::showItemIcon(window, {(left - iconSize) / 2, bar + (left - iconSize) / 2, iconSize, iconSize},
                                item.itemid);
    std::string description = item.description;
    for (size_t at = description.find(":\\n"); at != description.npos; at = description.find(":\\n", at))
        description.replace(at, 3, ":\n\xEE\x80\x80\n");
    window->addChild({.pos = {left, bar + 15}, .size = {w - left - 20, h - bar - 95}})->addAdaptedText(description);
    StoreInternal::spawnRealMoneyButton(window, {left, -70, w - left - 20, 50}, item, [overlay] { overlay->kill(); });
}
