#pragma once
#include <string>

// The window, or what stands for it where there is none. Sizes are pixels.
struct Window {
    int width = 1280, height = 720;
    int safeLeft = 0, safeTop = 0, safeRight = 0, safeBottom = 0;
    int scale = 10; // of the interface, in tenths
    int maximumWidth = 1920, maximumHeight = 1080;
    int cursor = 0; // as asked for in this frame
};
inline Window window;

// Of the option "highdpi", which else is what the player has chosen, in tenths. It holds as far as the window has room.
constexpr int unscaled = 0;       // a layout unit is a pixel in any window
constexpr int automaticScale = 1; // as large as the window has room for

double inUnits(double pixels); // of the layout
double layoutWidth();
double layoutHeight();
void scale_interface();                    // to the window and the player's options
void resize_window(int width, int height); // raises "resolution_changed"
void fit_window();                         // to the player's options; part of reload_graphics

// The real one, through SDL, is gpu::screen. open_window gives false where there is no display.
bool open_window(const std::string& title);
bool pump_window();      // hands its events to input.h; false when the player closed it
void show_window();      // shows the frame, at the pace that the player's options ask for
double window_density(); // layout units in one of SDL's own for places in the window
