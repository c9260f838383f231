#pragma once
#include "client/store/store.h"
#include <span>

// What the store's files share with each other and nobody else.

struct StoreItemEffect {
    int id; // a bit of an inventory item's effectid
    std::string_view name;
    int colorid;
    bool use_colorid = false; // the colour is the inventory item's, and stands before the name
};

namespace StoreInternal {
inline constexpr StoreItemEffect ItemEffects[] = {{1, "Toon Shaded", 11},
                                                  {2, " Glow", 0, true},
                                                  {4, "Dithering", 135},
                                                  {8, " Ripples", 0, true},
                                                  {16, " Shift", 0, true}};
int GetItemEffectColorid(const InventoryItem& item, const StoreItemEffect& effect);
std::string effectName(const InventoryItem& item, const StoreItemEffect& effect);

// Groups of categories. A category may be in two.
namespace Categories {
using namespace StoreCategory;
inline constexpr int Colors[] = {ColorPacks,
                                 ForceColors,
                                 RelaxColors,
                                 PrimaryGradients,
                                 SecondaryGradients,
                                 BloodColors,
                                 TorsoColors,
                                 GhostColors,
                                 DQRings,
                                 Timers,
                                 RightHandMotionTrail,
                                 LeftHandMotionTrail,
                                 RightLegMotionTrail,
                                 LeftLegMotionTrail,
                                 UserTextColour,
                                 GripColors,
                                 EmoteColors,
                                 HairColor},
                     Textures[] = {BodyTextures, MiscTextures, TrailTextures, GUITextures, JointTextures},
                     Advanced[] = {Objects3D,    HairStyles,    StoreCategory::ItemEffects,
                                   FullToris,    BodyTextures,  JointTextures,
                                   MiscTextures, TrailTextures, TexturePacks},
                     Account[] = {Morvacredits, DarizAzizus, Qi, Subscriptions}, // sold for real money
    Hidden[] = {Winnings,
                StoreCategory::Textures,
                Transfer,
                Withdrawn,
                Vouchers,
                SpecialItem,
                BodyText,
                Mobile,
                Referrals,
                ScratchCard,
                AdvancedGhosts,
                Market,
                Bank,
                Boosters,
                Survey,
                paybycash,
                StoreCategory::FlameForge,
                robbery,
                Bounty,
                Duel,
                Bets,
                Tournament,
                Uncategorized,
                Tokens};
// On the players' market.
inline constexpr int Tradable[] = {BloodColors,
                                   RelaxColors,
                                   TorsoColors,
                                   Avatars,
                                   GhostColors,
                                   DQRings,
                                   BodyText,
                                   Collectibles,
                                   Tournament,
                                   PrimaryGradients,
                                   SecondaryGradients,
                                   ForceColors,
                                   Timers,
                                   ArtOfWar,
                                   RightHandMotionTrail,
                                   LeftHandMotionTrail,
                                   RightLegMotionTrail,
                                   LeftLegMotionTrail,
                                   AdvancedGhosts,
                                   UserTextColour,
                                   RightHandTextureTrail,
                                   LeftHandTextureTrail,
                                   RightLegTextureTrail,
                                   LeftLegTextureTrail,
                                   GripColors,
                                   EmoteColors,
                                   ColorPacks,
                                   TierPacks,
                                   TexturePacks,
                                   PremiumPacks,
                                   Flames,
                                   BodyTextures,
                                   MiscTextures,
                                   BumpmapTextures,
                                   TrailTextures,
                                   GUITextures,
                                   TradingCards,
                                   Sounds,
                                   HairStyles,
                                   HairColor,
                                   JointTextures,
                                   Objects3D,
                                   FullToris,
                                   ComicEffects,
                                   CollectorsCards,
                                   StoreCategory::ItemEffects};
}
bool isIn(std::span<const int> group, int catid);

// What the engine's dialog box does after a yes.
namespace InventoryActions {
enum {
    Deactivate = 1,
    Activate,
    AddSet,
    RemoveSet,
    Unpack,
    Upgrade,
    TextureReset,
    EffectFuse,
    EffectUpgrade,
    EffectPurge
};
}
using InventoryItems = std::vector<InventoryItemRef>;
void loadCatalogue();
void loadInventory();
void refreshInventory();                                    // asks the engine for it as it is now
void forgetInventory();                                     // another player has logged in
std::string idsOf(std::span<const InventoryItemRef> items); // "12;15", as the actions take them
// "Do you want to wear NAME?", from the texts around the name. The last one may be a single blank.
std::string questionAbout(std::string_view before, std::string_view name, std::string_view after);
std::string subjectOf(std::span<const InventoryItemRef> items); // the name of one, the number of several

// What the inventory's buttons ask.
void askToDeactivate(const InventoryItems& items);
void askToActivate(const InventoryItems& items, const std::string& warning = {});
void askToRemoveFromSet(const InventoryItems& items);
void askToUnpack(const InventoryItemRef& item);

// The inventory's panel: two lines, a place under them, which is returned, and buttons that pile up from the bottom.
struct PanelButton {
    std::string text;
    Callback<void()> action;
};
ElementRef showPanelHeader(const std::string& title, const std::string& subtitle);
void pileButtons(const std::vector<PanelButton>& buttons);

std::string nameWithLevel(const InventoryItem& item, const StoreItem& info);
std::string countMembers(const InventoryItem& set);            // "(3 items)"
std::string levelName(const InventoryItems& items, int level); // that all of them have for it, or its number
void showSetContents(const InventoryItemRef& set, const std::string& title);

// Takes the player's personal offers off a copy's prices, and marks it as on sale.
void applyDiscounts(StoreItem& item);
void applyDiscount(StoreItem& item, const StoreDiscount& offer, bool forRealMoney);
// Whole percents from one price down to another; nothing when there is no reduction.
std::optional<int> reductionOf(double now, double base);
std::optional<int> reductionOf(const StoreItem& item); // in the currency where it is larger

// A loading mark on a panel of its own, until data are there.
void await(const ElementRef& view, AwaitedData data);

// The screen of a tab or of what a search has found: categories, the items of one, and ItemView.
struct StoreColumns {
    ElementRef categories, items;
};
StoreColumns addColumns(const ElementRef& viewElement);
struct CategoryList {
    std::string title = {};
    std::vector<std::string> names = {};
    std::optional<size_t> selected = {}; // is marked, and after it the one that was clicked last
    Callback<void(size_t place)> open = {};
};
void listCategories(const ElementRef& column, CategoryList categories);

// A button that leads to an item: what it takes at the left, with what it is paid at the right.
struct PurchaseButton {
    std::string text = {}, icon = {};
    ButtonColors colors = MV_MENU_BUTTON;
    Callback<void()> action = {};
    Color textColor = UICOLORWHITE;
};
ElementRef spawnPurchaseButton(const ElementRef& parent, const Rect& rect, const PurchaseButton& options);
// For an item of the account's categories. It can't be pressed where the platform doesn't sell it.
ElementRef spawnRealMoneyButton(const ElementRef& parent, const Rect& rect, const StoreItem& item,
                                Callback<void()> onSuccess = {});

std::vector<int> previewableCategories(); // whose items can be tried on in the game

// For what shows whether the player can pay for something: runs when he has more or less, and should build that anew.
void onNewBalance(const ElementRef& holder, Callback<void()> changed);

// Covers the menu with a panel in its middle, until the panel's parent is killed.
ElementRef spawnCoveringPanel(const UIElementSize& size);
}

