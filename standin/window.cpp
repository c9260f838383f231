#include "standin/window.h"
#include "engine/hooks.h"
#include "engine/options.h"
#include "engine/window.h"
#include "standin/folder.h"
#include "standin/picture/gpu.h"
#include "standin/picture/image.h"
#include "standin/picture/picture.h"
#include "standin/settings/settings.h"
#include <SDL.h>
#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <thread>

namespace {

SDL_Cursor* cursors[2][2] = {}; // the game's own and the system's: the ordinary one, and one over something to click

// SDL falls back to drivers that show nothing, and prints what it misses on the way.
bool startVideo() {
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) return false;
    if (SDL_Init(SDL_INIT_VIDEO) != 0) return false;
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    return driver != "offscreen" && driver != "dummy" && SDL_GetNumVideoDisplays() > 0;
}

constexpr int smallestScale = 6; // in tenths; at which texts can be read

// Until the smallest window that the interface is made for fills this one. Yet smaller ones give it less room.
int largestScale() {
    return std::clamp(std::min(window.width * 10 / 1280, window.height * 10 / 720), smallestScale, 40);
}

void measureDisplay() {
    SDL_DisplayMode display;
    if (SDL_GetDesktopDisplayMode(0, &display) != 0) return;
    window.maximumWidth = display.w;
    window.maximumHeight = display.h;
}

void fitScreen(int width, int height) {
    const bool wasFull = SDL_GetWindowFlags(gpu::screen) & SDL_WINDOW_FULLSCREEN, isFull = get_option("fullscreen");
    SDL_SetWindowFullscreen(gpu::screen, isFull ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    if (isFull) return;
    SDL_SetWindowBordered(gpu::screen, get_option("borderless") ? SDL_FALSE : SDL_TRUE);
    if (wasFull && width == window.width && height == window.height) return; // it has its size from before again
    int drawn = 1, placed = 1;
    SDL_GL_GetDrawableSize(gpu::screen, &drawn, nullptr);
    SDL_GetWindowSize(gpu::screen, &placed, nullptr);
    SDL_SetWindowSize(gpu::screen, width * placed / drawn, height * placed / drawn);
}

// What no window can be was written into the settings by hand.
int sizeOr(int size, std::string_view option) {
    constexpr int largest = 16384;
    const int chosen = get_option(option);
    return chosen > 0 && chosen <= largest ? chosen : size;
}

// Lends SDL a picture of the game's.
template <class F>
void withPicture(const char* path, F use) {
    const auto file = folder::read(path);
    auto image = file ? readTga(*file) : std::nullopt;
    if (!image) return;
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(image->pixels.data(), image->width, image->height, 32,
                                                              image->width * 4, SDL_PIXELFORMAT_RGBA32);
    use(surface);
    SDL_FreeSurface(surface);
}

SDL_Cursor* makeOwnCursor(const char* path) {
    SDL_Cursor* cursor = nullptr;
    withPicture(path, [&](SDL_Surface* picture) { cursor = SDL_CreateColorCursor(picture, 2, 2); }); // its tip
    return cursor;
}
void showCursor() {
    const bool isOver = window.cursor == 1, isSystems = get_option("systemcursor");
    SDL_Cursor*& cursor = cursors[isSystems][isOver];
    if (!cursor && !isSystems)
        cursor = makeOwnCursor(isOver ? "data/textures/pointerover.tga" : "data/textures/pointer.tga");
    if (!cursor) cursor = SDL_CreateSystemCursor(isOver ? SDL_SYSTEM_CURSOR_HAND : SDL_SYSTEM_CURSOR_ARROW);
    if (cursor != SDL_GetCursor()) SDL_SetCursor(cursor);
}

// Where the player has chosen no rate the display sets the pace; a picture that isn't shown again doesn't wait for it.
void keepPace(bool isShown) {
    using Clock = std::chrono::steady_clock;
    static Clock::time_point due = Clock::now();
    const int chosen = get_option("framerate"), rate = chosen > 0 ? chosen : isShown ? 0 : 60;
    if (rate <= 0) return;
    // A little short, so that the display sets the pace where it runs at the same one.
    due = std::max(due + std::chrono::microseconds(970'000 / rate), Clock::now());
    std::this_thread::sleep_until(due);
}
}

// Read by the leak check of a build with the sanitizers: SDL leaves its connection to the desktop behind.
extern "C" const char* __lsan_default_suppressions() { return "leak:libdbus"; }

double inUnits(double pixels) { return pixels * 10 / window.scale; }
double layoutWidth() { return inUnits(window.width); }
double layoutHeight() { return inUnits(window.height); }

void scale_interface() {
    const int chosen = settings().options["highdpi"], largest = largestScale();
    window.scale = chosen == unscaled         ? 10
                   : chosen == automaticScale ? largest
                                              : std::clamp(chosen, smallestScale, largest);
}

void resize_window(int width, int height) {
    window.width = width;
    window.height = height;
    scale_interface();
    call_hook("resolution_changed");
}

void fit_window() {
    int width = sizeOr(window.width, "width"), height = sizeOr(window.height, "height");
    const int before = window.scale;
    if (gpu::screen) { // its new size comes as an event
        fitScreen(width, height);
        width = window.width;
        height = window.height;
    }
    scale_interface();
    if (window.scale != before || width != window.width || height != window.height) resize_window(width, height);
}

bool open_window(const std::string& title) {
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"); // fingers come as themselves
    if (!startVideo()) {
        SDL_Quit();
        return false;
    }
    measureDisplay();
    fit_window();
    const int place = SDL_WINDOWPOS_CENTERED;
    gpu::screen = SDL_CreateWindow(title.c_str(), place, place, window.width, window.height,
                                   SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!gpu::screen || !gpu::begin()) {
        if (gpu::screen) SDL_DestroyWindow(std::exchange(gpu::screen, nullptr));
        SDL_Quit();
        return false;
    }
    SDL_SetWindowMinimumSize(gpu::screen, 640, 360);
    withPicture("data/textures/menu/logos/morvanta.tga",
                [](SDL_Surface* logo) { SDL_SetWindowIcon(gpu::screen, logo); });
    SDL_GL_SetSwapInterval(1);
    SDL_StopTextInput();
    fitScreen(window.width, window.height);
    return true;
}

void show_window() {
    const bool isNew = picture::show();
    if (isNew) SDL_GL_SwapWindow(gpu::screen);
    showCursor();
    keepPace(isNew);
}

double window_density() {
    int points = 1;
    SDL_GetWindowSize(gpu::screen, &points, nullptr);
    return layoutWidth() / std::max(points, 1);
}

// Whole units, the last one perhaps in part: what is as large as the window leaves no gap at its edges.
WindowSize get_window_size() {
    return {int(std::ceil(layoutWidth())), int(std::ceil(layoutHeight())), window.width, window.height};
}
WindowSafeSize get_window_safe_size() {
    const WindowSize size = get_window_size();
    const auto margin = [](int pixels) { return int(std::ceil(inUnits(pixels))); };
    return {margin(window.safeLeft), margin(window.safeTop),
            size.width - margin(window.safeLeft) - margin(window.safeRight),
            size.height - margin(window.safeTop) - margin(window.safeBottom)};
}
WindowMaximumSize get_maximum_window_size() { return {window.maximumWidth, window.maximumHeight}; }
int get_maximum_dpi_scale() { return largestScale(); }
DpiAwarenessInfo get_dpiawareness() { return {}; }
