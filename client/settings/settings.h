#pragma once
#include <string>

// The game's options, the credits, and the player's account with its payments.
namespace Settings {
void load();
void showMain(); // the screen that was open last
void Quit();
void showAbout();

std::string getKeyName(int key); // as it stands on the keyboard

// How much the picture may cost, from the options as the engine has them.
enum GraphicsLevel { GRAPHICS_LOW, GRAPHICS_MEDIUM, GRAPHICS_HIGH }; // low: without shaders
GraphicsLevel GetLevel();
}

namespace MVMenu {
void showAccountMain();
void showAccountPayments();
void forgetPayments(); // they are asked for again
}
