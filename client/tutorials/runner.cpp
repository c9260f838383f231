#include "client/base/files.h"
#include "client/base/guard.h"
#include "client/base/helpers.h"
#include "client/data/texts.h"
#include "client/menu/menu.h"
#include "client/tooltip/tooltip.h"
#include "client/touch/touch.h"
#include "client/tutorials/internal.h"
#include "client/ui/lend.h"
#include "client/ui/stage.h"
#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/hooks.h"
#include "engine/platform.h"
#include "engine/sound.h"
#include <algorithm>

// One step after the other: what it does to the game, what it waits for, and which one follows.

using namespace TutorialsInternal;

namespace Tutorials {
namespace {

// "READY%d3" is one of READY1 to READY3.
std::string chooseKey(const std::string& key) {
    std::string chosen, number;
    for (size_t i = 0; i < key.size();) {
        const size_t end = std::min(key.find_first_not_of("0123456789", i + 2), key.size());
        if (key.compare(i, 2, "%d") != 0 || end <= i + 2) {
            chosen += key[i++];
            continue;
        }
        if (number.empty()) {
            const int count = wholeNumber(key.substr(i + 2, end - i - 2));
            number = num(int(random_number() * count) + 1);
        }
        chosen += number;
        i = end;
    }
    return chosen;
}
const std::string* messageOf(const TutorialStep& step) {
    const std::string key = chooseKey(step.message);
    const std::string* forTouch = is_mobile() ? getMessage(key + "MOBILE") : nullptr;
    return forTouch ? forTouch : getMessage(key);
}

void prepareGame(const TutorialStep& step) {
    for (const TutorialOption& option : step.opts) Stage::setOption(option.name, option.value);
    if (!step.atmo.empty()) Atmospheres::LoadAtmo(step.atmo);
    if (!step.shader.empty()) lendShader(MainView, step.shader);
    if (step.progressstep) ++ProgressStep;
    if (step.newgame) startNewGame(step.mod);
    if (step.replay) loadReplay(*step.replay, step.cached);
    if (step.editgame) editGame();
    loadPlayers(step.loadplayers);
}

void moveWindows(const TutorialStep& step, const ElementRef& view, const ReqTable& reqTable) {
    if (step.introOverlay || step.outroOverlay) showOverlay(view, reqTable, !step.introOverlay);
    lockInput(step);
    if (step.showsaymessage || step.hidesaymessage) showMessageWindow(reqTable, !step.showsaymessage);
    if (step.showwaitbtn || step.hidewaitbtn) showWaitButton(!step.showwaitbtn);
    if (step.showhintmessage || step.hidehintmessage) showHintWindow(reqTable, !step.showhintmessage);
    if (step.showtaskmessage || step.hidetaskmessage) showTaskWindow(reqTable, !step.showtaskmessage);
    if (step.taskoptcomplete) taskOptComplete(*step.taskoptcomplete);
    unlockInput(step);
    if (step.enablecamera)
        enable_mouse_camera_movement();
    else if (step.disablecamera)
        disable_mouse_camera_movement();
    if (step.cameramode) set_camera_mode(*step.cameramode);
}

// A frame of the match at which the step ends whatever else it waits for. It counts from the next frame on: a step that
// leads to itself would begin again without end.
void awaitFrame(const ElementRef& view, int frame, Callback<void()> leave) {
    await(view, [frame, leave, begun = UIElement::clock] {
        if (UIElement::clock <= begun || UIElement::WorldState.match_frame < frame) return false;
        leave();
        return true;
    });
}
void endStep(const ElementRef& view) {
    view->kill();
    if (MainView3D) MainView3D->kill(true);
}
void goOn(const TutorialSteps& steps, int next) {
    if (next > int(steps.size()))
        showTutorialEnd();
    else
        runSteps(steps, next);
}

void waitFor(const TutorialSteps& steps, int current, const ElementRef& view, const ReqTable& reqTable) {
    const TutorialStep& step = *steps[current - 1];
    if (step.damage) reqDamage(view, reqTable, *step.damage);
    if (step.damageopt) reqDamage(view, reqTable, *step.damageopt, true);
    if (!step.dismember.empty()) reqDismember(view, reqTable, step.dismember);
    if (!step.fracture.empty()) reqFracture(view, reqTable, step.fracture);
    if (step.ghostmode) setGhostMode(*step.ghostmode);
    if (!step.message.empty() && !step.messageby.empty())
        showMessage(view, reqTable, messageOf(step), step.messageby);
    else if (!step.message.empty())
        showHint(reqTable, messageOf(step));
    if (!step.task.empty()) showTask(reqTable, getMessage(step.task));
    for (const TutorialTask& task : step.taskoptional) addOptionalTask(task, getMessage(task.text));
    for (const TutorialTask& task : step.taskadditional) addAdditionalTask(task, getMessage(task.text));
    if (step.marktaskcomplete) taskComplete();
    if (step.delay) reqDelay(view, reqTable, *step.delay);
    if (step.victory) reqVictory(view, reqTable);
    if (step.playframes) playFrames(view, reqTable, *step.playframes);
    moveJoints(step.moveplayer);
    if (step.playsound) play_sound(*step.playsound);
    if (step.failframe)
        awaitFrame(view, *step.failframe, [=, back = step.fallback.value_or(0)] {
            endStep(view);
            runSteps(steps, current - back);
        });
    if (step.proceedframe)
        awaitFrame(view, *step.proceedframe, [=] {
            endStep(view);
            goOn(steps, current + 1 + reqTable->skip);
        });
    for (const TutorialMoveRequirement& move : step.movejoint) reqJointMove(view, reqTable, move);
    if (step.waitbtn) reqButton(reqTable);
}

void runFunction(const TutorialStep& step, const ElementRef& view, const ReqTable& reqTable) {
    if (!step.customfuncfile) return;
    guarded([&] {
        const StepFunctions functions = step.customfuncfile();
        const auto function = functions.find(step.customfunc);
        if (function != functions.end())
            function->second(view, reqTable);
        else if (MV_MENU_DEBUG)
            Files::LogError("custom tutorial function " + step.customfunc + " not found!");
    });
}

void complete(const TutorialSteps& steps, int current, const ElementRef& view, const ReqTable& reqTable) {
    const TutorialStep& step = *steps[current - 1];
    const int skip = step.skip + reqTable->skip;
    removeStepHooks();
    endStep(view);
    if (step.fallback && !step.fallbackrequirement)
        runSteps(steps, current - *step.fallback);
    else
        goOn(steps, current + 1 + skip);
}
}

void runSteps(const TutorialSteps& steps, int currentStep) {
    if (!MVMenu::isAlive(MainView)) return;
    if (currentStep < 1 || currentStep > int(steps.size())) {
        Files::LogError("Tutorial " + CurrentTutorial + " has no step " + num(currentStep));
        quit();
        return MVMenu::showStatusMessage(tr("TUTORIALSSTEPMISSING"));
    }
    const TutorialStepRef step = CurrentStep = steps[currentStep - 1];
    step->isLoaded = false;
    const auto reqTable = std::make_shared<TutorialStepRequirements>();
    const ElementRef view = MainView->addChild({});
    if (MV_MENU_DEBUG) MVMenu::spawnLabel(view, {10, -40, 100, 30}, "s" + num(currentStep), {.align = LEFTMID});
    view->atEnd([] {
        remove_hook("post_draw3d", HookName);
        releaseButton();
    });
    add_hook("post_draw3d", HookName, [=] {
        if (reqTable->ready) complete(steps, currentStep, view, reqTable);
    });
    Tooltip::DestroyAndDeselect();

    prepareGame(*step);
    moveWindows(*step, view, reqTable);
    waitFor(steps, currentStep, view, reqTable);
    runFunction(*step, view, reqTable);
    if (is_mobile()) call_hook("spec_update");
    step->isLoaded = true;
    reqTable->ready = CheckRequirements(reqTable);
}
}
