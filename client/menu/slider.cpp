#include "client/menu/layout.h"
#include "client/menu/place.h"
#include "engine/camera.h"
#include "engine/text.h"

namespace {

constexpr double bubbleScale = 0.5, fadeTime = 1;

struct Slider final : UISlider {
    SliderCallbacks callbacks;
    ElementRef track;
    double radius = 0;              // the knob's diameter
    double grabbed = 0;             // where the pointer holds the knob
    double bubbleClock = -fadeTime; // since when the bubble fades

    double along(const Point& p) const { return settings.vertical ? p.y : p.x; }
    double travel() const { return std::max(along({track->size.w, track->size.h}) - radius, 1.); }
    double range() const { return settings.maxValue - settings.minValue; }
    double inRange(double value) const { return std::clamp(value, settings.minValue, settings.maxValue); }
    void moveKnob(double to) const { settings.vertical ? knob->moveTo({}, to) : knob->moveTo(to); }
    void showBubble() {
        if (label->bgColor->a == 0) label->reload(); // above what was built later
        bubbleClock = UIElement::clock;
    }

    std::string textOf(double value) const {
        if (callbacks.sliderLabelFunc) return callbacks.sliderLabelFunc(value);
        const double places = std::pow(10, settings.decimal);
        return num(std::floor(value * places) / places);
    }
    void setValue(double value, bool updateLabel) override {
        lastVal = inRange(value);
        moveKnob((*lastVal - settings.minValue) / range() * travel());
        labelText = textOf(*lastVal);
        if (updateLabel) showBubble();
    }

    void press(double x, double y) {
        disable_mouse_camera_movement();
        grabbed = along(knob->getLocalPos(x, y));
        callbacks.onMouseDown();
    }
    // A press beside the knob takes it there, and the drag goes on.
    void pressTrack(double x, double y) {
        track->hoverState = BTN_NONE;
        knob->hoverState = BTN_DN;
        moveKnob(std::clamp(along(track->getLocalPos(x, y)) - radius / 2, 0., travel()));
        press(x, y);
        drag(x, y);
    }
    void drag(double x, double y) {
        if (knob->hoverState != BTN_DN) return;
        double to = std::clamp(along(track->getLocalPos(x, y)) - grabbed, 0., travel());
        if (settings.isBoolean) to = to > travel() / 2 ? travel() : 0;
        moveKnob(to);
        showBubble();
        const double value = to / travel() * range() + settings.minValue;
        if (value == lastVal) return;
        lastVal = value;
        labelText = textOf(value);
        callbacks.sliderFunc(value);
    }
    void release() {
        enable_mouse_camera_movement();
        showBubble();
        callbacks.onMouseUp();
    }
    void end() {
        if (knob->hoverState == BTN_DN) enable_mouse_camera_movement();
        callbacks = {}; // they may hold what holds the slider
    }

    void animateBubble() {
        if (knob->hoverState == BTN_DN || (settings.showLabelOnHover && knob->hoverState == BTN_HVR)) showBubble();
        label->bgColor->a = (*label->uiColor)->a = 1 - UITween::SineEaseIn((UIElement::clock - bubbleClock) / fadeTime);
        if (label->bgColor->a == 0) return label->str.clear();
        label->size.w = std::max(shownWidth(labelText, FONTS::LMEDIUM) * bubbleScale + 16, radius + 10);
        const ElementRef& bound = settings.boundParent;
        const bool isBelow = bound && bound->pos.y >= knob->pos.y - radius;
        placeFrom(*label, (radius - label->size.w) / 2, isBelow ? radius : -radius);
        label->updatePos();
    }
    void drawBubbleText() const {
        if (label->bgColor->a > 0) label->uiText(labelText, {.font = FONTS::LMEDIUM, .scale = bubbleScale});
    }
};
}

SliderRef MVMenu::spawnSlider2(const ElementRef& parent, const WidgetRect& rect, std::optional<double> value,
                               SliderSettings settings, SliderCallbacks callbacks) {
    auto s = std::make_shared<Slider>();
    const auto& o = s->settings = std::move(settings);
    const double w = rect.w.value_or(parent->size.w - 2 * rect.x), h = rect.h.value_or(parent->size.h - 2 * rect.y),
                 end = o.textWidth.value_or((o.vertical ? h : w) / 8);
    s->callbacks = std::move(callbacks);
    s->radius = o.sliderRadius.value_or(std::min(20., parent->size.h));

    auto area = parent->addChild({.pos = {rect.x, rect.y}, .size = {w, h}}, true);
    const auto write = [&](const Area& place, std::string_view text, int align) {
        spawnLabel(area, place, text, {.font = FONTS::LMEDIUM, .align = align, .maxscale = 0.7});
    };
    const auto [low, track, high] =
        o.vertical ? inRows(area, {end, REST, end}, 5) : inColumns(area, {end, REST, end}, 5);
    write(low, o.minValueDisp.empty() ? num(o.minValue) : o.minValueDisp, o.vertical ? CENTERBOT : RIGHTMID);
    write(high, o.maxValueDisp.empty() ? num(o.maxValue) : o.maxValueDisp, o.vertical ? CENTER : LEFTMID);
    if (!o.displayName.empty() && !o.vertical)
        write(inColumns(Area(area).takeTop(h / 2), {REST, REST, REST})[1], o.displayName, CENTERMID);

    s->track = addPart(area, track, {.interactive = true});
    constexpr double groove = 6;
    s->background = addPart(
        s->track,
        o.vertical ? centred(s->track, groove, track.h - s->radius) : centred(s->track, track.w - s->radius, groove),
        {.bgColor = MV_MENU_DEFAULT_DARKEST_COLOR, .shapeType = area->shapeType, .rounded = area->roundedInternal});
    s->knob = addPart(s->track, centred(s->track, s->radius),
                      {.bgColor = o.darkerMode ? MV_MENU_DEFAULT_DARKER_COLOR // for a light ground
                                               : MV_MENU_DEFAULT_LIGHTER_COLOR,
                       .hoverColor = MV_MENU_DEFAULT_LIGHTEST_COLOR,
                       .pressedColor = MV_MENU_DEFAULT_LIGHTEST_COLOR,
                       .inactiveColor = MV_MENU_DEFAULT_INACTIVE_COLOR,
                       .shapeType = ROUNDED,
                       .rounded = s->radius / 2,
                       .interactive = true});
    s->label = s->knob->addChild({.size = {s->radius, s->radius},
                                  .bgColor = MV_MENU_DEFAULT_LIGHTER_COLOR,
                                  .shapeType = ROUNDED,
                                  .rounded = 4,
                                  .uiColor = UICOLORWHITE});
    s->label->bgColor->a = 0;
    s->setValue(value.value_or(o.minValue), false);
    s->lastVal.reset();

    s->label->addCustomDisplay([s] { s->animateBubble(); }, true);
    s->label->addCustomDisplay([s] { s->drawBubbleText(); });
    s->track->addMouseDownHandler([s](int button, double x, double y) {
        if (button != MOUSE_RIGHT) s->pressTrack(x, y);
    });
    s->knob->addMouseHandlers([s](int, double x, double y) { s->press(x, y); }, [s] { s->release(); },
                              [s](double x, double y) { s->drag(x, y); }, {}, [s] { s->release(); });
    s->knob->killAction = [s] { s->end(); };
    return s;
}
