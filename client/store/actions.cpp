#include "client/base/files.h"
#include "client/menu/downloader.h"
#include "client/menu/player.h"
#include "client/menu/request.h"
#include "client/store/internal.h"
#include "engine/downloads.h"

// What the inventory's screens ask the engine to do, and how the store's screens are entered and left.

std::string StoreInternal::idsOf(std::span<const InventoryItemRef> items) {
    std::string ids;
    for (const InventoryItemRef& item : items) ids += (ids.empty() ? "" : ";") + num(item->inventid);
    return ids;
}

std::string StoreInternal::questionAbout(std::string_view before, std::string_view name, std::string_view after) {
    std::string question(before);
    question.append(" ").append(name);
    if (after != " ") question.append(" ").append(after);
    return question + "?";
}

std::string StoreInternal::subjectOf(std::span<const InventoryItemRef> items) {
    return items.size() == 1 ? items[0]->name() : num(items.size()) + " " + tr("STOREITEMS");
}

void Store::spawnInventoryUpdateWaiter(int action, std::string_view message, std::string_view data,
                                       Callback<void()> confirmAction) {
    DialogAnswer::ask(action, message, data, [confirmAction] {
        *InventoryListShift = 0;
        PlayerInfo::refreshBalances();
        if (MV_MENU_MAIN_ISOPEN && MV_MENU_SPECIAL_SCREEN_ISOPEN == SideScreen::INVENTORY)
            prepareInventory(true);
        else
            StoreInternal::refreshInventory();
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

void Store::load() {
    Downloader::onFile("data/store.txt", GetItems);
    Downloader::onFile("data/store_obj.txt", GetModelsData);
    Downloader::onFile("data/inventory.txt", [] { ParseInventory(); });
    forgetWithPlayer(StoreInternal::forgetInventory);
    MVMenu::Sections[MenuSection::STORE] = {showMain};
    MVMenu::SideScreens[SideScreen::INVENTORY] = {[] { prepareInventory(); }, Quit};
    MVMenu::SideScreens[SideScreen::STORE_SECTION] = {
        [] { showStoreSection({.section = LastSection, .sectionid = LastSectionId}); }, Quit};
}

void Store::Quit() {
    endPreview();
    MVMenu::leaveSideScreen();
}

std::vector<MenuNavButton> Store::getNavigation() {
    const auto tab = [](std::string_view name, int section) {
        return MenuNavButton{.text = tr(name),
                             .sectionId = section,
                             .action = [section] { showStoreSection({.section = section}); },
                             .right = true};
    };
    return {{.text = tr("NAVBUTTONBACK"), .action = Quit},
            {.text = tr("STOREPRIME"),
             .action = showPrime,
             .right = true,
             .bgColor = MV_MENU_DEFAULT_ORANGE,
             .hoverColor = MV_MENU_DEFAULT_DARKER_ORANGE,
             .pressedColor = MV_MENU_DEFAULT_DARKER_ORANGE,
             .uiColor = Color{0, 0, 0, 0.6}},
            tab("STOREACCOUNT"_key, Tabs::Account),
            tab("STOREADVANCED"_key, Tabs::Advanced),
            tab("STORECOLORS"_key, Tabs::Colors)};
}

std::vector<MenuNavButton> Store::getInventoryNavigation(bool showBack) {
    const auto back = [] {
        if (!InventorySearch.empty())
            InventorySearch.clear();
        else {
            *InventoryListShift = InventoryLastListShift;
            if (InventoryCurrentItem) InventoryCurrentItem = InventoryCurrentItem->parentset.lock();
        }
        showInventory({}, InventoryShowEmptySets);
    };
    return {{.text = tr("NAVBUTTONTOMAIN"), .action = Quit},
            {.text = tr("NAVBUTTONBACK"), .action = back, .hidden = !showBack}};
}

void Store::showSetDetailsItems(const ElementRef& viewElement, std::span<const InventoryItemRef> items) {
    const double width = viewElement->size.w, height = viewElement->size.h, cell = std::min(height / 2, 64.);
    const size_t rowLength = cell > 0 ? size_t(width / cell) : 0;
    if (!rowLength) return;
    const double margin = (width - cell * rowLength) / 2;
    for (size_t i = 0; i < items.size() && (i / rowLength + 1) * cell <= height; ++i)
        Store::showItemIcon(
            viewElement, {margin + i % rowLength * cell + 2, i / rowLength * cell + 2, cell - 4, cell - 4}, *items[i]);
}
