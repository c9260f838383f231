#include "client/menu/wait.h"
#include "client/data/texts.h"
#include "client/menu/window.h"
#include <algorithm>

Wait::Wait(std::string_view first) : text(std::string(first)) {
    overlay = MVMenu::spawnWindow(
        {.size = [] { return UIElementSize(std::max(WIN_W / 3, 300.), 150); },
         .fill = [text = text, label = label](
                     const MenuWindow& window) { *label = MVMenu::displayLoadingMark(window.view, *text).textView; }});
}
void Wait::say(std::string_view next) const {
    *text = next;
    (*label)->addAdaptedText(next, {.align = CENTER});
}

void offerToTryAgain(const ElementRef& view, Callback<void()> again) {
    view->kill(true);
    const double w = std::min(view->size.w - 20, 400.), h = 40, x = (view->size.w - w) / 2, y = view->size.h / 2;
    MVMenu::spawnLabel(view, {10, 10, view->size.w - 20, y - 20}, tr("DATANOTCOMING"), {.align = CENTERBOT});
    MVMenu::spawnButton(view, {x, y, w, h}, tr("BUTTONTRYAGAIN"), std::move(again));
}
