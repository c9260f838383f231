#include "standin/clock.h"
#include "engine/clock.h"
#include <algorithm>
#include <cmath>
#include <ctime>
#include <random>
#include <utility>

namespace {
double uptime() { // a laptop's sleep counts: countdowns go on meanwhile
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    return double(now.tv_sec) + double(now.tv_nsec) / 1e9;
}

const double started = uptime();
double real = 0, date = 0; // with a fixed step
double fought = 0;         // up to then the fight's frames have passed
std::minstd_rand generator{std::random_device()()};
double aFrame() { return clocks::step.value_or(1 / 60.); } // of the fight, in seconds
constexpr std::int64_t dayLength = 24 * 60 * 60;
}

double clock_real() {
    const double now = clocks::step ? real : uptime() - started;
    return now - clocks::late * aFrame();
}
std::int64_t clock_date() { return clocks::step ? static_cast<std::int64_t>(date) : std::time(nullptr); }
double random_number() { return (generator() - generator.min()) / (generator.max() - generator.min() + 1.0); }

std::int64_t clocks::today() { return clock_date() / dayLength; }
std::int64_t clocks::secondsUntil(std::int64_t day) { return day * dayLength - clock_date(); }

void clocks::advance() {
    ++frame;
    if (step) skip(*step);
}
// Pictures that come a little early or late would show if the fight followed each of them: it makes up for them only
// when it is off by a whole frame.
int clocks::Pace::frames(double due) {
    due = std::min(due, 6.); // where even these take too long, the fight is slow rather than stuck
    int frames = static_cast<int>(std::lround(due));
    ahead += frames - due;
    const int missing = ahead <= -1 ? 1 : ahead >= 1 && frames > 0 ? -1 : 0;
    ahead += missing;
    return frames + missing;
}
int clocks::matchFrames() {
    static Pace pace;
    const double now = clock_real(), passed = now - std::exchange(fought, now);
    return pace.frames(passed / aFrame());
}
void clocks::skip(double seconds) {
    real += seconds;
    date += seconds;
}
void clocks::setReal(double seconds) {
    fought += seconds - real;
    real = seconds;
}
void clocks::setDate(std::int64_t secondsSince1970) { date = static_cast<double>(secondsSince1970); }
void clocks::seed(unsigned seed) { generator.seed(seed); }
