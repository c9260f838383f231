#include "client/data/player.h"
#include "client/settings/internal.h"

// How the settings and the account come into the menu.

void Settings::load() {
    MVMenu::SideScreens[SideScreen::SETTINGS] = {showMain, Quit, true};
    MVMenu::SideScreens[SideScreen::ACCOUNT] = {.open = MVMenu::showAccountMain, .owner = MVMenu::Screen::PLAYERS};
    forgetWithPlayer(MVMenu::forgetPayments);
}

void MVMenu::forgetPayments() { UserPaymentHistory.reset(); }
