#include "client/base/characters.h"
#include "client/store/internal.h"
#include "engine/clock.h"
#include "engine/console.h"
#include "engine/downloads.h"
#include <ranges>

// What the player owns: a list at the left, and at the right what can be done with one item or with all that are
// selected.

namespace {

using StoreInternal::InventoryItems;

constexpr int pageSize = 100;
constexpr double doubleClick = 0.5 - 1e-6; // seconds; half of one is too slow, however the clock rounds

// Also of the bars over and under the list, which cover the rows that lie partly outside.
double rowHeight() { return math::clamp(WIN_H / 14, 50, 60); }

// What the callbacks of one built page share.
struct Page {
    InventoryItems items; // of the whole list
    InventoryPageOptions options;
    InventoryItems shown = {};                  // those on the page
    InventoryItemRef marked = {}, clicked = {}; // whose row is highlighted, and was clicked last
    ElementRef markedRow = {};
    double clickTime = 0;
};
using PageRef = std::shared_ptr<Page>;

SearchBar searchBar; // stands in the current section, and is replaced with the page

void showAnew(const PageRef& page, int number) {
    *Store::InventoryListShift = 0;
    page->options.page = number;
    Store::showInventoryPage(page->items, page->options);
}

InventoryItems matching(const InventoryItems& items, const std::string& search) {
    if (search.empty()) return items;
    const std::string wanted = lowerCase(search);
    const auto has = [&](const std::string& name) { return lowerCase(name).find(wanted) != std::string::npos; };
    InventoryItems found;
    for (const InventoryItemRef& item : items)
        if (has(Store::getItemInfo(item->itemid).itemname) || has(item->setname)) found.push_back(item);
    return found;
}

// Leaves the items of one page, and tells how many pages there are. Each list remembers its own, and so does a search.
int cutToPage(Page& page) {
    InventoryPageOptions& options = page.options;
    InventoryItems& shown = page.shown;
    const int pages = (int(shown.size()) + pageSize - 1) / pageSize;
    int& number = Store::InventoryPage[options.pageId + (options.search.empty() ? "" : "?" + options.search)];
    number = options.page.value_or(number);
    if (number < 1 || number > pages) number = 1;
    options.page = number;
    const auto part = shown | std::views::drop((number - 1) * pageSize) | std::views::take(pageSize);
    shown = InventoryItems(part.begin(), part.end());
    return pages;
}

// ---- The bars over and under the list

void addModesOrTitle(const ElementRef& bar, const PageRef& page) {
    if (!page->options.mode)
        return bar->addChild({.pos = {15, 5}, .size = {bar->size.w / 2 - 20, bar->size.h - 10}})
            ->addAdaptedText(page->options.title,
                             {.font = FONTS::BIG, .align = LEFTMID, .maxscale = MVMenu::headingScale(0.55)});
    constexpr std::pair<int, std::string_view> modes[] = {
        {INVENTORY_DEACTIVATED, "STOREDEACTIVATEDINVENTORY"_key},
        {INVENTORY_ACTIVATED, "STOREACTIVATEDINVENTORY"_key},
        {INVENTORY_ALL, "STOREINVENTORYALLITEMS"_key},
    };
    std::vector<DropdownElement> choices;
    for (const auto& [mode, name] : modes)
        choices.push_back({.text = tr(name),
                           .action =
                               [mode] {
                                   *Store::InventoryListShift = 0;
                                   Store::showInventory(mode);
                               },
                           .selected = mode == page->options.mode});
    auto holder = bar->addChild({.pos = {5, 5},
                                 .size = {std::min(bar->size.w * 0.45, 350.), bar->size.h - 10},
                                 .bgColor = MV_MENU_DEFAULT_BG_COLOR,
                                 .shapeType = ROUNDED,
                                 .rounded = 4});
    const DropdownRef dropdown = MVMenu::spawnDropdown(
        holder, std::move(choices),
        {.elementHeight = bar->size.h - 10, .textSettings = {.scale = 0.8}, .listTextSettings = {.scale = 0.8}});
    if (!page->options.search.empty()) dropdown->selectedElement->deactivate(true);
}

void addPager(const ElementRef& bar, const PageRef& page, int pages) {
    MVMenu::spawnPager(bar->addChild({.pos = {bar->size.w / 2, 5}, .size = {bar->size.w / 2 - 5, bar->size.h - 10}}),
                       *page->options.page, pages, [page](int number) { showAnew(page, number); });
}

// The box and its text are one control.
void addEmptySetsToggle(const ElementRef& bar) {
    const double height = bar->size.h, side = height / 2;
    const auto invert = [] {
        Store::showInventory({}, !Store::InventoryShowEmptySets);
        UIElement::handleMouseHover(MOUSE_X, MOUSE_Y);
    };
    const ElementRef box =
        MVMenu::spawnToggle2(bar, {.x = 15, .y = side / 2, .w = side, .h = side}, Store::InventoryShowEmptySets, invert)
            ->button;
    auto label = bar->addChild({.pos = {side + 20, 5},
                                .size = {bar->size.w / 2 - side - 20, height - 10},
                                .hoverColor = {0, 0, 0, 0.1},
                                .shapeType = ROUNDED,
                                .rounded = 4,
                                .interactive = true});
    auto text = label->addChild({.shift = {10, 0}});
    text->addAdaptedText(tr("STORESHOWEMPTYSETS"), {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.8});
    text->size.w = MVMenu::getTextSize(*text).w;
    label->size.w = text->size.w + 20;
    label->addMouseUpHandler(invert);
    label->addCustomDisplay([label = label.get(), box = box.get()] {
        if (label->hoverState == BTN_HVR && box->hoverState == BTN_NONE) box->hoverState = BTN_HVR;
        if (box->hoverState == BTN_HVR && label->hoverState == BTN_NONE) label->hoverState = BTN_HVR;
    });
}

// ---- Rows

bool isSelected(const InventoryItemRef& item) {
    return std::ranges::any_of(Store::InventorySelectedItems,
                               [&](const InventoryItemRef& other) { return other->inventid == item->inventid; });
}

void select(const InventoryItemRef& item, bool isWanted) {
    auto& selection = Store::InventorySelectedItems;
    std::erase_if(selection, [&](const InventoryItemRef& other) { return other->inventid == item->inventid; });
    if (isWanted) selection.push_back(item);
    selection.empty() ? Store::showInventoryItem(Store::InventoryCurrentItem) : Store::showSelectionControls();
}

std::string rowName(const InventoryItem& item, const StoreItem& info) {
    if (!item.setname.empty()) return item.setname;
    return StoreInternal::nameWithLevel(item, info) + (item.flamename.empty() ? "" : ": " + item.flamename);
}

// Where it is worn, or how much a set holds.
std::string secondLine(const InventoryItem& item, const StoreItem& info) {
    using namespace StoreCategory;
    if (!in_array(info.catid, std::array<int, 3>{Sets, Flames, Objects3D})) return "";
    if (!item.bodypartname.empty())
        return tr(Store::Models.contains(item.itemid) ? "INVENTORY3DITEMFOR"_key : "STOREFLAMEBODYPART"_key) + " " +
               item.bodypartname;
    if (!item.isSet()) return "";
    if (item.contents.empty()) return tr("STORESETEMPTY") + " " + tr("STORESETITEMNAME");
    return num(item.contents.size()) + " " + lowerCase(tr("STOREITEMSINSET"));
}

void addTexts(const ElementRef& place, const InventoryItem& item, const StoreItem& info) {
    const std::string below = secondLine(item, info);
    const double width = place->size.w, height = place->size.h, nameHeight = below.empty() ? height : height * 2 / 3;
    const bool hasEffects = item.effectid > 0 && info.catid != StoreCategory::ItemEffects;
    auto name = place->addChild({.size = {hasEffects ? width * 0.6 : width, nameHeight}});
    name->addAdaptedText(rowName(item, info), {.align = LEFTMID, .maxscale = 0.85});
    if (!below.empty())
        place->addChild({.pos = {0, nameHeight - 4}, .size = {width, height - nameHeight}})
            ->addAdaptedText(below, {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.65});
    if (!hasEffects) return;
    const bool readsFromRight = LEFTMID == RIGHTMID;
    if (readsFromRight) name->moveTo(width - name->size.w);
    const double taken = MVMenu::getTextSize(*name).w + 10;
    Store::showItemEffectCapsules(
        item, place->addChild({.pos = {readsFromRight ? 0 : taken, 0}, .size = {width - taken, nameHeight}}));
}

void addAction(const ElementRef& row, const Rect& rect, const InventoryItemRef& item) {
    const auto add = [&](std::string_view text, Callback<void()> action) {
        MVMenu::spawnButton(row, rect, tr(text), std::move(action), MV_MENU_BUTTON_TRANS);
    };
    if (item->unpackable)
        add("STOREITEMUNPACK"_key, [item] { StoreInternal::askToUnpack(item); });
    else if (item->activateable && item->active)
        add("STOREITEMDEACTIVATE"_key, [item] { StoreInternal::askToDeactivate({item}); });
    else if (item->activateable)
        add("STOREITEMACTIVATE"_key, [item] { StoreInternal::askToActivate({item}); });
}

void mark(const PageRef& page, const InventoryItemRef& item, const ElementRef& row) {
    if (page->markedRow) page->markedRow->bgColor = MV_MENU_DEFAULT_BG_COLOR;
    page->marked = item;
    page->markedRow = row;
    row->bgColor = MV_MENU_DEFAULT_DARKER_COLOR;
}

void click(const PageRef& page, const InventoryItemRef& item, const ElementRef& row) {
    const double now = clock_real(), last = std::exchange(page->clickTime, now);
    const bool isDouble = std::exchange(page->clicked, item) == item && now - last < doubleClick;
    if (isDouble && !item->contents.empty()) {
        Store::InventoryCurrentItem = nullptr;
        return StoreInternal::showSetContents(item, tr("STOREITEMSINSET"));
    }
    mark(page, item, row);
    Store::showInventoryItem(item);
}

ElementRef addRow(const PageRef& page, const ElementRef& holder, size_t place) {
    const InventoryItemRef item = page->shown[place];
    const StoreItem info = Store::getItemInfo(item->itemid);
    const double height = rowHeight(), width = holder->size.w;
    auto row = MVMenu::spawnRow(holder, place, height);
    row->hoverColor = MV_MENU_DEFAULT_DARKEST_COLOR; // the usual one marks a row
    if (item == page->marked) mark(page, item, row);

    const double icon = height - 8, box = height / 2, action = std::min(width / 5, 140.);
    const Rect iconPlace{10, 4, icon, icon};
    info.isTexture() ? Store::showItemIcon(row, iconPlace, *item) : Store::showItemIcon(row, iconPlace, item->itemid);
    const double left = icon + 20, right = width - box - 30 - action;
    addTexts(row->addChild({.pos = {left, 0}, .size = {right - left - 10, height}}), *item, info);
    addAction(row, {right, height / 6, action, height * 2 / 3}, item);
    if (!item->isSet())
        MVMenu::spawnToggle2(row, {.x = -box - 15, .y = box / 2, .w = box, .h = box}, isSelected(item),
                             [item](bool isWanted) { select(item, isWanted); })
            ->button->bgColor = MV_MENU_DEFAULT_DARKER_COLOR;

    row->addMouseUpHandler([page, item, row] { click(page, item, row); });
    return row;
}

void renew(InventoryPageOptions options) {
    const ElementRef typedIn = searchBar.field && searchBar.field->keyboard ? searchBar.field : nullptr;
    if (!Store::Inventory) return Store::prepareInventory(); // another player's
    if (in_array(options.set, *Store::Inventory))
        Store::showInventoryPage(options.set->contents, options);
    else
        Store::showInventory();
    if (!typedIn || !searchBar.field) return;
    *searchBar.field->textfieldstr = *typedIn->textfieldstr;
    searchBar.field->textfieldindex = typedIn->textfieldindex;
    searchBar.field->btnDown(1, 0, 0);
}

void renewWithInventory(const PageRef& page) {
    const ElementRef owner = Store::InventoryView->addChild({});
    for (Change* change : {&Store::InventoryChanged, &Store::CatalogueChanged})
        change->listen(owner, [page] { renew(page->options); });
}

void addRows(const ScrollableList& list, const PageRef& page) {
    if (page->shown.empty()) list.listingView->addChild({.shift = {20, 20}})->addAdaptedText(tr("STOREINVENTORYEMPTY"));
    const auto build = [page, holder = list.listingHolder](size_t place) { return addRow(page, holder, place); };
    MVMenu::scrollRows(list, RowsOnDemand{page->shown.size(), rowHeight(), build},
                       {.posShift = Store::InventoryListShift});
}
}

