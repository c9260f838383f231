#pragma once
#include "engine/callback.h"
#include <deque>
#include <memory>
#include <string>

// Files that the engine downloads, and calls that must wait for the next frame.
class UIElement;
namespace Downloader {
inline constexpr const char *ver = "5.72", *HookName = "__mvDownloaderManagerStatic";
inline std::deque<Callback<void()>> Queue; // the start-up downloads, one for each finished download
inline int finished = 0;                   // downloads of any kind so far

void load();                             // queues the start-up downloads, once
void next();                             // starts the first of them; each that ends starts another
void askForOwnFiles();                   // those of the player who has logged in
size_t queue(Callback<void()> download); // how many wait now

// What a file leads to whenever it arrives, named by the end of its path. An area's `load` says so for its own files:
//
//     Downloader::onFile("data/store.txt", Store::GetItems);
void onFile(std::string ending, Callback<void(const std::string& path)> arrived);

// The end of a wait for a file that has just been asked for, by a call or by the request whose reply is being read. It
// has come, or nothing is coming any more: the server doesn't have it, or the game's copy was current. With an owner
// only while that lives.
void await(std::string ending, Callback<void(bool hasCome)> done, const std::shared_ptr<UIElement>& owner = nullptr);
bool isComing(const std::string& ending); // the engine lists it
bool isOwed(const std::string& ending);   // an error page came in its place: who asks only once asks again

// Runs f at the start of the next frame: what a "downloader_complete" handler starts must not run inside it.
std::string SafeCall(Callback<void()> f);
}
