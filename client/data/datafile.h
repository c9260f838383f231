#pragma once
#include "engine/callback.h"
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// A file that the server sends and the client reads as data, line by line. Without a line of its own it isn't one: an
// error page or an empty file that comes in its place is never read. The last good one is put back, and the server is
// asked again, at first soon and then more and more seldom.
//
//     DataFile catalogue("data/store.txt", [](auto line) { return line.starts_with("PRODUCT"); }, download_morvashop);
//
//     catalogue.load(readCatalogue);                       // in the area's `load`: what a new one leads to
//     for (const std::string_view line : catalogue.lines()) // in readCatalogue
//
// What a player owns may be nothing: where a file `mayBeEmpty`, an empty one is believed if nothing better was known,
// or when it comes again.
class DataFile {
    std::string path;
    std::optional<std::string> good;
    Callback<bool(std::string_view line)> isOwn;
    Callback<void()> ask;
    bool mayBeEmpty;
    std::string asking; // the hook set of the next question, while there is no good file

    enum State { MISSING, REFUSED, GOOD } state = MISSING;
    State read();
    void refuse();

public:
    DataFile(std::string path, Callback<bool(std::string_view line)> isOwn, Callback<void()> ask,
             bool mayBeEmpty = false);
    DataFile(const DataFile&) = delete;

    void load(Callback<void()> arrived = {}); // once, and before anything is asked for
    // As the file is now, until the next call. None while it is missing or being downloaded.
    std::vector<std::string_view> lines();
    explicit operator bool() const { return good && state != MISSING; } // there was one when they were read last
    void forget() { good.reset(); }                                     // the good one is another player's
};
