#include "client/base/characters.h"
#include "client/base/helpers.h"
#include "client/data/player.h"
#include "client/market/internal.h"
#include "client/ui/finger.h"

// Where the player chooses what to trade: items that he owns, or one of the catalogue that he would like to have.

namespace {

constexpr int pageSize = 100, mostAtOnce = 20;
constexpr double footHeight = 100;
double pickHeight() { return fingerRow(math::clamp(WIN_H / 18, 40, 50)); }

struct Picker {
    std::optional<int> itemid;
    MarketOfferRef target; // a request: one item is sold to it
    MarketItems items, selected;
    ElementRef view = {};
    int page = 1; // of the whole list, which keeps its place while a set is open
    Shared<double> position = 0.;
};
using PickerRef = std::shared_ptr<Picker>;

// ---- Rows

std::string nameOf(const MarketInventoryItem& item) {
    std::string name = item.item.itemname;
    if (item.itemid == ITEM_FLAME) name += ": " + item.flamename;
    if (item.isSet())
        name +=
            ": " + item.setname + " (" + counted(double(item.contents.size()), "STOREITEM"_key, "WORDITEMS"_key) + ")";
    if (const InventoryItemRef set = item.parentset.lock()) {
        const std::string where = " (" + tr("STORESETITEMNAME") + ": " + set->setname + ")";
        name += replaced(where, " ", " ^" + num(COLORS::ANTIQUEWHITE2)); // a line begins without a colour
    }
    return name;
}

auto findSelected(const PickerRef& picker, const MarketItemRef& item) {
    return std::ranges::find(picker->selected, item->inventid, &MarketInventoryItem::inventid);
}

void showSet(const PickerRef& picker, const MarketItemRef& set, int page = 1);

void fillRow(const ElementRef& row, const PickerRef& picker, const MarketItemRef& item) {
    row->kill(true);
    const double side = row->size.h - 8;
    Area rest(row, 10, 0);
    rest.takeRight(side, 3);
    const bool isSelected = findSelected(picker, item) != picker->selected.end();
    auto name = MVMenu::spawnLabel(row, Area(rest, 0, 3), item->displayName = nameOf(*item),
                                   {.align = LEFTMID, .maxscale = 0.8});
    if (item->effectid > 0) {
        const Area taken = rest.takeStart(std::min(MVMenu::getTextSize(*name).w + 10, rest.w * 0.7));
        name->moveTo(taken.x);
        name->size.w = taken.w;
        Store::showItemEffectCapsules(*item, addPart(row, rest));
    }
    row->setActive(!isSelected, true);
    if (isSelected)
        MVMenu::spawnCloseButton(row, Area(row, 4, 4).takeRight(side), [row, picker, item] {
            picker->selected.erase(findSelected(picker, item));
            fillRow(row, picker, item);
        });
}

void select(const ElementRef& row, const PickerRef& picker, const MarketItemRef& item) {
    if (picker->selected.size() >= (picker->target ? 1 : mostAtOnce))
        return MVMenu::showStatusMessage(tr("MARKETSELECTITEMSQUANTITYERROR"));
    picker->selected.push_back(item);
    fillRow(row, picker, item);
}

// ---- The window

void proceed(const PickerRef& picker) {
    if (!picker->target) return Market::spawnPriceSetModal(picker->selected, {.itemid = picker->itemid});
    for (const MarketItemRef& item : picker->selected) {
        item->marketPrice = picker->target->price;
        item->userid = picker->target->userid;
    }
    Market::doSellItem(picker->selected, picker->target);
}

void addFoot(const ElementRef& bar, const PickerRef& picker, int page, int pages, Callback<void(int)> open) {
    const bool isLong = pages > 1;
    const Area line = Area(bar, 15, 5).takeTop(bar->size.h * 0.4);
    const auto [left, right] = inColumns(line, {REST, REST});
    auto count = addPart(bar, isLong ? left : line);
    count->addCustomDisplay([picker, label = count->addChild({}), isLong, shown = size_t(-1)]() mutable {
        if (std::exchange(shown, picker->selected.size()) == picker->selected.size()) return;
        label->addAdaptedText(tr("MARKETSELECTEDITEMS") + " " + num(shown),
                              {.align = isLong ? LEFTMID : int(CENTERMID), .maxscale = 0.7});
    });
    if (isLong) MVMenu::spawnPager(addPart(bar, Area(right, 0, 3)), page, pages, std::move(open));
    Market::enableWhile(Market::spawnButtons(bar, {{tr("BUTTONCANCEL"), Market::clearModal},
                                                   {tr("BUTTONCONTINUE"), [picker] { proceed(picker); }}})
                            .back(),
                        [picker] { return !picker->selected.empty(); });
}

struct Page {
    MarketItems items;
    int number = 1;
    Callback<void(int page)> open = {}; // another one
    Shared<double> position = 0.;
    MarketItemRef set = {}; // whose contents these are
};

void addWayBack(const ElementRef& line, const PickerRef& picker, const MarketInventoryItem& set);

void showPage(const PickerRef& picker, const Page& page) {
    picker->view->kill(true);
    const double line = pickHeight();
    const int pages = std::max(1, (int(page.items.size()) + pageSize - 1) / pageSize),
              number = std::clamp(page.number, 1, pages);
    const size_t first = size_t(number - 1) * pageSize;
    const auto fill = [picker, items = page.items, first](const ElementRef& row, size_t i) {
        const MarketItemRef& item = items[first + i];
        fillRow(row, picker, item);
        row->addMouseUpHandler([row = row.get(), picker, item] {
            item->isSet() ? showSet(picker, item) : select(row->shared_from_this(), picker, item);
        });
    };
    const ScrollableList list =
        MVMenu::showList(picker->view, {.count = std::min(page.items.size() - first, size_t(pageSize)),
                                        .rowHeight = line,
                                        .fill = fill,
                                        .firstBarSize = page.set ? 2 * line : line,
                                        .secondBarSize = footHeight,
                                        .smudge = 0,
                                        .position = page.position});
    const ElementRef& bar = list.firstBar;
    const auto [title, way] = inRows(bar, {line, line});
    MVMenu::spawnTitle(bar, Area(title, 10, 3), tr("MARKETNEWSALEOFFER"));
    if (page.set) addWayBack(addPart(bar, way), picker, *page.set);
    addFoot(list.secondBar, picker, number, pages, page.open);
}

void showAll(const PickerRef& picker) {
    const auto open = [picker](int page) {
        picker->page = page;
        *picker->position = 0;
        showAll(picker);
    };
    showPage(picker, {picker->items, picker->page, open, picker->position});
}
void showSet(const PickerRef& picker, const MarketItemRef& set, int page) {
    if (set->contents.empty()) return;
    MarketItems members;
    for (const InventoryItemRef& member : set->contents) members.push_back(Market::sellable(*member));
    showPage(picker, {.items = members,
                      .number = page,
                      .open = [picker, set](int page) { showSet(picker, set, page); },
                      .set = set});
}

void addWayBack(const ElementRef& line, const PickerRef& picker, const MarketInventoryItem& set) {
    Area rest(line, 5, 3, 10, 3);
    auto button = MVMenu::spawnButton(line, Area(rest).takeLeft(line->size.w / 3), {}, [picker] { showAll(picker); });
    const auto [icon, text, margin] = inColumns(button, {rest.h, REST, 10});
    addPart(button, Area(icon, 5, 5), {.bgImage = "../textures/menu/general/back.tga"});
    auto label = MVMenu::spawnLabel(button, text, tr("NAVBUTTONBACK"), {.align = LEFTMID, .maxscale = 0.8});
    label->size.w = MVMenu::getTextSize(*label).w;
    button->size.w = icon.w + label->size.w + margin.w;
    rest.takeLeft(button->size.w, 10);
    MVMenu::spawnLabel(line, rest, set.item.itemname + ": " + set.setname, {.align = LEFTMID, .maxscale = 0.8});
}

void openPicker(std::optional<int> itemid, const MarketItems& selectedItems, const MarketOfferRef& target) {
    const MarketItems items = Market::searchItemsInventory(itemid);
    if (items.empty()) {
        Market::clearModal();
        return MVMenu::showStatusMessage(tr("MARKETINVENTORYEMPTY"));
    }
    const bool hasSets = std::ranges::any_of(items, [](const MarketItemRef& item) { return item->isSet(); });
    const double line = pickHeight(), rows = hasSets ? pageSize : double(items.size());
    const auto picker = std::make_shared<Picker>(Picker{itemid, target, items, selectedItems});
    picker->view =
        Market::openModal({WIN_W / 2, std::min(std::max(WIN_H / 2, 550.), (rows + 1) * line + footHeight)}).view;
    showAll(picker);
}
}

