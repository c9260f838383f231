#pragma once
#include "client/data/request.h"
#include "client/store/internal.h"

// By the engine's dialog box.
struct ItemChange {
    int action = 0;
    std::string message = {}, data = {}, name = {};
};

// The window in which a player changes one owned item, as its sections share it. Each builds into the section's area,
// which it empties first.
struct CustomizeWindow {
    InventoryItemRef item;
    ElementRef overlay;                // killing it closes the window
    ElementRef customizeHolder;        // the window itself
    ElementRef customizeSectionHolder; // below the sections' buttons

    ElementRef cover(std::string_view message) const; // while the server works; it goes with the window
    // Asks for a change to the item. When the server has dealt with it, a section of a window that is still open shows
    // the item as it is then.
    void request(const ItemChange& change, void (*show)(const CustomizeWindow&)) const;
    ActionOutcome changed() const; // the item is
};
void customizeItemTexture(const CustomizeWindow& window, bool forceReload = false);
void customizeItemLevel(const CustomizeWindow& window);
void customizeItemEffect(const CustomizeWindow& window);
