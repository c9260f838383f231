#include "client/menu/place.h"
#include "client/replays/internal.h"
#include "engine/camera.h"
#include "engine/game.h"
#include "engine/platform.h"

// How fast a replay plays: from -1.5, backwards, to 4. The middle third of the slider is for 0 to 1.

using namespace ReplaysInternal;

namespace {

constexpr double slowest = -1.5, fastest = 4, nearly = 1e-9; // for sums that a rounding keeps from their goal

bool isPaused() { return UIElement::WorldState.game_paused != 0; }
// A paused replay goes on at the second one.
double shownSpeed() {
    const ReplaySpeed speed = get_replay_speed();
    return isPaused() ? speed.previous : speed.current;
}
void apply(double speed) {
    if (isPaused() || get_camera_mode().cache >= CAMERA_CACHE_MODE::RECORDING) return set_replay_speed(speed, false);
    unfreeze_game();
    set_replay_speed(speed);
}

// As it is written: two places below 1, one above.
double cut(double speed) {
    const double places = std::fabs(speed) > 1 ? 10 : 100;
    return std::trunc(speed * places + std::copysign(nearly, speed)) / places + 0.;
}

void addButtons(const ElementRef& title) {
    constexpr double side = 25, gap = 30;
    const double text = MVMenu::getTextSize(*title).w, middle = title->size.w / 2;
    if (text + 2 * gap + 2 * side >= title->size.w) return;
    const auto add = [&](double x, int direction) {
        auto button = MVMenu::spawnButton(title, {x, 0, side, side}, {}, [direction] {
            if (const auto speed = nextSpeed(shownSpeed(), direction)) apply(*speed);
        });
        button->addAdaptedText(direction > 0 ? "+" : "-", {.font = FONTS::LMEDIUM});
        button->addCustomDisplay([b = button.get()] { b->setActive(get_replay_cache() > 0); }, true);
    };
    add(middle - text / 2 - gap - side, -1);
    add(middle + text / 2 + gap, 1);
}
}

double ReplaysInternal::getSpeedFromSliderValue(double value) {
    const double speed = value < -0.75 ? -1 + 2 * (value + 0.75)
                         : value < 0   ? value / 0.75
                         : value <= 1  ? value
                         : value < 1.5 ? 1 + 2 * (value - 1)
                                       : 2 + 4 * (value - 1.5);
    return speed > -0.01 && speed < 0 ? 0 : speed;
}
double ReplaysInternal::getSliderValueFromSpeed(double speed) {
    if (speed > 2) return 1.5 + (speed - 2) / 4;
    if (speed > 1) return 1 + (speed - 1) / 2;
    if (speed < -1) return -0.75 + (speed + 1) / 2;
    return speed < 0 ? speed * 0.75 : speed;
}
std::optional<double> ReplaysInternal::nextSpeed(double speed, int direction) {
    for (const auto& [step, end] : {std::pair(0.01, 0.1), {0.1, 1.}})
        if (std::fabs(speed + step * direction) <= end + nearly)
            return std::round((speed + step * direction) * 1e6) / 1e6 + 0.;
    const double next = speed + 0.5 * direction;
    return next < slowest || next > fastest ? std::nullopt : std::optional(next);
}

bool ReplaysInternal::isHeld(const UISlider& slider) {
    return slider.knob->hoverState != BTN_NONE || slider.knob->parent->hoverState == BTN_DN;
}
void ReplaysInternal::followReplayCache(const SliderRef& slider) {
    slider->background->addCustomDisplay([s = slider.get()] {
        const bool isThere = get_replay_cache() > 0;
        if (s->knob->isActive() == isThere) return;
        if (s->knob->hoverState == BTN_DN) s->knob->btnUp(MOUSE_LEFT, 0, 0);
        for (const ElementRef& e : {s->knob->parent, s->knob}) e->setActive(isThere);
    });
}
void ReplaysInternal::markSlider(const UISlider& slider, const SliderMarks& marks) {
    const ElementRef& groove = slider.background;
    const bool isVertical = slider.settings.vertical;
    const double length = isVertical ? groove->size.h : groove->size.w, thickness = 6;
    const auto add = [&](double from, double to, double across, const Color& color) {
        const double x = from * length, y = (thickness - across) / 2, w = (to - from) * length;
        auto mark = groove->addChild(
            {.size = isVertical ? UIElementSize(across, w) : UIElementSize(w, across), .bgColor = color});
        isVertical ? placeFrom(*mark, y, x) : placeFrom(*mark, x, y);
    };
    add(marks.brightFrom, marks.brightTo, thickness, MV_MENU_DEFAULT_LIGHTER_COLOR);
    for (const auto& [at, size] : marks.lines)
        add(at - 1 / length, at + 1 / length, size, MV_MENU_DEFAULT_LIGHTER_COLOR);
    slider.knob->bgColor = MV_MENU_DEFAULT_LIGHTEST_COLOR;
    slider.knob->reload();
}

void Replays::spawnReplaySpeedSlider(const ElementRef& view) {
    const bool isVertical = is_mobile();
    auto panel = view->addChild({.bgColor = MV_MENU_DEFAULT_BG_COLOR, .shapeType = ROUNDED, .rounded = 5});
    const SliderSettings settings{.minValue = -1,
                                  .maxValue = 2,
                                  .minValueDisp = "-1.5",
                                  .maxValueDisp = "4",
                                  .decimal = 2,
                                  .textWidth = isVertical ? 16 : 30,
                                  .sliderRadius = 20,
                                  .showLabelOnHover = true,
                                  .vertical = isVertical};
    const SliderCallbacks callbacks{
        .sliderFunc = [](double value) { apply(cut(getSpeedFromSliderValue(value))); },
        .sliderLabelFunc = [](double value) { return num(cut(getSpeedFromSliderValue(value))); }};
    ElementRef title;
    Area rest = isVertical ? Area(panel, 5, 5) : Area(panel, 15, 0);
    if (isVertical)
        addPart(panel, rest.takeTop(rest.w, 5), {.bgImage = "../textures/menu/general/speedometer.tga"});
    else
        title = MVMenu::spawnLabel(panel, rest.takeTop(25), tr("REPLAYSREPLAYSPEED"),
                                   {.font = FONTS::LMEDIUM, .maxscale = 0.7});
    const SliderRef slider =
        MVMenu::spawnSlider2(panel, rest, getSliderValueFromSpeed(shownSpeed()), settings, callbacks);
    const auto at = [](double speed) { return (getSliderValueFromSpeed(speed) + 1) / 3; };
    markSlider(*slider, {.lines = {{at(-1), 20},
                                   {at(0), 20},
                                   {at(1), 20},
                                   {at(2), 20},
                                   {at(-0.5), 13},
                                   {at(0.5), 13},
                                   {at(-0.75), 9},
                                   {at(-0.25), 9},
                                   {at(0.25), 9},
                                   {at(0.75), 9}},
                         .brightFrom = at(0),
                         .brightTo = at(1)});
    followReplayCache(slider);
    panel->addCustomDisplay([s = slider.get()] {
        const double value = math::clamp(getSliderValueFromSpeed(shownSpeed()), -1, 2);
        if (value != s->lastVal && !isHeld(*s)) s->setValue(value);
    });
    if (title) addButtons(title);
}
