#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/base/outside.h"
#include "client/data/player.h"
#include "client/store/internal.h"
#include "engine/clock.h"
#include "engine/network.h"

// What the player alone gets off the prices.

namespace {

StoreDiscount offerFromLine(std::string_view text) {
    LineReader line(text);
    line.skip();
    const auto whole = [&] { return wholeNumber(line.next()); };
    const auto upTo = [&](double most) { return math::clamp(numberOr(line.next(), 0), 0, most); };
    const double now = clock_real();
    const StoreDiscount offer{.itemid = whole(),
                              .discount = upTo(100),
                              .discountMax = upTo(1e9),
                              .paymentType = whole(),
                              .expiryTime = now + whole()};
    return line.ok ? offer : StoreDiscount{.expiryTime = now};
}

StoreOffers offersIn(const std::string& reply) {
    StoreOffers offers{.Zudid = reply.starts_with("PRIME")};
    if (const WordLine prime(reply); prime.is("PRIME", 0)) offers.PrimeBonus = numberOr(prime.value, 0);
    if (reply.starts_with("DISCOUNT"))
        for (const std::string_view line : linesOf(reply))
            if (!line.empty()) offers.list.push_back(offerFromLine(line));
    return offers;
}
}

void Store::GetPlayerOffers() {
    Discounts = {};
    const auto take = [](const StoreOffers& offers) {
        Discounts = offers;
        OffersChanged.tell();
    };
    Request::send(
        {.call = [] { download_server_info("store_discounts" + param("username", PlayerInfo::Get().username)); },
         .name = "store_discounts",
         .ofPlayer = true,
         .success = [take](const std::string& reply) { take(offersIn(reply)); },
         .failure = [take] { take({}); }});
}

void StoreInternal::applyDiscount(StoreItem& item, const StoreDiscount& offer, bool forRealMoney) {
    double& price = forRealMoney ? item.now_usd_price : item.now_qc_price;
    const double most = forRealMoney ? offer.discountMax / 100 : offer.discountMax;
    price = std::max(price / 100 * (100 - offer.discount), most > 0 ? price - most : 0);
    item.on_sale = true;
}

void StoreInternal::applyDiscounts(StoreItem& item) {
    const bool isAccount = isIn(Categories::Account, item.catid);
    for (const StoreDiscount& offer : Store::Discounts.list) {
        if (offer.expiryTime <= UIElement::clock + 60 || (offer.itemid && offer.itemid != item.itemid)) continue;
        const bool forRealMoney = isAccount && offer.isForRealMoney();
        if (forRealMoney || offer.paymentType & DISCOUNT_INGAME) applyDiscount(item, offer, forRealMoney);
    }
}

std::optional<int> StoreInternal::reductionOf(double now, double base) {
    if (base <= 0 || now >= base) return {};
    // Prices in dollars aren't exact: 7.5 of 10 may come out a hair below 25.
    const int percent = int(std::floor((base - std::max(now, 0.)) * 100 / base + 1e-6));
    return percent > 0 ? std::optional(percent) : std::nullopt;
}
std::optional<int> StoreInternal::reductionOf(const StoreItem& item) {
    const auto of = [](double now, double base) { return now > 0 ? reductionOf(now, base) : std::nullopt; };
    return std::max(of(item.now_qc_price, item.price), of(item.now_usd_price, item.price_usd));
}
