// Stands in for screens that aren't built yet; a real definition replaces it. Goes away when nothing is left.
#include "client/store/internal.h"

#pragma GCC diagnostic ignored "-Wunused-parameter"

#define WEAK [[gnu::weak]]
WEAK void Store::buyItem(const StoreItem& item, int mode) {}
WEAK void Store::showPostPurchaseScreen(const StoreItem& item, bool forceRefreshItem) {}
WEAK void Store::InitUSDPurchase(const StoreItem& item, Callback<void()> onSuccess) {}
WEAK void Store::showStoreItemInfo(const std::optional<StoreItem>& item, const ModelUpdate& update) {}
WEAK void Store::itemPreviewVanilla(const StoreItem& item) {}
WEAK void StoreInternal::endPreview() {}
