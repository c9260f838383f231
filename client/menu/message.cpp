#include "client/menu/texts.h"
#include "client/menu/widgets.h"

namespace {

constexpr double slideTime = 0.5, fadeInTime = 0.25, fadeOutTime = 1; // seconds

// Slides in from below the window, stays until its end, fades and is gone.
void animate(const MVMenuStatusMessage& message) {
    const ElementRef& view = message.view;
    const double shown = UIElement::clock - message.startTime, over = UIElement::clock - message.endTime,
                 rest = WIN_H - view->size.h - std::max(10., SAFE_Y);
    if (view->pos.y > rest) view->moveTo({}, UITween::SineTween(view->pos.y, rest, shown / slideTime));
    const double alpha =
        over > 0 ? 1 - UITween::SineEaseOut(over / fadeOutTime) : UITween::SineEaseIn(shown / fadeInTime);
    view->bgColor->a = 0.8 * alpha;
    (*message.messageView->uiColor)->a = alpha;
    if (over >= fadeOutTime) view->kill();
}

constexpr double MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR;

// The last word is for five and more in Russian.
struct Unit {
    double length, least;
    std::string_view one, many, manyRussian;
};
constexpr Unit units[] = {
    {365 * DAY, 365 * DAY, "REWARDSTIMEYEAR"_key, "REWARDSTIMEYEARS"_key, "REWARDSTIMEYEARSRUS"_key},
    {30 * DAY, 3 * 30.4 * DAY, "", "REWARDSTIMEMONTHS"_key, "REWARDSTIMEMONTHSRUS"_key}, // one or two are told in weeks
    {7 * DAY, 7 * DAY, "REWARDSTIMEWEEK"_key, "REWARDSTIMEWEEKS"_key, "REWARDSTIMEWEEKSRUS"_key},
    {DAY, DAY, "REWARDSTIMEDAY"_key, "REWARDSTIMEDAYS"_key, "REWARDSTIMEDAYSRUS"_key},
    {HOUR, HOUR, "REWARDSTIMEHOUR"_key, "REWARDSTIMEHOURS"_key, "REWARDSTIMEHOURSRUS"_key},
    {MINUTE, MINUTE, "REWARDSTIMEMINUTE"_key, "REWARDSTIMEMINUTES"_key, "REWARDSTIMEMINUTESRUS"_key},
};

const std::string& unitWord(const Unit& unit, double count) {
    if (count == 1) return tr(unit.one);
    return tr(count >= 5 && MVMenu::textLanguage() == "russian" ? unit.manyRussian : unit.many);
}
}

void MVMenu::showStatusMessage(std::string_view text, double time) {
    if (StatusMessage) StatusMessage->view->kill();
    const double width = std::min(WIN_W / 2, 800.), height = 54;
    auto view = UIElement::make({.globalid = MV_MENU_MAIN_ISOPEN ? MV_MENU_MAIN_GLOBALID : MV_MENU_HUB_GLOBALID,
                                 .pos = {(WIN_W - width) / 2, WIN_H},
                                 .size = {width, height},
                                 .bgColor = UICOLORBLACK,
                                 .shapeType = ROUNDED,
                                 .rounded = 5});
    auto message = view->addChild({.shift = {width / 10, height / 10}, .uiColor = UICOLORWHITE});
    const auto fit = [&] { message->addAdaptedText(text, {.font = FONTS::LMEDIUM, .maxscale = 0.9}); };
    for (fit(); message->textScale < 0.65 && view->size.h < WIN_H * 0.75; fit()) {
        view->size.h += 10;
        message->size.h = view->size.h * 0.8;
        message->moveTo({}, view->size.h * 0.1);
    }

    const double now = UIElement::clock;
    StatusMessage = std::make_shared<MVMenuStatusMessage>(MVMenuStatusMessage{view, message, now, now + time + 0.5});
    view->addCustomDisplay([message = StatusMessage] { animate(*message); }, true);
}

std::string MVMenu::getTime(double seconds, int cut) {
    double left = std::ceil(seconds);
    std::string text;
    int groups = 0;
    const auto add = [&](double count, const std::string& word) {
        if (groups++) text += " ";
        text += num(count) + " " + word;
    };
    for (const Unit& unit : units) {
        if (left < unit.least || (cut > 0 && groups == cut)) continue;
        const double count = std::floor(left / unit.length);
        add(count, unitWord(unit, count));
        left -= count * unit.length;
    }
    if (groups == 0 && left > 0) add(left, tr("REWARDSTIMESECONDS"));
    return text;
}
