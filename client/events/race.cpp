#include "client/events/race.h"
#include "client/base/helpers.h"
#include "client/data/texts.h"
#include "client/menu/menu.h"
#include "client/menu/window.h"
#include "client/replays/replays.h"
#include "engine/hooks.h"
#include "engine/keyboard.h"
#include <algorithm>
#include <cmath>
#include <numbers>

// A race from its first step to its entry.

using namespace Tutorials;

namespace EventScripts {
namespace {

double squaredDistance(const Vector3Base& a, const Vector3Base& b) {
    return (a.x - b.x) * (a.x - b.x) + (a.y - b.y) * (a.y - b.y) + (a.z - b.z) * (a.z - b.z);
}

std::vector<Orb> ORBS_DATA; // of the run
size_t eggsInNest = 0;      // when it was last fought rather than replayed

void resetOrbs() {
    for (Orb& orb : ORBS_DATA) {
        orb.touched = false;
        set_obj_color(orb.id, orb.color.r, orb.color.g, orb.color.b, orb.color.a);
    }
}
int orbFrames() {
    int frames = 0;
    for (const Orb& orb : ORBS_DATA) frames += orb.touched ? orb.cost : 0;
    return frames;
}
void watchOrbs() {
    for (Orb& orb : ORBS_DATA) {
        if (orb.touched || squaredDistance(get_obj_pos(orb.id), orb.pos) <= 0.01) continue;
        orb.touched = true;
        set_obj_color(orb.id, 0.59, 0.59, 0.59, 1);
        MVMenu::showStatusMessage(tr("EVENTSRESULTIMPROVED") + " " + num(orb.cost) + " " + tr("EVENTSFRAMES") + "!");
    }
}

struct MarkedZone : Zone {
    bool complete = false;
    Element3DRef element = {};
};

// Grows and fades away.
void checkpointComplete(const MarkedZone& zone, bool flashes) {
    const Element3DRef& marker = zone.element;
    if (!marker || marker->destroyed) return;
    marker->show(true);
    marker->bgColor->a = zone.color.a;
    marker->addCustomDisplay(
        [marker = marker.get(), flashes, size = marker->size, angle = 0., growth = 0.]() mutable {
            constexpr double pi = std::numbers::pi;
            angle += pi / 40 * UIElement::frames;
            const double more = std::sin(angle) / 10 * UIElement::frames;
            marker->bgColor->a += flashes && growth < 0.7 ? more : -more;
            growth += more;
            const double scale = 1 + growth;
            marker->size.x = size.x * scale;
            if (flashes && marker->shapeType == CUBE) marker->size = {size.x * scale, size.y * scale, size.z * scale};
            if (growth >= 2 || angle >= pi) marker->kill();
        },
        true);
}

// The state of one step. Its hooks and callbacks hold it.
class RaceRun : public std::enable_shared_from_this<RaceRun> {
    const Race& race;
    MarkedZone finalPos;
    std::vector<MarkedZone> checkPoints;
    ElementRef view;
    ReqTable reqTable;
    SubmitButton submit;
    int lastTested = 0;
    size_t eggCount = 0;

public:
    explicit RaceRun(const Race& race) : race(race), finalPos(race.goal), submit(race.flow.submit) {
        finalPos.complete = TaskMark->isDisplayed();
        for (const Zone& zone : race.checkPoints)
            checkPoints.push_back({zone, zone.task && isTaskComplete(*zone.task)});
    }
    void loadCheckpoints();
    void eventMain(const ElementRef& stepView, const ReqTable& stepTable, bool withControls = true);
    void loadExistingReplay(const ElementRef& stepView, const ReqTable& stepTable);
    int score() const;

private:
    void showZone(MarkedZone& zone);
    void watchTrigger();
    void addCounter();

    int countOutside(const Zone& zone) const;
    bool isObjectInGoal(int object) const;
    size_t countEggs() const;
    void testCheckpoints();
    void testGoal(int frame);
    void finish(int frame);
    void passBonus();
    void watch();
    bool isWon(const WorldState& world) const;
    void displayYouLostScreen();

