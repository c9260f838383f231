#include "client/base/helpers.h"
#include "client/base/outside.h"
#include "client/data/player.h"
#include "client/data/request.h"
#include "client/market/internal.h"
#include "client/menu/wait.h"
#include "engine/console.h"
#include "engine/network.h"

// A player's shop: what it says of itself and all that is offered in it. The own one can be changed.

namespace {

constexpr double margin = 20;

struct ShopPage {
    std::string owner;
    ElementRef info, results, sales, requests; // the third and fourth take the place of the second
    bool isOwn() const { return lower(owner) == lower(MV_MENU_PLAYER_INFO.username); }
};
void fetchShopInfo(const ShopPage& page);
void awaitShopInfo(const ShopPage& page);

// ---- The panel, from its top

// Gives its width.
double addBadge(const ElementRef& header) {
    auto badge = header->addChild({.size = {header->size.w / 2, 24},
                                   .bgColor = MV_MENU_DEFAULT_ORANGE,
                                   .shapeType = ROUNDED,
                                   .rounded = 12,
                                   .uiColor = UICOLORBLACK,
                                   .interactive = true});
    auto text = badge->addChild({.shift = {gap, 0}});
    text->addAdaptedText(tr("MARKETPREMIUMSHOP"), {.font = FONTS::LMEDIUM, .maxscale = 0.6});
    text->size.w = MVMenu::getTextSize(*text).w;
    badge->size.w = text->size.w + 2 * gap;
    badge->moveTo(-badge->size.w - gap, gap);
    MVMenu::displayPopup(badge, tr("MARKETPREMIUMSHOPHINT"), {.side = POPUP_BELOW});
    return badge->size.w;
}

// Badge, title and owner. A long title stands under the badge.
void addHeader(const ElementRef& panel, Area& rest, const ShopPage& page, const MarketShopData& shop) {
    constexpr double line = 35;
    const double badge = shop.tier >= TIER_PREMIUM ? addBadge(panel) : 0;
    const auto write = [&](Area place) {
        return MVMenu::spawnTitle(panel, place.takeTop(line), shop.title, 0.55, LEFTBOT);
    };
    const ElementRef title = write(Area(rest).takeLeft(rest.w - badge));
    if (badge && title->dispstr.size() > 1) {
        title->kill();
        rest.takeTop(29);
        write(rest);
    }
    rest.takeTop(line);
    MVMenu::spawnLabel(panel, rest.takeTop(25), tr("WORDBY") + " " + page.owner,
                       {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.7});
}

void addPresentation(const ElementRef& panel, Area& rest, const ShopPage& page, const MarketShopData& shop,
                     double room) {
    const double height = std::min(rest.w / 2, room);
    rest.takeTop(gap);
    if (shop.tier >= TIER_PREMIUM) return Market::showShopPicture(panel, rest.takeTop(height), page.owner, shop);
    auto text = addPart(panel, Area(rest).takeTop(height).takeLeft(2 * height));
    text->addAdaptedText(shop.description, {.font = FONTS::LMEDIUM, .align = LEFT, .maxscale = 0.8, .minscale = 0.7});
    text->size.h = std::min(height, MVMenu::getTextSize(*text).h + 5);
    rest.takeTop(text->size.h);
}

void addStats(const ElementRef& block, const MarketShopData::Stats& stats) {
    const int known =
        bool(stats.sales) + bool(stats.purchases) + bool(stats.offers) + bool(stats.requests) + bool(stats.total);
    if (!known) return;
    const double h = block->size.h, title = h > 90 ? std::min(h / 3.75, 32.) : 0,
                 row = std::min((h - (title ? 52 : 20)) / std::min(3, known), 20.);
    Area rest(block);
    if (const Area heading = rest.takeTop(title, 5); title)
        MVMenu::spawnTitle(block, heading, tr("MARKETSHOPSTATS"), 0.5, LEFTMID);
    const auto add = [&](const std::string& text) {
        MVMenu::spawnLabel(block, rest.takeTop(row), text, {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.7});
    };
    if (stats.sales.count)
        add(counted(*stats.sales.count, "MARKETFINISHEDSALEFOR"_key, "MARKETFINISHEDSALESFOR"_key) + " " +
            Market::priceText(stats.sales.qc.value_or(0)));
    if (stats.offers.count) add(counted(*stats.offers.count, "MARKETITEMONSALE"_key, "MARKETITEMSONSALE"_key));
    if (stats.requests.count)
        add(tr("MARKETLOOKINGTOBUY") + " " + counted(*stats.requests.count, "STOREITEM"_key, "WORDITEMS"_key));
}

void addOwnButtons(const ElementRef& block, const ShopPage& page) {
    const auto change = [page] {
        Market::showModifyUserShop(MARKET_SHOP_DATA[page.owner], [] { Market::OwnShopChanged.tell(); });
    };
    const double gap = std::min(block->size.h / 15, 10.);
    MVMenu::spawnButtons(block, inRows({block, 0, 0, 0, gap}, 3, gap),
                         {{tr("MARKETNEWSALEOFFER"), [] { Market::spawnInventoryItemSelector(); }},
                          {tr("MARKETNEWPURCHASEOFFER"), Market::spawnItemSelectorModal},
                          {tr("MARKETMODIFYSHOP"), change}});
}

// False while nothing is known of it.
bool showInfo(const ShopPage& page) {
    const auto found = MARKET_SHOP_DATA.find(page.owner);
    if (found == MARKET_SHOP_DATA.end()) return false;
    const MarketShopData shop = found->second;
    const ElementRef& panel = page.info;
    panel->kill(true);
    MVMenu::addBottomBloodSmudge(panel, 1);
    const bool isOwn = page.isOwn();
    const int parts = isOwn ? 3 : 2;
    Area rest(panel, margin, gap, margin, 0);
    addHeader(panel, rest, page, shop);
    const double share = rest.h / parts;
    addPresentation(panel, rest, page, shop, share);
    const double part = std::min(share, rest.h / (parts - 1)), limit = std::min(part - gap, 120.);
    if (isOwn) rest.takeTop(gap);
    addStats(addPart(panel, isOwn ? rest.takeTop(limit - 20) : rest.takeBottom(limit)), shop.stats);
    if (isOwn) addOwnButtons(addPart(panel, {rest.takeBottom(std::min({165., rest.h, part})), -5, 0}), page);
    return true;
}

void fetchShopInfo(const ShopPage& page) {
    const auto read = [page](const std::string& reply) {
        const MarketShopData shop = Market::parseShopInfo(reply);
        if (shop.title.empty()) return Market::showShopFailure(page.info, tr("MARKETERRORLOADINGSHOP"));
        if (Market::keepShop(page.owner, shop)) showInfo(page);
    };
    const auto refuse = [page](const std::string& why) {
        Market::showShopFailure(page.info, tr("MARKETERRORLOADINGSHOP") + ": " + why);
    };
    const auto fail = [page] {
        if (!MARKET_SHOP_DATA.contains(page.owner)) offerToTryAgain(page.info, [page] { awaitShopInfo(page); });
    };
    Request::send({.call = [owner = page.owner] { download_market_info(param("user", owner).substr(1)); },
                   .name = "marketplace_user_shop",
                   .owner = page.info,
                   .success = read,
                   .refused = refuse,
                   .failure = fail});
}
void awaitShopInfo(const ShopPage& page) {
    if (!showInfo(page)) {
        page.info->kill(true);
        MVMenu::displayLoadingMark(page.info, tr("MARKETLOADINGSHOPBY") + " " + page.owner);
    }
    fetchShopInfo(page);
}

void showOffers(const ShopPage& page, const std::string& reply) {
    page.results->kill(true);
    if (reply.empty()) {
        MVMenu::addBottomBloodSmudge(page.results, 2);
        return page.results->addChild({.shift = {margin, margin}})->addAdaptedText(tr("NOTHINGTOSHOW"));
    }
    page.results->hide(true);
    page.sales->show(true);
    page.requests->show(true);
    const MarketOfferLists offers = Market::parseOffersData(reply);
    const OfferListOptions options{.itemBackAction = [owner = page.owner] { Market::showUserShop(owner); },
                                   .linkPage = true};
    Market::displayOffers(page.sales, offers.sale, tr("MARKETSALEOFFERS"), options);
    Market::displayOffers(page.requests, offers.purchase, tr("MARKETPURCHASEREQUESTS"), options);
}
void awaitOffers(const ShopPage& page);
void fetchOffers(const ShopPage& page) {
    const auto show = [page](const std::string& reply) {
        Market::awaitNoModal(page.results->parent, [page, reply] { showOffers(page, reply); });
    };
    const auto fail = [page](const std::string& error) {
        MVMenu::showStatusMessage(error);
        offerToTryAgain(page.results, [page] { awaitOffers(page); });
    };
    Request::send({.call = [page] { download_market_info("search&limit=100" + param("shopuser", page.owner)); },
                   .name = "marketplace_offers",
                   .owner = page.results,
                   .success = show,
                   .failure = fail});
}
void awaitOffers(const ShopPage& page) {
    page.results->kill(true);
    MVMenu::displayLoadingMark(page.results, tr("MARKETLOADINGOFFERS"));
    fetchOffers(page);
}
}

