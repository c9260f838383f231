/*
 * Times the replay browser on a folder of 10,000 generated replays: reading them, showing them
 * again and searching them. Each benchmark builds a Fights first, which writes the files, and then
 * starts getReplayFiles. The scan goes on between calls of frame(), so the loops here play the
 * game's part and call it until CacheReady is set.
 */
#include "bench/home.h"
#include "client/replays/internal.h"
#include "engine/clock.h"
#include "engine/hooks.h"
#include "engine/options.h"
#include <benchmark/benchmark.h>

namespace {

void frame() {
    UIElement::clock = clock_real();
    call_hook("pre_draw");
}

// 10,000 replays in one folder.
struct Fights {
    // Declared as a member, so it is there before the constructor's body writes files and goes
    // only after the body's work is done with.
    const Home home;
    Fights() {
        std::string turns;
        // Fifty frames, 0 to 490, the same in every file; only the fight's number and the first
        // player, Ann0 to Ann69, differ.
        for (int frame = 0; frame < 500; frame += 10)
            turns +=
                "FRAME " + num(frame) + "; 1 -0.95 1.0095 0 0 0 1 0.75 1.0095 0 0 0\nJOINT 0; 0 4 1 1 3 1 5 1 7 1\n";
        for (int i = 0; i < 10000; ++i)
            folder::write("replay/fights/fight " + num(i) + ".rpl", "FIGHTNAME 0; fight " + num(i) + "\nBOUT 0; Ann" +
                                                                        num(i % 70) + "\nBOUT 1; Bob\nAUTHOR 0; Ann\n" +
                                                                        "NEWGAME 0; 500 10 classic.mvm\n" + turns);
        set_option("framerate", 60);
    }
};

// Every frame of a scan; how long the longest took is what a player feels.
void scan(benchmark::State& state) {
    const Fights fights;
    // With the argument 1 a whole scan runs untimed, so that the timed one meets what it left
    // behind.
    if (state.range()) { // the second time
        Replays::getReplayFiles();
        while (!Replays::CacheReady) frame();
    }
    double longest = 0, frames = 0;
    for (auto _ : state) {
        double began = clock_real();
        Replays::getReplayFiles();
        for (;;) {
            const double now = clock_real();
            // The exchange moves `began` on and yields its old value, so each lap is the time
            // since the last look. The first lap is getReplayFiles itself, each later one a single
            // frame().
            longest = std::max(longest, now - std::exchange(began, now));
            ++frames;
            if (Replays::CacheReady) break;
            frame();
        }
    }
    if (ReplaysInternal::findFolder("replay/fights")->replays.size() != 10000) state.SkipWithError("some are missing");
    state.counters["longest_frame_ms"] = longest * 1000;
    // Frames are added up over all iterations and need dividing; the longest one is a maximum and
    // doesn't.
    state.counters["frames"] = frames / double(state.iterations());
}
void search(benchmark::State& state) {
    const Fights fights;
    Replays::getReplayFiles();
    while (!Replays::CacheReady) frame();
    for (auto _ : state) benchmark::DoNotOptimize(Replays::findReplays("ann7 bob 99", *Replays::RootFolder));
}

// One iteration only, since a second would no longer be a first read.
BENCHMARK(scan)->Name("10,000 replays/are read")->Arg(0)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(scan)->Name("10,000 replays/are shown again")->Arg(1)->Unit(benchmark::kMillisecond);
BENCHMARK(search)->Name("10,000 replays/are searched")->Unit(benchmark::kMillisecond);
}
