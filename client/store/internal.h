#pragma once
#include "client/menu/layout.h"
#include "client/store/store.h"
#include <span>

// What the store's files share with each other and nobody else, file by file.

namespace StoreInternal {
using InventoryItems = std::vector<InventoryItemRef>;

// ---- catalogue.cpp

// Groups of categories. A category may be in two.
namespace Categories {
using namespace StoreCategory;
// clang-format off
inline constexpr int
    Colors[] = {ColorPacks, ForceColors, RelaxColors, PrimaryGradients, SecondaryGradients, BloodColors, TorsoColors,
                GhostColors, DQRings, Timers, RightHandMotionTrail, LeftHandMotionTrail, RightLegMotionTrail,
                LeftLegMotionTrail, UserTextColour, GripColors, EmoteColors, HairColor},
    Textures[] = {BodyTextures, MiscTextures, TrailTextures, GUITextures, JointTextures},
    Advanced[] = {Objects3D, HairStyles, ItemEffects, FullToris, BodyTextures, JointTextures, MiscTextures,
                  TrailTextures, TexturePacks},
    Account[] = {Morvacredits, DarizAzizus, Qi, Subscriptions}, // sold for real money
    Hidden[] = {Winnings, StoreCategory::Textures, Transfer, Withdrawn, Vouchers, SpecialItem, BodyText, Mobile,
                Referrals, ScratchCard, AdvancedGhosts, StoreCategory::Market, Bank, Boosters, Survey, paybycash, FlameForge, robbery,
                Bounty, Duel, Bets, Tournament, Uncategorized, Tokens},
    Tradable[] = {BloodColors, RelaxColors, TorsoColors, Avatars, GhostColors, DQRings, BodyText, Collectibles,
                  Tournament, PrimaryGradients, SecondaryGradients, ForceColors, Timers, ArtOfWar, RightHandMotionTrail,
                  LeftHandMotionTrail, RightLegMotionTrail, LeftLegMotionTrail, AdvancedGhosts, UserTextColour,
                  RightHandTextureTrail, LeftHandTextureTrail, RightLegTextureTrail, LeftLegTextureTrail, GripColors,
                  EmoteColors, ColorPacks, TierPacks, TexturePacks, PremiumPacks, Flames, BodyTextures, MiscTextures,
                  BumpmapTextures, TrailTextures, GUITextures, TradingCards, Sounds, HairStyles, HairColor,
                  JointTextures, Objects3D, FullToris, ComicEffects, CollectorsCards, ItemEffects}; // on the market
// clang-format on
}
bool isIn(std::span<const int> group, int catid);
void loadCatalogue();
void await(const ElementRef& view, AwaitedData data); // on a panel of its own

// ---- tabs.cpp

namespace Tabs {
enum { Colors = 1, FlameForge, Advanced, Account };
}
struct StoreTab {
    int id;                                    // any number; Tabs names those that other files ask for
    std::string_view name, title, description; // in the navigation bar and on its tile; over its categories; the tile's
    std::string_view picture;                  // of its tile: PICTURE-big.tga and PICTURE-small.tga
    std::optional<int> smudge = {};            // that decorates it
    std::span<const int> categories = {};      // in the order in which they are listed
    void (*open)() = nullptr;                  // for what isn't a screen of the store: it only has a tile
};
extern const std::span<const StoreTab> tabs; // in the order of their tiles

// ---- offers.cpp

void applyDiscounts(StoreItem& item); // on a copy's prices, and marks it as on sale
void applyDiscount(StoreItem& item, const StoreDiscount& offer, bool forRealMoney);
// Whole percents from one price down to another; nothing when there is no reduction.
std::optional<int> reductionOf(double now, double base);
std::optional<int> reductionOf(const StoreItem& item); // in the currency where it is larger

// ---- inventory.cpp

void loadInventory();

// ---- actions.cpp: what the inventory's buttons ask

// What the engine's dialog box does after a yes.
namespace InventoryActions {
// clang-format off
enum { Deactivate = 1, Activate, AddSet, RemoveSet, Unpack, Upgrade, TextureReset, EffectFuse, EffectUpgrade,
       EffectPurge };
// clang-format on
}
std::string idsOf(std::span<const InventoryItemRef> items);     // "12;15", as the actions take them
std::string subjectOf(std::span<const InventoryItemRef> items); // the name of one, the number of several
// "Do you want to wear NAME?", from the texts around the name. The last one may be a single blank.
std::string questionAbout(std::string_view before, std::string_view name, std::string_view after);
void askToDeactivate(const InventoryItems& items);
void askToActivate(const InventoryItems& items, const std::string& warning = {});
void askToRemoveFromSet(const InventoryItems& items);
void askToUnpack(const InventoryItemRef& item);

// ---- sections.cpp: the screen of a tab, and of what a search has found

struct StoreGroup {
    int catid = -1;
    std::optional<std::vector<StoreItem>> found = {}; // by a search; otherwise all that is sold of the category
};
struct StoreGroups {
    std::string title = {};
    std::vector<StoreGroup> groups = {};
    Shared<int> category = -1; // of the one that is open; the first one where it isn't listed
    bool marksOpen = true;
    std::optional<StoreItem> item = {}; // is shown at first; otherwise the first one that is listed
};
ElementRef beginStoreScreen(int tab = 0); // the section, under the store's navigation
void showGroups(const ElementRef& view, const StoreGroups& groups);
void renewGroups(const ElementRef& view, StoreGroups groups); // in their place: the player stays where he is

// ---- panel.cpp: one item of the store, at the right of those

inline ElementRef ItemView;
inline int ShownItem = 0;

// ---- realmoney.cpp

// A button that leads to an item: what it takes at the left, with what it is paid at the right.
struct PurchaseButton {
    std::string text = {}, icon = {};
    ButtonColors colors = MV_MENU_BUTTON_TRANS;
    Callback<void()> action = {};
    Color textColor = UICOLORWHITE;
};
ElementRef spawnPurchaseButton(const ElementRef& parent, const Rect& rect, const PurchaseButton& options);
// For an item of the account's categories. It can't be pressed where the platform doesn't sell it.
ElementRef spawnRealMoneyButton(const ElementRef& parent, const Rect& rect, const StoreItem& item,
                                Callback<void()> onSuccess = {});

// ---- purchase.cpp

// Covers the menu with a panel in its middle, until the panel's parent is killed.
ElementRef spawnCoveringPanel(const UIElementSize& size);

// ---- ingame.cpp

std::vector<int> previewableCategories(); // whose items can be tried on in the game

// ---- inventoryscreen.cpp

void showSetContents(const InventoryItemRef& set, const std::string& title);
void forgetInventoryScreen(); // how the player left it

// ---- selection.cpp

// A window about owned items, which closes when they are the player's no more.
MenuWindow spawnItemWindow(const InventoryItems& items, const UIElementSize& size, std::string_view title = {});

// ---- inventorypanel.cpp: two lines, a place under them, which is returned, and buttons that pile up from the bottom

inline ElementRef InventoryItemView;
using PanelButton = MVMenu::Buttons::value_type;
ElementRef showPanelHeader(const std::string& title, const std::string& subtitle);
void pileButtons(MVMenu::Buttons buttons);
void showSetDetailsItems(const ElementRef& view, std::span<const InventoryItemRef> items); // their icons
std::string nameWithLevel(const InventoryItem& item, const StoreItem& info);
std::string countMembers(const InventoryItem& set); // "(3 items)"
std::string bodyPart(const InventoryItem& item);    // on which it is worn, as the player reads it

// ---- capsules.cpp

struct StoreItemEffect {
    int id; // a bit of an inventory item's effectid
    std::string_view name;
    int colorid;
    bool use_colorid = false; // the colour is the inventory item's, and stands before the name
};
inline constexpr StoreItemEffect ItemEffects[] = {{1, "Toon Shaded", 11},
                                                  {2, " Glow", 0, true},
                                                  {4, "Dithering", 135},
                                                  {8, " Ripples", 0, true},
                                                  {16, " Shift", 0, true}};
int GetItemEffectColorid(const InventoryItem& item, const StoreItemEffect& effect);
std::string effectName(const InventoryItem& item, const StoreItemEffect& effect);
}

