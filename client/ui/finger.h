#pragma once
#include "client/ui/look.h"
#include "engine/platform.h"

// Phones fill their short side with the same layout that tablets, twice as large, show smaller.

inline double fingerSize() { return WIN_H * (SCREEN_RATIO > 1.7 ? 0.13 : 0.06); } // some 9 mm, in layout units
inline double fingerSlack() { return is_mobile() ? fingerSize() / 8 : 8; }        // a mouse keeps still
