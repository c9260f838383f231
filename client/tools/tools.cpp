#include "client/data/player.h"
#include "client/store/store.h"
#include "client/tools/internal.h"
#include "engine/scripts.h"

void Tools::load() {
    const auto addToggle = [](const char* script, ElementRef& main, void (*open)(), void (*close)()) {
        add_script(script, [&main, open, close] { main ? close() : open(); });
    };
    addToggle("system/mods", Mods::MainElement, Mods::showMain, Mods::Quit);
    addToggle("system/gamerules", Gamerules::MainElement, Gamerules::showMain, Gamerules::Quit);
    addToggle("system/atmo", Atmospheres::MainElement, Atmospheres::showMain, Atmospheres::Quit);
    add_script("system/flames", Flames::toggle);
    ProfileChanged.listen(Flames::renewSnapshot);
    forgetWithPlayer([] { // they are of what the other one wore
        FLAMES_USER_DATA.reset();
        Flames::quit();
        FLAMES_PARAMETERS.reset();
        Flames::forgetFound();
    });
    MoveMemory::Init();
    Atmospheres::LoadDefaultAtmo();
}

bool Flames::isOpen() { return FLAMES_MENU_MAIN_ELEMENT != nullptr; }