void StoreInternal::showSetContents(const InventoryItemRef& set, const std::string& title) {
    Store::InventoryLastListShift = *Store::InventoryListShift;
    *Store::InventoryListShift = 0;
    Store::showInventoryPage(set->contents, {.title = title + ": " + set->displayName(),
                                             .set = set,
                                             .pageId = "invid" + num(set->inventid),
                                             .showBack = true});
}

void Store::showInventorySearchBar(const std::string& searchString, const std::vector<InventoryItemRef>& items,
                                   const InventoryPageOptions& options) {
    if (searchBar.holder) searchBar.holder->kill();
    searchBar = MVMenu::spawnSearchBar(searchString, tr("STORESEARCHHINT")).value_or(SearchBar());
    if (!searchBar.field) return;
    searchBar.field->addEnterAction([items, options](const std::string& text) {
        *InventoryListShift = 0;
        InventoryPageOptions found = options;
        found.search = text;
        found.page = text.empty() ? std::nullopt : std::optional(1);
        showInventoryPage(items, found);
    });
}

void Store::showInventoryPage(const std::vector<InventoryItemRef>& items, const InventoryPageOptions& options) {
    const auto page = std::make_shared<Page>(Page{.items = items, .options = options, .marked = InventoryCurrentItem});
    InventorySearch = page->options.search;
    MVMenu::showNavigationBar(getInventoryNavigation(page->options.showBack || !InventorySearch.empty()),
                              {.customNav = true});
    InventoryView->kill(true);
    const ScrollableList list = MVMenu::prepareScrollableList(InventoryView, {.firstBarSize = rowHeight()});
    addModesOrTitle(list.firstBar, page);
    page->shown = matching(page->items, InventorySearch);
    if (const int pages = cutToPage(*page); pages > 1) addPager(list.firstBar, page, pages);
    MVMenu::addBottomBloodSmudge(list.secondBar);
    addEmptySetsToggle(list.secondBar);
    MVMenu::spawnButton(
        list.secondBar, {-205, 5, 200, list.secondBar->size.h - 10}, tr("STOREINVENTORYRELOAD"),
        [] { prepareInventory(true); }, MV_MENU_BUTTON_TRANS);
    showInventorySearchBar(InventorySearch, page->items, page->options);
    addRows(list, page);
    renewWithInventory(page);

    if (!InventorySelectedItems.empty()) return showSelectionControls();
    showInventoryItem(InventoryCurrentItem || page->shown.empty() ? InventoryCurrentItem : page->shown[0]);
}

