#include "client/touch/touch.h"
#include "client/tutorials/internal.h"
#include "client/ui/listen.h"
#include "engine/draw.h"
#include "engine/game.h"
#include <cmath>

// What the lessons ask for on touch screens, in place of keys.

namespace TutorialsInternal {
void addRing(const ElementRef& view, const ElementRef& holder) {
    constexpr double growth = 15; // each second, and at most
    inEachFrame(view, [=, start = UIElement::clock] {
        const double grown = std::fmod((UIElement::clock - start) * growth, growth), radius = holder->size.w / 2;
        setColor(MV_MENU_DEFAULT_BG_COLOR, 1 - grown / growth);
        draw_disk(holder->pos.x + radius, holder->pos.y + radius, radius - 1, radius + grown, 0, 1, 0, 360, 0);
    });
}

ElementRef coverButton(const ElementRef& view, const ElementRef& holder, Callback<void()> tapped, bool isClickThrough) {
    holder->updatePos();
    const ElementRef cover =
        view->addChild({.pos = holder->pos, .size = holder->size, .interactive = true, .clickThrough = isClickThrough});
    cover->addMouseUpHandler(std::move(tapped));
    cover->addCustomDisplay(true, [cover = cover.get()] {
        if (cover->hoverState == BTN_DN) return;
        cover->deactivate(); // the button may have come into view since, and would be touched first
        cover->activate();
    });
    return cover;
}

void waitForHoldAll(const ElementRef& view, const ReqTable& reqTable) {
    addRing(view, MVHud::HoldAllButtonHolder);
    waitForJointChange(view, reqTable, "waitrelaxall");
}

void waitForReady(const ElementRef& view, const ReqTable& reqTable) {
    const RequirementRef requirement = Tutorials::addRequirement("keypress", reqTable);
    coverButton(view, MVHud::CommitStepButtonHolder, [=] {
        step_game();
        Tutorials::meet(reqTable, requirement);
    });
}
}