// How models are shown that may have to be downloaded first.
struct ModelUpdate {
    bool noReload = false;       // show what is there, download nothing
    bool updateOverride = false; // download, whatever the player's options are
};

// A list of the inventory.
struct InventoryPageOptions {
    std::optional<int> page = {}; // the one where the list was left
    std::optional<int> mode = {}; // of a list of the whole inventory
    std::string title = {};       // of any other
    InventoryItemRef set = {};    // whose contents it shows
    std::string pageId = {};
    bool showBack = false;
    std::string search = {};
};

namespace Store {
// The store's screens.
inline ElementRef ItemView, InventoryItemView, InventoryView; // the panels at the right; the inventory screen
inline std::optional<int> LastSection, LastSectionId;         // the tab, and the place of the category in it, from 1

void showPersonalDiscount(const StoreDiscount& offer);
void showSectionItems(const ElementRef& viewElement, std::optional<int> catid, std::string_view searchString = {},
                      std::optional<std::vector<StoreItem>> itemsList = {}, bool itemShown = false);
std::optional<int> getItemMainSection(const StoreItem& item);

std::optional<int> getSearchCategory(int catid);
std::map<int, std::vector<StoreItem>> getSearchSections(std::string_view searchString, bool isSale = false);
void showSearchResults(const std::map<int, std::vector<StoreItem>>& searchResults, const std::string& searchString);
void showSearchBar(const std::string& searchString = {});

// Without an item: that none is chosen.
void showStoreItemInfo(const std::optional<StoreItem>& item, const ModelUpdate& update = {});
// True when there is more to see than an icon.
bool showStoreAdvancedItemPreview(const ElementRef& viewElement, const StoreItem& item, const ModelUpdate& update = {},
                                  int level = 1);
void itemPreviewVanilla(const StoreItem& item); // on the player's fighter, in the game

// The inventory's.
inline InventoryItemRef InventoryCurrentItem;
inline std::vector<InventoryItemRef> InventorySelectedItems;
inline int InventoryMode = INVENTORY_STARTUP;
inline bool InventoryShowEmptySets = false;
inline Shared<double> InventoryListShift = 0.;                   // where its list is scrolled to
inline double InventoryLastListShift = 0;                        // and was, before a set was opened
InventoryItemRef getItemToDeactivate(const InventoryItem& item); // what gives way when this one is activated
inline void ClearInventorySelectedItems() { InventorySelectedItems.clear(); }
inline std::map<std::string, int> InventoryPage; // of each list
inline std::string InventorySearch;
void showInventory(std::optional<int> mode = {}, std::optional<bool> showSets = {});
void showInventoryPage(const std::vector<InventoryItemRef>& items, const InventoryPageOptions& options);
void showInventorySearchBar(const std::string& searchString, const std::vector<InventoryItemRef>& items,
                            const InventoryPageOptions& options);
void showInventoryItem(const InventoryItemRef& item);
void showSelectionControls();
void showSetSelection(const InventoryItemRef& item = nullptr); // without one: for all that is selected
void showSetDetailsItems(const ElementRef& viewElement, std::span<const InventoryItemRef> items);
void showInventoryItemCustomize(const InventoryItemRef& item);
void showInventoryItemsChangeLevel(const std::vector<InventoryItemRef>& items);

std::vector<MenuNavButton> getNavigation();
std::vector<MenuNavButton> getInventoryNavigation(bool showBack = false);
}
