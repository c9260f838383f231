#include "client/data/datafile.h"
#include "client/base/files.h"
#include "client/base/lines.h"
#include "client/data/downloader.h"
#include "client/ui/listen.h"
#include "engine/clock.h"
#include "engine/files.h"
#include <algorithm>

static constexpr double firstPause = 5, longestPause = 600; // seconds

DataFile::DataFile(std::string path, Callback<bool(std::string_view)> isOwn, Callback<void()> ask, bool mayBeEmpty)
    : path(std::move(path)), isOwn(std::move(isOwn)), ask(std::move(ask)), mayBeEmpty(mayBeEmpty) {}

void DataFile::load(Callback<void()> arrived) {
    read(); // what is good now must be known before something else lies in its place
    Downloader::onFile(path, [this, arrived] {
        if (read() == GOOD) arrived();
    });
}

DataFile::State DataFile::read() {
    File file = Files::Open("../" + path);
    if (!file) {
        if (!file.isDownloading()) good.reset();
        return state = MISSING;
    }
    std::string text = file.readText();
    file.close(); // another one may have to take its place
    const bool isEmpty = trimmed(text).empty(),
               isBelieved = isEmpty && mayBeEmpty && (!good || good->empty() || !asking.empty());
    if (!isBelieved && !std::ranges::any_of(linesOf(text), isOwn)) {
        refuse();
        return state = REFUSED;
    }
    good = std::move(text);
    if (!asking.empty()) remove_hooks(std::exchange(asking, {}));
    return state = GOOD;
}

void DataFile::refuse() {
    if (good) {
        File old = Files::Open("../" + path, FILES_MODE_WRITE);
        old.write(*good);
        old.close();
    } else
        delete_file(path, true);
    if (!asking.empty()) return;
    asking = ownHookSet();
    add_hook("pre_draw", asking, [this, pause = firstPause, due = clock_real() + firstPause]() mutable {
        if (clock_real() < due) return;
        pause = std::min(2 * pause, longestPause);
        due = clock_real() + pause;
        ask();
    });
}

std::vector<std::string_view> DataFile::lines() {
    read();
    return *this ? linesOf(*good) : std::vector<std::string_view>();
}
