#include "client/base/characters.h"
#include "client/store/internal.h"

// One item of the inventory, and all that can be done with it.

namespace {

using StoreInternal::PanelButton;

constexpr double margin = 10, headerHeight = 80;
double headerEnd() { return std::min(Store::InventoryItemView->size.h / 2, headerHeight + 100); }

std::string bodyPart(const InventoryItem& item) { return lowerCase(item.bodypartname); }

Rect iconIn(const ElementRef& place) {
    const double size = std::min(place->size.h, 64.);
    return {0, 0, size, size};
}

void describe(const ElementRef& place, const std::string& text) {
    const double size = iconIn(place).w;
    place->addChild({.pos = {size + margin, 0}, .size = {place->size.w - size - margin, place->size.h}})
        ->addAdaptedText(text, {.font = FONTS::LMEDIUM, .align = LEFT, .maxscale = 0.75});
}

void showSet(const InventoryItem& set) {
    const ElementRef place =
        StoreInternal::showPanelHeader(set.name() + " " + StoreInternal::countMembers(set), set.displayName());
    if (set.contents.empty())
        place->addAdaptedText(Store::getItemInfo(set.itemid).description, {.font = FONTS::LMEDIUM, .maxscale = 0.75});
    else
        Store::showSetDetailsItems(place, set.contents);
}

void showFlame(const InventoryItem& flame) {
    const ElementRef place = StoreInternal::showPanelHeader(flame.name(), flame.flamename);
    Store::showItemIcon(place, iconIn(place), flame);
    const std::string part = bodyPart(flame);
    describe(place, (part.empty() ? "" : tr("STOREFLAMEBODYPART") + " " + part + "\n") + tr("STOREFLAMEID") + ": " +
                        num(flame.flameid));
}

void showItem(const InventoryItem& item, const StoreItem& info) {
    const InventoryItemRef set = item.parentset.lock();
    const bool hasOwnName = info.catid == StoreCategory::Objects3D && !item.setname.empty();
    const ElementRef place =
        StoreInternal::showPanelHeader(hasOwnName ? item.setname : StoreInternal::nameWithLevel(item, info),
                                       set ? tr("STOREITEMINSIDESET") + ": " + set->displayName() : "");
    Store::showItemIcon(place, iconIn(place), item.itemid);
    std::string text = info.description;
    if (!item.bodypartname.empty())
        text += "\n" + (item.uploadable ? tr("STOREITEMRETEXTURABLE") + " " : "") + tr("STOREOBJITEMBODYPART") + " " +
                bodyPart(item);
    describe(place, text);
}

// Into a set, out of it, or to it.
std::optional<PanelButton> setButton(const InventoryItemRef& item) {
    if (item->isSet()) {
        if (item->contents.empty()) return {};
        return PanelButton{tr("STOREVIEWSETITEMS"), [item] {
                               Store::InventoryCurrentItem = nullptr;
                               StoreInternal::showSetContents(item, tr("STOREITEMSINSET"));
                           }};
    }
    if (const InventoryItemRef set = item->parentset.lock())
        return PanelButton{tr("STOREITEMGOTOSET"),
                           [set] { StoreInternal::showSetContents(set, tr("STORESETITEMNAME")); }};
    if (item->setid)
        return PanelButton{tr("STOREITEMREMOVEFROMSET"), [item] { StoreInternal::askToRemoveFromSet({item}); }};
    return PanelButton{tr("STOREITEMADDTOSET"), [item] { Store::showSetSelection(item); }};
}

std::optional<PanelButton> activationButton(const InventoryItemRef& item) {
    if (item->unpackable) return PanelButton{tr("STOREITEMUNPACK"), [item] { StoreInternal::askToUnpack(item); }};
    if (!item->activateable) return {};
    if (item->active) return PanelButton{tr("STOREITEMDEACTIVATE"), [item] { StoreInternal::askToDeactivate({item}); }};
    const InventoryItemRef other = Store::getItemToDeactivate(*item);
    const std::string warning =
        other ? other->name() + " " + tr("STOREDIALOGITEMCONFLICTDEACTIVATE") : tr("STOREDIALOGCONFLICTSDEACTIVATE");
    return PanelButton{tr("STOREITEMACTIVATE"), [item, warning] { StoreInternal::askToActivate({item}, warning); }};
}
}

std::string StoreInternal::nameWithLevel(const InventoryItem& item, const StoreItem& info) {
    if (info.catid != StoreCategory::Objects3D || item.upgrade_level <= 0) return info.itemname;
    return info.itemname + " (LVL " + num(item.upgrade_level) + ")";
}

std::string StoreInternal::countMembers(const InventoryItem& set) {
    const size_t count = set.contents.size();
    return "(" +
           (count ? num(count) + " " + tr(count == 1 ? "STOREITEM"_key : "STOREITEMS"_key) : tr("STORESETEMPTY")) + ")";
}

ElementRef StoreInternal::showPanelHeader(const std::string& title, const std::string& subtitle) {
    const ElementRef& panel = Store::InventoryItemView;
    panel->kill(true);
    const double width = panel->size.w - 2 * margin, titleHeight = subtitle.empty() ? headerHeight - 2 * margin : 40;
    panel->addChild({.pos = {margin, margin}, .size = {width, titleHeight}})
        ->addAdaptedText(title, {.font = FONTS::BIG, .maxscale = MVMenu::headingScale(0.6)});
    if (!subtitle.empty())
        panel->addChild({.pos = {margin, margin + titleHeight}, .size = {width, 22}})
            ->addAdaptedText(subtitle, {.font = FONTS::LMEDIUM, .maxscale = 0.8});
    return panel->addChild({.pos = {margin, headerHeight}, .size = {width, headerEnd() - headerHeight}});
}

void StoreInternal::pileButtons(const std::vector<PanelButton>& buttons) {
    const ElementRef& panel = Store::InventoryItemView;
    constexpr double gap = 5, lowest = 24;
    const double count = double(buttons.size());
    double room = panel->size.h - headerEnd() - margin;
    if (room / count < lowest) { // in small windows the icons under the header give way to many buttons
        room = panel->size.h - headerHeight - margin;
        panel->child.back()->kill();
    }
    const double step = std::min(room / count, math::clamp(panel->size.h / 12, 40, 50));
    double y = -margin;
    for (const PanelButton& button : buttons) {
        y -= step;
        MVMenu::spawnButton(panel, {margin, y + gap, panel->size.w - 2 * margin, step - gap}, button.text,
                            button.action);
    }
}

void Store::showInventoryItem(const InventoryItemRef& shown) {
    const InventoryItemRef item = InventoryCurrentItem = shown;
    if (!item) return InventoryItemView->kill(true);
    const StoreItem info = getItemInfo(item->itemid);
    if (item->isSet())
        showSet(*item);
    else if (item->itemid == ITEM_FLAME)
        showFlame(*item);
    else
        showItem(*item, info);

    std::vector<PanelButton> buttons;
    if (auto button = setButton(item)) buttons.push_back(*button);
    if (info.isTradable()) buttons.push_back({tr("STORESELLMARKET"), [item] { sellOnMarket({item}); }});
    if (item->customizable())
        buttons.push_back({tr("STOREITEMSCUSTOMIZE"), [item] { showInventoryItemCustomize(item); }});
    if (auto button = activationButton(item)) buttons.push_back(*button);
    StoreInternal::pileButtons(buttons);
}
