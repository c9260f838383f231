#pragma once
#include "client/replays/replays.h"
#include "engine/replays.h"

// What the replays' files share with each other and nobody else.

namespace ReplaysInternal {
inline constexpr int ReplayVoteAction = 101, MaxFolderLevels = 4;
inline constexpr const char* CacheFile = "../replay/replaycache.dat";
// Files that the library doesn't list.
inline const std::string ServerTempName = "--onlinereplaytempfile", SaveTempName = "--localreplaytempfile",
                         EventTempPrefix = "--eventtmp";

inline std::string SelectedFolder = "replay"; // the one that is shown, or will be after the next scan
ReplayDirectoryRef findFolder(std::string_view path);

std::string belowReplays(std::string_view path); // as the engine's calls take it
std::string folderOf(std::string_view path);     // that a file or a folder lies in
std::string fileNameOf(std::string_view path);
std::string baseNameOf(std::string_view path); // without its ending

// Whether the player may call something so: it stays in its folder, and the library lists it.
bool isReplayName(std::string_view name);
bool isFolderName(std::string_view name);
std::vector<std::string> foldersIn(const std::string& path); // that the library lists

// No file takes another one's place.
ReplayError moveReplay(const std::string& from, const std::string& to);
ReplayError moveFolder(const std::string& from, const std::string& to);
// Their lines in the cache follow, and with them the tags: from where to where, or to nowhere.
using Moves = std::map<std::string, std::string, std::less<>>;
void followInCache(const Moves& moves);

bool nameSavedReplay(const std::string& path, const std::string& name); // in its file
}

// What a search has found, by what its first word was found in.
struct ReplaySearchResults {
    ReplayList name, filename, author, bouts, mod, tags, hiddentags;
};

namespace Replays {
// The new record takes the old one's place in the cache, and its name is written into the file. Without one the replay
// is forgotten. What goes wrong is told to the player.
bool updateReplayCache(const ReplayInfo& replay, const ReplayInfo* newReplay = nullptr);

ReplaySearchResults findReplays(std::string_view text, const ReplayDirectory& folder); // and below it
}
