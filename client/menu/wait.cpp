#include "client/menu/wait.h"
#include <algorithm>

Wait::Wait(std::string_view text) {
    const MenuWindow window = MVMenu::spawnWindow({std::max(WIN_W / 3, 300.), 150}, {}, false);
    overlay = window.overlay;
    mark = MVMenu::displayLoadingMark(window.view, text);
}
void Wait::say(std::string_view text) const { mark.textView->addAdaptedText(text, {.align = CENTER}); }
