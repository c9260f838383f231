#include "standin/service/market.h"
#include "client/base/helpers.h"
#include "client/market/internal.h"
#include "standin/folder.h"
#include "standin/service/account.h"
#include "standin/service/inventory.h"
#include "standin/service/items.h"
#include "standin/service/server.h"
#include <fstream>
#include <iterator>

namespace {

// An offer's line: the values that the client reads, and after them the item itself as its owner had it.
enum Offered { OFFER_ID, TYPE, COUNT, ITEM, SELLER_ID, SELLER, TIME, PRICE, AZIZUS, OWNED_ITEM = 15 };
constexpr const char *offersFile = "service/market.txt", *me = "1", *shopPicture = "shop";

int whole(std::string_view text) { return wholeNumber(text); }
std::string done(const std::string& text) { return "GATEWAY 0; 0\nSUCCESS 0;" + text; }
std::string refused(const std::string& text) { return "GATEWAY 0; 1\nERROR 0;" + text; }

// What the player's runs have changed, or else what the service begins with.
std::string content(const std::string& kept, const std::string& shipped) {
    if (const auto text = folder::read(kept)) return *text;
    std::ifstream in(launch.game / "service" / shipped);
    return std::string(std::istreambuf_iterator<char>(in), {});
}

std::vector<Line> offers() {
    std::vector<Line> lines;
    for (const std::string& line : explode(content(offersFile, "market.txt"), "\n"))
        if (Line cut = explode(line, "\t"); cut.size() > OWNED_ITEM) lines.push_back(std::move(cut));
    return lines;
}
void keep(const std::vector<Line>& lines) {
    std::string text;
    for (const Line& line : lines) text += table::implode(line, "\t") + "\n";
    folder::write(offersFile, text);
}
std::string written(const std::vector<Line>& lines) {
    std::string text;
    for (const Line& line : lines) text += table::implode({line.begin(), line.begin() + OWNED_ITEM}, "\t") + "\t\n";
    return text;
}

bool isSale(const Line& offer) { return whole(offer[TYPE]) == OFFER_SALE; }
std::vector<Line> sorted(std::vector<Line> lines, Offered by, bool isRising) {
    std::ranges::stable_sort(lines, [&](const Line& a, const Line& b) {
        return isRising ? numberOr(a[by], 0) < numberOr(b[by], 0) : numberOr(b[by], 0) < numberOr(a[by], 0);
    });
    return lines;
}
// Of one item: the cheapest sales and the best requests first.
std::vector<Line> offersOf(const std::string& item) {
    std::vector<Line> sales = sorted(offers(), PRICE, true), requests = sorted(sales, PRICE, false);
    std::erase_if(sales, [&](const Line& offer) { return offer[ITEM] != item || !isSale(offer); });
    std::erase_if(requests, [&](const Line& offer) { return offer[ITEM] != item || isSale(offer); });
    sales.insert(sales.end(), requests.begin(), requests.end());
    return sales;
}

// ---- Questions

std::string ownShopFile() { return "service/accounts/" + lower(account::service.nick) + ".shop.txt"; }
std::string shopOf(const std::string& name) {
    const bool isOwn = lower(name) == lower(account::service.nick);
    std::string shop = isOwn ? folder::read(ownShopFile()).value_or("") : content("", "shops/" + lower(name) + ".txt");
    if (shop.empty()) shop = "TITLE 0;" + name + "'s corner\nTIER 0;0\n";
    int counts[2] = {}, sums[2] = {};
    for (const Line& offer : offers())
        if (lower(offer[SELLER]) == lower(name)) {
            ++counts[!isSale(offer)];
            sums[!isSale(offer)] += whole(offer[PRICE]);
        }
    if (isOwn)
        if (const auto picture = textures::of(shopPicture))
            shop += "IMAGEMD5 0;" + num(std::hash<std::string>()(*picture)) + "\n";
    return shop + "SALEOFFERS 0;" + num(counts[0]) + " " + num(sums[0]) + "\nBUYREQUESTS 0;" + num(counts[1]) + " " +
           num(sums[1]) + "\nMARKETTAX 0;0.1\n";
}

std::string pricesOf(const std::string& item) {
    std::string prices;
    for (const Line& offer : table::reverse(offersOf(item))) // the best one last
        prices += (isSale(offer) ? "SALE 0;" : "PURCHASE 0;") + offer[PRICE] + "\n";
    return prices;
}

std::string search(const std::string& request) {
    const auto value = [&](std::string_view name) { return replaced(server::valueIn(request, name), "+", " "); };
    const auto isBetween = [&](double number, std::string_view least, std::string_view most) {
        return number >= numberOr(value(least), 0) && number <= numberOr(value(most), 1e9);
    };
    const int limit = whole(value("limit")), order = whole(value("order"));
    const std::vector<std::string> words = explode(lower(value("search")), " ");
    std::vector<Line> found;
    int counts[2] = {};
    for (const Line& offer : sorted(offers(), order < 2 ? PRICE : OFFER_ID, order % 2 == 0)) {
        const StoreItem item = Store::getItemInfo(offer[ITEM]);
        const std::string name = lower(item.itemname + " " + item.catname), owner = lower(value("shopuser"));
        if (!std::ranges::all_of(words, [&](const std::string& word) { return name.find(word) != name.npos; }) ||
            !isBetween(item.qi, "minqi", "maxqi") || !isBetween(numberOr(offer[PRICE], 0), "minprice", "maxprice") ||
            (!owner.empty() && lower(offer[SELLER]) != owner))
            continue;
        const auto same = std::ranges::find_if(
            found, [&](const Line& other) { return other[ITEM] == offer[ITEM] && other[TYPE] == offer[TYPE]; });
        if (value("distinct") == "1" && same != found.end())
            (*same)[COUNT] = num(whole((*same)[COUNT]) + 1);
        else if (counts[isSale(offer)]++ < limit)
            found.push_back(offer);
    }
    return written(found);
}

// ---- Actions

Line newOffer(const std::vector<Line>& all, int type, const std::string& item, int price) {
    int last = 0;
    for (const Line& offer : all) last = std::max(last, whole(offer[OFFER_ID]));
    Line offer(OWNED_ITEM, "0");
    offer[OFFER_ID] = num(last + 1);
    offer[TYPE] = num(type);
    offer[COUNT] = "1";
    offer[ITEM] = item;
    offer[SELLER_ID] = me;
    offer[SELLER] = account::service.nick;
    offer[TIME] = getTimeISO().substr(0, 10);
    offer[PRICE] = num(price);
    offer.push_back("");
    return offer;
}

// Nothing, or why it isn't sold.
std::string sellOne(std::vector<Line>& all, const Line& entry) {
    const auto request = std::ranges::find_if(all, [&](const Line& offer) {
        return !isSale(offer) && offer[SELLER_ID] == entry[2] && offer[PRICE] == entry[1];
    });
    if (entry[2] != "0" && request == all.end()) return "The request is gone.";
    const auto item = inventory::take(entry[0]);
    if (!item) return "It is bound to you.";
    if (request != all.end()) {
        account::earn(whole((*request)[PRICE]));
        all.erase(request);
        return "";
    }
    Line offer = newOffer(all, OFFER_SALE, (*item)[ITEMID], Market::buyersPrice(whole(entry[1])));
    constexpr std::pair<int, int> told[] = {{9, GAMES}, {10, FLAME_ID}, {11, FLAME_NAME},
                                            {12, PART}, {13, EFFECTS},  {14, EFFECT_COLORS}};
    for (const auto& [to, from] : told) offer[size_t(to)] = (*item)[size_t(from)];
    offer.insert(offer.begin() + OWNED_ITEM, item->begin(), item->end());
    all.push_back(offer);
    return "";
}
std::string sell(const std::string& data) {
    std::vector<Line> all = offers();
    std::vector<std::string> errors, ids;
    int sold = 0;
    for (const std::string& text : explode(data, ":")) {
        const Line entry = explode(text, ";");
        const std::string error = entry.size() == 3 ? sellOne(all, entry) : "There is no such item.";
        error.empty() ? void(++sold) : errors.push_back(error);
        if (!error.empty()) ids.push_back(entry[0]);
    }
    keep(all);
    const std::string failures =
        errors.empty() ? "" : "\nERROR 0;" + table::implode(errors, "<br>") + "\nEXTRA 0;" + table::implode(ids, ",");
    if (!sold) return "GATEWAY 0; 1" + failures;
    return done(sold == 1 ? "Done!" : num(sold) + " items are on the market.") + failures;
}

void give(const Line& offer) {
    if (offer.size() > OWNED_ITEM + size_t(OWNED_VALUES))
        inventory::give({offer.begin() + OWNED_ITEM, offer.end()});
    else
        inventory::add(whole(offer[ITEM]));
}

// Who names a price gets the cheapest one that is sold for it, and pays no more than that costs.
void meetRequest(Line& order) {
    for (const Line& offer : offersOf(order[0])) {
        if (!isSale(offer) || offer[SELLER_ID] == me || whole(offer[AZIZUS]) || whole(offer[PRICE]) > whole(order[1]))
            continue;
        order[1] = offer[PRICE];
        order[4] = offer[OFFER_ID];
        return;
    }
}

std::string buy(Line order) {
    if (order.size() != 5) return refused("There is no such offer.");
    if (order[4] == "0") meetRequest(order);
    std::vector<Line> all = offers();
    const int price = whole(order[1]), azizus = whole(order[2]);
    const auto offer =
        std::ranges::find_if(all, [&](const Line& o) { return o[OFFER_ID] == order[4] && o[PRICE] == order[1]; });
    if (order[4] != "0" && offer == all.end()) return refused("Somebody was faster than you.");
    if (azizus > account::service.st || !account::pay(&PlayerMasterInfo::qc, price))
        return refused("You can't afford this.");
    account::pay(&PlayerMasterInfo::st, azizus);
    if (order[4] == "0")
        all.push_back(newOffer(all, OFFER_PURCHASE, order[0], price));
    else {
        give(*offer);
        all.erase(offer);
    }
    keep(all);
    return done(order[4] == "0" ? "Everybody can see now what you are looking for." : "It waits in your inventory.");
}

// A new price, or none: then it is withdrawn.
std::string change(const std::string& id, std::optional<int> price) {
    std::vector<Line> all = offers();
    const auto offer =
        std::ranges::find_if(all, [&](const Line& o) { return o[OFFER_ID] == id && o[SELLER_ID] == me; });
    if (offer == all.end()) return refused("It was traded meanwhile.");
    if (isSale(*offer) && !price) give(*offer);
    if (!isSale(*offer)) {
        const int before = whole((*offer)[PRICE]);
        account::earn(before);
        if (!account::pay(&PlayerMasterInfo::qc, price.value_or(0))) {
            account::pay(&PlayerMasterInfo::qc, before);
            return refused("You can't afford this.");
        }
    }
    if (price)
        (*offer)[PRICE] = num(isSale(*offer) ? Market::buyersPrice(*price) : *price);
    else
        all.erase(offer);
    keep(all);
    return done(price ? "The price is changed." : "It is withdrawn.");
}

void keepShop(const MarketShopData& shop) {
    folder::write(ownShopFile(), "TITLE 0;" + shop.title + "\nDESC 0;" + replaced(shop.description, "\n", "\\n") +
                                     "\nTIER 0;" + num(shop.tier) + "\n");
}
MarketShopData ownShop() { return Market::parseShopInfo(shopOf(account::service.nick)); }
std::string saveShop(const std::string& data) {
    const Line texts = explode(data, "{^:}");
    if (texts.size() != 2 || texts[0].empty()) return refused("A shop needs a name.");
    MarketShopData shop = ownShop();
    shop.title = texts[0];
    shop.description = texts[1];
    keepShop(shop);
    return done("Your shop is changed.");
}

std::string act(int action, const std::string& data) {
    const Line values = explode(data, ":");
    switch (action) {
    case MARKET_SELL:
        return sell(data);
    case MARKET_BUY:
        return buy(values);
    case MARKET_UPDATE:
        return change(values[0], whole(values.back()));
    case MARKET_CANCEL:
        return change(data, {});
    default:
        return saveShop(data);
    }
}
}

