#include "client/menu/widgets.h"

namespace {

struct Toggle final : UIToggle {
    ElementRef mark;
    void setValue(bool next) override {
        value = next;
        mark->setVisible(next, true);
    }
};
}

ToggleRef MVMenu::spawnToggle2(const ElementRef& parent, const WidgetRect& rect, bool value,
                               Callback<void(bool)> updateFunc) {
    const double w = rect.w.value_or(std::min(parent->size.w, parent->size.h)), h = rect.h.value_or(w);
    auto frame =
        parent->addChild({.pos = {rect.x, rect.y}, .size = {w, h}, .bgColor = MV_MENU_DEFAULT_DARKEST_COLOR}, true);
    auto t = std::make_shared<Toggle>();
    const ElementRef& button = t->button =
        frame->addChild({.shift = {1, 1},
                         .bgColor = lighter(MV_MENU_DEFAULT_BG_COLOR, 0.05), // as a field's
                         .hoverColor = MV_MENU_DEFAULT_LIGHTER_COLOR,
                         .pressedColor = MV_MENU_DEFAULT_LIGHTEST_COLOR,
                         .interactive = true,
                         .toggle = true},
                        true);
    t->mark = button->addChild({.bgImage = "../textures/menu/general/buttons/checkmark.tga"});
    t->setValue(value);
    button->addMouseUpHandler([t, updateFunc] {
        t->setValue(!t->value);
        updateFunc(t->value);
    });

    button->addOnReceiveTabFocus([b = button.get()] {
        b->enableMenuKeyboard();
        b->keyboard = true;
        b->hoverState = BTN_FOCUS;
    });
    button->addOnLoseTabFocus([b = button.get()] {
        b->disableMenuKeyboard();
        b->keyboard = false;
        b->hoverState = BTN_NONE;
    });
    button->addCustomDisplay([b = button.get()] {
        if (b->keyboard && b->hoverState == BTN_NONE) b->hoverState = BTN_FOCUS; // the pointer has passed over it
        if (!b->keyboard && b->menuKeyboardId) b->disableMenuKeyboard();         // something else was pressed
    });
    return t;
}
