#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/base/outside.h"
#include "client/data/player.h"
#include "client/market/internal.h"

// What the server answers, and what it is asked.

namespace {

// "COUNT 0;12" may stand among the offers.
bool isOffer(std::string_view line) {
    const std::string_view word = WordLine(line).word;
    return !line.starts_with('#') && (word.size() == line.size() || word.find('\t') != word.npos);
}

// Who lacks the qi needs as many Dariz Azizus as the seller takes for it.
bool isAffordable(const MarketOffer& offer) {
    const PlayerInfoData& me = MV_MENU_PLAYER_INFO.data;
    if (offer.offertype != OFFER_SALE) return true;
    if (me.qc < offer.price) return false;
    return me.qi >= Store::getItemInfo(offer.itemid).qi || (offer.dezor > 0 && offer.dezor <= me.st);
}

// Values that are missing at the end are 0 or empty.
MarketOfferRef offerFromLine(std::string_view text) {
    const auto offer = std::make_shared<MarketOffer>();
    LineReader line(text);
    line >> offer->offerid >> offer->offertype >> offer->count >> offer->itemid >> offer->userid >> offer->username >>
        offer->time >> offer->price >> offer->dezor >> offer->games_played >> offer->flameid >> offer->flame_name >>
        offer->flame_body >> offer->effectid >> offer->glow_colorid;
    offer->affordable = isAffordable(*offer);
    return offer;
}

// Whatever shows an offer shares its record, also when a list was asked for again meanwhile.
std::map<int, std::weak_ptr<MarketOffer>> shown; // by their numbers
MarketOfferRef shared(const MarketOfferRef& offer) {
    if (offer->count != 1 || !offer->offerid) return offer; // several together, or unreadable
    std::weak_ptr<MarketOffer>& record = shown[offer->offerid];
    const MarketOfferRef before = record.lock();
    if (!before) {
        record = offer;
        return offer;
    }
    *before = *offer;
    return before;
}

// "<br>", "<br />"
std::string withLineBreaks(std::string_view text) {
    std::string lines;
    for (size_t at; (at = text.find("<br")) != text.npos;) {
        size_t end = at + 3;
        for (const char optional : {' ', '/'}) end += end < text.size() && text[end] == optional;
        const bool isTag = end < text.size() && text[end] == '>';
        lines += text.substr(0, isTag ? at : end);
        if (isTag) lines += '\n';
        text.remove_prefix(end + isTag);
    }
    return lines.append(text);
}

// "12 3400": how many, and for how much together.
MarketShopStat statFrom(std::string_view value) {
    const auto values = valuesOf(value);
    if (values.size() < 2) return {};
    return {wholeNumber(values[0]), wholeNumber(values[1])};
}
}

MarketOfferLists Market::parseOffersData(std::string_view reply) {
    std::erase_if(shown, [](const auto& entry) { return entry.second.expired(); });
    MarketOfferLists lists;
    for (const std::string_view line : linesOf(reply)) {
        if (!isOffer(line)) continue;
        const MarketOfferRef offer = shared(offerFromLine(line));
        if (offer->offertype == OFFER_SALE) lists.sale.push_back(offer);
        if (offer->offertype == OFFER_PURCHASE) lists.purchase.push_back(offer);
    }
    return lists;
}

MarketItemStats Market::parseItemStats(std::string_view reply) {
    MarketItemStats stats;
    for (const std::string_view text : linesOf(reply)) {
        const WordLine line(text);
        if (line.is("COUNT")) stats.count = wholeNumber(line.value);
        if (line.is("OWNED")) stats.ownedby = wholeNumber(line.value);
        if (line.is("TRADED")) {
            stats.traded = wholeNumber(line.value);
            break;
        }
    }
    return stats;
}

MarketPriceInfo Market::parsePriceInfo(std::string_view reply) {
    MarketPriceInfo prices;
    for (const std::string_view text : linesOf(reply)) {
        const WordLine line(text);
        if (line.is("SALE")) prices.lowestSale = line.value;
        if (line.is("PURCHASE")) prices.highestBuy = line.value;
        if (line.is("LASTSEEN")) prices.lastSeen = line.value;
    }
    return prices;
}

