#include "standin/picture/picture.h"
#include "bench/home.h"
#include "engine/console.h"
#include "standin/clock.h"
#include "standin/frame.h"
#include "standin/window.h"
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

// What the pictures of a fight cost in a window, where the processor paints them or a graphics card.
namespace {

void fight(benchmark::State& state) {
    const Home home;
    clocks::step = 1 / 60.0;
    start_game();
    close_menu();
    run_cmd("loadreplay my replays/somersault.rpl");
    resize_window(int(state.range(0)), int(state.range(1)));
    const auto show = [] {
        play_frame();
        picture::show();
        glFinish();
    };
    for (int i = 0; i < 5; ++i) show();
    for (auto _ : state) show();
}

BENCHMARK(fight)
    ->Name("picture/fight")
    ->Args({1280, 720})
    ->Args({1920, 1080})
    ->Args({3840, 2160})
    ->Iterations(60)
    ->MeasureProcessCPUTime()
    ->Unit(benchmark::kMillisecond);
}
