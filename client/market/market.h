#pragma once
#include "client/menu/menu.h"

// The players' market: what they sell to each other, what they look for, and the shop that each of them has.
//
// Every page asks the server anew when it is opened. What moves items or currency is asked about in the engine's dialog
// box, whose action does it after a yes.

struct InventoryItem;
enum MarketAction { MARKET_SELL = 300, MARKET_BUY, MARKET_UPDATE, MARKET_CANCEL, MARKET_SAVESHOP };
enum MarketShopTier { TIER_REGULAR, TIER_PREMIUM }; // a regular shop pays tax on its sales, a premium one has a picture
enum MarketOfferType { OFFER_SALE = 1, OFFER_PURCHASE };
inline constexpr int ITEM_PREMIUM_SHOP = 3793;

// An offer, or those of one item together. Whatever shows it shares the record.
struct MarketOffer {
    int offerid = 0, offertype = 0;
    int count = 0; // 1 for a single offer; 0 for an item that nobody offers
    int itemid = 0, userid = 0;
    std::string username = {}, time = {};
    int price = 0; // what the buyer pays; of several offers the lowest
    int dezor = 0; // Dariz Azizus on top: with them a buyer may lack the item's qi
    int games_played = 0, flameid = 0;
    std::string flame_name = {}, flame_body = {};
    int effectid = 0, glow_colorid = 0;
    bool affordable = false;

    std::string outcome = {}; // of the player's own action: its button says so from then on
};
using MarketOfferRef = std::shared_ptr<MarketOffer>;
using MarketOffers = std::vector<MarketOfferRef>;
struct MarketOfferLists {
    MarketOffers sale, purchase;
};

struct MarketShopStat {
    std::optional<int> count = {}, qc = {};
    explicit operator bool() const { return count || qc; }
    bool operator==(const MarketShopStat&) const = default;
};
struct MarketShopData {
    std::string title = {}, description = {};
    int tier = TIER_REGULAR;
    std::string imageMD5 = {};
    struct Stats {
        MarketShopStat sales = {}, purchases = {}, offers = {}, requests = {};
        MarketShopStat total = {}; // what was earned, if it is more than what was spent
        bool operator==(const Stats&) const = default;
    } stats = {};
    bool operator==(const MarketShopData&) const = default;
};
struct MarketFeaturedShop {
    std::string user, title, desc;
};
struct MarketHomeOffers : MarketOfferLists {
    double refreshTime = 0; // by clock_real
};

// What is known in this run. The player's own shop stands under his name in lower case too.
inline std::map<std::string, MarketShopData> MARKET_SHOP_DATA;
inline std::optional<MarketFeaturedShop> MARKET_FEATURED_SHOP_DATA;
inline std::optional<MarketHomeOffers> MARKET_OFFERS_HOME;
inline double MARKET_TAX = 0.1;        // on top of what the seller of a regular shop gets
inline ElementRef MARKET_ACTIVE_MODAL; // the market's window that is open, or was open last

namespace Market {
inline constexpr const char *ver = "5.70", *HookName = "__mvMarketManager";

void load();
void showMain(const ElementRef& viewElement);

// Pages in the menu's current section. Without a back action they lead back to the section where the player came from.
void showItemPage(int itemid, Callback<void()> backAction = {});
void showUserShop(const std::string& username, Callback<void()> backAction = {});

// Puts up for sale what the player owns: asks for the prices first.
void showSellInventoryItem(const std::vector<std::shared_ptr<InventoryItem>>& items);
}