std::optional<std::string> market::answer(const Call& call) {
    if (account::service.nick.empty()) return {};
    if (call.name == "open_dialog_box" && call.args.size() > 2) {
        const int action = whole(call.args[0]);
        if (action >= MARKET_SELL && action <= MARKET_SAVESHOP) return act(action, call.args[2]);
    }
    if (call.name == "upload_texture_image" && call.args[0] == "marketplace_shop_promo")
        return textures::take(shopPicture, call.args[1], 1024, 512).ends_with(" 0") ? "GATEWAY 0; 0" : "GATEWAY 0; 1 3";
    if (call.name == "download_server_info" && call.args[0].starts_with("marketplace&user="))
        return shopOf(server::valueIn(call.args[0], "user"));
    if (call.name == "download_server_info" && call.args[0] == "marketplace&offers") {
        std::vector<Line> latest = sorted(offers(), OFFER_ID, false);
        latest.resize(std::min<size_t>(latest.size(), 40));
        return written(latest);
    }
    if (call.name != "download_market_info") return {};
    const std::string& request = call.args[0];
    if (request.starts_with("user=")) return shopOf(server::valueIn(request, "user"));
    if (request.starts_with("get_prices=")) return pricesOf(server::valueIn(request, "get_prices"));
    if (request.starts_with("search")) return search(request);
    if (!request.starts_with("item=")) return {};
    const std::string item = server::valueIn(request, "item");
    const int count = 30 + whole(item) * 7 % 900;
    return written(offersOf(item)) + "COUNT 0;" + num(count) + "\nOWNED 0;" + num(count * 2 / 3) + "\nTRADED 0;" +
           num(count / 12);
}
void market::openPremiumShop() {
    MarketShopData shop = ownShop();
    shop.tier = TIER_PREMIUM;
    keepShop(shop);
}
std::optional<std::string> market::picture(std::string_view file) {
    const std::string& nick = account::service.nick;
    return !nick.empty() && file == lower(nick) + ".tga" ? textures::of(shopPicture) : std::nullopt;
}
