#include "client/base/helpers.h"
#include "client/base/outside.h"
#include "client/data/player.h"
#include "client/data/request.h"
#include "client/market/internal.h"
#include "engine/network.h"

// The window in which the player sets what his items shall cost, or changes an offer of his.

namespace {

constexpr double rowHeight = 50, titleHeight = 50, buttonsHeight = 70;
constexpr int mostDigits = 9;

// An item's prices as they are typed. What its seller gets and what the buyer pays follow each other.
struct Prices {
    Shared<std::string> seller = {}, buyer = {};
    ElementRef sellerField = {}, buyerField = {}; // while their row is in view
    std::optional<double> settles = {};           // when the buyer's price is rounded to one that can be had
};
struct Sale {
    MarketItems items, selected;
    MarketSaleOptions options;
    bool paysTax;
    std::vector<Prices> prices = {};               // of the items
    std::map<int, MarketPriceHintsRef> hints = {}; // by item id
    bool tellsOfTax() const { return paysTax && MARKET_TAX > 0; }
};
using SaleRef = std::shared_ptr<Sale>;

int priceIn(const std::string& text) { return wholeNumber(text); }

void write(const Shared<std::string>& text, const ElementRef& field, int price) {
    *text = price ? num(price) : "";
    if (MVMenu::isAlive(field)) field->textfieldindex = int(text->size());
}

void followSeller(const SaleRef& sale, size_t place) {
    Prices& prices = sale->prices[place];
    const int price = sale->items[place]->marketPrice = priceIn(*prices.seller);
    prices.settles.reset();
    if (sale->paysTax) write(prices.buyer, prices.buyerField, Market::buyersPrice(price));
}
void followBuyer(const SaleRef& sale, size_t place) {
    constexpr double pause = 0.8; // earlier it would change what is still being typed
    Prices& prices = sale->prices[place];
    const int price = sale->items[place]->marketPrice = Market::sellersPrice(priceIn(*prices.buyer));
    write(prices.seller, prices.sellerField, price);
    prices.settles = UIElement::clock + pause;
}
void settle(const SaleRef& sale, size_t place) {
    Prices& prices = sale->prices[place];
    if (!prices.settles || (UIElement::clock < *prices.settles && prices.buyerField->keyboard)) return;
    followSeller(sale, place);
}

// ---- Rows

void toggle(const SaleRef& sale, const MarketItemRef& item, const ElementRef& cross) {
    MarketItems& selected = sale->selected;
    const auto found = std::ranges::find(selected, item->inventid, &MarketInventoryItem::inventid);
    const bool isTaken = found != selected.end();
    isTaken ? void(selected.erase(found)) : selected.push_back(item);
    cross->bgColor = isTaken ? MV_MENU_DEFAULT_INACTIVE_COLOR_DARK : MV_MENU_BUTTON.normal;
}

void showItem(const ElementRef& row, const SaleRef& sale, size_t place) {
    constexpr double side = 32, gap = 5;
    const MarketItemRef& item = sale->items[place];
    const bool canBeTaken = !sale->options.offer && !sale->options.noBack,
               hasMore = item->games_played || item->effectid;
    Area rest(row, gap, 0);
    const Area icon = rest.takeLeft(40, 2 * gap), crossPlace = canBeTaken ? rest.takeRight(side, 2 * gap) : Area();
    const auto [name, more, margin] = inRows(rest, {REST, hasMore ? rest.h / 2 - gap : 0, hasMore ? gap : 0});
    Store::showItemIcon(row, centred(icon, icon.w), item->itemid);
    MVMenu::spawnLabel(row, name, item->displayName.empty() ? item->item.itemname : item->displayName,
                       {.align = LEFTMID, .maxscale = 0.85});
    if (hasMore) Market::showCapsules(addPart(row, more), *item);
    if (!canBeTaken) return;
    auto cross = MVMenu::spawnCloseButton(row, centred(crossPlace, side), {});
    cross->addMouseUpHandler([sale, item, c = cross.get()] { toggle(sale, item, c->shared_from_this()); });
    if (!in_array(item, sale->selected)) cross->bgColor = MV_MENU_DEFAULT_INACTIVE_COLOR_DARK;
}

ElementRef addPrice(const ElementRef& half, std::string_view label, const Shared<std::string>& text,
                    Callback<void()> typed) {
    const auto [name, price] = inColumns({half, 10}, {half->size.w * 0.45 - 15, REST}, 5);
    MVMenu::spawnLabel(half, name, std::string(label) + ":",
                       {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.7});
    auto field = MVMenu::spawnTextField2(half, Area(price, 0, 5), text, tr("MARKETPRICEHINT"),
                                         {.fontId = FONTS::LMEDIUM,
                                          .textScale = 0.7,
                                          .isNumeric = true,
                                          .allowNegative = false,
                                          .maxLength = mostDigits,
                                          .inputType = KEYBOARD_INPUT::NUMBERPAD});
    field->addInputCallback(std::move(typed));
    return field;
}
void showPrices(const ElementRef& row, const SaleRef& sale, size_t place) {
    Prices& prices = sale->prices[place];
    const std::vector<Area> parts = inColumns(row, sale->paysTax ? 2 : 1);
    prices.sellerField = addPrice(addPart(row, parts[0]), tr("MARKETOFFERYOUGET"), prices.seller,
                                  [sale, place] { followSeller(sale, place); });
    if (!sale->paysTax) return;
    prices.buyerField = addPrice(addPart(row, parts[1]), tr("MARKETPRICEBUYERPAYS"), prices.buyer,
                                 [sale, place] { followBuyer(sale, place); });
    row->addCustomDisplay([sale, place] { settle(sale, place); });
}

void showHints(const ElementRef& row, const SaleRef& sale, size_t place) {
    const auto choose = [sale, place](const std::string& price) {
        Prices& prices = sale->prices[place];
        if (!sale->paysTax) {
            write(prices.seller, prices.sellerField, priceIn(price));
            return followSeller(sale, place);
        }
        write(prices.buyer, prices.buyerField, priceIn(price));
        followBuyer(sale, place);
        prices.settles = 0;
    };
    Market::showModalPriceSuggestions(row, sale->hints[sale->items[place]->itemid], {.choose = choose});
}

void fillRow(const ElementRef& row, const SaleRef& sale, size_t place) {
    if (sale->tellsOfTax() && place-- == 0) {
        row->uiColor = MV_MENU_DEFAULT_YELLOW;
        MVMenu::spawnLabel(row, Area(row, 10, 2), tr("MARKETSELLPREMIUMPROMO") + " (" + num(MARKET_TAX * 100) + "%)",
                           {.font = FONTS::LMEDIUM, .maxscale = 0.7});
        return;
    }
    constexpr void (*parts[])(const ElementRef&, const SaleRef&, size_t) = {showItem, showPrices, showHints};
    parts[place % 3](row, sale, place / 3);
}

// ---- An own offer

void submitPrice(const MarketOfferRef& offer, const MarketInventoryItem& item) {
    const int price = Market::buyersPrice(item.marketPrice);
    if (price == offer->price) return Market::clearModal();
    Market::confirmWaiterModal({.action = MARKET_UPDATE,
                                .message = tr("MARKETCONFIRMUPDATEOFFER", {item.item.itemname, tr("MARKETSALEOFFER")}) +
                                           questionMark() + MVMenu::EmptyLine + tr("MARKETCONFIRMUPDATEOFFERPRICE") +
                                           " " + numberFormat(price) + " " + tr("WORDMORVACREDITS"),
                                .data = num(offer->offerid) + ":" + num(item.marketPrice),
                                .about = num(offer->offerid),
                                .answered = [offer, price](const MarketGatewayReply& reply) {
                                    if (reply.is_success) Market::changePrice(offer, price);
                                }});
}
void cancel(const MarketOfferRef& offer, const MarketInventoryItem& item) {
    Market::confirmWaiterModal(
        {.action = MARKET_CANCEL,
         .message = tr("MARKETCONFIRMCANCELOFFER", {item.item.itemname, tr("MARKETSALEOFFER")}) + questionMark(),
         .data = num(offer->offerid),
         .about = num(offer->offerid),
         .answered = [offer](const MarketGatewayReply& reply) {
             if (reply.is_success) Market::closeOffer(offer, tr("MARKETOFFERCANCELLED"));
         }});
}

void submit(const SaleRef& sale) {
    if (sale->options.offer) return submitPrice(sale->options.offer, *sale->selected[0]);
    Market::doSellItem(sale->selected, {}, [items = sale->selected, itemid = sale->options.itemid] {
        Market::spawnPriceSetModal(items, {.itemid = itemid});
    });
}

void addButtons(const ElementRef& bar, const SaleRef& sale) {
    const bool leadsBack = !sale->options.offer && !sale->options.noBack;
    Market::Buttons buttons = {{tr("BUTTONCANCEL"), Market::clearModal}};
    if (leadsBack)
        buttons = {{tr("NAVBUTTONBACK"),
                    [sale] { Market::spawnInventoryItemSelector(sale->options.itemid, sale->selected); }}};
    if (sale->options.offer)
        buttons.push_back({tr("MARKETCANCELOFFER"), [sale] { cancel(sale->options.offer, *sale->items[0]); }});
    buttons.push_back({tr("BUTTONSUBMIT"), [sale] { submit(sale); }});
    Market::enableWhile(Market::spawnButtons(bar, buttons, bar->size.h).back(), [sale] {
        return !sale->selected.empty() && std::ranges::all_of(sale->selected, &MarketInventoryItem::marketPrice);
    });
}
}

