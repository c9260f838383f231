#include "client/menu/player.h"
#include "client/menu/request.h"
#include "client/store/internal.h"
#include "engine/downloads.h"
#include "engine/network.h"

// Buying an item with the game's own currencies, and what to do with it then.

namespace {

void refreshPossessions() {
    PlayerInfo::refreshBalances();
    download_inventory();
}

bool isInventoryId(std::string_view text) { return !text.empty() && text.find_first_not_of("0123456789") == text.npos; }

struct Question {
    std::string_view before, after; // the item's name
    std::string about(const StoreItem& item) const {
        return StoreInternal::questionAbout(tr(before), item.itemname, tr(after));
    }
};
struct Offer {
    std::string greeting;
    Question unpack, activate;
};
Offer offerToBuyer() {
    return {tr("STOREPURCHASECONGRATULATIONS") + "\n",
            {"STOREPURCHASEWOULDYOULIKETOUNPACK1"_key, "STOREPURCHASEWOULDYOULIKETOUNPACK2"_key},
            {"STOREPURCHASEWOULDYOULIKETOACTIVATE1"_key, "STOREPURCHASEWOULDYOULIKETOACTIVATE2"_key}};
}
// To somebody who didn't know yet what he gets.
Offer offerToReceiver(const StoreItem& item) {
    return {tr("STOREPURCHASECONGRATULATIONSRECEIVED") + " " + item.itemname + "!" + MVMenu::EmptyLine,
            {"STOREDIALOGUNPACKPURCHASE1"_key, "STOREDIALOGUNPACKPURCHASE2"_key},
            {"STOREDIALOGACTIVATEPURCHASE1"_key, "STOREDIALOGACTIVATEPURCHASE2"_key}};
}

void offerUse(const StoreItem& item, const std::string& inventid, const Offer& offer) {
    using namespace StoreInternal;
    if (!item.contents.empty())
        return Store::spawnInventoryUpdateWaiter(
            InventoryActions::Unpack, offer.greeting + offer.unpack.about(item) + "\n" + tr("STOREDIALOGUNPACKINFO"),
            inventid);
    if (!item.ingame)
        return MVMenu::showStatusMessage(tr("STOREYOUHAVEPURCHASEDITEM") + " " + item.itemname + "!\n" +
                                         tr("STOREPURCHASEDITEMPLACEDININVENTORY"));
    if (isIn(Categories::Colors, item.catid))
        Request::queue([color = item.colorid] { check_color_achievement(color); }, "checkColorAchievements");
    Store::spawnInventoryUpdateWaiter(InventoryActions::Activate, offer.greeting + offer.activate.about(item),
                                      inventid);
}

// The item is the player's already, whatever becomes of the question which one it is.
void askWhatWasBought(const std::string& inventid) {
    const ElementRef panel = StoreInternal::spawnCoveringPanel({WIN_W * 3 / 7, 150});
    MVMenu::displayLoadingMark(panel, tr("STORESTEAMPURCHASELOADING"));
    const auto tell = [panel, inventid](std::string_view reply) {
        panel->parent->kill();
        refreshPossessions();
        constexpr std::string_view known = "ITEMID 0;";
        const StoreItem item = reply.starts_with(known) ? Store::getItemInfo(reply.substr(known.size())) : StoreItem();
        if (item.itemid) return offerUse(item, inventid, offerToReceiver(item));
        MVMenu::showStatusMessage(tr("STOREPURCHASEDITEMPLACEDININVENTORY"));
    };
    Request::queue([inventid] { download_server_info("getitemid&invid=" + inventid); },
                   "morvashop_refresh_inventory_itemid", [tell] { tell(get_network_response()); },
                   [tell] { tell({}); });
}
}

ElementRef StoreInternal::spawnCoveringPanel(const UIElementSize& size) {
    return MVMenu::spawnWindow(size, {}, false).view;
}

void Store::buyItem(const StoreItem& item, int mode) {
    const ElementRef panel = StoreInternal::spawnCoveringPanel({WIN_W * 3 / 7, 150});
    MVMenu::displayLoadingMark(panel, tr("STOREPURCHASINGITEM"));
    const auto buy = mode == MODE_QC ? buy_qc : buy_st;
    const double price = mode == MODE_QC ? item.now_qc_price : item.now_usd_price;
    Request::queue([buy, payload = num(item.itemid) + ":" + num(price)] { buy(payload); }, "morvashop_purchase",
                   [panel, item] {
                       panel->parent->kill();
                       showPostPurchaseScreen(item);
                   },
                   [panel] {
                       panel->parent->kill();
                       MVMenu::showStatusMessage(tr("STOREPURCHASESERVERERROR"));
                   });
}

void Store::showPostPurchaseScreen(const StoreItem& item, bool forceRefreshItem) {
    constexpr std::string_view refused = "ERROR 0;", bought = "SUCCESS 0;";
    const std::string reply = get_network_response();
    if (reply.starts_with(refused))
        return MVMenu::showStatusMessage(tr("STOREPURCHASEERROR") + ": " + reply.substr(refused.size()));
    const std::string inventid = reply.starts_with(bought) ? reply.substr(bought.size()) : "";
    if (!isInventoryId(inventid)) return MVMenu::showStatusMessage(tr("STOREPURCHASEERRORUNDEF"));
    if (forceRefreshItem) return askWhatWasBought(inventid);
    refreshPossessions();
    offerUse(item, inventid, offerToBuyer());
}
