#pragma once
#include "client/menu/layout.h"
#include "client/ui/element3d.h"
#include <map>

// Lessons and events over a running game. Each is a step file: its steps set the game up, tell the player something and
// wait until he has done what they ask for. A step that needs more names a step function.

struct TutorialTask { // a row under the task window
    int id = 0;
    std::string text = {}; // its key
    bool complete = false, failed = false;
    ElementRef element = {}, mark = {}, markFail = {}, textView = {};
};
struct TutorialMove {
    int joint = 0, state = 0;
};
struct TutorialMoveRequirement : TutorialMove {
    bool opt = false;
    int optTask = 0;
};
struct TutorialOption {
    std::string name;
    int value = 0;
};

// What must happen before a step is over. Optional ones never hold it back; when all of them were reached, the step
// after it is left out.
struct TutorialStepRequirement {
    std::string type;
    bool ready = false, optional = false, optReady = false;
};
using RequirementRef = std::shared_ptr<TutorialStepRequirement>;
struct TutorialStepRequirements {
    std::vector<RequirementRef> records = {};
    bool ready = false; // the step is over
    int skip = 0;       // steps to leave out then, beside the step's own
};
// Whoever holds the list of a step that is over may complete it: nobody reads it any more.
using ReqTable = std::shared_ptr<TutorialStepRequirements>;

// The functions of a file are made afresh for each step that names one: what they share lasts for that step.
using StepFunction = Callback<void(const ElementRef& viewElement, const ReqTable& reqTable)>;
using StepFunctions = std::map<std::string, StepFunction, std::less<>>;

// A step as its file has it. Step functions may change it, and find it so when it runs again.
struct TutorialStep {
    int id = 0, skip = 0;
    std::optional<int> fallback = {}; // steps to go back instead of on
    bool fallbackrequirement = false; // only the fail frame leads back
    bool isLoaded = false;            // all of it stands

    bool newgame = false, editgame = false;
    std::string mod = {};
    std::optional<std::string> replay = {};
    int cached = 0;
    std::map<int, std::string> loadplayers = {};
    std::optional<int> playframes = {}, failframe = {}, proceedframe = {};
    std::map<int, std::vector<TutorialMove>> moveplayer = {};
    std::optional<int> ghostmode = {}, playerlock = {}, cameramode = {}, playsound = {};
    bool enablecamera = false, disablecamera = false;
    std::vector<TutorialOption> opts = {};
    std::string atmo = {}, shader = {};

    std::optional<int> damage = {}, damageopt = {};
    std::string dismember = {}, fracture = {};
    std::optional<double> delay = {};
    bool victory = false, waitbtn = false;
    std::vector<TutorialMoveRequirement> movejoint = {};

    bool showsaymessage = false, hidesaymessage = false, showhintmessage = false, hidehintmessage = false,
         showtaskmessage = false, hidetaskmessage = false, showwaitbtn = false, hidewaitbtn = false;
    bool introOverlay = false, outroOverlay = false, progressstep = false;
    std::string message = {}, messageby = {}, task = {}; // the first and the last are keys
    std::vector<TutorialTask> taskoptional = {}, taskadditional = {};
    bool marktaskcomplete = false;
    std::optional<int> taskoptcomplete = {};

    bool jointlock = false, jointunlock = false, keyboardlock = false, keyboardunlock = false, shiftunlock = false;
    std::optional<std::string> keystounlock = {}; // each character is a key; without it all are unlocked

    std::string customfunc = {};
    Callback<StepFunctions()> customfuncfile = {};
};
using TutorialStepRef = std::shared_ptr<TutorialStep>;
using TutorialSteps = std::vector<TutorialStepRef>;

inline bool TUTORIAL_LEAVEGAME = false; // leaving the game is the client's own doing: the player isn't asked
inline bool TUTORIALJOINTLOCK = false, TUTORIALKEYBOARDLOCK = false;
inline bool TUTORIAL_SPECIAL_RP_IGNORE = false; // the replay's keys R and P work during a run

struct TutorialsTaskView { // the task window
    ElementRef view;
    std::vector<TutorialTask> optional, extra;
};
struct TutorialContinueButton {
    ElementRef button;
    RequirementRef req = {}; // while it is active
    ReqTable reqTable = {};
};

// The practice of comebacks, which players can also start by itself.
struct ComebackSettings {
    double matchframes = 2000, turnframes = 30, gravity = -30, numplayers = 2;
    bool operator==(const ComebackSettings&) const = default;
};
inline ComebackSettings COMEBACK_SETTINGS;
inline int COMEBACK_SCORE = 0;                                // how often Uke was moved away
inline double COMEBACK_LAST_SCORE = 0, COMEBACK_DISPLACE = 2; // how far he is moved

namespace Comeback {
void start(const std::string& mod); // a game with the settings
void setStartPose();                // uke's
void reset();                       // nobody has scored yet
void follow(int first);             // in each frame: moves uke away when tori has scored, from that match frame on

inline constexpr double endless = 500000; // frames of a match that nobody waits for the end of
struct Choice {
    double value;
    std::string label;
};
struct Setting {
    std::string name; // of the rule
    double ComebackSettings::*field;
    std::vector<Choice> choices;
};
std::vector<Setting> settings(const std::string& endless); // the word for a match without an end
}

struct MemoryMove;

