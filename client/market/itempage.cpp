#include "client/base/characters.h"
#include "client/base/helpers.h"
#include "client/data/player.h"
#include "client/data/request.h"
#include "client/market/internal.h"
#include "client/menu/wait.h"
#include "engine/network.h"

// An item: what it is, how much of it is around, and who sells or wants one.

namespace {

struct ItemPage {
    StoreItem item;
    Callback<void()> backAction;
    ElementRef stats, saleBox, requestBox, sales, requests;
};

// ---- The item

// Label, belt and value in one line, in one size, from where a text begins.
void showBelt(const ElementRef& line, double qi) {
    const PlayerInfoBelt belt = PlayerInfo::getBeltFromQi(qi);
    const std::string label = tr("BELTRESTRICTION") + ":", value = belt.name() + " (" + numberFormat(qi) + " Qi)";
    const double icon = line->size.h, between = 5;
    const ElementRef whole = MVMenu::spawnLabel(line, Area(line, 0, 0, icon + 3 * between, 0), label + " " + value,
                                                {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.7});
    const AdaptedTextOptions look{.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = whole->textScale};
    whole->kill();
    Area rest(line);
    rest.takeStart(MVMenu::getTextSize(*MVMenu::spawnLabel(line, rest, label, look)).w, between);
    addPart(line, rest.takeStart(icon, between), {.bgImage = belt.icon});
    MVMenu::spawnLabel(line, rest, value, look);
}

void showItem(const ElementRef& panel, ItemPage& page) {
    constexpr double titleHeight = 45, beltHeight = 24;
    const StoreItem& item = page.item;
    const auto [title, about, stats] =
        inRows({panel, gap, 5}, {titleHeight - 5, REST, std::min(80., panel->size.h / 3)});
    const double room = about.h - 5, side = std::min(64., room);
    const auto [name, category] = inColumns(title, {0.68 * REST, 0.3 * REST}, 0.02 * title.w);
    const auto [icon, texts] = inColumns(about, {side, REST}, gap);
    MVMenu::spawnTitle(panel, name, item.itemname, 0.55, LEFTMID);
    MVMenu::spawnLabel(panel, category, item.catname,
                       {.font = FONTS::LMEDIUM, .align = RIGHTMID, .maxscale = 0.65, .col1 = {1, 1, 1, 0.7}});
    Store::showItemIcon(panel, {icon.x, icon.y, side, side}, item.itemid);
    Rect belt{texts.x, texts.y, texts.w, beltHeight};
    if (panel->size.h > 200) {
        auto text = addPart(panel, {texts.x, texts.y, texts.w, room - beltHeight - 5});
        text->addAdaptedText(item.description,
                             {.font = FONTS::LMEDIUM, .align = LEFT, .maxscale = 0.65, .minscale = 0.55});
        text->size.h = std::min(text->size.h, MVMenu::getTextSize(*text).h + 1);
        belt.y += std::min(std::max(text->size.h, side), room - beltHeight - 5) + 5;
        if (belt.y >= titleHeight + side) belt = {gap, belt.y, about.w, beltHeight};
    }
    showBelt(addPart(panel, belt), item.qi);
    page.stats = addPart(panel, stats);
}

void showStats(const ElementRef& view, const MarketItemStats& stats) {
    const std::tuple<std::string_view, int, std::string_view, std::string_view> rows[] = {
        {"MARKETITEMSTOTAL"_key, stats.count, "STOREITEM"_key, "WORDITEMS"_key},
        {"MARKETOWNEDBY"_key, stats.ownedby, "WORDPLAYER"_key, "WORDPLAYERS"_key},
        {"MARKETRECENTLYTRADED"_key, stats.traded, "STOREITEM"_key, "WORDITEMS"_key}};
    const auto write = [&](double scale) { // the labels' smallest one
        double smallest = scale;
        view->kill(true);
        for (size_t i = 0; const auto& [label, count, one, many] : rows) {
            const auto [left, right] = inColumns(inRows(view, std::size(rows))[i++], {0.6 * REST, 0.4 * REST});
            const auto name = MVMenu::spawnLabel(view, left, tr(label) + ":",
                                                 {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = scale});
            MVMenu::spawnLabel(view, right, numberFormat(count) + " " + tr(forCount(count, one, many)),
                               {.font = FONTS::LMEDIUM, .align = RIGHTMID, .maxscale = scale, .col1 = UICOLORWHITE});
            smallest = std::min(smallest, name->textScale);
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
    const auto [text, button, margin] = inRows({box, gap, 5}, {REST, std::min(box->size.h * 0.45, 50.), 5});
    MVMenu::spawnLabel(box, text, best.text, {.font = FONTS::LMEDIUM, .maxscale = 0.8});
    Market::explain(MVMenu::spawnButton(box, button, best.button, best.action), best.hint,
                    best.action && best.hint.empty());
}

std::string summaryOf(const MarketOffers& offers, std::string_view some, std::string_view none) {
    if (offers.empty()) return tr("MARKETNOACTIVEOFFERS") + " " + withinLine(tr(none));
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
    MVMenu::OpenAgain = [=] { showItemPage(itemid, backAction); };
    showSearchBar();

    const ElementRef& view = MVMenu::CurrentSection;
    const double w = view->size.w, h = view->size.h;
    const auto [left, sales, requests] = inColumns({view, 5}, {std::min(w * 2 / 7, 375.), REST, REST}, gap);
    const auto [item, sale, request] = inRows(left, {std::max(h - 280, h * 2 / 5), REST, REST}, gap);
    showItem(MVMenu::addPanel(view, item), page);
    page.saleBox = MVMenu::addPanel(view, sale);
    page.requestBox = MVMenu::addPanel(view, request);
    page.sales = MVMenu::addPanel(view, sales);
    page.requests = MVMenu::addPanel(view, requests);

    MVMenu::displayLoadingMarkSmall(page.stats, tr("MARKETLOADINGDATA"), FONTS::LMEDIUM, 20, 0.7);
    showBest(page.saleBox, {tr("MARKETLOADINGPRICES"), tr("MARKETPURCHASE")});
    showBest(page.requestBox, {tr("MARKETLOADINGPRICES"), tr("MARKETSELL")});
    for (const ElementRef& list : {page.sales, page.requests})
        MVMenu::displayLoadingMark(list, tr("MARKETLOADINGOFFERS"));
    const auto tell = [page](const std::string& text) {
        MVMenu::showStatusMessage(text);
        for (const ElementRef& e : {page.stats, page.saleBox, page.requestBox}) e->kill(true);
        for (const ElementRef& list : {page.sales, page.requests})
            offerToTryAgain(list, [id = page.item.itemid, back = page.backAction] { Market::showItemPage(id, back); });
    };
    Request::send({.call = [itemid] { download_market_info("item=" + num(itemid)); },
                   .name = "marketplace_item",
                   .owner = page.stats,
                   .success = [page](const std::string& reply) { fill(page, reply); },
                   .refused = tell,
                   .failure = [tell](const std::string& error) { tell(tr("REQUESTCONNECTIONERROR") + "\n" + error); }});
}
