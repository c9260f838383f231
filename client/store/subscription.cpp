#include "client/store/internal.h"

// The window of the one subscription that the game has.

void Store::showPrime() {
    const StoreItem item = getItemInfo(4342);
    if (!item.itemid) return;
    showStoreSection({.section = StoreInternal::Tabs::Account});

    const double w = std::min(0.8 * WIN_W, 900.), h = std::min(0.7 * WIN_H, 420.);
    const auto [overlay, window, view] = MVMenu::spawnWindow({w, h}, item.itemname);
    const auto [picture, side, right] = inColumns(view, {view->size.h, REST, 20});
    const auto [top, text, button, bottom] = inRows(side, {5, REST, 50, 10}, 10);
    Store::showItemIcon(view, centred(picture, 256), item.itemid);
    MVMenu::spawnLabel(view, text, replaced(item.description, ":\\n", ":" + MVMenu::EmptyLine));
    StoreInternal::spawnRealMoneyButton(view, button, item, [overlay = overlay] { overlay->kill(); });
}
