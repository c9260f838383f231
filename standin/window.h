#pragma once
#include <string>

struct SDL_Window;

// The window, or what stands for it where there is none. Sizes are pixels.
struct Window {
    int width = 1280, height = 720;
    int scale = 10;                                               // of the interface, in tenths
    int safeLeft = 0, safeTop = 0, safeRight = 0, safeBottom = 0; // in layout units
    int maximumWidth = 1920, maximumHeight = 1080, maximumScale = 20;
    int cursor = 0;              // as asked for in this frame
    SDL_Window* shown = nullptr; // the real one, made for OpenGL 3.3 core; none without a display
};
inline Window window;

double layoutWidth();
double layoutHeight();
void resize_window(int width, int height); // raises "resolution_changed"

// The real one, through SDL. open_window gives false where there is no display.
bool open_window(const std::string& title);
bool pump_window(); // hands its events to input.h; false when the player closed it
void close_window();
