#include "client/menu/wait.h"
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
