#include "bench/home.h"
#include "client/menu/defines.h"
#include "engine/console.h"
#include "engine/hooks.h"
#include "standin/frame.h"
#include "standin/picture/picture.h"
#include "standin/service/account.h"
#include "standin/window.h"
#include <benchmark/benchmark.h>

namespace {

// The main menu of a player who has opened it before.
struct Menu {
    const Home home;
    Menu() {
        fit_window();
        account::login("Ann");
        start_game();
        for (int i = 0; i < 100; ++i) play_frame();
    }
    ~Menu() {
        close_menu();
        remove_hooks("__mvMainHubVisual"); // it would draw the others' elements
    }
    static void frame() {
        picture::begin();
        for (const char* event : {"pre_draw", "draw3d", "draw2d", "draw_viewport"}) call_hook(event);
    }
};

void frame(benchmark::State& state) {
    const Menu menu;
    for (auto _ : state) Menu::frame();
}
void open(benchmark::State& state) {
    const Menu menu;
    MV_LAST_MENU_SCREEN_OPEN = int(state.range());
    for (auto _ : state) {
        state.PauseTiming();
        close_menu();
        state.ResumeTiming();
        open_menu(MenuId::DISPLAY_MAIN);
        Menu::frame();
    }
}

BENCHMARK(open)
    ->Name("menu/open")
    ->Arg(MenuSection::HOME)
    ->Arg(MenuSection::PLAY)
    ->Arg(MenuSection::TOOLS)
    ->Unit(benchmark::kMillisecond);
BENCHMARK(frame)->Name("menu/frame")->Unit(benchmark::kMicrosecond);
}
