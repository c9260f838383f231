#pragma once
#include "engine/globals.h"
#include <optional>
#include <string>
#include <string_view>

// While the menu keyboard is enabled, typed text arrives as "text_input", and on touch devices the on-screen keyboard
// is open for the field that is named here.
struct KeyboardField {
    double x = 0, y = 0, width = 0, height = 0;
    std::string_view text = {};
    int type = KEYBOARD_INPUT::ASCII;
    bool autocompletion = false;
    int returnkey = KEYBOARD_RETURN::DEFAULT;
};
void enable_menu_keyboard();
void enable_menu_keyboard(const KeyboardField& field);
void disable_menu_keyboard();
void set_menu_keyboard(int type, bool autocompletion, int returnkey);
void keyboard_learn_word(std::string_view word); // until the game is closed

// What "key_down" and "key_up" tell of keys without a character. The others are that: 'a', '1', ' '.
namespace KEYS {
// clang-format off
enum {
    BACKSPACE = 8, TAB = 9, ENTER = 13, ESCAPE = 27, DELETE = 127, KEYPAD_PERIOD = 266, KEYPAD_ENTER = 271,
    UP = 273, DOWN, RIGHT, LEFT, HOME = 278, END, PAGE_UP, PAGE_DOWN, F1, F15 = F1 + 14
};
// clang-format on
inline bool isEnter(int key) { return key == ENTER || key == KEYPAD_ENTER; }
}

// More than 0 while one of the keys is held, or the lock is on.
int get_shift_key_state();
int get_keyboard_ctrl();
int get_keyboard_alt();
int get_right_alt_key_state();
int get_keyboard_shift();
int get_keyboard_capslock();
int get_keyboard_numlock();
int get_keyboard_scrolllock();
int get_keyboard_gui();

std::optional<std::string> get_clipboard_text();
