/*
 * Times the UI toolkit with many elements: drawing buttons and lists, moving the pointer, turning
 * the wheel, and reloading and killing trees. Screen owns a root on a layer of its own, and
 * Buttons and List fill it in their constructors, outside the timed loops. The loops then either
 * draw with Screen::frame or send an event through call_hook. The root is killed with its Screen,
 * so one benchmark's elements don't weigh on the next.
 */
#include "client/ui/toolkit.h"
#include "engine/hooks.h"
#include "standin/picture/canvas.h"
#include "standin/picture/gpu.h"
#include "standin/picture/picture.h"
#include <benchmark/benchmark.h>

namespace {

struct Screen {
    static constexpr int layer = 9000; // which nobody else draws
    ElementRef root;
    Screen() {
        // Done for every Screen, so that a benchmark also works when it is the only one chosen to
        // run.
        loadToolkit();
        root = UIElement::make({.globalid = layer, .size = {1280, 720}});
    }
    ~Screen() { root->kill(); }
    // One frame in the order that drawing needs: a new picture, then the hooks, then the elements
    // of this layer.
    static void frame() {
        picture::begin();
        call_hook("pre_draw");
        call_hook("draw2d");
        UIElement::drawVisuals(layer);
    }
};

// 2,000 rounded boxes with a fitted label each, all within the window. peer.cpp draws the same.
struct Buttons : Screen {
    Buttons() {
        // Fifty columns and 40 rows, one pixel apart. The last box begins at 49 * 25 = 1225 and 39
        // * 17 = 663 and ends at 1249 and 679, inside 1280 by 720.
        for (int i = 0; i < 2000; ++i)
            root->addChild({.pos = {i % 50 * 25, i / 50 * 17},
                            .size = {24, 16},
                            .bgColor = UICOLORTORI,
                            .hoverColor = UICOLORRED,
                            .shapeType = ROUNDED,
                            .rounded = 4,
                            .interactive = true})
                ->addAdaptedText("Play");
    }
};
void buttons(benchmark::State& state) {
    Buttons screen;
    for (auto _ : state) Screen::frame();
}
// Up to what the GPU gets, as in the peer's.
void paintedButtons(benchmark::State& state) {
    Buttons screen;
    // Returns before the loop is entered, so no time is reported for work that wasn't done.
    if (!gpu::begin()) return state.SkipWithError("there is no GPU, nor anything that stands for one");
    for (auto _ : state) {
        Screen::frame();
        // The one step more than in `buttons`; the difference between the two is the cost of
        // assembling.
        benchmark::DoNotOptimize(canvas::assemble({}, canvas::now()).data());
    }
}
void pointer(benchmark::State& state) {
    Buttons screen;
    double x = 0;
    // At a height of 100 the pointer runs along the sixth row, which spans 85 to 101. Boxes are 25
    // apart and a step is 7, so it comes to another one every three or four moves; fmod brings it
    // back to the left side.
    for (auto _ : state) call_hook("mouse_move", x = std::fmod(x + 7, 1280), 100);
}

// Ten rows of 20 fill the view's 200, whatever the count, so 100 rows against 100,000 show what
// the ones out of sight cost.
struct List : Screen {
    explicit List(int count) {
        const auto view = root->addChild({.size = {300, 200}, .interactive = true});
        const auto holder = view->addChild({.size = {280, 200}});
        const auto track = view->addChild({.pos = {-20, 0}, .size = {20, 200}});
        std::vector<ElementRef> rows;
        for (int i = 0; i < count; ++i) {
            rows.push_back(holder->addChild({.pos = {0, i * 20}, .size = {280, 20}, .interactive = true}));
            rows.back()->addAdaptedText("A row");
            rows.back()->hide();
        }
        track->addChild({.size = {20, 40}, .interactive = true, .scrollEnabled = true})
            ->makeScrollBar({.listHolder = holder, .listElements = rows, .toReload = root->addChild({})});
        // Puts the pointer within the view's 300 by 200 before a wheel step is sent.
        call_hook("mouse_move", 100, 100);
    }
};
void listFrame(benchmark::State& state) {
    List list(int(state.range()));
    for (auto _ : state) Screen::frame();
}
void listWheel(benchmark::State& state) {
    List list(int(state.range()));
    int step = 1;
    // The sign flips each time, so the list goes one step there and one back and doesn't come to
    // rest at an end, however many rounds are run.
    for (auto _ : state) call_hook("mouse_button_down", 5, 0, step = -step);
}

// A tree with 12 branches at every fork: 1,884 elements on three levels, 22,620 on four.
void grow(const ElementRef& parent, long levels) {
    if (levels == 0) return;
    // Three levels give 12 + 144 + 1,728 = 1,884 elements.
    for (int i = 0; i < 12; ++i) grow(parent->addChild({.bgColor = UICOLORRED, .interactive = true}), levels - 1);
}
void treeHideAndShow(benchmark::State& state) {
    Screen screen;
    grow(screen.root, state.range());
    for (auto _ : state) screen.root->reload();
}
void treeKill(benchmark::State& state) {
    Screen screen;
    for (auto _ : state) {
        // Only the kill is to be measured, so the clock stands still while the tree grows again.
        // The root itself must survive kill(true), as the next round grows on it.
        state.PauseTiming();
        grow(screen.root, state.range());
        state.ResumeTiming();
        screen.root->kill(true);
    }
}

BENCHMARK(buttons)->Name("2,000 buttons/toolkit, its drawing calls alone")->Unit(benchmark::kMicrosecond);
BENCHMARK(paintedButtons)->Name("2,000 buttons/toolkit")->Unit(benchmark::kMicrosecond);
BENCHMARK(pointer)->Name("pointer over 2,000 buttons")->Unit(benchmark::kMicrosecond);
BENCHMARK(listFrame)->Name("list/frame")->Arg(100)->Arg(100000)->Unit(benchmark::kMicrosecond);
BENCHMARK(listWheel)->Name("list/wheel step")->Arg(100)->Arg(100000)->Unit(benchmark::kMicrosecond);
BENCHMARK(treeHideAndShow)->Name("tree/hide and show")->Arg(3)->Arg(4)->Unit(benchmark::kMicrosecond);
BENCHMARK(treeKill)->Name("tree/kill")->Arg(3)->Arg(4)->Unit(benchmark::kMicrosecond);
}
