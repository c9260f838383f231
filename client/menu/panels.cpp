#include "client/menu/columns.h"
#include "client/menu/panels.h"

MVMenu::Panels MVMenu::addPanels(const ElementRef& section, double infoWidth) {
    const double width = section->size.w;
    const auto add = [&](double from, double to, int smudge) {
        const ElementRef panel = addColumn(section, from, to);
        addBottomBloodSmudge(panel, smudge);
        return panel;
    };
    return {add(0, width - infoWidth, 1), add(width - infoWidth, width, 2)};
}
