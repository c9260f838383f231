#include "engine/keyboard.h"
#include "standin/input.h"
#include "standin/journal.h"
#include "standin/picture/gpu.h"
#include "standin/window.h"
#include <SDL.h>

namespace {

enum {
    RIGHT_SHIFT = 303,
    LEFT_SHIFT,
    RIGHT_CTRL,
    LEFT_CTRL,
    RIGHT_ALT,
    LEFT_ALT,
    RIGHT_META,
    LEFT_META,
    LEFT_SUPER,
    RIGHT_SUPER
};

int anyHeld(std::initializer_list<int> keys) {
    for (const int key : keys)
        if (input::held(key)) return 1;
    return 0;
}
int lockOn(SDL_Keymod lock) { return gpu::screen && (SDL_GetModState() & lock); }
}

void enable_menu_keyboard() {
    journal::call("enable_menu_keyboard");
    input::textEnabled = true;
    if (gpu::screen) SDL_StartTextInput();
}
void enable_menu_keyboard(const KeyboardField& field) {
    journal::call("enable_menu_keyboard", field.x, field.y, field.width, field.height, field.text, field.type,
                  field.autocompletion, field.returnkey);
    input::textEnabled = true;
    if (!gpu::screen) return;
    const double unit = window_density();
    const SDL_Rect place = {int(field.x / unit), int(field.y / unit), int(field.width / unit),
                            int(field.height / unit)};
    SDL_SetTextInputRect(&place); // where an input method shows its list
    SDL_StartTextInput();
}
void disable_menu_keyboard() {
    journal::call("disable_menu_keyboard");
    input::textEnabled = false;
    if (gpu::screen) SDL_StopTextInput();
}
void set_menu_keyboard(int type, bool autocompletion, int returnkey) {
    journal::call("set_menu_keyboard", type, autocompletion, returnkey);
}
void keyboard_learn_word(std::string_view word) { journal::call("keyboard_learn_word", word); }

int get_shift_key_state() { return anyHeld({RIGHT_SHIFT, LEFT_SHIFT}); }
int get_keyboard_shift() { return get_shift_key_state(); }
int get_keyboard_ctrl() { return anyHeld({RIGHT_CTRL, LEFT_CTRL}); }
int get_keyboard_alt() { return anyHeld({RIGHT_ALT, LEFT_ALT}); }
int get_right_alt_key_state() { return anyHeld({RIGHT_ALT}); }
int get_keyboard_gui() { return anyHeld({RIGHT_META, LEFT_META, LEFT_SUPER, RIGHT_SUPER}); }
int get_keyboard_capslock() { return lockOn(KMOD_CAPS); }
int get_keyboard_numlock() { return lockOn(KMOD_NUM); }
int get_keyboard_scrolllock() { return lockOn(KMOD_SCROLL); }

std::optional<std::string> get_clipboard_text() {
    if (gpu::screen) {
        char* text = SDL_GetClipboardText();
        input::clipboard = text ? text : "";
        SDL_free(text);
    }
    if (input::clipboard.empty()) return {};
    return input::clipboard;
}
