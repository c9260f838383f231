#include "client/base/helpers.h"
#include "client/base/outside.h"
#include "client/data/downloader.h"
#include "client/data/player.h"
#include "client/data/request.h"
#include "client/market/internal.h"
#include "client/menu/wait.h"
#include "engine/clock.h"
#include "engine/console.h"
#include "engine/network.h"

// The market's home: the own shop, what is sold and wanted most, and a shop that is featured.

namespace {

constexpr double freshFor = 300; // seconds

// ---- The own shop

void readOwnShop(const ElementRef& panel, const std::string& me, const std::string& reply) {
    const MarketShopData shop = Market::parseShopInfo(reply);
    if (shop.title.empty()) return Market::showShopFailure(panel, tr("MARKETERRORLOADINGSHOP"));
    if (Market::keepShop(lower(me), shop)) Market::showMainUserShop(panel);
}
void showOwnShop(const ElementRef& panel) {
    const std::string me = MV_MENU_PLAYER_INFO.username;
    const bool isKnown = MARKET_SHOP_DATA.contains(lower(me));
    panel->kill(true);
    if (isKnown)
        Market::showMainUserShop(panel);
    else {
        MVMenu::addBottomBloodSmudge(panel, 1);
        MVMenu::displayLoadingMark(panel, tr("MARKETLOADINGDATA"));
    }
    const auto fail = [panel, isKnown] {
        if (!isKnown) offerToTryAgain(panel, [panel] { showOwnShop(panel); });
    };
    Request::send({.call = [me] { download_server_info("marketplace" + param("user", me)); },
                   .name = "marketplace_userfetch",
                   .owner = panel,
                   .success = [panel, me](const std::string& reply) { readOwnShop(panel, me, reply); },
                   .refused = [panel](const std::string& why) { Market::showShopFailure(panel, why); },
                   .failure = fail});
}
void addOwnShop(const ElementRef& panel) {
    showOwnShop(panel);
    Market::OwnShopChanged.listen(panel, [panel] { showOwnShop(panel); });
}

// ---- Offers

struct Lists {
    ElementRef popular, recent;
    void show(const MarketOfferLists& offers) const {
        Market::displayOffers(popular, offers.sale, tr("MARKETPOPULARSALEOFFERS"));
        Market::displayOffersRecent(recent, offers.purchase);
    }
    void showLoading() const {
        for (const auto& [list, title] :
             {std::pair{popular, "MARKETPOPULARSALEOFFERS"_key}, {recent, "MARKETRECENTPURCHASEREQUESTS"_key}}) {
            list->kill(true);
            MVMenu::addBottomBloodSmudge(list, 2);
            MVMenu::spawnTitle(list, Area(list, gap, 5).takeTop(45), tr(title));
            MVMenu::displayLoadingMark(list, tr("MARKETLOADINGOFFERS"));
        }
    }
};
// Those that are known are shown at once, and stay until the next visit.
void addOffers(const Lists& lists) {
    if (MARKET_OFFERS_HOME && clock_real() - MARKET_OFFERS_HOME->refreshTime > freshFor) MARKET_OFFERS_HOME.reset();
    const bool areKnown = MARKET_OFFERS_HOME.has_value();
    areKnown ? lists.show(*MARKET_OFFERS_HOME) : lists.showLoading();
    const auto read = [lists, areKnown](const std::string& reply) {
        const MarketOfferLists offers = Market::parseOffersData(reply);
        MARKET_OFFERS_HOME = {offers, clock_real()};
        if (!areKnown) Market::awaitNoModal(lists.popular, [lists, offers] { lists.show(offers); });
    };
    const auto fail = [lists, areKnown](const std::string& error) {
        MVMenu::showStatusMessage(error);
        if (areKnown) return;
        for (const ElementRef& list : {lists.popular, lists.recent})
            offerToTryAgain(list, [lists] { addOffers(lists); });
    };
    Request::send({.call = [] { download_server_info("marketplace&offers"); },
                   .name = "marketplace_offers",
                   .owner = lists.popular,
                   .success = read,
                   .failure = fail});
}

// ---- The featured shop

void showFeatured(const ElementRef& tile) {
    tile->kill(true);
    const std::string user = MARKET_FEATURED_SHOP_DATA ? MARKET_FEATURED_SHOP_DATA->user : "";
    const ElementRef picture = Market::spawnShopImage(tile, Area(tile, gap, gap), user);
    MVMenu::addOuterRounding(picture, tile->animateColor.share(), {gap});
    if (!MARKET_FEATURED_SHOP_DATA) return;
    const auto [title, owner] = inRows({picture, gap, 5}, {43, 24});
    auto box = addPart(picture, Area(picture, 5, 5).takeTop(title.h + owner.h + 5),
                       {.bgColor = {0, 0, 0, 0.6}, .shapeType = ROUNDED, .rounded = 5});
    const auto write = [&](const Area& place, const std::string& text, int font, double scale) {
        const AdaptedTextOptions look{.font = font, .align = RIGHTMID, .maxscale = scale, .shadow = 2};
        return MVMenu::getTextSize(*MVMenu::spawnLabel(picture, place, text, look)).w;
    };
    box->size.w = 10 + std::max(write(title, MARKET_FEATURED_SHOP_DATA->title, FONTS::BIG, MVMenu::headingScale(0.55)),
                                write(owner, tr("WORDBY") + " " + user, FONTS::LMEDIUM, 0.8));
    box->moveTo(-box->size.w - 5);
    tile->activate(true);
    tile->addMouseUpHandler([user] {
        usage_event("marketplace_featured_shop");
        Market::showUserShop(user);
    });
    Downloader::await(
        "store/market/" + user + ".tga",
        [picture, user](bool hasCome) {
            if (hasCome) picture->updateImage(Market::shopImage(user));
        },
        picture);
}
void addFeatured(const ElementRef& tile) {
    showFeatured(tile);
    if (!MARKET_FEATURED_SHOP_DATA) {
        tile->deactivate(true);
        MVMenu::displayLoadingMarkSmall(addPart(tile, {20, 20, 24, 24}), {}, FONTS::MEDIUM, 12);
    }
    const auto read = [tile](const std::string& reply) {
        const MarketFeaturedShop shop = Market::parseFeaturedShop(reply);
        if (!shop.user.empty()) MARKET_FEATURED_SHOP_DATA = shop;
        showFeatured(tile);
    };
    Request::send({.call = [] { download_server_file("marketplace&featured", 0); },
                   .name = "marketplace_featured",
                   .owner = tile,
                   .success = read,
                   .refused = [tile] { showFeatured(tile); },
                   .failure = [] {}});
}
}

