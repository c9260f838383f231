#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/data/datafile.h"
#include "client/data/downloader.h"
#include "client/data/player.h"
#include "client/store/internal.h"
#include "engine/downloads.h"
#include "engine/network.h"
#include <unordered_map>

// What the player owns.

namespace {

using StoreInternal::InventoryItems;

constexpr const char* ownPath = "data/inventory.txt";
DataFile ownFile(
    ownPath, [](std::string_view line) { return line.starts_with("INVITEM"); }, Store::refreshInventory, true);
constexpr int highestLevel = 100; // that anything can have

// The player's own, by inventid.
std::unordered_map<int, std::weak_ptr<InventoryItem>> records;
int comingFiles = 0; // that were asked for

InventoryItems itemsIn(const std::vector<std::string_view>& lines) {
    InventoryItems items;
    for (const std::string_view line : lines) {
        if (!line.starts_with("INVITEM")) continue;
        if (auto item = InventoryItem::FromDataLine(line))
            items.push_back(std::move(item));
        else
            Files::LogError("An item of the inventory can't be read: " + std::string(line));
    }
    std::erase_if(items, [](const InventoryItemRef& item) { return item->itemid == ITEM_DARIZ_AZIZU; });
    return items;
}

// An item that is known keeps its record: whoever holds it sees the item as it is now.
void renewRecords(InventoryItems& items) {
    for (InventoryItemRef& item : items) {
        auto& record = records[item->inventid];
        if (const InventoryItemRef known = record.lock()) {
            *known = std::move(*item);
            item = known;
        }
        record = item;
    }
    std::erase_if(records, [](const auto& record) { return record.second.expired(); });
}

bool isWithin(const InventoryItemRef& inner, const InventoryItemRef& outer) {
    for (InventoryItemRef item = inner; item; item = item->parentset.lock())
        if (item == outer) return true;
    return false;
}

void linkSets(const std::vector<InventoryItemRef>& items) {
    std::unordered_map<int, InventoryItemRef> byId;
    for (const InventoryItemRef& item : items) byId.emplace(item->inventid, item);
    for (const InventoryItemRef& item : items) {
        const auto set = item->setid ? byId.find(item->setid) : byId.end();
        if (set == byId.end() || !set->second->isSet() || isWithin(set->second, item)) continue;
        item->parentset = set->second;
        set->second->contents.push_back(item);
    }
}

bool isListed(const InventoryItem& item, int mode) {
    if (item.setid) {
        const InventoryItemRef set = item.parentset.lock();
        return mode == INVENTORY_ACTIVATED && item.active && set && !set->active;
    }
    return mode == INVENTORY_ALL || (mode == INVENTORY_ACTIVATED && item.active) ||
           (mode == INVENTORY_DEACTIVATED && !item.active);
}

const StoreModel* modelOf(const InventoryItem& item) {
    const auto model = Store::Models.find(item.itemid);
    return model == Store::Models.end() ? nullptr : model->second.at(item.upgrade_level);
}
bool standsAlone(int catid) { // several may be worn at once
    using namespace StoreCategory;
    return in_array(catid, std::array<int, 6>{StoreCategory::Flames, Sets, Sounds, JointTextures, Music, ComicEffects});
}
bool isForBodyPart(int catid) { return catid >= StoreCategory::BodyTextures && catid <= StoreCategory::GUITextures; }

bool excludes(const InventoryItem& item, const InventoryItem& worn, int catid) {
    const auto wornItem = Store::Items.find(worn.itemid);
    if (wornItem == Store::Items.end() || wornItem->second.catid != catid) return false;
    if (const StoreModel* model = modelOf(item);
        model && catid == StoreCategory::Objects3D && Store::Models.contains(worn.itemid)) {
        const StoreModel* wornModel = modelOf(worn);
        return wornModel && wornModel->bodyid == model->bodyid;
    }
    return isForBodyPart(catid) ? worn.bodypartname == item.bodypartname : !standsAlone(catid);
}
}

