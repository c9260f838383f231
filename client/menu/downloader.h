#pragma once
#include "engine/callback.h"
#include <deque>
#include <string>

// The start-up downloads, one for each finished download, and calls that must wait for the next frame.
namespace Downloader {
inline constexpr const char* ver = "5.72";
inline std::deque<Callback<void()>> Queue;
inline int finished = 0; // downloads of any kind so far

void load();                             // queues the start-up downloads, once
size_t queue(Callback<void()> download); // how many wait now

// Runs f at the start of the next frame: what a "downloader_complete" handler starts must not run inside it.
std::string SafeCall(Callback<void()> f);
}
