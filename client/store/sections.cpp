#include "client/base/helpers.h"
#include "client/data/player.h"
#include "client/store/internal.h"
#include "engine/console.h"
#include <ranges>

// A tab: its categories at the left, what one of them holds in the middle, an item at the right. A search shows what it
// has found the same way.

namespace {

using namespace StoreInternal;

constexpr double barHeight = 64, itemHeight = 64, iconSize = 50;

// ---- Which items are listed, and where

// What can be bought now, what can be bought later or for dollars, and what can't.
enum Group { AVAILABLE, OTHER, LOCKED };

struct ItemList {
    std::vector<StoreItem> items;
    struct Row {
        Group group;
        const StoreItem* item; // none: the group's heading
    };
    std::vector<Row> rows = {};
    bool forRealMoney = false;
};
using ItemListRef = std::shared_ptr<const ItemList>;

std::vector<StoreItem> itemsOf(int catid) {
    std::vector<StoreItem> items;
    for (const auto& [id, item] : Store::Items) {
        if (item.catid != catid || (item.locked && item.hidden)) continue;
        if (item.now_qc_price <= 0 && item.now_usd_price <= 0) continue;
        items.push_back(item);
    }
    return items;
}

// Nothing for an item that isn't listed.
std::optional<Group> groupOf(const StoreItem& item, bool forRealMoney, bool isSearch) {
    const PlayerInfoData& me = MV_MENU_PLAYER_INFO.data;
    const double qc = item.now_qc_price, second = item.now_usd_price;
    const bool hasQi = item.qi <= me.qi;
    if (forRealMoney && second > 0 && Store::realMoneyPrice(item).empty()) return {};
    if (item.locked || item.hidden) return isSearch ? std::optional(LOCKED) : std::nullopt;
    if (hasQi && qc > 0 && qc <= me.qc) return AVAILABLE;
    if (second > 0) {
        if (forRealMoney) return qc > 0 ? std::nullopt : std::optional(OTHER);
        return second <= me.st ? AVAILABLE : OTHER;
    }
    if (qc > 0 && !hasQi) return LOCKED;
    return qc > 0 && !forRealMoney ? std::optional(OTHER) : std::nullopt;
}

// Of what the player can have he sees the best first, of all else what is nearest to him.
bool isBefore(const StoreItem* a, const StoreItem* b, Group group) {
    const auto rank = [group](const StoreItem* item) {
        const int direction = group == OTHER ? 1 : -1;
        return std::tuple(!item->on_sale, group == LOCKED ? item->qi : 0, direction * item->now_qc_price,
                          direction * item->now_usd_price);
    };
    const auto first = rank(a), second = rank(b);
    if (first != second) return first < second;
    const auto letter = [](char c) {
        return c >= 'A' && c <= 'Z' ? c + 'a' - 'A' : int(static_cast<unsigned char>(c));
    };
    return std::ranges::lexicographical_compare(a->itemname, b->itemname, {}, letter, letter);
}

ItemListRef listOf(const StoreGroup& shown) {
    const auto list = std::make_shared<ItemList>(shown.found ? std::vector(*shown.found) : itemsOf(shown.catid));
    if (list->items.empty()) return list;
    for (StoreItem& item : list->items) applyDiscounts(item);
    list->forRealMoney = isIn(Categories::Account, list->items[0].catid);
    std::array<std::vector<const StoreItem*>, 3> groups;
    for (const StoreItem& item : list->items)
        if (const auto group = groupOf(item, list->forRealMoney, shown.found.has_value()))
            groups[*group].push_back(&item);
    for (const Group group : {AVAILABLE, OTHER, LOCKED}) {
        auto& members = groups[group];
        if (members.empty()) continue;
        std::ranges::sort(members, [group](auto* a, auto* b) { return isBefore(a, b, group); });
        list->rows.push_back({group, nullptr});
        for (const StoreItem* item : members) list->rows.push_back({group, item});
    }
    return list;
}

// ---- Rows

std::string priceOf(const StoreItem& item, bool forRealMoney) {
    if (forRealMoney && item.now_usd_price > 0) return Store::realMoneyPrice(item);
    std::string price;
    if (item.now_qc_price > 0) price = numberFormat(item.now_qc_price) + " QC";
    if (item.now_usd_price > 0) price += (price.empty() ? "" : "\n") + numberFormat(item.now_usd_price) + " ST";
    return price;
}

const std::string& headingOf(const ItemList& list, Group group) {
    if (group == AVAILABLE) return tr("STOREAVAILABLEITEMS");
    if (group == LOCKED) return tr("STORELOCKEDITEMS");
    return list.forRealMoney ? tr("STOREUSDITEMS") : tr("STOREEXPENSIVEITEMS");
}
void showHeading(const ElementRef& row, const std::string& text) {
    addPart(row, {row, 0, itemHeight * 2 / 7, 0, 2}, {.bgColor = MV_MENU_DEFAULT_DARKER_COLOR})
        ->addAdaptedText(text, {.font = FONTS::LMEDIUM});
}

// A veil in the row's colour, with a lock on it.
void lock(const ElementRef& icon, const ElementRef& row) {
    auto veil = icon->addChild({});
    veil->addCustomDisplay(
        [row, veil](bool) {
            veil->bgColor = **row->getButtonColor();
            veil->bgColor->a = 0.6;
        },
        true);
    addPart(veil, centred(veil, 32), {.bgImage = "../textures/menu/general/buttons/locked.tga"});
}

void showStoreListItem(const ElementRef& place, const StoreItem& item, bool forRealMoney, bool isLocked) {
    const bool isSale = item.on_sale;
    auto row = addPart(place, Area(place).takeTop(itemHeight - 2),
                       {.bgColor = isSale ? MV_MENU_DEFAULT_ORANGE : MV_MENU_DEFAULT_DARKER_COLOR,
                        .hoverColor = isSale ? MV_MENU_DEFAULT_DARKER_ORANGE : MV_MENU_DEFAULT_DARKEST_COLOR,
                        .pressedColor = MV_MENU_DEFAULT_LIGHTER_COLOR,
                        .interactive = true,
                        .hoverThrough = true});
    row->about = num(item.itemid);
    if (isSale) row->uiColor = MV_MENU_DEFAULT_DARKEST_COLOR;
    Area rest(row, 10, 0);
    const auto icon = Store::showItemIcon(row, centred(rest.takeStart(iconSize, 10), iconSize), item.itemid);
    if (isLocked) lock(icon, row);

    const Area texts = rest.takeStart(0.64 * rest.w, 8);
    const auto [name, below] = inRows(texts, {REST, isLocked ? 0.45 * texts.h : 0});
    MVMenu::spawnLabel(row, name, item.shortname, {.align = isLocked ? LEFTBOT : LEFTMID});
    const bool needsQi = !item.locked && item.qi > MV_MENU_PLAYER_INFO.data.qi;
    if (isLocked)
        MVMenu::spawnLabel(row, below,
                           needsQi ? tr("STOREREQUIRES") + " " + num(item.qi) + " Qi" : tr("STOREITEMUNAVAILABLE"),
                           {.font = FONTS::LMEDIUM, .align = LEFT, .maxscale = 0.7});
    MVMenu::spawnLabel(row, rest, priceOf(item, forRealMoney), {.align = RIGHTMID, .maxscale = 0.8});
    row->addMouseUpHandler([item] { Store::showStoreItemInfo(item); });
}

// ---- The columns

ItemListRef showSectionItems(const ElementRef& column, const StoreGroup& group, const Shared<double>& position = 0.) {
    const ItemListRef list = listOf(group);
    column->kill(true);
    const auto fill = [list](const ElementRef& row, size_t place) {
        const auto [group, item] = list->rows[place];
        item ? showStoreListItem(row, *item, list->forRealMoney, group == LOCKED)
             : showHeading(row, headingOf(*list, group));
    };
    MVMenu::showList(column, {.title = tr("STOREVIEWING") + " " + Store::getCategoryInfo(group.catid).name,
                              .emptyText = tr("STORENOITEMSTODISPLAY"),
                              .count = list->rows.size(),
                              .rowHeight = itemHeight,
                              .fill = fill,
                              .clickable = false,
                              .firstBarSize = barHeight,
                              .smudge = 2,
                              .position = position});

    // What can be bought follows the balances, and what it costs the offers.
    const ElementRef owner = column->addChild({.size = {0, 0}});
    ProfileChanged.listen(owner, [=] { showSectionItems(column, group, position); });
    Store::OffersChanged.listen(owner, [=] {
        showSectionItems(column, group, position);
        if (ShownItem) Store::showStoreItemInfo(Store::getItemInfo(ShownItem));
    });
    return list;
}

void listGroups(const ElementRef& column, const StoreGroups& shown, size_t opened, Callback<void(size_t)> open) {
    const double height = math::clamp(WIN_H / 18, 45, 55);
    const Marked marked;
    const auto selected = std::make_shared<std::optional<size_t>>();
    if (shown.marksOpen) *selected = opened;
    const auto fill = [=, groups = shown.groups](const ElementRef& row, size_t place) {
        row->about = Store::getCategoryInfo(groups[place].catid).name;
        row->addChild({.shift = {15, 3}})->addAdaptedText(row->about, {.align = LEFTMID, .maxscale = 0.9});
        if (*selected == place) marked.mark(row);
        row->addMouseUpHandler([=] {
            if (*selected) {
                *selected = place;
                marked.mark(row);
            }
            open(place);
        });
    };
    const ScrollableList list = MVMenu::showList(column, {.title = shown.title,
                                                          .count = shown.groups.size(),
                                                          .rowHeight = height,
                                                          .fill = fill,
                                                          .firstBarSize = barHeight,
                                                          .secondBarSize = height});
    const double beyond = double(opened + 1) * height - list.listingHolder->size.h;
    if (beyond <= 0) return;
    list.listingHolder->moveTo({}, -beyond, true);
    list.listingHolder->scrollBar.lock()->listReload();
}

std::vector<MenuNavButton> getNavigation() {
    std::vector<MenuNavButton> buttons = {{.text = tr("NAVBUTTONBACK"), .action = Store::Quit},
                                          {.text = tr("STOREPRIME"),
                                           .action = Store::showPrime,
                                           .right = true,
                                           .bgColor = MV_MENU_DEFAULT_ORANGE,
                                           .hoverColor = MV_MENU_DEFAULT_DARKER_ORANGE,
                                           .pressedColor = MV_MENU_DEFAULT_DARKER_ORANGE,
                                           .uiColor = Color{0, 0, 0, 0.6}}};
    for (const StoreTab& tab : tabs | std::views::reverse) // from the right
        if (!tab.open)
            buttons.push_back({.text = tr(tab.name),
                               .sectionId = tab.id,
                               .action = [id = tab.id] { Store::showStoreSection({.section = id}); },
                               .right = true});
    return buttons;
}
}

