#pragma once
#include <set>

// The keyboard of the first lesson: which keys reach the game so far, and the keys of the camera as they lie there.
struct ControlKeys {
    bool wasd_render = false, zxc_render = false, shift_render = false; // let through; the last one: keys with Shift
    bool wasd_press = false, shift_press = false;                       // one was pressed since this was last cleared
    std::set<int> held = {};                                            // of W, A, S and D
    bool pressed_shift = false;

    int key_down_func(int key); // 1 keeps it from the game
    int key_up_func(int key);
    void draw_camera_controls(double height, double alpha, bool withShift) const;
};
