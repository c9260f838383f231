#pragma once
#include "client/market/market.h"
#include "client/menu/layout.h"
#include "client/store/store.h"
#include "client/ui/listen.h"

// What the market's files share with each other and nobody else.

// ---- What the server writes

// The answer to an action.
struct MarketGatewayReply {
    bool is_success = false, isAnswer = false;
    std::string success = {}, error = {}, warning = {}, info = {}, extra = {};

    std::string outcome() const;
    std::string notes(std::string_view separator = "\n") const; // each after a separator, in its colour
    std::string message() const { return outcome() + (is_success ? notes() : ""); }
};
struct MarketItemStats { // how many there are, how many players own one, how many were traded lately
    int count = 0, ownedby = 0, traded = 0;
};
// What others pay for an item, as the server writes it.
struct MarketPriceInfo {
    std::string lowestSale = {}, highestBuy = {}, lastSeen = {}, shopPrice = {};
};

enum MarketOrder { BY_PRICE, BY_PRICE_DESCENDING, BY_DATE, BY_DATE_DESCENDING };

// What offers are searched by. A field that nobody has touched has no value.
struct MarketFilters {
    std::string search = {};
    std::optional<std::string> minqi = {}, maxqi = {}, minprice = {}, maxprice = {}, shopuser = {};
    int limit = 25, order = BY_PRICE;
    bool distinct = false; // the offers of an item are one
    std::string query() const;
};

inline constexpr double gap = 10; // between what stands side by side

namespace Market {
MarketOfferLists parseOffersData(std::string_view reply);
MarketItemStats parseItemStats(std::string_view reply);
MarketPriceInfo parsePriceInfo(std::string_view reply);
MarketGatewayReply parseGatewayResponse(std::string_view reply);
MarketShopData parseShopInfo(std::string_view reply); // without a title it is none; takes over the tax
MarketFeaturedShop parseFeaturedShop(std::string_view reply);

constexpr bool isPartOfWord(char c) { // letters beyond ASCII too
    return isLetterOrDigit(c) || (c & 0x80);
}
std::string tinted(std::string_view text, std::string_view colorCode); // in lines that are broken anywhere
}

// ---- Prices

namespace Market {
// What the server has accepted shows wherever the offer does.
void changePrice(const MarketOfferRef& offer, int price);
void closeOffer(const MarketOfferRef& offer, std::string_view outcome);
inline Change OffersChanged;
inline Change OwnShopChanged; // what the player sells or wants, or what kind of shop he has

bool isOwn(const MarketOffer& offer);
bool paysTax();                    // the player's own shop
int buyersPrice(int sellersPrice); // in it
int sellersPrice(int buyersPrice);
std::string priceText(double price); // "1,200 QC"
// Percent below the store's price, to hundredths; negative above it.
double percentBelowStore(int price, const StoreItem& item);
}

// ---- Items

// One that the player may sell, on its way through the windows.
struct MarketInventoryItem : InventoryItem {
    StoreItem item = {};
    std::string displayName = {}; // with its flame's or its set's
    int marketPrice = 0;          // what the seller gets; 0 while there is none
    int userid = 0;               // who has asked for it
};
using MarketItemRef = std::shared_ptr<MarketInventoryItem>;
using MarketItems = std::vector<MarketItemRef>;

struct MarketItemSearchResult {
    std::map<int, std::string> categories;
    std::vector<StoreItem> items;
};

namespace Market {
MarketItemRef sellable(const InventoryItem& owned);
InventoryItem asItem(const MarketOffer& offer);
// How much an item was played with, and its effects.
void showCapsules(const ElementRef& holder, const InventoryItem& item);
std::vector<StoreItem> searchItemsByString(std::string_view query);
MarketItemSearchResult searchItemsAndCategories(std::string_view query);
MarketItems searchItemsInventory(std::optional<int> itemid = {});
}

// ---- Windows

namespace Market {
// One is open at most: the next one takes its place. Lists of offers aren't built anew beneath it.
MenuWindow openModal(const UIElementSize& size, bool closesOnClickBeside = false);
void clearModal();
bool isModalOpen();
ElementRef spawnWaiter();                                          // covers the menu
void awaitNoModal(const ElementRef& owner, Callback<void()> then); // at once if none is open

// Side by side along the bottom of a window.
using MVMenu::Buttons;
std::vector<ElementRef> spawnButtons(const ElementRef& view, const Buttons& buttons, double height = 60);
// Tells what a button does, or why it can't be pressed.
void explain(const ElementRef& button, std::string_view text, bool isPossible = true, int side = POPUP_BELOW);
void enableWhile(const ElementRef& button, Callback<bool()> isPossible);
// A text to be clicked, as wide as it is written.
ElementRef spawnLink(const ElementRef& parent, const Rect& rect, std::string_view text, Callback<void()> action,
                     AdaptedTextOptions options = {});
}

