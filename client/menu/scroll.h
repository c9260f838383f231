#pragma once
#include "client/ui/element.h"

// For lists that are built anew: by how much one is scrolled, so that the next one is too, and what is chosen in it.
namespace MVMenu {
double scrolledBy(const ElementRef& listingHolder);
void scrollBy(const ElementRef& listingHolder, double from); // the start; no further than the list's end
// By whole rows, and no further than needed for a row to be wholly in view.
void scrollIntoView(const ElementRef& listingHolder, double top, double height);
}
