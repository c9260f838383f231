/*
 * Plays the players' market out of text files: one list of offers for everybody, and a small file
 * for each shop. market::answer sorts the calls. Questions only read the list and format it, while
 * actions read it whole, change it in memory and write it back once they have succeeded. Money
 * moves through account and items through inventory, so an action has to keep these two in step
 * with the list. Nothing is cached between calls.
 */
#include "standin/service/market.h"
#include "client/base/helpers.h"
#include "client/market/internal.h"
#include "standin/folder.h"
#include "standin/service/account.h"
#include "standin/service/inventory.h"
#include "standin/service/items.h"
#include "standin/service/server.h"

namespace {

// An offer's line: the values that the client reads, and after them the item itself as its owner had it.
namespace OFFER {
// Columns before OWNED_ITEM are the client's; sellOne fills 9 to 14 from the item. OWNED_ITEM is
// thus both the number of those columns and the place where the item's own line begins.
enum Value { ID, TYPE, COUNT, ITEM, SELLER_ID, SELLER, TIME, PRICE, AZIZUS, OWNED_ITEM = 15 };
}
// `me` is the seller's number in the player's own offers. It keeps him from buying from himself,
// and change lets him touch only offers that bear it.
constexpr const char *offersFile = "service/market.txt", *me = "1", *shopPicture = "shop";

std::string done(const std::string& text) { return "GATEWAY 0; 0\nSUCCESS 0;" + text; }
std::string refused(const std::string& text) { return "GATEWAY 0; 1\nERROR 0;" + text; }

std::vector<Line> offers() { return linesWith(server::kept(offersFile).value_or(""), OFFER::OWNED_ITEM); }
void keepOffers(const std::vector<Line>& offers) { folder::write(offersFile, written(offers)); }
// Works on a copy: the owner's item is cut off behind the client's columns and an empty column
// closes the line. The list that gets written must not go through here, or the items in it would
// be lost.
std::string told(std::vector<Line> offers) {
    for (Line& offer : offers) {
        offer.resize(OFFER::OWNED_ITEM);
        offer.push_back("");
    }
    return written(offers);
}

// Whatever isn't a sale is treated as a request everywhere below.
bool isSale(const Line& offer) { return wholeNumber(offer[OFFER::TYPE]) == OFFER_SALE; }
// Offers with equal values keep their order in both directions, since the falling sort swaps the
// operands instead of reversing the result. A value that isn't a number sorts as 0.
std::vector<Line> sorted(std::vector<Line> lines, OFFER::Value by, bool isRising) {
    std::ranges::stable_sort(lines, [&](const Line& a, const Line& b) {
        return isRising ? numberOr(a[by], 0) < numberOr(b[by], 0) : numberOr(b[by], 0) < numberOr(a[by], 0);
    });
    return lines;
}
// Of one item: the cheapest sales and the best requests first.
std::vector<Line> offersOf(const std::string& item) {
    // Both lists begin with all offers and are thinned out afterwards. Sales at 50 and 30 and
    // requests at 20 and 25 come out as 30, 50, 25, 20.
    std::vector<Line> sales = sorted(offers(), OFFER::PRICE, true), requests = sorted(sales, OFFER::PRICE, false);
    std::erase_if(sales, [&](const Line& offer) { return offer[OFFER::ITEM] != item || !isSale(offer); });
    std::erase_if(requests, [&](const Line& offer) { return offer[OFFER::ITEM] != item || isSale(offer); });
    sales.insert(sales.end(), requests.begin(), requests.end());
    return sales;
}

// ---- Questions

std::string ownShopFile() { return account::file(".shop.txt"); }
// Names are compared without regard to case. The player's own shop lies with his account, those of
// others in the service's folder under the name in lower case.
std::string shopOf(const std::string& name) {
    const bool isOwn = lower(name) == lower(account::service.nick);
    std::string shop = server::kept(isOwn ? ownShopFile() : "service/shops/" + lower(name) + ".txt").value_or("");
    // A seller without a shop file gets a plain shop, so his offers can still be summed up.
    if (shop.empty()) shop = "TITLE 0;" + name + "'s corner\nTIER 0;0\n";
    int counts[2] = {}, sums[2] = {};
    for (const Line& offer : offers())
        if (lower(offer[OFFER::SELLER]) == lower(name)) {
            // Index 0 is for sales and 1 for requests. Sales at 100 and 50 end as "SALEOFFERS 0;2
            // 150".
            ++counts[!isSale(offer)];
            sums[!isSale(offer)] += wholeNumber(offer[OFFER::PRICE]);
        }
    if (isOwn)
        if (const auto picture = textures::of(shopPicture))
            shop += "IMAGEMD5 0;" + num(std::hash<std::string>()(*picture)) + "\n";
    return shop + "SALEOFFERS 0;" + num(counts[0]) + " " + num(sums[0]) + "\nBUYREQUESTS 0;" + num(counts[1]) + " " +
           num(sums[1]) + "\nMARKETTAX 0;0.1\n";
}

std::string pricesOf(const std::string& item) {
    std::string prices;
    // Reversed, the requests come first and rise, then the sales fall: 20, 25, 50, 30 for the
    // example in offersOf.
    for (const Line& offer : table::reverse(offersOf(item))) // the best one last
        prices += (isSale(offer) ? "SALE 0;" : "PURCHASE 0;") + offer[OFFER::PRICE] + "\n";
    return prices;
}

std::string search(const std::string& request) {
    const auto value = [&](std::string_view name) { return replaced(server::valueIn(request, name), "+", " "); };
    // A bound that isn't given as a number leaves its side open: from 0, or up to a billion.
    const auto isBetween = [&](double number, std::string_view least, std::string_view most) {
        return number >= numberOr(value(least), 0) && number <= numberOr(value(most), 1e9);
    };
    // Orders 0 and 1 go by price, higher ones by ID; even ones rise and odd ones fall. So 3 lists
    // the latest offers first.
    const int limit = wholeNumber(value("limit")), order = wholeNumber(value("order"));
    const std::vector<std::string> words = explode(lower(value("search")), " ");
    std::vector<Line> found;
    // The limit holds for sales and requests separately: with 10 there can be ten of each. Here
    // index 1 is for sales.
    int counts[2] = {};
    for (const Line& offer : sorted(offers(), order < 2 ? OFFER::PRICE : OFFER::ID, order % 2 == 0)) {
        const StoreItem item = Store::getItemInfo(offer[OFFER::ITEM]);
        const std::string name = lower(item.itemname + " " + item.catname), owner = lower(value("shopuser"));
        // Each word has to occur somewhere in the item's name or category, in whatever order. An
        // empty word occurs everywhere, so an empty search passes all items.
        if (!std::ranges::all_of(words, [&](const std::string& word) { return name.find(word) != name.npos; }) ||
            !isBetween(item.qi, "minqi", "maxqi") ||
            !isBetween(numberOr(offer[OFFER::PRICE], 0), "minprice", "maxprice") ||
            (!owner.empty() && lower(offer[OFFER::SELLER]) != owner))
            continue;
        // With "distinct" later offers of the same item and type only raise the count of the first
        // one, which the chosen order has put in front. They don't use up the limit.
        const auto same = std::ranges::find_if(found, [&](const Line& other) {
            return other[OFFER::ITEM] == offer[OFFER::ITEM] && other[OFFER::TYPE] == offer[OFFER::TYPE];
        });
        if (value("distinct") == "1" && same != found.end())
            (*same)[OFFER::COUNT] = num(wholeNumber((*same)[OFFER::COUNT]) + 1);
        else if (counts[isSale(offer)]++ < limit)
            found.push_back(offer);
    }
    return told(found);
}

// ---- Actions

Line newOffer(const std::vector<Line>& all, int type, const std::string& item, int price) {
    // One above the highest number in the list: after 4 and 7 comes 8. The list needn't be sorted
    // for this.
    int last = 0;
    for (const Line& offer : all) last = std::max(last, wholeNumber(offer[OFFER::ID]));
    // Starts as zeros, so columns nobody fills are "0" and not empty. That includes AZIZUS, which
    // makes it an offer for the ordinary money alone.
    Line offer(OFFER::OWNED_ITEM, "0");
    offer[OFFER::ID] = num(last + 1);
    offer[OFFER::TYPE] = num(type);
    offer[OFFER::COUNT] = "1";
    offer[OFFER::ITEM] = item;
    offer[OFFER::SELLER_ID] = me;
    offer[OFFER::SELLER] = account::service.nick;
    offer[OFFER::TIME] = dateToday();
    offer[OFFER::PRICE] = num(price);
    offer.push_back("");
    return offer;
}

// Nothing, or why it isn't sold.
std::string sellOne(std::vector<Line>& all, const Line& entry) {
    // An entry is the inventory number, the price and the number of the player whose request is
    // met, or "0" to put the item up for sale.
    const auto request = std::ranges::find_if(all, [&](const Line& offer) {
        return !isSale(offer) && offer[OFFER::SELLER_ID] == entry[2] && offer[OFFER::PRICE] == entry[1];
    });
    // Has to come before the item is taken, so that a request which is gone doesn't cost the
    // player his item.
    if (entry[2] != "0" && request == all.end()) return "The request is gone.";
    const auto item = inventory::take(entry[0]);
    if (!item) return "It is bound to you.";
    // A met request pays what it names and disappears; no new offer arises.
    if (request != all.end()) {
        account::earn(wholeNumber((*request)[OFFER::PRICE]));
        all.erase(request);
        return "";
    }
    // The list holds what a buyer pays, so the price that the seller named is converted first.
    // change does the same.
    Line offer = newOffer(all, OFFER_SALE, (*item)[ITEMID], Market::buyersPrice(wholeNumber(entry[1])));
    constexpr std::pair<int, int> shown[] = {{9, GAMES}, {10, FLAME_ID}, {11, FLAME_NAME},
                                             {12, PART}, {13, EFFECTS},  {14, EFFECT_COLORS}};
    for (const auto& [to, from] : shown) offer[size_t(to)] = (*item)[size_t(from)];
    // Goes in front of the closing empty column, directly behind the client's fifteen, where
    // handOver looks for it.
    offer.insert(offer.begin() + OFFER::OWNED_ITEM, item->begin(), item->end());
    all.push_back(offer);
    return "";
}
// Entries are separated by ":" and their values by ";", as in "12;500;0:13;200;0". All of them
// work on one list that is written at the end, so a later entry sees what an earlier one has
// changed.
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
    keepOffers(all);
    // Part of a sale may fail. With two of three sold the answer is still a success, followed by
    // the reasons and, as EXTRA, the inventory numbers that were left over.
    const std::string failures =
        errors.empty() ? "" : "\nERROR 0;" + table::implode(errors, "<br>") + "\nEXTRA 0;" + table::implode(ids, ",");
    if (!sold) return "GATEWAY 0; 1" + failures;
    return done(sold == 1 ? "Done!" : num(sold) + " items are on the market.") + failures;
}

