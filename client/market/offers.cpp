#include "client/base/helpers.h"
#include "client/data/player.h"
#include "client/market/internal.h"

// Lists of offers. Each offer takes several lines, all of one height: what it is and whose, what it costs, and a
// button.

namespace {

constexpr double narrow = 5, readable = 0.65;
constexpr Color faint{1, 1, 1, 0.7};

enum Part { SUMMARY, HEAD, CAPSULES, PRICE, BUTTON };
struct Line {
    MarketOfferRef offer;
    Part part;
};

double lineHeight() { return math::clamp(WIN_H / 17, 60, 82); }
double iconWidth(const ElementRef& line) { return line->size.h + narrow; }
Area iconPlace(const ElementRef& line) { return centred(Area(line).takeLeft(line->size.h), line->size.h - 2 * narrow); }

std::string nameOf(const MarketOffer& offer) {
    const std::string name = Store::getItemInfo(offer.itemid).itemname;
    if (!offer.flameid) return name;
    return offer.flame_body + " " + name + ": " + offer.flame_name + " (" + tr("STOREFLAMEID") + " " +
           num(offer.flameid) + ")";
}

// ---- What it is, and whose

// Whether the name takes the whole height.
bool showNames(const ElementRef& line, const MarketOfferRef& offer, const OfferListOptions& options) {
    const double upper = 0.6 * line->size.h;
    Area whole(line, iconWidth(line), 0, 2 * narrow, 0);
    const ElementRef by = Market::spawnLink(
        line, Area(whole).takeRight(line->size.w / 2 - 2 * narrow).takeTop(upper), tr("WORDBY") + " " + offer->username,
        [name = offer->username, back = options.itemBackAction] { Market::showUserShop(name, back); },
        {.font = FONTS::LMEDIUM, .align = RIGHTMID, .maxscale = 0.7});
    const std::string name = nameOf(*offer);
    whole.takeRight(by->size.w, 2 * narrow);
    const auto show = [&](const Rect& rect) {
        const AdaptedTextOptions look{.align = LEFTMID, .maxscale = 0.85};
        if (!options.linkPage) return MVMenu::spawnLabel(line, rect, name, look);
        const auto open = [id = offer->itemid, back = options.itemBackAction] { Market::showItemPage(id, back); };
        return Market::spawnLink(line, rect, name, open, look);
    };
    const ElementRef label = show(Area(whole).takeTop(upper));
    const bool isLong = label->textScale < readable;
    if (isLong) {
        label->kill();
        show(whole);
    }
    return isLong;
}

void addCapsules(const ElementRef& line, const MarketOffer& offer, const Area& place) {
    Market::showCapsules(addPart(line, {place, iconWidth(line), 0, narrow, 0}), Market::asItem(offer));
}

// ---- What it costs

void showPrice(const ElementRef& line, const MarketOffer& offer) {
    const auto [upper, lower] = inRows(line, {REST, REST});
    const std::string price = Market::priceText(offer.price);
    if (offer.offertype != OFFER_SALE || !Market::paysTax()) return line->addAdaptedText(price, {.maxscale = 0.85});
    MVMenu::spawnLabel(line, upper, price, {.align = CENTERBOT, .maxscale = 0.85});
    MVMenu::spawnLabel(line, lower,
                       tr("MARKETOFFERYOUGET") + " " + Market::priceText(Market::sellersPrice(offer.price)),
                       {.font = FONTS::LMEDIUM, .align = CENTER, .maxscale = 0.7});
}

// Against the store's price.
std::string comparisonOf(const MarketOffer& offer, const StoreItem& item) {
    if (!item.price && !item.price_usd) return "";
    const double percent = Market::percentBelowStore(offer.price, item);
    std::string text = percent > 0   ? num(percent) + "% " + tr("MARKETCHEAPERTHANSTORE") + "\n"
                       : percent < 0 ? num(-percent) + "% " + tr("MARKETMOREEXPENSIVETHANSTORE") + "\n"
                                     : "";
    text += tr("MARKETSTOREPRICE") + ": ";
    if (item.price) text += Market::priceText(item.price);
    if (item.price && item.price_usd) text += " | ";
    if (item.price_usd) text += num(item.price_usd) + " " + tr("WORDST");
    return text;
}
// What the player lacks, or pays instead.
std::string requirementsOf(const MarketOffer& offer, const StoreItem& item) {
    constexpr std::string_view unmet = "^71", fine = "^39";
    const PlayerInfoData& me = MV_MENU_PLAYER_INFO.data;
    if (offer.offertype != OFFER_SALE) return "";
    std::string text;
    if (me.qi < item.qi)
        text = !offer.dezor          ? Market::tinted(tr("MARKETBELTREQUIREMENT"), unmet)
               : me.st < offer.dezor ? Market::tinted(tr("MARKETBELTAZIZUREQUIREMENT"), unmet)
                                     : Market::tinted(tr("MARKETAZIZUEXPLANATION"), fine);
    if (me.qc < offer.price && !Market::isOwn(offer))
        text = Market::tinted(tr("MARKETINSUFFICIENTFUNDS"), unmet) + "\n" + text;
    return text;
}

struct Action {
    std::string text;
    Callback<void()> run;
    bool isPossible = true;
};
Action actionOf(const MarketOfferRef& offer) {
    const bool isSale = offer->offertype == OFFER_SALE;
    if (!offer->outcome.empty()) return {offer->outcome, {}, false};
    if (Market::isOwn(*offer))
        return {tr("MARKETMODIFYOFFER"), [offer, isSale] {
                    isSale ? Market::changeSaleOffer(offer) : Market::spawnModifyPurchaseOfferModal(offer);
                }};
    const std::string price = " " + Market::priceText(offer->price);
    if (!isSale)
        return {tr("MARKETSELLFOR") + price, [offer] { Market::spawnInventoryItemSelector(offer->itemid, {}, offer); }};
    const std::string more = offer->dezor ? " ^39+ " + num(offer->dezor) + " " + tr("WORDST") : "";
    return {tr("STOREBUYFOR") + price + more, [offer] { Market::spawnPurchaseModal(offer); }, offer->affordable};
}

void showButton(const ElementRef& line, const MarketOfferRef& offer) {
    const auto [text, run, isPossible] = actionOf(offer);
    const StoreItem item = Store::getItemInfo(offer->itemid);
    std::string info = requirementsOf(*offer, item);
    const std::string comparison = comparisonOf(*offer, item);
    if (!info.empty() && !comparison.empty()) info += MVMenu::EmptyLine;
    auto button = MVMenu::spawnButton(line, Area(line, 2 * narrow, narrow, 2 * narrow, 2 * narrow), {}, run,
                                      MV_MENU_BUTTON_TRANS);
    button->addChild({.shift = {10, 3}})->addAdaptedText(text, {.maxscale = 0.85});
    Market::explain(button, info + comparison, isPossible);
}

// ---- Lines

// The lines of an offer make a card.
ElementRef addCard(const ElementRef& line, Part part) {
    const double top = part == HEAD || part == SUMMARY ? narrow : 0,
                 bottom = part == BUTTON || part == SUMMARY ? narrow : 0;
    return addPart(line, {line, narrow, top, narrow, bottom},
                   {.bgColor = MV_MENU_DEFAULT_DARKER_COLOR,
                    .hoverColor = MV_MENU_DEFAULT_DARKEST_COLOR,
                    .pressedColor = MV_MENU_DEFAULT_LIGHTER_COLOR,
                    .shapeType = ROUNDED,
                    .rounded = {top, bottom},
                    .interactive = part == SUMMARY,
                    .clickThrough = true, // a drag scrolls the list
                    .hoverThrough = true});
}
void fillLine(const ElementRef& row, const Line& of, const OfferListOptions& options) {
    row->kill(true);
    const MarketOfferRef& offer = of.offer;
    const ElementRef line = addCard(row, of.part);
    const double h = line->size.h;
    switch (of.part) {
    case HEAD:
        Store::showItemIcon(line, iconPlace(line), offer->itemid);
        if (!showNames(line, offer, options)) addCapsules(line, *offer, {line, 0, 0.6 * h, 0, narrow});
        break;
    case CAPSULES:
        addCapsules(line, *offer, centred(line, line->size.w, 0.4 * h));
        break;
    case PRICE:
        showPrice(line, *offer);
        break;
    default:
        showButton(line, offer);
    }
}

void fillSummary(const ElementRef& line, const MarketOffer& offer, const OfferListOptions& options) {
    const StoreItem item = Store::getItemInfo(offer.itemid);
    const ElementRef row = addCard(line, SUMMARY);
    const double w = row->size.w, h = row->size.h;
    const auto [icon, about, price] =
        inColumns({row, narrow, 0, 2 * narrow, 0}, {h - narrow, REST, 0.4 * w - 2 * narrow}, narrow);
    const auto [name, category] = inRows(about, {0.6 * about.h, 0.35 * about.h});
    Store::showItemIcon(row, iconPlace(row), offer.itemid);
    MVMenu::spawnLabel(row, name, item.itemname, {.align = LEFTMID, .maxscale = 0.85});
    const AdaptedTextOptions small{.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.65, .col1 = faint};
    MVMenu::spawnLabel(row, category, item.catname, small);
    if (offer.count > 0) {
        const auto [label, value] = inRows(price, {0.4 * price.h, 0.55 * price.h});
        MVMenu::spawnLabel(row, label, tr("MARKETPRICESTARTINGAT"),
                           {.font = FONTS::LMEDIUM, .align = RIGHTMID, .maxscale = 0.65, .col1 = faint});
        MVMenu::spawnLabel(row, value, Market::priceText(offer.price), {.align = RIGHTMID, .maxscale = 0.85});
    } else
        MVMenu::spawnLabel(row, price, tr("MARKETNOACTIVEOFFERS") + " " + tr("MARKETOFFERS"),
                           {.font = FONTS::LMEDIUM, .align = RIGHTMID, .maxscale = 0.7});
    row->addMouseUpHandler([id = offer.itemid, back = options.itemBackAction] { Market::showItemPage(id, back); });
}

// Whether an offer needs another line is seen by writing its name.
std::vector<Line> linesOf(const MarketOffers& offers, const ElementRef& view, const OfferListOptions& options) {
    constexpr double scrollBar = 20;
    std::vector<Line> lines;
    for (const MarketOfferRef& offer : offers) {
        if (offer->count != 1) {
            lines.push_back({offer, SUMMARY});
            continue;
        }
        lines.push_back({offer, HEAD});
        if (offer->games_played > 0 || offer->effectid > 0) {
            const auto trial = view->addChild({.size = {view->size.w - scrollBar, lineHeight()}});
            if (showNames(addCard(trial, HEAD), offer, options)) lines.push_back({offer, CAPSULES});
            trial->kill();
        }
        if (Market::isOwn(*offer)) lines.push_back({offer, PRICE});
        lines.push_back({offer, BUTTON});
    }
    return lines;
}
}

void Market::displayOffers(const ElementRef& view, const MarketOffers& offers, const std::string& title,
                           const OfferListOptions& options) {
    view->kill(true);
    const double height = lineHeight();
    const std::vector<Line> lines = linesOf(offers, view, options);
    const auto fill = [lines, options](const ElementRef& row, size_t i) {
        const Line& line = lines[i];
        if (line.part == SUMMARY) return fillSummary(row, *line.offer, options);
        fillLine(row, line, options);
        if (line.part >= PRICE) Market::OffersChanged.listen(row, [=] { fillLine(row, line, options); });
    };
    MVMenu::showList(view, {.title = title,
                            .emptyText = tr("NOTHINGTOSHOW"),
                            .count = lines.size(),
                            .rowHeight = height,
                            .fill = fill,
                            .clickable = false,
                            .firstBarSize = height});
}
