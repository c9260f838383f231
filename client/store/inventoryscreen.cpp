#include "client/base/characters.h"
#include "client/store/internal.h"
#include "engine/console.h"
#include <ranges>

// What the player owns: a list at the left, and at the right what can be done with one item or with all that are
// selected.

namespace {

using namespace StoreInternal;

constexpr int pageSize = 100;

// How the player left it.
struct Screen {
    int InventoryMode = INVENTORY_STARTUP;
    bool InventoryShowEmptySets = false;
    std::string InventorySearch = {};
    std::map<std::string, int> InventoryPage = {}; // of each list, and of each search in it
    double InventoryLastListShift = 0;             // where the list stood before a set was opened
} screen;
ElementRef InventoryView;
SearchBar searchBar;

// What the callbacks of one built page share.
struct Page {
    InventoryItemRef set; // whose contents it lists; none: all that the mode shows
    std::string title;    // in the first case
    int number = 0;       // from 1; 0: where the list was left
    int pages = 0;
    InventoryItems items = {};
    Marked marked = {};
    DoubleClick<InventoryItemRef> isDouble = {};
};
using PageRef = std::shared_ptr<Page>;
void showInventoryPage(const Page& wanted);

// Also of the bars over and under the list, which cover the rows that lie partly outside.
double rowHeight() { return math::clamp(WIN_H / 14, 50, 60); }

// ---- The items of a page

InventoryItems listedItems(const Page& page) {
    if (page.set) return page.set->contents;
    InventoryItems items = Store::getInventory(screen.InventoryMode);
    if (!screen.InventoryShowEmptySets)
        std::erase_if(items, [](const InventoryItemRef& item) { return item->isSet() && item->contents.empty(); });
    return items;
}

void fill(Page& page) {
    const std::string& search = screen.InventorySearch;
    page.items = listedItems(page);
    const auto isNamed = [wanted = lowerCase(search)](const std::string& name) {
        return lowerCase(name).find(wanted) != std::string::npos;
    };
    if (!search.empty())
        std::erase_if(page.items,
                      [&](const InventoryItemRef& item) { return !isNamed(item->name()) && !isNamed(item->setname); });
    page.pages = (int(page.items.size()) + pageSize - 1) / pageSize;
    const std::string list = page.set ? "invid" + num(page.set->inventid) : "page" + num(screen.InventoryMode);
    int& number = screen.InventoryPage[list + "?" + search];
    if (page.number) number = page.number;
    if (number < 1 || number > page.pages) number = 1;
    page.number = number;
    const auto part = page.items | std::views::drop((number - 1) * pageSize) | std::views::take(pageSize);
    page.items = InventoryItems(part.begin(), part.end());
}

// ---- The bars over and under the list

void addModes(const ElementRef& bar) {
    constexpr std::pair<int, std::string_view> modes[] = {{INVENTORY_DEACTIVATED, "STOREDEACTIVATEDINVENTORY"_key},
                                                          {INVENTORY_ACTIVATED, "STOREACTIVATEDINVENTORY"_key},
                                                          {INVENTORY_ALL, "STOREINVENTORYALLITEMS"_key}};
    std::vector<DropdownElement> choices;
    for (const auto& [mode, name] : modes)
        choices.push_back({.text = tr(name),
                           .action =
                               [mode] {
                                   *Store::InventoryListShift = 0;
                                   Store::showInventory(mode);
                               },
                           .selected = mode == screen.InventoryMode});
    auto holder = addPart(bar, Area(bar, 5, 5).takeLeft(std::min(bar->size.w * 0.45, 350.)),
                          {.bgColor = MV_MENU_DEFAULT_BG_COLOR, .shapeType = ROUNDED, .rounded = 4});
    const DropdownRef dropdown = MVMenu::spawnDropdown(
        holder, std::move(choices),
        {.elementHeight = holder->size.h, .textSettings = {.scale = 0.8}, .listTextSettings = {.scale = 0.8}});
    if (!screen.InventorySearch.empty()) dropdown->selectedElement->deactivate(true);
}

void fillFirstBar(const ElementRef& bar, const PageRef& page) {
    const auto [left, right] = inColumns({bar, 5, 5}, {REST, REST});
    if (page->set)
        MVMenu::spawnTitle(bar, Area(left, 10, 0, 5, 0), page->title, 0.55, LEFTMID);
    else
        addModes(bar);
    if (page->pages > 1)
        MVMenu::spawnPager(addPart(bar, right), page->number, page->pages, [page](int number) {
            *Store::InventoryListShift = 0;
            showInventoryPage({page->set, page->title, number});
        });
}

// The box and its text are one control.
void addEmptySetsToggle(const ElementRef& bar) {
    const double side = bar->size.h / 2;
    Area rest(bar, 15, 5, bar->size.w / 2, 5);
    const auto invert = [] {
        Store::showInventory({}, !screen.InventoryShowEmptySets);
        UIElement::handleMouseHover(MOUSE_X, MOUSE_Y);
    };
    const ElementRef box =
        MVMenu::spawnToggle2(bar, centred(rest.takeLeft(side, 5), side), screen.InventoryShowEmptySets, invert)->button;
    auto label =
        addPart(bar, rest, {.hoverColor = {0, 0, 0, 0.1}, .shapeType = ROUNDED, .rounded = 4, .interactive = true});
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

void showInventorySearchBar(const PageRef& page) {
    // Another inventory may arrive while he types.
    const ElementRef typedIn = searchBar.field && searchBar.field->keyboard ? searchBar.field : nullptr;
    if (searchBar.holder) searchBar.holder->kill();
    searchBar = MVMenu::spawnSearchBar(screen.InventorySearch, tr("STORESEARCHHINT")).value_or(SearchBar());
    const ElementRef& field = searchBar.field;
    if (!field) return;
    field->addEnterAction([page](const std::string& text) {
        *Store::InventoryListShift = 0;
        searchBar.field = nullptr; // he has typed it
        screen.InventorySearch = text;
        showInventoryPage({page->set, page->title, text.empty() ? 0 : 1});
    });
    if (!typedIn) return;
    *field->textfieldstr = *typedIn->textfieldstr;
    field->textfieldindex = typedIn->textfieldindex;
    field->btnDown(1, 0, 0);
}

// ---- Rows

void select(const InventoryItemRef& item, bool isWanted) {
    auto& selection = Store::InventorySelectedItems;
    std::erase(selection, item);
    if (isWanted) selection.push_back(item);
    selection.empty() ? Store::showInventoryItem(Store::InventoryCurrentItem) : Store::showSelectionControls();
}

std::string rowName(const InventoryItem& item, const StoreItem& info) {
    if (!item.setname.empty()) return item.setname;
    return nameWithLevel(item, info) + (item.flamename.empty() ? "" : ": " + item.flamename);
}

// Where it is worn, or how much a set holds.
std::string secondLine(const InventoryItem& item, const StoreItem& info) {
    using namespace StoreCategory;
    if (!in_array(info.catid, std::array<int, 3>{Sets, StoreCategory::Flames, Objects3D})) return "";
    if (!item.bodypartname.empty())
        return tr(Store::Models.contains(item.itemid) ? "INVENTORY3DITEMFOR"_key : "STOREFLAMEBODYPART"_key) + " " +
               bodyPart(item);
    if (!item.isSet()) return "";
    if (item.contents.empty()) return tr("STOREEMPTYSET");
    return num(item.contents.size()) + " " + lowerCase(tr("STOREITEMSINSET"));
}

void addTexts(const ElementRef& place, const InventoryItem& item, const StoreItem& info) {
    const std::string below = secondLine(item, info);
    const double height = place->size.h, nameHeight = below.empty() ? height : height * 2 / 3;
    auto [upper, lower] = inRows(place, {nameHeight, REST});
    const bool hasEffects = item.effectid > 0 && info.catid != StoreCategory::ItemEffects;
    const ElementRef name = MVMenu::spawnLabel(place, hasEffects ? Area(upper).takeStart(upper.w * 0.6) : upper,
                                               rowName(item, info), {.align = LEFTMID, .maxscale = 0.85});
    if (!below.empty())
        MVMenu::spawnLabel(place, Area(lower, 0, -4, 0, 4), below,
                           {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.65});
    if (!hasEffects) return;
    upper.takeStart(MVMenu::getTextSize(*name).w, 10);
    Store::showItemEffectCapsules(item, addPart(place, upper));
}

void addAction(const ElementRef& row, const Rect& rect, const InventoryItemRef& item) {
    const auto add = [&](std::string_view text, Callback<void()> action) {
        MVMenu::spawnButton(row, rect, tr(text), std::move(action), MV_MENU_BUTTON_TRANS)->about =
            num(item->inventid) + tr(text);
    };
    if (item->unpackable)
        add("STOREITEMUNPACK"_key, [item] { askToUnpack(item); });
    else if (item->activateable && item->active)
        add("STOREITEMDEACTIVATE"_key, [item] { askToDeactivate({item}); });
    else if (item->activateable)
        add("STOREITEMACTIVATE"_key, [item] { askToActivate({item}); });
}

void click(const PageRef& page, const InventoryItemRef& item, const ElementRef& row) {
    if (page->isDouble(item) && !item->contents.empty()) {
        Store::InventoryCurrentItem = nullptr;
        return showSetContents(item, tr("STOREITEMSINSET"));
    }
    page->marked.mark(row);
    Store::showInventoryItem(item);
}

void fillRow(const PageRef& page, const ElementRef& row, size_t place) {
    const InventoryItemRef item = page->items[place];
    const StoreItem info = Store::getItemInfo(item->itemid);
    row->about = num(item->inventid);
    row->hoverColor = MV_MENU_DEFAULT_DARKEST_COLOR; // the usual one marks a row
    if (item == Store::InventoryCurrentItem) page->marked.mark(row);

    const double height = row->size.h, iconSide = height - 8, boxSide = height / 2,
                 actionWidth = std::min(row->size.w / 5, 140.);
    Area rest(row, 10, 0, 15, 0);
    const Area icon = centred(rest.takeStart(iconSide, 10), iconSide),
               texts = rest.takeStart(rest.w - actionWidth - boxSide - 25, 10),
               action = rest.takeStart(actionWidth, 15);
    if (info.isTexture())
        Store::showItemIcon(row, icon, *item);
    else
        Store::showItemIcon(row, icon, item->itemid);
    addTexts(addPart(row, texts), *item, info);
    addAction(row, Area(action, 0, height / 6), item);
    if (!item->isSet())
        MVMenu::spawnToggle2(row, centred(rest, boxSide), in_array(item, Store::InventorySelectedItems),
                             [item](bool isWanted) { select(item, isWanted); })
            ->button->bgColor = MV_MENU_DEFAULT_DARKER_COLOR;
    row->addMouseUpHandler([page, item, row] { click(page, item, row); });
}

// ---- The screen

std::vector<MenuNavButton> getInventoryNavigation(bool showBack = false) {
    const auto back = [] {
        if (screen.InventorySearch.empty()) {
            *Store::InventoryListShift = screen.InventoryLastListShift;
            if (InventoryItemRef& item = Store::InventoryCurrentItem) item = item->parentset.lock();
        }
        screen.InventorySearch.clear();
        Store::showInventory();
    };
    return {{.text = tr("NAVBUTTONTOMAIN"), .action = Store::Quit},
            {.text = tr("NAVBUTTONBACK"), .action = back, .hidden = !showBack}};
}

// The inventory may come again at any time, and another player may log in.
void renew(const Page& page) {
    if (!Store::Inventory) return Store::prepareInventory();
    const bool isThere = in_array(page.set, *Store::Inventory);
    showInventoryPage({isThere ? page.set : nullptr, page.title});
}

void showInventoryPage(const Page& wanted) {
    const auto page = std::make_shared<Page>(wanted);
    fill(*page);
    MVMenu::showNavigationBar(getInventoryNavigation(page->set || !screen.InventorySearch.empty()),
                              {.customNav = true});
    MVMenu::OpenAgain = [again = Page{page->set, page->title}] {
        Store::prepareInventory();
        if (again.set) renew(again);
    };
    InventoryView->kill(true);
    InventoryItemView->kill(true);
    const ScrollableList list = MVMenu::showList(
        InventoryView, {.emptyText = tr("STOREINVENTORYEMPTY"),
                        .count = page->items.size(),
                        .rowHeight = rowHeight(),
                        .fill = [page](const ElementRef& row, size_t place) { fillRow(page, row, place); },
                        .firstBarSize = rowHeight(),
                        .position = Store::InventoryListShift});
    fillFirstBar(list.firstBar, page);
    addEmptySetsToggle(list.secondBar);
    MVMenu::spawnButton(
        list.secondBar, Area(list.secondBar, 5, 5).takeRight(200), tr("STOREINVENTORYRELOAD"),
        [] { Store::prepareInventory(true); }, MV_MENU_BUTTON_TRANS);
    showInventorySearchBar(page);
    for (Change* change : {&Store::InventoryChanged, &Store::CatalogueChanged})
        change->listen(list.toReload, [page] { renew(*page); });

    if (!Store::InventorySelectedItems.empty()) return Store::showSelectionControls();
    if (!Store::InventoryCurrentItem && !page->items.empty()) Store::InventoryCurrentItem = page->items[0];
    Store::showInventoryItem(Store::InventoryCurrentItem);
}
}

void StoreInternal::forgetInventoryScreen() {
    screen = {};
    *Store::InventoryListShift = 0;
    Store::InventoryCurrentItem = nullptr;
    Store::ClearInventorySelectedItems();
}

void StoreInternal::showSetContents(const InventoryItemRef& set, const std::string& title) {
    screen.InventoryLastListShift = std::exchange(*Store::InventoryListShift, 0);
    screen.InventorySearch.clear();
    showInventoryPage({set, title + ": " + set->displayName()});
}

void Store::showInventory(std::optional<int> mode, std::optional<bool> showSets) {
    usage_event("storeinventory");
    if (mode && *mode != screen.InventoryMode) InventoryCurrentItem = nullptr;
    screen.InventoryMode = mode.value_or(screen.InventoryMode);
    if (screen.InventoryMode == INVENTORY_STARTUP)
        screen.InventoryMode =
            getInventory(INVENTORY_DEACTIVATED).empty() ? INVENTORY_ACTIVATED : INVENTORY_DEACTIVATED;
    screen.InventoryShowEmptySets = showSets.value_or(screen.InventoryShowEmptySets);

    const ElementRef& view = MVMenu::CurrentSection;
    view->kill(true);
    const auto [items, side] = MVMenu::addPanels(view, {REST, std::min(view->size.w * 0.3, 400.)});
    InventoryView = items;
    MVMenu::addBottomBloodSmudge(side, 2);
    InventoryItemView = side->addChild({});
    showInventoryPage({});
}

void Store::prepareInventory(bool reload) {
    const ElementRef view = MVMenu::beginSideScreen(SideScreen::INVENTORY, getInventoryNavigation());
    if (!reload && Inventory) return showInventory();
    Store::refreshInventory();
    awaitInventory(view, [] { showInventory(); });
}
