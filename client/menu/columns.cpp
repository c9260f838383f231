#include "client/menu/columns.h"

ElementRef MVMenu::addColumn(const ElementRef& section, double from, double to) {
    return section->addChild(
        {.pos = {from + 5, 0}, .size = {to - from - 10, section->size.h}, .bgColor = MV_MENU_DEFAULT_BG_COLOR});
}
