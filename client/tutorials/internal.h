#pragma once
#include "client/tools/tools.h"
#include "client/tutorials/tutorials.h"
#include "engine/game.h" // before ours, as both have a ReplaySpeed

// What the area's files share with nobody else.

namespace TutorialsInternal {
// run.cpp
inline bool RequireCloseMenu = false; // the run began right after a registration, and ends so
inline ElementRef QuitOverlay;        // the question whether to leave
void stay();                          // the player's answer

// stepfile.cpp
std::optional<int> jointOf(std::string_view name);

// run.cpp
void takeGame(Callback<void()> begin); // for a run, before anything of it stands
void removeStepHooks();

// requirements.cpp
bool CheckRequirements(const ReqTable& reqTable, std::string_view except = {});
inline Callback<void()> EnterFrameCheck;
void pressButton();   // the Continue button, if it is active
void releaseButton(); // the step that waits for it is over

// actions.cpp
inline constexpr double ReplaySpeed = 1;
inline bool ReplayCache = false; // the replay is kept frame by frame, and plays at that speed
void startNewGame(const std::string& mod);
void loadReplay(const std::string& replay, int cache);
void loadPlayers(const std::map<int, std::string>& players);
void moveJoints(const std::map<int, std::vector<TutorialMove>>& moves);
void editGame();
std::string accountOf(const std::string& name); // of the player, or of the teacher

// input.cpp
struct UnignoredKey {
    int key;
    std::optional<int> scancode = {};
};
inline std::vector<int> UnignoredJoints; // one may stand there more than once
void lockInput(const TutorialStep& step);
void unlockInput(const TutorialStep& step);
void HandleMobileOption(const std::vector<std::string_view>& names, bool isShown); // "grip" is the touch button for it
int HandleKeyPress(int key, int scancode);
int HandleJointSelect(int player, int joint);
int HandleBodySelect(int player, int body);

// overlay.cpp
inline ElementRef TaskWindowBody, TaskView, HintView, MessageViewHolder, MessageViewName, MessageViewNameBG,
    MessageViewBG, MessageHeadViewport;
double taskWindowX(bool shown);
double messageWindowX(bool shown);
void addPulse(const ElementRef& button, bool always = false);

// windows.cpp
void fitHint(); // to the area's new size
void fitTasks();
// Within a second, to a place that may move meanwhile; `meanwhile` is told how long it has been on its way.
ElementRef slideTo(const ElementRef& element, Callback<double()> x, std::optional<double> y,
                   Callback<void(double seconds)> meanwhile = {});

// messagewindow.cpp
inline bool doSkip = true;                               // the message is to be shown whole, or is
inline constexpr Color ofNobody{0.852, 0.852, 0.852, 1}; // the window's colour while nobody speaks
inline std::string lastAuthor;                           // whose head is shown
void fitMessage();

// progress.cpp
std::optional<int> lessonNumber();    // of the one that runs; events have none
bool UpdateConfig(bool next = false); // false when there is nothing to keep, or it can't be kept
struct TutorialInfo {
    int id;
    std::string title, subtitle;
};
std::vector<TutorialInfo> getAllTutorials();

// keycaps.cpp: what the lessons' step functions share
bool isKey(int key, int scancode, char wanted); // also by its place on the keyboard
ElementRef addKeyCap(const ElementRef& parent, const Rect& rect, std::string_view label);
void light(const ElementRef& cap, bool on);
struct KeyWait {
    char key;
    std::string type = "keypress";
    std::optional<Point> cap = {}; // where it is shown, and must have lit up before it counts
    bool overJoint = false;        // counts only while the pointer is over one
};
void waitForKey(const ElementRef& view, const ReqTable& reqTable, const KeyWait& wait);
void waitForJointChange(const ElementRef& view, const ReqTable& reqTable, const std::string& type); // of tori's
inline double fadeStep() { return 0.04 * UIElement::frames; }

Point keyCapPlace(char key);
bool isModifierHeld(); // Shift, Ctrl or Alt

// touchsteps.cpp: with a finger on the touch HUD's buttons, in place of keys
void addRing(const ElementRef& view, const ElementRef& holder); // it shows which
// Takes the touches of a button, or only learns of them.
ElementRef coverButton(const ElementRef& view, const ElementRef& holder, Callback<void()> tapped,
                       bool isClickThrough = false);
void waitForHoldAll(const ElementRef& view, const ReqTable& reqTable);
void waitForReady(const ElementRef& view, const ReqTable& reqTable);

// challenge.cpp
inline int GAME_COUNT = 0; // fights that have ended since the game was started
// Runs once when the step's game is over. The next one then begins without asking whether to leave the lesson.
void awaitGameEnd(const ElementRef& view, Callback<void()> ended);

// The step functions of each lesson.
StepFunctions firstSteps();
StepFunctions punching();
StepFunctions kicking();
StepFunctions challenge();
StepFunctions comeback();
}
