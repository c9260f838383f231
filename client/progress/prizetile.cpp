#include "client/base/helpers.h"
#include "client/menu/layout.h"
#include "client/menu/menu.h"
#include "client/progress/battlepass.h"
#include "client/store/store.h"
#include <cmath>

// A reward as a picture with its amount.

namespace {

struct Picture {
    std::string image = {}, amount = {}; // an item has no amount
    std::string info = {};               // empty: there is nothing to show
};
Picture pictureOf(const BattlePassReward& prize) {
    const auto amountOf = [](std::string image, double count, std::string_view unit) {
        const std::string amount = numberFormat(count);
        return Picture{std::move(image), amount, amount + " " + tr(unit)};
    };
    if (prize.qc > 0) return amountOf("../textures/store/morvacredit.tga", prize.qc, "WORDMORVACREDITS"_key);
    if (prize.st > 0) return amountOf("../textures/store/darizazizu.tga", prize.st, "WORDDARIZAZIZUS"_key);
    if (prize.bpxp > 0) {
        const bool isSubscriber = Store::Discounts.Zudid.value_or(false); // who gets half as much on top
        return amountOf("../textures/menu/battlepass/experience.tga", std::ceil(prize.bpxp * (isSubscriber ? 1.5 : 1)),
                        "BATTLEPASSEXPERIENCE"_key);
    }
    if (prize.itemid <= 0) return {};
    const StoreItem item = Store::getItemInfo(prize.itemid);
    if (!item.itemid) return {};
    return {.info = item.itemname + (item.description.empty() ? "" : MVMenu::EmptyLine + item.description)};
}

void addBadge(const ElementRef& tile, const BattlePassReward& prize) {
    const double side = std::max(14., tile->size.w / 4);
    auto badge = addPart(tile, Area(tile, 2, 2).takeRight(side).takeTop(side),
                         {.bgColor = prize.locked ? Color{0, 0, 0, 0.4} : MV_MENU_DEFAULT_BLUE,
                          .shapeType = ROUNDED,
                          .rounded = side / 2});
    addPart(badge, centred(badge, side * 0.7),
            {.bgImage = prize.locked ? "../textures/menu/general/buttons/locked.tga"
                                     : "../textures/menu/general/buttons/checkmark.tga"});
}

// On the tile's face, with the amount along its bottom.
void addPicture(const ElementRef& face, const BattlePassReward& prize, const Picture& picture) {
    const ElementRef& frame = face->parent;
    const double side = frame->size.w, room = face->size.h,
                 caption = picture.amount.empty() ? 0 : std::min(std::max(std::ceil(side / 4), 16.), side / 2),
                 icon = std::min(face->size.w * 0.9, std::max(room - caption, 0.65 * side)); // may reach under it
    const Rect place{(face->size.w - icon) / 2, std::max((room - caption - icon) / 2, 0.), icon, icon};
    if (picture.image.empty())
        Store::showItemIcon(face, place, prize.itemid);
    else
        addPart(face, place, {.bgImage = picture.image});
    if (prize.locked || prize.claimed) {
        const Color& ground = *face->bgColor;
        face->addChild({.bgColor = {ground.r, ground.g, ground.b, 0.4}}, true);
        addBadge(face, prize);
    }
    if (!caption) return;
    const ElementRef strip = addPart(frame, Area(frame).takeBottom(caption),
                                     {.bgColor = {0, 0, 0, 0.4}, .shapeType = ROUNDED, .rounded = {0, 4}});
    MVMenu::spawnLabel(strip, Area(strip, 2, 0), picture.amount, {.font = FONTS::LMEDIUM});
}
}

void BattlePass::showPrizeItem(const ElementRef& view, const BattlePassReward& prize) {
    const ButtonColors colors =
        prize.premium
            ? ButtonColors{MV_MENU_DEFAULT_DARKER_BLUE, MV_MENU_DEFAULT_BLUE, MV_MENU_DEFAULT_DARKEST_BLUE}
            : ButtonColors{MV_MENU_DEFAULT_DARKER_ORANGE, MV_MENU_DEFAULT_ORANGE, MV_MENU_DEFAULT_DARKEST_ORANGE};
    const Color color = prize.bgColor.value_or(colors.normal);
    const double side = std::min(view->size.w, view->size.h), border = side < 50 ? 1 : 2;
    auto frame =
        addPart(view, centred(view, side),
                {.bgColor = prize.bgOutlineColor.value_or(colors.pressed), .shapeType = ROUNDED, .rounded = 4});
    const bool canClaim = !prize.static_ && !prize.claimed && !prize.locked;
    auto face = frame->addChild({.shift = {border, border},
                                 .bgColor = color,
                                 .hoverColor = prize.hoverColor.value_or(canClaim ? colors.hover : color),
                                 .pressedColor = color,
                                 .interactive = true, // also where it only tells what it is
                                 .hoverThrough = true},
                                true);
    if (canClaim) face->addMouseUpHandler(spawnPrizeClaimWindow);

    const Picture picture = pictureOf(prize);
    if (picture.info.empty()) return;
    addPicture(face, prize, picture);
    MVMenu::displayPopup(
        face, picture.info,
        {.side = POPUP_BELOW, .maxHeight = picture.image.empty() ? std::optional(500.) : std::nullopt});
}