void Market::spawnPriceSetModal(const MarketItems& selectedItems, const MarketSaleOptions& options) {
    if (selectedItems.empty()) return MVMenu::showStatusMessage(tr("MARKETINVENTORYEMPTY"));
    const auto sale = std::make_shared<Sale>(Sale{selectedItems, selectedItems, options, paysTax()});
    for (const MarketItemRef& item : selectedItems) {
        const std::string price = item->marketPrice ? num(item->marketPrice) : "";
        sale->prices.push_back({price, price.empty() ? "" : num(buyersPrice(item->marketPrice))});
        MarketPriceHintsRef& hints = sale->hints[item->itemid];
        if (!hints) hints = getPriceSuggestions(item->itemid);
    }
    const size_t rows = 3 * selectedItems.size() + sale->tellsOfTax();
    const double height = std::min(double(rows) * rowHeight + titleHeight + buttonsHeight, std::max(WIN_H / 2, 550.));
    const MenuWindow window = openModal({WIN_W * 3 / 7, height});
    const ScrollableList list = MVMenu::showList(
        window.view, {.title = options.offer ? tr("MARKETMODIFYINGSALEOFFER") : tr("MARKETNEWSALEOFFER"),
                      .count = rows,
                      .rowHeight = rowHeight,
                      .fill = [sale](const ElementRef& row, size_t i) { fillRow(row, sale, i); },
                      .clickable = false,
                      .firstBarSize = titleHeight,
                      .secondBarSize = buttonsHeight,
                      .smudge = 0});
    addButtons(list.secondBar, sale);
}

