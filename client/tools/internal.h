#pragma once
#include "client/data/texts.h"
#include "client/menu/layout.h"
#include "client/menu/window.h"
#include "client/settings/settings.h"
#include "client/tools/tools.h"
#include "client/ui/listen.h"
#include "engine/appearance.h"
#include "engine/options.h"
#include <variant>

// What the tools share with nobody else.

// ---- window.cpp

namespace Tools {
using WindowPlace = Shared<WindowRect>;
// Opens a tool's window where it was left, in place of the open one. `main` is empty again once it is closed.
void openWindow(ElementRef& main, const WindowPlace& place, ToolWindow tool, Callback<void()> closed = {});
void closeWindow(const ElementRef& main);

// Shows a list's rows anew, at the place where it stands, as far as they reach.
void scrollRowsInPlace(const ScrollableList& list, std::vector<ElementRef> rows, const Shared<double>& place);

void leaveField(UIElement& field); // the keys are the game's again
// Over the second bar.
ElementRef spawnSearchField(const ScrollableList& list, const Shared<std::string>& text, Callback<void()> search);
// A check box with its label, along the bottom of a place.
void spawnOption(const ElementRef& bar, Area place, std::string_view label, bool value,
                 Callback<void(bool value)> update);
ElementRef spawnIconButton(const ElementRef& parent, const Rect& rect, const char* icon, Callback<void()> action,
                           const ButtonColors& colors = MV_MENU_BUTTON);
// In a list: a drag that begins on it scrolls.
ElementRef spawnRowButton(const ElementRef& row, const Rect& rect, const ButtonColors& colors = MV_MENU_BUTTON);
}

// ---- playerfiles.cpp

// The player's own files are replaced whole or not at all, and never by what was made from one that couldn't be read.
namespace Tools {
std::optional<std::string> readWhole(const std::string& path); // empty without a file, nothing for one that is closed
bool replaceWhole(const std::string& path, std::string_view text);
bool append(const std::string& path, std::string_view text);
}

// ---- moves.cpp

namespace MoveMemoryInternal {
inline constexpr const char *file = "system/movememory.mm", *legacyFile = "system/data.mm";
std::vector<MemoryMove> read(std::string_view text);
std::string modName(); // of the mod that is played
}

// ---- playback.cpp

// What a fighter has done since the recording began, a turn after the other.
using MoveRecording = std::shared_ptr<MemoryMove>;

namespace MoveMemoryInternal {
void showSaveRecordingComplete(const MoveRecording& recording, Callback<void()> saved = {});
}

// ---- toolbars.cpp

namespace MoveMemoryInternal {
void showToolbar(int player, Wording text, Callback<void()> close, Callback<void()> save = {});
bool updateToolbar(int player); // writes its text anew; false when there is none
void killToolbar(int player);
}

// ---- gamerules.cpp

enum GameruleType {
    GAMERULE_BOOL,
    GAMERULE_INT,
    GAMERULE_STRING,
    GAMERULE_ENUM,
    GAMERULE_SLIDER,
    GAMERULE_CUSTOM // has fields of its own
};
enum GameruleSection {
    GAMERULES_SECTION_DEFAULT = 1,
    GAMERULES_SECTION_DQ, // from here to GRAB the first rule of a section switches the others on
    GAMERULES_SECTION_DISMEMBER,
    GAMERULES_SECTION_FRACTURE,
    GAMERULES_SECTION_GHOST,
    GAMERULES_SECTION_GRAB,
    GAMERULES_SECTION_MISC
};
struct GameruleOption {
    int value;
    std::string_view title;
};
struct GameruleSliderSettings {
    double minValue = 0, maxValue = 1;
    const char *minValueDisp = "", *maxValueDisp = "";
};
struct Gamerule {
    std::string name;
    std::string_view title; // the keys of texts, as in its options
    int type = GAMERULE_INT, section = GAMERULES_SECTION_DEFAULT;
    std::vector<std::string> depends = {}; // one of them must be set for this one to be listed
    bool dependsAll = false;               // all of them must
    bool readonly = false, hidden = false, allowNegative = false;
    bool triggerUpdate = false; // others depend on it
    std::vector<GameruleOption> options = {};
    GameruleSliderSettings slider = {};
    std::string null = "0";     // it counts as set when it is anything else
    std::string gameValue = {}; // as the engine writes it
    bool isRefinement = false;  // of its section's first one
};

