#pragma once
#include "client/ui/element.h"
#include <map>

// The toolkit's own lists of elements. Screens have no use for them.

enum { ROOTS, SHOWN, POINTED, KEYED };

inline LiveList<UIElement, ROOTS> UIElementManager;               // roots that live
inline std::map<int, LiveList<UIElement, SHOWN>> UIVisualManager; // by layer, in drawing order
inline LiveList<UIElement, POINTED> UIMouseHandler;               // active ones, the highest last
inline LiveList<UIElement, KEYED> UIKeyboardHandler;
inline std::vector<UIElement*> UIScrollbarHandler;
inline std::vector<UIElement*> UIOverlays; // under each open window: they cover the viewports below them
