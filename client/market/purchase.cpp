#include "client/base/helpers.h"
#include "client/data/player.h"
#include "client/market/internal.h"
#include "engine/console.h"

// Buying what somebody sells, and asking for what nobody sells cheaply enough.

namespace {

constexpr int highestPrice = 1'000'000;

std::string credits(double price) { return numberFormat(price) + " " + tr("WORDMORVACREDITS"); }
std::string leftAfter(double price) {
    return tr("STOREPURCHASEYOUWILLHAVELEFT1") + " " + Market::priceText(MV_MENU_PLAYER_INFO.data.qc - price);
}

// The window in which a price is named. What the player has already put aside for it counts as his.
struct PriceWindow {
    std::string title;
    int itemid, price = 0, reserved = 0;
    Market::Buttons buttons = {}; // between the first and the last one
    Callback<void(int price)> submit = {};
};

// Nothing for one that can be paid, or that is none yet.
std::string faultOf(int price, int reserved) {
    const int mine = MV_MENU_PLAYER_INFO.data.qc;
    if (price <= std::min(highestPrice, mine + reserved)) return "";
    return price > mine ? tr("MARKETYOURBALANCEERROR") + " " + credits(mine) : tr("MARKETPRICEEXCEEDSMAX");
}

void openPriceWindow(const PriceWindow& o) {
    constexpr double buttonsHeight = 65, fieldHeight = 40, faultHeight = 30;
    const ElementRef view = Market::openModal({WIN_W * 3 / 7, std::max(WIN_H / 4, 290.)}).view;
    const auto [margin, title, middle, hints, buttons] = inRows(view, {gap, 40, REST, 45, buttonsHeight});
    const auto [fieldPlace, faultPlace] =
        inRows(centred(middle, view->size.w - 2 * gap, fieldHeight + faultHeight), {fieldHeight, faultHeight});
    MVMenu::spawnTitle(view, Area(title, gap, 0), o.title);
    const Shared<std::string> text = o.price ? num(o.price) : std::string();
    auto field = MVMenu::spawnTextField2(
        view, fieldPlace, text, tr("MARKETMODALPURCHASEPRICE"),
        {.textAlign = CENTERMID, .textScale = 0.9, .isNumeric = true, .inputType = KEYBOARD_INPUT::NUMBERPAD});
    auto fault = addPart(view, faultPlace, {.uiColor = MV_MENU_DEFAULT_YELLOW});

    const auto price = [text] { return int(math::clamp(numberOr(*text, 0), 0, 2'000'000'000)); };
    Market::Buttons choices = {{tr("BUTTONCANCEL"), Market::clearModal}};
    choices.insert(choices.end(), o.buttons.begin(), o.buttons.end());
    choices.push_back({tr("BUTTONCONTINUE"), [price, submit = o.submit] { submit(price()); }});
    const ElementRef proceed = Market::spawnButtons(view, choices, buttonsHeight).back();
    const auto check = [=, reserved = o.reserved] {
        const std::string wrong = faultOf(price(), reserved);
        fault->addAdaptedText(wrong, {.font = FONTS::LMEDIUM, .maxscale = 0.7});
        proceed->setActive(wrong.empty() && price() > 0, true);
    };
    check();
    field->addInputCallback(check);

    const auto choose = [text, field = field.get(), check](const std::string& price) {
        *text = price;
        field->textfieldindex = int(price.size());
        check();
    };
    Market::showModalPriceSuggestions(addPart(view, hints), Market::getPriceSuggestions(o.itemid),
                                      {.choose = choose, .showNothing = false});
}
}

void Market::spawnPurchaseModal(const MarketOfferRef& offer) {
    const std::string name = Store::getItemInfo(offer->itemid).itemname, azizus = num(offer->dezor);
    const bool asksMore = offer->dezor > 0;
    confirmWaiterModal(
        {.action = MARKET_BUY,
         .message = tr("STOREPURCHASECONFIRM", {name, tr("MARKETPURCHASEFROM"), offer->username}) + questionMark() +
                    "\n" + tr("MARKETYOUWILLBECHARGED") + " " + credits(offer->price) +
                    (asksMore ? " & " + azizus + " " + tr("WORDDARIZAZIZUS") : "") + "." + MVMenu::EmptyLine +
                    leftAfter(offer->price) +
                    (asksMore ? " & " + num(MV_MENU_PLAYER_INFO.data.st - offer->dezor) + " " + tr("WORDST") : "") +
                    " " + tr("STOREPURCHASEYOUWILLHAVELEFT2"),
         .data = table::implode(
             {num(offer->itemid), num(offer->price), azizus, num(offer->userid), num(offer->offerid)}, ":"),
         .about = "offer" + num(offer->offerid),
         .answered =
             [offer](const MarketGatewayReply& reply) {
                 if (reply.is_success) closeOffer(offer, tr("MARKETITEMPURCHASED"));
             },
         .done = tr("STOREYOUHAVEPURCHASEDITEM") + " " + name + "!",
         .show = [](const std::string& text) { MVMenu::showStatusMessage(text, 10); }});
}

void Market::spawnPurchaseModalInput(const StoreItem& item) {
    const auto ask = [id = item.itemid, name = item.itemname](int price) {
        confirmWaiterModal(
            {.action = MARKET_BUY,
             .message = tr("MARKETPURCHASEOFFERCONFIRM", {name, tr("STOREPURCHASEFOR"), credits(price)}) +
                        questionMark() + MVMenu::EmptyLine + leftAfter(price) + " " +
                        tr("MARKETPURCHASEYOUWILLHAVELEFT2"),
             .data = num(id) + ":" + num(price) + ":0:0:0",
             .about = num(id),
             .answered = [](const MarketGatewayReply& reply) {
                 if (reply.is_success) usage_event("marketplace_purchase");
             }});
    };
    openPriceWindow(
        {.title = tr("MARKETNEWPURCHASEOFFER") + ": " + item.itemname, .itemid = item.itemid, .submit = ask});
}

void Market::spawnModifyPurchaseOfferModal(const MarketOfferRef& offer) {
    const std::string name = Store::getItemInfo(offer->itemid).itemname;
    const auto change = [offer, name](int price) {
        if (price == offer->price) return clearModal();
        confirmWaiterModal({.action = MARKET_UPDATE,
                            .message = tr("MARKETCONFIRMUPDATEOFFER", {name, tr("MARKETBUYREQUEST")}) + questionMark() +
                                       MVMenu::EmptyLine + tr("MARKETCONFIRMUPDATEOFFERPRICE") + " " + credits(price) +
                                       "\n" + leftAfter(price - offer->price) + " " + tr("MARKETBUYREQUESTLEFT2"),
                            .data = num(offer->offerid) + ":" + num(price),
                            .about = num(offer->offerid),
                            .answered = [offer, price](const MarketGatewayReply& reply) {
                                if (reply.is_success) changePrice(offer, price);
                            }});
    };
    const auto cancel = [offer, name] {
        confirmWaiterModal({.action = MARKET_CANCEL,
                            .message = tr("MARKETCONFIRMCANCELOFFER", {name, tr("MARKETBUYREQUEST")}) + questionMark(),
                            .data = num(offer->offerid),
                            .about = num(offer->offerid),
                            .answered =
                                [offer](const MarketGatewayReply& reply) {
                                    if (reply.is_success) closeOffer(offer, tr("MARKETOFFERCANCELLED"));
                                },
                            .show = [](const std::string& text) { MVMenu::showStatusMessage(text, 10); }});
    };
    openPriceWindow({.title = tr("MARKETMODIFYINGBUYREQUEST") + ": " + name,
                     .itemid = offer->itemid,
                     .price = offer->price,
                     .reserved = offer->price,
                     .buttons = {{tr("MARKETCANCELOFFER"), cancel}},
                     .submit = change});
}
