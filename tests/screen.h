#pragma once
#include "client/ui/registry.h"
#include "client/ui/toolkit.h"
#include "engine/hooks.h"
#include "standin/input.h"
#include "standin/picture/picture.h"
#include "tests/game.h"

extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*)(const volatile void*, size_t),
                                                         void (*)(const volatile void*));

// Elements on the hub's layer, drawn and clicked without a menu.
struct Screen : Game {
    ElementRef root;
    Screen() {
        loadToolkit();
        root = UIElement::make({.size = {WIN_W, WIN_H}});
    }
    ~Screen() override { killAll(); }
    static void killAll() {
        UIElementManager.walk([](UIElement& e) { e.kill(); });
    }

    static void frame(const Callback<void()>& player = {}) {
        clocks::advance();
        player();
        journal::drawn.clear();
        picture::begin();
        call_hook("pre_draw");
        call_hook("draw2d");
        UIElement::drawVisuals(MV_MENU_HUB_GLOBALID);
    }
    static void wait(double seconds) {
        const double frames = std::round(seconds / *clocks::step);
        for (int i = 0; i < frames; ++i) frame();
    }

    // How often memory is asked for while f runs.
    template <class F>
    static int allocationsIn(F f) {
        static int count;
        [[maybe_unused]] static const int hook = __sanitizer_install_malloc_and_free_hooks(
            [](const volatile void*, size_t) { ++count; }, [](const volatile void*) {});
        count = 0;
        f();
        return count;
    }

    // The calls of the last frame, a line each; those of one name, if one is given.
    static std::string drawn(std::string_view only = {}) {
        std::string lines;
        for (const Drawn& made : journal::drawn) {
            const Call call = journal::drawn.written(made);
            if (!only.empty() && call.name != only) continue;
            lines += call.name;
            for (const auto& arg : call.args) lines += " " + arg;
            lines += "\n";
        }
        return lines;
    }
    static std::string texts() {
        std::string all;
        for (const Drawn& made : journal::drawn)
            if (made.name == "draw_text_angle_scale") all += "[" + std::string(journal::drawn.text(made, 0)) + "]";
        return all;
    }

    static void move(double x, double y) { call_hook("mouse_move", x, y); }
    static int press(double x, double y) {
        move(x, y);
        return call_hook("mouse_button_down", 1, x, y);
    }
    static void release() { call_hook("mouse_button_up", 1, MOUSE_X, MOUSE_Y); }
    static void click(double x, double y) {
        press(x, y);
        release();
    }
    static Point middle(const ElementRef& e) { return {e->pos.x + e->size.w / 2, e->pos.y + e->size.h / 2}; }
    static void click(const ElementRef& e) { click(middle(e).x, middle(e).y); }
    static void wheel(int steps) { call_hook("mouse_button_down", steps > 0 ? 4 : 5, 0, steps); }
    static void type(const char* text) { call_hook_text("text_input", text); }
};
