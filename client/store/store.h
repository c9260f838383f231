#pragma once
#include "client/menu/menu.h"
#include "client/ui/listen.h"

// The store: what is for sale, what the player owns of it, and the ways into the screens of both.
//
// All of it may come late, and again at any time. What shows a part of it waits for it, and listens to its changes:
//
//     Store::awaitInventory(view, [view] { showOwned(view); });
//     Store::InventoryChanged.listen(list, [view] { showOwned(view); });

namespace StoreCategory {
// clang-format off
enum {
    Colors, BloodColors, RelaxColors, Winnings, Textures, TorsoColors, Transfer, Secret, Withdrawn, Vouchers,
    Avatars, GhostColors, DQRings, Gradients, SpecialItem, BodyText, Collectibles = 18, Tournament,
    PrimaryGradients, SecondaryGradients, ForceColors, CustomBelt, Timers, Mobile, ArtOfWar,
    RightHandMotionTrail, LeftHandMotionTrail, RightLegMotionTrail, LeftLegMotionTrail, Referrals, ScratchCard,
    AdvancedGhosts, UserTextColour, RightHandTextureTrail, LeftHandTextureTrail, RightLegTextureTrail,
    LeftLegTextureTrail, Market, Bank, GripColors, Boosters, EmoteColors, ColorPacks, Morvacredits, TierPacks,
    Secret2, TexturePacks, PremiumPacks, Flames, Survey = 52, paybycash, BodyTextures, MiscTextures,
    BumpmapTextures, TrailTextures, GUITextures, Sets, TradingCards, Fun, FlameForge, robbery, Bounty, Duel,
    Bets, Tournament2, Qi, Chrome, ToriPets, Sounds, HairStyles, HairColor, JointTextures, Music, Uncategorized,
    Tokens, Objects3D, Subscriptions, FullToris, DezorItems, ComicEffects, CollectorsCards, DarizAzizus,
    Randomitempacks, LotteryTickets, ItemEffects
};
// clang-format on
}

inline constexpr int ITEM_SET = 1458, ITEM_FLAME = 936, ITEM_DARIZ_AZIZU = 2528;
enum StorePurchaseMode { MODE_QC, MODE_ST };

// An item of the catalogue. As it is made here it stands for one that the catalogue lacks.
struct StoreItem {
    int catid = 0;
    std::string catname = "undef";
    int itemid = 0;
    std::string itemname = "undefined", shortname = {};
    bool on_sale = false;
    double now_qc_price = 0;         // 0: not sold for QC
    double now_usd_price = 0;        // dollars with cents in the account's categories, Dariz Azizus in all others
    double price = 0, price_usd = 0; // before any sale
    double sale_time = 0;
    bool sale_promotion = false; // the sale's featured item
    double qi = 0;               // that its buyer needs, if he pays with QC
    double tier = 0, subscriptionid = 0;
    bool ingame = false; // can be activated
    int colorid = 0;
    bool hidden = true, locked = true; // not listed; not sold
    std::string description = {};
    std::vector<int> contents = {}; // the items that it is unpacked into

    static std::optional<StoreItem> FromDataLine(std::string_view line);
    bool isTexture() const;
    std::string getIconPath() const;
    bool supportsEffects() const;
    bool isTradable() const; // on the players' market
};
struct StoreItemCategory {
    std::string name;
};
struct StoreCategoryDisplayInfo { // a tab
    std::string name;
    std::vector<int> list; // its categories
};

// Where an item's 3D object sits: 0 to 20 on a body part, from 21 on a joint, from 41 on the floor.
struct StoreModel {
    int itemid = 0, bodyid = 0, colorid = 0;
    double alpha = 0;
    bool dynamic = false;  // takes the size of what it sits on
    bool partless = false; // replaces the body part
    int level = 0;
    bool textured = false;
    std::string level_name = {};
};
struct StoreItemModel {
    StoreModel model = {};                 // of an item without levels
    std::map<int, StoreModel> levels = {}; // from 1
    bool upgradeable() const { return !levels.empty(); }
    const StoreModel* at(int level) const; // nothing for a level that it doesn't have
};

// A personal offer.
enum StoreDiscountPaymentType { DISCOUNT_INGAME = 1, DISCOUNT_PAYPAL = 2, DISCOUNT_STEAM = 4 };
struct StoreDiscount {
    int itemid = 0;         // 0: any item
    double discount = 0;    // percent
    double discountMax = 0; // the most it takes off, in QC or cents; 0: no limit
    int paymentType = 0;
    double expiryTime = 0; // by clock_real
    bool isForRealMoney() const { return paymentType & (DISCOUNT_PAYPAL | DISCOUNT_STEAM); }
};
struct StoreOffers {
    std::vector<StoreDiscount> list;
    std::optional<bool> Zudid; // a subscriber; unknown until the server has told
    double PrimeBonus = 0;     // percent of currency that he gets on top
};

// An owned item. Its record is shared, and kept up to date for as long as the player owns it.
struct InventoryItem;
using InventoryItemRef = std::shared_ptr<InventoryItem>;
struct InventoryItem {
    int inventid = 0, itemid = 0, upgrade_level = 0;
    std::string flamename = {};
    bool activateable = false;
    int flameid = 0;
    std::string bodypartname = {};
    std::string setname = {}; // shown in place of its name
    bool active = false, tradeable = false, uploadable = false;
    int setid = 0; // the inventid of the set that holds it
    bool unpackable = false;
    double games_played = 0, upgrade_games = 0, upgrade_price = 0;
    int upgrade_max_level = 0;
    int effectid = 0; // a bit for each effect
    int glow_colorid = 0, voronoi_colorid = 0, shift_colorid = 0;
    std::vector<InventoryItemRef> contents = {}; // of a set
    std::weak_ptr<InventoryItem> parentset = {};

