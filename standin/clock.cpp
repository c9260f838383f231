#include "standin/clock.h"
#include "engine/clock.h"
#include <chrono>
#include <ctime>
#include <random>

namespace {
using Steady = std::chrono::steady_clock;

const Steady::time_point started = Steady::now();
double real = 0, processor = 0, date = 0; // with a fixed step
std::minstd_rand generator{std::random_device()()};
}

double clock_real() { return clocks::step ? real : std::chrono::duration<double>(Steady::now() - started).count(); }
double clock_processor() { return clocks::step ? processor : static_cast<double>(std::clock()) / CLOCKS_PER_SEC; }
std::int64_t clock_date() { return clocks::step ? static_cast<std::int64_t>(date) : std::time(nullptr); }
double random_number() { return (generator() - generator.min()) / (generator.max() - generator.min() + 1.0); }

void clocks::advance() {
    ++frame;
    if (step) skip(*step);
}
void clocks::skip(double seconds) {
    real += seconds;
    processor += seconds;
    date += seconds;
}
void clocks::setReal(double seconds) { real = processor = seconds; }
void clocks::setDate(std::int64_t secondsSince1970) { date = static_cast<double>(secondsSince1970); }
void clocks::seed(unsigned seed) { generator.seed(seed); }
