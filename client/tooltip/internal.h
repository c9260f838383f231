#pragma once
#include "client/menu/widgets.h"
#include "client/tooltip/tooltip.h"

// What the area's files share with nobody else.

namespace Tooltip {
// tooltip.cpp
bool isJoint(int joint);
bool isGripShown();                               // of a hand: joints have no ring meanwhile
ElementRef addToHolder(UIElementOptions options); // a box, or the ring
void Destroy();                                   // all of them

// jointwheel.cpp: on touch screens alone
void addTouchHooks();
bool isTouched(); // by a finger rather than by a pointer
bool isWheelOpen();
void TouchDeselect();
}