void Market::showMain(const ElementRef& view) {
    view->kill(true);
    if (!Store::Inventory) Store::refreshInventory();
    showSearchBar();
    const double left = std::min(view->size.w / 4, 375.), right = std::min((view->size.w - left - 25) / 2, 500.);
    const auto [shop, popular, side] = inColumns({view, 5}, {left, REST, right}, gap);
    const auto [featured, recent] = inRows(side, {std::min(side.h / 3, right / 2 + gap), REST}, gap);
    addOwnShop(MVMenu::addPanel(view, shop));
    addOffers({MVMenu::addPanel(view, popular), MVMenu::addPanel(view, recent)});
    addFeatured(MVMenu::spawnTile(view, featured));
    if (!Store::Ready) // items have no names yet
        Store::CatalogueChanged.listen(view->addChild({}), [view] { awaitNoModal(view, [view] { showMain(view); }); });
}

void Market::openPage(Callback<void()> backAction) {
    MVMenu::clearNavSection();
    MVMenu::showNavigationBar(
        {{.text = tr("NAVBUTTONBACK"), .action = backAction ? backAction : Callback<void()>(MVMenu::leaveSideScreen)}},
        {.customNav = true});
}

bool Market::keepShop(const std::string& key, const MarketShopData& shop) {
    const auto known = MARKET_SHOP_DATA.find(key);
    if (known != MARKET_SHOP_DATA.end() && known->second == shop) return false;
    if (known == MARKET_SHOP_DATA.end() || known->second.imageMD5 != shop.imageMD5) outdateShopImage(key);
    MARKET_SHOP_DATA[key] = shop;
    if (const std::string me = lower(MV_MENU_PLAYER_INFO.username); lower(key) == me) MARKET_SHOP_DATA[me] = shop;
    return true;
}

void Market::load() {
    MVMenu::Sections[MenuSection::MARKET] = {.open = [] { showMain(MVMenu::CurrentSection); },
                                             .owner = MVMenu::Screen::PLAYERS};
    forgetWithPlayer([] { MARKET_OFFERS_HOME.reset(); }); // they tell what he could afford
    Store::Paid.listen([] {                               // maybe for a premium shop
        MARKET_SHOP_DATA.erase(lower(MV_MENU_PLAYER_INFO.username));
        OwnShopChanged.tell();
    });
}
