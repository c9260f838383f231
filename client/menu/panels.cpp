#include "client/menu/panels.h"

MVMenu::Panels MVMenu::addPanels(const ElementRef& section, double infoWidth) {
    const double width = section->size.w;
    const auto add = [&](double from, double to, int smudge) {
        auto panel = section->addChild(
            {.pos = {from + 5, 0}, .size = {to - from - 10, section->size.h}, .bgColor = MV_MENU_DEFAULT_BG_COLOR});
        addBottomBloodSmudge(panel, smudge);
        return panel;
    };
    return {add(0, width - infoWidth, 1), add(width - infoWidth, width, 2)};
}
