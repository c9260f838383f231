#include "client/data/texts.h"
#include "client/events/wall.h"
#include "client/menu/menu.h"
#include "client/ui/listen.h"
#include "engine/game.h"
#include "engine/hooks.h"
#include "engine/keyboard.h"
#include "engine/sound.h"
#include <algorithm>
#include <cmath>
#include <numbers>

// A head for a target: tori has to win while his lies in one of three boxes.

using namespace Tutorials;

namespace EventScripts {
namespace {

constexpr double pi = std::numbers::pi;

bool holdsHead(const HeadInTheBox::Box& box) {
    const Vector3Base head = get_body_info(tori, BODYPARTS::HEAD).pos;
    const auto isWithin = [](double place, double centre, double size) { return std::abs(place - centre) < size / 2; };
    return isWithin(head.x - 1, box.centre.x, box.size.x) && isWithin(head.y + 0.1, box.centre.y, box.size.y) &&
           isWithin(head.z, box.centre.z, box.size.z);
}

void watchRun(const HeadInTheBox& event, const ReqTable& reqTable) {
    add_hook("draw2d", StepHook, [&event, reqTable, lastTested = 0, won = 0]() mutable {
        const WorldState world = get_world_state();
        const int frame = world.match_frame;
        if (std::exchange(lastTested, frame) == frame || reqTable->ready) return;
        if (STOPFRAME && frame >= *STOPFRAME && world.replay_mode) takeRunOver();
        const auto end = [&](int skip) {
            stopTurns();
            freeze_game();
            skipSteps(reqTable, skip);
            reqTable->ready = true;
        };
        const bool hasWon = world.winner == WorldStateWinner::TORI;
        won = !hasWon ? 0 : won ? won : frame;
        if (world.winner == WorldStateWinner::UKE || frame >= world.game_frame)
            end(1);
        else if (hasWon && std::ranges::any_of(event.boxes, holdsHead))
            end(0);
        else if (hasWon && frame >= won + afterwards)
            end(1);
    });
}

void startAgain() {
    beginRun();
    loadEventMod();
}

int releaseKey(int key) {
    if (isPlayingTurns()) return key != KEYS::ESCAPE;
    const WorldState world = get_world_state();
    if (key == 'e')
        takeRunOver();
    else if (key == 'r')
        rewindToHere(true);
    else if (key == ' ' && world.replay_mode)
        startAgain();
    else if (key == ' ' && world.winner == WorldStateWinner::TORI && !is_game_frozen())
        return 1; // where his head comes to rest is yet to be seen
    else
        return handleCommonKey(key);
    return 1;
}

void prepareMain() {
    spawnTaskToggle();
    TaskMark->hide(true);
    guardGame();
}
void eventMain(const HeadInTheBox& event, const ElementRef& view, const ReqTable& reqTable) {
    prepareMain();
    const RulesWindow rules(view, RulesKey::TOGGLES_WITH_CTRL);
    add_hook("key_up", StepHook, releaseKey);
    add_hook("key_down", StepHook, [rules](int key) { return rules.pressKey(key); });
    watchRun(event, reqTable);
}
void loadExistingReplay(const HeadInTheBox& event, const ElementRef& view, const ReqTable& reqTable) {
    const auto turns = turnsOf(savedRun());
    if (!turns || get_world_state().match_frame) return endStep(view, reqTable);
    prepareMain();
    watchRun(event, reqTable);
    playTurns(view, {.turns = *turns, .step = reqTable});
}

// ---- How it ended: a panel that grows out of the window's middle, and then shows what is on it

void uncover(const ElementRef& panel) {
    auto cover = panel->addChild({.bgColor = MV_MENU_DEFAULT_BG_COLOR});
    cover->addCustomDisplay([cover = cover.get(), angle = pi / 4]() mutable {
        angle += pi / 60 * UIElement::frames;
        cover->bgColor->a -= 0.04 * std::sin(angle) * UIElement::frames;
        if (cover->bgColor->a <= 0) cover->kill();
    });
}
void spawnSplash(const ElementRef& view, Callback<void(const ElementRef& panel)> fill) {
    constexpr double width = 553, height = 162, seconds = 0.25;
    auto panel = view->addChild({.pos = {WIN_W / 2, WIN_H / 2}, .size = {0, 0}, .bgColor = MV_MENU_DEFAULT_BG_COLOR});
    const auto centre = [panel = panel.get()] {
        panel->moveTo((WIN_W - panel->size.w) / 2, (WIN_H - panel->size.h) / 2);
    };
    listen(panel, "resolution_changed", centre);
    panel->addCustomDisplay([=, panel = panel.get(), start = UIElement::clock] {
        if (panel->size.w == width) return;
        const double grown = UITween::SineEaseOut((UIElement::clock - start) / seconds);
        panel->size = {width * grown, height * grown};
        centre();
        if (grown < 1) return;
        fill(panel->shared_from_this());
        uncover(panel->shared_from_this());
    });
}
// The step's fallback leads back to where an attempt begins.
Callback<void()> newGame(const ReqTable& reqTable) {
    return [reqTable] {
        startAgain();
        CurrentStep->fallbackrequirement = false;
        reqTable->ready = true;
    };
}

void playerLose(const ElementRef& view, const ReqTable& reqTable) {
    ignoreKeys(view);
    TaskMark->hide(true);
    play_sound(SoundId::SND_PAIN8);
    spawnSplash(view, [reqTable](const ElementRef& panel) {
        const double third = 0.3 * panel->size.h;
        const auto [title, text, again] = inRows(Area(panel, 20, 10), {third, third - 10, REST});
        MVMenu::spawnTitle(panel, title, tr("EVENTSHEADLOST"), 1);
        MVMenu::spawnLabel(panel, text, tr("EVENTSHEADLOSTINFO"));
        MVMenu::spawnButton(panel, again, tr("EVENTSPLAYAGAIN"), newGame(reqTable));
    });
}

const Entry entry = {.description = "Galvory's Zizo re dad Edov Event entry"};

void saveRun() { saveEntry(entry, {.title = tr("REPLAYSSAVEREPLAY")}); }
void submitRun(const ReqTable& reqTable) {
    const auto accepted = [reqTable, step = CurrentStep] {
        step->fallbackrequirement = true;
        skipSteps(reqTable, 1);
        reqTable->ready = true;
    };
    saveEntry(entry, {.title = tr("EVENTSUPLOADINGENTRY"),
                      .subtitle = tr("EVENTSUPLOADIGNENTRYINFO"),
                      .saved = [=](const std::string& name) {
                          uploadEntry(entry, name, {.accepted = accepted, .again = [=] { submitRun(reqTable); }});
                      }});
}
void playerWin(const ElementRef& view, const ReqTable& reqTable) {
    ignoreKeys(view);
    taskComplete();
    play_sound(SoundId::SND_GRADING);
    spawnSplash(view, [reqTable](const ElementRef& panel) {
        const auto [title, submit, others] = inRows(Area(panel, 20), {REST, REST, REST});
        const auto [save, anew] = inColumns(Area(others, 0, 10), {REST, REST}, 10);
        MVMenu::spawnTitle(panel, Area(title, 0, 10).takeTop(panel->size.h / 5), tr("EVENTSHEADWON"), 1);
        MVMenu::spawnButton(panel, submit, tr("BUTTONSUBMIT"), [reqTable] { submitRun(reqTable); });
        MVMenu::spawnButton(panel, save, tr("REPLAYSSAVEREPLAY"), saveRun);
        MVMenu::spawnButton(panel, anew, tr("EVENTSNEWGAME"), newGame(reqTable));
    });
}
}

const std::vector<HeadInTheBox> headsInTheBox = {
    {"zizoredadedov",
     "tallow",
     {{{0, 7.5, 0.5}, {1.5, 1.5, 1.5}}, {{0, 9.05, 2.05}, {1.1, 1.3, 1.3}}, {{0, 10.35, 3.3}, {0.8, 1, 1.1}}}},
    {"zizoredadedov2",
     "thistledown",
     {{{0, 23.4, 0.5}, {4.1, 5.1, 1}}, {{0, 32.4, 0.5}, {2.2, 3.1, 1}}, {{0, 41.8, 0.5}, {1.4, 1.9, 1}}}}};

StepFunctions headSteps(const HeadInTheBox& event) {
    STOPFRAME.reset();
    return {{"IntroOverlay", introToward(event.boxes[0].centre)},
            {"OutroOverlay", outroOverlay},
            {"PrepareNewGame", prepareNewGame({.title = "Zizo re dad Edov ", .head = event.head, .resumeSkip = 7})},
            {"LoadReplay", [&event](const ElementRef& v, const ReqTable& r) { loadExistingReplay(event, v, r); }},
            {"ZizoReDadEdov", [&event](const ElementRef& v, const ReqTable& r) { eventMain(event, v, r); }},
            {"PlayerWon", playerWin},
            {"PlayerLost", playerLose}};
}
}
