#pragma once
#include <string>
#include <string_view>

// What the player does, from the window or a journey. Each call raises its event and, if the client doesn't keep it,
// does what the engine does with it: selecting joints, dragging the camera, the keys' own actions.
namespace input {
void move(double x, double y); // layout units
void button(int button, bool down);
void wheel(int steps);
void key(int code, int scancode, bool down);
void text(std::string_view text); // reaches the client only while the menu keyboard is enabled
void dropFile(std::string_view path);

inline double x = 0, y = 0;      // the pointer
inline bool taken = false;       // whether the client kept the last press, release or wheel step
inline std::string clipboard;    // used where there is no window
inline bool textEnabled = false; // by enable_menu_keyboard
bool held(int code);             // whether a key is down
int keyCode(int sdlKey);         // the client's code for an SDL 2 key
}
