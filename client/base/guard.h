#pragma once
#include <exception>

void logError(const char* what); // one line in the game's error log

// Runs f; an error goes to the error log and no further. Around what a screen left to be called, so that one that fails
// doesn't take the rest of the frame with it.
template <class F>
bool guarded(F&& f) {
    try {
        f();
        return true;
    } catch (const std::exception& error) {
        logError(error.what());
        return false;
    }
}
