#pragma once
#include <cstdint>
#include <optional>

// The game's clocks. A journey's run on by a fixed step a frame, a player's with the time of the day.
namespace clocks {
inline std::optional<double> step; // seconds a frame lasts
inline long frame = 0;             // counts them
inline int late = 0;               // frames of the fight that are yet to catch up with the time
void advance();                    // begins a frame
void skip(double seconds);         // lets time pass without one
void setReal(double seconds);
void setDate(std::int64_t secondsSince1970);
void seed(unsigned seed);

// How many frames of the fight pass with each picture, so that it runs at its own speed whatever the pictures' rate is.
struct Pace {
    double ahead = 0; // of the clock, in frames
    int frames(double due);
};
std::int64_t today();                        // in days since 1970
std::int64_t secondsUntil(std::int64_t day); // begins
int matchFrames();                           // for this picture; one for each fixed step
}
