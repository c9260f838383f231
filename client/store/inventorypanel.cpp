#include "client/base/characters.h"
#include "client/market/market.h"
#include "client/store/internal.h"
#include "client/tools/tools.h"
#include "engine/world.h"

// One item of the inventory, and all that can be done with it.

// The server writes "right hand", the engine knows what the player calls it.
std::string StoreInternal::bodyPart(const InventoryItem& item) {
    const std::string name = upperCase(item.bodypartname),
                      asBody = replaced(replaced(name, "RIGHT ", "R_"), "LEFT ", "L_");
    for (int joint = JOINTS::NECK; joint <= JOINTS::L_ANKLE; ++joint)
        if (const JointInfo info = get_joint_info(0, joint); info.mod_name == name) return withinLine(info.name);
    for (int body = BODYPARTS::HEAD; body <= BODYPARTS::L_FOOT; ++body)
        if (const BodyInfo info = get_body_info(0, body); info.mod_name == asBody)
            return withinLine(Flames::bodyPartName(body));
    return lowerCase(item.bodypartname);
}

namespace {

using namespace StoreInternal;

constexpr double margin = 10, headerHeight = 80;
double headerEnd() { return std::min(InventoryItemView->size.h / 2, headerHeight + 100); }

// Its icon, and what there is to say beside it.
void describe(const ElementRef& place, const InventoryItem& item, const std::string& text) {
    const double size = std::min(place->size.h, 64.);
    if (item.itemid == ITEM_FLAME)
        Store::showItemIcon(place, {0, 0, size, size}, item);
    else
        Store::showItemIcon(place, {0, 0, size, size}, item.itemid);
    MVMenu::spawnLabel(place, inColumns(place, {size, REST}, margin)[1], text,
                       {.font = FONTS::LMEDIUM, .align = LEFT, .maxscale = 0.75});
}

void showSet(const InventoryItem& set) {
    const ElementRef place = showPanelHeader(set.name() + " " + countMembers(set), set.displayName());
    if (set.contents.empty())
        place->addAdaptedText(Store::getItemInfo(set.itemid).description, {.font = FONTS::LMEDIUM, .maxscale = 0.75});
    else
        showSetDetailsItems(place, set.contents);
}

void showFlame(const InventoryItem& flame) {
    const std::string part = bodyPart(flame);
    describe(showPanelHeader(flame.name(), flame.flamename), flame,
             (part.empty() ? "" : tr("STOREFLAMEBODYPART") + " " + part + "\n") + tr("STOREFLAMEID") + ": " +
                 num(flame.flameid));
}

void showItem(const InventoryItem& item, const StoreItem& info) {
    const InventoryItemRef set = item.parentset.lock();
    const bool hasOwnName = info.catid == StoreCategory::Objects3D && !item.setname.empty();
    std::string text = info.description;
    if (!item.bodypartname.empty())
        text += "\n" + (item.uploadable ? tr("STOREITEMRETEXTURABLE") + " " : "") + tr("STOREOBJITEMBODYPART") + " " +
                bodyPart(item);
    describe(showPanelHeader(hasOwnName ? item.setname : nameWithLevel(item, info),
                             set ? tr("STOREITEMINSIDESET") + ": " + set->displayName() : ""),
             item, text);
}

// Into a set, out of it, or to it.
std::optional<PanelButton> setButton(const InventoryItemRef& item) {
    if (item->isSet()) {
        if (item->contents.empty()) return {};
        return PanelButton{tr("STOREVIEWSETITEMS"), [item] {
                               Store::InventoryCurrentItem = nullptr;
                               showSetContents(item, tr("STOREITEMSINSET"));
                           }};
    }
    if (const InventoryItemRef set = item->parentset.lock())
        return PanelButton{tr("STOREITEMGOTOSET"), [set] { showSetContents(set, tr("STORESETITEMNAME")); }};
    if (item->setid) return PanelButton{tr("STOREITEMREMOVEFROMSET"), [item] { askToRemoveFromSet({item}); }};
    return PanelButton{tr("STOREITEMADDTOSET"), [item] { Store::showSetSelection(item); }};
}

std::optional<PanelButton> activationButton(const InventoryItemRef& item) {
    if (item->unpackable) return PanelButton{tr("STOREITEMUNPACK"), [item] { askToUnpack(item); }};
    if (!item->activateable) return {};
    if (item->active) return PanelButton{tr("STOREITEMDEACTIVATE"), [item] { askToDeactivate({item}); }};
    const InventoryItemRef other = Store::getItemToDeactivate(*item);
    const std::string warning =
        other ? other->name() + " " + tr("STOREDIALOGITEMCONFLICTDEACTIVATE") : tr("STOREDIALOGCONFLICTSDEACTIVATE");
    return PanelButton{tr("STOREITEMACTIVATE"), [item, warning] { askToActivate({item}, warning); }};
}
}

