/*
 * Times opening and closing two tools that list a player's own things, with 1,000 entries each.
 * The files are written before the loop, and each round ends with Quit, so that every showMain
 * opens the tool anew.
 */
#include "client/tools/tools.h"
#include "bench/home.h"
#include <benchmark/benchmark.h>

namespace {

// A player's own files and moves, shown over the game.
void shaders(benchmark::State& state) {
    const Home home;
    // Empty files will do, as it is their number that matters here.
    for (int i = 0; i < 1000; ++i) folder::write("data/shader/mine" + std::to_string(i) + ".inc", "");
    for (auto _ : state) {
        Atmospheres::showMain();
        Atmospheres::Quit();
    }
}
void moves(benchmark::State& state) {
    const Home home;
    std::string text;
    // All moves go into one file, three lines each.
    for (int i = 0; i < 1000; ++i) text += "NAME " + std::to_string(i) + "\nDESC Quick\nTURN 0; 4 1 \n";
    folder::write("data/script/system/movememory.mm", text);
    for (auto _ : state) {
        MoveMemory::showMain();
        MoveMemory::Quit();
    }
}
BENCHMARK(shaders)->Name("1,000 shaders are listed")->Unit(benchmark::kMicrosecond);
BENCHMARK(moves)->Name("1,000 moves are listed")->Unit(benchmark::kMicrosecond);
}
