#pragma once
#include "client/menu/widgets.h"

// A box in the middle that says what the player waits for. Its overlay covers a request; killing it closes the box.
struct Wait {
    ElementRef overlay;
    UILoadingMark mark;
    explicit Wait(std::string_view text);
    void say(std::string_view text) const;
};
