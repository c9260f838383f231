#include "client/base/outside.h"
#include "client/menu/downloader.h"
#include "client/menu/request.h"
#include "client/store/internal.h"
#include "engine/hooks.h"
#include "engine/network.h"
#include "engine/options.h"
#include <deque>

// Icons that the game doesn't have yet come from its server. Each waits with the element that shows it.

namespace {

struct StoreItemIcon {
    int itemid;
    ElementRef element;
};
std::vector<StoreItemIcon> IconDownloadQueue;

constexpr const char* arrival = "downloader_complete";

void stopIfIdle() {
    if (IconDownloadQueue.empty()) remove_hook(arrival, Store::HookName);
}

// A file comes once, however many elements have asked for it.
void show(std::string_view file) {
    std::erase_if(IconDownloadQueue, [&](const StoreItemIcon& icon) {
        if (!file.ends_with("/store/items/" + num(icon.itemid) + ".tga")) return false;
        Downloader::SafeCall([icon] { icon.element->updateImage(Store::getItemIcon(icon.itemid)); });
        return true;
    });
    stopIfIdle();
}

void giveUp(int itemid) {
    const auto icon = std::ranges::find(IconDownloadQueue, itemid, &StoreItemIcon::itemid);
    if (icon != IconDownloadQueue.end()) IconDownloadQueue.erase(icon);
    stopIfIdle();
}

// One at a time: what the player asks of the server meanwhile needn't wait for a whole list of icons.
std::deque<int> unasked;
bool isAsking = false;

void askNext() {
    if (isAsking || unasked.empty()) return;
    isAsking = true;
    const int itemid = unasked.front();
    unasked.pop_front();
    const auto end = [itemid](bool isComing) {
        isAsking = false;
        if (!isComing) giveUp(itemid);
        askNext();
    };
    Request::queue([itemid] { download_server_file("get_icon" + param("itemid", num(itemid)), 0); },
                   "store_icon_downloader_prepare",
                   [end] {
                       const std::string reply = get_network_response();
                       end(!reply.empty() && !reply.starts_with("ERROR"));
                   },
                   [end] { end(false); });
}
}

void Store::addIconToDownloadQueue(int itemid, const ElementRef& element) {
    if (!itemid || !get_option("autoupdate")) return;
    IconDownloadQueue.push_back({itemid, element});
    add_hook(arrival, HookName, show);
    unasked.push_back(itemid);
    askNext();
}

ElementRef Store::showItemIcon(const ElementRef& parent, const Rect& rect, int itemid) {
    auto icon =
        parent->addChild({.pos = {rect.x, rect.y}, .size = {rect.w, rect.h}, .bgImage = Store::getItemIcon(itemid)});
    if (icon->bgImageDefault) Store::addIconToDownloadQueue(itemid, icon);
    return icon;
}
ElementRef Store::showItemIcon(const ElementRef& parent, const Rect& rect, const InventoryItem& item) {
    const std::string icon = item.getIconPath();
    if (icon == Store::getItemIcon(item.itemid)) return showItemIcon(parent, rect, item.itemid);
    return parent->addChild({.pos = {rect.x, rect.y}, .size = {rect.w, rect.h}, .bgImage = icon});
}