ElementRef StoreInternal::beginStoreScreen(int tab) {
    // The balances lead here from the inventory too.
    return MVMenu::beginSideScreen(SideScreen::NONE, getNavigation(),
                                   {.customNav = true, .customNavHighlight = true, .selectedId = tab});
}

void StoreInternal::showGroups(const ElementRef& view, const StoreGroups& shown) {
    const auto [groups, items, info] = MVMenu::addPanels(view, {REST, 2 * REST, REST});
    ItemView = info;
    const auto open = [items, groups = shown.groups, category = shown.category](size_t place) {
        const StoreGroup group = place < groups.size() ? groups[place] : StoreGroup{};
        *category = group.catid;
        return showSectionItems(items, group);
    };
    const auto openWithItem = [open](size_t place) {
        const ItemListRef list = open(place);
        Store::showStoreItemInfo(list->rows.empty() ? std::nullopt : std::optional(*list->rows[1].item));
    };
    const auto first = std::ranges::find(shown.groups, *shown.category, &StoreGroup::catid);
    const size_t place = first == shown.groups.end() ? 0 : size_t(first - shown.groups.begin());
    if (shown.item) {
        open(place);
        Store::showStoreItemInfo(shown.item);
    } else
        openWithItem(place);
    listGroups(groups, shown, place, openWithItem);
}
void StoreInternal::renewGroups(const ElementRef& view, StoreGroups shown) {
    view->kill(true);
    if (ShownItem) shown.item = Store::getItemInfo(ShownItem);
    showGroups(view, shown);
}

void Store::showStoreSection(const StorePlace& at) {
    const auto item = at.itemid ? std::optional(getItemInfo(*at.itemid)) : std::nullopt;
    const int category = item ? item->catid : at.category.value_or(-1);
    const int tab = at.section ? *at.section : getItemMainSection(category).value_or(Tabs::Colors);
    const ElementRef view = beginStoreScreen(tab);
    LastSection = tab;
    if (!Ready) return awaitCatalogue(view, [at] { showStoreSection(at); });
    usage_event("storesection");

    const auto [title, categories] = GetStoreSection(tab);
    StoreGroups shown{.title = title, .category = category, .item = item};
    for (const int listed : categories) shown.groups.push_back({listed});
    LastCategory = shown.category;
    MVMenu::OpenAgain = [tab, category = shown.category] {
        showStoreSection(
            {.section = tab, .category = *category, .itemid = ShownItem ? std::optional(ShownItem) : std::nullopt});
    };

    const ElementRef area = view->addChild({});
    showGroups(area, shown);
    showSearchBar();
    CatalogueChanged.listen(area, [=] {
        if (shown.item && !shown.item->itemid) return showStoreSection(at); // it may be known now
        renewGroups(area, shown);
    });
}
