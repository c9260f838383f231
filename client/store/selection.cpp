#include "client/market/market.h"
#include "client/store/internal.h"

// What is done with several items at once, and the player's sets.

using namespace StoreInternal;

void Store::showSelectionControls() {
    const InventoryItems& selected = InventorySelectedItems;
    showSetDetailsItems(showPanelHeader(tr("STORESETSELECTIONCONTROLS"), subjectOf(selected)), selected);

    const auto hasLevels = [](const InventoryItemRef& item) {
        return getItemInfo(item->itemid).catid == StoreCategory::Objects3D && item->upgradeable() &&
               item->upgrade_max_level != 1;
    };
    const auto canBeSold = [](const InventoryItemRef& item) { return getItemInfo(item->itemid).isTradable(); };

    MVMenu::Buttons buttons;
    const auto add = [&](bool isOffered, std::string_view text, Callback<void()> action) {
        if (isOffered) buttons.push_back({tr(text), std::move(action)});
    };
    add(true, "STOREITEMSCLEANSELECTION"_key, [] {
        ClearInventorySelectedItems();
        showInventory();
    });
    add(std::ranges::any_of(selected, &InventoryItem::setid), "STOREITEMREMOVEFROMSET"_key,
        [] { askToRemoveFromSet(InventorySelectedItems); });
    add(true, "STOREITEMADDTOSET"_key, [] { showSetSelection(); });
    add(std::ranges::all_of(selected, canBeSold), "STORESELLMARKET"_key,
        [] { Market::showSellInventoryItem(InventorySelectedItems); });
    add(std::ranges::all_of(selected, hasLevels), "STORECHANGELEVEL"_key,
        [] { showInventoryItemsChangeLevel(InventorySelectedItems); });
    add(std::ranges::any_of(selected, &InventoryItem::active), "STOREITEMDEACTIVATE"_key,
        [] { askToDeactivate(InventorySelectedItems); });
    add(!std::ranges::all_of(selected, &InventoryItem::active), "STOREITEMACTIVATE"_key,
        [] { askToActivate(InventorySelectedItems, tr("STOREDIALOGCONFLICTSDEACTIVATE")); });
    pileButtons(buttons);
}

void Store::showSetSelection(const InventoryItemRef& item) {
    const InventoryItems items = item ? InventoryItems{item} : InventorySelectedItems;
    InventoryItems sets = Inventory.value_or(InventoryItems());
    std::erase_if(sets, [](const InventoryItemRef& owned) { return !owned->isSet(); });
    sets = table::qsort(sets, {{&InventoryItem::displayName}});

    constexpr double height = 54;
    const double inView = math::clamp(double(sets.size()), 3, std::floor(WIN_H * 0.5 / height));
    const MenuWindow window = spawnItemWindow(items, {std::min(WIN_W / 2, 600.), (inView + 2) * height});
    const auto fill = [items, sets, overlay = window.overlay](const ElementRef& row, size_t place) {
        const InventoryItemRef set = sets[place];
        const auto [icon, name] = inColumns({row, 10, 5}, {height - 10, REST}, 10);
        showItemIcon(row, icon, ITEM_SET);
        MVMenu::spawnLabel(row, name, set->displayName() + " " + countMembers(*set),
                           {.align = LEFTMID, .maxscale = 0.85});
        row->addMouseUpHandler([=] {
            spawnInventoryUpdateWaiter(
                InventoryActions::AddSet,
                questionAbout(tr("STOREDIALOGADDTOSET1"), subjectOf(items), tr("STOREDIALOGADDTOSET2")),
                num(set->inventid) + " " + idsOf(items), [overlay] {
                    overlay->kill();
                    ClearInventorySelectedItems();
                });
        });
    };
    const ScrollableList list = MVMenu::showList(
        window.view, {.count = sets.size(), .rowHeight = height, .fill = fill, .firstBarSize = height, .smudge = 0});
    window.addTitle(list.firstBar, tr("STORESETSELECT"));
}

MenuWindow StoreInternal::spawnItemWindow(const InventoryItems& items, const UIElementSize& size,
                                          std::string_view title) {
    const MenuWindow window = MVMenu::spawnWindow(size, title);
    Store::InventoryChanged.listen(window.overlay, [items, overlay = window.overlay.get()] {
        const InventoryItems owned = Store::Inventory.value_or(InventoryItems());
        const auto isGone = [&](const InventoryItemRef& item) { return !in_array(item, owned); };
        if (std::ranges::any_of(items, isGone)) overlay->kill();
    });
    return window;
}
