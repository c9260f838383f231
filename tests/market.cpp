#include "client/data/player.h"
#include "client/market/internal.h"
#include "tests/game.h"

// What the market reads and reckons, without its screens.

namespace {

struct MarketData : Game {
    MarketData() {
        MV_MENU_PLAYER_INFO.username = "Ann";
        MV_MENU_PLAYER_INFO.data = {.qc = 100, .st = 4, .qi = 20};
        std::string items;
        for (const auto& [category, name, id, item, qi] : {std::tuple{22, "Force Colors", 11, "Blue Flame Force", 0},
                                                           {22, "Force Colors", 12, "Flame Force", 500},
                                                           {78, "3D Items", 13, "Flameproof (50%) Hat", 0},
                                                           {3, "Winnings", 14, "Flame Cup", 0}})
            items += "PRODUCT\t" + num(category) + "\t" + name + "\t" + num(id) + "\t" + item +
                     "\t0\t300\t0\t300\t0\t0\t0\t" + num(qi) + "\t0\t0\t1\t1\t0\t0\t\t\t\n";
        folder::write("data/store.txt", items);
        Store::GetItems();
    }
    static std::string found(std::string_view query) {
        std::string ids;
        for (const StoreItem& item : Market::searchItemsByString(query)) ids += num(item.itemid) + " ";
        return ids;
    }
};
}

TEST_F(MarketData, readsOffersAmongOtherLines) {
    const std::string rest = "\t12\t7\tBob\t2030-01-01 12:00\t";
    const MarketOfferLists lists = Market::parseOffersData(
        "#id\ttype\t\nCOUNT 0;12\r\n5\t1\t1\t11\t7\tBob 0;\ttoday\t90\t2\t33\t71\tInk 1;\thead\t2\t28\tx\t\r\n"
        "6\t2\t1" +
        rest + "80\t\nTRADED 0;4\n7\t3\t1" + rest + "\nbroken\n8\t1\n");
    ASSERT_EQ(lists.sale.size(), 1);
    ASSERT_EQ(lists.purchase.size(), 1);
    const MarketOffer& sale = *lists.sale[0];
    EXPECT_EQ(sale.username + "|" + sale.flame_name + "|" + sale.flame_body, "Bob 0;|Ink 1;|head");
    EXPECT_EQ(sale.price + sale.dezor + sale.games_played + sale.flameid + sale.effectid + sale.glow_colorid,
              90 + 2 + 33 + 71 + 2 + 28);
    EXPECT_EQ(lists.purchase[0]->price, 80); // what follows is missing
    EXPECT_EQ(lists.purchase[0]->dezor + lists.purchase[0]->effectid, 0);
}

TEST_F(MarketData, sharesTheRecordOfAnOfferThatIsShown) {
    const std::string line = "5\t1\t1\t11\t7\tBob\ttoday\t90\t";
    const MarketOfferRef shown = Market::parseOffersData(line).sale.at(0);
    EXPECT_EQ(Market::parseOffersData(line).sale.at(0), shown);
}

TEST_F(MarketData, knowsWhatThePlayerCanAfford) {
    const auto affordable = [](int type, int item, int price, int dezor) {
        const std::string line =
            "1\t" + num(type) + "\t1\t" + num(item) + "\t7\tBob\t\t" + num(price) + "\t" + num(dezor) + "\t";
        const MarketOfferLists lists = Market::parseOffersData(line);
        return (type == OFFER_SALE ? lists.sale : lists.purchase).at(0)->affordable;
    };
    constexpr int plain = 11, needsQi = 12, unknown = 99;
    EXPECT_TRUE(affordable(OFFER_SALE, plain, 100, 0));
    EXPECT_FALSE(affordable(OFFER_SALE, plain, 101, 0));
    EXPECT_FALSE(affordable(OFFER_SALE, needsQi, 10, 0));
    EXPECT_TRUE(affordable(OFFER_SALE, needsQi, 10, 4));
    EXPECT_FALSE(affordable(OFFER_SALE, needsQi, 10, 5));
    EXPECT_TRUE(affordable(OFFER_SALE, unknown, 10, 0));
    EXPECT_TRUE(affordable(OFFER_PURCHASE, needsQi, 5000, 9));
}

TEST_F(MarketData, readsAnswersToActions) {
    struct Case {
        std::string reply;
        bool isSuccess;
        std::string message;
    };
    for (const auto& [reply, isSuccess, message] :
         {Case{"GATEWAY 0; 0 77\nSUCCESS 0;Sold\nWARNING 0;Slow<br />market 5\nINFO 0;Ok<br>\nEXTRA 0;1,2", true,
               "Sold\n^37Slow\n^37market ^375\n^39Ok\n"},
          {"GATEWAY 0; 1\r\nERROR 0;Too dear\r\nWARNING 0;Slow", false, "Too dear"},
          {"GATEWAY 0; 1 Too dear", false, "Too dear"},
          {"GATEWAY 0; 0", true, tr("MARKETDONE")},
          {"GATEWAY 0; 0\nSUCCESS 0;Sold\nERROR 0;But one", true, "Sold\nBut one"},
          {"ERROR 0;No <broken> tag", false, "No <broken> tag"},
          {"ERROR Sold out", false, "ERROR Sold out"},
          {"GATEWAY 0; 0\nGATEWAY 0;1\nSUCCESS 0;x", false, tr("REQUESTUNKNOWNERROR")},
          {"", false, tr("REQUESTUNKNOWNERROR")}}) {
        const MarketGatewayReply answer = Market::parseGatewayResponse(reply);
        EXPECT_EQ(answer.is_success, isSuccess) << reply;
        EXPECT_EQ(answer.message(), message);
    }
}

