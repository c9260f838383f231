#pragma once
#include <cstdint>

// Time and chance come from the engine, so that a run can be repeated.

double clock_real();       // seconds since the game started, whether the fight runs or not
std::int64_t clock_date(); // seconds since 1 January 1970, UTC
double random_number();    // 0 or more, below 1
