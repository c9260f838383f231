#include "client/base/guard.h"
#include "client/store/internal.h"
#include "engine/draw.h"
#include "engine/platform.h"

// What is done with several items at once, the player's sets, and the effects that an item carries.

void Store::showSelectionControls() {
    using namespace StoreInternal;
    const InventoryItems& selected = InventorySelectedItems;
    showSetDetailsItems(showPanelHeader(tr("STORESETSELECTIONCONTROLS"), subjectOf(selected)), selected);

    const auto hasLevels = [](const InventoryItemRef& item) {
        return getItemInfo(item->itemid).catid == StoreCategory::Objects3D && item->upgradeable() &&
               item->upgrade_max_level != 1;
    };
    const auto canBeSold = [](const InventoryItemRef& item) { return getItemInfo(item->itemid).isTradable(); };

    std::vector<PanelButton> buttons = {{tr("STOREITEMSCLEANSELECTION"), [] {
                                             ClearInventorySelectedItems();
                                             showInventory();
                                         }}};
    const auto add = [&](bool isOffered, std::string_view text, Callback<void()> action) {
        if (isOffered) buttons.push_back({tr(text), std::move(action)});
    };
    add(std::ranges::any_of(selected, &InventoryItem::setid), "STOREITEMREMOVEFROMSET"_key,
        [] { askToRemoveFromSet(InventorySelectedItems); });
    add(true, "STOREITEMADDTOSET"_key, [] { showSetSelection(); });
    add(std::ranges::all_of(selected, canBeSold), "STORESELLMARKET"_key, [] { sellOnMarket(InventorySelectedItems); });
    add(std::ranges::all_of(selected, hasLevels), "STORECHANGELEVEL"_key,
        [] { showInventoryItemsChangeLevel(InventorySelectedItems); });
    add(std::ranges::any_of(selected, &InventoryItem::active), "STOREITEMDEACTIVATE"_key,
        [] { askToDeactivate(InventorySelectedItems); });
    add(!std::ranges::all_of(selected, &InventoryItem::active), "STOREITEMACTIVATE"_key,
        [] { askToActivate(InventorySelectedItems, tr("STOREDIALOGCONFLICTSDEACTIVATE")); });
    pileButtons(buttons);
}

void Store::showSetSelection(const InventoryItemRef& item) {
    using namespace StoreInternal;
    const InventoryItems items = item ? InventoryItems{item} : InventorySelectedItems;
    InventoryItems sets;
    for (const InventoryItemRef& owned : Inventory.value_or(InventoryItems()))
        if (owned->isSet()) sets.push_back(owned);
    sets = table::qsort(sets, {{&InventoryItem::displayName}});

    constexpr double height = 54;
    const double inView = math::clamp(double(sets.size()), 3, std::floor(WIN_H * 0.5 / height));
    const MenuWindow window = MVMenu::spawnWindow({std::min(WIN_W / 2, 600.), (inView + 2) * height});
    const ScrollableList list = MVMenu::prepareScrollableList(window.view, {.firstBarSize = height});
    window.addTitle(list.firstBar, tr("STORESETSELECT"));
    std::vector<ElementRef> rows;
    for (const InventoryItemRef& set : sets) {
        auto row = MVMenu::spawnRow(list.listingHolder, rows.size(), height);
        showItemIcon(row, {10, 5, height - 10, height - 10}, ITEM_SET);
        row->addChild({.pos = {height + 10, 5}, .size = {row->size.w - height - 20, height - 10}})
            ->addAdaptedText(set->displayName() + " " + countMembers(*set), {.align = LEFTMID, .maxscale = 0.85});
        row->addMouseUpHandler([overlay = window.overlay, set, items] {
            spawnInventoryUpdateWaiter(
                InventoryActions::AddSet,
                questionAbout(tr("STOREDIALOGADDTOSET1"), subjectOf(items), tr("STOREDIALOGADDTOSET2")),
                num(set->inventid) + " " + idsOf(items), [overlay] {
                    overlay->kill();
                    ClearInventorySelectedItems();
                });
        });
        rows.push_back(row);
    }
    MVMenu::scrollRows(list, rows, {.scrollIgnoreOverride = true});
}

namespace {

constexpr double capsulePadding = 10, capsuleGap = 5;

Color colorOf(int id) {
    Color color = UICOLORBLACK;
    guarded([&] {
        const ColorInfo info = get_color_info(id);
        color = {info.r, info.g, info.b, 1};
    });
    return color;
}

// As wide as its text, or of a given width. The latter takes taps.
ElementRef addCapsule(const ElementRef& view, Point pos, double height, const Color& color, const std::string& text,
                      double width = 0) {
    auto capsule = view->addChild({.pos = pos,
                                   .size = {300, height},
                                   .bgColor = color,
                                   .shapeType = ROUNDED,
                                   .rounded = height / 2,
                                   .uiColor = get_color_contrast_ratio(color) > 0.5 ? UICOLORBLACK : UICOLORWHITE,
                                   .interactive = width > 0 && is_mobile()});
    auto label = capsule->addChild({});
    label->addAdaptedText(text, {.font = FONTS::LMEDIUM, .maxscale = 0.6});
    label->size.w = capsule->size.w = width > 0 ? width : MVMenu::getTextSize(*label).w + 2 * capsulePadding;
    return capsule;
}
}

void Store::showItemEffectCapsules(const InventoryItem& item, const ElementRef& view, double height,
                                   std::optional<Point> extraDataShift) {
    if (item.effectid <= 0 || getItemInfo(item.itemid).catid == StoreCategory::ItemEffects) return;
    const Point start = extraDataShift.value_or(Point(0, (view->size.h - height) / 2));
    double x = start.x;
    std::vector<std::string> folded;
    for (const StoreItemEffect& effect : StoreInternal::ItemEffects) {
        if (!(item.effectid & effect.id)) continue;
        const std::string name = StoreInternal::effectName(item, effect);
        auto capsule =
            addCapsule(view, {x, start.y}, height, colorOf(StoreInternal::GetItemEffectColorid(item, effect)), name);
        if (const double end = x + capsule->size.w + capsuleGap; end + 2 * height + start.x > view->size.w) {
            folded.push_back(name);
            capsule->kill();
        } else
            x = end;
    }
    if (folded.empty()) return;
    auto rest = addCapsule(view, {x, start.y}, height, UICOLORWHITE, "+" + num(folded.size()), 2 * height);
    MVMenu::displayPopup(rest, table::implode(folded, "\n"), {.side = POPUP_RIGHT, .forceManualPosCheck = true});
}
