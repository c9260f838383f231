#include "engine/camera.h"
#include "client/menu/place.h"
#include "client/touch/internal.h"
#include "engine/hooks.h"
#include "engine/world.h"

// The camera's buttons at the bottom left, and the stick that slides a free camera.

using namespace MVHudInternal;

namespace {

Callback<void()> editKeyframe; // while the replay stands on one

bool isReplay() { return !TUTORIAL_ISACTIVE && get_world_state().replay_mode != 0; }
bool isEditable() {
    if (!isReplay()) editKeyframe = nullptr;
    return editKeyframe && !isCameraFree(); // the stick takes the room
}

ElementRef addButton(const ElementRef& holder, const char* image, Callback<void()> action) {
    const ElementRef button = generateTouchButton(holder, {.image = image}).button;
    button->addMouseUpHandler(std::move(action));
    return button;
}

// ---- The modes

void turnCamera() {
    if (get_camera_mode().mode != CAMERA_MODE::DEFAULT) return set_camera_mode(CAMERA_MODE::DEFAULT);
    const WorldState world = get_world_state();
    runCmd("zp " + num((world.selected_player + 1) % std::max(world.num_players, 1)));
    enable_mouse_camera_movement();
}

std::vector<HoldMenuEntry> cameraModes() {
    constexpr std::pair<int, std::string_view> modes[] = {{CAMERA_MODE::UKE, "CAMERAUKE"_key},
                                                          {CAMERA_MODE::TORI, "CAMERATORI"_key},
                                                          {CAMERA_MODE::FREE, "CAMERAFREE"_key},
                                                          {CAMERA_MODE::DEFAULT, "CAMERADEFAULT"_key}};
    std::vector<HoldMenuEntry> entries;
    for (const auto& [mode, text] : modes) {
        entries.push_back({.text = tr(text)});
        if (get_camera_mode().mode != mode) entries.back().action = [mode] { set_camera_mode(mode); };
    }
    return entries;
}

// ---- The stick

struct Stick {
    ElementRef ring, knob;
    Vector2 grip = {}; // where the finger holds the knob, from its middle
    Vector2 pull = {}; // from the knob back to the ring's middle; 1 is half the ring's side
};
using StickRef = std::shared_ptr<Stick>;

void placeKnob(const Stick& stick, const Vector2Base& toMiddle) {
    const double rest = (stick.ring->size.w - stick.knob->size.w) / 2;
    placeFrom(*stick.knob, rest - toMiddle.x, rest - toMiddle.y);
}

void drag(Stick& stick, double x, double y) {
    const double half = stick.ring->size.w / 2;
    const Point finger = stick.ring->getLocalPos(x, y);
    const Vector2 toMiddle =
        Vector2::New(half - finger.x + stick.grip.x, half - finger.y + stick.grip.y).clampMagnitude(half * 2 / 3);
    placeKnob(stick, toMiddle);
    stick.pull = toMiddle.multiply(1 / half);
}

void release(Stick& stick) {
    placeKnob(stick, {});
    stick.pull = {};
    remove_hooks(MVHud::HookNameCamera);
    enable_mouse_camera_movement();
}

// The camera and what it looks at move together, so that it doesn't turn.
void slide(const Vector2& pull) {
    const double CameraJoystickSensitivity = 0.075 * UIElement::frames; // at a pull of 1
    const CameraInfo camera = get_camera_info();
    const Vector3 pos{camera.pos}, target{camera.lookat}, forward = target.add(pos.multiply(-1));
    const Vector3 side = Vector3::New(forward.y, -forward.x).normalize(), down = forward.cross(side).normalize();
    const Vector3 way =
        side.multiply(-pull.x * CameraJoystickSensitivity).add(down.multiply(-pull.y * CameraJoystickSensitivity));
    const Vector3 newTarget = target.add(way), newPos = pos.add(way);
    set_camera_lookat(newTarget.x, newTarget.y, newTarget.z);
    set_camera_pos(newPos.x, newPos.y, newPos.z);
}

void hold(const StickRef& stick, double x, double y) {
    disable_mouse_camera_movement();
    const Point finger = stick->knob->getLocalPos(x, y);
    const double middle = stick->knob->size.w / 2;
    stick->grip = Vector2::New(finger.x - middle, finger.y - middle);
    add_hook("touch_fingermotion_ignore", MVHud::HookNameCamera, [] { return 1; });
    add_hook("camera", MVHud::HookNameCamera, [stick] {
        if (stick->knob->hoverState != BTN_DN || MV_MENU_MAIN_ISOPEN) return release(*stick); // it was taken away
        slide(stick->pull);
    });
}

void addStick(const ElementRef& holder) {
    const double side = holder->size.w, knobSide = side - 1.2 * MVHud::DefaultSmallerButtonSize();
    const ElementRef ring = generateTouchButton(holder).button;
    ring->deactivate(true);
    const ElementRef knob = ring->addChild({.size = {knobSide, knobSide},
                                            .bgColor = MV_MENU_DEFAULT_BG_COLOR,
                                            .pressedColor = MV_MENU_DEFAULT_DARKER_COLOR,
                                            .shapeType = ROUNDED,
                                            .rounded = knobSide / 2,
                                            .interactive = true});
    const auto stick = std::make_shared<Stick>(Stick{ring, knob});
    placeKnob(*stick, {});
    const auto letGo = [stick] { release(*stick); };
    knob->addMouseHandlers([stick](int, double x, double y) { hold(stick, x, y); }, letGo,
                           [stick](double x, double y) {
                               if (stick->knob->hoverState == BTN_DN) drag(*stick, x, y);
                           },
                           {}, letGo);
    showWhile(holder, ring, isCameraFree);
}
}

bool MVHudInternal::isCameraFree() { return get_camera_mode().mode == CAMERA_MODE::FREE; }

void MVHud::offerKeyframeEditor(Callback<void()> open) { editKeyframe = std::move(open); }

void MVHud::spawnCameraButtons() {
    const double side = DefaultSmallerButtonSize();
    CameraButtonHolder = addHolder(1.7 * side, -1.5 * side, side);
    addHoldMenu(addButton(CameraButtonHolder, "../textures/menu/general/buttons/camera.tga", turnCamera),
                {.size = {3 * side, 2.5 * side}, .above = 0.1 * side, .entries = cameraModes});

    CameraKeyframeButtonHolder = addHolder(1.05 * side, -2.6 * side, side);
    showWhile(CameraKeyframeButtonHolder,
              addButton(CameraKeyframeButtonHolder, "../textures/menu/general/buttons/keyframenew.tga",
                        [] { save_camera_keyframe(); }),
              isReplay);
    CameraKeyframeEditButtonHolder = addHolder(2.35 * side, -2.6 * side, side);
    showWhile(CameraKeyframeEditButtonHolder,
              addButton(CameraKeyframeEditButtonHolder, "../textures/menu/general/buttons/keyframeedit.tga",
                        [] { editKeyframe(); }),
              isEditable);

    CameraJoystickFreeHolder = addHolder(2.35 * side, -3.8 * side, 2.25 * side);
    addStick(CameraJoystickFreeHolder);
}
