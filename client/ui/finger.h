#pragma once
#include "client/ui/look.h"
#include "engine/platform.h"
#include <algorithm>

// Phones fill their short side with the same layout that tablets, twice as large, show smaller.

inline double fingerSize() { return WIN_H * (SCREEN_RATIO > 1.7 ? 0.13 : 0.06); } // some 9 mm, in layout units
// Of a row that lies among others to be tapped.
inline double fingerRow(double height) { return is_mobile() ? std::max(height, 0.55 * fingerSize()) : height; }
inline double fingerSlack() { return is_mobile() ? fingerSize() / 8 : 8; } // a mouse keeps still
