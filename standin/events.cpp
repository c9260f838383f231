#include "engine/globals.h"
#include "engine/platform.h"
#include "standin/input.h"
#include "standin/launch.h"
#include "standin/picker.h"
#include "standin/picture/gpu.h"
#include "standin/picture/picture.h"
#include "standin/window.h"
#include <SDL.h>
#include <algorithm>
#include <cmath>
#include <map>
#include <optional>
#include <string_view>
#include <utility>

// From SDL's events to what the player does.

namespace {

constexpr double still = 0.02; // windows that a finger may roll

// One finger is the pointer. Another that comes meanwhile clicks if it only taps, so that a thumb may rest on the
// screen; once it slides, all of them make a gesture.
struct Finger {
    bool waits = false; // it came while another was the pointer
    double way = 0;     // that it slid, in windows
};
struct Hand {
    std::map<SDL_FingerID, Finger> fingers = {};
    std::optional<SDL_FingerID> pointer = {};
    bool isKept = false, isGesture = false; // whether the client kept the pointer's press
    size_t most = 0;                        // at the same time, since the first one touched
    unsigned began = 0;
} touch;

// On a phone, and where the player asked for it, the mouse plays a finger.
void useMouse() {
    if (!is_mobile() && !launch.touch) input::use(INPUT_TYPE::MOUSE);
}

void motion(const SDL_MouseMotionEvent& event) {
    useMouse();
    if (input::byTouch() && !event.state) return; // a finger that doesn't touch
    input::move(event.x * window_density(), event.y * window_density());
}
void button(const SDL_MouseButtonEvent& event) {
    if (event.button > SDL_BUTTON_RIGHT) return; // the codes after it belong to the wheel
    useMouse();
    input::move(event.x * window_density(), event.y * window_density());
    input::button(event.button, event.state == SDL_PRESSED);
}
// The button may be let go over another window.
void letCameraGo() {
    if (SDL_GetMouseState(nullptr, nullptr) & SDL_BUTTON_RMASK) input::button(SDL_BUTTON_RIGHT, false);
}
void wheel(const SDL_MouseWheelEvent& event) {
    input::wheel(event.direction == SDL_MOUSEWHEEL_FLIPPED ? -event.y : event.y);
}
// A keyboard of another alphabet has the game's keys where an English one has them.
int latinKey(const SDL_Keysym& key) {
    constexpr std::string_view latin = "abcdefghijklmnopqrstuvwxyz1234567890";
    const bool isOther = key.sym > 255 && !(key.sym & SDLK_SCANCODE_MASK);
    const auto place = size_t(key.scancode - SDL_SCANCODE_A);
    return isOther && place < latin.size() ? latin[place] : key.sym;
}
void key(const SDL_KeyboardEvent& event) {
    if (event.repeat && !SDL_IsTextInputActive()) return; // only writing is done by holding a key
    input::key(input::keyCode(latinKey(event.keysym)), event.keysym.scancode, event.state == SDL_PRESSED);
}

void press(const SDL_TouchFingerEvent& finger) {
    touch.pointer = finger.fingerId;
    input::move(finger.x * layoutWidth(), finger.y * layoutHeight());
    input::button(1, true);
    touch.isKept = input::taken;
}
void lift() {
    if (std::exchange(touch.pointer, {})) input::button(1, false);
}

void fingerDown(const SDL_TouchFingerEvent& event) {
    input::use(INPUT_TYPE::TOUCH);
    if (touch.fingers.empty()) touch = {.began = event.timestamp};
    const bool waits = touch.pointer || touch.isGesture;
    touch.fingers[event.fingerId] = {waits};
    touch.most = std::max(touch.most, touch.fingers.size());
    if (!waits) press(event);
}
void fingerMotion(const SDL_TouchFingerEvent& event) {
    Finger& finger = touch.fingers[event.fingerId];
    finger.way += std::abs(event.dx) + std::abs(event.dy);
    if (touch.pointer == event.fingerId) return input::move(event.x * layoutWidth(), event.y * layoutHeight());
    const double fingers = touch.fingers.size();
    if (fingers == 1 || (!touch.isGesture && finger.way < still)) return;
    if (!std::exchange(touch.isGesture, true) && !touch.isKept && std::exchange(touch.pointer, {})) input::letGo();
    input::gesture(event.dx * layoutWidth() / fingers, event.dy * layoutHeight() / fingers, 0);
}
void fingerUp(const SDL_TouchFingerEvent& event) {
    const Finger finger = touch.fingers[event.fingerId];
    touch.fingers.erase(event.fingerId);
    const bool isTap = finger.waits && !touch.isGesture && touch.most == 2;
    if (isTap) {
        lift();
        press(event);
    }
    if (touch.pointer == event.fingerId) lift();
    if (touch.fingers.empty() && touch.most == 3 && !touch.isGesture && event.timestamp - touch.began < 400)
        input::threeFingerTap();
}

void drop(const SDL_DropEvent& event) {
    if (event.type == SDL_DROPFILE) input::dropFile(event.file);
    SDL_free(event.file);
}

void resized() {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(gpu::screen, &width, &height);
    if (width != window.width || height != window.height) resize_window(width, height);
}

void hand(const SDL_Event& event) {
    switch (event.type) {
    case SDL_MOUSEMOTION:
        return motion(event.motion);
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        return button(event.button);
    case SDL_MOUSEWHEEL:
        return wheel(event.wheel);
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        return key(event.key);
    case SDL_TEXTINPUT:
        return input::text(event.text.text);
    case SDL_FINGERDOWN:
        return fingerDown(event.tfinger);
    case SDL_FINGERMOTION:
        return fingerMotion(event.tfinger);
    case SDL_FINGERUP:
        return fingerUp(event.tfinger);
    case SDL_MULTIGESTURE:
        return input::gesture(0, 0, event.mgesture.dDist);
    case SDL_DROPFILE:
    case SDL_DROPTEXT:
        return drop(event.drop);
    case SDL_WINDOWEVENT:
        picture::isLost = true;
        if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) resized();
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) letCameraGo();
    }
}
}