// An offer that carries the whole item gives back exactly that one, with all its owner did to it.
// A shorter line knows only the store's number, and a new item is made from it.
void handOver(const Line& offer) {
    if (offer.size() > OFFER::OWNED_ITEM + size_t(OWNED_VALUES))
        inventory::give({offer.begin() + OFFER::OWNED_ITEM, offer.end()});
    else
        inventory::add(wholeNumber(offer[OFFER::ITEM]));
}

// Who names a price gets the cheapest one that is sold for it, and pays no more than that costs.
void meetRequest(Line& order) {
    // offersOf lists the cheapest sales first, so the first that passes is the best. Asking at 100
    // with sales at 80 and 90 sets the price to 80 and the offer's number to that sale. If none
    // passes, the number stays "0" and the order becomes a request.
    for (const Line& offer : offersOf(order[0])) {
        if (!isSale(offer) || offer[OFFER::SELLER_ID] == me || wholeNumber(offer[OFFER::AZIZUS]) ||
            wholeNumber(offer[OFFER::PRICE]) > wholeNumber(order[1]))
            continue;
        order[1] = offer[OFFER::PRICE];
        order[4] = offer[OFFER::ID];
        return;
    }
}

std::string buyOffer(Line order) {
    // The values are item, price, azizus, one that isn't read here, and the offer's number.
    if (order.size() != 5) return refused("There is no such offer.");
    if (order[4] == "0") meetRequest(order);
    std::vector<Line> all = offers();
    // Read only after meetRequest, which may have lowered the price.
    const int price = wholeNumber(order[1]), azizus = wholeNumber(order[2]);
    // The price must match as well: if the seller has changed it since the client saw the offer,
    // the player doesn't pay a sum he never agreed to.
    const auto offer = std::ranges::find_if(
        all, [&](const Line& o) { return o[OFFER::ID] == order[4] && o[OFFER::PRICE] == order[1]; });
    if (order[4] != "0" && offer == all.end()) return refused("Somebody was faster than you.");
    // The azizus are only compared at first, as paying the price already takes money. If either
    // sum is short, nothing has been taken.
    if (azizus > account::service.st || !account::pay(&PlayerMasterInfo::qc, price))
        return refused("You can't afford this.");
    account::pay(&PlayerMasterInfo::st, azizus);
    // A request is paid when it is made. The money stays with it until somebody sells to it or
    // change gives it back.
    if (order[4] == "0")
        all.push_back(newOffer(all, OFFER_PURCHASE, order[0], price));
    else {
        // The item has to be handed over before the erase, which ends the iterator's life.
        handOver(*offer);
        all.erase(offer);
    }
    keepOffers(all);
    return done(order[4] == "0" ? "Everybody can see now what you are looking for." : "It waits in your inventory.");
}

