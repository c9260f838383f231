#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/base/outside.h"
#include "client/menu/player.h"
#include "client/store/internal.h"
#include "engine/clock.h"
#include "engine/network.h"

// What the player alone gets off the prices.

namespace {

StoreDiscount offerFromLine(std::string_view text) {
    const double now = clock_real();
    LineReader line(text);
    line.skip();
    std::array<double, 5> values;
    for (double& value : values) value = numberOr(line.next(), 0);
    if (!line.ok) return {.expiryTime = now};
    const auto whole = [](double value) { return int(math::clamp(value, 0, 2'000'000'000)); };
    return {whole(values[0]), values[1], values[2], whole(values[3]), now + values[4]};
}

void readOffers(const std::string& reply) {
    StoreOffers& offers = Store::Discounts;
    offers = {.Zudid = false};
    constexpr std::string_view prime = "PRIME";
    if (reply.starts_with(prime)) {
        offers.Zudid = true;
        if (reply.starts_with("PRIME 0;")) offers.PrimeBonus = numberOr(std::string_view(reply).substr(8), 0);
    } else if (reply.starts_with("DISCOUNT"))
        for (const std::string& line : explode(reply, "\n"))
            if (!line.empty()) offers.list.push_back(offerFromLine(line));
}
}

void Store::GetPlayerOffers() {
    const bool hadAny = !std::exchange(Discounts, {}).list.empty();
    Request::queue([] { download_server_info("store_discounts" + param("username", PlayerInfo::Get().username)); },
                   "store_discounts",
                   [hadAny] {
                       readOffers(get_network_response());
                       if (hadAny == Discounts.list.empty())
                           MVMenu::reloadNavigationIfNeeded(); // its tab tells of them
                   });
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
    if (base <= 0) return {};
    // Prices in dollars aren't exact: 7.5 of 10 may come out a hair below 25.
    const int percent = int(std::floor((base - now) * 100 / base + 1e-6));
    return percent > 0 ? std::optional(percent) : std::nullopt;
}
std::optional<int> StoreInternal::reductionOf(const StoreItem& item) {
    const auto of = [](double now, double base) { return now > 0 ? reductionOf(now, base) : std::nullopt; };
    return std::max(of(item.now_qc_price, item.price), of(item.now_usd_price, item.price_usd));
}
