#include "client/data/texts.h"
#include "client/menu/layout.h"
#include "client/menu/wait.h"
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
    mark.textView = addPart(mark.view, inRows({mark.view, 10, 0}, {REST, REST}, 10)[1]);
    mark.textView->addAdaptedText(message, {.align = CENTER});
    return mark;
}

void MVMenu::displayLoadingMarkSmall(const ElementRef& view, std::string_view message, int fontid, double loadScale,
                                     double fontScale) {
    const double size = std::min(loadScale, view->size.h);
    const Area room(view, size * 0.8, 0, size * 0.4, 0);
    const ElementRef text = addPart(view, room);
    text->addAdaptedText(message, {.x = size * 0.7, .font = fontid, .maxscale = fontScale});
    Area before = centred(room, size);
    before.x -= getTextSize(*text).w / 2 + size * 0.1;
    addSpinner(addPart(view, before), size / 3, size / 2, 360);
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
