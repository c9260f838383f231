#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/data/texts.h"
#include "client/events/internal.h"
#include "client/replays/replays.h"
#include "client/ui/keys.h"
#include "client/ui/lend.h"
#include "client/ui/listen.h"
#include "engine/camera.h"
#include "engine/chat.h"
#include "engine/downloads.h"
#include "engine/game.h"
#include "engine/hooks.h"
#include "engine/keyboard.h"
#include "engine/world.h"
#include <algorithm>
#include <cmath>

// A run from its preparation on: the game that it is played in, and the keys that all events share.

using namespace Tutorials;

namespace EventScripts {
namespace {

void forgetRun() {
    WIN_FRAME = unfinished;
    REPLAY_CAN_BE_SUBMITTED = TUTORIAL_SPECIAL_RP_IGNORE = false;
    STOPFRAME.reset();
    SavedEntries.clear();
}
void forgetWithEvent() {
    static std::weak_ptr<UIElement> event;
    if (event.lock() == MainView) return;
    event = MainView;
    MainView->atEnd(forgetRun);
}

void showPresence(const Preparation& p) {
    if (p.title.empty()) return;
    set_discord_rpc(std::string(p.title) + numberOf(CurrentTutorial),
                    p.isTranslated ? tr("DISCORDRPCPLAYINGSPEVENT") : "Playing SP Event");
}
bool hasSavedMoves() {
    File file = Files::Open(savedRun());
    return std::ranges::any_of(file.readAll(), [](const std::string& line) { return line.starts_with("JOINT"); });
}
}

void beginRun() {
    WIN_FRAME = unfinished;
    REPLAY_CAN_BE_SUBMITTED = false;
    STOPFRAME.reset();
    TaskMark->hide(true);
    for (const TutorialTask& task : TaskViewHolder.optional) taskOptIncomplete(task.id);
}
void finishRun(int frame) {
    WIN_FRAME = frame;
    REPLAY_CAN_BE_SUBMITTED = true;
    taskComplete();
}
bool isTaskComplete(int id) {
    return std::ranges::any_of(TaskViewHolder.optional,
                               [id](const TutorialTask& task) { return task.id == id && task.complete; });
}
std::string numberOf(std::string_view event) {
    std::string digits;
    for (const char c : event)
        if (isDigit(c)) digits += c;
    return digits;
}

namespace {
// From behind him and from the right, so that the goal lies beside him, where neither he nor a window covers it. The
// further it lies below him, the more the camera looks down.
void followPlayer(const Vector3Base& goal) {
    constexpr double back = 3.6, aside = 1.1, inSight = 0.3;
    const Vector3Base at = get_body_info(tori, BODYPARTS::STOMACH).pos;
    const double x = goal.x - at.x, y = goal.y - at.y, length = std::max(std::hypot(x, y), 0.01);
    const double drop = std::max(at.z - goal.z, 0.) / length;
    const double up = std::max(0.9, back * (drop - inSight) / (1 + drop * inSight));
    const double ahead = x / length, left = y / length;
    set_camera_pos(at.x - back * ahead + aside * left, at.y - back * left - aside * ahead, at.z + up);
    set_camera_lookat(at.x, at.y, at.z);
    set_camera_mode(CAMERA_MODE::TORI);
}
}
StepFunction introToward(const std::optional<Vector3Base>& goal) {
    return [goal](const ElementRef& view, const ReqTable& reqTable) {
        introOverlay(view, reqTable);
        set_camera_mode(CAMERA_MODE::TORI);
        add_hook("camera", StepHook, [goal] { // once his game has begun
            remove_hook("camera", StepHook);
            followPlayer(goal ? *goal : get_body_info(uke, BODYPARTS::STOMACH).pos);
        });
    };
}

void loadEventMod() {
    changeGame([] { runCmd("lm system/events/" + CurrentTutorial + ".mvm"); });
}
void rewindRun() { changeGame(rewind_replay); }
bool rewindToHere(bool alsoFromReplays) {
    const WorldState world = get_world_state();
    if (!world.replay_mode || alsoFromReplays) STOPFRAME = world.match_frame;
    if (STOPFRAME == 0) {
        STOPFRAME.reset();
        return false;
    }
    rewindRun();
    return true;
}

bool takeRunOver() {
    const bool isFinishedLater = WIN_FRAME < unfinished && get_world_state().match_frame < WIN_FRAME;
    STOPFRAME.reset();
    changeGame(edit_game);
    if (!isFinishedLater) return false;
    WIN_FRAME = unfinished;
    REPLAY_CAN_BE_SUBMITTED = false;
    TaskMark->hide(true);
    for (const TutorialTask& task : TaskViewHolder.optional)
        if (!task.complete) taskOptIncomplete(task.id); // it has failed with the finish
    return true;
}

void autosaveRun(std::string_view message) {
    const std::string now = getTimeISO(); // 2030-01-31T09:05:00
    const std::string name = CurrentTutorial + "-" + now.substr(8, 2) + "-" + now.substr(11, 2) + "-" +
                             now.substr(14, 2) + "-" + now.substr(17, 2);
    if (Replays::saveFight(name)) MVMenu::showStatusMessage(std::string(message) + " " + name);
}

void skipSteps(const ReqTable& reqTable, int count) { reqTable->skip = count - CurrentStep->skip; }

StepFunction prepareNewGame(const Preparation& preparation) {
    return [p = preparation](const ElementRef&, const ReqTable& reqTable) {
        const RequirementRef requirement = addRequirement("newgame", reqTable);
        forgetWithEvent();
        showPresence(p);
        if (!p.head.empty()) download_head(p.head);
        p.start();
        p.load();
        if (hasSavedMoves()) skipSteps(reqTable, p.resumeSkip);
        TUTORIAL_LEAVEGAME = false;
        meet(reqTable, requirement);
    };
}

void guardGame() {
    forgetWithEvent();
    TUTORIAL_SPECIAL_RP_IGNORE = true;
    add_hook("leave_game", StaticHook, [] { return TUTORIAL_LEAVEGAME; });
}

bool opensReplays(int key) { return key == 'l' && HeldWithKey.ctrl; }
bool handleCommonKey(int key) {
    const double speed = get_replay_speed().current;
    if (key == 'f')
        Replays::saveReplay();
    else if (key == ',')
        set_replay_speed(speed - 0.1);
    else if (key == '.')
        set_replay_speed(speed + 0.1);
    else
        return HeldWithKey.ctrl || HeldWithKey.alt;
    return true;
}

void ignoreKeys(const ElementRef& view) {
    lendOption(view, "hint", 0); // it names keys
    for (const char* event : {"key_down", "key_up"})
        add_hook(event, StepHook, [](int key) { return key != KEYS::ESCAPE; });
}

void endStep(const ElementRef& view, const ReqTable& reqTable) {
    inEachFrame(view, [reqTable](bool first) {
        if (!first) reqTable->ready = true;
    });
}
}