// A new price, or none: then it is withdrawn.
std::string change(const std::string& id, std::optional<int> price) {
    std::vector<Line> all = offers();
    const auto offer =
        std::ranges::find_if(all, [&](const Line& o) { return o[OFFER::ID] == id && o[OFFER::SELLER_ID] == me; });
    if (offer == all.end()) return refused("It was traded meanwhile.");
    // Only a withdrawn sale returns the item; at a new price it stays with the offer.
    if (isSale(*offer) && !price) handOver(*offer);
    if (!isSale(*offer)) {
        // The old price is given back before the new one is paid, so only the difference has to be
        // at hand. Raising 100 to 150 with 30 left fails, as 130 isn't enough; then the 100 are
        // taken again, and both money and list are as before. Withdrawing pays 0.
        const int before = wholeNumber((*offer)[OFFER::PRICE]);
        account::earn(before);
        if (!account::pay(&PlayerMasterInfo::qc, price.value_or(0))) {
            account::pay(&PlayerMasterInfo::qc, before);
            return refused("You can't afford this.");
        }
    }
    if (price)
        (*offer)[OFFER::PRICE] = num(isSale(*offer) ? Market::buyersPrice(*price) : *price);
    else
        all.erase(offer);
    keepOffers(all);
    return done(price ? "The price is changed." : "It is withdrawn.");
}

