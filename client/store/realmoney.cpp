#include "client/base/characters.h"
#include "client/base/helpers.h"
#include "client/store/internal.h"
#include "engine/platform.h"
#include "engine/purchases.h"

// What is sold for dollars, by whoever sells it on this platform.

namespace {

struct Seller {
    const char* logo;
    ButtonColors colors = MV_MENU_BUTTON_TRANS;
};
Seller seller() {
    if (is_steam()) return {"steam"};
    if (PLATFORM == "IPHONEOS") return {"apple", {UICOLORBLACK, {0.15, 0.15, 0.15, 1}, {0.3, 0.3, 0.3, 1}}};
    if (PLATFORM == "ANDROID")
        return {"googleplay", {{0.004, 0.527, 0.371, 1}, {0.003, 0.43, 0.3, 1}, {0.2, 0.65, 0.52, 1}}};
    return {"paypal"};
}

bool isWhiteSpace(std::string_view character) {
    const char32_t c = codePoint(character);
    return (c >= 9 && c <= 13) || c == 0xA0 || (c >= 0x2000 && c <= 0x200A) || c == 0x202F || c == 0x3000;
}
}

std::string Store::realMoneyPrice(const StoreItem& item) {
    if (!is_mobile()) return "$" + numberFormat(item.now_usd_price, 2);
    const std::string told = get_platform_item_price(item.itemid);
    std::string price;
    for (const std::string_view character : splitCharacters(told)) price += isWhiteSpace(character) ? " " : character;
    return price;
}

ElementRef StoreInternal::spawnPurchaseButton(const ElementRef& parent, const Rect& rect, const PurchaseButton& o) {
    auto button = MVMenu::spawnButton(parent, rect, {}, o.action, o.colors);
    const double icon = o.icon.empty() ? 0 : std::min(rect.h - 10, 40.);
    addPart(button, {button, 15, 3, 15 + icon, 3}, {.uiColor = o.textColor})
        ->addAdaptedText(o.text, {.align = icon ? LEFTMID : CENTERMID});
    if (icon) addPart(button, centred(Area(button, 10, 0).takeRight(icon), icon), {.bgImage = o.icon});
    return button;
}

ElementRef StoreInternal::spawnRealMoneyButton(const ElementRef& parent, const Rect& rect, const StoreItem& item,
                                               Callback<void()> onSuccess) {
    const Seller by = seller();
    const std::string price = Store::realMoneyPrice(item);
    auto button =
        spawnPurchaseButton(parent, rect,
                            {.text = price.empty() ? tr("STOREITEMUNAVAILABLE") : tr("STOREBUYFOR") + " " + price,
                             .icon = std::string("../textures/menu/logos/") + by.logo + ".tga",
                             .colors = by.colors,
                             .action = [item, onSuccess] { Store::InitUSDPurchase(item, onSuccess); }});
    button->inactiveColor = MV_MENU_DEFAULT_INACTIVE_COLOR_DARK;
    if (price.empty()) button->deactivate(true);
    return button;
}
