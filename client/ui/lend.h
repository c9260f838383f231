#pragma once
#include "client/ui/element.h"

// The player's options, lent to what he sees for a while. Of several that have borrowed one the last has its way, and
// when all have given it back it is as he had it. One that he changes himself meanwhile is his again.

void lendOption(const ElementRef& borrower, const std::string& name, int value); // for as long as the element lives
void saveOptions();                                                              // the player's own values

// The world's shader and its settings, sky and all, likewise: what the borrower sets them to ends with him. Without a
// file the shader stays.
void lendShader(const ElementRef& borrower, const std::string& file = {});
void chooseShader(const std::string& file); // the player does
