#pragma once
#include "client/tutorials/tutorials.h"

// What a run of an event is put together from. Each kind of event has a file that does so, and a table of its events.

namespace EventScripts {

// ---- run.cpp: what the steps of a run share. All of it goes with the event.

inline constexpr int unfinished = 100000;
inline int WIN_FRAME = unfinished;           // the match frame at which the run met its goal
inline bool REPLAY_CAN_BE_SUBMITTED = false; // it has met it
inline std::optional<int> STOPFRAME;         // where a replay of the run becomes the player's again

inline std::vector<std::string> SavedEntries; // replays of this run, by name: they may be saved again

void beginRun();                        // not finished, from the first frame on
void finishRun(int frame);              // ticks the main task; optional ones that aren't done have failed
bool isTaskComplete(int id);            // an optional one
std::string numberOf(std::string_view); // all digits of an event's name: "2" of "easterfest2"

// The event's own mod, as a new game, and the run from its start.
void loadEventMod();
void rewindRun();
// The key for that: it comes back to the frame at which it was pressed. False at the very start.
bool rewindToHere(bool alsoFromReplays = false);

// The player goes on from here. True when the run was finished only later on: then it isn't any more.
bool takeRunOver();

// Keeps a finished run that is about to go, and tells the player under which name.
void autosaveRun(std::string_view message);

// The fade that an event begins with. Under it the camera goes behind the player, with the way to his goal before him,
// or to Uke; from there on it follows him alone.
StepFunction introToward(const std::optional<Vector3Base>& goal = {});

struct Preparation {
    std::string_view title = {};       // of the game that friends see; the event's number follows
    bool isTranslated = true;          // what they read below it
    std::string_view head = {};        // whose head the mod shows
    int resumeSkip = 5;                // steps to leave out when a run that was saved goes on
    Callback<void()> start = beginRun; // of an unfinished run
    Callback<void()> load = loadEventMod;
};
StepFunction prepareNewGame(const Preparation& preparation);
void skipSteps(const ReqTable& reqTable, int count); // after this one, in place of what the step file says

// The steps of a main step's life. The event hears keys before the game does, and lets it be left only by the player.
void guardGame();
bool opensReplays(int key);
bool handleCommonKey(int key);           // saving and the replay's speed; with Ctrl or Alt no key is the game's
void ignoreKeys(const ElementRef& view); // all but Escape, until the step is over: whatever stands there stays
// Ends the step from the next frame on, whatever it waits for.
void endStep(const ElementRef& view, const ReqTable& reqTable);

// ---- turns.cpp: tori's turns, as a replay's file has them

struct Turn {
    int frame = 0;
    std::map<int, int> moves = {}, grip = {}; // joints' states, and hands by their body part
    bool operator==(const Turn&) const = default;
};
using Turns = std::vector<Turn>;
// A hand's 0 leaves it as it is, or opens it; or hands don't count.
enum class Grips { CHANGES, STATES, NONE };
Turns readTurns(const std::vector<std::string>& lines, Grips grips = Grips::CHANGES);

std::string savedRun(const std::string& event = Tutorials::CurrentTutorial); // that was left and is to go on: its file
std::optional<Turns> turnsOf(const std::string& path, Grips grips = Grips::CHANGES);

// Plays them from the start of a new game on. When the last turn is set the player goes on from there, or in the next
// step. Another playback takes this one's place, and it ends with the view.
struct TurnPlayback {
    Turns turns = {};
    ReqTable step = {}; // that is over with it
    Callback<void()> meanwhile = {};
};
void playTurns(const ElementRef& view, const TurnPlayback& playback);
void stopTurns();
bool isPlayingTurns();

// ---- overlays.cpp

// The white that a step fades in from, or out to. The latter stays until the next fade.
void introOverlay(const ElementRef& view, const ReqTable& reqTable);
void outroOverlay(const ElementRef& view, const ReqTable& reqTable);

// Slides the task window out of the way, by itself after those seconds. There is one for each run.
void spawnTaskToggle(std::optional<double> foldsAfter = {});

// A mark that points to the right at 0 degrees.
void drawTriangle(const UIElement& in, double radius, double angle);

// The game's rules, which "g" shows.
enum class RulesKey { TOGGLES, HOLDS, TOGGLES_WITH_CTRL };
class RulesWindow {
    struct State {
        ElementRef overlay;
    };
    RulesKey key;
    std::shared_ptr<State> state;

public:
    RulesWindow(const ElementRef& view, RulesKey key);
    bool pressKey(int key) const; // whether it was for the window
    bool releaseKey(int key) const;
};

// Lets the player go on from one of his own replays of that mod.
void spawnReplayButton(const ElementRef& view, Callback<void()> choose);
double replayButtonLeft();

// The quickest players. Whether the player has it unfolded is kept where the caller says; until he chooses, it is so
// where there is room.
void spawnToplist(const ElementRef& view, std::optional<bool>& isUnfolded);

// ---- entry.cpp: a finished run for the event's organisers

struct SubmitSize {
    double widthPart = 1 / 3., widest = 350, height = 70, heightPart = 0;
    double rounded = 0;
};
inline constexpr SubmitSize wideSubmit = {0.6, 1e9, 0, 1 / 12.};
// Shown while the run can be submitted. Call it in each frame.
class SubmitButton {
    SubmitSize size;
    int skip;
    ElementRef button;

public:
    explicit SubmitButton(const SubmitSize& size = {}, int skip = 0) : size(size), skip(skip) {}
    void update(const ElementRef& view, const ReqTable& reqTable);
};

struct Entry {
    std::string_view description = {};         // what the replay is called beside its name
    std::string tag = {};                      // the event's name
    std::optional<size_t> longest = 35;        // bytes of a name
    Callback<std::optional<int>()> score = {}; // the replay's last line tells it
};
std::string entryName(std::string_view typed, std::optional<size_t> longest); // as it is saved

// Asks for a name and saves the run. Without a usable name, or a file, the player is told why, and has given up.
struct EntryQuestion {
    std::string title, subtitle = {};
    Callback<void(const std::string& name)> saved = {};
    Callback<void()> givenUp = {};
};
void saveEntry(const Entry& entry, const EntryQuestion& question);

struct EntryUpload {
    Callback<void(const std::string& reply)> accepted = {};
    Callback<void()> again = {}, givenUp = {};
};
void uploadEntry(const Entry& entry, const std::string& name, const EntryUpload& upload);

// Both as a step of its own. It goes on after an upload, and otherwise back as the step file says.
struct UploadStep {
    Entry entry = {};
    int prizeSkip = 0;      // steps to leave out when no prize was delivered
    bool marksTask = false; // the run is finished only now
};
StepFunction uploadEventEntry(const UploadStep& step);
}
