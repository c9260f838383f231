#include "client/store/internal.h"
#include "tests/screen.h"

// The inventory's screens where journeys would need many items.
struct InventoryScreen : Screen {
    InventoryScreen() {
        MVMenu::GetTranslation();
        MVMenu::CurrentSection = root->addChild({.size = {1130, 440}});
        frame();
    }
    ~InventoryScreen() override { MVMenu::CurrentSection = nullptr; }
    static std::string owned(int inventid, const std::string& setname) {
        return "INVITEM\t" + num(inventid) + "\t7\t0\t0\t1\t0\t0\t" + setname + "\t0\t1\t0\t0\t0\t0\t0\t0\t0\t0\t0\t" +
               "31\t11\t12\t13\t\n";
    }
    static void own(int count) {
        std::string lines;
        for (int i = 1; i <= count; ++i) lines += owned(i, "Item " + num(i) + ".");
        folder::write("data/inventory.txt", lines);
        Store::ParseInventory();
    }
    static bool shows(std::string_view text) {
        frame();
        return texts().find("[" + std::string(text) + "]") != std::string::npos;
    }
};

TEST_F(InventoryScreen, remembersThePageOfEachList) {
    own(250);
    Store::showInventory();
    EXPECT_TRUE(shows("PAGE 1 OF 3"));
    EXPECT_TRUE(shows("Item 1."));
    const InventoryPageOptions list{.page = 3, .mode = INVENTORY_ALL, .pageId = "page1"};
    Store::showInventoryPage(*Store::Inventory, list);
    EXPECT_TRUE(shows("PAGE 3 OF 3"));
    EXPECT_TRUE(shows("Item 201."));

    // A search for "1" is another list.
    Store::showInventoryPage(*Store::Inventory, {.mode = INVENTORY_ALL, .pageId = "page1", .search = "1"});
    EXPECT_TRUE(shows("PAGE 1 OF 2"));
    EXPECT_FALSE(shows("Item 2."));
    Store::showInventory({}, true);
    EXPECT_TRUE(shows("PAGE 1 OF 2")); // goes on
    Store::InventorySearch.clear();
    Store::showInventory();
    EXPECT_TRUE(shows("PAGE 3 OF 3"));

    own(120);
    Store::showInventory();
    EXPECT_TRUE(shows("PAGE 1 OF 2"));
    own(100);
    Store::showInventory();
    EXPECT_FALSE(shows("PAGE 1 OF 1"));
}

TEST_F(InventoryScreen, foldsTheEffectsThatDontFit) {
    const InventoryItem item{
        .itemid = 7, .effectid = 31, .glow_colorid = 11, .voronoi_colorid = 12, .shift_colorid = 13};
    const auto capsulesIn = [&](double width) {
        root->kill(true);
        Store::showItemEffectCapsules(item, root->addChild({.size = {width, 30}}));
        frame();
        return texts();
    };
    const std::string all = capsulesIn(1000);
    EXPECT_EQ(std::ranges::count(all, '['), 5) << all;
    EXPECT_NE(all.find("[Toon Shaded]"), std::string::npos);
    EXPECT_EQ(all.find("+"), std::string::npos);
    EXPECT_EQ(capsulesIn(160), "[Toon Shaded][+4]");
}

TEST_F(InventoryScreen, letsItsItemsGo) {
    own(3);
    const std::weak_ptr<InventoryItem> item = Store::Inventory->front();
    Store::InventorySelectedItems = *Store::Inventory;
    Store::showInventory();
    Store::showSetSelection();
    Store::showInventoryItemsChangeLevel(*Store::Inventory);
    Store::ClearInventorySelectedItems();
    Store::showInventory();
    frame();
    killAll();
    Store::Inventory.reset();
    Store::InventoryCurrentItem = nullptr;
    EXPECT_TRUE(item.expired());
}