namespace Tutorials {
inline constexpr const char* ver = "5.70";
inline constexpr int Globalid = MV_TUTORIAL_MODERN_GLOBALID;
inline constexpr const char *HookName = "__mvTutorialsManager",
                            *StepHook = "__mvTutorialsCustom", // of step functions, until the step is complete
                                *StaticHook = "__mvTutorialsCustomStatic"; // until the run ends

void load();

// ---- Runs

void runTutorial(const std::string& id, const std::string& path = {}, bool postTutorial = false);
void runTutorialBase(const TutorialSteps& steps, bool postTutorial = false);
void quit();                 // puts the game right again and opens the menu
inline bool isAtEnd = false; // the end screen is shown: there is nothing to lose
void showTutorialEnd(std::vector<MenuSectionButton> buttons = {});
void beginnerConnect(); // ends the run in a room of beginners

inline std::string CurrentTutorial;          // a lesson's number or an event's name
inline TutorialStepRef CurrentStep;          // nothing outside a run
inline int TotalSteps = 0, ProgressStep = 0; // of the strip at the bottom
inline std::map<std::string, std::string, std::less<>> LocalizedMessages;
const std::string* getMessage(std::string_view key); // nothing for a key without a text
std::string getText(std::string_view key);           // an empty text for one

// Moves by their turns: the states of all joints in their order, and the right and the left hand's grip.
MemoryMove makeMove(std::string name, std::string desc, std::string mod, const std::vector<std::string_view>& turns);
std::vector<MemoryMove> ukeMoves(); // that he fights with in aikido

// Files of step functions, by their path below data/script: "events/race". They are compiled in; none is ever read from
// the disk. An area's `load` hands in its own.
inline std::map<std::string, Callback<StepFunctions()>, std::less<>> FunctionFiles;

TutorialSteps loadTutorial(const std::string& id, const std::string& path = {}); // none when the file is missing
bool getLocalization(const std::string& id, std::string language = {}, const std::string& path = {});

struct Progress {
    int next = 1, last = 1;
};
Progress getConfig();

inline constexpr int afterwards = 97; // frames for which the end of a fight is shown, before the next one may begin

// Starts, rewinds or edits a game without asking the player whether he wants to leave the one that runs.
template <class F>
void changeGame(F&& f) {
    TUTORIAL_LEAVEGAME = true;
    f();
    TUTORIAL_LEAVEGAME = false;
}

// ---- Requirements

void runSteps(const TutorialSteps& steps, int currentStep = 1);
RequirementRef addRequirement(const std::string& type, const ReqTable& reqTable);
bool checkRequirements(const ReqTable& reqTable);
void meet(const ReqTable& reqTable, const RequirementRef& requirement); // it has happened

void reqButton(const ReqTable& reqTable);
void reqDelay(const ElementRef& view, const ReqTable& reqTable, double seconds);
void reqDamage(const ElementRef& view, const ReqTable& reqTable, double damage, bool optional = false);
void reqDismember(const ElementRef& view, const ReqTable& reqTable, const std::string& joint);
void reqFracture(const ElementRef& view, const ReqTable& reqTable, const std::string& joint);
void reqVictory(const ElementRef& view, const ReqTable& reqTable);
void reqJointMove(const ElementRef& view, const ReqTable& reqTable, const TutorialMoveRequirement& move);
void playFrames(const ElementRef& view, const ReqTable& reqTable, int frames);
void setGhostMode(int mode);

// ---- What stands over the game. The elements live from the start of a run to its end.

void loadOverlay();
inline ElementRef MainView;     // all of it
inline Element3DRef MainView3D; // the marks in the world; those of a step go with it
inline ElementRef StepOverlay;  // the last white fade
inline TutorialsTaskView TaskViewHolder;
inline ElementRef TaskMark; // of the main task
inline TutorialContinueButton ContinueButton;
inline ElementRef HintMessageView, MessageView;

// What moves or fades adds a requirement that is met when it has come to its end.
void showOverlay(const ElementRef& view, const ReqTable& reqTable, bool out = false, double speed = 2);
void showWaitButton(bool hide = false);
void showTask(const ReqTable& reqTable, const std::string* message);
void showHint(const ReqTable& reqTable, const std::string* message);
void showMessage(const ElementRef& view, const ReqTable& reqTable, const std::string* message, const std::string& by);
void setMessageViewportOpacity(double alpha);                            // of the speaker's head
void setStepMessage(const std::string& key, const std::string& by = {}); // for when the step runs again
void showHintWindow(const ReqTable& reqTable, bool hide = false);
void showMessageWindow(const ReqTable& reqTable, bool hide = false);
void showTaskWindow(const ReqTable& reqTable, bool hide = false, bool keepTasks = false);

void addOptionalTask(const TutorialTask& task, const std::string* text);
void addAdditionalTask(const TutorialTask& task, const std::string* text);
void taskComplete(bool noOptFail = false);
void taskOptComplete(int id, bool noSound = false);
void taskOptIncomplete(int id);
void taskOptFail(int id);

void quitPopup(); // the question whether to leave comes or goes
// Another question in its place, until the run ends. `leave` leads to where the player wants to go.
void setQuitPopupOverride(Callback<ElementRef(Callback<void()> leave)> popup);

// ---- The menu

std::vector<MenuSectionButton> getMainMenuButtons();
void showAllTutorials(int featured);
}

// Events run on the same runner.
namespace EventsOnline {
using namespace Tutorials;
void playEvent(const std::string& eventName);
bool checkFiles(const std::string& eventName, bool requireMod = false); // whether all that it needs is there
}
