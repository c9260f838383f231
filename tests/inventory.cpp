#include "client/store/internal.h"
#include "standin/journeys/journeys.h"
#include "tests/screen.h"
#include <fstream>

// The inventory's screens where a journey's file would be long, or sees too little.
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
    static std::string items(int count) {
        std::string lines;
        for (int i = 1; i <= count; ++i) lines += owned(i, "Item " + num(i) + ".");
        return lines;
    }
};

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
    folder::write("data/inventory.txt", items(3));
    Store::ParseInventory();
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

TEST_F(InventoryScreen, remembersThePageOfEachList) {
    const auto serve = [](int count) { return "serve data/inventory.txt <<\n" + items(count) + "end\n"; };
    const auto file = launch.home / "pages.journey";
    std::ofstream(file) << "set me.nick Ann\nfile data/store.txt sample\n"
                        << serve(250) << R"(
start
click {NAVBUTTONSTORE}
click {STOREGOTOINVENTORY}
see "PAGE 1 OF 3" "Item 1."
click 3 near "PAGE 1 OF 3"
see "PAGE 3 OF 3" "Item 201."
click {STORESEARCHHINT}    # what is found is another list
type 1
key Return
see "PAGE 1 OF 2"
no see "Item 2."
click {STORESHOWEMPTYSETS} # goes on with it
see "PAGE 1 OF 2"
click {NAVBUTTONBACK}
see "PAGE 3 OF 3"
)" << serve(120) << "click {STOREINVENTORYRELOAD}\nsee \"PAGE 1 OF 2\"\n"
                        << serve(100) << "click {STOREINVENTORYRELOAD}\nsee \"Item 1.\"\nno see \"PAGE *\"\n";
    const pid_t self = getpid();
    const int code = run_journey(file);
    if (getpid() != self) _exit(code); // a run of the game, which is a process of its own
    EXPECT_EQ(code, 0);
}