void keepShop(const MarketShopData& shop) {
    // Line breaks in the description are written as a backslash and an "n", because each line of
    // the file is a field of its own.
    folder::write(ownShopFile(), "TITLE 0;" + shop.title + "\nDESC 0;" + replaced(shop.description, "\n", "\\n") +
                                     "\nTIER 0;" + num(shop.tier) + "\n");
}
MarketShopData ownShop() { return Market::parseShopInfo(shopOf(account::service.nick)); }
std::string saveShop(const std::string& data) {
    const Line texts = explode(data, "{^:}");
    if (texts.size() != 2 || texts[0].empty()) return refused("A shop needs a name.");
    // Read first and then changed, so the tier survives a new name or description.
    MarketShopData shop = ownShop();
    shop.title = texts[0];
    shop.description = texts[1];
    keepShop(shop);
    return done("Your shop is changed.");
}

std::string trade(int action, const std::string& data) {
    const Line values = explode(data, ":");
    switch (action) {
    case MARKET_SELL:
        // Gets the undivided text, since sell splits it at ":" itself.
        return sell(data);
    case MARKET_BUY:
        return buyOffer(values);
    case MARKET_UPDATE:
        return change(values[0], wholeNumber(values.back()));
    case MARKET_CANCEL:
        return change(data, {});
    default:
        return saveShop(data);
    }
}
}

// An empty result means that the call isn't the market's. Without a nick nobody is logged in, and
// nothing is answered.
std::optional<std::string> market::answer(const Call& call) {
    if (account::service.nick.empty()) return {};
    if (call.name == "open_dialog_box" && call.args.size() > 2) {
        // Other dialog actions fall through to the end and stay unanswered here.
        const int action = wholeNumber(call.args[0]);
        if (action >= MARKET_SELL && action <= MARKET_SAVESHOP) return trade(action, call.args[2]);
    }
    if (call.name == "upload_texture_image" && call.args[0] == "marketplace_shop_promo")
        return textures::take(shopPicture, call.args[1], 1024, 512).ends_with(" 0") ? "GATEWAY 0; 0" : "GATEWAY 0; 1 3";
    if (call.name == "download_server_info" && call.args[0].starts_with("marketplace&user="))
        return shopOf(server::valueIn(call.args[0], "user"));
    if (call.name == "download_server_info" && call.args[0] == "marketplace&offers") {
        std::vector<Line> latest = sorted(offers(), OFFER::ID, false);
        // The smaller of both sizes: a plain resize to 40 would fill a short list up with empty
        // lines.
        latest.resize(std::min<size_t>(latest.size(), 40));
        return told(latest);
    }
    if (call.name != "download_market_info") return {};
    const std::string& request = call.args[0];
    if (request.starts_with("user=")) return shopOf(server::valueIn(request, "user"));
    if (request.starts_with("get_prices=")) return pricesOf(server::valueIn(request, "get_prices"));
    if (request.starts_with("search")) return search(request);
    if (!request.starts_with("item=")) return {};
    const std::string item = server::valueIn(request, "item");
    // There are no real figures, so they are derived from the item's number and stay the same for
    // each question. Item 10 gives 30 + 70 = 100, of which 66 are owned and 8 traded. The count
    // lies between 30 and 929 for numbers from 0 up.
    const int count = 30 + wholeNumber(item) * 7 % 900;
    return told(offersOf(item)) + "COUNT 0;" + num(count) + "\nOWNED 0;" + num(count * 2 / 3) + "\nTRADED 0;" +
           num(count / 12);
}
void market::openPremiumShop() {
    MarketShopData shop = ownShop();
    shop.tier = TIER_PREMIUM;
    keepShop(shop);
}
std::optional<std::string> market::picture(std::string_view file) {
    const std::string& nick = account::service.nick;
    // Only the player's own picture is known here, under his nick in lower case; other names give
    // nothing.
    return !nick.empty() && file == lower(nick) + ".tga" ? textures::of(shopPicture) : std::nullopt;
}