void Market::changeSaleOffer(const MarketOfferRef& offer) {
    const MarketItemRef item = sellable(asItem(*offer));
    item->marketPrice = sellersPrice(offer->price);
    spawnPriceSetModal({item}, {.offer = offer});
}

void Market::showSellInventoryItem(const std::vector<InventoryItemRef>& owned) {
    MarketItems items;
    for (const InventoryItemRef& item : owned) items.push_back(sellable(*item));
    const std::string& me = MV_MENU_PLAYER_INFO.username;
    const auto open = [items] { spawnPriceSetModal(items, {.noBack = true}); };
    if (items.empty() || MARKET_SHOP_DATA.contains(lower(me))) return open();

    const MenuWindow window = openModal({WIN_W / 3, 200}, true);
    window.window->deactivate(true); // a click on it closes it too
    MVMenu::displayLoadingMark(window.view, tr("MARKETLOADINGDATA"));
    const auto refuse = [view = window.view](const std::string& why) {
        view->kill(true);
        view->addChild({.shift = {20, 10}})
            ->addAdaptedText(tr("MARKETERRORLOADINGSHOP") + (why.empty() ? "" : ": " + why), {.maxscale = 0.8});
    };
    const auto read = [me, open, refuse](const std::string& reply) {
        const MarketShopData shop = parseShopInfo(reply);
        if (shop.title.empty()) return refuse("");
        MARKET_SHOP_DATA[lower(me)] = shop;
        open();
    };
    Request::send({.call = [me] { download_server_info("marketplace" + param("user", me)); },
                   .name = "marketplace_userfetch",
                   .owner = MVMenu::MenuMain, // not over the game
                   .ofPlayer = true,
                   .success = read,
                   .refused = refuse});
}
