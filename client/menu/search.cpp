#include "client/menu/menu.h"
#include "engine/platform.h"

// The bar stands between the buttons at the menu's bottom, in the place of the hide button.
std::optional<SearchBar> MVMenu::spawnSearchBar(const std::string& searchString, const std::string& hint) {
    if (!isAlive(CurrentSection)) return {};
    if (!isAlive(BottomLeftBar) || !isAlive(BottomRightBar)) showBottomBar(false);
    if (!isAlive(BottomLeftBar) || !isAlive(BottomRightBar)) return {};

    const ElementRef &section = CurrentSection, &menu = MenuMain, &left = BottomLeftBar;
    const double leftEnd = left->pos.x + left->size.w - menu->pos.x,
                 rightStart = menu->pos.x + menu->size.w - BottomRightBar->pos.x,
                 inset = SCREEN_RATIO > 2 ? rightStart : leftEnd, row = left->size.h,
                 sectionTop = section->pos.y - menu->pos.y, sectionEnd = sectionTop + section->size.h;
    ElementRef tapTaker; // a tap on the bare menu would close it
    if (is_mobile())
        tapTaker = menu->addChild({.pos = {leftEnd, sectionEnd},
                                   .size = {menu->size.w - 2 * leftEnd, menu->size.h - sectionEnd},
                                   .interactive = true});
    else if (isAlive(HideButton))
        HideButton->hide(true);

    auto holder = section->addChild({.pos = {inset, menu->size.h - 1.3 * row - sectionTop},
                                     .size = {section->size.w - 2 * inset, 0.8 * row},
                                     .bgColor = MV_MENU_DEFAULT_BG_COLOR,
                                     .shapeType = ROUNDED,
                                     .rounded = 5});
    holder->killAction = [tapTaker, hideButton = HideButton] {
        if (tapTaker)
            tapTaker->kill();
        else if (hideButton)
            hideButton->show(true);
    };
    auto field = spawnTextField2(holder, {}, searchString, hint,
                                 {.textAlign = CENTERMID,
                                  .textScale = 0.7,
                                  .textColor = UICOLORWHITE,
                                  .darkerMode = true,
                                  .returnKeyType = KEYBOARD_RETURN::SEARCH});
    return SearchBar{field, holder};
}
