#pragma once
#include "client/ui/element.h"

// Moves an element to a place measured from its parent's corner, which may also lie before it.
inline void placeFrom(UIElement& e, double x, double y) {
    const UIElementSize& parent = e.parent->size;
    e.moveTo(x < 0 ? x - parent.w : x, y < 0 ? y - parent.h : y); // what is negative counts from the far edge
}