TEST_F(MarketData, readsShopsAndTheTax) {
    const MarketShopData shop =
        Market::parseShopInfo("TITLE 0;Bob's; cheap\nDESC 0;All\\nnew\nTIER 0;1\nIMAGEMD5 0;ab12\n"
                              "SALES 0;3 900\nPURCHASES 0;1 400\nSALEOFFERS 0;0 0\nOTHER 0;1");
    EXPECT_EQ(shop.title + "|" + shop.description + "|" + shop.imageMD5, "Bob's; cheap|All\\nnew|ab12");
    EXPECT_EQ(shop.tier, TIER_PREMIUM);
    EXPECT_EQ(shop.stats.sales.count, 3);
    EXPECT_EQ(shop.stats.offers.count, 0);
    EXPECT_FALSE(shop.stats.requests);
    EXPECT_EQ(shop.stats.total.qc, 500);
    EXPECT_FALSE(Market::parseShopInfo("SALES 0;3 400\nPURCHASES 0;1 400").stats.total);

    for (const auto& [text, tax] : {std::pair{"0.15", 0.15}, {"1", 0.15}, {"-0.1", 0.15}, {"x", 0.15}, {"0", 0.}}) {
        Market::parseShopInfo("MARKETTAX 0;" + std::string(text));
        EXPECT_EQ(MARKET_TAX, tax) << text;
    }
    EXPECT_EQ(Market::parseShopInfo("TIER 0;1").title, "");
}

TEST_F(MarketData, addsTheTaxToTheCoin) {
    struct Case {
        double tax;
        int seller, buyer;
    };
    for (const auto& [tax, seller, buyer] : {Case{0.1, 91, 100},
                                             {0.1, 15, 17},
                                             {0.15, 50, 58},
                                             {0.07, 50, 54},
                                             {0, 7, 7},
                                             {0.1, 999'999'999, 1'099'999'999}}) {
        MARKET_TAX = tax;
        EXPECT_EQ(Market::buyersPrice(seller), buyer) << tax;
        EXPECT_EQ(Market::sellersPrice(buyer), seller) << tax;
    }
    MARKET_TAX = 0.1;
    EXPECT_EQ(Market::sellersPrice(16), 15);
    MARKET_SHOP_DATA["ann"].tier = TIER_PREMIUM;
    EXPECT_EQ(Market::buyersPrice(91), 91);

    const auto below = [](int price, double inStore) {
        return num(Market::percentBelowStore(price, {.price = inStore}));
    };
    EXPECT_EQ(below(90, 100) + " " + below(200, 300) + " " + below(125, 100) + " " + below(999, 1000) + " " +
                  below(5, 0),
              "10 33.33 -25 0.1 0");
}

TEST_F(MarketData, findsItemsByTheWordsOfTheirNames) {
    EXPECT_EQ(found("f"), "");
    EXPECT_EQ(found(" f  "), "");
    EXPECT_EQ(found("FLAME"), "11 12 13 "); // a cup can't be traded
    EXPECT_EQ(found("force blue"), "11 ");
    EXPECT_EQ(found("flame flame"), "");
    EXPECT_EQ(found("(50%)"), "13 ");
    const auto [categories, items] = Market::searchItemsAndCategories("color");
    EXPECT_EQ(categories, (std::map<int, std::string>{{22, "Force Colors"}}));
    EXPECT_TRUE(items.empty());
}

TEST_F(MarketData, asksForWhatWasTyped) {
    EXPECT_EQ(MarketFilters{.search = "blue flame"}.query(), "search=blue+flame&limit=25&order=0&distinct=0");
    const MarketFilters all{
        .search = "a+b&c", .minqi = "", .maxprice = "9", .shopuser = "Bob", .limit = 100, .distinct = true};
    EXPECT_EQ(all.query(), "search=a%2Bb%26c&minqi=&maxprice=9&shopuser=Bob&limit=100&order=0&distinct=1");
}

TEST_F(MarketData, offersForSaleWhatIsNotWorn) {
    std::string lines;
    for (const auto& [id, item, active] : {std::tuple{1, 11, 0}, {2, 11, 1}, {3, 14, 0}, {4, 13, 0}}) {
        lines += "INVITEM\t" + num(id) + "\t" + num(item) + "\t0\t0\t1\t0\t0\t0\t" + num(active);
        for (int i = 0; i < 14; ++i) lines += "\t0";
        lines += "\t\n";
    }
    EXPECT_TRUE(Market::searchItemsInventory().empty());
    folder::write("data/inventory.txt", lines);
    Store::ParseInventory();
    ASSERT_EQ(Market::searchItemsInventory().size(), 2);
    EXPECT_EQ(Market::searchItemsInventory()[1]->item.itemname, "Flameproof (50%) Hat");
    EXPECT_EQ(Market::searchItemsInventory(11).size(), 1);
}
