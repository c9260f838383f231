#include "client/community/community.h"
#include <benchmark/benchmark.h>

namespace {

// A line of 200 characters, as most are, and one that nearly is what is looked for all the time.
void filter(benchmark::State& state, std::string_view part) {
    ChatIgnore::PopulateLists();
    std::string line = "^07<^05Bob^07> ";
    while (line.size() < 200) line += part;
    for (auto _ : state) benchmark::DoNotOptimize(ChatIgnore::FilterInput(line));
}
BENCHMARK_CAPTURE(filter, "a chat line", "hold your abs and relax the hips, ")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(filter, "a hostile line", "fuccccckshiiiii7fuc")->Unit(benchmark::kMicrosecond);
}
