#pragma once
#include "engine/callback.h"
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
class DataFile {
    std::string path, good;
    Callback<bool(std::string_view line)> isOwn;
    Callback<void()> ask;
    std::string asking; // the hook set of the next question, while there is no good file

    enum State { MISSING, REFUSED, GOOD };
    State read();
    void refuse();

public:
    DataFile(std::string path, Callback<bool(std::string_view line)> isOwn, Callback<void()> ask);
    DataFile(const DataFile&) = delete;

    void load(Callback<void()> arrived = {}); // once, and before anything is asked for
    // As the file is now, until the next call. None while it is missing or being downloaded.
    std::vector<std::string_view> lines();
    void forget(); // the good one is another player's
};
