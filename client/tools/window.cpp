#include "client/tools/internal.h"
#include "client/touch/touch.h"
#include "client/ui/aside.h"
#include "engine/camera.h"
#include "engine/platform.h"

// On phones the chat's lines give way to it, and it gives way to the open chat.
static void makeRoom(const ElementRef& window) {
    static int open = 0;
    if (open++ == 0) MVHud::setVisible({MVHud::ChatMiniHolder}, false);
    window->atEnd([] {
        if (--open == 0) MVHud::setVisible({MVHud::ChatMiniHolder}, true);
    });
    listen(window, "pre_draw", [w = window.get()] {
        if (w->displayed == MVHud::isChatOpen()) w->setVisible(!w->displayed);
    });
}

void Tools::openWindow(ElementRef& main, const WindowPlace& place, ToolWindow tool, Callback<void()> closed) {
    closeWindow(main);
    if (is_mobile()) // it ends above the buttons at the bottom
        place->h =
            std::min(place->h.value_or(WIN_H), WIN_H - 2 * (SAFE_Y + 10) - 1.5 * MVHud::DefaultSmallerButtonSize());
    tool.fill = [&main, fill = std::move(tool.fill)](const MoveableWindow& window) {
        main = window.window;
        fill(window);
    };
    const ElementRef window = MVMenu::spawnMoveableWindow(place, tool).window;
    if (is_mobile()) makeRoom(window);
    standBeside(window);
    window->killAction = [&main, closed = std::move(closed)] {
        main = nullptr;
        closed();
    };
}
void Tools::closeWindow(const ElementRef& main) {
    if (const ElementRef window = main) window->kill();
}

void Tools::scrollRowsInPlace(const ScrollableList& list, std::vector<ElementRef> rows, const Shared<double>& place) {
    const bool isNew = list.listingHolder->scrollBar.expired();
    const double before = MVMenu::scrolledBy(list.listingHolder);
    const ElementRef bar = MVMenu::scrollRows(list, std::move(rows), {.posShift = place});
    if (isNew) return;
    MVMenu::scrollBy(list.listingHolder, before);
    *place = bar->shift.y;
}

void Tools::leaveField(UIElement& field) {
    field.keyboard = false;
    field.disableMenuKeyboard();
    enable_camera_movement();
}

ElementRef Tools::spawnSearchField(const ScrollableList& list, const Shared<std::string>& text,
                                   Callback<void()> search) {
    const ElementRef& bar = list.secondBar;
    auto field = MVMenu::spawnTextField2(
        addPart(bar, Area(bar, 5, 5).takeTop(30), {.shapeType = ROUNDED, .rounded = 4}), {}, text, tr("SEARCHNOTE"),
        {.textScale = 0.65, .keepFocusOnHide = true, .returnKeyType = KEYBOARD_RETURN::DONE});
    field->addInputCallback(std::move(search));
    if (is_mobile()) field->addEnterAction([f = field.get()] { leaveField(*f); }); // which puts its keyboard away
    return field;
}

void Tools::spawnOption(const ElementRef& bar, Area place, std::string_view label, bool value,
                        Callback<void(bool)> update) {
    constexpr double side = 26;
    const auto line = addPart(bar, place.takeBottom(side), {.shapeType = ROUNDED, .rounded = 4});
    const auto [box, text] = inColumns(line, {side, REST}, 8);
    MVMenu::spawnToggle2(line, box, value, std::move(update));
    MVMenu::spawnLabel(line, text, label, {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.7});
}

ElementRef Tools::spawnIconButton(const ElementRef& parent, const Rect& rect, const char* icon, Callback<void()> action,
                                  const ButtonColors& colors) {
    auto button = MVMenu::spawnButton(parent, rect, {}, std::move(action), colors);
    addPart(button, centred(button, std::min(rect.w, rect.h) - 8), {.bgImage = icon});
    return button;
}

ElementRef Tools::spawnRowButton(const ElementRef& row, const Rect& rect, const ButtonColors& colors) {
    auto button = MVMenu::spawnButton(row, rect, {}, {}, colors);
    button->clickThrough = button->hoverThrough = true;
    return button;
}