bool pump_window() {
    bool open = true;
    for (SDL_Event event; SDL_PollEvent(&event);)
        if (event.type == SDL_QUIT)
            open = false;
        else
            hand(event);
    poll_file_picker();
    return open;
}

// The client's codes are those of SDL 1.2, where characters stand for themselves and other keys follow from 256 on.
int input::keyCode(int sdlKey) {
    static constexpr std::pair<int, int> special[] = {
        {SDLK_CLEAR, 12},        {SDLK_PAUSE, 19},       {SDLK_KP_0, 256},        {SDLK_KP_1, 257},
        {SDLK_KP_2, 258},        {SDLK_KP_3, 259},       {SDLK_KP_4, 260},        {SDLK_KP_5, 261},
        {SDLK_KP_6, 262},        {SDLK_KP_7, 263},       {SDLK_KP_8, 264},        {SDLK_KP_9, 265},
        {SDLK_KP_PERIOD, 266},   {SDLK_KP_DIVIDE, 267},  {SDLK_KP_MULTIPLY, 268}, {SDLK_KP_MINUS, 269},
        {SDLK_KP_PLUS, 270},     {SDLK_KP_ENTER, 271},   {SDLK_KP_EQUALS, 272},   {SDLK_UP, 273},
        {SDLK_DOWN, 274},        {SDLK_RIGHT, 275},      {SDLK_LEFT, 276},        {SDLK_INSERT, 277},
        {SDLK_HOME, 278},        {SDLK_END, 279},        {SDLK_PAGEUP, 280},      {SDLK_PAGEDOWN, 281},
        {SDLK_F1, 282},          {SDLK_F2, 283},         {SDLK_F3, 284},          {SDLK_F4, 285},
        {SDLK_F5, 286},          {SDLK_F6, 287},         {SDLK_F7, 288},          {SDLK_F8, 289},
        {SDLK_F9, 290},          {SDLK_F10, 291},        {SDLK_F11, 292},         {SDLK_F12, 293},
        {SDLK_F13, 294},         {SDLK_F14, 295},        {SDLK_F15, 296},         {SDLK_NUMLOCKCLEAR, 300},
        {SDLK_CAPSLOCK, 301},    {SDLK_SCROLLLOCK, 302}, {SDLK_RSHIFT, 303},      {SDLK_LSHIFT, 304},
        {SDLK_RCTRL, 305},       {SDLK_LCTRL, 306},      {SDLK_RALT, 307},        {SDLK_LALT, 308},
        {SDLK_LGUI, 311},        {SDLK_RGUI, 312},       {SDLK_MODE, 313},        {SDLK_HELP, 315},
        {SDLK_PRINTSCREEN, 316}, {SDLK_SYSREQ, 317},     {SDLK_MENU, 319},        {SDLK_APPLICATION, 319},
        {SDLK_POWER, 320},       {SDLK_UNDO, 322}};
    if (sdlKey > 0 && sdlKey < 256) return sdlKey;
    for (const auto& [sdl2, code] : special)
        if (sdl2 == sdlKey) return code;
    return 0; // letters beyond Latin-1 would be taken for the keys from 256 on
}
