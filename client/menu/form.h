#pragma once
#include "client/menu/widgets.h"

// The rows of a form from the top, lower ones where it is small. Buttons, dropdowns and fields fill a row or a half:
//
//     FormRows rows(view, 6);
//     rows.addTitle(tr("INVENTORYCHOOSEITEMUPGRADELEVEL"));
//     fillWithDropdown(rows.add(), levels);
//     fillWithButton(rows.add(), tr("INVENTORYAPPLYUPGRADE"), apply);
class FormRows {
    ElementRef section;
    double height, y = 0;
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
    double roomBefore(int rows) const { return section->size.h - y - rows * height; } // that are still to come
};
ElementRef fillWithButton(const ElementRef& row, std::string_view text, Callback<void()> action);
DropdownRef fillWithDropdown(const ElementRef& row, std::vector<DropdownElement> choices);
ElementRef fillWithField(const ElementRef& row, Shared<std::string> text, std::string_view hint = {},
                         const TextFieldInputSettings& settings = {});
