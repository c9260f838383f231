#pragma once
#include "client/menu/widgets.h"

// A section with a list at its left, and at its right what there is to say of the chosen row.
namespace MVMenu {
struct Panels {
    ElementRef list, info;
};
Panels addPanels(const ElementRef& section, double infoWidth);
}
