#pragma once
#include "standin/launch.h"
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The game's folder, as a run sees it: the shipped files, and over them what the player's runs have written. Paths are
// those of the client, below the game's folder, with "/"; one that would leave the folder names nothing.
namespace folder {
// Lays the shipped files into launch.home: as links, so that it costs next to nothing. What the player has changed or
// deleted stays so. Two folders stay out: game/service is the service's, and game/sample holds what a player may have
// gathered, replays and the like, which journeys begin without. Gives why the game can't begin there.
std::error_code lay();

std::string nameOf(std::string_view path); // as it is kept: a player's customs lie under his name in lower case
std::optional<std::filesystem::path> find(std::string_view path);   // where it lies, whether or not it exists
std::optional<std::filesystem::path> picked(std::string_view file); // by the player, or dropped: it may lie anywhere
std::optional<std::string> contentOf(const std::filesystem::path& file); // wherever it lies
std::optional<std::string> read(std::string_view path);
bool write(std::string_view path, std::string_view content); // with its folders; never through to the shipped file
bool remove(std::string_view path);
std::vector<std::string> list(std::string_view path); // the names in a folder, in order
// Makes a file the player's own before it is changed. False when it can't be, and then it is as it was.
bool own(const std::filesystem::path& file, bool keepContent);
// Gives back whether something of the player's is kept. He is told when it isn't: once, until something is again.
bool tell(bool isKept, std::string_view path);

// Tells whether a file is another one than when it was last asked about. It looks no more than once a second.
class Watch {
    double looked = -1;
    std::optional<std::filesystem::file_time_type> written; // nothing while there is no such file

public:
    bool hasChanged(std::string_view path);
};
}

// One line for whoever runs the game, on standard error and in the game's stderr.txt.
void log_line(std::string_view text);
