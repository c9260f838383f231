#include "client/menu/layout.h"
#include "client/menu/menu.h"
#include "client/menu/place.h"
#include "engine/console.h"
#include "engine/platform.h"

namespace {

constexpr double restTime = 0.3; // seconds that the pointer rests before a popup shows
constexpr double gap = 5;        // between a popup and what it stands beside
constexpr Color background{0, 0, 0, 0.8};

struct HoverPopup {
    ElementRef element, popup;
    PopupOptions options;
    UIElementSize room; // what it is kept in the window with
    Point placed = {};  // in the element; elsewhere its owner has moved it
    std::optional<double> entered = {};

    Point besideElement() const {
        const UIElementSize outer = element->size, own = popup->size;
        const double x = element->pos.x + (outer.w - own.w) / 2, y = element->pos.y + (outer.h - own.h) / 2;
        switch (options.side) {
        case POPUP_ABOVE:
            return {x, element->pos.y - own.h - gap};
        case POPUP_BELOW:
            return {x, element->pos.y + outer.h + gap};
        case POPUP_LEFT:
            return {element->pos.x - own.w - gap, y};
        case POPUP_RIGHT:
            return {element->pos.x + outer.w + gap, y};
        default:
            return element->pos;
        }
    }

    void place() {
        popup->updatePos();
        Point at = popup->getPos() == placed ? besideElement() : popup->pos;
        if (at.x < 0) at.x = 10;
        if (at.y < 0) at.y = 10;
        if (at.x + room.w > WIN_W - SAFE_X) at.x = WIN_W - std::max(SAFE_X, 10.) - room.w;
        if (at.y + room.h > WIN_H - SAFE_Y) at.y = WIN_H - std::max(SAFE_Y, 10.) - room.h;
        placeFrom(*popup, at.x - element->pos.x, at.y - element->pos.y);
        popup->updatePos();
        placed = popup->getPos();
    }

    bool isPointerInside() const {
        return !MV_MENU_POPUPS_DISABLED && MOUSE_X > element->pos.x && MOUSE_X < element->pos.x + element->size.w &&
               MOUSE_Y > element->pos.y && MOUSE_Y < element->pos.y + element->size.h;
    }
    // Since when the pointer has rested on the element. A press may have opened something over it.
    std::optional<double> hoveredSince() {
        const int state = element->hoverState;
        if (!options.forceManualPosCheck)
            return state == BTN_NONE || state == BTN_DN ? std::nullopt : std::optional(element->hoverClock);
        if (!isPointerInside())
            entered.reset();
        else if (!entered)
            entered = UIElement::clock;
        return entered;
    }

    void watch() {
        if (popup->destroyed) return;
        const auto since = hoveredSince();
        if (!since && popup->displayed) popup->hide(true);
        if (!since || popup->displayed || UIElement::clock - *since < restTime) return;
        place();
        popup->show(true);
    }
};

void forgetPopup(const ElementRef& popup) {
    std::erase_if(MVMenu::Popups, [&](const auto& other) { return other.lock() == popup; });
}
ElementRef popupOf(const ElementRef& element) {
    for (const auto& other : MVMenu::Popups)
        if (const ElementRef popup = other.lock(); popup && popup->parent == element) return popup;
    return nullptr;
}

void openOnTap(const ElementRef& element, std::string_view message) {
    if (element->btnUp) return;
    element->addMouseUpHandler([message = std::string(message)] {
        auto overlay = MVMenu::spawnWindowOverlay({.withMouseHandler = true});
        auto box = overlay->addChild(
            {.size = {WIN_W / 2, WIN_H * 0.75}, .bgColor = background, .shapeType = ROUNDED, .rounded = 5});
        box->addAdaptedText(message, {.font = FONTS::LMEDIUM, .maxscale = 0.85});
        const UIElementSize text = MVMenu::getTextSize(*box);
        box->size = {text.w + 100, text.h + 80};
        box->moveTo((WIN_W - box->size.w) / 2, (WIN_H - box->size.h) / 2);
    });
}
}

ElementRef MVMenu::displayPopup(const ElementRef& element, std::string_view message, const PopupOptions& options) {
    if (is_mobile()) {
        openOnTap(element, message);
        return nullptr;
    }
    if (const ElementRef earlier = popupOf(element)) earlier->kill();

    auto watcher = element->addChild({}); // is drawn before the popup, and so hides it in time
    const UIElementSize room{WIN_W / 3, options.maxHeight.value_or(WIN_H / 7)};
    auto popup = element->addChild(
        {.size = room, .bgColor = background, .shapeType = ROUNDED, .rounded = 5, .uiColor = UICOLORWHITE});
    auto text = popup->addChild({.shift = {10, 5}});
    text->addAdaptedText(message, {.font = FONTS::LMEDIUM, .maxscale = 0.7});
    const UIElementSize written = getTextSize(*text);
    if (written.w + 20 < text->size.w) {
        popup->size.w = written.w + 40;
        text->size.w = written.w + 20;
    }
    if (written.h + 10 < text->size.h) {
        popup->size.h = written.h + 20;
        text->size.h = written.h + 10;
    }
    popup->hide(true);
    Popups.push_back(popup);

    popup->killAction = [popup, watcher] {
        forgetPopup(popup);
        watcher->kill();
    };
    const bool keepsWidth = options.side == POPUP_OVER && !options.forceManualPosCheck;
    watcher->addCustomDisplay(
        [hover = HoverPopup{element, popup, options, keepsWidth ? room : popup->size}]() mutable { hover.watch(); });
    return popup;
}

ElementRef MVMenu::displayHelpPopup(const ElementRef& element, std::string_view message, const PopupOptions& options) {
    element->addChild({})->addAdaptedText("?", {.maxscale = 0.7});
    return displayPopup(element, message, options);
}

ElementRef MVMenu::spawnHelpMark(const ElementRef& parent, const Rect& square, std::string_view message,
                                 const PopupOptions& options, const ButtonColors& colors) {
    const ElementRef mark = addPart(parent, square,
                                    {.bgColor = colors.normal,
                                     .hoverColor = colors.hover,
                                     .shapeType = ROUNDED,
                                     .rounded = square.h / 2,
                                     .interactive = true});
    return displayHelpPopup(mark, message, options);
}

void MVMenu::showLoginError(const ElementRef& view, std::string_view action) {
    view->kill(true);
    auto panel = spawnPanel(view);
    auto [text, button] = inRows(inColumns(panel, {REST, 2 * REST, REST})[1], {REST, REST}, 20);
    spawnLabel(panel, text, tr("MAINMENUSIGNINERROR", {action}), {.align = CENTERBOT});
    spawnButton(
        panel, button.takeTop(panel->size.h / 5), "Log in / Create account", [] { open_menu(MenuId::DISPLAY_LOGIN); },
        MV_MENU_BUTTON_TRANS);
}
