#include "client/data/player.h"
#include "client/menu/menu.h"
#include "client/menu/window.h"
#include "client/touch/touch.h"
#include "client/tutorials/internal.h"
#include "engine/console.h"
#include "engine/draw.h"
#include "engine/hooks.h"
#include "engine/platform.h"
#include <cmath>

// The second lesson: Uke is a punching bag, and every frame counts.

using namespace TutorialsInternal;

namespace {

constexpr int achievement = 788;
constexpr double wholeTime = 500; // match frames

// Both stay until they are hidden, and fade with one colour.
ElementRef damageMeter, timer;

StepFunction requireKeyPress(char key) {
    return [key](const ElementRef& view, const ReqTable& reqTable) {
        waitForKey(view, reqTable, {.key = key, .cap = keyCapPlace(key)});
    };
}

// Ready is seen meanwhile, and can't be used.
void requireHoldAll(const ElementRef& view, const ReqTable& reqTable) {
    const RequirementRef requirement = Tutorials::addRequirement("keypress", reqTable);
    const ElementRef& ready = MVHud::CommitStepButtonHolder;
    if (!ready->displayed) {
        MVHud::setVisible({ready}, true);
        coverButton(view, ready, {})->atEnd([] { MVHud::setVisible({MVHud::CommitStepButtonHolder}, false); });
    }
    addRing(view, MVHud::HoldAllButtonHolder);
    coverButton(
        view, MVHud::HoldAllButtonHolder, [=] { Tutorials::meet(reqTable, requirement); }, true);
}

void waitSmallButton(const ElementRef& view, const ReqTable& reqTable) {
    const RequirementRef requirement = Tutorials::addRequirement("custom", reqTable);
    const ElementRef& like = Tutorials::ContinueButton.button;
    const double side = MVHud::DefaultSmallerButtonSize();
    const ElementRef button = view->addChild({.pos = {-2.05 * MVHud::DefaultButtonSize(), -3.15 * side},
                                              .size = {side, side},
                                              .bgColor = like->bgColor,
                                              .hoverColor = *like->hoverColor,
                                              .pressedColor = *like->pressedColor,
                                              .shapeType = ROUNDED,
                                              .rounded = side,
                                              .interactive = true,
                                              .hoverSound = like->hoverSound});
    addPulse(button, true);
    button->addChild({.shift = {side / 6, side / 6},
                      .bgImage = "../textures/menu/general/buttons/playpause.tga",
                      .imageAtlas = true,
                      .atlas = {0, 0, 128, 128}});
    button->addMouseUpHandler([=] { Tutorials::meet(reqTable, requirement); });
}

// He stays upright where he is.
void punchingBag() {
    usage_event("tutorial2lockbag");
    const Vector3Base place = get_body_info(uke, BODYPARTS::GROIN).pos;
    add_hook("enter_frame", Tutorials::StaticHook, [place] {
        set_body_pos(uke, BODYPARTS::GROIN, place.x, place.y, place.z);
        set_body_rotation(uke, BODYPARTS::GROIN, 0, 0, 0);
    });
    MVHud::ToggleReadyLongPress(true);
}

void fadeIn(const ElementRef& element) {
    await(element, [element = element.get()] {
        double& alpha = (*element->uiColor)->a;
        alpha = std::min(1., alpha + fadeStep());
        return alpha == 1;
    });
}

void showDamageBar() {
    if (damageMeter) damageMeter->kill();
    damageMeter = Tutorials::MainView->addChild({});
    MVMenu::keepPlaced(
        damageMeter, [](const Area& view) { return Area(view, std::max(SAFE_X, 10.), 7).takeTop(40).takeRight(440); });
    damageMeter->uiColor = Tint(UICOLORTORI.r, UICOLORTORI.g, UICOLORTORI.b, 0).share();
    auto name = damageMeter->addChild({.pos = {0, 42}, .size = {440, 25}});
    const std::string& me = MV_MENU_PLAYER_INFO.username;
    name->addAdaptedText(me.empty() ? "Damage" : me, {.align = RIGHTMID});
    damageMeter->addCustomDisplay(true, [meter = damageMeter.get()] {
        const auto info = get_player_info(uke);
        meter->uiText(num(std::ceil(info ? info->injury : 0)), {.font = FONTS::BIG, .align = RIGHTMID});
    });
    fadeIn(damageMeter);
}

void showTimer() {
    if (timer) timer->kill();
    timer = Tutorials::MainView->addChild({.size = {WIN_W, 90}});
    timer->uiColor = Tint(1, 0.8, 0, 0).share();
    timer->uiShadowColor = Color{1, 1, 1, 0.4};
    timer->addCustomDisplay(true, [timer = timer.get(), start = get_world_state().match_frame](bool first) {
        if (first) return;
        // The meter leaves first, and takes the timer with it.
        if (MVMenu::isAlive(damageMeter) && (*damageMeter->uiColor)->a < (*timer->uiColor)->a)
            (*timer->uiColor)->a = (*damageMeter->uiColor)->a;
        const double passed = UIElement::WorldState.match_frame - start, left = std::max(0., wholeTime - passed);
        set_color(1, left / 650, 0, (*timer->uiColor)->a / 3);
        if (left > 0)
            draw_disk(timer->pos.x + timer->size.w / 2, timer->pos.y + timer->size.h / 2 + 3, timer->size.h / 10,
                      timer->size.h / 2 - 5, 100, 1, 180 + passed * 360 / wholeTime, left * 360 / wholeTime, 0);
        timer->uiText(num(left), {.font = FONTS::BIG});
    });
    fadeIn(timer);
}

void hideDamageAndTimerBars(const ElementRef& view, const ReqTable& reqTable) {
    const RequirementRef requirement = Tutorials::addRequirement("animationOutro", reqTable);
    await(view, [=] {
        bool isGone = true;
        for (const ElementRef& shown : {damageMeter, timer}) {
            if (!MVMenu::isAlive(shown)) continue;
            double& alpha = (*shown->uiColor)->a;
            alpha -= fadeStep();
            if (alpha <= 0)
                shown->kill();
            else
                isGone = false;
        }
        if (isGone) Tutorials::meet(reqTable, requirement);
        return isGone;
    });
}

void unloadStaticHook(const ElementRef& view, const ReqTable& reqTable) {
    remove_hooks(Tutorials::StaticHook);
    hideDamageAndTimerBars(view, reqTable);
}
void unloadStaticHookWithAchievement(const ElementRef& view, const ReqTable& reqTable) {
    usage_event("tutorial2achievement");
    unloadStaticHook(view, reqTable);
    award_achievement(achievement);
}
}

StepFunctions TutorialsInternal::punching() {
    const auto choose = [](StepFunction byKeys, StepFunction byTouch) { return is_mobile() ? byTouch : byKeys; };
    return {
        {"RequireKeyPressC", choose(requireKeyPress('c'), requireHoldAll)},
        {"RequireKeyPressSpace", choose(requireKeyPress(' '), waitForReady)},
        {"LockPunchingBag", punchingBag},
        {"ClearStaticHooks", unloadStaticHook},
        {"ClearStaticHooksAch", unloadStaticHookWithAchievement},
        {"ShowDamageBar", showDamageBar},
        {"ShowTimer", showTimer},
        {"ShowDamageAndTimer",
         [] {
             showTimer();
             showDamageBar();
         }},
        {"HideDamageTimer", hideDamageAndTimerBars},
        {"WaitButtonMini",
         choose([](const ElementRef&, const ReqTable& reqTable) { Tutorials::reqButton(reqTable); }, waitSmallButton)}};
}
