#include "client/base/helpers.h"
#include "client/data/player.h"
#include "client/market/internal.h"
#include "engine/platform.h"
#include <set>

// The parts of the market's home that concern the player most: his own shop, and what others would buy from him.

namespace {

// ---- The own shop

void offerPremium() {
    const StoreItem item = Store::getItemInfo(ITEM_PREMIUM_SHOP);
    const std::string price = PLATFORM == "IPHONEOS"   ? Store::realMoneyPrice(item)
                              : item.now_usd_price > 0 ? "$" + num(item.now_usd_price)
                                                       : "";
    if (price.size() < 2) return MVMenu::showStatusMessage(tr("STOREITEMNOTAVAILABLE"));
    Market::clearModal();
    MARKET_ACTIVE_MODAL = MVMenu::showConfirmationWindow(tr("MARKETUPGRADEPREMIUMDESC") + MVMenu::EmptyLine +
                                                             tr("MARKETPREMIUMPURCHASEPROMPT1") + " " + price +
                                                             tr("MARKETPREMIUMPURCHASEPROMPT2"),
                                                         [item] { Store::InitUSDPurchase(item); });
}

// Gives where they end.
double addStats(const ElementRef& panel, const MarketShopData::Stats& stats, double y, double room) {
    constexpr double title = 32, row = 16;
    std::vector<std::pair<std::string, std::string>> rows;
    for (const auto& [stat, name] : {std::pair{stats.sales, "MARKETSTATSSALES"_key},
                                     {stats.purchases, "MARKETSTATSPURCHASES"_key},
                                     {stats.total, "MARKETSTATSTOTAL"_key},
                                     {stats.offers, "MARKETSTATSoffers"_key},
                                     {stats.requests, "MARKETSTATSrequests"_key}})
        if (stat && hasText(name))
            rows.emplace_back((stat.count ? num(*stat.count) + " " : "") + tr(name),
                              Market::priceText(stat.qc.value_or(0)));
    if (rows.empty() || title + double(rows.size()) * row > room) return y;
    const double w = panel->size.w - 40;
    MVMenu::spawnTitle(panel, {20, y, w, title}, tr("MARKETSHOPSTATS"), 0.5);
    y += title;
    for (const auto& [text, price] : rows) {
        MVMenu::spawnLabel(panel, {20, y, w * 0.6, row}, text,
                           {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.65});
        MVMenu::spawnLabel(panel, {20 + w * 0.6, y, w * 0.4, row}, price,
                           {.font = FONTS::LMEDIUM, .align = RIGHTMID, .maxscale = 0.65});
        y += row;
    }
    return y;
}
}

void Market::showMainUserShop(const ElementRef& panel, bool hasNewPicture) {
    const std::string& me = MV_MENU_PLAYER_INFO.username;
    const MarketShopData& shop = MARKET_SHOP_DATA[lower(me)];
    const double w = panel->size.w, h = panel->size.h, lowest = std::min(45., h / 8), buttons = 3 * (lowest + gap);
    panel->kill(true);
    MVMenu::addBottomBloodSmudge(panel, 1);
    MVMenu::spawnTitle(panel, {20, gap, w - 40, 40}, shop.title);
    double y = 55;
    if (shop.tier == TIER_REGULAR) {
        const double height = std::min(h / 10, 40.);
        MVMenu::spawnButton(panel, {25, y, w - 50, height}, tr("MARKETUPGRADEPREMIUM"), offerPremium);
        y += height;
    } else if (h >= 500) {
        const ElementRef picture = showShopPicture(panel, {20, y, w - 40, (w - 40) / 2}, me, shop);
        if (hasNewPicture) refreshShopImage(picture, me);
        y += picture->size.h;
    }
    if (shop.tier == TIER_REGULAR || h >= 500) {
        panel->addChild({.pos = {50, y + 15}, .size = {w - 100, 1}, .bgColor = UICOLORWHITE});
        y += 20;
    }
    y = addStats(panel, shop.stats, y, h - y - buttons - gap);
    const double height = math::clamp((h - y - gap) / 3 - gap, lowest, 55);
    MVMenu::spawnButtons(panel, inRows({20, h - 3 * (height + gap), w - 40, 3 * height + 2 * gap}, 3, gap),
                         {{tr("MARKETNEWSALEOFFER"), [] { spawnInventoryItemSelector(); }},
                          {tr("MARKETNEWPURCHASEOFFER"), spawnItemSelectorModal},
                          {tr("MARKETVIEWMYSHOP"), [me] { showUserShop(me); }}});
}

