#pragma once
#include "client/menu/lists.h"
#include "client/menu/widgets.h"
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
    double rowHeight = 36;
    ElementRef field = {};                              // whose text is searched for
    Callback<void(const std::string& mod)> choose = {}; // by the file's name
    bool byPath = false;                                // or by its path below data/mod, "/judo.mvm" for one at its top
    bool inWindow = false;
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

namespace Tools {
void load();
}
