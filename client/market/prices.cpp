#include "client/base/helpers.h"
#include "client/data/player.h"
#include "client/market/internal.h"

// Prices and the market's tax.

namespace {

// Rates are billionths, so that 15 percent are exactly that.
constexpr std::int64_t one = 1'000'000'000;
std::int64_t taxedRate() { return one + std::llround(MARKET_TAX * one); }
int halfUp(std::int64_t value, std::int64_t divisor) { return int((2 * value + divisor) / (2 * divisor)); }
}

bool Market::paysTax() {
    const auto own = MARKET_SHOP_DATA.find(lower(MV_MENU_PLAYER_INFO.username));
    return own == MARKET_SHOP_DATA.end() || own->second.tier == TIER_REGULAR;
}
int Market::buyersPrice(int sellersPrice) { return paysTax() ? halfUp(sellersPrice * taxedRate(), one) : sellersPrice; }
int Market::sellersPrice(int buyersPrice) { return paysTax() ? halfUp(buyersPrice * one, taxedRate()) : buyersPrice; }

std::string Market::priceText(double price) { return numberFormat(price) + " " + tr("WORDQC"); }

double Market::percentBelowStore(int price, const StoreItem& item) {
    return item.price > 0 ? std::floor(10000 * (item.price - price) / item.price) / 100 : 0;
}
