#include "client/base/characters.h"
#include "client/base/guard.h"
#include "client/base/helpers.h"
#include "client/data/player.h"
#include "client/market/internal.h"
#include "engine/platform.h"

// What can be traded: items of the catalogue by their names, and what the player owns.

namespace {

std::vector<std::string> wordsOf(std::string_view query) {
    std::vector<std::string> words = explode(lowerCase(query), " ");
    std::erase(words, "");
    return words;
}
bool isTooShort(const std::vector<std::string>& words) { return countCharacters(table::implode(words, "")) < 2; }

// Each word of a name answers one word of the query.
bool answers(std::string_view text, const std::vector<std::string>& words) {
    std::string name = lowerCase(text);
    for (const std::string& word : words) {
        size_t from = name.find(word), to = from + word.size();
        if (from == name.npos) return false;
        while (from > 0 && Market::isPartOfWord(name[from - 1])) --from;
        while (to < name.size() && Market::isPartOfWord(name[to])) ++to;
        name.erase(from, to - from);
    }
    return true;
}
}

std::vector<StoreItem> Market::searchItemsByString(std::string_view query) {
    return searchItemsAndCategories(query).items;
}
MarketItemSearchResult Market::searchItemsAndCategories(std::string_view query) {
    MarketItemSearchResult found;
    const std::vector<std::string> words = wordsOf(query);
    if (isTooShort(words)) return found;
    for (const auto& [id, item] : Store::Items) {
        if (!item.isTradable()) continue;
        if (answers(item.itemname, words)) found.items.push_back(item);
        if (!found.categories.contains(item.catid) && answers(item.catname, words))
            found.categories[item.catid] = item.catname;
    }
    return found;
}

MarketItemRef Market::sellable(const InventoryItem& owned) {
    auto item = std::make_shared<MarketInventoryItem>();
    static_cast<InventoryItem&>(*item) = owned;
    item->item = Store::getItemInfo(owned.itemid);
    return item;
}
MarketItems Market::searchItemsInventory(std::optional<int> itemid) {
    MarketItems items;
    for (const InventoryItemRef& owned : Store::Inventory.value_or(std::vector<InventoryItemRef>()))
        if (!owned->active && (!itemid || owned->itemid == *itemid))
            if (const MarketItemRef item = sellable(*owned); item->item.isTradable()) items.push_back(item);
    return items;
}

InventoryItem Market::asItem(const MarketOffer& offer) {
    constexpr int unknown = -1;
    return {.inventid = offer.offerid, // by which an offer is changed
            .itemid = offer.itemid,
            .games_played = double(offer.games_played),
            .effectid = offer.effectid,
            .glow_colorid = offer.glow_colorid,
            .voronoi_colorid = unknown,
            .shift_colorid = unknown};
}

void Market::showCapsules(const ElementRef& view, const InventoryItem& item) {
    const double h = std::min(view->size.h, 24.);
    Area rest(view);
    if (item.games_played > 0) {
        std::string games = tr(forCount(item.games_played, "WORDGAME"_key, "WORDGAMES"_key));
        games.replace(0, characterOffset(games, 1), upperCase(characterRange(games, 0, 1)));
        auto capsule = addPart(view, centred(rest, rest.w, h).takeLeft(rest.w / 2),
                               {.bgColor = {0.4, 0.4, 0.4, 1},
                                .shapeType = ROUNDED,
                                .rounded = h / 2,
                                .uiColor = UICOLORWHITE,
                                .interactive = is_mobile()});
        auto label = capsule->addChild({.shift = {10, 0}});
        label->addAdaptedText(num(item.games_played) + " " + games, {.font = FONTS::LMEDIUM, .maxscale = 0.6});
        label->size.w = MVMenu::getTextSize(*label).w;
        capsule->size.w = label->size.w + 20;
        MVMenu::displayPopup(capsule, tr("MARKETGAMESPLAYEDINFO"), {.side = POPUP_ABOVE, .forceManualPosCheck = true});
        rest.takeLeft(capsule->size.w, 5);
    }
    Store::showItemEffectCapsules(item, addPart(view, rest), h);
}

void Market::changePrice(const MarketOfferRef& offer, int price) {
    offer->price = price;
    OffersChanged.tell();
}
void Market::closeOffer(const MarketOfferRef& offer, std::string_view outcome) {
    offer->outcome = outcome;
    OffersChanged.tell();
}
bool Market::isOwn(const MarketOffer& offer) { return lower(offer.username) == lower(MV_MENU_PLAYER_INFO.username); }