MarketGatewayReply Market::parseGatewayResponse(std::string_view reply) {
    const std::optional<bool> isDone = GatewayAnswer(reply).isDone;
    MarketGatewayReply answer{.is_success = isDone == true, .isAnswer = isDone.has_value()};
    const std::pair<std::string_view, std::string&> texts[] = {{"SUCCESS", answer.success},
                                                               {"ERROR", answer.error},
                                                               {"WARNING", answer.warning},
                                                               {"INFO", answer.info},
                                                               {"EXTRA", answer.extra}};
    for (const std::string_view text : linesOf(reply)) {
        const WordLine line(text);
        if (line.is("GATEWAY") && !answer.is_success) answer.error = GatewayAnswer(text).text;
        for (const auto& [word, value] : texts)
            if (line.is(word))
                value = withLineBreaks(line.value);
            else if (text.starts_with(std::string(word) + " ")) // "ERROR Sold out"
                value = withLineBreaks(text);
    }
    return answer;
}

std::string MarketGatewayReply::outcome() const {
    const std::string text = is_success ? inLines(success, error) : error; // a part may have been refused
    return !text.empty() ? text : tr(is_success ? "MARKETDONE"_key : "REQUESTUNKNOWNERROR"_key);
}
std::string MarketGatewayReply::notes(std::string_view separator) const {
    std::string notes;
    for (const auto& [text, color] : {std::pair{warning, "^37"}, {info, "^39"}})
        if (!text.empty()) notes.append(separator).append(Market::tinted(text, color));
    return notes;
}

MarketShopData Market::parseShopInfo(std::string_view reply) {
    MarketShopData shop;
    MarketShopData::Stats& stats = shop.stats;
    for (const std::string_view text : linesOf(reply)) {
        const WordLine line(text);
        if (line.is("TITLE")) shop.title = line.value;
        if (line.is("DESC")) shop.description = line.value;
        if (line.is("TIER")) shop.tier = wholeNumber(line.value);
        if (line.is("IMAGEMD5")) shop.imageMD5 = line.value;
        if (line.is("SALES")) stats.sales = statFrom(line.value);
        if (line.is("PURCHASES")) stats.purchases = statFrom(line.value);
        if (line.is("SALEOFFERS")) stats.offers = statFrom(line.value);
        if (line.is("BUYREQUESTS")) stats.requests = statFrom(line.value);
        if (line.is("MARKETTAX"))
            if (const auto tax = parseNumber(line.value); tax && *tax >= 0 && *tax < 1) MARKET_TAX = *tax;
    }
    const int earned = stats.sales.qc.value_or(0) - stats.purchases.qc.value_or(0);
    if (earned > 0) stats.total.qc = earned;
    return shop;
}

MarketFeaturedShop Market::parseFeaturedShop(std::string_view reply) {
    MarketFeaturedShop shop;
    for (const std::string& text : explode(reply, "\t")) {
        const WordLine entry(text);
        if (entry.is("USER")) shop.user = entry.value;
        if (entry.is("TITLE")) shop.title = entry.value;
        if (entry.is("DESC")) shop.desc = entry.value;
    }
    return shop;
}

std::string Market::tinted(std::string_view text, std::string_view colorCode) {
    std::string result;
    for (size_t i = 0; i < text.size(); ++i) {
        if (isPartOfWord(text[i]) && !(i && isPartOfWord(text[i - 1]))) result += colorCode;
        result += text[i];
    }
    return result;
}

std::string MarketFilters::query() const {
    std::string query = param("search", search);
    const auto add = [&](std::string_view name, const std::optional<std::string>& value) {
        if (value) query += param(name, *value);
    };
    add("minqi", minqi);
    add("maxqi", maxqi);
    add("minprice", minprice);
    add("maxprice", maxprice);
    add("shopuser", shopuser);
    query += "&limit=" + num(limit) + "&order=" + num(order) + "&distinct=" + num(int(distinct));
    return replaced(query, " ", "+").substr(1);
}
