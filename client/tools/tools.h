#pragma once
#include "client/menu/lists.h"
#include "client/menu/widgets.h"
#include "client/ui/finger.h"
#include <array>
#include <map>

// The tools that work on a running game: small windows over it, each opened and closed by its script ("system/mods").

// The mods in a folder below data/mod, and its folders.
struct ModFolder {
    std::string name;              // its path: "data/mod/dojo"
    std::vector<std::string> mods; // the files' names
    std::vector<std::shared_ptr<ModFolder>> contents;
    std::weak_ptr<ModFolder> parent;
};
using ModFolderRef = std::shared_ptr<ModFolder>;

// A list of mods in a screen of its own: folders open, and a search looks through all that are below the open one.
struct ModListOptions {
    ScrollableList list = {};
    ElementRef title = {}; // where the folder's name stands
    double rowHeight = fingerRow(36);
    ElementRef field = {};                              // whose text is searched for
    Callback<void(const std::string& mod)> choose = {}; // by the file's name
    bool byPath = false;                                // or by its path below data/mod, "/judo.mvm" for one at its top
};

namespace Mods {
inline constexpr const char* ver = "5.61";
inline const Shared<double> ListShift = 0.; // where the list is scrolled to: 0 it, when others are listed
inline bool StartNewGame = true;            // in a room, once a mod is loaded
inline ElementRef MainElement;              // the open window

ModFolderRef GetModFiles(const std::string& path = "data/mod"); // read anew, with all below it
void RefreshCurrentFolder();                                    // the same, for the folder that is open
std::string NameOf(std::string_view file);                      // "judo" of "judo.mvm"
std::string CleanFolderName(std::string_view name);             // "ClassicMods" as players read it
void SpawnMainList(const ModListOptions& options);              // of the folder that was open last

void showMain();
void Quit();
}

namespace Gamerules {
inline constexpr const char* ver = "5.61";
inline ElementRef MainElement; // the open window

void showMain();
void Quit(); // what was changed and not applied is dropped
}

// An opener: what a fighter does in each turn.
struct MemoryMove {
    using Turn = std::map<int, int>; // a joint's state by its id, and the two hands' grips
    enum { RIGHT_GRIP = 20, LEFT_GRIP };

    int id = 0; // its place in the file; 0 for one that isn't read from there
    std::string name, desc, mod;
    std::map<int, Turn> movements; // by the turns, from 1. Those that are left out change nothing
    int turns() const { return movements.empty() ? 0 : movements.rbegin()->first; }
    bool writeToFile() const; // adds it to the stored ones
};

namespace MoveMemory {
inline constexpr const char* HookName = "__mvMoveMemoryManager";

// What is stored, as it was last read.
inline std::vector<MemoryMove> Storage;
inline bool StoragePopulated = false;
bool getOpeners(); // reads it
bool isMoveStored(const MemoryMove& move);
bool deleteMove(MemoryMove move);
std::vector<MemoryMove> getSuggestedMoves(); // for the mod that is played

inline bool FirstTurn = false;             // a move begins with its own first turn, whatever turn the match is in
inline std::map<int, bool> PlaybackActive; // by the fighter
void recordMove();
void playMove(const MemoryMove& move, std::optional<int> player = {}, bool withToolbar = true);
void stopMove(int player);

inline const Shared<WindowRect> Place;      // where the window opens
inline ElementRef MainElement, MovesHolder; // it, and where it lists the moves
void showMain();
void Quit();
void reload();
void spawnOpeners(const ElementRef& holder, const std::vector<MemoryMove>& moves); // those alone

// In a tutorial players only choose moves: they neither record nor delete, nor close the window unless they may.
inline bool TutorialMode = false;
void toggleTutorialQuit(bool allowed);

// By a name, so that a later one takes the earlier one's place.
inline std::map<std::string, Callback<void()>> OnOpenedEvents, OnClosedEvents;

void Init(); // listens for its key, after those who listen already
}

// A decoration of the game's world: objects around the arena, a shader, options. One at a time.
namespace Atmospheres {
inline constexpr const char *ver = "5.62", *HookName = "__mvAtmospheresManager";
void LoadAtmo(std::string_view filename); // of data/atmospheres, or "../" and a path below data
void LoadDefaultAtmo();                   // the one that the player has chosen
void Unload();                            // and puts back what it has changed

inline ElementRef MainElement; // the open window
void showMain();
void Quit();
bool isShaderEditorOpen(); // the bar at the window's bottom
}

inline constexpr int FLAME_DIALOG_FORGE = 120; // what the dialog box asks the server for
namespace Flames {
bool isOpen();                      // the window in which they are designed and forged
std::string bodyPartName(int part); // "LEFT HAND"; empty for none
}

namespace Scripts {
void showMain(); // the scripts that the player can start
}

namespace Tools {
void load();
}
