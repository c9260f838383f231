#include "client/menu/place.h"
#include "client/replays/internal.h"
#include "client/touch/touch.h"
#include "engine/camera.h"
#include "engine/console.h"
#include "engine/game.h"
#include "engine/platform.h"

// Where the replay stands, and the camera's keyframes over it: a click on one leads there, the right button changes it.

using namespace ReplaysInternal;

namespace {

constexpr int afterwards = 98; // frames that a replay runs on after the match's end

const WorldState& worldNow() { return UIElement::WorldState; }

struct Timeline {
    int length = worldNow().game_frame; // the match's
    SliderRef slider = {};
    double speed = 0; // before the player held it
    ElementRef markers = {};
    int keyframes = 0;                // as many as there are markers
    std::optional<int> offered;       // the frame whose editor the touch HUD offers
    std::optional<double> plays = {}; // since when
    bool hasHinted = false;
};
using TimelineRef = std::shared_ptr<Timeline>;

void hold(Timeline& t) {
    t.speed = get_replay_speed().current;
    if (t.speed <= 0) return;
    freeze_game();
    set_replay_speed(0);
}
void release(const Timeline& t) {
    if (t.speed <= 0) return;
    unfreeze_game();
    set_replay_speed(t.speed);
}

// ---- Keyframes

void loadKeyframes(const TimelineRef& t);

// Plays it up to here again, so that the camera goes its new way.
void onKeyframeUpdated(const TimelineRef& t) {
    const WorldState before = get_world_state();
    rewind_replay();
    rewind_replay_to_frame(before.match_frame);
    if (before.game_paused) toggle_game_pause();
    loadKeyframes(t);
}

double placeOf(const Timeline& t, int frame) {
    return t.slider->background->size.w * frame / (t.length + afterwards + 1);
}

// In steps of 0.05, of 0.1 from 1 on and of 0.25 from 2 on.
double keyframeSpeed(double sliderValue) {
    const double speed = getSpeedFromSliderValue(sliderValue), steps = sliderValue <= 1    ? 20
                                                                       : sliderValue < 1.5 ? 10
                                                                                           : 4;
    return std::floor(speed * steps + 1e-9) / steps;
}

// Over the keyframe's marker, but not far beyond the groove. A press beside it closes it.
ElementRef spawnEditor(const TimelineRef& t, const CameraKeyFrame& keyframe, const UIElementSize& size) {
    const ElementRef& groove = t->slider->background;
    const double left = groove->pos.x, first = left - 60, last = left + groove->size.w + 60 - size.w,
                 x = math::clamp(left + placeOf(*t, keyframe.frame) - size.w / 2, first, std::max(first, last));
    auto catcher = UIElement::make({.size = {WIN_W, WIN_H}, .interactive = true});
    const auto close = [catcher] { catcher->kill(); };
    catcher->addMouseDownHandler(close);
    t->markers->parent->atEnd(close);
    return catcher->addChild({.pos = {x, groove->pos.y - 45 - size.h},
                              .size = size,
                              .bgColor = MV_MENU_DEFAULT_BG_COLOR,
                              .shapeType = ROUNDED,
                              .rounded = 5,
                              .uiColor = UICOLORWHITE,
                              .interactive = true});
}

void addSpeed(const ElementRef& panel, const Area& place, const std::shared_ptr<CameraKeyFrame>& edited,
              Callback<void()> save) {
    const SliderRef speed =
        MVMenu::spawnSlider2(panel, place, getSliderValueFromSpeed(edited->speed),
                             {.minValue = 0.05,
                              .maxValue = 2,
                              .minValueDisp = "0.05x",
                              .maxValueDisp = "4x",
                              .textWidth = 40,
                              .sliderRadius = 20,
                              .showLabelOnHover = true},
                             {.sliderFunc = [edited](double value) { edited->speed = keyframeSpeed(value); },
                              .onMouseUp = std::move(save),
                              .sliderLabelFunc = [](double value) { return num(keyframeSpeed(value)); }});
    markSlider(
        *speed,
        {.lines = {{1. / 8, 9}, {2. / 8, 13}, {3. / 8, 9}, {4. / 8, 20}, {5. / 8, 13}, {6. / 8, 20}, {7. / 8, 20}},
         .brightTo = 0.5});
}

void showKeyframeManage(const TimelineRef& t, const CameraKeyFrame& keyframe) {
    const double top = is_mobile() ? 44 : 32;
    const ElementRef panel = spawnEditor(t, keyframe, {350, top + 70});
    Area rest(panel, 5, 4);
    const auto [frame, remover] = inColumns(rest.takeTop(top - 6, 2), {0.65 * panel->size.w - 5, REST});
    const auto [speedLabel, speed] = inColumns(rest.takeTop(30, 3), {panel->size.w / 3 - 5, REST});
    const auto [interpolation, between, box, margin] = inColumns(rest.takeTop(30), {REST, 15, 26, 4});

    const auto edited = std::make_shared<CameraKeyFrame>(keyframe);
    const auto save = [t, edited] {
        save_camera_keyframe(edited->frame, edited->speed, false, edited->interpolate);
        onKeyframeUpdated(t);
    };
    const auto write = [&](const Area& place, const std::string& text) {
        MVMenu::spawnLabel(panel, Area(place, 5, 0, 0, 0), text,
                           {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.75});
    };
    write(frame, tr("REPLAYKEYFRAMEFRAME") + " " + num(keyframe.frame));
    MVMenu::spawnButton(panel, remover, tr("WORDDELETE"), [t, panel, frame = keyframe.frame] {
        delete_camera_keyframe(frame);
        panel->parent->kill();
        onKeyframeUpdated(t);
    });
    write(speedLabel, tr("REPLAYSREPLAYSPEED"));
    addSpeed(panel, speed, edited, save);
    write(interpolation, tr("REPLAYKEYFRAMEINTERPOLATION"));
    MVMenu::spawnToggle2(panel, centred(box, box.w), keyframe.interpolate, [edited, save](bool isOn) {
        edited->interpolate = isOn;
        save();
    });
}

// On touch devices a button opens the editor while the replay stands there.
void offerEditor(const TimelineRef& t, const CameraKeyFrame& keyframe) {
    t->offered = keyframe.frame;
    MVHud::offerKeyframeEditor([t, keyframe] { showKeyframeManage(t, keyframe); });
}
void dropOffer(Timeline& t) {
    t.offered.reset();
    MVHud::offerKeyframeEditor();
}

// A finger that rests on a marker opens the editor, one that taps it goes there.
void letBeTouched(const ElementRef& marker, const TimelineRef& t, const CameraKeyFrame& keyframe) {
    const Shared<double> since = 0.; // when it was pressed; 0 after the editor has opened
    marker->addMouseDownHandler([since] { *since = UIElement::clock; });
    marker->addCustomDisplay([m = marker.get(), since, t, keyframe] {
        if (m->hoverState != BTN_DN || !*since || UIElement::clock - *since <= UIElement::longPressDuration) return;
        *since = 0;
        play_haptics(0.2, HAPTICS::IMPACT);
        showKeyframeManage(t, keyframe);
    });
    marker->addMouseUpHandler([since, t, keyframe] {
        if (!*since) return;
        rewind_replay_to_frame(keyframe.frame);
        offerEditor(t, keyframe);
    });
    if (keyframe.frame == worldNow().match_frame) offerEditor(t, keyframe);
}

void addMarker(const TimelineRef& t, const CameraKeyFrame& keyframe) {
    constexpr double size = 16, large = 24, above = 6; // over the groove
    const double x = placeOf(*t, keyframe.frame);
    placeFrom(*t->markers->addChild({.size = {2, size}, .bgColor = MV_MENU_DEFAULT_LIGHTEST_COLOR}), x - 1, -size);
    auto marker = t->markers->addChild({.size = {size, size},
                                        .bgImage = "../textures/menu/general/buttons/square45.tga",
                                        .disableUnload = true,
                                        .interactive = true});
    placeFrom(*marker, x - size / 2, -above - size);
    marker->addCustomDisplay(
        [m = marker.get(), x] {
            const double now = m->hoverState == BTN_NONE
                                   ? size
                                   : UITween::LinearTween(m->size.w, large, 5 * (UIElement::clock - m->hoverClock));
            if (now == m->size.w) return;
            m->size = {now, now};
            placeFrom(*m, x - now / 2, -above - now);
        },
        true);
    marker->addMouseUpRightHandler([t, keyframe] { showKeyframeManage(t, keyframe); });
    if (is_mobile()) return letBeTouched(marker, t, keyframe);
    marker->addMouseUpHandler([frame = keyframe.frame] { rewind_replay_to_frame(frame); });
    MVMenu::displayPopup(marker, num(keyframe.frame), {.side = POPUP_ABOVE});
}

void tellOfKeyframes() { set_hint_override(is_mobile() ? tr("CAMERAKEYFRAMESHINTMOBILE") : tr("CAMERAKEYFRAMESHINT")); }
void loadKeyframes(const TimelineRef& t) {
    if (t->markers->destroyed) return;
    t->markers->kill(true);
    dropOffer(*t); // its keyframe may have been changed
    const std::vector<CameraKeyFrame> keyframes = get_camera_keyframes();
    for (const CameraKeyFrame& keyframe : keyframes) addMarker(t, keyframe);
    t->keyframes = int(keyframes.size());
    t->slider->knob->reload();
    if (!keyframes.empty()) tellOfKeyframes();
}

// ---- Each frame

void hint(Timeline& t) {
    constexpr double after = 15; // seconds
    if (t.hasHinted || !worldNow().replay_mode || worldNow().game_type == GameType::MULTIPLAYER) return;
    if (!t.plays) t.plays = UIElement::clock;
    if (UIElement::clock - *t.plays <= after) return;
    t.hasHinted = true;
    tellOfKeyframes();
}

void follow(const TimelineRef& t) {
    if (get_camera_keyframes_count() != t->keyframes) loadKeyframes(t);
    hint(*t);
    if (worldNow().game_frame != t->length) return Replays::spawnReplayAdvancedGui();
    if (t->offered && t->offered != worldNow().match_frame) dropOffer(*t);
    if (t->slider->lastVal != worldNow().match_frame && !isHeld(*t->slider))
        t->slider->setValue(worldNow().match_frame);
}
}

void Replays::spawnReplayProgressSlider(const ElementRef& view) {
    auto panel = view->addChild({.bgColor = MV_MENU_DEFAULT_BG_COLOR, .shapeType = ROUNDED, .rounded = 5});
    const auto [title, place] = inRows({panel, 15, 0}, {25, REST});
    MVMenu::spawnLabel(panel, title, tr("REPLAYSREPLAYPROGRESS"), {.font = FONTS::LMEDIUM, .maxscale = 0.7});
    const auto t = std::make_shared<Timeline>();
    t->slider = MVMenu::spawnSlider2(
        panel, place, worldNow().match_frame,
        {.maxValue = double(t->length + afterwards), .textWidth = 30, .sliderRadius = 20, .showLabelOnHover = true},
        {.sliderFunc = [](double frame) { rewind_replay_to_frame(int(frame)); },
         .onMouseDown = [t] { hold(*t); },
         .onMouseUp = [t] { release(*t); }});
    markSlider(*t->slider, {.brightFrom = double(t->length) / (t->length + afterwards + 1), .brightTo = 1});
    t->markers = t->slider->background->addChild({});
    loadKeyframes(t);
    followReplayCache(t->slider);
    panel->addCustomDisplay([t] { follow(t); });
}