    static InventoryItemRef FromDataLine(std::string_view line);
    std::string name() const; // the catalogue's
    std::string displayName() const { return setname.empty() ? name() : setname; }
    bool isSet() const { return itemid == ITEM_SET; }
    bool upgradeable() const { return upgrade_level > 0; }
    bool customizable() const;
    std::string getIconPath(bool forceCustom = false) const; // the picture that the player gave it, if there is one
    void deactivate();                                       // here alone, with all that a set holds
};
enum InventoryDisplayMode { INVENTORY_STARTUP, INVENTORY_DEACTIVATED, INVENTORY_ACTIVATED, INVENTORY_ALL };

// Where the store is opened: a tab, a category in its own one, or where an item is sold, beside which it is shown then.
struct StorePlace {
    std::optional<int> section = {}, category = {}, itemid = {};
};

namespace Store {
inline constexpr const char *ver = "5.70", *HookName = "__mvStoreManager", *HookNameVanilla = "__mvStoreManagerVanilla";
inline constexpr double StalePeriod = 5; // seconds between two refreshes

void load(); // hands the menu what is built here

// What is for sale. Callers that want to change an item take a copy with getItemInfo.
inline bool Ready = false; // the catalogue is there
inline std::map<int, StoreItem> Items;
inline std::map<int, StoreItemCategory> Categories;
inline std::map<int, StoreItemModel> Models;
inline Change CatalogueChanged;          // any of them
inline std::optional<double> LastUpdate; // of the last refresh; by clock_real
bool Download();                         // refreshes the catalogue, unless that has just been done
void GetItems();                         // reads the file
void GetModelsData();                    // likewise
// A loading mark in a view until the catalogue is there.
void awaitCatalogue(const ElementRef& view, Callback<void()> show);

StoreItem getItemInfo(int itemid);
StoreItem getItemInfo(std::string_view itemid);
StoreItemCategory getCategoryInfo(int catid);
StoreCategoryDisplayInfo GetStoreSection(int sectionid);
bool isTextureItem(int itemid);
std::string getItemIcon(int itemid);
inline std::string getItemIcon(const StoreItem& item) { return item.getIconPath(); }
bool itemSupportsEffects(int itemid);
inline bool itemSupportsEffects(const StoreItem& item) { return item.supportsEffects(); }
std::optional<StoreItem> getSaleFeatured();
std::vector<StoreItem> getSaleItems(); // by their ids

// What the player alone gets off the prices. Nothing is known of it while it is asked for anew.
inline StoreOffers Discounts;
inline Change OffersChanged;
void GetPlayerOffers();

// What the player owns. Nothing before it has come.
inline std::optional<std::vector<InventoryItemRef>> Inventory;
inline Change InventoryChanged;
void refreshInventory();                                             // asks the engine for it as it is now
void awaitInventory(const ElementRef& view, Callback<void()> show);  // likewise; asks for it if nobody has
void ParseInventory();                                               // the player's own
std::vector<InventoryItemRef> ParseInventory(std::string_view path); // anybody's; changes nothing here
std::vector<InventoryItem> getInventoryItems(int itemid);
std::vector<InventoryItemRef> getInventory(int mode); // by name

// The screens. They open in the menu's current section.
void showMain();
void showStoreSection(const StorePlace& place = {});
void showPrime();
void prepareInventory(bool reload = false);
void Quit();       // leaves the store or the inventory
void endPreview(); // of an item in the game: the fighter is the player's again

// An item's picture, which is downloaded when the game doesn't have it. An owned item's may be the player's own.
ElementRef showItemIcon(const ElementRef& parent, const Rect& rect, int itemid);
ElementRef showItemIcon(const ElementRef& parent, const Rect& rect, const InventoryItem& item);
void addIconToDownloadQueue(int itemid, const ElementRef& element); // for an icon whose file is missing
// The effects that an owned item carries, side by side; those without room are folded into one.
void showItemEffectCapsules(const InventoryItem& item, const ElementRef& viewElement, double capsuleHeight = 20,
                            std::optional<Point> extraDataShift = {});

void refreshPossessions(); // balances and inventory, after what may have changed both
void buyItem(const StoreItem& item, int mode);
// After a purchase: unpack it, wear it? Reads the reply of the request that has just succeeded. With `forceRefreshItem`
// the server is asked which item it was.
void showPostPurchaseScreen(const StoreItem& item, bool forceRefreshItem = false);
inline Change Paid; // for real money: what was bought may change anything of the player's
void InitUSDPurchase(const StoreItem& item, Callback<void()> onSuccess = {});
std::string realMoneyPrice(const StoreItem& item); // as the platform writes it; empty where it isn't sold

// Asks in the engine's dialog box, which does the action after a yes. Then balance and inventory are refreshed.
void spawnInventoryUpdateWaiter(int action, std::string_view message, std::string_view data,
                                Callback<void()> confirmAction = {});
}
namespace Morvashop = Store; // as older scripts name it
