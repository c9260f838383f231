#pragma once
#include "client/ui/element.h"

// The player's options, lent to what he sees for a while. Of several that have borrowed one the last has its way, and
// when all have given it back it is as he had it. One that he changes himself meanwhile is his again.

void lendOption(const ElementRef& borrower, const std::string& name, int value); // for as long as the element lives
void saveOptions();                                                              // the player's own values
