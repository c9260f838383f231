#pragma once
#include "client/data/request.h"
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

// A replay of the community.
struct ReplayServerInfo : ReplayBaseInfo {
    int id = 0;
    std::string date, description;
    int downloads = 0;
    double score = 0;            // the sum of all ratings, of 1 to 5 each
    int votes = 0, uservote = 0; // how many there are; the player's own, or 0
};
struct ReplayComment {
    std::string user, comment, date;
};
// A list of them that the server was asked for.
enum ReplayServerList { REPLAYS_BY_DATE = 1, REPLAYS_BY_RATING, REPLAYS_BY_POPULARITY, REPLAYS_BY_UPLOADER = 5 };
struct ReplayServerQuery {
    int action = REPLAYS_BY_DATE, offset = 0;
    std::string search = {}; // "0" and what was looked for, "0&tags=kick"; or an uploader's name
};

// The bar over a replay that plays: the buttons at its ends lead to others, between them it is wound and sped up.
struct ReplayHud {
    ElementRef view, prevReplay, nextReplay;
    bool hidden = false, manualHidden = false; // the latter by the player: it doesn't come by itself then
    double toggleClock = 0;                    // since when it slides; by clock_real
    bool hasCache = false;

    // What the buttons lead through: a list from the library, or else the engine's own folder.
    std::optional<ReplayList> queue;
    size_t currentQueueIndex = 0;
    int cacheMode = 0;        // that the list is played with
    bool offersFolder = true; // until the first new game

    void PlayQueue(int direction); // 1 or -1
};

namespace Replays {
inline constexpr const char *ver = "5.70", *HookNameUI = "__mvReplaysManagerUI";

void load(); // hands the menu what is built here

// The library. A scan makes it anew, a little in each frame.
inline ReplayDirectoryRef RootFolder = std::make_shared<ReplayDirectory>(ReplayDirectory{"replay", "replay"});
inline bool CacheReady = false;                     // the last scan has ended
void getReplayFiles(bool includeEventTemp = false); // also what events keep of runs that aren't finished

void showMain(); // the player's replays

// The community's, as the last successful query brought them. What it leaves out is as it was.
inline std::vector<ReplayServerInfo> ServerCache;
inline int ServerCacheTotal = 0; // that there are, on all pages
inline ReplayServerQuery ServerCacheSettings;
inline constexpr int ReplayVoteAction = 101; // of the engine's dialog box, with "ID;STARS;COMMENT"
void getServerReplays(std::optional<int> action = {}, std::optional<int> offset = {},
                      std::optional<std::string> search = {});

std::optional<ActionOutcome> readUpload(const std::string& reply); // of a replay of any kind

// Has the engine save the fight in "my replays". When it can't, the player is told, and what has the name already
// stays.
bool saveFight(const std::string& name, bool isSilent = false);
std::string savedPath(const std::string& name); // where it lies then
// The dialog that saves the fight: the script "system/replay_save".
void saveReplay();
inline std::string SaveFolder = "my replays"; // where it puts them

// Lets the player choose one of his own of that mod, over the element: "my replays/duel.rpl". Without a mod: of any.
void showCustomReplaySelection(const ElementRef& view, const std::string& mod,
                               Callback<void(const std::string& path)> choose);

inline ReplayHud GameHud;
inline ElementRef GameHudRight; // of touch devices: the speed has a place of its own
void toggleHud();               // by the player: the script "system/replay_hud"
void toggleHud(bool isShown);   // by itself
}
