#pragma once
#include <string>
#include <string_view>

// What the player does, from the window or a journey. Each call raises its event and, if the client doesn't keep it,
// does what the engine does with it: selecting joints, dragging the camera, the keys' own actions. While the dialog box
// is open it gets all of it.
namespace input {
// What is held with a key. It counts as it was at the press: hands let go of such keys in any order.
struct Modifiers {
    bool ctrl = false, alt = false, shift = false;
};

void move(double x, double y); // layout units
void button(int button, bool down);
void wheel(int steps);
void key(int code, int scancode, bool down); // again while it is held, as the desktop repeats it
void text(std::string_view text);            // reaches the client only while the menu keyboard is enabled
void dropFile(std::string_view path);
void use(int type); // an INPUT_TYPE; raises "input_type_change" when it is another one

// Touch screens: fingers that slide or pinch together move the camera, a tap with three hides the game's display or
// brings it back.
void gesture(double dx, double dy, double pinch);
void letGo(); // a gesture has begun: what the first finger touched stays as it was
void threeFingerTap();

void hold(); // once a frame: what goes on while keys are down

inline double x = 0, y = 0;      // the pointer
inline bool taken = false;       // whether the client kept the last press, release or wheel step
inline std::string clipboard;    // used where there is no window
inline bool textEnabled = false; // by enable_menu_keyboard
bool held(int code);             // whether a key is down
bool byTouch();                  // a finger, which is nowhere until it touches
int keyCode(int sdlKey);         // the client's code for an SDL 2 key
}