// What the player has changed, by the rule's name. Fields that say what the game has in force already change nothing;
// other controls count once they were touched.
struct GameruleChange {
    std::string gameValue;
    bool isTyped = false;
};
using GameruleChanges = std::map<std::string, GameruleChange, std::less<>>;

namespace Gamerules {
using PlayerPlaces = std::array<std::array<std::string, 3>, 4>; // x, y and z of each fighter

std::vector<Gamerule> getRules(); // in the order of their sections, as they are set now
PlayerPlaces parseEngageValue(std::string_view text);
// The slider's right part covers higher speeds in larger steps.
double sliderOfGhostSpeed(double speed);
int ghostSpeedOfSlider(double position);

const std::string& valueOf(const Gamerule& rule, const GameruleChanges& changes);
bool findRuleValue(std::string_view name, const std::vector<Gamerule>& rules, const GameruleChanges& changes);
bool isListed(const Gamerule& rule, std::string_view search, const std::vector<Gamerule>& rules,
              const GameruleChanges& changes);
bool apply(const std::vector<Gamerule>& rules, const GameruleChanges& changes); // whether there was any

// ---- gameruleeditors.cpp

// The rows of the open list, and what their editors change.
struct Editors {
    ScrollableList list = {};
    double rowHeight = fingerRow(38);
    std::shared_ptr<GameruleChanges> changedValues = std::make_shared<GameruleChanges>();
    Callback<void()> rebuild = {};
    std::map<std::string, ElementRef> controls = {}; // that Tab reaches, by the rule and their place in it
    ElementRef last = {};                            // of them

    ElementRef addRow() const { return ::addRow(list.listingHolder, rowHeight); }
    void chain(const ElementRef& control, const Gamerule& rule, size_t place = 0); // after the last one
    void showGamerule(const Gamerule& rule);
};
}

// ---- atmospherefile.cpp

// How far an object of the file moves or turns in each frame: a number, or an animation's text.
using AtmosphereStep = std::variant<double, std::string>;

struct AtmosphereSpread { // of copies, to either side
    std::array<double, 4> by = {};
    double precision = 0; // steps to a unit; 0: the usual one
};
struct AtmosphereEntity3D {
    std::string name, parent, model;
    Vector3Base pos, rot, size = {1, 1, 1};
    Color color;
    int shape = CUBE;
    std::optional<int> count; // copies
    AtmosphereSpread rpos, rsize, rcolor;
    bool ignoreDepth = false, animated = false;
    int min_level = Settings::GRAPHICS_LOW, max_level = Settings::GRAPHICS_HIGH;
    std::array<AtmosphereStep, 3> rotation, movement;
};
struct Atmosphere {
    std::string shader;
    std::vector<AtmosphereEntity3D> entities;
    std::map<int, Color> shaderopts;
    std::vector<std::pair<std::string, int>> opts; // options of the game
};
namespace Atmospheres {
Atmosphere ParseFile(std::string_view text);
}

// ---- atmospheres.cpp

namespace Atmospheres {
void SetDefaultAtmo(std::string_view filename);
}

// ---- shaders.cpp

// What each of the world's shader settings is, as its editor shows it.
struct ShaderOption {
    std::string_view name;
    std::vector<const char*> names = {"R", "G", "B"}; // of the values that are shown
    bool skyreload = false, boolean = false;
    double minValue = 0, maxValue = 1;
};
inline constexpr int worldShaderOptions = ShaderOptionId::CUSTOM_COLOR_TEXT; // the others are colours of texts
namespace Atmospheres {
const std::vector<ShaderOption>& SHADER_OPTIONS(); // by their ids
std::string shaderText();                          // a shader file of what is in force

// ---- shadereditor.cpp

void ShowShaderControls();
}

// ---- scripts.cpp

// The player's own scripts, and those that start with the game.
struct ScriptDirectory;
using ScriptDirectoryRef = std::shared_ptr<ScriptDirectory>;
struct ScriptDirectory {
    std::string name, path; // the latter from data/script on
    std::vector<std::string> files;
    std::vector<ScriptDirectoryRef> contents;
    std::weak_ptr<ScriptDirectory> parent;
};
struct AutostartScript {
    std::string path, args; // the path as below data/script
};
struct ScriptRisks {
    bool fileAccess = false, otherScripts = false;
};
namespace Scripts {
inline constexpr const char* ver = "5.70";
inline std::vector<AutostartScript> AutoStart; // as the profile had them when it was last read or written

ScriptDirectoryRef getScriptFiles();
bool getAutostartScripts(); // reads the profile
const AutostartScript* findAutostartScript(std::string_view file);
// False when the profile can't be written: then nothing has changed.
bool addAutostartScript(std::string_view file, const std::string& launchArgs);
bool removeAutostartScript(std::string_view file);
ScriptRisks scan(std::string_view text); // for calls that reach beyond the game

}

