#include "client/store/internal.h"
#include "engine/clock.h"
#include "engine/downloads.h"
#include "standin/frame.h"
#include "standin/service/network.h"
#include "tests/game.h"
#include <algorithm>

// What the store knows, without its screens.

namespace {

struct StoreData : Game {
    static std::string product(int category, int id, const std::string& name, const std::string& prices,
                               const std::string& rest = "0\t0\t0\t0\t0\t0\t1\t5\t0\t0\tA text\t\t") {
        return "PRODUCT\t" + num(category) + "\tCategory " + num(category) + "\t" + num(id) + "\t" + name + "\t0\t" +
               prices + "\t" + rest;
    }
    // Of 24 values; what isn't given is 0.
    static std::string owned(int inventid, int itemid, std::map<int, std::string> values = {}) {
        std::string line = "INVITEM\t" + num(inventid) + "\t" + num(itemid) + "\t";
        for (int i = 3; i < 24; ++i) line += (values.contains(i) ? values[i] : "0") + "\t";
        return line + "\n";
    }
    static std::string names(const std::vector<InventoryItemRef>& items) {
        std::string all;
        for (const InventoryItemRef& item : items) all += num(item->inventid) + " ";
        return all;
    }
    static void inventory(const std::string& lines) {
        folder::write("data/inventory.txt", lines);
        Store::ParseInventory();
    }
};
}

TEST_F(StoreData, readsTheCatalogue) {
    const std::string tabs20 = "PRODUCT\t1\tBlood\t7\tRed\t0\t5\t4.2\t5\t4.2\t0\t0\t0\t0\t0\t1\t5\t0\t0\tText\t";
    EXPECT_FALSE(StoreItem::FromDataLine(tabs20));
    const auto item = StoreItem::FromDataLine(tabs20 + "12 13  14\tmore\tand more\t");
    ASSERT_TRUE(item);
    EXPECT_EQ(item->now_usd_price, 5); // Dariz Azizus are whole
    EXPECT_EQ(item->contents, (std::vector{12, 13, 14}));
    EXPECT_FALSE(StoreItem::FromDataLine(product(1, 8, "x", "five\t0\t5\t0")));

    folder::write("data/store.txt", product(27, 3, "Red &amp; Blue Motion Trail", "10\t0\t10\t0") + "\r\n" +
                                        product(84, 4, "Azizus", "0\t4.99\t0\t5.99") + "\nPRODUCT\tbroken\t\n" +
                                        product(1, 5, "Locked", "7\t3\t7\t3", "0\t0\t0\t0\t0\t1\t5\t0\t1\t\t\t") +
                                        "\n");
    Store::GetItems();
    EXPECT_TRUE(Store::Ready);
    EXPECT_EQ(Store::Items.size(), 3);
    EXPECT_EQ(Store::getItemInfo("3").itemname, "Red & Blue Motion Trail");
    EXPECT_EQ(Store::getItemInfo(3).shortname, "Red & Blue Trail");
    EXPECT_EQ(Store::getItemInfo(4).now_usd_price, 4.99);
    EXPECT_EQ(Store::getItemInfo(5).now_qc_price + Store::getItemInfo(5).now_usd_price, 0);
    EXPECT_EQ(Store::getCategoryInfo(27).name, "Category 27");
    EXPECT_EQ(Store::getCategoryInfo(-1).name, "Colors");
}

TEST_F(StoreData, readsModelsWithTheirLevels) {
    folder::write("data/store_obj.txt", "OBJ\t9\t0\t11\t255\t1\t0\t0\t0\t\nOBJ\t9\t0\t11\t255\t1\t0\t1\t0\tFirst\t\n"
                                        "OBJ\t9\t3\t11\t255\t1\t0\t2\t\nOBJ\t8\t41\t1\t255\t0\t1\t0\nOBJ\t8\t41\n");
    Store::GetModelsData();
    ASSERT_TRUE(Store::Models[9].upgradeable());
    EXPECT_EQ(Store::Models[9].at(1)->level_name, "First");
    EXPECT_EQ(Store::Models[9].at(2)->bodyid, 3);
    EXPECT_EQ(Store::Models[9].at(3), nullptr);
    EXPECT_FALSE(Store::Models.contains(8)); // its last value lacks its tab
}

TEST_F(StoreData, refreshesNoMoreThanItMust) {
    EXPECT_EQ(Store::getItemInfo(1).itemname, "undefined"); // no file: the first lookup asks for it, also at once
    EXPECT_EQ(get_downloads().size(), 2);
    EXPECT_FALSE(Store::Download());
}

