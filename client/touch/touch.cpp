#include "client/touch/internal.h"
#include "engine/platform.h"

// How the area comes into the game.

void Touch::load() {
    Tooltip::Init();
    if (is_mobile()) MVHud::loadHud();
}
