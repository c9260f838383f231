#pragma once
#include "client/ui/look.h"

// The client's colours. Panels stand on the base colour; controls take the darker one at rest, the darkest one under
// the pointer and the lighter one while pressed. The values stand in palette.cpp: another one is built in seconds.
extern const Color MV_MENU_DEFAULT_BG_COLOR, MV_MENU_DEFAULT_BG_COLOR_TRANS, MV_MENU_DEFAULT_DARKER_COLOR,
    MV_MENU_DEFAULT_DARKEST_COLOR, MV_MENU_DEFAULT_LIGHTER_COLOR, MV_MENU_DEFAULT_LIGHTEST_COLOR,
    MV_MENU_DEFAULT_YELLOW, MV_MENU_DEFAULT_ORANGE, MV_MENU_DEFAULT_DARKER_ORANGE, MV_MENU_DEFAULT_DARKEST_ORANGE,
    MV_MENU_DEFAULT_BLUE, MV_MENU_DEFAULT_DARKER_BLUE, MV_MENU_DEFAULT_DARKEST_BLUE, MV_MENU_DEFAULT_INACTIVE_COLOR,
    MV_MENU_DEFAULT_INACTIVE_COLOR_DARK, MV_MENU_DEFAULT_INACTIVE_COLOR_TRANS, MV_MENU_UI_TEXT_COLOR,
    MV_MENU_UI_TEXT_SHADOW_COLOR;

// What comes of them elsewhere.
constexpr Color withAlpha(const Color& color, double alpha) { return {color.r, color.g, color.b, alpha}; }
constexpr Color lighter(const Color& color, double by) { return {color.r + by, color.g + by, color.b + by, color.a}; }

// At rest, under the pointer, pressed.
struct ButtonColors {
    Color normal, hover, pressed;
};
extern const ButtonColors MV_MENU_BUTTON, MV_MENU_BUTTON_DARKEST, MV_MENU_BUTTON_TRANS, MV_MENU_BUTTON_CLEAR;
