#include "client/base/outside.h"
#include "client/data/downloader.h"
#include "client/data/request.h"
#include "client/store/internal.h"
#include "engine/network.h"
#include "engine/options.h"
#include <set>

// Icons that the game doesn't have yet come from its server. Each waits with the element that shows it.

namespace {

struct StoreItemIcon {
    int itemid;
    ElementRef element;
};
std::vector<StoreItemIcon> IconDownloadQueue;
std::set<int> coming, refused; // items

void show(int itemid) {
    coming.erase(itemid);
    std::erase_if(IconDownloadQueue, [itemid](const StoreItemIcon& icon) {
        if (icon.itemid == itemid) icon.element->updateImage(Store::getItemIcon(itemid));
        return icon.itemid == itemid;
    });
}

// One at a time: what the player asks of the server meanwhile needn't wait for a whole list of icons. A row that was
// scrolled past needs none any more.
void askNext() {
    static bool isAsking = false;
    std::erase_if(IconDownloadQueue, [](const StoreItemIcon& icon) { return icon.element->destroyed; });
    const auto next = std::ranges::find_if(IconDownloadQueue,
                                           [](const StoreItemIcon& icon) { return !coming.contains(icon.itemid); });
    if (isAsking || next == IconDownloadQueue.end()) return;
    isAsking = true;
    const int itemid = next->itemid;
    coming.insert(itemid);
    const auto end = [itemid](bool isComing) {
        isAsking = false;
        if (isComing)
            Downloader::await("/store/items/" + num(itemid) + ".tga", [itemid] { show(itemid); });
        else
            show(itemid);
        askNext();
    };
    const auto refuse = [itemid, end] {
        refused.insert(itemid);
        end(false);
    };
    Request::send({.call = [itemid] { download_server_file("get_icon" + param("itemid", num(itemid)), 0); },
                   .name = "store_icon_downloader_prepare",
                   .success = [end, refuse](const std::string& reply) { reply.empty() ? refuse() : end(true); },
                   .refused = refuse,
                   .failure = [end] { end(false); },
                   .aside = true});
}
}

void Store::addIconToDownloadQueue(int itemid, const ElementRef& element) {
    if (!itemid || refused.contains(itemid) || !get_option("autoupdate")) return;
    IconDownloadQueue.push_back({itemid, element});
    askNext();
}

// On a golden ground it gets a dark one of its own: a crown would vanish.
static ElementRef addIcon(const ElementRef& parent, const Rect& rect, const std::string& image) {
    const Color& ground = *parent->bgColor;
    const bool isGolden = ground.a > 0.5 && ground.r > 0.8 && ground.g > 0.5 && ground.b < 0.3;
    return addPart(parent, rect,
                   {.bgColor = isGolden ? MV_MENU_DEFAULT_DARKEST_COLOR : Color{0, 0, 0, 0},
                    .bgImage = image,
                    .shapeType = ROUNDED,
                    .rounded = 4});
}
ElementRef Store::showItemIcon(const ElementRef& parent, const Rect& rect, int itemid) {
    const ElementRef icon = addIcon(parent, rect, Store::getItemIcon(itemid));
    if (icon->bgImageDefault) Store::addIconToDownloadQueue(itemid, icon);
    return icon;
}
ElementRef Store::showItemIcon(const ElementRef& parent, const Rect& rect, const InventoryItem& item) {
    const std::string icon = item.getIconPath();
    if (icon == Store::getItemIcon(item.itemid)) return showItemIcon(parent, rect, item.itemid);
    return addIcon(parent, rect, icon);
}