// How models are shown that may have to be downloaded first.
struct ModelUpdate {
    bool noReload = false;       // show what is there, download nothing
    bool updateOverride = false; // download, whatever the player's options are
};

namespace Store {
inline std::optional<int> LastSection; // the tab and the category in which the player left the store
inline Shared<int> LastCategory = -1;

std::optional<int> getItemMainSection(int category); // its tab

std::optional<int> getSearchCategory(int catid);
std::map<int, std::vector<StoreItem>> getSearchSections(std::string_view searchString, bool isSale = false);
void showSearchResults(const std::string& searchString, bool isSale = false);
void showSearchBar(const std::string& searchString = {});

// Without an item: that none is chosen.
void showStoreItemInfo(std::optional<StoreItem> item, const ModelUpdate& update = {});
// True when there is more to see than an icon.
bool showStoreAdvancedItemPreview(const ElementRef& viewElement, const StoreItem& item, const ModelUpdate& update = {},
                                  int level = 1);
void itemPreviewVanilla(const StoreItem& item); // on the player's fighter, in the game

inline InventoryItemRef InventoryCurrentItem;                // at the right of the inventory
inline std::vector<InventoryItemRef> InventorySelectedItems; // or what is done with all of them
inline Shared<double> InventoryListShift = 0.;               // where its list is scrolled to
void ClearInventorySelectedItems();
InventoryItemRef getItemToDeactivate(const InventoryItem& item); // what gives way when this one is activated

void showInventory(std::optional<int> mode = {}, std::optional<bool> showSets = {});
void showInventoryItem(const InventoryItemRef& item);
void showSelectionControls();
void showSetSelection(const InventoryItemRef& item = nullptr); // without one: for all that is selected
void showInventoryItemCustomize(const InventoryItemRef& item);
void showInventoryItemsChangeLevel(const std::vector<InventoryItemRef>& items);
}