    int releaseKey(const RulesWindow& rules, int key);
    int pressKey(const RulesWindow& rules, int key);
    void edit();
    void rewind();
    void takeOver();
    void forgetCheckpoints();
    void begin();
    void restart();
    void chooseReplay();
    void play(const Turns& turns, const ReqTable& step = {});
    void resume();
};

// ---- The zones as the player sees them

void RaceRun::showZone(MarkedZone& zone) {
    if (!zone.visible || (zone.complete && !race.flow.showsAllZones)) return;
    if (zone.element) zone.element->kill();
    const auto& column = zone.column;
    const Vector3Base& c = zone.centre;
    UIElement3DOptions look = {.pos = c, .size = zone.size, .shapeType = CUBE, .bgColor = zone.color};
    if (zone.rad) {
        look.pos.z += column.rise;
        look.size = {column.rad ? column.rad : zone.rad, column.length, 0};
        look.shapeType = CAPSULE;
    }
    zone.element = MainView3D->addChild(look);
}
void RaceRun::loadCheckpoints() {
    showZone(finalPos);
    for (MarkedZone& zone : checkPoints) showZone(zone);
    if (race.trigObjectId && !finalPos.complete) watchTrigger();
}

// The object's colour tells how near the goal is, and the goal's marker gives way.
void RaceRun::watchTrigger() {
    const auto trigger = finalPos.element->addChild({});
    trigger->addCustomDisplay(true, [run = shared_from_this(), marker = finalPos.element.get()] {
        if (run->finalPos.complete) return;
        const double d = squaredDistance(run->finalPos.centre, get_joint_pos(tori, JOINTS::NECK));
        const int object = run->race.trigObjectId - 1;
        Color& color = *marker->bgColor;
        if (d < 50) {
            color.a = 0;
            set_obj_color(object, 1, 0, d / 50, 1);
        } else {
            color.a = d < 197 ? 0.5 / std::log(200 - d) : 0.5;
            set_obj_color(object, 200 / d, std::min(1., 1 / (50 - d)), std::min(1., d / 50), 1);
        }
        watchOrbs();
    });
}

void RaceRun::addCounter() {
    auto counter = view->addChild({.uiColor = MV_MENU_DEFAULT_YELLOW, .uiShadowColor = MV_MENU_DEFAULT_DARKEST_COLOR});
    MVMenu::keepPlaced(counter, [](const Area& view) { // in the middle, or in narrow windows beside the task's
        return Area(std::clamp(545 + SAFE_X - view.w / 2, 0., 95 + SAFE_X), 50, view.w, 30);
    });
    counter->addCustomDisplay(true, [counter = counter.get()] {
        const int frame = get_world_state().match_frame;
        const bool isFinished = WIN_FRAME < unfinished;
        if (!frame && !isFinished) return;
        counter->uiText(num(isFinished ? WIN_FRAME : frame - orbFrames()) + " " + tr("EVENTFRAMESELAPSED"),
                        {.font = FONTS::MEDIUM, .shadow = 3});
    });
}

// ---- The course of a run

int RaceRun::countOutside(const Zone& zone) const {
    int outside = 0;
    const auto test = [&](int joint) {
        const Vector3Base at = get_joint_pos(tori, joint);
        outside += !isInside(zone, {at.x + race.shift.x, at.y + race.shift.y, at.z});
    };
    if (race.joints.empty())
        for (int joint = JOINTS::NECK; joint <= JOINTS::L_ANKLE; ++joint) test(joint);
    std::ranges::for_each(race.joints, test);
    return outside;
}
bool RaceRun::isObjectInGoal(int object) const {
    Vector3Base at = get_obj_pos(object);
    at.x += race.shift.x;
    at.y += race.shift.y;
    const auto isBetween = [](double place, double centre, double size) { // a face is outside for things
        return std::abs(place - centre) < size / 2;
    };
    const Zone& goal = finalPos;
    return isBetween(at.x, goal.centre.x, goal.size.x) && isBetween(at.y, goal.centre.y, goal.size.y) &&
           isBetween(at.z, goal.centre.z, goal.size.z);
}
size_t RaceRun::countEggs() const {
    return size_t(std::ranges::count_if(race.eggs, [this](int egg) { return isObjectInGoal(egg); }));
}

void RaceRun::testCheckpoints() {
    for (MarkedZone& zone : checkPoints) {
        if (zone.complete || countOutside(zone) > race.checkPointOutside) continue;
        zone.complete = true;
        if (zone.task) taskOptComplete(*zone.task);
        if (!race.zonesStay) checkpointComplete(zone, race.zonesFlash);
    }
}

// Before the main task is done: a bonus that was won mustn't count as failed.
void RaceRun::passBonus() {
    if (!race.bonusObject || !isObjectInGoal(race.bonusObject)) return;
    MarkedZone& zone = checkPoints.back();
    zone.complete = true;
    taskOptComplete(*zone.task);
}
void RaceRun::finish(int frame) {
    if (!std::exchange(finalPos.complete, true) && !race.zonesStay) checkpointComplete(finalPos, race.zonesFlash);
    finishRun(frame);
}
void RaceRun::testGoal(int frame) {
    if (!race.eggs.empty()) {
        const size_t count = countEggs(), before = std::exchange(eggCount, count);
        if (count > before) WIN_FRAME = frame;
        REPLAY_CAN_BE_SUBMITTED |= count > 0;
        return;
    }
    if (!race.hasGoal || countOutside(finalPos) > race.goalOutside) return;
    if (race.finish == Finish::IN_GOAL || race.finish == Finish::IN_GOAL_OR_BY_WINNING) {
        passBonus();
        return finish(frame);
    }
    finalPos.complete = true;
    checkpointComplete(finalPos, race.zonesFlash);
}
bool RaceRun::isWon(const WorldState& world) const {
    if (race.finish == Finish::IN_GOAL || world.winner != WorldStateWinner::TORI) return false;
    return finalPos.complete || race.finish != Finish::BY_WINNING_AFTER_GOAL;
}

void RaceRun::watch() {
    const WorldState world = get_world_state();
    const int frame = world.match_frame;
    if (isWon(world) && !REPLAY_CAN_BE_SUBMITTED)
        finish(frame);
    else if (!race.lost.empty() && world.winner == WorldStateWinner::UKE && WIN_FRAME == unfinished) {
        WIN_FRAME = frame;
        displayYouLostScreen();
    }
    if (STOPFRAME && frame >= *STOPFRAME) takeOver();
    if (!world.replay_mode) eggsInNest = countEggs();
    submit.update(view, reqTable);
    if ((race.flow.loopsAfterEnd && frame >= world.game_frame + *race.flow.loopsAfterEnd) ||
        (race.flow.loopsAfterFinish && frame >= WIN_FRAME + *race.flow.loopsAfterFinish))
        return rewindRun();
    if (world.replay_mode && !race.flow.testsReplays) return;
    const bool isNew = std::exchange(lastTested, frame) != frame || race.testsEachFrame;
    if (!isNew || finalPos.complete) return;
    testCheckpoints();
    testGoal(frame);
}

void RaceRun::displayYouLostScreen() {
    auto panel =
        view->addChild({.bgColor = MV_MENU_DEFAULT_BG_COLOR, .shapeType = ROUNDED, .rounded = 5, .interactive = true});
    MVMenu::keepPlaced(panel, [](const Area& view) { return centred(view, 550, 200); });
    MVMenu::spawnTitle(panel, {10, 10, 530, 50}, tr("EVENTSYOULOST"), 0.8);
    MVMenu::spawnLabel(panel, {20, 65, 510, 55}, tr(race.lost));
    MVMenu::spawnButton(panel, {20, 135, 510, 50}, tr("EVENTSSTARTOVER"),
                        [run = shared_from_this()] { run->restart(); });
    panel->addCustomDisplay([panel = panel.get()] {
        const WorldState world = get_world_state();
        if (!world.replay_mode && world.winner == WorldStateWinner::NONE) panel->kill();
    });
}

int RaceRun::score() const {
    constexpr int unit = 10'000;
    if (!race.eggs.empty()) return unfinished + WIN_FRAME - unit * int(eggsInNest);
    int frames = WIN_FRAME - orbFrames();
    for (const MarkedZone& zone : checkPoints) frames += zone.complete ? 0 : unit * zone.costModifier;
    return frames;
}

// ---- What the player does

void RaceRun::forgetCheckpoints() {
    for (MarkedZone& zone : checkPoints) {
        zone.complete = false;
        if (zone.task) taskOptIncomplete(*zone.task);
    }
}
void RaceRun::begin() {
    beginRun();
    resetOrbs();
    finalPos.complete = false;
    eggCount = 0;
    forgetCheckpoints();
    loadCheckpoints();
}
void RaceRun::restart() {
    if (race.flow.autosaves && REPLAY_CAN_BE_SUBMITTED) autosaveRun(tr("EVENTSAUTOSAVED"));
    begin();
    loadEventMod();
}

void RaceRun::takeOver() {
    if (!takeRunOver()) return;
    finalPos.complete = false;
    loadCheckpoints();
}
void RaceRun::edit() {
    if (isPlayingTurns()) stopTurns();
    takeOver();
    if (!race.flow.editKeepsFinish) finalPos.complete = false;
    if (!finalPos.complete) {
        REPLAY_CAN_BE_SUBMITTED = false;
        WIN_FRAME = unfinished;
        TaskMark->hide(true);
        eggCount = 0; // those that are in the nest count from here
    }
    if (!race.editResetsTasks) return;
    for (MarkedZone& zone : checkPoints) {
        if (!race.flow.editKeepsFinish) zone.complete = false;
        if (!zone.complete && zone.task) taskOptIncomplete(*zone.task);
    }
    if (race.flow.editKeepsFinish) loadCheckpoints();
}

void RaceRun::rewind() {
    if (!rewindToHere(race.rewindsToHere)) return;
    const bool isFinished = REPLAY_CAN_BE_SUBMITTED;
    switch (race.flow.afterRewind) {
    case AfterRewind::FINISHED_STAYS:
        if (isFinished) return;
        break;
    case AfterRewind::ZONES_ANEW:
        if (!isFinished) break;
        finalPos.complete = false;
        for (MarkedZone& zone : checkPoints) zone.complete = false;
        return;
    case AfterRewind::CHECKPOINTS_ANEW:
        forgetCheckpoints();
        return loadCheckpoints();
    case AfterRewind::ALL_ANEW:
        break;
    }
    finalPos.complete = false;
    TaskMark->hide(true);
    forgetCheckpoints();
    loadCheckpoints();
}

void RaceRun::chooseReplay() {
    Replays::showCustomReplaySelection(view, CurrentTutorial + ".mvm",
                                       [run = shared_from_this()](const std::string& path) {
                                           run->begin();
                                           loadEventMod();
                                           if (const auto turns = turnsOf("../replay/" + path, run->race.grips))
                                               run->play(*turns);
                                       });
}

int RaceRun::releaseKey(const RulesWindow& rules, int key) {
    if (rules.releaseKey(key)) return 1;
    if (isPlayingTurns() && !(key == 'e' && race.editStopsPlayback)) return key != KEYS::ESCAPE;
    if (key == 'e')
        edit();
    else if (key == 'r')
        rewind();
    else if (key == ' ' && get_world_state().replay_mode)
        restart();
    else
        return handleCommonKey(key);
    return 1;
}
int RaceRun::pressKey(const RulesWindow& rules, int key) {
    if (!opensReplays(key) || !race.offersReplays) return rules.pressKey(key);
    if (!isPlayingTurns()) chooseReplay();
    return 1;
}

// ---- The steps

void RaceRun::play(const Turns& turns, const ReqTable& step) {
    forgetCheckpoints();
    loadCheckpoints();
    playTurns(view,
              {.turns = turns, .step = step, .meanwhile = [run = shared_from_this()] { run->testCheckpoints(); }});
}
// A run that was saved goes on where it was left, if this one hasn't begun.
void RaceRun::resume() {
    const WorldState world = get_world_state();
    if (REPLAY_CAN_BE_SUBMITTED || world.replay_mode) return;
    if (const auto turns = turnsOf(savedRun(), race.grips); turns && !turns->empty() && !world.match_frame)
        play(*turns);
}

void RaceRun::eventMain(const ElementRef& stepView, const ReqTable& stepTable, bool withControls) {
    view = stepView;
    reqTable = stepTable;
    if (race.hasToggle) spawnTaskToggle(race.flow.foldsAfter);
    guardGame();
    loadCheckpoints();
    if (withControls) {
        if (race.toplist) spawnToplist(view, *race.toplist);
        const RulesWindow rules(view, race.rulesKey);
        add_hook("key_up", StepHook,
                 [run = shared_from_this(), rules](int key) { return run->releaseKey(rules, key); });
        add_hook("key_down", StepHook,
                 [run = shared_from_this(), rules](int key) { return run->pressKey(rules, key); });
        if (race.offersReplays) spawnReplayButton(view, [run = shared_from_this()] { run->chooseReplay(); });
        if (!race.flow.resumesInStep) resume();
        if (race.showsFrames) addCounter();
    }
    add_hook("draw2d", StepHook, [run = shared_from_this()] { run->watch(); });
}

void RaceRun::loadExistingReplay(const ElementRef& stepView, const ReqTable& stepTable) {
    view = stepView;
    reqTable = stepTable;
    const auto turns = turnsOf(savedRun(), race.grips);
    if (!turns || get_world_state().match_frame) return race.flow.resumesInStep ? endStep(view, reqTable) : void();
    if (!race.flow.resumesInStep) return play(*turns);
    eventMain(view, reqTable, false);
    play(*turns, reqTable);
}
}

bool isInside(const Zone& zone, const Vector3Base& place) {
    const Vector3Base off = {place.x - zone.centre.x, place.y - zone.centre.y, place.z - zone.centre.z};
    if (zone.rad) {
        if (zone.hasHeight && (off.z < -zone.rad / 2 || off.z > zone.rad)) return false;
        return off.x * off.x + off.y * off.y <= zone.rad * zone.rad;
    }
    const double far = zone.isLopsided ? 1 : 0.5; // of its size, toward positive x and y
    return off.x >= -zone.size.x / 2 && off.x <= zone.size.x * far && off.y >= -zone.size.y / 2 &&
           off.y <= zone.size.y * far && std::abs(off.z) <= zone.size.z / 2;
}

StepFunctions raceSteps(const Race& race) {
    const auto run = std::make_shared<RaceRun>(race);
    const auto load = [&race] {
        loadEventMod();
        ORBS_DATA = race.orbs;
        for (Orb& orb : ORBS_DATA) orb.pos = get_obj_pos(orb.id);
        resetOrbs();
    };
    Entry entry = {.description = race.description};
    if (race.flow.hasScore) entry.score = [run] { return std::optional(run->score()); };
    const bool endsInGoal = race.finish == Finish::IN_GOAL || race.finish == Finish::IN_GOAL_OR_BY_WINNING;
    return {{"IntroOverlay", endsInGoal ? introToward(race.goal.centre) : introToward()},
            {"OutroOverlay", outroOverlay},
            {"InitCheckpoints", [run] { run->loadCheckpoints(); }},
            {"PrepareNewGame", prepareNewGame({race.title, true, race.head, race.flow.resumeSkip, beginRun, load})},
            {"LoadReplay", [run](const ElementRef& v, const ReqTable& r) { run->loadExistingReplay(v, r); }},
            {race.mainStep, [run](const ElementRef& v, const ReqTable& r) { run->eventMain(v, r); }},
            {"UploadEventEntry", uploadEventEntry({.entry = entry, .prizeSkip = race.flow.prizeSkip})}};
}
}
