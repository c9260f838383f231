#pragma once

// What was held when the key went down that is pressed or released now. A shortcut is settled then: on the way up, the
// player may let go of Ctrl first.
struct HeldKeys {
    bool ctrl = false, alt = false, shift = false;
};
inline HeldKeys HeldWithKey;
