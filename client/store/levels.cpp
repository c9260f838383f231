#include "client/store/internal.h"

// One level for several items, among those that all of them have reached.

namespace {

const StoreModel* modelAt(const InventoryItem& item, int level) {
    const auto model = Store::Models.find(item.itemid);
    return model != Store::Models.end() && model->second.upgradeable() ? model->second.at(level) : nullptr;
}
}

std::string StoreInternal::levelName(const InventoryItems& items, int level) {
    const StoreModel* first = modelAt(*items[0], level);
    const std::string name = first ? first->level_name : "";
    const bool isCommon = std::ranges::all_of(items, [&](const InventoryItemRef& item) {
        const StoreModel* model = modelAt(*item, level);
        return !model || model->level_name == name;
    });
    return isCommon && !name.empty() ? name : tr("STOREITEMLEVEL") + " " + num(level);
}

void Store::showInventoryItemsChangeLevel(const std::vector<InventoryItemRef>& items) {
    if (items.empty()) return;
    const auto window = MVMenu::spawnWindow({500, 170}, tr("STORECHANGELEVELWINDOWTITLE"));
    const int top = (*std::ranges::min_element(items, {}, &InventoryItem::upgrade_max_level))->upgrade_max_level,
              current = items[0]->upgrade_level;
    const bool isCommon =
        std::ranges::all_of(items, [&](const InventoryItemRef& item) { return item->upgrade_level == current; });

    std::vector<DropdownElement> levels;
    if (!isCommon) levels.push_back({.text = tr("STORECHANGELEVELSELECT"), .hidden = true, .selected = true});
    for (int level = 1; level <= top; ++level) {
        const std::string name = StoreInternal::levelName(items, level);
        const auto ask = [overlay = window.overlay, ids = StoreInternal::idsOf(items), level, name] {
            spawnInventoryUpdateWaiter(StoreInternal::InventoryActions::Upgrade,
                                       tr("STOREDIALOGCHANGELEVEL1") + " " + name + " " +
                                           tr("STOREDIALOGCHANGELEVELMULTIPLE"),
                                       ids + ";0;" + num(level), [overlay] { overlay->kill(); });
        };
        levels.push_back({.text = name, .action = ask, .selected = isCommon && level == current});
    }
    const ElementRef& view = window.view;
    const double width = view->size.w - 40;
    view->addChild({.pos = {20, 15}, .size = {width, 30}})
        ->addAdaptedText(tr("INVENTORYCHOOSEITEMUPGRADELEVEL"), {.align = LEFTMID, .maxscale = 0.9});
    MVMenu::spawnDropdown(view->addChild({.pos = {20, 55}, .size = {width, 40}, .shapeType = ROUNDED, .rounded = 4}),
                          levels);
}
