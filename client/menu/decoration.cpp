#include "client/menu/defines.h"
#include "client/menu/widgets.h"
#include "engine/draw.h"

void MVMenu::addOuterRounding(const ElementRef& e, const Tint& color, std::vector<double> rounding) {
    if (UIElement::lightUIMode) return;
    std::array<double, 4> radii;
    for (size_t i = 0; i < radii.size(); ++i) radii[i] = rounding[i < rounding.size() ? i : 0];
    auto corners = e->addChild({});
    corners->addCustomDisplay(true, [e = e.get(), color, radii] {
        const double left = e->pos.x, top = e->pos.y, right = left + e->size.w, bottom = top + e->size.h;
        const auto ring = [](double x, double y, double r, double start, double sweep) {
            draw_disk(x, y, r, r * 1.4, int(std::min(4 * r, 50.)), 1, start, sweep, 0);
        };
        const auto [r1, r2, r3, r4] = radii;
        set_color(color->r, color->g, color->b, color->a);
        ring(left + r1, top + r1, r1, -180, 90);
        ring(right - r2, top + r2, r2, 90, 90);
        ring(left + r3, bottom - r3, r3, 0, -90);
        ring(right - r4, bottom - r4, r4, 0, 90);
    });
}

ElementRef MVMenu::spawnPanel(const ElementRef& section) {
    auto panel = section->addChild({.shift = {5, 0}, .bgColor = MV_MENU_DEFAULT_BG_COLOR});
    addBottomBloodSmudge(panel);
    return panel;
}

ElementRef MVMenu::addBottomBloodSmudge(const ElementRef& parent, int num, double scale) {
    if (!parent) return nullptr;
    const double height = scale * MV_MENU_GLOBAL_SCALE;
    return parent->addChild({.pos = {0, -0.75 * height},
                             .size = {parent->size.w, height},
                             .bgImage = parent->size.w >= 400 ? MV_MENU_BOTTOM_SMUDGE_BIG
                                        : num % 2             ? MV_MENU_BOTTOM_SMUDGE_MEDIUM1
                                                              : MV_MENU_BOTTOM_SMUDGE_MEDIUM2,
                             .imageColor = (parent->interactive ? parent->animateColor : parent->bgColor).share(),
                             .disableUnload = true});
}
