#include "client/data/texts.h"
#include "client/menu/wait.h"
#include "client/menu/widgets.h"
#include "engine/draw.h"
#include "engine/platform.h"

namespace {

// An arc that grows to a ring while it turns, and shrinks again: two seconds a round.
void addSpinner(const ElementRef& mark, double inner, double outer, int slices, double rise = 0) {
    mark->addCustomDisplay(true, [mark = mark.get(), began = UIElement::clock, inner, outer, slices, rise] {
        const double round = std::fmod(UIElement::clock - began, 2);
        const double start = round <= 1 ? 180 * round : 540 * round - 720;
        const double sweep = round <= 1 ? 360 * round : 720 - 360 * round;
        setColor(mark->uiColor ? **mark->uiColor : UICOLORWHITE);
        draw_disk(mark->pos.x + mark->size.w / 2, mark->pos.y + mark->size.h / 2 - rise, inner, outer, slices, 1, start,
                  sweep, 0);
    });
}
}

UILoadingMark MVMenu::displayLoadingMark(const ElementRef& element, std::string_view message, double size) {
    UILoadingMark mark{element->addChild({})};
    addSpinner(mark.view, size * 0.7, size, is_mobile() ? 0 : 50, message.empty() ? 0 : 25);
    if (message.empty()) return mark;
    const double middle = mark.view->size.h / 2;
    mark.textView = mark.view->addChild({.pos = {10, middle + 5}, .size = {mark.view->size.w - 20, middle - 5}});
    mark.textView->addAdaptedText(message, {.align = CENTER});
    return mark;
}

void MVMenu::displayLoadingMarkSmall(const ElementRef& view, std::string_view message, int fontid, double loadScale,
                                     double fontScale) {
    const double size = std::min(loadScale, view->size.h);
    auto text = view->addChild({.pos = {size * 0.8, 0}, .size = {view->size.w - size * 1.2, view->size.h}});
    text->addAdaptedText(message, {.x = size * 0.7, .font = fontid, .maxscale = fontScale});
    const double width = getTextSize(*text).w;
    auto mark =
        view->addChild({.pos = {size * 0.8 + (text->size.w - width - size * 1.2) / 2, (view->size.h - size) / 2},
                        .size = {size, size}});
    addSpinner(mark, size / 3, size / 2, 360);
}

ElementRef MVMenu::awaitData(const ElementRef& view, AwaitedData data) {
    constexpr double patience = 15; // seconds
    auto wait = view->addChild({});
    displayLoadingMark(wait, data.message);
    wait->addCustomDisplay([wait, view, data, until = UIElement::clock + patience, isTold = false](bool first) mutable {
        if (first) return;
        if (data.isThere()) {
            wait->kill();
            return data.show();
        }
        if (isTold || !data.askAgain || UIElement::clock < until) return;
        isTold = true;
        offerToTryAgain(wait, [wait, view, data] {
            wait->kill();
            data.askAgain();
            awaitData(view, data);
        });
    });
    return wait;
}
