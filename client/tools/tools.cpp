#include "client/home/home.h"
#include "client/tools/internal.h"
#include "engine/scripts.h"

void Tools::load() {
    const auto addToggle = [](const char* script, ElementRef& main, void (*open)(), void (*close)()) {
        add_script(script, [&main, open, close] { main ? close() : open(); });
    };
    addToggle("system/mods", Mods::MainElement, Mods::showMain, Mods::Quit);
    addToggle("system/gamerules", Gamerules::MainElement, Gamerules::showMain, Gamerules::Quit);
    addToggle("system/atmo", Atmospheres::MainElement, Atmospheres::showMain, Atmospheres::Quit);
    MVMenu::openScripts = Scripts::showMain;
    MoveMemory::Init();
    Atmospheres::LoadDefaultAtmo();
}
