#include "client/events/opener.h"
#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/base/outside.h"
#include "client/data/downloader.h"
#include "client/data/request.h"
#include "client/data/texts.h"
#include "client/menu/menu.h"
#include "client/menu/window.h"
#include "client/replays/replays.h"
#include "client/ui/keys.h"
#include "engine/camera.h"
#include "engine/downloads.h"
#include "engine/game.h"
#include "engine/hooks.h"
#include "engine/keyboard.h"
#include "engine/network.h"
#include "engine/window.h"
#include <algorithm>

// An opener challenge from its first step to its entry.

using namespace Tutorials;

namespace EventScripts {
namespace {

// ---- The opener

std::string openerFile() { return "replay/system/events/" + CurrentTutorial + ".rpl"; }
Turns openerTurns() { return turnsOf("../" + openerFile()).value_or(Turns()); }

void fetchOpener(const ElementRef& view, const Callback<void()>& ready) {
    auto box =
        addPart(view, centred(view, 0.6 * view->size.w, 0.5 * view->size.h),
                {.bgColor = MV_MENU_DEFAULT_BG_COLOR, .shapeType = ROUNDED, .rounded = 5, .uiColor = UICOLORWHITE});
    MVMenu::displayLoadingMark(box, tr("EVENTSFETCHINGOPENER"));
    const auto refuse = [=] {
        box->kill();
        const ElementRef window = MVMenu::showConfirmationWindow(
            tr("EVENTSNOOPENER"), [=] { fetchOpener(view, ready); }, {.cancelAction = quit});
        MainView->atEnd([window] { window->kill(); });
    };
    const auto take = [=](bool) {
        if (openerTurns().empty()) return refuse();
        box->kill();
        ready();
    };
    Request::send(
        {.call = [event = CurrentTutorial] { download_server_file("get_event_replay" + param("name", event), 0); },
         .name = "openerChallenge",
         .owner = box,
         .success = [=] { Downloader::await(openerFile(), take, box); },
         .refused = [=] { take(false); }, // the last one may be there
         .failure = refuse});
}

void fetchHead(std::string_view account) {
    if (!Files::Exists("../custom/" + std::string(account) + "/head.tga")) download_head(account);
}

// From where the player takes over, his own turns follow. The first of them has what the opener set there.
Turns joined(Turns turns, const Turns& own, int stopFrame) {
    const auto next = std::ranges::find_if(own, [=](const Turn& turn) { return turn.frame >= stopFrame; });
    const int end = next == own.end() ? stopFrame + 1 : stopFrame;
    std::erase_if(turns, [=](const Turn& turn) { return turn.frame >= end; });
    turns.insert(turns.end(), next, own.end());
    if (next == own.end()) turns.push_back({stopFrame});
    return turns;
}

// ---- The state of one step. Its hooks and callbacks hold it.

class OpenerRun : public std::enable_shared_from_this<OpenerRun> {
    const Opener& opener;
    ElementRef view;
    ReqTable reqTable;
    SubmitButton submit;
    Element3DRef floor;
    int lastTested = 0;

public:
    explicit OpenerRun(const Opener& opener) : opener(opener), submit(opener.submit) {}
    void checkOpenerReplay(const ElementRef& stepView, const ReqTable& stepTable) const;
    void loadExistingReplay(const ElementRef& stepView, const ReqTable& stepTable, bool isResumed);
    void eventMain(const ElementRef& stepView, const ReqTable& stepTable);
    void setModSettings() const;
    static void begin();

private:
    void prepare(const ElementRef& stepView, const ReqTable& stepTable, bool withControls);
    void showUke() const;
    void addFloor();
    void watch(bool withControls);
    void test(const WorldState& world);

