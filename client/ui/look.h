#pragma once
#include "engine/types.h"
#include <concepts>
#include <memory>
#include <optional>
#include <string>

// The small values that elements are described with.

template <class T>
concept Number = std::is_arithmetic_v<T>;

struct Point {
    double x = 0, y = 0;
    constexpr Point() = default;
    constexpr Point(Number auto x, Number auto y) : x(double(x)), y(double(y)) {}
    bool operator==(const Point&) const = default;
};
struct UIElementSize {
    double w = 0, h = 0;
    constexpr UIElementSize() = default;
    constexpr UIElementSize(Number auto w, Number auto h) : w(double(w)), h(double(h)) {}
    bool operator==(const UIElementSize&) const = default;
};
struct Rect {
    double x = 0, y = 0, w = 0, h = 0;
    bool operator==(const Rect&) const = default;
};

// A colour of an element. It is the element's own until somebody shares it: then all that were given it change
// together. `box->bgColor->a = 0.5` fades one box, `.bgColor = tile->animateColor.share()` follows a tile.
class Tint {
    Color own;
    std::shared_ptr<Color> shared;

public:
    Tint(const Color& color = {1, 1, 1, 0}) : own(color) {}
    Tint(Number auto r, Number auto g, Number auto b, Number auto a)
        : own{double(r), double(g), double(b), double(a)} {}
    Tint share() {
        if (!shared) shared = std::make_shared<Color>(own);
        return *this;
    }
    Color& operator*() { return shared ? *shared : own; }
    Color* operator->() { return &**this; }
    const Color& operator*() const { return shared ? *shared : own; }
    const Color* operator->() const { return &**this; }
};

// A field that may be left out: `.size = {300, 40}`, and `if (options.size)` tells whether it was given.
template <class T>
struct Given : std::optional<T> {
    using std::optional<T>::optional;
    Given(Number auto first, Number auto second, Number auto... rest) : std::optional<T>(T(first, second, rest...)) {}
};

// One value for the top and the bottom, or one for each: `.rounded = 5`, `.rounded = {5, 0}`.
struct TopBottom {
    double top = 0, bottom = 0;
    constexpr TopBottom() = default;
    constexpr TopBottom(Number auto both) : top(double(both)), bottom(double(both)) {}
    constexpr TopBottom(Number auto top, Number auto bottom) : top(double(top)), bottom(double(bottom)) {}
};
struct TopBottomTint {
    Tint top, bottom;
    TopBottomTint(const Tint& both) : top(both), bottom(both) {}
    TopBottomTint(const Color& both) : top(both), bottom(both) {}
    TopBottomTint(const Tint& top, const Tint& bottom) : top(top), bottom(bottom) {}
};

// The path of a picture and of the one to show while the first is missing.
struct ImagePath {
    std::string path, fallback;
    ImagePath() = default;
    ImagePath(const char* path) : path(path) {}
    ImagePath(std::string path, std::string fallback = {}) : path(std::move(path)), fallback(std::move(fallback)) {}
};
struct Gradient {
    Color from, to;
};

// A small value that outlives what shows it: the text of a field, where a list was scrolled to. Whoever is given the
// same one shares it.
template <class T>
class Shared {
    std::shared_ptr<T> value;

public:
    Shared(std::nullptr_t) {}
    Shared(T initial = {}) : value(std::make_shared<T>(std::move(initial))) {}
    explicit operator bool() const { return value != nullptr; }
    T& operator*() const { return *value; }
    T* operator->() const { return value.get(); }
};

inline constexpr Color UICOLORWHITE{1, 1, 1, 1}, UICOLORBLACK{0, 0, 0, 1}, UICOLORRED{1, 0, 0, 1},
    UICOLORGREEN{0, 1, 0, 1}, UICOLORBLUE{0, 0, 1, 1}, UICOLORTORI{0.58, 0, 0, 1};
inline Color DEFTEXTCOLOR{1, 1, 1, 1}, DEFSHADOWCOLOR{0, 0, 0, 0.6}; // of texts that name none

enum UIElementShape { SQUARE = 1, ROUNDED };
enum UIElementBtnState { BTN_NONE, BTN_HVR, BTN_FOCUS, BTN_DN };
enum UIMouseButton { MOUSE_LEFT = 1, MOUSE_RIGHT = 3, MOUSE_WHEEL = 4 }; // the wheel is all from there on
enum UIElementScrollMode { SCROLL_VERTICAL = 1, SCROLL_HORIZONTAL };

// Where a text stands in its element. The left ones follow the language, whose texts may run from the right: read them
// when a text is made, never keep them as a constant.
inline int LEFT = 0, LEFTBOT = 3, LEFTMID = 6;
enum UIElementTextAlign { CENTER = 1, RIGHT = 2, CENTERBOT = 4, RIGHTBOT = 5, CENTERMID = 7, RIGHTMID = 8 };
inline bool readsFromTheRight() { return LEFT == RIGHT; }

// The window in layout units, its margins, and where the pointer is. Kept up to date by the toolkit.
inline double WIN_W = 0, WIN_H = 0, SCREEN_RATIO = 1, SAFE_X = 0, SAFE_Y = 0, MOUSE_X = 0, MOUSE_Y = 0;

// The layers. Each has an owner who draws it from its own hook.
inline constexpr int MV_MENU_HUB_GLOBALID = 1000, // windows and messages over the game; where roots are by default
    MV_MENU_MAIN_GLOBALID = 1001, MV_ATMOSPHERES_GLOBALID = 1002, MV_TUTORIAL_MODERN_GLOBALID = 1003,
                     MV_TOOLTIP_GLOBALID = 1010, MV_MOVEMEMORY_GLOBALID = 1011, MV_QUEUELIST_GLOBALID = 1012,
                     MV_HUD_GLOBALID = 1013, MV_HUD_HUB_GLOBALID = 1014, DISCORD_GLOBALID = 2000;

// Of what is drawn next; a second value takes the place of the colour's own alpha.
void setColor(const Color& color);
void setColor(const Color& color, double alpha);

inline int MV_MENU_MAIN_ISOPEN = 0;         // while it is 1, only the main menu's own layer receives the pointer
inline bool MV_MENU_INPUT_ISACTIVE = false; // while an element holds the keyboard
inline bool MV_MENU_DEBUG = false;          // the option "menudebug": modules print what they do
