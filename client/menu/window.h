#pragma once
#include "client/menu/layout.h"

// Windows over the game. They stay open while that gets another size, or while the player chooses another language in
// the menu: then they are filled anew. So their texts are given as how they are put together:
//
//     MVMenu::showConfirmationWindow([name] { return tr("STOREDIALOGACTIVATE1") + " " + name + "?"; }, wear);
using Wording = Callback<std::string()>;

struct GameWindow {
    Callback<UIElementSize()> size;
    Wording title = {};
    Callback<void(const MenuWindow& window)> fill;
};
struct ToolWindow {
    Callback<UIElementSize()> size = {}; // the usual one
    Callback<void(const MoveableWindow& window)> fill;
};

namespace MVMenu {
// Builds what takes a view's place, and gives it. Who was typing goes on in the same field, with what he had typed.
void buildAnew(ElementRef view, const Callback<ElementRef()>& build);
// Builds into an element, and builds anew then. What the player has typed or chosen by then lies in what `fill` holds;
// he goes on in the same field.
void keepFilled(const ElementRef& element, Callback<void()> fill);
// For what needs no more than another place then: it is told its parent's area, or the window's.
void keepPlaced(const ElementRef& element, Callback<Area(Area outer)> place);

ElementRef spawnWindow(const GameWindow& window); // the overlay. A click beside it doesn't close it
MoveableWindow spawnMoveableWindow(const Shared<WindowRect>& place, const ToolWindow& tool,
                                   int globalid = MV_MENU_HUB_GLOBALID);
ElementRef showConfirmationWindow(const Wording& message, Callback<void()> confirmAction,
                                  const ConfirmationOptions& options = {});
ElementRef showConfirmationWindowInput(const Wording& title, const Wording& hint, const Wording& subtitle,
                                       Callback<void(const std::string& text)> confirmAction,
                                       const ConfirmationInputOptions& options = {});
}
