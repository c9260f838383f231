#pragma once

// The window. Layout units are its pixels divided by the interface scale.

struct WindowSize {
    int width = 0, height = 0;                 // in layout units
    int physicalWidth = 0, physicalHeight = 0; // in pixels
};
WindowSize get_window_size();

// The part that no notch or rounded corner touches, in layout units.
struct WindowSafeSize {
    int x = 0, y = 0, width = 0, height = 0;
};
WindowSafeSize get_window_safe_size();

struct WindowMaximumSize {
    int width = 0, height = 0;
};
WindowMaximumSize get_maximum_window_size();
int get_maximum_dpi_scale(); // of the interface in this window, in tenths; 10 is 1x

struct DpiAwarenessInfo {
    int ISDPIAWARE = 1;
    double DPISCALING = 1;
};
DpiAwarenessInfo get_dpiawareness();
