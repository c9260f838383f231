#include "client/base/files.h"
#include "client/base/guard.h"
#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/menu/request.h"
#include "client/store/internal.h"
#include "engine/draw.h"
#include "engine/network.h"
#include <unordered_map>
#include <unordered_set>

// What the player owns.

namespace {

constexpr const char* ownInventory = "../data/inventory.txt";

std::optional<std::vector<InventoryItemRef>> readItems(std::string_view path) {
    File file = Files::Open(path);
    if (!file) return {};
    std::vector<InventoryItemRef> items;
    for (const std::string& line : file.readAll()) {
        if (!line.starts_with("INVITEM")) continue;
        if (auto item = InventoryItem::FromDataLine(line))
            items.push_back(std::move(item));
        else
            Files::LogError("An item of the inventory can't be read: " + line);
    }
    return items;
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
    return in_array(catid, std::array<int, 6>{Flames, Sets, Sounds, JointTextures, Music, ComicEffects});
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
    for (std::string* text : {&item->flamename, &item->bodypartname, &item->setname})
        if (*text == "0") text->clear();

    const StoreItem info = Store::getItemInfo(item->itemid);
    item->name = info.itemname;
    item->upgradeable = item->upgrade_level > 0;
    item->customizable = item->upgradeable || item->uploadable || info.supportsEffects();
    return item;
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
    auto items = readItems(path).value_or(std::vector<InventoryItemRef>());
    std::erase_if(items, [](const InventoryItemRef& item) { return item->itemid == ITEM_DARIZ_AZIZU; });
    linkSets(items);
    return items;
}

void Store::ParseInventory() {
    if (!Files::Open(ownInventory)) return;
    Inventory = ParseInventory(ownInventory);
    InventoryCurrentItem = StoreInternal::currentRecord(InventoryCurrentItem);
    InventorySelectedItems = StoreInternal::currentRecords(InventorySelectedItems);
    Request::queue([] { check_color_achievement(); }, "checkColorAchievements");
}

StoreInternal::InventoryItems StoreInternal::currentRecords(const InventoryItems& items) {
    std::unordered_set<int> ids;
    for (const InventoryItemRef& item : items) ids.insert(item->inventid);
    InventoryItems current = Store::Inventory.value_or(InventoryItems());
    std::erase_if(current, [&](const InventoryItemRef& item) { return !ids.contains(item->inventid); });
    return current;
}
InventoryItemRef StoreInternal::currentRecord(const InventoryItemRef& item) {
    const InventoryItems found = item ? currentRecords({item}) : InventoryItems();
    return found.empty() ? nullptr : found.front();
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
    return table::qsort(listed, {{[](const InventoryItemRef& item) { return item->name; }}});
}

InventoryItemRef Store::getItemToDeactivate(const InventoryItem& item) {
    const StoreItem info = item.itemid ? getItemInfo(item.itemid) : StoreItem();
    if (!info.itemid || !Inventory) return nullptr;
    for (const InventoryItemRef& worn : *Inventory)
        if (worn->active && excludes(item, *worn, info.catid)) return worn;
    return nullptr;
}

void Store::ClearInventorySelectedItems() { InventorySelectedItems.clear(); }

int StoreInternal::GetItemEffectColorid(const InventoryItem& item, const StoreItemEffect& effect) {
    if (!effect.use_colorid) return effect.colorid;
    return effect.id == 2 ? item.glow_colorid : effect.id == 8 ? item.voronoi_colorid : item.shift_colorid;
}
std::string StoreInternal::effectName(const InventoryItem& item, const StoreItemEffect& effect) {
    if (!effect.use_colorid) return std::string(effect.name);
    std::string color = "???";
    guarded([&] { color = get_color_info(GetItemEffectColorid(item, effect)).game_name; });
    if (!color.empty() && color[0] >= 'a' && color[0] <= 'z') color[0] -= 'a' - 'A';
    return color.append(effect.name);
}