    void play(const std::string& ownReplay = {}, const ReqTable& step = {});
    int releaseKey(const RulesWindow& rules, int key);
    int pressKey(const RulesWindow& rules, int key);
    void edit() const;
    void rewind(const WorldState& world) const;
    void restart();
    void chooseReplay();
};

// ---- What the player sees

void OpenerRun::showUke() const {
    setGhostMode(GhostMode::GHOST_BOTH);
    auto score = view->addChild({.uiColor = UICOLORTORI});
    MVMenu::keepPlaced(score,
                       [](const Area& view) { return Area(view, std::max(SAFE_X, 5.), get_window_safe_size().y + 2); });
    score->addCustomDisplay(
        true, [score = score.get()] { score->uiText(num(injuryOfUke()), {.font = FONTS::BIG, .align = RIGHT}); });
}
void OpenerRun::addFloor() {
    floor = MainView3D->addChild({.size = {100, 100, 0.7}, .shapeType = CUBE, .bgColor = {1, 0, 0, 0.5}});
    floor->hide();
}

// ---- The course of a run

// Additional tasks come down over the optional ones: they belong below them.
void arrangeTasks() {
    if (TaskViewHolder.optional.empty()) return;
    double y = TaskViewHolder.view->size.h + TaskViewHolder.optional.back().element->size.h;
    for (const TutorialTask& task : TaskViewHolder.extra) {
        task.element->moveTo({}, y);
        y += task.element->size.h;
    }
}
void OpenerRun::begin() {
    beginRun();
    arrangeTasks();
    tally = {};
}
// Both fighters from a little further away, and Uke on the right, as the task window lies over what is on the left.
void showBoth() {
    add_hook("camera", StaticHook, [] {
        remove_hook("camera", StaticHook);
        const CameraInfo view = get_camera_info();
        const Vector3Base from = get_body_info(tori, BODYPARTS::STOMACH).pos;
        const Vector3Base to = get_body_info(uke, BODYPARTS::STOMACH).pos, &at = view.lookat;
        const double x = view.pos.x - at.x, y = view.pos.y - at.y;
        const double away = (to.x - from.x) * y > (to.y - from.y) * x ? -1.2 : 1.2;
        set_camera_pos(at.x + away * x, at.y + away * y, at.z + 1.2 * (view.pos.z - at.z));
        set_camera_lookat(at.x, at.y, at.z);
        set_camera_mode(CAMERA_MODE::DEFAULT);
    });
}
void OpenerRun::setModSettings() const {
    changeGame([this] {
        runCmd("set mod " + (opener.hasMod ? "system/events/" + CurrentTutorial + ".mvm" : "classic.mvm"));
        start_new_game();
        for (const auto& [rule, value] : opener.rules) runCmd(std::string("set ") + rule + " " + value);
        start_new_game();
    });
}

// The opener in a new game, and then the player's own turns out of a replay.
void OpenerRun::play(const std::string& ownReplay, const ReqTable& step) {
    const Turns own = ownReplay.empty() ? Turns() : turnsOf(ownReplay).value_or(Turns());
    const Turns turns = joined(openerTurns(), own, opener.openerStopframe);
    begin();
    setModSettings();
    playTurns(view, {.turns = turns, .step = step});
    STOPFRAME = turns.back().frame;
}

void OpenerRun::test(const WorldState& world) {
    if (!opener.judge || (world.replay_mode && !opener.testsReplays)) return;
    if (world.match_frame < opener.openerStopframe && !opener.testsOpener) return;
    if (std::exchange(lastTested, world.match_frame) != world.match_frame || opener.testsEachFrame) opener.judge(tally);
}
// What the run has brought is counted again while it is shown.
void playFromStart() {
    tally = {};
    rewindRun();
}
void OpenerRun::watch(bool withControls) {
    const WorldState world = get_world_state();
    if (STOPFRAME && world.match_frame >= *STOPFRAME && world.replay_mode && takeRunOver()) beginRun();
    if (withControls) submit.update(view, reqTable);
    const bool isOver = world.match_frame >= world.game_frame;
    isOver ? playFromStart() : test(world);
    REPLAY_CAN_BE_SUBMITTED |= isOver && !opener.judge;
    if (REPLAY_CAN_BE_SUBMITTED && WIN_FRAME == unfinished) WIN_FRAME = world.match_frame;
}

// ---- What the player does

void OpenerRun::edit() const {
    stopTurns();
    changeGame(edit_game);
    begin();
}
void OpenerRun::rewind(const WorldState& world) const {
    if (!world.replay_mode || opener.rewindsToHere) STOPFRAME = world.match_frame;
    if (STOPFRAME < opener.openerStopframe) {
        STOPFRAME = opener.openerStopframe;
        return;
    }
    playFromStart();
}
void OpenerRun::restart() {
    if (opener.autosaves) autosaveRun(tr("EVENTSAUTOSAVEDINFOLDER"));
    play();
}
void OpenerRun::chooseReplay() {
    Replays::showCustomReplaySelection(
        view, opener.hasMod ? CurrentTutorial + ".mvm" : "classic",
        [run = shared_from_this()](const std::string& path) { run->play("../replay/" + path); });
}

int OpenerRun::releaseKey(const RulesWindow& rules, int key) {
    const WorldState world = get_world_state();
    if (rules.releaseKey(key)) return 1;
    if (key == 'e') {
        if (world.match_frame >= opener.openerStopframe) edit();
        return 1;
    }
    if (isPlayingTurns()) return key != KEYS::ESCAPE;
    if (key == 'r')
        rewind(world);
    else if (key == ' ' && world.replay_mode)
        restart();
    else
        return handleCommonKey(key);
    return 1;
}
int OpenerRun::pressKey(const RulesWindow& rules, int key) {
    if (opensReplays(key) && opener.offersReplays) {
        if (!isPlayingTurns()) chooseReplay();
        return 1;
    }
    if (floor && key == 'v' && HeldWithKey.ctrl) floor->setVisible(!floor->isDisplayed());
    return rules.pressKey(key);
}

// ---- The steps

void OpenerRun::checkOpenerReplay(const ElementRef& stepView, const ReqTable& stepTable) const {
    const RequirementRef requirement = addRequirement("newgame", stepTable);
    const auto ready = [=] { meet(stepTable, requirement); };
    fetchHead(opener.head);
    openerTurns().empty() ? fetchOpener(stepView, ready) : ready();
}

void OpenerRun::prepare(const ElementRef& stepView, const ReqTable& stepTable, bool withControls) {
    view = stepView;
    reqTable = stepTable;
    if (opener.hasToggle) spawnTaskToggle();
    guardGame();
    if (opener.showsUke) showUke();
    add_hook("draw2d", StepHook, [=, run = shared_from_this()] { run->watch(withControls); });
}

// The opener alone, or with the turns of a run that was saved. The player only looks on.
void OpenerRun::loadExistingReplay(const ElementRef& stepView, const ReqTable& stepTable, bool isResumed) {
    prepare(stepView, stepTable, false);
    ignoreKeys(view);
    play(isResumed ? savedRun() : "", stepTable);
}

void OpenerRun::eventMain(const ElementRef& stepView, const ReqTable& stepTable) {
    prepare(stepView, stepTable, true);
    for (const TutorialTask& task : TaskViewHolder.optional)
        if (!task.complete) taskOptIncomplete(task.id); // an entry that was withdrawn had it failed
    const RulesWindow rules(view, opener.rulesKey);
    add_hook("key_up", StepHook, [run = shared_from_this(), rules](int key) { return run->releaseKey(rules, key); });
    add_hook("key_down", StepHook, [run = shared_from_this(), rules](int key) { return run->pressKey(rules, key); });
    add_hook("exit_freeze", StepHook, [] { // the turn that begins can be played anew
        if (!isPlayingTurns()) STOPFRAME = get_world_state().match_frame;
    });
    if (opener.offersReplays) spawnReplayButton(view, [run = shared_from_this()] { run->chooseReplay(); });
    if (opener.showsFloor) addFloor();
}
}

StepFunctions openerSteps(const Opener& opener) {
    const auto run = std::make_shared<OpenerRun>(opener);
    const auto load = [run, &opener] {
        run->setModSettings();
        if (!opener.hasMod) showBoth();
    };
    const Entry entry = {.description = "Galvory's Opener Challenge Event entry"};
    return {
        {"IntroOverlay", introToward()},
        {"OutroOverlay", outroOverlay},
        {"CheckReplay", [run](const ElementRef& v, const ReqTable& r) { run->checkOpenerReplay(v, r); }},
        {"PrepareNewGame",
         prepareNewGame(
             {.title = "Opener Challenge ", .resumeSkip = opener.resumeSkip, .start = OpenerRun::begin, .load = load})},
        {"PlayOpener", [run](const ElementRef& v, const ReqTable& r) { run->loadExistingReplay(v, r, false); }},
        {"LoadReplay", [run](const ElementRef& v, const ReqTable& r) { run->loadExistingReplay(v, r, true); }},
        {"OpenerChallenge", [run](const ElementRef& v, const ReqTable& r) { run->eventMain(v, r); }},
        {"UploadEventEntry", uploadEventEntry({.entry = entry, .marksTask = opener.marksTask})}};
}
}
