#pragma once
#include <string>

// What other areas ask of the settings.
namespace Settings {
std::string getKeyName(int key); // as it stands on the keyboard
}
