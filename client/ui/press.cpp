#include "client/base/helpers.h"
#include "client/ui/registry.h"
#include <algorithm>
#include <cctype>

// A row that is pressed while its list is built anew passes the press on to the same row of the new list, wherever that
// stands by then. It is known by the words in it, as long as no other row has the same: numbers may change.

namespace {

struct Press {
    std::weak_ptr<UIElement> element;
    std::string texts;
    bool withNumbers = false;
    Rect inRow, at; // the latter in the window, where the player pressed it
    bool isHandedOn = false;
};
std::vector<Press> presses; // of the left button, until it is pressed again
bool isHeld = false;

UIElement* rowOf(UIElement& e) {
    UIElement* row = &e;
    while (row->parent && row->parent->scrollBar.expired()) row = row->parent.get();
    return row->parent ? row : nullptr;
}
Rect placeIn(const UIElement& row, const UIElement& e) {
    const Point inner = e.getLocalPos(0, 0), outer = row.getLocalPos(0, 0);
    return {outer.x - inner.x, outer.y - inner.y, e.size.w, e.size.h};
}

bool isNumber(std::string_view word) {
    return std::ranges::none_of(word, [](unsigned char c) { return c >= 128 || std::isalpha(c); });
}
void addTexts(std::string& texts, const UIElement& e, bool withNumbers) {
    if (!e.textfield)
        for (const std::string& word : explode(replaced(e.str, "\n", " "), " "))
            if (!word.empty() && (withNumbers || !isNumber(word))) texts += word + " ";
    for (const ElementRef& child : e.child)
        if (!child->interactive) addTexts(texts, *child, withNumbers); // what controls show may change
}
std::string textsAround(const UIElement& e, const UIElement& row, bool withNumbers) {
    std::string texts;
    for (const UIElement* around = &e; around != row.parent.get(); around = around->parent.get())
        addTexts(texts, *around, withNumbers);
    return texts;
}

// Nothing where several look like it.
ElementRef findAgain(const Press& press) {
    std::vector<UIElement*> rows;
    UIElement* found = nullptr;
    UIMouseHandler.walkNewestFirst([&](UIElement& e) {
        if (!receivesInput(e) || e.size.w != press.inRow.w || e.size.h != press.inRow.h) return;
        UIElement* row = rowOf(e);
        if (!row || in_array(row, rows) || placeIn(*row, e) != press.inRow) return;
        if (textsAround(e, *row, press.withNumbers) != press.texts) return;
        found = &e;
        rows.push_back(row);
    });
    return rows.size() == 1 ? found->shared_from_this() : nullptr;
}
}

void rememberPress(UIElement& e) {
    isHeld = true;
    const UIElement* row = rowOf(e);
    if (!row) return;
    for (const bool withNumbers : {false, true}) {
        const Press press{.element = e.weak_from_this(),
                          .texts = textsAround(e, *row, withNumbers),
                          .withNumbers = withNumbers,
                          .inRow = placeIn(*row, e),
                          .at = {e.pos.x, e.pos.y, e.size.w, e.size.h}};
        if (!press.texts.empty() && findAgain(press)) return presses.push_back(press);
    }
}
void forgetPresses() { presses.clear(); }

void handOnPresses(bool isReleased) {
    if (!std::exchange(isHeld, isHeld && !isReleased)) return;
    for (Press& press : presses) {
        const ElementRef before = press.element.lock();
        if (before && !before->destroyed) continue;
        const ElementRef now = findAgain(press);
        if (!now) continue;
        now->hoverState = BTN_DN;
        press.element = now;
        press.isHandedOn = true;
    }
}
bool wasPressedAt(const UIElement& e, double x, double y) {
    return std::ranges::any_of(presses, [&](const Press& press) {
        const Rect& at = press.at;
        return press.isHandedOn && press.element.lock().get() == &e && x > at.x && x < at.x + at.w && y > at.y &&
               y < at.y + at.h;
    });
}
