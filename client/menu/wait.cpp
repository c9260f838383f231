#include "client/menu/wait.h"
#include "client/data/texts.h"
#include "client/menu/layout.h"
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
    auto [text, button] = inRows(view, {REST, REST});
    MVMenu::spawnLabel(view, Area(text, 10, 10), tr("DATANOTCOMING"), {.align = CENTERBOT});
    MVMenu::spawnButton(view, centred(button.takeTop(40), std::min(button.w - 20, 400.), 40), tr("BUTTONTRYAGAIN"),
                        std::move(again));
}
