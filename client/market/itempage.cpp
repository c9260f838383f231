#include "client/base/characters.h"
#include "client/base/helpers.h"
#include "client/data/player.h"
#include "client/data/request.h"
#include "client/market/internal.h"
#include "client/menu/wait.h"
#include "engine/network.h"

// An item: what it is, how much of it is around, and who sells or wants one.

namespace {

constexpr double gap = 10;

struct ItemPage {
    StoreItem item;
    Callback<void()> backAction;
    ElementRef stats, saleBox, requestBox, sales, requests;
};

// ---- The item

// Label, belt and value in one line, in one size.
void showBelt(const ElementRef& line, double qi) {
    const PlayerInfoBelt belt = PlayerInfo::getBeltFromQi(qi);
    const std::string label = tr("BELTRESTRICTION") + ":", value = belt.name() + " (" + numberFormat(qi) + " Qi)";
    const double w = line->size.w, h = line->size.h;
    auto whole = line->addChild({.size = {w - h - 15, h}});
    whole->addAdaptedText(label + " " + value, {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.7});
    const AdaptedTextOptions look{.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = whole->textScale};
    whole->kill();
    const ElementRef name = MVMenu::spawnLabel(line, {0, 0, w, h}, label, look);
    const double x = MVMenu::getTextSize(*name).w + 5;
    line->addChild({.pos = {x, 0}, .size = {h, h}, .bgImage = belt.icon});
    MVMenu::spawnLabel(line, {x + h + 5, 0, w - x - h - 5, h}, value, look);
}

void showItem(const ElementRef& panel, ItemPage& page) {
    constexpr double titleHeight = 45, beltHeight = 24;
    const StoreItem& item = page.item;
    const double w = panel->size.w - 2 * gap, h = panel->size.h, statsHeight = std::min(80., h / 3),
                 room = h - titleHeight - statsHeight - gap, icon = std::min(64., room), x = icon + 2 * gap,
                 textWidth = panel->size.w - x - gap;
    MVMenu::spawnTitle(panel, {gap, 5, w * 0.68, titleHeight - 5}, item.itemname, 0.55, LEFTMID);
    MVMenu::spawnLabel(panel, {gap + w * 0.7, 5, w * 0.3, titleHeight - 5}, item.catname,
                       {.font = FONTS::LMEDIUM, .align = RIGHTMID, .maxscale = 0.65, .col1 = {1, 1, 1, 0.7}});
    Store::showItemIcon(panel, {gap, titleHeight, icon, icon}, item.itemid);
    Rect belt{x, titleHeight, textWidth, beltHeight};
    if (h > 200) {
        auto text = panel->addChild({.pos = {x, titleHeight}, .size = {textWidth, room - beltHeight - 5}});
        text->addAdaptedText(item.description,
                             {.font = FONTS::LMEDIUM, .align = LEFT, .maxscale = 0.65, .minscale = 0.55});
        text->size.h = std::min(text->size.h, MVMenu::getTextSize(*text).h + 1);
        belt.y += std::min(std::max(text->size.h, icon), room - beltHeight - 5) + 5;
        if (belt.y >= titleHeight + icon) belt = {gap, belt.y, w, beltHeight};
    }
    showBelt(panel->addChild({.pos = {belt.x, belt.y}, .size = {belt.w, belt.h}}), item.qi);
    page.stats = panel->addChild({.pos = {gap, -statsHeight - 5}, .size = {w, statsHeight}});
}

void showStats(const ElementRef& view, const MarketItemStats& stats) {
    const double w = view->size.w, h = view->size.h / 3;
    const std::tuple<std::string_view, int, std::string_view> rows[] = {
        {"MARKETITEMSTOTAL"_key, stats.count, "WORDITEMS"_key},
        {"MARKETOWNEDBY"_key, stats.ownedby, "WORDPLAYERS"_key},
        {"MARKETRECENTLYTRADED"_key, stats.traded, "WORDITEMS"_key}};
    const auto write = [&](double scale) { // the labels' smallest one
        double y = 0, smallest = scale;
        view->kill(true);
        for (const auto& [label, count, unit] : rows) {
            const auto name = MVMenu::spawnLabel(view, {0, y, w * 0.6, h}, tr(label) + ":",
                                                 {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = scale});
            MVMenu::spawnLabel(view, {w * 0.6, y, w * 0.4, h}, numberFormat(count) + " " + tr(unit),
                               {.font = FONTS::LMEDIUM, .align = RIGHTMID, .maxscale = scale, .col1 = UICOLORWHITE});
            smallest = std::min(smallest, name->textScale);
            y += h;
        }
        return smallest;
    };
    write(write(0.7));
}

// ---- The best offers

struct BestOffer {
    std::string text, button;
    Callback<void()> action = {};
    std::string hint = {}; // why the button can't be pressed
};
void showBest(const ElementRef& box, const BestOffer& best) {
    box->kill(true);
    const double w = box->size.w - 2 * gap, h = std::min(box->size.h * 0.45, 50.);
    MVMenu::spawnLabel(box, {gap, 5, w, box->size.h - h - gap - 5}, best.text,
                       {.font = FONTS::LMEDIUM, .maxscale = 0.8});
    Market::explain(MVMenu::spawnButton(box, {gap, -h - gap, w, h}, best.button, best.action), best.hint,
                    best.action && best.hint.empty());
}

std::string summaryOf(const MarketOffers& offers, std::string_view some, std::string_view none) {
    if (offers.empty()) return tr("MARKETNOACTIVEOFFERS") + " " + lowerCase(tr(none));
    return num(offers.size()) + " " + tr(some) + " " + Market::priceText(offers[0]->price);
}

void showBestSale(const ItemPage& page, const MarketOffers& sales) {
    const bool lacksQi = page.item.qi > MV_MENU_PLAYER_INFO.data.qi;
    showBest(page.saleBox, {.text = summaryOf(sales, "MARKETSALEOFFERSSTARTINGAT"_key, "MARKETSALEOFFERS"_key),
                            .button = sales.empty() ? tr("MARKETNEWPURCHASEOFFER") : tr("MARKETPURCHASE"),
                            .action = [item = page.item] { Market::spawnPurchaseModalInput(item); },
                            .hint = lacksQi ? tr("MARKETBELTREQUIREMENT") + MVMenu::EmptyLine +
                                                  Market::tinted(tr("MARKETAZIZUEXPLANATION"), "^39")
                                            : ""});
}
void showBestRequest(const ItemPage& page, const MarketOffers& requests) {
    const int id = page.item.itemid;
    showBest(page.requestBox,
             {.text = summaryOf(requests, "MARKETBUYREQUESTSSTARTINGAT"_key, "MARKETPURCHASEREQUESTS"_key),
              .button = requests.empty() ? tr("MARKETNEWSALEOFFER") : tr("MARKETSELL"),
              .action = [id] { Market::spawnInventoryItemSelector(id); },
              .hint = Market::searchItemsInventory(id).empty() ? tr("MARKETINVENTORYEMPTY") : ""});
}

void fill(const ItemPage& page, const std::string& reply) {
    const MarketOfferLists offers = Market::parseOffersData(reply);
    showStats(page.stats, Market::parseItemStats(reply));
    showBestSale(page, offers.sale);
    const auto showRequest = [page, requests = offers.purchase] { showBestRequest(page, requests); };
    showRequest();
    Store::InventoryChanged.listen(page.requestBox, showRequest);
    const OfferListOptions options{
        .itemBackAction = [id = page.item.itemid, back = page.backAction] { Market::showItemPage(id, back); }};
    Market::displayOffers(page.sales, offers.sale, tr("MARKETSALEOFFERS"), options);
    Market::displayOffers(page.requests, offers.purchase, tr("MARKETPURCHASEREQUESTS"), options);
}
}

