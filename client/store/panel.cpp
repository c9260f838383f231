#include "client/base/helpers.h"
#include "client/data/player.h"
#include "client/store/internal.h"
#include "engine/console.h"
#include "engine/platform.h"

// One item of the store, and every way to get it.

namespace {

using namespace StoreInternal;

// ---- What is said of it

// "2,500 Morvacredits": 2500. Most names have none.
double amountIn(std::string_view name) {
    std::string digits(name.substr(0, name.find_first_not_of("0123456789,")));
    std::erase(digits, ',');
    return numberOr(digits, 0);
}

// What a subscriber gets on top. Every word carries its colour, because lines begin without one.
std::string subscriberBonus(const StoreItem& item) {
    const bool isQC = item.catid == StoreCategory::Morvacredits;
    if (!Store::Discounts.Zudid.value_or(false) || (!isQC && item.catid != StoreCategory::DarizAzizus)) return {};
    const double bonus = std::ceil(amountIn(item.itemname) * Store::Discounts.PrimeBonus / 100);
    if (bonus <= 0) return {};
    const std::string text = tr("STOREPRIMEBONUSINFO") + " " + numberFormat(bonus) + " " +
                             (isQC ? tr("WORDMORVACREDITS") : tr("WORDDARIZAZIZUS")) + " " + tr("STOREPRIMEBONUSINFO2");
    return MVMenu::EmptyLine + "^16" + table::implode(explode(text, " "), " ^16");
}

std::string saleLine(int reduction) {
    const std::string& end = tr("STOREDISCOUNTCHEAPER2");
    return tr("STOREDISCOUNTCHEAPER1") + " " + num(reduction) + "%" + (end.empty() ? "" : " " + end) + "!";
}

// ---- How to get it

// Buttons are stacked from the box's bottom upwards.
struct Stack {
    ElementRef box;
    double height;
    Area rest = box;
    Area next() { return rest.takeBottom(height, 5); }
};

struct Currency {
    StorePurchaseMode mode;
    double StoreItem::*price;
    int PlayerInfoData::*balance;
    std::string_view unit, name;
    const char* icon;
    int category; // of the account's tab, where there is more of it
};
constexpr Currency morvacredits{MODE_QC,
                                &StoreItem::now_qc_price,
                                &PlayerInfoData::qc,
                                " QC",
                                "WORDMORVACREDITS"_key,
                                "../textures/store/morvacredit.tga",
                                StoreCategory::Morvacredits},
    darizAzizus{MODE_ST,
                &StoreItem::now_usd_price,
                &PlayerInfoData::st,
                " ST",
                "WORDDARIZAZIZUS"_key,
                "../textures/store/darizazizu.tga",
                StoreCategory::DarizAzizus};

void confirmPurchase(const StoreItem& item, const Currency& currency) {
    const double price = item.*currency.price, left = MV_MENU_PLAYER_INFO.data.*currency.balance - price;
    MVMenu::showConfirmationWindow(tr("STOREPURCHASECONFIRM", {item.itemname, tr("STOREPURCHASEFOR"),
                                                               numberFormat(price) + " " + tr(currency.name)}) +
                                       questionMark() + "\n" + tr("STOREPURCHASEYOUWILLHAVELEFT1") + " " +
                                       numberFormat(left) + std::string(currency.unit) + " " +
                                       tr("STOREPURCHASEYOUWILLHAVELEFT2"),
                                   [item, mode = currency.mode] { Store::buyItem(item, mode); });
}
void addPurchase(Stack& stack, const StoreItem& item, const Currency& currency) {
    const double price = item.*currency.price;
    const std::string unit(currency.unit);
    PurchaseButton button{.icon = currency.icon};
    if (price > MV_MENU_PLAYER_INFO.data.*currency.balance) {
        button.text = tr("STOREGETMORE") + unit;
        button.action = [category = currency.category] { Store::showStoreSection({.category = category}); };
    } else {
        button.text = tr("STOREBUYFOR") + " " + numberFormat(price) + unit;
        button.action = [item, &currency] { confirmPurchase(item, currency); };
    }
    spawnPurchaseButton(stack.box, stack.next(), button);
}

void addPayment(Stack& stack, const StoreItem& item) {
    spawnRealMoneyButton(stack.box, stack.next(), item);
    if (Store::Discounts.Zudid.value_or(true)) return;
    spawnPurchaseButton(
        stack.box, stack.next(),
        {.text = tr("STOREGETMOREWITHPRIME"),
         .colors = {MV_MENU_DEFAULT_ORANGE, MV_MENU_DEFAULT_DARKER_ORANGE, MV_MENU_DEFAULT_DARKEST_ORANGE},
         .action = Store::showPrime,
         .textColor = UICOLORBLACK});
}

void preview(const StoreItem& item) {
    if (UIElement::WorldState.game_type != GameType::MULTIPLAYER) return Store::itemPreviewVanilla(item);
    MVMenu::showConfirmationWindow(tr("STOREVANILLAENTERMP"), [item] { Store::itemPreviewVanilla(item); });
}

void addButtons(Stack& stack, const StoreItem& item) {
    const double missingQi = item.qi - MV_MENU_PLAYER_INFO.data.qi;
    if (missingQi > 0)
        spawnPurchaseButton(stack.box, stack.next(),
                            {.text = tr("STOREGETMORE") + " Qi", .icon = "../textures/store/qi_tiny.tga", .action = [] {
                                 Store::showStoreSection({.category = StoreCategory::Qi});
                             }});
    if (item.now_usd_price > 0)
        isIn(Categories::Account, item.catid) ? addPayment(stack, item) : addPurchase(stack, item, darizAzizus);
    if (item.now_qc_price > 0 && missingQi <= 0) addPurchase(stack, item, morvacredits);
    if (!is_mobile() && in_array(item.catid, previewableCategories()))
        spawnPurchaseButton(stack.box, stack.next(),
                            {.text = tr("STOREITEMPREVIEW"), .action = [item] { preview(item); }});
    if (missingQi <= 0) return;
    addPart(stack.box, stack.next(), {.bgColor = MV_MENU_DEFAULT_DARKEST_COLOR})
        ->addChild({.shift = {10, 3}})
        ->addAdaptedText(tr("STOREREQUIRES") + " " + num(missingQi) + " " + tr("STOREREQUIRESQI"));
}

// In the room that the buttons leave.
void showDescription(const ElementRef& box, const Area& place, const StoreItem& item, std::optional<int> reduction) {
    auto info = addPart(box, place, {.bgColor = MV_MENU_DEFAULT_DARKER_COLOR, .shapeType = ROUNDED, .rounded = 4});
    Area rest(info, 10, 5);
    if (const double height = place.h; reduction)
        MVMenu::spawnTitle(info, rest.takeBottom(math::clamp(25, height / 3, height / 2) - 5, 5), saleLine(*reduction),
                           0.5)
            ->uiColor = MV_MENU_DEFAULT_ORANGE;
    MVMenu::spawnLabel(info, rest, item.description + subscriberBonus(item), {.maxscale = 0.9});
}

void fillBox(const ElementRef& box, const StoreItem& item, std::optional<int> reduction) {
    box->kill(true);
    Stack stack{box, math::clamp(WIN_H / 20, 34, 50)};
    if (!MV_MENU_PLAYER_INFO.username.empty()) addButtons(stack, item);
    showDescription(box, stack.rest, item, reduction);
    // What the player has, and whether he is a subscriber.
    for (Change* change : {&ProfileChanged, &Store::OffersChanged})
        change->listen(box->child.back(), [=] { fillBox(box, item, reduction); });
}
}

