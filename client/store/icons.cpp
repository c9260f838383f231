#include "client/base/files.h"
#include "client/base/outside.h"
#include "client/menu/downloader.h"
#include "client/menu/request.h"
#include "client/store/internal.h"
#include "engine/hooks.h"
#include "engine/network.h"
#include "engine/options.h"

// Icons that the game doesn't have yet come from its server. Each waits with the element that shows it.

namespace {

struct StoreItemIcon {
    int itemid;
    ElementRef element;
};
std::vector<StoreItemIcon> IconDownloadQueue;
using Waiting = decltype(IconDownloadQueue)::iterator;

constexpr const char* arrival = "downloader_complete";

void remove(Waiting icon) {
    if (icon == IconDownloadQueue.end()) return;
    IconDownloadQueue.erase(icon);
    if (IconDownloadQueue.empty()) remove_hook(arrival, Store::HookName);
}

// One file serves one element: each has asked for its own.
void show(std::string_view file) {
    const auto icon = std::ranges::find_if(IconDownloadQueue, [&](const StoreItemIcon& waiting) {
        return file.ends_with("/store/items/" + num(waiting.itemid) + ".tga");
    });
    if (icon == IconDownloadQueue.end()) return;
    Downloader::SafeCall([shown = *icon] { shown.element->updateImage(Store::getItemIcon(shown.itemid)); });
    remove(icon);
}

void giveUp(int itemid) { remove(std::ranges::find(IconDownloadQueue, itemid, &StoreItemIcon::itemid)); }
}

void Store::addIconToDownloadQueue(int itemid, const ElementRef& element) {
    if (!itemid || !get_option("autoupdate")) return;
    IconDownloadQueue.push_back({itemid, element});
    add_hook(arrival, HookName, show);
    Request::queue([itemid] { download_server_file("get_icon" + param("itemid", num(itemid)), 0); },
                   "store_icon_downloader_prepare",
                   [itemid] {
                       const std::string reply = get_network_response(), file = "/store/items/" + num(itemid) + ".tga";
                       if (reply.empty() || reply.starts_with("ERROR"))
                           giveUp(itemid);
                       else if (Files::Exists("../data/textures" + file)) // came for another element, and only once
                           show(file);
                   },
                   [itemid] { giveUp(itemid); });
}

ElementRef StoreInternal::showItemIcon(const ElementRef& parent, const Rect& rect, int itemid, double alpha) {
    auto icon = parent->addChild({.pos = {rect.x, rect.y},
                                  .size = {rect.w, rect.h},
                                  .bgImage = Store::getItemIcon(itemid),
                                  .imageColor = {1, 1, 1, alpha}});
    if (icon->bgImageDefault) Store::addIconToDownloadQueue(itemid, icon);
    return icon;
}
ElementRef StoreInternal::showItemIcon(const ElementRef& parent, const Rect& rect, const InventoryItem& item) {
    const std::string icon = item.getIconPath();
    if (icon == Store::getItemIcon(item.itemid)) return showItemIcon(parent, rect, item.itemid);
    return parent->addChild({.pos = {rect.x, rect.y}, .size = {rect.w, rect.h}, .bgImage = icon});
}
