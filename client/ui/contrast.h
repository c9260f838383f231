#pragma once
#include "engine/types.h"

// An outline that keeps a text of that colour readable over any scene.
inline Color outlineOf(const Color& ink, double alpha = 1) {
    const bool isLight = 0.3 * ink.r + 0.6 * ink.g + 0.1 * ink.b > 0.5;
    return isLight ? Color{0, 0, 0, alpha * 0.45} : Color{1, 1, 1, alpha * 0.75};
}
