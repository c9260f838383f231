#include "client/data/player.h"
#include "client/store/internal.h"

// How the store comes into the menu, and is left.

void Store::load() {
    StoreInternal::loadCatalogue();
    StoreInternal::loadInventory();
    forgetWithPlayer([] { Discounts = {}; });
    forgetWithPlayer(endPreview);
    forgetWithPlayer(StoreInternal::forgetInventoryScreen);
    MVMenu::Sections[MenuSection::STORE] = {showMain};
    MVMenu::SideScreens[SideScreen::INVENTORY] = {[] { prepareInventory(); }, Quit};
    MVMenu::SideScreens[SideScreen::STORE_SECTION] = {
        [] { showStoreSection({.section = LastSection, .category = *LastCategory}); }, Quit};
}

void Store::Quit() {
    endPreview();
    MVMenu::leaveSideScreen();
}
