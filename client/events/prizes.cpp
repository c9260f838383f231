#include "client/base/helpers.h"
#include "client/data/texts.h"
#include "client/events/hub.h"
#include "client/store/store.h"

// What can be won, with its picture.

namespace EventsInternal {
Prize prizeOfQc(int amount) {
    return {numberFormat(amount) + " " + tr("WORDMORVACREDITS"), "../textures/store/morvacredit.tga"};
}
Prize prizeOfSt(int amount) {
    return {numberFormat(amount) + " " + tr("WORDDARIZAZIZUS"), "../textures/store/darizazizu.tga"};
}
Prize prizeOfItem(int itemid) {
    const StoreItem item = Store::getItemInfo(itemid);
    return {item.itemid ? item.itemname : "1 " + tr("STOREITEM"), Store::getItemIcon(itemid), itemid};
}
void showPrizeIcon(const ElementRef& parent, const Rect& rect, const Prize& prize) {
    if (prize.itemid)
        Store::showItemIcon(parent, rect, prize.itemid);
    else
        parent->addChild({.pos = {rect.x, rect.y}, .size = {rect.w, rect.h}, .bgImage = prize.icon});
}
}
