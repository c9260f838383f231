#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/data/player.h"
#include "client/store/customise.h"
#include "engine/network.h"
#include <bit>

// The effects on an item: other forms of those that it has, a new one fused into it, all removed.

namespace {

// ---- What the server tells of them

struct EffectOption {
    int effectId = 0; // the option's
    bool isActive = false;
    int gamesPlayed = 0; // with which it is free
    std::string upgradeName = {};
};
struct EffectDetails {
    std::vector<std::vector<EffectOption>> groups; // by the effects' places in ItemEffects
    std::optional<int> fuseCost;
};

EffectDetails readDetails(std::string_view reply) {
    EffectDetails details;
    for (const std::string_view text : linesOf(reply.substr(0, reply.rfind('\n') + 1))) { // the last one may be cut off
        const WordLine line(text);
        if (line.is("EFFECTID"))
            details.groups.emplace_back();
        else if (line.is("FUSECOST"))
            details.fuseCost = parseWhole(line.value);
        else if (line.is("EFFECTUPGRADE") && !details.groups.empty()) {
            const std::string row = std::string(line.value) + "\t"; // the last value may lack its own
            LineReader values(row);
            EffectOption option;
            values >> option.effectId >> option.isActive >> option.gamesPlayed >> option.upgradeName;
            if (values.ok) details.groups.back().push_back(std::move(option));
        }
    }
    return details;
}

// ---- Other forms

struct EffectChange {
    int option, games;
    double price;
};
struct AppliedEffects {
    CustomizeWindow window;
    std::map<size_t, EffectChange> changes = {}; // by the effects' places
    ElementRef applyRow = {};
};
using Applied = std::shared_ptr<AppliedEffects>;

void submit(const CustomizeWindow& window, const std::map<size_t, EffectChange>& changes) {
    std::string data;
    for (const auto& [place, change] : changes)
        data += num(window.item->inventid) + ";" + num(change.option) + ";" + num(change.price) + "|";
    window.request({.action = StoreInternal::InventoryActions::EffectUpgrade,
                    .message = tr("INVENTORYSETEFFECTCONFIRM", {window.item->name()}) + questionMark() + "\n" +
                               tr("INVENTORYSETEFFECTNOTICE"),
                    .data = data,
                    .name = "inventory_fuse_effect"},
                   customizeItemEffect);
}

void showApply(const Applied& applied) {
    const ElementRef& row = applied->applyRow;
    row->kill(true);
    if (applied->changes.empty()) return;
    double price = 0;
    int games = 0;
    for (const auto& [place, change] : applied->changes) {
        price += change.price;
        games = std::max(games, change.games);
    }
    Area rest(row);
    const Area help = price > 0 ? rest.takeRight(rest.h, 5) : Area();
    fillWithButton(addPart(row, rest),
                   tr("STOREITEMUPGRADEFOR") + " " +
                       (price > 0 ? num(price) + " " + tr("WORDDARIZAZIZUS") : tr("STOREITEMUPGRADEPRICEFREE")),
                   [applied] { submit(applied->window, applied->changes); });
    if (price <= 0) return;
    const double missing = games - applied->window.item->games_played;
    MVMenu::spawnHelpMark(row, help,
                          tr("STOREUPGRADEORPLAYGAMES") + " " +
                              counted(missing, "STOREYOUNEEDTOPLAYGAME2"_key, "STOREYOUNEEDTOPLAYGAMES2"_key),
                          {.side = POPUP_ABOVE});
}

void choose(const Applied& applied, size_t place, const EffectOption& option) {
    constexpr double gamesForOne = 100; // Dariz Azizu
    const double missing = std::max(0., option.gamesPlayed - applied->window.item->games_played);
    if (option.isActive)
        applied->changes.erase(place);
    else
        applied->changes[place] = {option.effectId, option.gamesPlayed, std::ceil(missing / gamesForOne)};
    showApply(applied);
}

void addApplied(FormRows& rows, const CustomizeWindow& window, const EffectDetails& details) {
    const auto applied = std::make_shared<AppliedEffects>(window);
    rows.addHeading(tr("STOREAPPLIEDITEMEFFECTS"));
    bool hasForms = false;
    for (size_t place = 0; place < std::size(StoreInternal::ItemEffects); ++place) {
        const StoreInternal::StoreItemEffect& effect = StoreInternal::ItemEffects[place];
        if (!(window.item->effectid & effect.id)) continue;
        const std::string name = StoreInternal::effectName(*window.item, effect);
        if (place >= details.groups.size() || details.groups[place].empty()) {
            rows.add()->addAdaptedText(name, {.align = LEFTMID, .maxscale = 0.8});
            continue;
        }
        hasForms = true;
        const auto [label, choice] = rows.addHalves();
        label->addAdaptedText(name, {.align = LEFTMID, .maxscale = 0.8});
        std::vector<DropdownElement> options;
        for (const EffectOption& option : details.groups[place]) {
            if (option.isActive)
                for (DropdownElement& earlier : options) earlier.selected = false;
            options.push_back({.text = option.upgradeName,
                               .action = [applied, place, option] { choose(applied, place, option); },
                               .selected = option.isActive,
                               .locked = option.isActive});
        }
        fillWithDropdown(choice, std::move(options));
    }
    if (hasForms) applied->applyRow = rows.addLast();
}

// ---- A new one

std::vector<InventoryItemRef> fusableInto(const InventoryItem& item) {
    std::vector<InventoryItemRef> effects = Store::getInventory(INVENTORY_DEACTIVATED);
    std::erase_if(effects, [&](const InventoryItemRef& effect) {
        return Store::getItemInfo(effect->itemid).catid != StoreCategory::ItemEffects ||
               (effect->effectid & item.effectid);
    });
    return effects;
}

void fuse(const CustomizeWindow& window, const InventoryItem& effect, int cost) {
    const InventoryItem& item = *window.item;
    Store::spawnInventoryUpdateWaiter(
        StoreInternal::InventoryActions::EffectFuse,
        tr("INVENTORYFUSECONFIRM1", {effect.name(), tr("INVENTORYFUSECONFIRM2"), item.name()}) + questionMark() + "\n" +
            tr("INVENTORYFUSECONFIRMPRICE") + " " + numberFormat(cost) + " " + tr("WORDMORVACREDITS") + ".\n\n^09" +
            tr("INVENTORYFUSECONFIRMINFO"),
        num(item.inventid) + ";" + num(effect.inventid) + ";" + num(cost),
        [overlay = window.overlay] { overlay->kill(); });
}

void addFuse(FormRows& rows, const CustomizeWindow& window, std::optional<int> cost) {
    const std::vector<InventoryItemRef> effects = fusableInto(*window.item);
    if (!effects.empty() && !cost) return; // nobody knows what it costs
    rows.addTitle(tr("STOREFUSENEWEFFECT"));
    if (effects.empty()) {
        fillWithButton(rows.add(), tr("STOREPURCHASEINSTORE"), [window] {
            window.overlay->kill();
            Store::showStoreSection({.category = StoreCategory::ItemEffects});
        });
        return;
    }
    const auto selected = std::make_shared<InventoryItemRef>(effects.front());
    std::vector<DropdownElement> choices;
    for (const InventoryItemRef& effect : effects)
        choices.push_back({.text = effect->name(), .action = [selected, effect] { *selected = effect; }});
    const auto [choice, buttonPlace] = rows.addHalves();
    fillWithDropdown(choice, std::move(choices));
    const std::string price = *cost > 0 ? num(*cost / 1000.) + "K " + tr("WORDQC") : tr("STOREITEMUPGRADEPRICEFREE");
    auto button = fillWithButton(buttonPlace, tr("STOREFUSEEFFECTFOR") + " " + price,
                                 [window, selected, cost] { fuse(window, **selected, *cost); });
    if (*cost > MV_MENU_PLAYER_INFO.data.qc) button->deactivate(true);
}

void addPurge(FormRows& rows, const CustomizeWindow& window) {
    rows.addTitle(tr("STOREPURGEEFFECT"));
    fillWithButton(rows.add(), tr("STOREPURGEEFFECT"), [window] {
        Store::spawnInventoryUpdateWaiter(StoreInternal::InventoryActions::EffectPurge,
                                          tr("INVENTORYPURGEEFFECTCONFIRM", {"^16" + window.item->name()}) +
                                              questionMark() + "\n\n^09" + tr("CONFIRMACTIONCANNOTBEUNDONE"),
                                          num(window.item->inventid), [overlay = window.overlay] { overlay->kill(); });
    });
}

void displayEffects(const CustomizeWindow& window, const EffectDetails& details) {
    const int effects = std::popcount(unsigned(window.item->effectid));
    const bool hasEffects = window.item->effectid > 0;
    FormRows rows = FormRows::scrolling(window.customizeSectionHolder, hasEffects ? effects + 6 : 6);
    if (hasEffects) addApplied(rows, window, details);
    addFuse(rows, window, details.fuseCost);
    if (hasEffects) addPurge(rows, window);
    rows.scroll();
}
}

void customizeItemEffect(const CustomizeWindow& window) {
    const ElementRef& section = window.customizeSectionHolder;
    section->kill(true);
    Request::send(
        {.call = [id = window.item->inventid] { download_server_info("effect_fuse_details&invid=" + num(id)); },
         .name = "store_item_effect_upgrades",
         .during = MVMenu::displayLoadingMark(section, tr("INVENTORYLOADINGEFFECTS")),
         .success = [window](const std::string& reply) { displayEffects(window, readDetails(reply)); },
         .failureText = tr("ERRORTRYAGAIN")});
}