// What is shown is what is paid, wherever the player comes from.
void Store::showStoreItemInfo(std::optional<StoreItem> item, const ModelUpdate& update) {
    usage_event("storeitem");
    if (const auto known = Items.find(item ? item->itemid : 0); known != Items.end())
        applyDiscounts(item.emplace(known->second));
    const ElementRef panel = ItemView;
    if (!MVMenu::isAlive(panel)) return;
    panel->kill(true);
    ShownItem = item ? item->itemid : 0;
    MVMenu::addBottomBloodSmudge(panel, 3);
    if (!item) return panel->addChild({.shift = {20, 20}})->addAdaptedText(tr("STORESELECTITEMTOVIEWDETAILS"));

    const double w = panel->size.w, h = panel->size.h;
    Area rest(panel);
    const std::optional<int> reduction = item->on_sale ? reductionOf(*item) : std::nullopt;
    if (reduction) panel->addChild({.size = {w, w}, .bgImage = "../textures/store/sale.tga"});
    MVMenu::spawnLabel(panel, Area(rest.takeTop(64), 10, 5), item->itemname,
                       {.font = FONTS::BIG, .maxscale = MVMenu::headingScale(0.55), .shadow = reduction ? 2. : 0.});
    const bool isCrowded = item->qi > MV_MENU_PLAYER_INFO.data.qi && item->now_usd_price > 0; // by buttons
    const double share = isCrowded ? 5 : h < 400 ? 4 : 3;
    const double viewHeight = std::min(h / share, w * 0.75); // levels are chosen beside the scene
    auto view = addPart(panel, Area(rest).takeTop(viewHeight), {.interactive = true});
    showStoreAdvancedItemPreview(view, *item, update); // which may need less
    rest.takeTop(view->size.h);
    ProfileChanged.listen(view, [item, player = MV_MENU_PLAYER_INFO.username] { // it has the player's own look
        if (MV_MENU_PLAYER_INFO.username != player) showStoreItemInfo(item);
    });
    fillBox(addPart(panel, {rest, 10, 10}), *item, reduction);
}
