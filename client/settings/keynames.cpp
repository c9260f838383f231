#include "client/base/characters.h"
#include "client/base/text.h"
#include "client/settings/settings.h"
#include <map>

std::string Settings::getKeyName(int key) {
    static const std::map<int, const char*> names = {
        {8, "Backspace"}, {9, "Tab"},           {13, "Enter"},       {27, "Esc"},       {32, "Space"},
        {127, "Del"},     {275, "Arrow Right"}, {276, "Arrow Left"}, {273, "Arrow Up"}, {274, "Arrow Down"},
        {278, "Home"},    {279, "End"},         {280, "Page Up"},    {281, "Page Dn"},  {303, "R Shift"},
        {304, "L Shift"}, {305, "R Ctrl"},      {306, "L Ctrl"},     {307, "R Alt"},    {308, "L Alt"},
        {311, "L Super"}, {312, "R Super"},     {316, "PrintScreen"}};
    if (const auto name = names.find(key); name != names.end()) return name->second;
    if (key >= 282 && key <= 294) return "F" + num(key - 281);
    if (key >= 400) return "???";
    return key > 0 && key < 256 ? characterOf(char32_t(key)) : "";
}