// ---- flames.cpp

// The settings of a flame by their ids. One without a value gets a random one when it is shown.
using FlameSettings = std::array<std::optional<int>, FlameSettingId::NUM_FLAME_SETTINGS>;
inline constexpr int FlameSlots = 5;

struct FlameParameter {
    const char* name; // "FLAME_COLOR_R", shown as "COLOR R"
    std::optional<int> value;
    int min = 0, max = 100;
    bool toggle = false;
    std::optional<int> depends = {}; // the switch that must be on for it to count
    bool isBodyPart() const { return max == BODYPARTS::L_FOOT; }
    std::string label() const;
};
struct FlameGroup {
    std::string_view heading;
    std::vector<int> settings;
};

// What the player's fighter wears, from the moment when the tool was opened; and what is designed.
struct FlameSnapshot {
    int worn = 0; // so many slots are those of his customs
    std::array<int, FlameSlots* FlameSettingId::NUM_FLAME_SETTINGS> values = {};
    int& at(int slot, int setting) { return values[size_t(slot * FlameSettingId::NUM_FLAME_SETTINGS + setting)]; }
};
inline std::optional<FlameSnapshot> FLAMES_USER_DATA;
inline std::optional<std::array<FlameSettings, FlameSlots>> FLAMES_PARAMETERS;

namespace Flames {
const std::vector<FlameParameter>& getFlameParameters(); // by their ids
const std::vector<FlameGroup>& getFlameGroups();
bool hasDependency(int setting); // others depend on it
FlameSettings getDefaultFlame();
void fill(FlameSettings& flame); // those without a value
int getFlameCostEstimate(const FlameSettings& flame);
std::string textOf(const FlameSettings& flame); // each value with a blank behind it
std::vector<int> valuesIn(std::string_view text);

void storeCurrentFlames();  // takes the snapshot
void recoverPlayerFlames(); // and puts it back
void renewSnapshot();       // when he wears something else by now
void buildParameters();     // from it, unless they are there

// ---- flamefile.cpp

struct StoredFlame {
    int line = 0; // of the file, from 1
    std::string name, text;
    std::vector<int> values;
};
std::vector<StoredFlame> readStored();
void store(std::string name, const FlameSettings& flame);
void removeStored(const StoredFlame& flame);

// ---- flamewindow.cpp

enum { FLAMES_MODE_FORGER, FLAMES_MODE_BROWSER, FLAMES_MODE_BROWSER_STORED };
struct Window {
    ScrollableList list;
    ElementRef title, save, price;
    Shared<std::string> search = {}; // what is typed into its field
    static constexpr double rowHeight = 40;

    const std::vector<ElementRef>& rows() const { return list.listingHolder->child; }
    ElementRef addRow() const { return ::addRow(list.listingHolder, rowHeight); }
};
using WindowRef = std::shared_ptr<Window>;
inline ElementRef FLAMES_MENU_MAIN_ELEMENT;
inline int FLAMES_MENU_MODE = FLAMES_MODE_FORGER, FLAMES_CURRENT_FLAMEID = 0;
inline bool FLAMES_MENU_MINIMIZED = false;
void showMain();
void minimize();
void quit();
void toggle(); // what the script does
void showMode(const WindowRef& window, int mode);
FlameSettings& currentFlame();

// ---- flamebrowser.cpp

struct FlamePreview {
    std::string id;
    std::vector<int> settings;
    std::vector<std::pair<std::string_view, std::string>> displayInfo; // by the keys of their headings
};
struct FoundFlame {
    std::string id, name, forger, owner;
};
struct FlameSearch {
    std::string query;
    enum { NAME, FORGER, OWNER, SECTIONS };
    std::array<std::vector<FoundFlame>, SECTIONS> found;
    bool isEmpty() const;
};
FlamePreview readPreview(std::string_view reply);
FlameSearch readSearch(std::string_view reply);
void forgetFound();
void sendPreview(); // to the fighter
void spawnBrowseMenu(const WindowRef& window);
void spawnBrowseMenuStored(const WindowRef& window);
void addSearch(const WindowRef& window, const ElementRef& bar);

// ---- flameforge.cpp

void forge();
}
