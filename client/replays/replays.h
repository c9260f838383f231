#pragma once
#include "client/menu/menu.h"

// Replays: the player's own in their folders, those of the community, the dialog that saves a fight, and the bar over a
// replay that plays.
//
// They lie in the game's folder "replay". Here folders and files have their path from the game's folder on, "replay/my
// replays/duel.rpl"; the engine's calls leave "replay/" out.

struct ReplayBaseInfo {
    std::string name = {}, author = {};
    std::string tags = {}; // with blanks between them
};

// A replay of the player's. Its header says all but the tags and whether it was uploaded: those are kept in a cache,
// with the rest, so that no file has to be opened twice.
struct ReplayInfo : ReplayBaseInfo {
    std::string filename;
    std::string mod = "classic";    // or a file, "aikido.mvm"
    std::vector<std::string> bouts; // who fought
    std::string hiddentags;         // that follow from the fight
    bool uploaded = false;

    explicit ReplayInfo(std::string path = {}) : ReplayBaseInfo{path, "autosave"}, filename(std::move(path)) {}
    static ReplayInfo FromReplay(const std::string& path);
    bool readHeader(); // of its file; false when that can't be read
    static std::optional<ReplayInfo> FromString(std::string_view cacheLine);
    std::string ToString() const;
    std::optional<std::string> UpdateFile() const; // writes the name into the file; gives what went wrong
};
using ReplayRef = std::shared_ptr<ReplayInfo>;
using ReplayList = std::vector<ReplayRef>;

struct ReplayDirectory;
using ReplayDirectoryRef = std::shared_ptr<ReplayDirectory>;
struct ReplayDirectory {
    std::string name, fullname;
    std::weak_ptr<ReplayDirectory> parent = {}; // none of the root's
    ReplayList replays = {};
    std::vector<ReplayDirectoryRef> folders = {};
};

namespace Replays {
inline constexpr const char *ver = "5.70", *HookNameUI = "__mvReplaysManagerUI";

void load(); // hands the menu what is built here

// The library. A scan makes it anew, a little in each frame.
inline ReplayDirectoryRef RootFolder = std::make_shared<ReplayDirectory>(ReplayDirectory{"replay", "replay"});
inline bool CacheReady = false;                     // the last scan has ended
void getReplayFiles(bool includeEventTemp = false); // also what events keep of runs that aren't finished
}
