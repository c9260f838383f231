#pragma once
#include "client/menu/widgets.h"

// A box in the middle that says what the player waits for. Its overlay covers a request; killing it closes the box.
class Wait {
    Shared<std::string> text;
    Shared<ElementRef> label = {};

public:
    ElementRef overlay;
    explicit Wait(std::string_view text);
    void say(std::string_view text) const;
};

// In place of what isn't coming.
void offerToTryAgain(const ElementRef& view, Callback<void()> again);
