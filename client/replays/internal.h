#pragma once
#include "client/menu/layout.h"
#include "client/menu/wait.h"
#include "client/replays/replays.h"
#include "engine/replays.h"

// What the replays' files share with each other and nobody else.

namespace ReplaysInternal {
inline constexpr int MaxFolderLevels = 4;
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
std::string freePath(const std::string& path); // or with a number, if a file has it or will have it
ReplayError moveReplay(const std::string& from, const std::string& to);
ReplayError moveFolder(const std::string& from, const std::string& to);
// The cache's lines follow, and with them the tags: of files and folders, from where to where, or to nowhere.
using Moves = std::map<std::string, std::string, std::less<>>;
void followInCache(const Moves& moves);

bool nameSavedReplay(const std::string& path, const std::string& name); // in its file

// Places things of one height side by side in an element, and in further rows below. Nothing is placed any more once
// there is no room.
class Flow {
    UIElementSize room;
    double height, gap;
    Point next = {};

public:
    Flow(const UIElementSize& room, double height, double gap) : room(room), height(height), gap(gap) {}
    std::optional<Rect> place(double width);
};

// All folders that a replay can lie in.
struct FolderChoice {
    Callback<void(const std::string& path)> choose = {};
    std::string chosen = {};
    bool withRoot = false; // paths begin with "replay" then, and without it below
};
std::vector<DropdownElement> getReplayFoldersDropdownOptions(const FolderChoice& choice);

// What is chosen in the list of the player's replays.
struct Selection {
    ReplayRef replay;
    ReplayList list; // that it was chosen from
    size_t idx = 0;
    DoubleClick<ReplayRef> isDouble = {};
    Marked row;
};
inline Selection SelectedReplay;

// Fetches the mod if it isn't there, opens the replay and closes the menu.
std::string modName(const std::string& mod); // without the file's ending
bool hasMod(const std::string& mod);         // or nobody could fetch it
void openReplay(const Wait& wait, const std::string& path, const std::string& mod,
                Callback<void(int cache)> opened = {});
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
void playReplay(const ReplayInfo& replay, const ReplayList& queue, size_t index);

// The screen of the player's replays.
inline std::string MV_MENU_REPLAYS_SEARCH;  // what was looked for last, if that is what is shown
inline bool MV_MENU_REPLAYS_ONLINE = false; // the community's replays were shown last
std::vector<MenuNavButton> getNavigationButtons(bool isOnline = false);
void showReplayInfo(const ElementRef& panel, const ReplayList& list, size_t index);
void ResetCache(); // reads all replays anew

// What its buttons open.
void showReplayManageWindow(const ReplayRef& replay);
void showEditFolderWindow();
void showNewFolderWindow();
void showTagsModify(const ReplayRef& replay);
void showUploadWindow(const ReplayRef& replay);

// The screen of the community's replays.
void ParseServerReplaysData(std::string_view reply);
std::vector<ReplayComment> ParseReplayComments(std::string_view reply);
std::vector<std::string> GetPopularTags();
void showServerReplays();
void showSearchWindow();
void showReplayRating(const ElementRef& element, const ReplayServerInfo& replay, bool withOwn = false); // five stars
void showReplayVoteWindow(const ReplayServerInfo& replay);
void showReplayComments(const ReplayServerInfo& replay);

// The bar over a replay.
void loadHud();
void spawnReplayAdvancedGui(); // its content anew
void spawnReplayProgressSlider(const ElementRef& view);
void spawnReplaySpeedSlider(const ElementRef& view);
}

// Sliders for speeds are finer where it matters: what their values stand for, from -1 to 2.
namespace ReplaysInternal {
double getSpeedFromSliderValue(double value);
double getSliderValueFromSpeed(double speed);
std::optional<double> nextSpeed(double speed, int direction); // by a button; nothing at the ends

struct SliderMarks {
    std::vector<std::pair<double, double>> lines; // where, as a part of the groove, and how long
    double brightFrom = 0, brightTo = 0;
};
void markSlider(const UISlider& slider, const SliderMarks& marks);
void followReplayCache(const SliderRef& slider); // takes input only while the replay is held frame by frame
bool isHeld(const UISlider& slider);             // by the pointer
}
