#include "client/menu/place.h"
#include "client/touch/internal.h"
#include "engine/camera.h"
#include "engine/platform.h"

// The round buttons, and the menu of one that is held down.

namespace MVHudInternal {
namespace {

// The finger that opened the menu slides over it without having touched it: so an entry that it is over is pressed.
void addEntry(const ElementRef& panel, const Area& place, const HoldMenuEntry& entry) {
    const ElementRef row = addPart(panel, place,
                                   {.bgColor = entry.action ? Color{1, 1, 1, 0} : MV_MENU_DEFAULT_INACTIVE_COLOR_DARK,
                                    .pressedColor = MV_MENU_DEFAULT_LIGHTER_COLOR,
                                    .shapeType = ROUNDED,
                                    .rounded = 5,
                                    .interactive = bool(entry.action),
                                    .clickThrough = true,
                                    .hoverThrough = true});
    const ElementRef text = row->addChild({.shift = {10, place.h / 10}});
    if (entry.isChecked)
        MVMenu::showTextWithImage(text, entry.text, FONTS::LMEDIUM, place.h / 2,
                                  *entry.isChecked ? "../textures/menu/general/buttons/checkmark.tga"
                                                   : MV_MENU_BUTTON_CROSSWHITE);
    else
        text->addAdaptedText(entry.text, {.font = FONTS::LMEDIUM});
    if (!entry.action) return;
    const auto isUnderFinger = [row = row.get()] {
        const Point at = row->getLocalPos();
        return at.x > 0 && at.y > 0 && at.x < row->size.w && at.y < row->size.h;
    };
    row->addMouseMoveHandler([=, row = row.get()] {
        if (isUnderFinger() && std::exchange(row->hoverState, BTN_DN) != BTN_DN) play_haptics(0.6, HAPTICS::SELECTION);
    });
    row->addCustomDisplay(
        [=, row = row.get()] {
            if (!isUnderFinger()) row->hoverState = BTN_NONE;
        },
        true);
    row->addMouseUpHandler(entry.action);
}

void openHoldMenu(const ElementRef& button, const HoldMenu& menu) {
    disable_mouse_camera_movement();
    play_haptics(0.2, HAPTICS::IMPACT);
    const ElementRef panel = button->parent->addChild({.size = menu.size,
                                                       .bgColor = MV_MENU_DEFAULT_BG_COLOR_TRANS,
                                                       .shapeType = ROUNDED,
                                                       .rounded = 10,
                                                       .uiColor = UICOLORWHITE});
    placeFrom(*panel, menu.x, -menu.size.h - menu.above);
    panel->killAction = enable_mouse_camera_movement;

    // Takes the release wherever that is, so that the button doesn't.
    const ElementRef catcher = panel->addChild({.size = {4 * WIN_W, 4 * WIN_H}, .interactive = true});
    placeFrom(*catcher, -2 * WIN_W, -2 * WIN_H);
    catcher->hoverState = BTN_DN;
    const auto close = [panel = panel.get()] { panel->kill(); };
    catcher->addMouseHandlers({}, close, {}, {}, close);

    const std::vector<HoldMenuEntry> entries = menu.entries();
    const std::vector<Area> places = inRows(panel, entries.size());
    for (size_t i = 0; i < entries.size(); ++i) addEntry(panel, places[i], entries[i]);
}
}

ElementRef addHolder(double x, double y, double side) {
    return MVHud::MainElement->addChild({.pos = {x, y}, .size = {side, side}});
}

TouchButton generateTouchButton(const ElementRef& holder, const TouchIcon& icon) {
    const ElementRef button = holder->addChild({.bgImage = "../textures/menu/general/buttons/hudtouchbutton.tga",
                                                .imageColor = MV_MENU_DEFAULT_BG_COLOR,
                                                .imagePressedColor = MV_MENU_DEFAULT_BG_COLOR_TRANS,
                                                .disableUnload = true,
                                                .interactive = true});
    if (icon.image.empty()) return {button, {}};
    const ElementRef picture = addPart(button, centred(button, button->size.w * icon.scale),
                                       {.bgImage = icon.image,
                                        .imageColor = MV_MENU_DEFAULT_BG_COLOR,
                                        .imageAtlas = icon.atlas.w > 0,
                                        .atlas = icon.atlas});
    picture->addCustomDisplay(
        [button = button.get(), picture = picture.get()] {
            picture->imageColor =
                button->hoverState == BTN_DN ? MV_MENU_DEFAULT_LIGHTEST_COLOR : MV_MENU_DEFAULT_BG_COLOR;
        },
        true);
    return {button, picture};
}

void addLabel(const ElementRef& button, Callback<std::string_view()> text) {
    const double side = button->size.w, h = 0.3 * side, room = 1.15 * side;
    const ElementRef strip = button->addChild({.size = {room, h},
                                               .bgColor = MV_MENU_DEFAULT_BG_COLOR,
                                               .shapeType = ROUNDED,
                                               .rounded = h / 5,
                                               .uiColor = UICOLORWHITE});
    const ElementRef label = strip->addChild({});
    strip->addCustomDisplay(
        [=, strip = strip.get(), shown = std::string()]() mutable {
            if (shown == text()) return;
            shown = text();
            label->size.w = room - h / 2;
            label->addAdaptedText(shown, {.font = FONTS::LMEDIUM, .maxscale = side / 100});
            strip->size.w = label->size.w = MVMenu::getTextSize(*label).w + h / 2;
            placeFrom(*strip, (side - strip->size.w) / 2, (side - h) / 2);
        },
        true);
}

void showIf(bool isNeeded, const ElementRef& button) {
    if (isNeeded == button->displayed) return;
    button->setVisible(isNeeded);
    if (isNeeded) MVHud::raisePanel(); // and so stays below it
}
void showWhile(const ElementRef& holder, const ElementRef& button, Callback<bool()> isNeeded) {
    holder->addCustomDisplay(true, [=] { showIf(isNeeded(), button); });
}

void addHoldMenu(const ElementRef& button, HoldMenu menu) {
    const Shared<double> since = 0.; // when it was pressed; 0 after the menu has opened
    button->addMouseDownHandler([since] { *since = UIElement::clock; });
    button->addCustomDisplay([=, button = button.get()] {
        if (button->hoverState != BTN_DN || !*since || UIElement::clock - *since <= UIElement::longPressDuration)
            return;
        if (menu.mayOpen && !menu.mayOpen()) return;
        *since = 0;
        openHoldMenu(button->shared_from_this(), menu);
    });
}
}