// ---- What others would buy

namespace {

std::string reasonToSell(const MarketOffer& request, const StoreItem& item) {
    const double percent = Market::percentBelowStore(request.price, item);
    if (!item.price || request.price == item.price) return "";
    return percent > 0 ? num(percent) + "% cheaper than in Store" : num(-percent) + "% more expensive than in Store";
}

void fillRow(const ElementRef& row, const MarketOfferRef& request, bool canSell) {
    row->kill(true);
    const double w = row->size.w, h = row->size.h, left = w * 4 / 5 - gap, icon = h - 10;
    const StoreItem item = Store::getItemInfo(request->itemid);
    auto back = MVMenu::spawnRow(row, 0, h);
    back->size.w = left;
    back->addMouseUpHandler([id = item.itemid] { Market::showItemPage(id); });
    Store::showItemIcon(back, {5, 5, icon, icon}, item.itemid);
    const double x = icon + 15, priceWidth = left * 0.3;
    MVMenu::spawnLabel(back, {x, 0, left - x - priceWidth - 5, h}, item.itemname, {.align = LEFTMID, .maxscale = 0.75});
    MVMenu::spawnLabel(back, {left - priceWidth - 5, 0, priceWidth, h}, Market::priceText(request->price),
                       {.font = FONTS::LMEDIUM, .align = RIGHTMID, .maxscale = 0.75});

    const bool isOwn = request->username == MV_MENU_PLAYER_INFO.username, isOpen = request->outcome.empty();
    const auto act = [request, isOwn] {
        isOwn ? Market::spawnModifyPurchaseOfferModal(request)
              : Market::spawnInventoryItemSelector(request->itemid, {}, request);
    };
    auto button = MVMenu::spawnButton(row, {left + 5, 5, w - left - gap, h - 10}, {}, act);
    button->addChild({.shift = {5, 2}})
        ->addAdaptedText(!isOpen ? request->outcome
                         : isOwn ? tr("MARKETMODIFY")
                                 : tr("MARKETSELL"),
                         {.maxscale = 0.75});
    const bool explains = !is_mobile();
    Market::explain(button, explains ? reasonToSell(*request, item) : "", isOpen && (isOwn || canSell), POPUP_ABOVE);
    if (explains)
        MVMenu::displayPopup(back,
                             tr("MARKETOFFERBY") + " " + request->username + "\n^37" + tr("MARKETOFFERPLACEDON") + " " +
                                 request->time,
                             {.side = POPUP_LEFT});
}
}

void Market::displayOffersRecent(const ElementRef& view, const MarketOffers& requests, Shared<double> position) {
    view->kill(true);
    Store::InventoryChanged.listen(view->addChild({}), [=] { // other things can be sold now
        awaitNoModal(view, [=] { displayOffersRecent(view, requests, position); });
    });
    std::set<int> owned;
    for (const MarketItemRef& item : searchItemsInventory()) owned.insert(item->itemid);
    const double height = math::clamp(view->size.h / 10, 45, 55);
    const auto fill = [requests, owned](const ElementRef& row, size_t i) {
        const MarketOfferRef& request = requests[i];
        const auto show = [row = row.get(), request, canSell = owned.contains(request->itemid)] {
            fillRow(row->shared_from_this(), request, canSell);
        };
        show();
        Market::OffersChanged.listen(row, show);
    };
    MVMenu::showList(view, {.title = tr("MARKETRECENTPURCHASEREQUESTS"),
                            .count = requests.size(),
                            .rowHeight = height,
                            .fill = fill,
                            .clickable = false,
                            .firstBarSize = std::max(height, 50.),
                            .secondBarSize = height,
                            .smudge = 2,
                            .position = position});
}