InventoryItemRef InventoryItem::FromDataLine(std::string_view text) {
    LineReader line(text);
    auto item = std::make_shared<InventoryItem>();
    line.skip() >> item->inventid >> item->itemid >> item->upgrade_level >> item->flamename >> item->activateable >>
        item->flameid >> item->bodypartname >> item->setname >> item->active >> item->tradeable >> item->uploadable >>
        item->setid;
    line.skip(2) >> item->unpackable >> item->games_played >> item->upgrade_games >> item->upgrade_price >>
        item->upgrade_max_level >> item->effectid >> item->glow_colorid >> item->voronoi_colorid >> item->shift_colorid;
    if (!line.ok) return nullptr;
    item->upgrade_max_level = std::min(item->upgrade_max_level, highestLevel);
    for (std::string* text : {&item->flamename, &item->bodypartname, &item->setname})
        if (*text == "0") text->clear();
    return item;
}

std::string InventoryItem::name() const { return Store::getItemInfo(itemid).itemname; }
bool InventoryItem::customizable() const {
    return upgradeable() || uploadable || Store::getItemInfo(itemid).supportsEffects();
}
std::string InventoryItem::getIconPath(bool forceCustom) const {
    const std::string custom = "textures/store/inventory/" + num(inventid) + ".tga";
    return forceCustom || Files::Exists("../data/" + custom) ? "../" + custom : Store::getItemIcon(itemid);
}

void InventoryItem::deactivate() {
    active = false;
    for (const InventoryItemRef& item : contents) item->deactivate();
}

std::vector<InventoryItemRef> Store::ParseInventory(std::string_view path) {
    const std::string text = Files::Open(path).readText();
    const InventoryItems items = itemsIn(linesOf(text));
    linkSets(items);
    return items;
}

void Store::ParseInventory() {
    InventoryItems items = itemsIn(ownFile.lines());
    if (!ownFile) return;
    renewRecords(items);
    linkSets(items);
    Inventory = items;
    if (!in_array(InventoryCurrentItem, *Inventory)) InventoryCurrentItem = nullptr;
    InventoryItems selected = *Inventory;
    std::erase_if(selected, [](const InventoryItemRef& item) { return !in_array(item, InventorySelectedItems); });
    InventorySelectedItems = selected;
    Request::queue([] { check_color_achievement(); }, "checkColorAchievements");
    InventoryChanged.tell();
}

void Store::refreshInventory() {
    download_inventory();
    if (!Downloader::isComing(ownPath)) return Store::ParseInventory(); // the game's copy is current
    ++comingFiles;
    Downloader::await(ownPath, [] { --comingFiles; });
}

void Store::awaitInventory(const ElementRef& view, Callback<void()> show) {
    const auto isThere = [] { return Inventory && !comingFiles; };
    if (!Inventory && !comingFiles) Store::refreshInventory();
    StoreInternal::await(view, {tr("STOREINVENTORYLOADING"), isThere, std::move(show), Store::refreshInventory});
}

void StoreInternal::loadInventory() {
    ownFile.load([] { Store::ParseInventory(); });
    forgetWithPlayer([] {
        ownFile.forget();
        Store::Inventory.reset();
        records.clear();
        Store::InventoryChanged.tell();
    });
}

std::vector<InventoryItem> Store::getInventoryItems(int itemid) {
    std::vector<InventoryItem> found;
    if (Inventory)
        for (const InventoryItemRef& item : *Inventory)
            if (item->itemid == itemid) found.push_back(*item);
    return found;
}

std::vector<InventoryItemRef> Store::getInventory(int mode) {
    std::vector<InventoryItemRef> listed;
    if (Inventory)
        std::ranges::copy_if(*Inventory, std::back_inserter(listed),
                             [mode](const InventoryItemRef& item) { return isListed(*item, mode); });
    return table::qsort(listed, {{[](const InventoryItemRef& item) { return item->name(); }}});
}

InventoryItemRef Store::getItemToDeactivate(const InventoryItem& item) {
    const StoreItem info = item.itemid ? getItemInfo(item.itemid) : StoreItem();
    if (!info.itemid || !Inventory) return nullptr;
    for (const InventoryItemRef& worn : *Inventory)
        if (worn->active && excludes(item, *worn, info.catid)) return worn;
    return nullptr;
}

void Store::ClearInventorySelectedItems() { InventorySelectedItems.clear(); }
