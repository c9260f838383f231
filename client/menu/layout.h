#pragma once
#include "client/menu/widgets.h"
#include <array>
#include <span>

// What a screen consists of. A place is divided into rows or columns; these are divided further, or filled:
//
//     const auto [shop, offers, side] = inColumns({view, 5}, {300, REST, 400}, 10);
//     const auto [featured, recent] = inRows(side, {200, REST}, 10);
//     showOffers(addPart(view, offers, {.bgColor = MV_MENU_DEFAULT_BG_COLOR}));
//     MVMenu::spawnButton(view, featured, tr("MARKETSELL"), sell);
constexpr double REST = -1; // what the others leave: `2 * REST` gets twice as much of it as another

// All of an element or place, but for a margin at either side, and at the top and the bottom.
struct Area : Rect {
    Area() = default;
    Area(double x, double y, double w, double h) : Rect{x, y, w, h} {}
    Area(const Rect& rect, double x = 0, double y = 0) : Rect{rect.x + x, rect.y + y, rect.w - 2 * x, rect.h - 2 * y} {}
    Area(const ElementRef& e, double x = 0, double y = 0) : Area(Rect{0, 0, e->size.w, e->size.h}, x, y) {}
    Area(const Area& area, double left, double top, double right, double bottom) // with margins that differ
        : Rect{area.x + left, area.y + top, area.w - left - right, area.h - top - bottom} {}
    operator WidgetRect() const { return {x, y, w, h}; }

    // Cuts a part off a side, with a gap beside it, and keeps the rest: for what is there only at times.
    //
    //     Area rest(row, 10, 0);
    //     if (icon) addPart(row, centred(rest.takeStart(18, 8), 18), {.bgImage = icon});
    //     MVMenu::spawnLabel(row, rest, name, {.align = LEFTMID});
    Area takeStart(double width, double gap = 0); // where a text begins: at the right in Arabic
    Area takeLeft(double width, double gap = 0);
    Area takeRight(double width, double gap = 0);
    Area takeTop(double height, double gap = 0);
    Area takeBottom(double height, double gap = 0);
};
// In the middle of a place, which may be smaller; a square without a height.
Area centred(const Area& area, double width, std::optional<double> height = {});

void divide(const Area& area, bool inRows, std::span<const double> lengths, double gap, std::span<Area> parts);
template <size_t N>
std::array<Area, N> inRows(const Area& area, const double (&heights)[N], double gap = 0) {
    std::array<Area, N> parts;
    divide(area, true, heights, gap, parts);
    return parts;
}
template <size_t N>
std::array<Area, N> inColumns(const Area& area, const double (&widths)[N], double gap = 0) {
    std::array<Area, N> parts;
    divide(area, false, widths, gap, parts);
    return parts;
}
std::vector<Area> inRows(const Area& area, size_t count, double gap = 0); // all alike
std::vector<Area> inColumns(const Area& area, size_t count, double gap = 0);

ElementRef addPart(const ElementRef& parent, const Area& place, UIElementOptions look = {});
// Of a list, below the others, or at a place among them. All are as high.
ElementRef addRow(const ElementRef& holder, double height, std::optional<size_t> place = {},
                  UIElementOptions look = {});

namespace MVMenu {
using Buttons = std::vector<std::pair<std::string, Callback<void()>>>;
std::vector<ElementRef> spawnButtons(const ElementRef& view, std::span<const Area> places, const Buttons& buttons,
                                     const ButtonColors& colors = MV_MENU_BUTTON);

// In the menu's colour, and side by side in a section with a little room between them.
ElementRef addPanel(const ElementRef& parent, const Area& place);
template <size_t N>
std::array<ElementRef, N> addPanels(const ElementRef& section, const double (&widths)[N], bool hasSmudges = false) {
    std::array<ElementRef, N> panels;
    for (size_t i = 0; const Rect& column : inColumns(section, widths)) {
        panels[i++] = addPanel(section, Area(column, 5));
        if (hasSmudges) addBottomBloodSmudge(panels[i - 1], int(i));
    }
    return panels;
}
}

// The rows of a form from the top, lower ones where it is small. Buttons, dropdowns and fields fill a row or a half:
//
//     FormRows rows(view, 6);
//     rows.addTitle(tr("INVENTORYCHOOSEITEMUPGRADELEVEL"));
//     fillWithDropdown(rows.add(), levels);
//     fillWithButton(rows.add(), tr("INVENTORYAPPLYUPGRADE"), apply);
class FormRows {
    ElementRef section;
    double height;
    Area rest;
    std::optional<ScrollableList> list; // in a small section
    explicit FormRows(const ScrollableList& list);

public:
    FormRows(const ElementRef& section, int count, double highest = 46);
    // Rows that would be too low to hit make a list that scrolls, between bars for a heading and a last row that stay
    // in view. Call `scroll` when all are there.
    static FormRows scrolling(const ElementRef& section, int count);
    void addHeading(std::string_view text);
    ElementRef addLast();
    void scroll();

    ElementRef add(double rowHeight = 0); // 0: like the others
    std::pair<ElementRef, ElementRef> addHalves();
    ElementRef addLabelled(std::string_view label); // what stands beside the label
    void addTitle(std::string_view text);
    double roomBefore(int rows) const { return rest.h - rows * height; } // that are still to come
};
ElementRef fillWithButton(const ElementRef& row, std::string_view text, Callback<void()> action);
DropdownRef fillWithDropdown(const ElementRef& row, std::vector<DropdownElement> choices,
                             const DropdownOptions& options = {});
ElementRef fillWithField(const ElementRef& row, Shared<std::string> text, std::string_view hint = {},
                         const TextFieldInputSettings& settings = {});