// An action that the player is asked about. The menu is covered until it has been done or refused.
struct MarketQuestion {
    int action = 0; // a MarketAction
    std::string message = {}, data = {};
    std::string about = {};                                        // the offer, or the items
    Callback<void(const MarketGatewayReply& reply)> answered = {}; // by the server, wherever the player is by then
    std::string done = {}; // what he hears of a success that the server leaves without a word
    // What he hears of it, and how while he waits for it.
    Callback<std::string(const MarketGatewayReply& reply)> text = &MarketGatewayReply::message;
    Callback<void(const std::string& text)> show = {};
    Callback<void()> cancelled = {}; // by the player
};
// What others pay for an item, once the server has told.
struct MarketPriceHints {
    std::optional<MarketPriceInfo> info;
    std::string error; // in its place
};
using MarketPriceHintsRef = std::shared_ptr<MarketPriceHints>;
struct MarketHintOptions {
    Callback<void(const std::string& price)> choose = {};
    bool showNothing = true; // that there are none
};

// Of the window with the prices. It leads back to the picker, which is limited to an item if one is given.
struct MarketSaleOptions {
    std::optional<int> itemid = {};
    MarketOfferRef offer = {}; // that is changed
    bool noBack = false;
};

namespace Market {
void confirmWaiterModal(MarketQuestion question);
MarketPriceHintsRef getPriceSuggestions(int itemid);
void showModalPriceSuggestions(const ElementRef& holder, const MarketPriceHintsRef& hints,
                               const MarketHintOptions& options);

// Selling.
void spawnPriceSetModal(const MarketItems& selectedItems, const MarketSaleOptions& options = {});
void changeSaleOffer(const MarketOfferRef& offer);
void doSellItem(const MarketItems& items, const MarketOfferRef& target = {}, Callback<void()> backAction = {});
void spawnInventoryItemSelector(std::optional<int> itemid = {}, const MarketItems& selectedItems = {},
                                const MarketOfferRef& target = {});

// Buying.
void spawnItemSelectorModal();
void spawnPurchaseModal(const MarketOfferRef& offer);
void spawnPurchaseModalInput(const StoreItem& item);
void spawnModifyPurchaseOfferModal(const MarketOfferRef& offer);

void showModifyUserShop(const MarketShopData& shop, Callback<void()> saved = {});
}

// ---- Lists and pages

struct OfferListOptions {
    Callback<void()> itemBackAction = {}; // of the pages that its rows open
    bool linkPage = false;                // the items' names lead to their pages
};

namespace Market {
void openPage(Callback<void()> backAction = {}); // empties the section, under a way back
void showSearchOffers(const MarketFilters& filters);
void displayOffers(const ElementRef& viewElement, const MarketOffers& offers, const std::string& title,
                   const OfferListOptions& options = {});

// At the bottom of a page. What is found is searched with the options, if there are any.
void showSearchBar(const std::string& hint = {}, const std::optional<MarketFilters>& searchOptions = {});
// Suggestions stand over a field whenever its text has changed.
using Suggest = Callback<std::vector<DropdownElement>(const std::string& text)>;
void suggestWhileTyping(const ElementRef& field, Suggest suggest, double maxHeight);

// Shops.
bool keepShop(const std::string& key, const MarketShopData& shop); // false when all of it was known
void showShopFailure(const ElementRef& panel, const std::string& text);
void showMainUserShop(const ElementRef& panel);
void displayOffersRecent(const ElementRef& viewElement, const MarketOffers& requests, Shared<double> position = 0.);

// Their pictures, by the name in the file's name.
ImagePath shopImage(std::string_view player);
ElementRef spawnShopImage(const ElementRef& parent, const Rect& rect, std::string_view player);
// With what the shop says of itself. A picture that has changed is fetched once it is to be seen.
void showShopPicture(const ElementRef& panel, const Rect& rect, std::string_view owner, const MarketShopData& shop);
void outdateShopImage(std::string_view player);
}
