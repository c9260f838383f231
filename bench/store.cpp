/*
 * Times the store from its catalogue file to a category on the screen. `lines` and `items` use the
 * same file, so the difference between them shows roughly what is spent beyond reading lines.
 * `category` needs no file: it fills Store::Items by hand, which outlives a benchmark and is
 * therefore cleared first.
 */
#include "bench/home.h"
#include "client/base/files.h"
#include "client/store/internal.h"
#include <benchmark/benchmark.h>

namespace {

// A catalogue of 20,000 items.
struct Catalogue {
    const Home home;
    Catalogue() {
        std::string text;
        for (int id = 1; id <= 20000; ++id)
            text += "PRODUCT\t22\tForce Colors\t" + num(id) + "\tForce " + num(id) +
                    "\t0\t6000\t0\t6000\t0\t0\t0\t500\t0\t0\t1\t33\t0\t0\tThe colour of tense joints.\t\t\n";
        folder::write("data/store.txt", text);
    }
};

void lines(benchmark::State& state) {
    const Catalogue catalogue;
    // The File lives until the end of the statement, so opening and closing are timed with the
    // reading.
    for (auto _ : state) benchmark::DoNotOptimize(Files::Open("../data/store.txt").readAll());
}
void items(benchmark::State& state) {
    const Catalogue catalogue;
    for (auto _ : state) Store::GetItems();
    if (Store::Items.size() != 20000) state.SkipWithError("lines were refused");
}

// A category is opened. One of 12 fills the list's height.
void category(benchmark::State& state) {
    const Home home;
    Store::Items.clear();
    for (int id = 1; id <= state.range(); ++id) {
        StoreItem& item = Store::Items[id];
        // Prices don't follow the ids: 714 costs 4999 and 715 costs 6. As 7 and 5000 share no
        // factor, no two of the 2,000 are equal.
        item = {.catid = StoreCategory::ForceColors, .itemid = id, .now_qc_price = id * 7 % 5000 + 1.};
        item.itemname = item.shortname = "Force " + num(id);
        item.hidden = item.locked = false;
    }
    const auto view = UIElement::make({.size = {1200, 800}});
    for (auto _ : state) {
        // Clears what the last round showed but keeps the view, which the next line fills again;
        // this clearing is part of the time.
        view->kill(true);
        StoreInternal::showGroups(view, {.groups = {{StoreCategory::ForceColors}}});
    }
    view->kill();
}

BENCHMARK(category)->Name("a category is opened")->Arg(12)->Arg(2000)->Unit(benchmark::kMicrosecond);
BENCHMARK(lines)->Name("catalogue of 20,000/its lines alone")->Unit(benchmark::kMillisecond);
BENCHMARK(items)->Name("catalogue of 20,000/read")->Unit(benchmark::kMillisecond);
}
