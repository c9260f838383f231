#include "client/menu/widgets.h"

namespace {

constexpr double slideTime = 0.5, fadeInTime = 0.25, fadeOutTime = 1; // seconds
constexpr double readableScale = 0.65 - 0.001;                        // steps of 0.05 reach it but for a rounding

// Slides in from below the window, stays until its end, fades and is gone.
void animate(const MVMenuStatusMessage& message) {
    const ElementRef& view = message.view;
    const double shown = UIElement::clock - message.startTime, over = UIElement::clock - message.endTime,
                 rest = WIN_H - view->size.h - std::max(10., SAFE_Y);
    view->moveTo((WIN_W - view->size.w) / 2,
                 shown < slideTime ? UITween::SineTween(view->pos.y, rest, shown / slideTime) : rest);
    const double alpha =
        over > 0 ? 1 - UITween::SineEaseOut(over / fadeOutTime) : UITween::SineEaseIn(shown / fadeInTime);
    view->bgColor->a = 0.8 * alpha;
    (*message.messageView->uiColor)->a = alpha;
    if (over >= fadeOutTime) view->kill();
}
}

void MVMenu::showStatusMessage(std::string_view text, double time) {
    if (StatusMessage) StatusMessage->view->kill();
    const double width = std::min(WIN_W / 2, 800.), height = 54;
    auto view = UIElement::make({.globalid = MV_MENU_MAIN_ISOPEN ? MV_MENU_MAIN_GLOBALID : MV_MENU_HUB_GLOBALID,
                                 .pos = {(WIN_W - width) / 2, WIN_H},
                                 .size = {width, height},
                                 .window = true,
                                 .bgColor = UICOLORBLACK,
                                 .shapeType = ROUNDED,
                                 .rounded = 5});
    auto message = view->addChild({.shift = {width / 10, height / 10}, .uiColor = UICOLORWHITE});
    const auto fit = [&] { message->addAdaptedText(text, {.font = FONTS::LMEDIUM, .maxscale = 0.9}); };
    for (fit(); message->textScale < readableScale && view->size.h < WIN_H * 0.75; fit()) {
        view->size.h += 10;
        message->size.h = view->size.h * 0.8;
        message->moveTo({}, view->size.h * 0.1);
    }

    const double now = UIElement::clock;
    StatusMessage = std::make_shared<MVMenuStatusMessage>(MVMenuStatusMessage{view, message, now, now + time + 0.5});
    view->addCustomDisplay([message = StatusMessage] { animate(*message); }, true);
}
