#include "client/data/texts.h"
#include "client/events/wall.h"
#include "client/menu/menu.h"
#include "client/menu/window.h"
#include "engine/game.h"
#include "engine/hooks.h"
#include <algorithm>

// A hole in the wall: all of tori has to get through, with every limb, and without leaving the platform.

using namespace Tutorials;

namespace EventScripts {
namespace {

constexpr const char* title = "Deve vu zor Orur ";
constexpr double passLine = -15;
constexpr int fromResume = 2; // the steps between the one that resumes a run and the one after the main step

template <class Test>
bool anyJoint(Test test) {
    for (int joint = JOINTS::NECK; joint <= JOINTS::L_ANKLE; ++joint)
        if (test(joint)) return true;
    return false;
}
bool isAnythingTorn() {
    return anyJoint([](int joint) { return get_joint_dismember(tori, joint); });
}
bool hasPassed() {
    return !anyJoint([](int joint) { return get_joint_pos(tori, joint).y > passLine; });
}

// What the main step watches, and the one that resumes a run.
struct Watch {
    ElementRef view;
    ReqTable reqTable;
    int skip; // of the steps that follow a finished run
    SubmitButton submit = SubmitButton(wideSubmit, skip);

    void lose(int screen) const {
        stopTurns();
        REPLAY_CAN_BE_SUBMITTED = false;
        freeze_game();
        skipSteps(reqTable, screen + skip);
        reqTable->ready = true;
    }
    void operator()() {
        const WorldState world = get_world_state();
        const bool isLive = !world.replay_mode;
        if (STOPFRAME && world.match_frame >= *STOPFRAME) takeRunOver();
        submit.update(view, reqTable);
        if (isLive && isAnythingTorn()) {
            lose(1);
            run_frames(50); // what becomes of him
        } else if (world.winner == WorldStateWinner::UKE && world.match_frame < world.game_frame)
            lose(2);
        else if (world.match_frame >= world.game_frame)
            rewindRun();
        else if (isLive && !REPLAY_CAN_BE_SUBMITTED && hasPassed())
            finishRun(world.match_frame);
    }
};

int releaseKey(const RulesWindow& rules, int key) {
    if (rules.releaseKey(key)) return 1;
    if (key == 'e') {
        takeRunOver();
        TaskMark->hide(true);
        REPLAY_CAN_BE_SUBMITTED = false;
    } else if (key == 'r')
        rewindToHere(true);
    else if (key == ' ' && get_world_state().replay_mode) {
        if (REPLAY_CAN_BE_SUBMITTED) autosaveRun(tr("EVENTSAUTOSAVED"));
        beginRun();
        loadEventMod();
    } else
        return handleCommonKey(key);
    return 1;
}

void throughTheWall(const ElementRef& view, const ReqTable& reqTable) {
    guardGame();
    const RulesWindow rules(view, RulesKey::HOLDS);
    add_hook("key_up", StepHook, [rules](int key) { return releaseKey(rules, key); });
    add_hook("key_down", StepHook, [rules](int key) { return rules.pressKey(key); });
    add_hook("draw2d", StepHook, Watch{view, reqTable, 0});
}

void loadWallRun(const ElementRef& view, const ReqTable& reqTable) {
    const auto turns = turnsOf(savedRun(), Grips::NONE);
    if (!turns || get_world_state().match_frame) return endStep(view, reqTable);
    guardGame();
    add_hook("draw2d", StepHook, Watch{view, reqTable, fromResume});
    playTurns(view, {.turns = *turns, .step = reqTable});
}

// ---- The lost screens

// Uke's win ends the fight a little later.
void freezeAfterWin() {
    add_hook("draw2d", StepHook, [won = 0, frozen = false]() mutable {
        const WorldState world = get_world_state();
        if (frozen || world.winner != WorldStateWinner::UKE) return;
        if (!won) won = world.match_frame;
        frozen = world.match_frame > won + 30;
        if (frozen) freeze_game();
    });
}

void fillLost(const ElementRef& panel, const HoleInTheWall& event, std::string_view why, const ReqTable& reqTable) {
    const double side = std::min(WIN_W / 5, WIN_H / 4), width = 4 * side + 20, height = side + 20;
    panel->size = {width, height};
    panel->moveTo((WIN_W - width) / 2, -height - 50); // which keeps it at the bottom
    panel->addChild({.shift = {10, 10}, .bgImage = "../textures/menu/promo/events/hitw_youlost2.tga"});
    auto message = panel->addChild({.pos = {width * event.messageLeft, height * 0.4},
                                    .size = {width * 0.35, height / 2 - 55},
                                    .uiColor = event.messageColor});
    if (event.messageShadow) message->uiShadowColor = *event.messageShadow;
    message->addAdaptedText(tr(why), {.shadow = event.messageOutline});

    const auto [anew, rewind] = inColumns(Area(panel, 10, 10).takeBottom(40), {REST, REST}, 10);
    MVMenu::spawnButton(panel, anew, tr("EVENTSNEWGAME"), [reqTable] {
        beginRun();
        loadEventMod();
        reqTable->ready = true;
    });
    MVMenu::spawnButton(panel, rewind, tr("EVENTSREWIND"), [reqTable] {
        rewindRun();
        reqTable->ready = true;
    });
}

StepFunction lostAtWall(const HoleInTheWall& event, std::string_view why) {
    return [&event, why](const ElementRef& view, const ReqTable& reqTable) {
        ignoreKeys(view);
        const ElementRef panel = view->addChild({.bgColor = MV_MENU_DEFAULT_BG_COLOR, .interactive = true});
        MVMenu::keepFilled(
            panel, [=, &event, panel = panel.get()] { fillLost(panel->shared_from_this(), event, why, reqTable); });
        freezeAfterWin();
    };
}
}

const std::vector<HoleInTheWall> holesInTheWall = {
    {.name = "devevuzororur",
     .messageLeft = 0.6,
     .messageColor = {1, 0.8, 0, 1},
     .messageShadow = {},
     .messageOutline = 1},
    {.name = "devevuzororur2"},
    {.name = "devevuzororur3", .head = "halloran"},
    {.name = "devevuzororur4", .title = title, .head = "hazel"},
    {.name = "devevuzororur5", .title = title, .head = "larkspur"},
    {.name = "devevuzororur6", .title = title, .head = "marrow"},
    {.name = "devevuzororur8", .title = title, .head = "rook", .isTranslated = true, .longestName = 35}};

StepFunctions holeSteps(const HoleInTheWall& event) {
    return {{"IntroOverlay", introToward(Vector3Base{1, passLine, 0})},
            {"OutroOverlay", outroOverlay},
            {"PrepareNewGame",
             prepareNewGame(
                 {.title = event.title, .isTranslated = event.isTranslated, .head = event.head, .resumeSkip = 4})},
            {"LoadReplay", loadWallRun},
            {"DeveVuZorOrur", throughTheWall},
            {"UploadEventEntry", uploadEventEntry({.entry = {.description = "Galvory's Deve vu zor Orur Event entry",
                                                             .longest = event.longestName}})},
            {"PlayerLostDM", lostAtWall(event, "EVENTSTRYNOTGETDISMEMBERED"_key)},
            {"PlayerLostOffPlatform", lostAtWall(event, "EVENTSTRYSTAYONPLATFORM"_key)}};
}
}
