#include "client/data/player.h"
#include "client/data/request.h"
#include "client/store/internal.h"

// What the inventory's buttons ask the engine to do.

std::string StoreInternal::idsOf(std::span<const InventoryItemRef> items) {
    std::string ids;
    for (const InventoryItemRef& item : items) ids += (ids.empty() ? "" : ";") + num(item->inventid);
    return ids;
}
std::string StoreInternal::subjectOf(std::span<const InventoryItemRef> items) {
    return items.size() == 1 ? items[0]->name() : counted(double(items.size()), "STOREITEM"_key, "STOREITEMS"_key);
}
std::string StoreInternal::questionAbout(std::string_view before, std::string_view name, std::string_view after) {
    std::string question(before);
    question.append(" ").append(name);
    if (after != " ") question.append(" ").append(after);
    return question + questionMark();
}

void Store::spawnInventoryUpdateWaiter(int action, std::string_view message, std::string_view data,
                                       Callback<void()> confirmAction) {
    DialogAnswer::ask(action, message, data, [confirmAction] {
        *InventoryListShift = 0;
        PlayerInfo::refreshBalances();
        if (MV_MENU_MAIN_ISOPEN && MV_MENU_SPECIAL_SCREEN_ISOPEN == SideScreen::INVENTORY)
            prepareInventory(true);
        else
            Store::refreshInventory();
        confirmAction();
    });
}

void StoreInternal::askToDeactivate(const InventoryItems& items) {
    DialogAnswer::ask(InventoryActions::Deactivate,
                      questionAbout(tr("STOREDIALOGDEACTIVATE1"), subjectOf(items), tr("STOREDIALOGDEACTIVATE2")),
                      idsOf(items), [items] {
                          for (const InventoryItemRef& item : items) item->deactivate();
                          Store::InventoryChanged.tell();
                          Store::showInventory();
                          PlayerInfo::refreshBalances();
                      });
}
void StoreInternal::askToActivate(const InventoryItems& items, const std::string& warning) {
    const std::string question =
        questionAbout(tr("STOREDIALOGACTIVATE1"), subjectOf(items), tr("STOREDIALOGACTIVATE2"));
    Store::spawnInventoryUpdateWaiter(InventoryActions::Activate, question + (warning.empty() ? "" : "\n" + warning),
                                      idsOf(items));
}
void StoreInternal::askToRemoveFromSet(const InventoryItems& items) {
    Store::spawnInventoryUpdateWaiter(
        InventoryActions::RemoveSet,
        questionAbout(tr("STOREDIALOGREMOVEFROMSET1"), subjectOf(items), tr("STOREDIALOGREMOVEFROMSET2")),
        "0 " + idsOf(items), Store::ClearInventorySelectedItems);
}
void StoreInternal::askToUnpack(const InventoryItemRef& item) {
    Store::spawnInventoryUpdateWaiter(InventoryActions::Unpack,
                                      questionAbout(tr("STOREDIALOGUNPACK1"), item->name(), tr("STOREDIALOGUNPACK2")) +
                                          "\n" + tr("STOREDIALOGUNPACKINFO"),
                                      num(item->inventid));
}