void Market::spawnInventoryItemSelector(std::optional<int> itemid, const MarketItems& selectedItems,
                                        const MarketOfferRef& target) {
    Store::awaitInventory(openModal({WIN_W / 3, 200}, true).view, [=] { openPicker(itemid, selectedItems, target); });
}

// ---- An item of the catalogue

void Market::spawnItemSelectorModal() {
    constexpr double fieldHeight = 40;
    const ElementRef view = openModal({WIN_W * 3 / 7, std::max(WIN_H / 4, 200.)}, true).view;
    MVMenu::spawnTitle(view, Area(view, 10, 10).takeTop(40), tr("MARKETSELECTITEMMODAL"));
    const auto chosen = std::make_shared<std::optional<StoreItem>>();
    enableWhile(spawnButtons(view, {{tr("BUTTONCANCEL"), clearModal},
                                    {tr("BUTTONCONTINUE"), [chosen] { spawnPurchaseModalInput(StoreItem(**chosen)); }}})
                    .back(),
                [chosen] { return chosen->has_value(); });

    auto field = MVMenu::spawnTextField2(view, centred(view, view->size.w - 40, fieldHeight), {}, tr("STORESEARCHHINT"),
                                         {.textScale = 0.8});
    const auto choose = [chosen, field = field.get()](const StoreItem& item) {
        *field->textfieldstr = item.itemname;
        field->textfieldindex = countCharacters(item.itemname);
        *chosen = item;
    };
    const auto suggest = [chosen, choose](const std::string& text) {
        const size_t most = size_t(WIN_H / 3 / (0.8 * fieldHeight));
        chosen->reset();
        std::vector<StoreItem> items = searchItemsByString(text);
        std::erase_if(items, [](const StoreItem& item) { return item.qi > MV_MENU_PLAYER_INFO.data.qi; });
        items = table::qsort(items, {{&StoreItem::itemname}});
        if (items.size() > most) items.resize(most);
        if (items.size() == 1 && lowerCase(items[0].itemname) == lowerCase(text)) {
            *chosen = items[0];
            items.clear();
        }
        std::vector<DropdownElement> suggestions;
        for (const StoreItem& item : items)
            suggestions.push_back({.text = item.itemname, .action = [choose, item] { choose(item); }});
        return suggestions;
    };
    suggestWhileTyping(field, suggest, WIN_H / 3);
}
