#include "client/touch/internal.h"
#include "engine/console.h"

// The hub button at the bottom right, and the panel that it opens.

using namespace MVHudInternal;

void MVHud::SetTutorialHubOverride(Callback<void()> showHub) { TutorialHubOverride = std::move(showHub); }

void MVHud::spawnHubButton() {
    const double side = DefaultSmallerButtonSize();
    HubButtonHolder = addHolder(-1.4 * side, -1.5 * side, side);
    generateTouchButton(HubButtonHolder, {.image = "../textures/menu/general/buttons/options.tga"})
        .button->addMouseUpHandler([] {
            if (TUTORIAL_ISACTIVE && TutorialHubOverride) return TutorialHubOverride();
            open_menu(MenuId::DISPLAY_MAIN);
        });
}

void MVHud::spawnHub() {}
void MVHud::reloadHubDynamicButtons(bool) {}
