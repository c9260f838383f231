// Stands in for screens that aren't built yet; a real definition replaces it. Goes away when nothing is left.
#include "client/store/internal.h"

#pragma GCC diagnostic ignored "-Wunused-parameter"

#define WEAK [[gnu::weak]]
WEAK void Store::prepareInventory(const ElementRef& viewElement, bool reload) {}
WEAK void Store::buyItem(const StoreItem& item, int mode) {}
WEAK void Store::showPostPurchaseScreen(const StoreItem& item, bool forceRefreshItem) {}
WEAK void Store::InitUSDPurchase(const StoreItem& item, Callback<void()> onSuccess) {}
WEAK void Store::showStoreItemInfo(const std::optional<StoreItem>& item, const ModelUpdate& update) {}
WEAK void Store::itemPreviewVanilla(const StoreItem& item) {}
WEAK void Store::showInventory(const ElementRef& viewElement, std::optional<int> mode, std::optional<bool> showSets) {}
WEAK void Store::showInventoryPage(const std::vector<InventoryItemRef>& items, const InventoryPageOptions& options) {}
WEAK void Store::showInventorySearchBar(const std::string& searchString, const std::vector<InventoryItemRef>& items,
                                        const InventoryPageOptions& options) {}
WEAK void Store::showInventoryItem(const InventoryItemRef& item) {}
WEAK void Store::showSelectionControls() {}
WEAK void Store::showSetSelection(const InventoryItemRef& item) {}
WEAK void Store::showItemEffectCapsules(const InventoryItem& item, const ElementRef& viewElement, double capsuleHeight,
                                        std::optional<Point> extraDataShift) {}
WEAK void Store::showInventoryItemCustomize(const InventoryItemRef& item) {}
WEAK void Store::showInventoryItemsChangeLevel(const std::vector<InventoryItemRef>& items) {}
WEAK void StoreInternal::endPreview() {}
