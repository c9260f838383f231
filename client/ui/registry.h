#pragma once
#include "client/ui/element.h"
#include <map>

// The toolkit's own lists of elements. Screens have no use for them.

enum { ROOTS, SHOWN, POINTED, KEYED };

inline LiveList<UIElement, ROOTS> UIElementManager;               // roots that live
inline std::map<int, LiveList<UIElement, SHOWN>> UIVisualManager; // by layer, in drawing order
inline std::map<int, long> UILayersDrawn;                         // when each was last: the later ones lie higher
inline LiveList<UIElement, POINTED> UIMouseHandler;               // active ones, the highest last
inline LiveList<UIElement, KEYED> UIKeyboardHandler;
inline std::vector<UIElement*> UIScrollbarHandler;
inline std::vector<UIElement*> UIWindows; // that live: each covers the viewports below it
double shadeOf(const UIElement& window);  // 0 to 1: how much one that fills the screen darkens them

// A list is put in order only after an element has come, was shown or rose.
inline long UIArrivals = 0;
template <class List, class Less>
void putInOrder(List& list, long& seen, Less isBelow) {
    if (seen == UIArrivals) return;
    bool hasLooked = false; // it doesn't while it is walked
    list.order([&](const UIElement& a, const UIElement& b) {
        hasLooked = true;
        return isBelow(a, b);
    });
    if (hasLooked) seen = UIArrivals;
}

bool receivesInput(const UIElement& e); // pointer.cpp
bool isWindowAt(double x, double y);

// press.cpp
void rememberPress(UIElement& e);
void forgetPresses();
void handOnPresses(bool isReleased = false);               // of rows that were killed since
bool wasPressedAt(const UIElement& e, double x, double y); // by a row whose press it has now

// scroll.cpp
bool isInList(const UIElement& e);
void pressListsAround(const UIElement& e, double x, double y); // which a drag then scrolls
