#include "client/touch/internal.h"
#include "engine/hooks.h"
#include "engine/platform.h"

// How the area comes into the game.

void Touch::load() {
    if (!is_mobile()) return;
    MVHud::loadHud();
    add_hook("pre_draw", MVHud::HookNameUI, MVHud::askToTurn);
}
