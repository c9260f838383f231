#include "client/base/lines.h"
#include "client/data/player.h"
#include "client/data/request.h"
#include "client/store/internal.h"
#include "engine/network.h"

// Buying an item with the game's own currencies, and what to do with it then.

namespace {

struct Question {
    std::string_view before, after; // the item's name
    std::string about(const StoreItem& item) const {
        return StoreInternal::questionAbout(tr(before), item.itemname, tr(after));
    }
};
struct PurchaseOffer {
    std::string greeting;
    Question unpack, activate;
};
PurchaseOffer offerToBuyer() {
    return {tr("STOREPURCHASECONGRATULATIONS") + "\n",
            {"STOREPURCHASEWOULDYOULIKETOUNPACK1"_key, "STOREPURCHASEWOULDYOULIKETOUNPACK2"_key},
            {"STOREPURCHASEWOULDYOULIKETOACTIVATE1"_key, "STOREPURCHASEWOULDYOULIKETOACTIVATE2"_key}};
}
// To somebody who didn't know yet what he gets.
PurchaseOffer offerToReceiver(const StoreItem& item) {
    return {tr("STOREPURCHASECONGRATULATIONSRECEIVED") + " " + item.itemname + "!" + MVMenu::EmptyLine,
            {"STOREDIALOGUNPACKPURCHASE1"_key, "STOREDIALOGUNPACKPURCHASE2"_key},
            {"STOREDIALOGACTIVATEPURCHASE1"_key, "STOREDIALOGACTIVATEPURCHASE2"_key}};
}

void offerUse(const StoreItem& item, int inventid, const PurchaseOffer& offer) {
    using namespace StoreInternal;
    if (inventid && !item.contents.empty())
        return Store::spawnInventoryUpdateWaiter(
            InventoryActions::Unpack, offer.greeting + offer.unpack.about(item) + "\n" + tr("STOREDIALOGUNPACKINFO"),
            num(inventid));
    if (!inventid || !item.ingame)
        return MVMenu::showStatusMessage(tr("STOREYOUHAVEPURCHASEDITEM") + " " + item.itemname + "!\n" +
                                         tr("STOREPURCHASEDITEMPLACEDININVENTORY"));
    if (isIn(Categories::Colors, item.catid))
        Request::queue([color = item.colorid] { check_color_achievement(color); }, "checkColorAchievements");
    Store::spawnInventoryUpdateWaiter(InventoryActions::Activate, offer.greeting + offer.activate.about(item),
                                      num(inventid));
}

// The item is the player's already, whatever becomes of the question which one it is.
void askWhatWasBought(int inventid) {
    const ElementRef panel = StoreInternal::spawnCoveringPanel({WIN_W * 3 / 7, 150});
    MVMenu::displayLoadingMark(panel, tr("STORESTEAMPURCHASELOADING"));
    const auto tell = [inventid](std::string_view reply) {
        Store::refreshPossessions();
        const WordLine line(reply);
        const StoreItem item = line.is("ITEMID", 0) ? Store::getItemInfo(line.value) : StoreItem();
        if (item.itemid) return offerUse(item, inventid, offerToReceiver(item));
        MVMenu::showStatusMessage(tr("STOREPURCHASEDITEMPLACEDININVENTORY"));
    };
    Request::send({.call = [inventid] { download_server_info("getitemid&invid=" + num(inventid)); },
                   .name = "morvashop_refresh_inventory_itemid",
                   .cover = panel->parent,
                   .success = tell,
                   .failure = [tell] { tell({}); }});
}

struct Purchase {
    ActionOutcome outcome;
    int inventid = 0; // of what was bought, if the server tells it
};
Purchase readPurchase(const StoreItem& item, const std::string& reply) {
    const auto outcome =
        gatewayOutcome(tr("STOREYOUHAVEPURCHASEDITEM") + " " + item.itemname + "!", tr("STOREPURCHASEERROR"))(reply);
    if (!outcome) return {{tr("STOREPURCHASEERRORUNDEF")}};
    return {*outcome, outcome->isDone ? wholeNumber(GatewayAnswer(reply).text) : 0};
}
}

void Store::refreshPossessions() {
    PlayerInfo::refreshBalances();
    Store::refreshInventory();
}

ElementRef StoreInternal::spawnCoveringPanel(const UIElementSize& size) {
    return MVMenu::spawnWindow(size, {}, false).view;
}

void Store::buyItem(const StoreItem& item, int mode) {
    const ElementRef panel = StoreInternal::spawnCoveringPanel({WIN_W * 3 / 7, 150});
    MVMenu::displayLoadingMark(panel, tr("STOREPURCHASINGITEM"));
    const auto buy = mode == MODE_QC ? buy_qc : buy_st;
    const double price = mode == MODE_QC ? item.now_qc_price : item.now_usd_price;
    Request::act({.call = [buy, payload = num(item.itemid) + ":" + num(price)] { buy(payload); },
                  .name = "morvashop_purchase" + num(item.itemid),
                  .cover = panel->parent,
                  .changes = Store::refreshPossessions,
                  .outcome = [item](const std::string& reply) { return readPurchase(item, reply).outcome; },
                  .done = [item] { showPostPurchaseScreen(item); }});
}

void Store::showPostPurchaseScreen(const StoreItem& item, bool forceRefreshItem) {
    const auto [outcome, inventid] = readPurchase(item, get_network_response());
    if (!outcome.isDone) return MVMenu::showStatusMessage(outcome.text);
    if (forceRefreshItem && inventid) return askWhatWasBought(inventid);
    offerUse(item, inventid, offerToBuyer());
}
