#include "client/base/helpers.h"
#include "client/store/internal.h"
#include "engine/console.h"
#include "engine/draw.h"
#include "engine/platform.h"

// The store's home: the inventory, what is on sale, the tabs, and an offer that only this player gets.

namespace {

using namespace StoreInternal;

constexpr int currencyPack = 1538;
constexpr const char* pictures = "../textures/menu/store/";

constexpr double gap = 10; // that each tile leaves free in its part of the view
ElementRef addTile(const ElementRef& view, const Area& part) {
    return MVMenu::spawnTile(view, Area(part, gap / 2, 0, gap / 2, gap));
}

// ---- What is on sale

struct Sale {
    std::optional<StoreItem> featured, color;
    std::string colorName;
};

// "Spring Force" of the category "Force Colors" is spring.
std::string colorNameOf(const StoreItem& item) {
    std::string kind = Store::getCategoryInfo(item.catid).name;
    kind.resize(kind.size() - std::min<size_t>(kind.size(), 7));
    return item.itemname.substr(0, item.itemname.find(" " + kind));
}

Sale findSale() {
    Sale sale;
    for (const StoreItem& item : Store::getSaleItems())
        if (item.sale_promotion)
            sale.featured = item;
        else if (isIn(Categories::Colors, item.catid) && (!sale.color || item.catid < sale.color->catid))
            sale.color = item;
    if (sale.color) sale.colorName = colorNameOf(*sale.color);
    return sale;
}

void addBadge(const HomeButton& tile, const StoreItem& item) {
    const auto reduction = reductionOf(item);
    if (!reduction) return;
    auto badge = tile.imageBoundary->addChild(
        {.pos = {-70, -30}, .size = {70, 30}, .bgColor = tile.color, .shapeType = ROUNDED, .rounded = {5, 0}});
    badge->addChild({.shift = {5, 2}})->addAdaptedText("-" + num(*reduction) + "%", {.font = FONTS::LMEDIUM});
}

void showColorSale(const ElementRef& tile, const Sale& sale) {
    MenuSectionButton data{.title = tr("STORENOCOLORSALE"),
                           .image = std::string(pictures) + "colorsale.tga",
                           .ratio = 0.5,
                           .disableUnload = true};
    if (sale.color) {
        const std::string &before = tr("STORESALE1"), &after = tr("STORESALE2");
        data.title = (before.empty() ? "" : before + " ") + sale.colorName + (after.empty() ? "" : " " + after) + "!";
        data.action = [name = sale.colorName] { Store::showSearchResults(name, true); };
    }
    const HomeButton parts = MVMenu::showHomeButton(tile, data, {.smudge = 1});
    // Seen through the picture.
    parts.image->bgColor = sale.color ? get_color_rgba(sale.color->colorid) : UICOLORWHITE;
    if (sale.color) addBadge(parts, *sale.color);
}

void showDailySale(const ElementRef& tile, const Sale& sale) {
    MenuSectionButton data{
        .title = tr("STORENOSALE"), .image = std::string(pictures) + "sale.tga", .ratio = 0.5, .disableUnload = true};
    if (sale.featured) {
        data.title = sale.featured->itemname;
        data.action = [id = sale.featured->itemid] { Store::showStoreSection({.itemid = id}); };
    }
    const HomeButton parts = MVMenu::showHomeButton(tile, data, {.smudge = 2});
    if (!sale.featured) return;
    Store::showItemIcon(parts.imageBoundary, centred(parts.imageBoundary, 0.3 * tile->size.w - 20),
                        sale.featured->itemid);
    addBadge(parts, *sale.featured);
}

// ---- Tiles

Callback<void()> openTab(int tab) {
    return [tab] { Store::showStoreSection({.section = tab}); };
}

// Two in a row, where a last one without a neighbour has the whole.
void showTabs(const ElementRef& view, const Area& part) {
    std::vector<Area> places;
    for (const Area& row : inRows(part, (tabs.size() + 1) / 2))
        std::ranges::copy(inColumns(row, std::min<size_t>(tabs.size() - places.size(), 2)), std::back_inserter(places));
    for (size_t place = 0; place < tabs.size(); ++place) {
        const StoreTab& tab = tabs[place];
        const std::string picture = pictures + std::string(tab.picture);
        MVMenu::showHomeButton(addTile(view, places[place]),
                               {.title = tr(tab.name),
                                .subtitle = tr(tab.description),
                                .image = picture + "-big.tga",
                                .ratio = 0.75,
                                .image2 = picture + "-small.tga",
                                .ratio2 = 0.449,
                                .action = tab.open ? Callback<void()>(tab.open) : openTab(tab.id),
                                .disableUnload = true},
                               {.smudge = tab.smudge});
    }
}

// ---- The personal offer

// What the banner shows and leads to.
struct Offer {
    int icon;
    std::string name, price;
    Callback<void()> open;
};

Offer offerOnItem(const StoreDiscount& offer) {
    StoreItem item = Store::getItemInfo(offer.itemid);
    const bool forRealMoney = offer.isForRealMoney();
    applyDiscount(item, offer, forRealMoney);
    return {item.itemid, item.itemname,
            forRealMoney ? "$" + numberFormat(item.now_usd_price, 2)
                         : numberFormat(item.now_qc_price) + " " + tr("WORDQC"),
            [id = offer.itemid] { Store::showStoreSection({.itemid = id}); }};
}

// Nothing for one that can't be used on this platform.
std::optional<Offer> offerOnAnything(const StoreDiscount& offer) {
    const std::string price = num(offer.discount) + "% " + tr("STOREDISCOUNTOFF") + "!";
    const auto buyCurrency = [] { Store::showStoreSection({.itemid = currencyPack}); };
    if (offer.paymentType & DISCOUNT_STEAM) return Offer{currencyPack, tr("STORENEXTUSDPURCHASE"), price, buyCurrency};
    if (offer.paymentType & DISCOUNT_PAYPAL && !is_steam())
        return Offer{currencyPack, tr("STORENEXTPAYPALPURCHASE"), price, buyCurrency};
    if (offer.paymentType & DISCOUNT_INGAME)
        return Offer{currencyPack, tr("STORENEXTITEMPURCHASE"), price, openTab(Tabs::Colors)};
    return {};
}

void showPersonalDiscount(const StoreDiscount& offer) {
    const std::optional<Offer> shown = offer.itemid > 0 ? offerOnItem(offer) : offerOnAnything(offer);
    if (!shown) return;
    auto banner = MVMenu::spawnBottomPanel({.bgColor = MV_MENU_DEFAULT_BG_COLOR,
                                            .hoverColor = MV_MENU_DEFAULT_DARKER_COLOR,
                                            .pressedColor = MV_MENU_DEFAULT_DARKEST_COLOR,
                                            .interactive = true},
                                           1.25);
    if (!banner) return;
    banner->addMouseUpHandler(shown->open);

    const auto [left, middle, right] = inColumns(banner, {REST, 2 * REST, REST});
    MVMenu::spawnLabel(banner, Area(left, 10), tr("STORELIMITEDOFFER"), {.maxscale = 0.8});
    auto box =
        addPart(banner, Area(middle, 0, 3),
                {.bgColor = MV_MENU_DEFAULT_ORANGE, .shapeType = ROUNDED, .rounded = 5, .uiColor = UICOLORBLACK});
    const double icon = box->size.h;
    const auto [name, price] = inColumns(inColumns(box, {icon, REST, 0}, 10)[1], {0.6 * REST, 0.4 * REST});
    Store::showItemIcon(box, Area(box, 5, 2).takeLeft(icon - 4), shown->icon);
    MVMenu::spawnLabel(box, name, shown->name, {.align = LEFTMID, .maxscale = 0.8});
    MVMenu::spawnLabel(box, price, shown->price, {.align = RIGHTMID, .maxscale = 0.8});

    auto timeLeft = addPart(banner, Area(right, 10));
    banner->addCustomDisplay([timeLeft, end = offer.expiryTime, shown = std::string()]() mutable {
        const std::string now = MVMenu::getTime(end - UIElement::clock, 1) + " " + tr("TIMELEFT");
        if (now != shown) timeLeft->addAdaptedText(shown = now, {.maxscale = 0.8});
    });
}

void build() {
    const ElementRef& view = MVMenu::CurrentSection;
    view->kill(true);
    const Sale sale = findSale();
    const auto [left, right] = inColumns({view, 0, 0, 0, -gap}, {0.45 * REST, 0.55 * REST});
    const auto [upper, lower] = inRows(left, {0.6 * REST, 0.4 * REST});
    const auto [colors, daily] = inColumns(lower, {REST, REST});
    const ElementRef inventory = addTile(view, upper);
    MVMenu::showHomeButton(inventory, {.title = tr("STOREGOTOINVENTORY"),
                                       .subtitle = tr("STOREINVENTORYDESC"),
                                       .image = "../textures/menu/inventory.tga",
                                       .ratio = 0.435,
                                       .action = [] { Store::prepareInventory(); },
                                       .disableUnload = true});
    showColorSale(addTile(view, colors), sale);
    showDailySale(addTile(view, daily), sale);
    showTabs(view, right);

    std::vector<StoreDiscount> offers = Store::Discounts.list;
    std::erase_if(offers, [](const StoreDiscount& offer) { return offer.expiryTime <= UIElement::clock; });
    if (!offers.empty()) showPersonalDiscount(offers[table::randomPlace(offers.size())]);
    for (Change* change : {&Store::CatalogueChanged, &Store::OffersChanged}) change->listen(inventory, build);
}
}

void Store::showMain() {
    MVMenu::CurrentSection->kill(true);
    if (!Ready) return awaitCatalogue(MVMenu::CurrentSection, showMain);
    usage_event("store");
    build();
}
