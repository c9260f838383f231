#include "client/ui/palette.h"

// The values, so that another look costs one file.
constexpr Color MV_MENU_DEFAULT_BG_COLOR{0.67, 0.11, 0.11, 1};
constexpr Color MV_MENU_DEFAULT_BG_COLOR_TRANS{0.67, 0.11, 0.11, 0.5};
constexpr Color MV_MENU_DEFAULT_DARKER_COLOR{0.607, 0.109, 0.109, 1};
constexpr Color MV_MENU_DEFAULT_DARKEST_COLOR{0.55, 0.05, 0.05, 1};
constexpr Color MV_MENU_DEFAULT_LIGHTER_COLOR{0.8, 0.25, 0.25, 1};
constexpr Color MV_MENU_DEFAULT_LIGHTEST_COLOR{0.9, 0.62, 0.62, 1};
constexpr Color MV_MENU_DEFAULT_YELLOW{0.973, 0.886, 0.247, 1};
constexpr Color MV_MENU_DEFAULT_ORANGE{0.965, 0.725, 0.172, 1};
constexpr Color MV_MENU_DEFAULT_DARKER_ORANGE{0.965, 0.606, 0.109, 1};
constexpr Color MV_MENU_DEFAULT_DARKEST_ORANGE{0.851, 0.508, 0.034, 1};
constexpr Color MV_MENU_DEFAULT_BLUE{0.242, 0.626, 1, 1};
constexpr Color MV_MENU_DEFAULT_DARKER_BLUE{0.159, 0.54, 0.91, 1};
constexpr Color MV_MENU_DEFAULT_DARKEST_BLUE{0.089, 0.418, 0.701, 1};
constexpr Color MV_MENU_DEFAULT_INACTIVE_COLOR{0.8, 0.8, 0.8, 1};
constexpr Color MV_MENU_DEFAULT_INACTIVE_COLOR_DARK{0.635, 0.353, 0.353, 1};
constexpr Color MV_MENU_DEFAULT_INACTIVE_COLOR_TRANS{0.6, 0.6, 0.6, 0.5};
constexpr Color MV_MENU_UI_TEXT_COLOR{1, 1, 1, 1};
constexpr Color MV_MENU_UI_TEXT_SHADOW_COLOR{0, 0, 0, 0.6};
constexpr ButtonColors MV_MENU_BUTTON{MV_MENU_DEFAULT_DARKER_COLOR, MV_MENU_DEFAULT_DARKEST_COLOR,
                                      MV_MENU_DEFAULT_LIGHTER_COLOR},
    MV_MENU_BUTTON_TRANS{{0, 0, 0, 0.1}, {0, 0, 0, 0.3}, {1, 1, 1, 0.2}},
    MV_MENU_BUTTON_CLEAR{{0, 0, 0, 0}, {0, 0, 0, 0}, {0, 0, 0, 0}};
