// Stands in for screens that aren't built yet; a real definition replaces it. Goes away when nothing is left.
#include "client/store/internal.h"

#pragma GCC diagnostic ignored "-Wunused-parameter"

#define WEAK [[gnu::weak]]
WEAK void Store::showMain(const ElementRef& viewElement) {}
WEAK void Store::showStoreSection(const ElementRef& viewElement, std::optional<int> section,
                                  std::optional<int> sectionid, std::optional<int> itemid) {}
WEAK void Store::showPrime() {}
WEAK void Store::prepareInventory(const ElementRef& viewElement, bool reload) {}
WEAK void Store::buyItem(const StoreItem& item, int mode) {}
WEAK void Store::showPostPurchaseScreen(const StoreItem& item, bool forceRefreshItem) {}
WEAK void Store::InitUSDPurchase(const StoreItem& item, Callback<void()> onSuccess) {}
WEAK void Store::showPersonalDiscount(const StoreDiscount& offer) {}
WEAK void Store::showSectionItems(const ElementRef& viewElement, std::optional<int> catid,
                                  std::string_view searchString, std::optional<std::vector<StoreItem>> itemsList,
                                  bool itemShown) {}
WEAK std::optional<int> Store::getItemMainSection(const StoreItem& item) { return {}; }
WEAK std::optional<int> Store::getSearchCategory(int catid) { return {}; }
WEAK std::map<int, std::vector<StoreItem>> Store::getSearchSections(std::string_view searchString, bool isSale) {
    return {};
}
WEAK void Store::showSearchResults(const ElementRef& viewElement,
                                   const std::map<int, std::vector<StoreItem>>& searchResults,
                                   const std::string& searchString) {}
WEAK void Store::showSearchBar(const ElementRef& viewElement, const std::string& searchString) {}
WEAK void Store::addIconToDownloadQueue(int itemid, const ElementRef& element) {}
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
