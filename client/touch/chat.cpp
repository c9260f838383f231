#include "client/touch/internal.h"

// The chat of touch screens.

using namespace MVHudInternal;

void MVHud::spawnChatButton() {
    const double side = DefaultSmallerButtonSize();
    ChatButtonHolder = addHolder(0.4 * side, -1.5 * side, side);
    generateTouchButton(ChatButtonHolder, {.image = "../textures/menu/general/buttons/chat.tga", .scale = 0.6});
}

void MVHud::spawnChat() {}
void MVHud::loadChat() {}