void Market::showShopFailure(const ElementRef& panel, const std::string& text) {
    panel->kill(true);
    MVMenu::addBottomBloodSmudge(panel, 1);
    panel->addChild({.shift = {margin, margin}})->addAdaptedText(text, {.maxscale = 0.8});
}

void Market::showUserShop(const std::string& username, Callback<void()> backAction) {
    usage_event("marketplace_shop");
    openPage(backAction);
    MVMenu::OpenAgain = [=] { showUserShop(username, backAction); };
    showSearchBar(tr("MARKETSEARCHINSHOP"), MarketFilters{.shopuser = username, .limit = 100});

    const ElementRef& view = MVMenu::CurrentSection;
    const auto [info, results] = inColumns({view, 5}, {std::min(view->size.w / 3, 400.), REST}, gap);
    const auto [sales, requests] = inColumns(results, {REST, REST}, gap);
    const ShopPage page{username, MVMenu::addPanel(view, info), MVMenu::addPanel(view, results),
                        MVMenu::addPanel(view, sales), MVMenu::addPanel(view, requests)};
    page.sales->hide(true);
    page.requests->hide(true);
    awaitShopInfo(page);
    awaitOffers(page);
    if (page.isOwn())
        OwnShopChanged.listen(page.info, [page] {
            fetchShopInfo(page);
            fetchOffers(page);
        });
}
