#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/data/datafile.h"
#include "client/data/downloader.h"
#include "client/store/internal.h"
#include "engine/clock.h"
#include "engine/downloads.h"
#include "engine/platform.h"
#include "engine/purchases.h"

// What is for sale, and where the 3D objects among it sit.

namespace {

void refresh() { Store::Download(); }
DataFile itemsFile(
    "data/store.txt", [](std::string_view line) { return line.starts_with("PRODUCT"); }, refresh),
    modelsFile(
        "data/store_obj.txt", [](std::string_view line) { return line.starts_with("OBJ"); }, refresh);
bool wasRead = false; // the items' one, as it lies there

std::vector<int> numbersIn(std::string_view text) {
    std::vector<int> numbers;
    for (size_t at = 0; (at = text.find_first_of("0123456789", at)) != text.npos;) {
        const size_t end = std::min(text.find_first_not_of("0123456789", at), text.size());
        if (const auto number = parseWhole(text.substr(at, end - at))) numbers.push_back(*number);
        at = end;
    }
    return numbers;
}

std::optional<StoreModel> modelFromLine(std::string_view text) {
    LineReader line(text);
    StoreModel model;
    line.skip() >> model.itemid >> model.bodyid >> model.colorid >> model.alpha >> model.dynamic >> model.partless >>
        model.level;
    if (!line.ok) return {};
    line >> model.textured >> model.level_name;
    return model;
}

void registerForPurchases(const std::vector<int>& realMoneyItems) {
    static bool registered = false;
    if (!is_mobile() || realMoneyItems.empty() || std::exchange(registered, true)) return;
    register_platform_mtx(realMoneyItems);
}

bool isBeingDownloaded() { return Downloader::isComing("store.txt") || Downloader::isComing("store_obj.txt"); }
}

// ---- Items

std::optional<StoreItem> StoreItem::FromDataLine(std::string_view text) {
    LineReader line(text);
    StoreItem item;
    line.skip() >> item.catid >> item.catname >> item.itemid >> item.itemname >> item.on_sale >> item.now_qc_price >>
        item.now_usd_price >> item.price >> item.price_usd >> item.sale_time >> item.sale_promotion >> item.qi >>
        item.tier >> item.subscriptionid >> item.ingame >> item.colorid >> item.hidden >> item.locked >>
        item.description;
    const std::string_view contents = line.next();
    if (!line.ok) return {};

    item.contents = numbersIn(contents);
    item.itemname = replaced(item.itemname, "&amp;", "&");
    item.shortname = replaced(item.itemname, "Motion Trail", "Trail");
    if (item.locked) item.now_qc_price = item.now_usd_price = 0;
    if (!StoreInternal::isIn(StoreInternal::Categories::Account, item.catid))
        item.now_usd_price = std::ceil(item.now_usd_price);
    return item;
}

bool StoreItem::isTexture() const { return StoreInternal::isIn(StoreInternal::Categories::Textures, catid); }
std::string StoreItem::getIconPath() const { return Store::getItemIcon(itemid); }
bool StoreItem::supportsEffects() const {
    using namespace StoreCategory;
    return in_array(catid, std::array<int, 3>{RelaxColors, PrimaryGradients, ForceColors}) ||
           in_array(itemid, std::array{1337, 1566, 1567, 2888});
}
bool StoreItem::isTradable() const { return StoreInternal::isIn(StoreInternal::Categories::Tradable, catid); }

const StoreModel* StoreItemModel::at(int level) const {
    if (!upgradeable()) return &model;
    const auto row = levels.find(level);
    return row == levels.end() ? nullptr : &row->second;
}

bool StoreInternal::isIn(std::span<const int> group, int catid) { return in_array(catid, group); }

// ---- The files

bool Store::Download() {
    const double now = clock_real();
    if ((LastUpdate && now - *LastUpdate < StalePeriod) || isBeingDownloaded()) return false;
    LastUpdate = now;
    download_morvashop();
    GetPlayerOffers();
    return true;
}

void StoreInternal::loadCatalogue() {
    itemsFile.load(Store::GetItems);
    modelsFile.load(Store::GetModelsData);
}

void Store::GetItems() {
    wasRead = true;
    const auto lines = itemsFile.lines();
    if (!itemsFile) return isBeingDownloaded() ? void() : refresh();
    Items.clear();
    Categories = {{-1, {"Colors"}}}; // under which a search groups all that is a colour
    std::vector<int> realMoneyItems;
    for (const std::string_view line : lines) {
        if (!line.starts_with("PRODUCT")) continue;
        auto item = StoreItem::FromDataLine(line);
        if (!item) continue;
        if (StoreInternal::isIn(StoreInternal::Categories::Account, item->catid) && !item->locked)
            realMoneyItems.push_back(item->itemid);
        Categories[item->catid].name = item->catname;
        Items.insert_or_assign(item->itemid, std::move(*item));
    }
    registerForPurchases(realMoneyItems);
    Ready = true;
    CatalogueChanged.tell();
}

void Store::GetModelsData() {
    const auto lines = modelsFile.lines();
    if (!modelsFile) return;
    Models.clear();
    for (const std::string_view line : lines) {
        if (!line.starts_with("OBJ")) continue;
        const auto model = modelFromLine(line);
        if (!model) continue;
        if (model->level > 0)
            Models[model->itemid].levels.insert_or_assign(model->level, *model);
        else
            Models[model->itemid] = {*model};
    }
    CatalogueChanged.tell();
}

void Store::awaitCatalogue(const ElementRef& view, Callback<void()> show) {
    const auto isThere = [] {
        if (!Ready) refresh(); // the last one may have failed
        return Ready;
    };
    StoreInternal::await(view, {tr("STORELOADING"), isThere, std::move(show), refresh});
}
void StoreInternal::await(const ElementRef& view, AwaitedData data) {
    const ElementRef panel = MVMenu::spawnPanel(view);
    data.show = [panel, show = data.show] {
        panel->kill();
        show();
    };
    MVMenu::awaitData(panel, std::move(data));
}

// ---- Lookups

StoreItem Store::getItemInfo(int itemid) {
    if (!Ready && !wasRead) GetItems();
    const auto item = Items.find(itemid);
    if (item != Items.end()) return item->second;
    Download();
    return {};
}
StoreItem Store::getItemInfo(std::string_view itemid) { return getItemInfo(wholeNumber(itemid)); }

StoreItemCategory Store::getCategoryInfo(int catid) {
    const auto category = Categories.find(catid);
    return category == Categories.end() ? StoreItemCategory{tr("UNDEF")} : category->second;
}

bool Store::isTextureItem(int itemid) { return getItemInfo(itemid).isTexture(); }
std::string Store::getItemIcon(int itemid) { return "../textures/store/items/" + num(itemid) + ".tga"; }
bool Store::itemSupportsEffects(int itemid) { return getItemInfo(itemid).supportsEffects(); }

std::optional<StoreItem> Store::getSaleFeatured() {
    for (const auto& [id, item] : Items)
        if (item.on_sale && item.sale_promotion) return item;
    return {};
}
std::vector<StoreItem> Store::getSaleItems() {
    std::vector<StoreItem> items;
    for (const auto& [id, item] : Items)
        if (item.on_sale) items.push_back(item);
    return items;
}
