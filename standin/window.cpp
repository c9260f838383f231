#include "standin/window.h"
#include "engine/hooks.h"
#include "engine/window.h"

double layoutWidth() { return window.width * 10 / window.scale; }
double layoutHeight() { return window.height * 10 / window.scale; }

void resize_window(int width, int height) {
    window.width = width;
    window.height = height;
    call_hook("resolution_changed");
}

WindowSize get_window_size() { return {int(layoutWidth()), int(layoutHeight()), window.width, window.height}; }
WindowSafeSize get_window_safe_size() {
    return {window.safeLeft, window.safeTop, int(layoutWidth()) - window.safeLeft - window.safeRight,
            int(layoutHeight()) - window.safeTop - window.safeBottom};
}
WindowMaximumSize get_maximum_window_size() { return {window.maximumWidth, window.maximumHeight}; }
int get_maximum_dpi_scale() { return window.maximumScale; }
DpiAwarenessInfo get_dpiawareness() { return {}; }