TEST_F(StoreData, knowsThePlayersOffers) {
    const auto offers = [](const std::string& reply) {
        network::reply({"download_server_info", {"store_discounts&username="}}, {reply, false});
        Store::GetPlayerOffers();
        EXPECT_FALSE(Store::Discounts.Zudid);
        for (int i = 0; i < 5; ++i) play_frame();
    };
    offers("PRIME 0;20");
    EXPECT_EQ(Store::Discounts.Zudid, true);
    EXPECT_EQ(Store::Discounts.PrimeBonus, 20);

    StoreItem pack{.catid = StoreCategory::Qi, .itemid = 4, .now_usd_price = 9.99},
        color{.catid = 1, .itemid = 5, .now_qc_price = 1000, .now_usd_price = 3};
    offers("DISCOUNT\t4\t20\t100\t2\t3600\t\nDISCOUNT\t0\t50\t100\t1\t3600\t\nDISCOUNT\t5\t50\t0\t1\t30\t\nDISCOUNT\n");
    EXPECT_EQ(Store::Discounts.Zudid, false);
    ASSERT_EQ(Store::Discounts.list.size(), 4);
    EXPECT_NEAR(Store::Discounts.list[0].expiryTime, clock_real() + 3600, 1);
    StoreInternal::applyDiscounts(pack);
    StoreInternal::applyDiscounts(color);
    EXPECT_NEAR(pack.now_usd_price, 8.99, 1e-9);
    EXPECT_EQ(color.now_qc_price, 900); // the one that soon lapses counts no more
    EXPECT_TRUE(color.on_sale);

    EXPECT_EQ(StoreInternal::reductionOf(7.5, 10), 25);
    EXPECT_FALSE(StoreInternal::reductionOf(5, 0));
    for (const double now : {12., 1e300}) EXPECT_FALSE(StoreInternal::reductionOf(now, 10));
}

TEST_F(StoreData, linksSetsAndKeepsTheSelection) {
    inventory(owned(1, ITEM_SET, {{8, "Mine"}}) + owned(2, 7, {{12, "1"}, {9, "1"}}) + owned(3, 7, {{12, "1"}}) +
              owned(4, ITEM_DARIZ_AZIZU) + owned(5, 7, {{12, "99"}}) + owned(6, ITEM_SET, {{12, "6"}}) +
              "INVITEM\tbroken\t\n");
    ASSERT_EQ(Store::Inventory->size(), 5);
    EXPECT_EQ(InventoryItem::FromDataLine(owned(7, 7, {{19, "2000000000"}}))->upgrade_max_level, 100);
    const InventoryItemRef mine = Store::Inventory->front();
    EXPECT_EQ(names(mine->contents), "2 3 ");
    EXPECT_EQ(mine->contents[0]->parentset.lock(), mine);
    EXPECT_EQ(names(Store::getInventory(INVENTORY_ALL)), "1 ");
    EXPECT_EQ(names(Store::getInventory(INVENTORY_ACTIVATED)), "2 "); // within a set that isn't worn
    mine->deactivate();
    EXPECT_EQ(names(Store::getInventory(INVENTORY_ACTIVATED)), "");
    EXPECT_NE(folder::read("stderr.txt")->find("broken"), std::string::npos);

    Store::InventoryCurrentItem = mine;
    Store::InventorySelectedItems = {Store::Inventory->at(2), mine};
    inventory(owned(1, ITEM_SET) + owned(2, 7));
    EXPECT_EQ(Store::InventoryCurrentItem, Store::Inventory->front());
    EXPECT_EQ(names(Store::InventorySelectedItems), "1 ");
    inventory(owned(2, 7));
    EXPECT_EQ(Store::InventoryCurrentItem, nullptr);
}

TEST_F(StoreData, namesWhatGivesWay) {
    std::string products;
    for (const auto& [category, id] : {std::pair{54, 1}, {78, 2}, {78, 3}, {50, 4}, {1, 5}, {1, 6}})
        products += product(category, id, "Item", "1\t0\t1\t0") + "\n";
    folder::write("data/store.txt", products);
    folder::write("data/store_obj.txt", "OBJ\t2\t0\t1\t255\t0\t0\t1\t0\t\t\nOBJ\t2\t21\t1\t255\t0\t0\t2\t0\t\t\n"
                                        "OBJ\t3\t21\t1\t255\t0\t0\t0\t0\t\t\n");
    Store::GetItems();
    Store::GetModelsData();
    const std::string worn = "1";
    inventory(owned(10, 1, {{7, "HEAD"}, {9, worn}}) + owned(11, 3, {{9, worn}}) + owned(12, 4, {{9, worn}}) +
              owned(13, 5, {{9, worn}}));
    const auto replaced = [](InventoryItem item) {
        const InventoryItemRef other = Store::getItemToDeactivate(item);
        return other ? other->inventid : 0;
    };
    EXPECT_EQ(replaced({.itemid = 1, .bodypartname = "HEAD"}), 10);
    EXPECT_EQ(replaced({.itemid = 1, .bodypartname = "CHEST"}), 0);
    EXPECT_EQ(replaced({.itemid = 2, .upgrade_level = 1}), 0); // on another place
    EXPECT_EQ(replaced({.itemid = 2, .upgrade_level = 2}), 11);
    EXPECT_EQ(replaced({.itemid = 2, .upgrade_level = 3}), 11); // nobody knows where
    EXPECT_EQ(replaced({.itemid = 4}), 0);                      // flames burn together
    EXPECT_EQ(replaced({.itemid = 6}), 13);
    EXPECT_EQ(replaced({.itemid = 77}), 0);
}
