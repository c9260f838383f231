#pragma once
#include "client/menu/widgets.h"

// A panel in the menu's colour from one place of a section to another, with a little room beside it: screens are made of
// these, side by side.
namespace MVMenu {
ElementRef addColumn(const ElementRef& section, double from, double to);
}
