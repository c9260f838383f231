#include "client/store/internal.h"

// The window of the one subscription that the game has.

void Store::showPrime() {
    const StoreItem item = getItemInfo(4342);
    if (!item.itemid) return;
    showStoreSection({.section = StoreInternal::Tabs::Account});

    const double w = std::min(0.8 * WIN_W, 900.), h = std::min(0.7 * WIN_H, 420.);
    const auto [overlay, window, view] = MVMenu::spawnWindow({w, h}, item.itemname);
    const double left = view->size.h;
    constexpr double iconSize = 256;
    Store::showItemIcon(view, {(left - iconSize) / 2, (left - iconSize) / 2, iconSize, iconSize}, item.itemid);
    view->addChild({.pos = {left, 15}, .size = {w - left - 20, left - 95}})
        ->addAdaptedText(replaced(item.description, ":\\n", ":" + MVMenu::EmptyLine));
    StoreInternal::spawnRealMoneyButton(view, {left, -70, w - left - 20, 50}, item,
                                        [overlay = overlay] { overlay->kill(); });
}