void Store::showInventory(std::optional<int> mode, std::optional<bool> showSets) {
    usage_event("storeinventory");
    const ElementRef& viewElement = MVMenu::CurrentSection;
    viewElement->kill(true);
    if (mode && *mode != InventoryMode) InventoryCurrentItem = nullptr;
    InventoryMode = mode.value_or(InventoryMode);
    if (InventoryMode == INVENTORY_STARTUP)
        InventoryMode = getInventory(INVENTORY_DEACTIVATED).empty() ? INVENTORY_ACTIVATED : INVENTORY_DEACTIVATED;
    InventoryShowEmptySets = showSets.value_or(InventoryShowEmptySets);
    InventoryItems items = getInventory(InventoryMode);
    if (!InventoryShowEmptySets)
        std::erase_if(items, [](const InventoryItemRef& item) { return item->isSet() && item->contents.empty(); });

    const double width = viewElement->size.w, height = viewElement->size.h, panel = std::min(width * 0.3, 400.);
    const auto add = [&](double from, double to) {
        return viewElement->addChild(
            {.pos = {from + 5, 0}, .size = {to - from - 10, height}, .bgColor = MV_MENU_DEFAULT_BG_COLOR});
    };
    InventoryView = add(0, width - panel);
    const ElementRef side = add(width - panel, width);
    MVMenu::addBottomBloodSmudge(side, 2);
    InventoryItemView = side->addChild({});
    showInventoryPage(items, {.mode = InventoryMode, .pageId = "page" + num(InventoryMode), .search = InventorySearch});
}

void Store::prepareInventory(bool reload) {
    const ElementRef view = MVMenu::beginSideScreen(SideScreen::INVENTORY, getInventoryNavigation());
    if (!reload && Inventory) return showInventory();
    StoreInternal::refreshInventory();
    awaitInventory(view, [] { showInventory(); });
}
