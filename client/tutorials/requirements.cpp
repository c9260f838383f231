#include "client/base/helpers.h"
#include "client/menu/menu.h"
#include "client/tooltip/tooltip.h"
#include "client/touch/touch.h"
#include "client/tutorials/internal.h"
#include "engine/game.h"
#include <algorithm>

// What a step waits for.

using namespace TutorialsInternal;

namespace {

ElementRef WaitingForButton; // until all else that the step waits for has happened

// A ball on a joint grows and fades, again and again. It begins just over the joint, which would show through it.
Element3DRef addMark(int player, int joint, double growth, double fading, double most) {
    auto mark = Tutorials::MainView3D->addChild({.size = {1.01, 1.01, 1.01},
                                                 .playerAttach = player,
                                                 .attachJoint = joint,
                                                 .shapeType = SPHERE,
                                                 .bgColor = {0.3, 0.1, 0.7, 1}});
    mark->addCustomDisplay(
        [mark = mark.get(), growth, fading, most, last = UIElement::clock]() mutable {
            const double passed = UIElement::clock - std::exchange(last, UIElement::clock);
            mark->size.x += passed * growth;
            mark->bgColor->a -= passed * fading;
            if (mark->size.x <= mark->size.y + most) return;
            mark->size.x = mark->size.y;
            mark->bgColor->a = 1;
        },
        true);
    return mark;
}

// An optional goal. With the last one its task is done, and the next step is left out.
void reach(const ReqTable& reqTable, const RequirementRef& requirement, int task) {
    requirement->optReady = true;
    const bool all =
        std::ranges::all_of(reqTable->records, [](const RequirementRef& r) { return !r->optional || r->optReady; });
    reqTable->skip = all;
    if (all) Tutorials::taskOptComplete(task);
}

void showMissingJoint(const std::string& name) {
    if (MV_MENU_DEBUG) print("No joint found with name " + name);
}
}

namespace TutorialsInternal {
bool CheckRequirements(const ReqTable& reqTable, std::string_view except) {
    const TutorialStepRef& step = Tutorials::CurrentStep;
    return step && step->isLoaded && !reqTable->records.empty() &&
           std::ranges::all_of(reqTable->records,
                               [except](const RequirementRef& r) { return r->ready || r->type == except; });
}

void pressButton() {
    const TutorialContinueButton pressed = Tutorials::ContinueButton;
    if (!pressed.req) return;
    releaseButton();
    Tutorials::meet(pressed.reqTable, pressed.req);
}
void releaseButton() {
    if (const ElementRef waiting = std::exchange(WaitingForButton, nullptr)) waiting->kill();
    TutorialContinueButton& button = Tutorials::ContinueButton;
    button.req = nullptr;
    button.reqTable = nullptr;
    if (MVMenu::isAlive(button.button)) button.button->deactivate();
}

}

namespace Tutorials {
RequirementRef addRequirement(const std::string& type, const ReqTable& reqTable) {
    reqTable->records.push_back(std::make_shared<TutorialStepRequirement>(type));
    return reqTable->records.back();
}
bool checkRequirements(const ReqTable& reqTable) { return CheckRequirements(reqTable); }
void meet(const ReqTable& reqTable, const RequirementRef& requirement) {
    requirement->ready = true;
    reqTable->ready = CheckRequirements(reqTable);
}

void reqButton(const ReqTable& reqTable) {
    const RequirementRef requirement = addRequirement("button", reqTable);
    const ElementRef& button = ContinueButton.button;
    if (!button->isDisplayed()) showWaitButton();
    releaseButton();
    WaitingForButton = button->addChild({.size = {0, 0}});
    await(WaitingForButton, [=] {
        if (!CheckRequirements(reqTable, "button")) return false;
        ContinueButton.req = requirement;
        ContinueButton.reqTable = reqTable;
        button->activate();
        return true;
    });
}

void reqDelay(const ElementRef& view, const ReqTable& reqTable, double seconds) {
    const RequirementRef requirement = addRequirement("delay", reqTable);
    await(view, [=, start = UIElement::clock] {
        const bool passed = UIElement::clock - start > seconds;
        if (passed) meet(reqTable, requirement);
        return passed;
    });
}

void reqDamage(const ElementRef& view, const ReqTable& reqTable, double damage, bool optional) {
    const RequirementRef requirement = addRequirement("damage", reqTable);
    requirement->ready = requirement->optional = optional;
    await(view, [=] {
        const auto info = get_player_info(uke);
        if (!info || info->injury <= damage) return false;
        if (optional) reach(reqTable, requirement, 0);
        meet(reqTable, requirement);
        return true;
    });
}

void reqDismember(const ElementRef& view, const ReqTable& reqTable, const std::string& name) {
    const auto joint = jointOf(name);
    if (!joint) return showMissingJoint(name);
    const RequirementRef requirement = addRequirement("dismember", reqTable);
    const Element3DRef mark = addMark(uke, *joint, 1. / 15, 5, 0.1);
    await(view, [=] {
        if (!get_joint_dismember(uke, *joint)) return false;
        meet(reqTable, requirement);
        mark->kill();
        return true;
    });
}

void reqFracture(const ElementRef& view, const ReqTable& reqTable, const std::string& name) {
    const auto joint = jointOf(name);
    if (!joint) return showMissingJoint(name);
    const RequirementRef requirement = addRequirement("fracture", reqTable);
    await(view, [=] {
        const bool broken = get_joint_fracture(uke, *joint);
        if (broken) meet(reqTable, requirement);
        return broken;
    });
}

void reqVictory(const ElementRef& view, const ReqTable& reqTable) {
    const RequirementRef requirement = addRequirement("victory", reqTable);
    await(view, [=, begun = UIElement::clock] {
        // The state of this frame may still be that of the game before.
        const bool won = UIElement::clock > begun && UIElement::WorldState.winner == WorldStateWinner::TORI;
        if (won) meet(reqTable, requirement);
        return won;
    });
}

void reqJointMove(const ElementRef& view, const ReqTable& reqTable, const TutorialMoveRequirement& move) {
    const RequirementRef requirement = addRequirement("jointmove", reqTable);
    requirement->ready = requirement->optional = move.opt;
    UnignoredJoints.push_back(move.joint);
    const Element3DRef mark = move.opt ? nullptr : addMark(tori, move.joint, 0.25, 1, 0.25);
    await(view, [=] {
        if (!Tooltip::IsTouchCommitted || get_joint_info(tori, move.joint).state != move.state) return false;
        if (const auto open = std::ranges::find(UnignoredJoints, move.joint); open != UnignoredJoints.end())
            UnignoredJoints.erase(open);
        if (move.opt) reach(reqTable, requirement, move.optTask);
        meet(reqTable, requirement);
        if (mark) mark->kill();
        return true;
    });
}

void playFrames(const ElementRef& view, const ReqTable& reqTable, int frames) {
    const RequirementRef requirement = addRequirement("playframes", reqTable);
    const WorldState world = get_world_state();
    const int count = std::max(frames, 1);
    const bool cached = ReplayCache && world.replay_mode; // a game may have begun since
    if (cached)
        set_replay_speed(TutorialsInternal::ReplaySpeed);
    else
        run_frames(std::max(count - world.replay_mode, 1));
    const int last = world.match_frame + count - !cached;
    EnterFrameCheck = [=] {
        if (get_world_state().match_frame < last) return;
        if (cached) set_replay_speed(0);
        EnterFrameCheck = nullptr;
        meet(reqTable, requirement);
    };
    view->atEnd([] { EnterFrameCheck = nullptr; });
}
}
