#include "client/data/downloader.h"
#include "client/menu/layout.h"
#include "client/menu/menu.h"
#include "engine/platform.h"

// Between the buttons at the menu's bottom, in the place of the hide button.
ElementRef MVMenu::spawnBottomPanel(UIElementOptions look, double height) {
    if (!isAlive(CurrentSection)) return nullptr;
    if (!isAlive(BottomLeftBar) || !isAlive(BottomRightBar)) showBottomBar(false);
    if (!isAlive(BottomLeftBar) || !isAlive(BottomRightBar)) return nullptr;

    const ElementRef &section = CurrentSection, &menu = MenuMain, &left = BottomLeftBar;
    const double leftEnd = left->pos.x + left->size.w - menu->pos.x,
                 rightStart = menu->pos.x + menu->size.w - BottomRightBar->pos.x,
                 inset = SCREEN_RATIO > 2 ? rightStart : leftEnd, row = left->size.h,
                 sectionTop = section->pos.y - menu->pos.y, sectionEnd = sectionTop + section->size.h;
    ElementRef tapTaker; // a tap on the bare menu would close it
    if (is_mobile())
        tapTaker = addPart(menu, {menu, leftEnd, sectionEnd, leftEnd, 0}, {.interactive = true});
    else if (isAlive(HideButton))
        HideButton->hide(true);

    look.pos = {inset, menu->size.h - (0.9 + height / 2) * row - sectionTop};
    look.size = UIElementSize(section->size.w - 2 * inset, height * row);
    look.shapeType = ROUNDED;
    look.rounded = 5;
    auto panel = section->addChild(std::move(look));
    panel->killAction = [tapTaker, hideButton = HideButton] {
        if (tapTaker)
            tapTaker->kill();
        else if (hideButton)
            hideButton->show(true);
    };
    Downloader::SafeCall([] {
        if (StatusMessage) StatusMessage->view->reload(); // in front of what is built here now
    });
    return BottomPanel = panel;
}

std::optional<SearchBar> MVMenu::spawnSearchBar(const std::string& text, const std::string& hint) {
    const ElementRef holder = spawnBottomPanel({.bgColor = MV_MENU_DEFAULT_BG_COLOR});
    if (!holder) return {};
    auto field = spawnTextField2(holder, {}, text, hint,
                                 {.textAlign = CENTERMID,
                                  .textScale = 0.7,
                                  .textColor = UICOLORWHITE,
                                  .darkerMode = true,
                                  .returnKeyType = KEYBOARD_RETURN::SEARCH});
    return SearchBar{field, holder};
}