std::string StoreInternal::nameWithLevel(const InventoryItem& item, const StoreItem& info) {
    if (info.catid != StoreCategory::Objects3D || !item.upgradeable()) return info.itemname;
    return info.itemname + " (LVL " + num(item.upgrade_level) + ")";
}

std::string StoreInternal::countMembers(const InventoryItem& set) {
    const size_t count = set.contents.size();
    return "(" + (count ? counted(double(count), "STOREITEM"_key, "STOREITEMS"_key) : tr("STORESETEMPTY")) + ")";
}

ElementRef StoreInternal::showPanelHeader(const std::string& title, const std::string& subtitle) {
    const ElementRef& panel = InventoryItemView;
    panel->kill(true);
    const auto [header, below] = inRows({panel, margin, 0}, {headerHeight, headerEnd() - headerHeight});
    Area rest(header, 0, margin);
    MVMenu::spawnTitle(panel, subtitle.empty() ? rest : rest.takeTop(40), title, 0.6);
    if (!subtitle.empty())
        MVMenu::spawnLabel(panel, rest.takeTop(22), subtitle, {.font = FONTS::LMEDIUM, .maxscale = 0.8});
    return addPart(panel, below);
}

void StoreInternal::pileButtons(MVMenu::Buttons buttons) {
    const ElementRef& panel = InventoryItemView;
    constexpr double gap = 5, lowest = 24;
    const double count = double(buttons.size());
    double room = panel->size.h - headerEnd() - margin;
    if (room / count < lowest) { // in small windows the icons under the header give way to many buttons
        room = panel->size.h - headerHeight - margin;
        panel->child.back()->kill();
    }
    const double height = count * std::min(room / count, math::clamp(panel->size.h / 12, 40, 50)) - gap;
    const auto [above, pile] = inRows({panel, margin, margin}, {REST, height});
    std::ranges::reverse(buttons);
    MVMenu::spawnButtons(panel, inRows(pile, buttons.size(), gap), buttons);
}

void StoreInternal::showSetDetailsItems(const ElementRef& view, std::span<const InventoryItemRef> items) {
    const double cell = std::min(view->size.h / 2, 64.);
    const size_t rowLength = cell > 0 ? size_t(view->size.w / cell) : 0;
    if (!rowLength) return;
    Area rest = centred(view, cell * double(rowLength), view->size.h);
    for (size_t i = 0; i < items.size() && rest.h >= cell;)
        for (const Area& place : inColumns(rest.takeTop(cell), rowLength))
            if (i < items.size()) Store::showItemIcon(view, Area(place, 2, 2), *items[i++]);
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

    MVMenu::Buttons buttons;
    if (auto button = setButton(item)) buttons.push_back(*button);
    if (info.isTradable())
        buttons.push_back({tr("STORESELLMARKET"), [item] { Market::showSellInventoryItem({item}); }});
    if (item->customizable())
        buttons.push_back({tr("STOREITEMSCUSTOMIZE"), [item] { showInventoryItemCustomize(item); }});
    if (auto button = activationButton(item)) buttons.push_back(*button);
    pileButtons(buttons);
}
