#pragma once
#include "client/menu/request.h"
#include "client/store/internal.h"

// The window in which a player changes one owned item, as its sections share it. Each builds into the section's area,
// which it empties first.
struct CustomizeWindow {
    InventoryItemRef item;
    ElementRef overlay;                // killing it closes the window
    ElementRef customizeHolder;        // the window itself
    ElementRef customizeSectionHolder; // below the sections' buttons

    Callback<void()> closing() const {
        return [overlay = overlay] { overlay->kill(); };
    }
    ElementRef cover(std::string_view message) const; // while the server works; it goes with the window
    // Asks for a change to the item. When the server has dealt with it, a section of a window that is still open shows
    // the item as it is then.
    void request(DialogRequest change, void (*show)(const CustomizeWindow&)) const;
};
void customizeItemTexture(const CustomizeWindow& window, bool forceReload = false);
void customizeItemLevel(const CustomizeWindow& window);
void customizeItemEffect(const CustomizeWindow& window);

// A section's rows from the top, lower ones where it is small. Buttons and dropdowns fill a row or a half of one.
class SectionRows {
    ElementRef section;
    double height, y = 0;
    std::optional<ScrollableList> list; // in a small window
    explicit SectionRows(const ScrollableList& list);

public:
    SectionRows(const ElementRef& section, int count);
    // Rows that would be too low to hit make a list that scrolls, between bars for a heading and a last row that stay
    // in view. Call `scroll` when all are there.
    static SectionRows scrolling(const ElementRef& section, int count);
    void addHeading(std::string_view text);
    ElementRef addLast();
    void scroll();

    ElementRef add(double rowHeight = 0); // 0: like the others
    std::pair<ElementRef, ElementRef> addHalves();
    void addTitle(std::string_view text);
    double roomBefore(int rows) const { return section->size.h - y - rows * height; } // that are still to come
};
ElementRef fillWithButton(const ElementRef& row, std::string_view text, Callback<void()> action);
DropdownRef fillWithDropdown(const ElementRef& row, std::vector<DropdownElement> choices);
