#pragma once
#include "client/menu/defines.h"
#include "client/ui/toolkit.h"
#include "engine/clock.h"

// A list with a title over it, which most screens are:
//
//     MVMenu::showList(view, {.title = tr("FRIENDSLISTTITLE"),
//                             .emptyText = tr("FRIENDSLISTEMPTY"),
//                             .count = friends.size(),
//                             .fill = [friends](const ElementRef& row, size_t i) { showFriend(row, friends[i]); }});
struct ListOptions {
    std::string title = {}, emptyText = {}; // the latter in the place of no rows
    size_t count = 0;
    double rowHeight = 50;
    Callback<void(const ElementRef& row, size_t place)> fill = {}; // rows exist while they are in view
    bool clickable = true;                    // they answer the pointer: give them an addMouseUpHandler
    double firstBarSize = 50;                 // of the title
    std::optional<double> secondBarSize = {}; // the first one's
    int smudge = 1;                           // on the bar below, by its number; 0: none
    Shared<double> position = 0.;             // where it is scrolled to
};

// Any other one scrolls between two bars, which are yours to fill:
//
//     auto list = MVMenu::prepareScrollableList(view);
//     std::vector<ElementRef> rows; // all of one height
//     for (const Friend& f : friends) rows.push_back(showFriend(list.listingHolder, rows.size() * 40, f));
//     MVMenu::scrollRows(list, rows);
struct ScrollableList {
    ElementRef toReload, firstBar, secondBar, listingView, listingHolder, scrollBackground;
    int orientation = SCROLL_VERTICAL;
};
struct ScrollableListOptions {
    double firstBarSize = 50;
    std::optional<double> secondBarSize = {}; // the first one's
    double scrollSize = 20;
    Tint accentColor = MV_MENU_DEFAULT_DARKER_COLOR; // of the bars and the scroll strip, which share it
    int orientation = SCROLL_VERTICAL;
};

// Tells the second of two clicks on the same thing, half a second after the first one at most.
template <class T>
class DoubleClick {
    std::optional<T> clicked;
    double until = 0;

public:
    bool operator()(const T& thing, double within = 0.5) {
        const double now = clock_real();
        constexpr double error = 1e-6; // however the clock rounds, the whole time is too slow
        if (clicked == thing && now < until - error) return true;
        clicked = thing;
        until = now + within;
        return false;
    }
};

namespace MVMenu {
ScrollableList showList(const ElementRef& view, ListOptions options);
ScrollableList prepareScrollableList(const ElementRef& view, const ScrollableListOptions& options = {});
// Shows the rows in view and gives the scroll bar. Other rows may follow later. Of the options set `posShift`, to keep
// where the list was scrolled to, and `scrollSpeed`.
ElementRef scrollRows(const ScrollableList& list, std::vector<ElementRef> rows, ScrollBarOptions options = {});
// For long lists: only the rows in view exist.
ElementRef scrollRows(const ScrollableList& list, RowsOnDemand rows, ScrollBarOptions options = {});
// A row to be clicked, in the menu's colours. A drag that begins on it scrolls the list.
ElementRef spawnRow(const ElementRef& listingHolder, size_t place, double height);
// The bar alone, beside a holder that was made otherwise; call makeScrollBar on it.
ElementRef spawnScrollBar(const ElementRef& holder, size_t count, double rowLength, int orientation = SCROLL_VERTICAL,
                          const Tint& trackColor = {});

// For lists that are built anew: by how much one is scrolled, so that the next one is too, and what is chosen in it.
double scrolledBy(const ElementRef& listingHolder);
void scrollBy(const ElementRef& listingHolder, double from); // the start; no further than the list's end
// By whole rows, and no further than needed for a row to be wholly in view.
void scrollIntoView(const ElementRef& listingHolder, double top, double height);

// "PAGE 2 OF 9" and buttons for some of the pages, from the right of an element. `open` shows another page.
void spawnPager(const ElementRef& holder, int page, int pages, Callback<void(int page)> open);
// The numbers among them: the ends, the current page and some between.
std::vector<int> generatePaginationData(int totalPages, int maxPages, int currentPage);
}
