#include "client/menu/menu.h"
#include "client/touch/internal.h"
#include "client/ui/tween.h"

static ElementRef lastOpened;
static Point cameFrom;

void MVHudInternal::slidePanel(const ElementRef& panel, Point to, bool isOpening) {
    constexpr double perSecond = 6;
    if (!isOpening && !panel->displayed) return;
    if (isOpening) {
        if (lastOpened != panel && MVHud::isPanelOpen()) slidePanel(lastOpened, cameFrom, false); // one at a time
        if (!panel->displayed) cameFrom = panel->shift;
        panel->show(true);
        lastOpened = panel;
    }
    panel->addCustomDisplay(true, [=, panel = panel.get(), start = UIElement::clock] {
        const double ratio = (UIElement::clock - start) * perSecond;
        panel->moveTo(UITween::SineTween(panel->shift.x, to.x, ratio), UITween::SineTween(panel->shift.y, to.y, ratio));
        if (ratio < 1) return;
        if (!isOpening) panel->hide(true);
        panel->addCustomDisplay(true, {});
    });
}

bool MVHud::isPanelOpen() { return MVMenu::isAlive(lastOpened) && lastOpened->displayed; }
void MVHud::raisePanel() {
    if (isPanelOpen()) lastOpened->reload();
}
