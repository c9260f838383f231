#include "client/store/customise.h"

// The levels of 3D objects: which one is shown, and the next one. Several items are shown at one that all have reached.

namespace {

using namespace StoreInternal;

const StoreItemModel* shownModel(const InventoryItem& item) {
    const auto model = Store::Models.find(item.itemid);
    return model != Store::Models.end() && model->second.upgradeable() ? &model->second : nullptr;
}

// The one that all of them have for it, or its number.
std::string levelName(const InventoryItems& items, int level) {
    const auto nameFor = [level](const InventoryItemRef& item) -> std::optional<std::string> {
        const StoreItemModel* model = shownModel(*item);
        const StoreModel* row = model ? model->at(level) : nullptr;
        return row ? std::optional(row->level_name) : std::nullopt;
    };
    const std::string name = nameFor(items[0]).value_or("");
    const bool isCommon =
        std::ranges::all_of(items, [&](const InventoryItemRef& item) { return nameFor(item).value_or(name) == name; });
    return isCommon && !name.empty() ? name : tr("STOREITEMLEVEL") + " " + num(level);
}

// The action takes the items, what is paid, and the level to show: 0 unlocks the next one.
void askForLevel(const InventoryItems& items, const std::string& question, double price, int level,
                 const ElementRef& overlay) {
    Store::spawnInventoryUpdateWaiter(InventoryActions::Upgrade, question,
                                      idsOf(items) + ";" + num(price) + ";" + num(level),
                                      [overlay] { overlay->kill(); });
}

void addLevelChoice(FormRows& rows, const CustomizeWindow& window) {
    const InventoryItemRef item = window.item;
    rows.addTitle(tr("INVENTORYCHOOSEITEMUPGRADELEVEL"));
    const Shared<int> target = 0;
    const auto change = [=, overlay = window.overlay] {
        askForLevel({item},
                    tr("STOREDIALOGCHANGELEVEL1", {num(*target)}) + " " + tr("STOREDIALOGCHANGELEVEL2") + " " +
                        item->name() + questionMark(),
                    0, *target, overlay);
    };
    const ElementRef choice = rows.add(), apply = fillWithButton(rows.add(), tr("INVENTORYAPPLYUPGRADE"), change);
    apply->deactivate();
    std::vector<DropdownElement> levels;
    for (int level = 1; level <= item->upgrade_max_level; ++level) {
        const auto choose = [=] {
            *target = level;
            apply->activate();
        };
        const bool isCurrent = level == item->upgrade_level;
        levels.push_back(
            {.text = levelName({item}, level), .action = choose, .selected = isCurrent, .locked = isCurrent});
    }
    fillWithDropdown(choice, std::move(levels));
}

void addNextLevel(FormRows& rows, const CustomizeWindow& window) {
    const InventoryItemRef item = window.item;
    rows.addTitle(tr("INVENTORYUPGRADEITEMNEXTLEVEL"));
    const std::string price =
        item->upgrade_price > 0 ? numberFormat(item->upgrade_price) + " QC" : tr("STOREITEMUPGRADEPRICEFREE");
    auto buy = fillWithButton(rows.add(), tr("STOREITEMUPGRADEFOR") + " " + price, [item, overlay = window.overlay] {
        askForLevel({item},
                    tr("STOREDIALOGUPGRADE1") + "\n" + item->name() + " " + tr("STOREDIALOGUPGRADE2") + " " +
                        num(item->upgrade_level + 1) + questionMark(),
                    item->upgrade_price, 0, overlay);
    });
    const double missing = item->upgrade_games - item->games_played;
    if (missing <= 0) return;
    buy->deactivate(true);
    rows.add()->addAdaptedText(tr("STOREYOUNEEDTOPLAYGAMES1") + " " +
                                   counted(missing, "STOREYOUNEEDTOPLAYGAME2"_key, "STOREYOUNEEDTOPLAYGAMES2"_key),
                               {.align = CENTER, .maxscale = 0.7});
}
}

void customizeItemLevel(const CustomizeWindow& window) {
    window.customizeSectionHolder->kill(true);
    constexpr int rowsAtMost = 6;
    FormRows rows(window.customizeSectionHolder, rowsAtMost);
    const int reached = window.item->upgrade_max_level;
    if (reached > 1) addLevelChoice(rows, window);
    const StoreItemModel* model = shownModel(*window.item);
    if (model && reached < int(model->levels.size())) addNextLevel(rows, window);
}

void Store::showInventoryItemsChangeLevel(const std::vector<InventoryItemRef>& items) {
    if (items.empty()) return;
    const auto [overlay, box, view] = spawnItemWindow(items, {500, 170}, tr("STORECHANGELEVELWINDOWTITLE"));
    const int top = (*std::ranges::min_element(items, {}, &InventoryItem::upgrade_max_level))->upgrade_max_level,
              current = items[0]->upgrade_level;
    const bool isCommon =
        std::ranges::all_of(items, [&](const InventoryItemRef& item) { return item->upgrade_level == current; });

    std::vector<DropdownElement> levels;
    if (!isCommon) levels.push_back({.text = tr("STORECHANGELEVELSELECT"), .hidden = true, .selected = true});
    for (int level = 1; level <= top; ++level) {
        const std::string name = levelName(items, level);
        const auto ask = [items, name, level, overlay = overlay] {
            askForLevel(items, tr("STOREDIALOGCHANGELEVEL1", {name}) + " " + tr("STOREDIALOGCHANGELEVELMULTIPLE"), 0,
                        level, overlay);
        };
        levels.push_back({.text = name, .action = ask, .selected = isCommon && level == current});
    }
    FormRows rows(view->addChild({.shift = {20, 10}}), 2);
    rows.addTitle(tr("INVENTORYCHOOSEITEMUPGRADELEVEL"));
    fillWithDropdown(rows.add(), std::move(levels));
}