void Market::showItemPage(int itemid, Callback<void()> backAction) {
    ItemPage page{.item = Store::getItemInfo(itemid), .backAction = backAction};
    if (!page.item.itemid) return;
    openPage(backAction);
    showSearchBar();

    const ElementRef& view = MVMenu::CurrentSection;
    const double w = view->size.w, h = view->size.h, left = std::min(w * 2 / 7, 375.),
                 itemHeight = std::max(h - 280, h * 2 / 5), boxHeight = (h - itemHeight) / 2 - gap,
                 width = (w - left - gap) / 2 - gap;
    const auto addPanel = [&](double x, double y, double width, double height) {
        return view->addChild({.pos = {x, y}, .size = {width, height}, .bgColor = MV_MENU_DEFAULT_BG_COLOR});
    };
    showItem(addPanel(5, 0, left, itemHeight), page);
    page.saleBox = addPanel(5, itemHeight + gap, left, boxHeight);
    page.requestBox = addPanel(5, itemHeight + boxHeight + 2 * gap, left, boxHeight);
    page.sales = addPanel(left + gap + 5, 0, width, h);
    page.requests = addPanel(left + width + 2 * gap + 5, 0, width, h);

    MVMenu::displayLoadingMarkSmall(page.stats, tr("MARKETLOADINGDATA"), FONTS::LMEDIUM, 20, 0.7);
    showBest(page.saleBox, {tr("MARKETLOADINGPRICES"), tr("MARKETPURCHASE")});
    showBest(page.requestBox, {tr("MARKETLOADINGPRICES"), tr("MARKETSELL")});
    for (const ElementRef& list : {page.sales, page.requests})
        MVMenu::displayLoadingMark(list, tr("MARKETLOADINGOFFERS"));
    const auto fail = [page](const std::string& error) {
        MVMenu::showStatusMessage(tr("REQUESTCONNECTIONERROR") + "\n" + error);
        for (const ElementRef& e : {page.stats, page.saleBox, page.requestBox}) e->kill(true);
        for (const ElementRef& list : {page.sales, page.requests})
            offerToTryAgain(list, [id = page.item.itemid, back = page.backAction] { Market::showItemPage(id, back); });
    };
    Request::send({.call = [itemid] { download_market_info("item=" + num(itemid)); },
                   .name = "marketplace_item",
                   .owner = page.stats,
                   .success = [page](const std::string& reply) { fill(page, reply); },
                   .failure = fail});
}
