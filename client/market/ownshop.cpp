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

// None without the room for all of them.
void addStats(const ElementRef& panel, Area& rest, const MarketShopData::Stats& stats, double room) {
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
    if (rows.empty() || title + double(rows.size()) * row > room) return;
    MVMenu::spawnTitle(panel, rest.takeTop(title), tr("MARKETSHOPSTATS"), 0.5);
    for (const auto& [text, price] : rows) {
        const auto [left, right] = inColumns(rest.takeTop(row), {0.6 * REST, 0.4 * REST});
        MVMenu::spawnLabel(panel, left, text, {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.65});
        MVMenu::spawnLabel(panel, right, price, {.font = FONTS::LMEDIUM, .align = RIGHTMID, .maxscale = 0.65});
    }
}
}

void Market::showMainUserShop(const ElementRef& panel) {
    const std::string& me = MV_MENU_PLAYER_INFO.username;
    const MarketShopData& shop = MARKET_SHOP_DATA[lower(me)];
    const double h = panel->size.h, lowest = std::min(45., h / 8);
    panel->kill(true);
    MVMenu::addBottomBloodSmudge(panel, 1);
    Area rest(panel, 20, gap);
    MVMenu::spawnTitle(panel, rest.takeTop(40, 5), shop.title);
    if (shop.tier == TIER_REGULAR) {
        MVMenu::spawnButton(panel, Area(rest.takeTop(std::min(h / 10, 40.)), 5, 0), tr("MARKETUPGRADEPREMIUM"),
                            offerPremium);
    } else if (h >= 500)
        showShopPicture(panel, rest.takeTop(rest.w / 2), me, shop);
    if (shop.tier == TIER_REGULAR || h >= 500)
        addPart(panel, {rest.takeTop(20), 30, 15, 30, 4}, {.bgColor = UICOLORWHITE});
    addStats(panel, rest, shop.stats, rest.h - 3 * (lowest + gap));
    const double height = math::clamp(rest.h / 3 - gap, lowest, 55);
    MVMenu::spawnButtons(panel, inRows(rest.takeBottom(3 * height + 2 * gap), 3, gap),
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
    const double w = row->size.w, h = row->size.h, left = w * 4 / 5 - gap;
    const StoreItem item = Store::getItemInfo(request->itemid);
    auto back = MVMenu::spawnRow(row, 0, h);
    back->size.w = left;
    back->addMouseUpHandler([id = item.itemid] { Market::showItemPage(id); });
    Area name(back, 5, 0);
    const Area icon = name.takeLeft(h - 10, 10), price = name.takeRight(left * 0.3);
    Store::showItemIcon(back, centred(icon, icon.w), item.itemid);
    MVMenu::spawnLabel(back, name, item.itemname, {.align = LEFTMID, .maxscale = 0.75});
    MVMenu::spawnLabel(back, price, Market::priceText(request->price),
                       {.font = FONTS::LMEDIUM, .align = RIGHTMID, .maxscale = 0.75});

    const bool isOwn = request->username == MV_MENU_PLAYER_INFO.username, isOpen = request->outcome.empty();
    const auto act = [request, isOwn] {
        isOwn ? Market::spawnModifyPurchaseOfferModal(request)
              : Market::spawnInventoryItemSelector(request->itemid, {}, request);
    };
    auto button = MVMenu::spawnButton(row, Area(row, 5, 5).takeRight(w - left - gap), {}, act);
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
        row->about = num(request->offerid);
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
