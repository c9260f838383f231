#include "client/base/guard.h"
#include "client/menu/place.h"
#include "client/tooltip/internal.h"
#include "client/ui/contrast.h"
#include "client/ui/listen.h"
#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/draw.h"
#include "engine/game.h"
#include "engine/keyboard.h"
#include "engine/options.h"
#include "engine/platform.h"

// The ring around a joint that a finger holds. Each side stands for a state.

namespace Tooltip {
namespace {

using namespace JOINT_STATE;

constexpr double TouchInputDelay = 0.1, TouchInputGrowDuration = 0.1; // seconds
constexpr double diameter = 150, deadZone = 50;

// The option "tooltipmode": which sides the ring has.
enum Layout { FOUR, SIDES, ENDS, NONE };

struct Side {
    int state;
    double angle; // of its middle: 0 is below, 90 at the right
};
constexpr Side allSides[] = {{FORWARD, 90}, {BACK, 270}, {HOLD, 180}, {RELAX, 0}};

struct Touch {
    int player = -1, joint = -1;
    std::optional<Point> middle = {}; // of the ring, while it is open
    bool isGrown = false;             // what the finger points at is set
} touch;
int InputMode = INPUT_TYPE::TOUCH;

void run(std::map<std::string, Callback<void()>> events) {
    for (const auto& [name, event] : events) guarded([&] { event(); });
}

bool hasSide(int layout, int state) {
    return layout == FOUR || (layout == SIDES) == (state == FORWARD || state == BACK);
}

// ---- A tap

int nextState(int state) {
    switch (get_option("mousebuttons")) {
    case 1:
        return get_shift_key_state() > 0 ? (state + 2) % 4 + 1 : state % 4 + 1;
    case 2:
        return state == HOLD ? RELAX : HOLD;
    default:
        return state == FORWARD ? BACK : FORWARD;
    }
}
void toggleJointState(int player, int joint) {
    set_joint_state(player, joint, nextState(get_joint_info(player, joint).state), true);
}

// The finger is lifted.
void SetTouchJointState() {
    if (touch.player >= 0 && !(touch.middle && touch.isGrown)) {
        toggleJointState(touch.player, touch.joint);
        run(OnTapEvents);
    }
    IsTouchCommitted = true;
    DestroyAndDeselect();
}

// ---- The ring

struct Wheel {
    Touch of;                  // the fighter and the joint
    int layout, state, before; // as it was set last, and when the ring opened
    double begun = clock_real();
    bool hasPulsed = false;
    Tint text = get_color_rgba(COLORS::TEXT), outline = outlineOf(get_color_rgba(COLORS::TEXT)); // light by night
};
using WheelRef = std::shared_ptr<Wheel>;

// Which state the finger points at: none near the middle.
std::optional<int> pointedAt(int layout) {
    if (!touch.middle) return {};
    const double x = MOUSE_X - touch.middle->x, y = MOUSE_Y - touch.middle->y;
    if (std::max(std::abs(x), std::abs(y)) < deadZone) return {};
    const bool isAside = layout == SIDES || (layout == FOUR && std::abs(x) > std::abs(y));
    if ((isAside ? x : y) == 0) return {};
    return isAside ? x > 0 ? FORWARD : BACK : y > 0 ? RELAX : HOLD;
}

void setState(Wheel& wheel, int state) {
    if (state == wheel.state || !touch.isGrown) return;
    if (!guarded([&] { set_joint_state(wheel.of.player, wheel.of.joint, state, true); })) return;
    play_haptics(0.6, HAPTICS::SELECTION);
    wheel.state = state;
    run(OnToggleWheelEvents);
}

void drawSector(const Point& middle, double inner, double outer, double angle, double sweep) {
    draw_disk(middle.x, middle.y, inner, outer, 0, 1, angle - sweep / 2, sweep, 0);
}

void draw(Wheel& wheel) {
    const double growing = UIElement::clock - wheel.begun - TouchInputDelay,
                 grown = UITween::SineEaseIn(growing / TouchInputGrowDuration);
    if (growing >= 0 && !std::exchange(wheel.hasPulsed, true)) play_haptics(0.2, HAPTICS::IMPACT);
    wheel.text->a = 0.7 * grown;
    wheel.outline->a = 0.8 * grown;

    const double outer = std::max(1., diameter / 2 * grown), inner = 0.7 * outer,
                 sweep = wheel.layout == FOUR ? 90 : 180;
    const int state = pointedAt(wheel.layout).value_or(wheel.before);
    for (const Side& side : allSides) {
        if (!hasSide(wheel.layout, side.state)) continue;
        set_color(0, 0, 0, 1);
        drawSector(*touch.middle, inner, outer, side.angle, sweep - 10);
        set_color(1, 1, 1, 1);
        drawSector(*touch.middle, inner + 1, outer - 1, side.angle, sweep - 12);
    }
    for (const Side& side : allSides) {
        if (side.state != state || !hasSide(wheel.layout, state)) continue;
        setColor(MV_MENU_DEFAULT_DARKER_COLOR);
        drawSector(*touch.middle, 0.95 * (inner + 1), 1.1 * (outer - 1), side.angle, sweep);
    }
    setState(wheel, state);
    touch.isGrown = grown == 1;
}

// The states' names stand around the ring.
void addLabels(const ElementRef& ring, const WheelRef& wheel) {
    constexpr double width = 400, height = 70, gap = 15, middle = diameter / 2, apart = middle + gap;
    for (const Side& side : allSides) {
        if (!hasSide(wheel->layout, side.state)) continue;
        const ElementRef text = ring->addChild({.size = {width, height}});
        text->addAdaptedText(get_joint_state_name(wheel->of.joint, side.state), {.font = FONTS::BIG,
                                                                                 .maxscale = 0.6,
                                                                                 .shadow = 4,
                                                                                 .col1 = wheel->text.share(),
                                                                                 .col2 = wheel->outline.share()});
        const UIElementSize size = MVMenu::getTextSize(*text);
        const double x = side.state == FORWARD ? apart + size.w / 2
                         : side.state == BACK  ? -apart - size.w / 2
                                               : 0,
                     y = side.state == RELAX  ? apart + size.h / 2
                         : side.state == HOLD ? -apart - size.h / 2
                                              : 0;
        placeFrom(*text, middle + x - width / 2, middle + y - height / 2);
    }
}

void follow(UIElement& ring) {
    const Vector3Base at = get_joint_screen_pos(touch.player, touch.joint);
    touch.middle = Point{at.x, at.y};
    ring.moveTo(at.x - diameter / 2, at.y - diameter / 2);
}

void showTouchControls() {
    if (get_world_state().replay_mode) TouchDeselect();
    if (isGripShown() || touch.player < 0) return;
    Destroy();
    IsTouchCommitted = false;
    const int layout = get_option("tooltipmode");
    if (layout == NONE) return SetTouchJointState();

    const int state = get_joint_info(touch.player, touch.joint).state;
    const auto wheel = std::make_shared<Wheel>(Wheel{touch, layout, state, state});
    const ElementRef ring = addToHolder({.size = {diameter, diameter}});
    follow(*ring);
    listen(ring, "pre_draw", [ring = ring.get()] { guarded([&] { follow(*ring); }); });
    disable_mouse_camera_movement();
    ring->killAction = enable_mouse_camera_movement;
    addLabels(ring, wheel);
    ring->addCustomDisplay(true, [wheel] { draw(*wheel); });
}

void touchJoint(int button) {
    if (!players_accept_input() || button != MOUSE_LEFT || !isTouched()) return;
    const WorldState world = get_world_state();
    touch = isJoint(world.selected_joint) ? Touch{world.selected_player, world.selected_joint} : Touch{};
    showTouchControls();
}
}

bool isTouched() { return is_mobile() && InputMode == INPUT_TYPE::TOUCH; }
bool isWheelOpen() { return touch.middle.has_value(); }
void TouchDeselect() { touch = {}; }

void addTouchHooks() {
    add_hook("mouse_button_down", HookName, touchJoint);
    add_hook("mouse_button_up", HookName, [] {
        if (players_accept_input() && isTouched()) return SetTouchJointState();
        IsTouchCommitted = true; // the turn has ended meanwhile
    });
    add_hook("input_type_change", HookName, [](int type) { InputMode = type; });
}
}
