#pragma once
#include "engine/callback.h"
#include <map>
#include <string>

// What the player points at: the name of a joint or a body part, and how it stands. On touch screens a ring opens
// around a joint that is touched, and the finger slides to the state that it shall take; a tap changes it, too.
namespace Tooltip {
inline constexpr const char* ver = "5.70";
inline constexpr const char* HookName = "__mvTooltipManager";

void Init();                         // its hooks run after those that are there by now, which may refuse a selection
void DestroyAndDeselect();           // ends what is shown
inline bool IsTouchCommitted = true; // false while a finger is choosing

// By a name, so that a later one takes the earlier one's place: after each state that is set by the ring, and after
// taps.
inline std::map<std::string, Callback<void()>> OnToggleWheelEvents, OnTapEvents;
}
