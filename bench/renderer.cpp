// cmake --build build/play --target benches && build/play/bench/benches --benchmark_filter=Renderer
#include "engine/draw.h"
#include "engine/text.h"
#include "standin/picture/canvas.h"
#include "standin/picture/gpu.h"
#include "standin/picture/picture.h"
#include <benchmark/benchmark.h>
#include <cmath>

// What a call costs the client, and what a whole frame then costs until it is seen. Each frame is one of 2,000 of a
// kind, all within the window.
namespace {

constexpr int count = 2000;

void quad(double x, double y) { draw_quad(x, y, 24, 16); }

void roundedBox(double x, double y) {
    constexpr double w = 24, h = 16, r = 4;
    draw_disk(x + r, y + r, 0, r, 20, 1, -180, 90, 0);
    draw_disk(x + r, y + h - r, 0, r, 20, 1, -90, 90, 0);
    draw_disk(x + w - r, y + r, 0, r, 20, 1, 90, 90, 0);
    draw_disk(x + w - r, y + h - r, 0, r, 20, 1, 0, 90, 0);
    draw_quad(x + r, y, w - 2 * r, r);
    draw_quad(x, y + r, w, h - 2 * r);
    draw_quad(x + r, y + h - r, w - 2 * r, r);
}

void text(double x, double y) { draw_text_angle_scale("Play", x, y, 0, 0.6, 4); }

void button(double x, double y) {
    set_color(0.67, 0.11, 0.11, 1);
    roundedBox(x, y);
    set_color(1, 1, 1, 1);
    text(std::floor(x + (24 - get_string_length("Play", 4) * 0.6) / 2), y);
}

template <void (*draw)(double, double)>
void Renderer(benchmark::State& state) {
    for (auto _ : state) {
        picture::begin();
        for (int i = 0; i < count; ++i) draw(i % 50 * 25, i / 50 % 40 * 17);
    }
    state.counters["each"] = benchmark::Counter(count, benchmark::Counter::kIsIterationInvariantRate |
                                                           benchmark::Counter::kInvert);
}
BENCHMARK(Renderer<quad>)->Name("Renderer/quad");
BENCHMARK(Renderer<roundedBox>)->Name("Renderer/rounded box");
BENCHMARK(Renderer<text>)->Name("Renderer/text");
BENCHMARK(Renderer<button>)->Name("Renderer/button");
}
