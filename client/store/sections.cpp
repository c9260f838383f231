#include "client/base/helpers.h"
#include "client/menu/player.h"
#include "client/store/internal.h"
#include "engine/console.h"

// A tab: its categories at the left, what one of them holds in the middle, an item at the right. A search shows what it
// has found the same way.

namespace {

constexpr double barHeight = 64, rowHeight = 64, iconSize = 50;

// What stands over what: what can be bought now, what can be bought later or for dollars, and what can't.
enum Group { AVAILABLE, OTHER, LOCKED };

struct ItemList {
    std::vector<StoreItem> items;
    struct Row {
        Group group;
        const StoreItem* item; // none: the group's heading
    };
    std::vector<Row> rows;
    bool forRealMoney = false;
};
using ItemListRef = std::shared_ptr<const ItemList>;

std::vector<StoreItem> itemsOf(int catid) {
    std::vector<StoreItem> items;
    for (const auto& [id, item] : Store::Items) {
        if (item.catid != catid || (item.locked && item.hidden)) continue;
        if (item.now_qc_price > 0 || item.now_usd_price > 0) {
            items.push_back(item);
            StoreInternal::applyDiscounts(items.back());
        }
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

ItemListRef groupItems(std::vector<StoreItem> items, bool isSearch) {
    const auto list = std::make_shared<ItemList>(std::move(items));
    if (list->items.empty()) return list;
    list->forRealMoney = StoreInternal::isIn(StoreInternal::Categories::Account, list->items[0].catid);
    std::array<std::vector<const StoreItem*>, 3> groups;
    for (const StoreItem& item : list->items)
        if (const auto group = groupOf(item, list->forRealMoney, isSearch)) groups[*group].push_back(&item);
    for (const Group group : {AVAILABLE, OTHER, LOCKED}) {
        auto& members = groups[group];
        if (members.empty()) continue;
        std::ranges::sort(members, [group](auto* a, auto* b) { return isBefore(a, b, group); });
        list->rows.push_back({group, nullptr});
        for (const StoreItem* item : members) list->rows.push_back({group, item});
    }
    return list;
}

std::string priceOf(const StoreItem& item, bool forRealMoney) {
    if (forRealMoney && item.now_usd_price > 0) return Store::realMoneyPrice(item);
    std::string price;
    if (item.now_qc_price > 0) price = numberFormat(item.now_qc_price) + " QC";
    if (item.now_usd_price > 0) price += (price.empty() ? "" : "\n") + numberFormat(item.now_usd_price) + " ST";
    return price;
}

void addTitle(const ScrollableList& list, const std::string& title) {
    list.firstBar->addChild({.shift = {10, 5}})
        ->addAdaptedText(title, {.font = FONTS::BIG, .maxscale = MVMenu::headingScale(0.55)});
}

ElementRef showHeading(const ElementRef& holder, double y, const std::string& text) {
    auto row = holder->addChild({.pos = {0, y}, .size = {holder->size.w, rowHeight}});
    row->addChild({.pos = {0, rowHeight * 2 / 7},
                   .size = {row->size.w, rowHeight * 5 / 7 - 2},
                   .bgColor = MV_MENU_DEFAULT_DARKER_COLOR})
        ->addAdaptedText(text, {.font = FONTS::LMEDIUM});
    return row;
}

void showIcon(const ElementRef& row, const StoreItem& item, bool isLocked) {
    const double inset = (row->size.h - iconSize) / 2;
    auto icon = Store::showItemIcon(row, {10, inset, iconSize, iconSize}, item.itemid);
    if (!isLocked) return;
    auto veil = icon->addChild({});
    veil->addCustomDisplay(
        [row, veil](bool) {
            veil->bgColor = **row->getButtonColor();
            veil->bgColor->a = 0.6;
        },
        true);
    veil->addChild({.pos = {(iconSize - 32) / 2, (iconSize - 32) / 2},
                    .size = {32, 32},
                    .bgImage = "../textures/menu/general/buttons/locked.tga"});
}

ElementRef showStoreListItem(const ElementRef& holder, double y, const StoreItem& item, bool forRealMoney,
                             bool isLocked) {
    constexpr double height = rowHeight - 2;
    const bool isSale = item.on_sale;
    auto row = holder->addChild({.pos = {0, y},
                                 .size = {holder->size.w, height},
                                 .bgColor = isSale ? MV_MENU_DEFAULT_ORANGE : MV_MENU_DEFAULT_DARKER_COLOR,
                                 .hoverColor = isSale ? MV_MENU_DEFAULT_DARKER_ORANGE : MV_MENU_DEFAULT_DARKEST_COLOR,
                                 .pressedColor = MV_MENU_DEFAULT_LIGHTER_COLOR,
                                 .interactive = true,
                                 .clickThrough = true, // a drag that begins here scrolls the list
                                 .hoverThrough = true});
    if (isSale) row->uiColor = MV_MENU_DEFAULT_DARKEST_COLOR;
    showIcon(row, item, isLocked);

    const double left = iconSize + 20, width = row->size.w - left - 10, nameWidth = width * 2 / 3;
    const double nameHeight = isLocked ? height * 0.55 : height;
    row->addChild({.pos = {left, 0}, .size = {nameWidth, nameHeight}})
        ->addAdaptedText(item.shortname, {.align = isLocked ? LEFTBOT : LEFTMID});
    if (isLocked) {
        const bool needsQi = !item.locked && item.qi > MV_MENU_PLAYER_INFO.data.qi;
        row->addChild({.pos = {left, nameHeight}, .size = {nameWidth, height - nameHeight}})
            ->addAdaptedText(needsQi ? tr("STOREREQUIRES") + " " + num(item.qi) + " Qi" : tr("STOREITEMUNAVAILABLE"),
                             {.font = FONTS::LMEDIUM, .align = LEFT, .maxscale = 0.7});
    }
    row->addChild({.pos = {left + nameWidth, 0}, .size = {width - nameWidth, height}})
        ->addAdaptedText(priceOf(item, forRealMoney), {.align = RIGHTMID, .maxscale = 0.8});
    row->addMouseUpHandler([item] { Store::showStoreItemInfo(item); });
    return row;
}

std::string headingOf(const ItemList& list, Group group) {
    switch (group) {
    case AVAILABLE:
        return tr("STOREAVAILABLEITEMS");
    case OTHER:
        return list.forRealMoney ? tr("STOREUSDITEMS") : tr("STOREEXPENSIVEITEMS");
    default:
        return tr("STORELOCKEDITEMS");
    }
}

void showRows(const ElementRef& viewElement, const ItemListRef& items, const std::string& title, bool isSearch,
              const Shared<double>& position = 0.) {
    viewElement->kill(true);
    const ScrollableList list = MVMenu::prepareScrollableList(viewElement, {.firstBarSize = barHeight});
    addTitle(list, title);
    MVMenu::addBottomBloodSmudge(list.secondBar, 2);
    const auto build = [items, holder = list.listingHolder](size_t place) {
        const auto [group, item] = items->rows[place];
        const double y = double(place) * rowHeight;
        return item ? showStoreListItem(holder, y, *item, items->forRealMoney, group == LOCKED)
                    : showHeading(holder, y, headingOf(*items, group));
    };
    MVMenu::scrollRows(list, RowsOnDemand{items->rows.size(), rowHeight, build}, {.posShift = position});
    StoreInternal::onNewBalance(
        viewElement, [=] { showRows(viewElement, groupItems(items->items, isSearch), title, isSearch, position); });
}
}

StoreInternal::StoreColumns StoreInternal::addColumns(const ElementRef& viewElement) {
    const double quarter = viewElement->size.w / 4;
    const auto add = [&](int from, int quarters) {
        return viewElement->addChild({.pos = {from * quarter + 5, 0},
                                      .size = {quarters * quarter - 10, viewElement->size.h},
                                      .bgColor = MV_MENU_DEFAULT_BG_COLOR});
    };
    Store::ItemView = add(3, 1);
    return {add(0, 1), add(1, 2)};
}

void StoreInternal::listCategories(const ElementRef& column, CategoryList categories) {
    const double height = math::clamp(WIN_H / 18, 45, 55);
    const ScrollableList list =
        MVMenu::prepareScrollableList(column, {.firstBarSize = barHeight, .secondBarSize = height});
    addTitle(list, categories.title);
    MVMenu::addBottomBloodSmudge(list.secondBar, 1);

    std::vector<ElementRef> rows;
    const Shared<ElementRef> selected;
    for (size_t i = 0; i < categories.names.size(); ++i) {
        auto row = MVMenu::spawnRow(list.listingHolder, i, height);
        row->addChild({.shift = {15, 3}})->addAdaptedText(categories.names[i], {.align = LEFTMID, .maxscale = 0.9});
        const auto select = [row, selected] {
            if (*selected) (*selected)->bgColor = MV_MENU_DEFAULT_BG_COLOR;
            *selected = row;
            row->bgColor = MV_MENU_DEFAULT_DARKER_COLOR;
        };
        if (categories.selected == i) select();
        row->addMouseUpHandler([select, marks = categories.selected.has_value(), open = categories.open, i] {
            if (marks) select();
            open(i);
        });
        rows.push_back(row);
    }
    auto bar = MVMenu::scrollRows(list, rows);
    const double beyond = double(categories.selected.value_or(0) + 1) * height - list.listingHolder->size.h;
    if (beyond <= 0) return;
    list.listingHolder->moveTo({}, -beyond, true);
    bar->listReload();
}

std::optional<int> Store::getItemMainSection(const StoreItem& item) {
    using namespace StoreInternal;
    if (isIn(Categories::Colors, item.catid)) return Tabs::Colors;
    if (isIn(Categories::Advanced, item.catid)) return Tabs::Advanced;
    if (isIn(Categories::Account, item.catid)) return Tabs::Account;
    return {};
}

void Store::showSectionItems(const ElementRef& viewElement, std::optional<int> catid, std::string_view searchString,
                             std::optional<std::vector<StoreItem>> itemsList, bool itemShown) {
    const bool isSearch = !searchString.empty();
    const ItemListRef list = groupItems(itemsList ? std::move(*itemsList)
                                        : catid   ? itemsOf(*catid)
                                                  : std::vector<StoreItem>(),
                                        isSearch);
    if (list->rows.empty()) {
        viewElement->kill(true);
        MVMenu::addBottomBloodSmudge(viewElement, 2);
        viewElement->addChild({.shift = {20, 20}})->addAdaptedText(tr("STORENOITEMSTODISPLAY"));
        return showStoreItemInfo({});
    }
    showRows(viewElement, list, tr("STOREVIEWING") + " " + getCategoryInfo(*catid).name, isSearch);
    if (!itemShown) showStoreItemInfo(*list->rows[1].item);
}

void Store::showStoreSection(const StorePlace& at) {
    std::optional<StoreItem> item;
    if (at.itemid) item = getItemInfo(*at.itemid);
    const int tab =
        at.section ? *at.section : (item ? getItemMainSection(*item) : std::nullopt).value_or(Store::Tabs::Colors);
    const auto [title, categories] = GetStoreSection(tab);
    size_t place = size_t(at.sectionid.value_or(1)) - 1;
    if (item)
        if (const auto own = std::ranges::find(categories, item->catid); own != categories.end())
            place = size_t(own - categories.begin());
    LastSection = tab;

    MV_MENU_SPECIAL_SCREEN_ISOPEN = SideScreen::NONE; // the balances lead here from the inventory too
    MVMenu::clearNavSection();
    MVMenu::showNavigationBar(getNavigation(), {.customNav = true, .customNavHighlight = true, .selectedId = tab});
    if (!Ready) return awaitCatalogue(MVMenu::CurrentSection, [at] { showStoreSection(at); });
    usage_event("storesection");
    const auto columns = StoreInternal::addColumns(MVMenu::CurrentSection);
    const auto showCategory = [items = columns.items, categories](size_t place, bool itemShown) {
        LastSectionId = int(place) + 1;
        showSectionItems(items, place < categories.size() ? std::optional(categories[place]) : std::nullopt, {}, {},
                         itemShown);
    };
    showCategory(place, item.has_value());
    if (item) showStoreItemInfo(item);

    std::vector<std::string> names;
    for (const int category : categories) names.push_back(getCategoryInfo(category).name);
    StoreInternal::listCategories(columns.categories,
                                  {.title = title, .names = names, .selected = place, .open = [showCategory](size_t i) {
                                       showCategory(i, false);
                                   }});
    showSearchBar();
}
