#include "client/data/texts.h"
#include "client/menu/defines.h"
#include "client/tooltip/tooltip.h"
#include "client/tutorials/internal.h"
#include "engine/appearance.h"
#include "engine/camera.h"
#include "engine/console.h"
#include "engine/hooks.h"
#include "engine/keyboard.h"
#include "engine/options.h"
#include "engine/platform.h"
#include "engine/world.h"
#include <cmath>
#include <set>

// The first lesson: the camera, and the keys that set joints.

using namespace TutorialsInternal;

namespace {

constexpr std::string_view padKeys = "wasd";

// The keys of the camera, as they lie on the keyboard.
struct Pad {
    ElementRef view, shift;
    std::map<char, ElementRef> caps;
    std::set<char> pressed;
};
using PadRef = std::shared_ptr<Pad>;

PadRef addPad(const ElementRef& step, bool withShift) {
    const auto pad = std::make_shared<Pad>();
    pad->view = step->addChild({.pos = {100, -320}, .size = {300, 200}});
    const auto [above, middle, below] = inRows({pad->view, 5}, {REST, REST, REST});
    const auto add = [&](const Area& place, std::string_view label) {
        return addKeyCap(pad->view, inRows(place, {REST, 5})[0], label);
    };
    const std::vector<Area> upper = inColumns(above, 3, 10), lower = inColumns(middle, 3, 10);
    pad->caps = {
        {'w', add(upper[1], "w")}, {'a', add(lower[0], "a")}, {'s', add(lower[1], "s")}, {'d', add(lower[2], "d")}};
    if (withShift) pad->shift = add(below, "shift");
    return pad;
}

void fadePad(const PadRef& pad, bool out) {
    const auto setAlpha = [pad](double alpha) {
        for (const ElementRef& cap : pad->view->child) cap->bgColor->a = alpha;
    };
    await(pad->view, [setAlpha, out, view = pad->view.get(), alpha = out ? 1. : 0.]() mutable {
        setAlpha(alpha = std::clamp(alpha + (out ? -1 : 1) * fadeStep(), 0., 1.));
        if (out && alpha == 0) view->kill();
        return alpha == (out ? 0 : 1);
    });
}

// Letters count by their place alone, as the camera's do.
char letterAt(int scancode) {
    const char letter = scancode >= 4 && scancode <= 29 ? char(scancode - 4 + 'a') : 0;
    return padKeys.find(letter) == padKeys.npos ? 0 : letter;
}

void drawWASD(const ElementRef& view, const ReqTable& reqTable) {
    set_camera_mode(CAMERA_MODE::DEFAULT);
    const PadRef pad = addPad(view, false);
    const RequirementRef requirement = Tutorials::addRequirement("cameracontrols", reqTable);
    add_hook("key_down", Tutorials::StepHook, [pad](int, int scancode) {
        const char letter = letterAt(scancode);
        if (!letter) return;
        pad->pressed.insert(letter);
        light(pad->caps[letter], true);
    });
    add_hook("key_up", Tutorials::StepHook, [=](int, int scancode) {
        if (const char letter = letterAt(scancode)) light(pad->caps[letter], false);
        if (pad->pressed.size() == padKeys.size()) Tutorials::meet(reqTable, requirement);
    });
}

void drawWASDShift(const ElementRef& view, const ReqTable& reqTable) {
    set_camera_mode(CAMERA_MODE::DEFAULT);
    const PadRef pad = addPad(view, true);
    const RequirementRef requirement = Tutorials::addRequirement("cameracontrols", reqTable);
    add_hook("key_down", Tutorials::StepHook, [pad](int, int scancode) {
        if (get_shift_key_state() > 0) light(pad->shift, true);
        if (const char letter = letterAt(scancode)) light(pad->caps[letter], true);
    });
    add_hook("key_up", Tutorials::StepHook, [=](int, int scancode) {
        const bool isShifted = get_shift_key_state() > 0;
        if (!isShifted) light(pad->shift, false);
        const char letter = letterAt(scancode);
        if (letter) light(pad->caps[letter], false);
        if (isShifted && (letter == 'w' || letter == 's')) Tutorials::meet(reqTable, requirement);
    });
}

// The usual camera, from where the view is now.
void prepareClassicCamera() {
    add_hook("camera", Tutorials::StaticHook, [] {
        const CameraInfo view = get_camera_info();
        set_camera_mode(CAMERA_MODE::FREE);
        set_camera_pos(view.pos.x, view.pos.y, view.pos.z);
        set_camera_lookat(view.lookat.x, view.lookat.y, view.lookat.z);
        set_camera_mode(CAMERA_MODE::DEFAULT);
        remove_hook("camera", Tutorials::StaticHook);
    });
}

void drawWASDStatic(const ElementRef& view, bool withShift, bool out) {
    usage_event("tutorial1wasd");
    fadePad(addPad(view, withShift), out);
    prepareClassicCamera();
}

StepFunction drawSingleKey(char key, bool overJoint) {
    return [=](const ElementRef& view, const ReqTable& reqTable) {
        usage_event(std::string("tutorial1") + key + "key");
        waitForKey(view, reqTable, {key, "keypresscontrol", Point(200, -WIN_H / 3 - 35), overJoint});
    };
}

// ---- The same by touch

// A finger has moved the view, and left the screen or rested.
void waitCameraPositionChange(const ElementRef& view, const ReqTable& reqTable) {
    const RequirementRef requirement = Tutorials::addRequirement("cameracontrols", reqTable);
    const auto isUp = std::make_shared<bool>(false);
    add_hook("mouse_button_up", Tutorials::StepHook, [isUp] { *isUp = true; });
    await(view, [=, before = get_camera_info().pos, movedAt = 0.]() mutable {
        const Vector3Base now = get_camera_info().pos;
        const double distance = std::hypot(now.x - before.x, now.y - before.y, now.z - before.z);
        if (!movedAt && distance > 1) {
            movedAt = UIElement::clock;
            *isUp = false;
        }
        if (!movedAt || (!*isUp && UIElement::clock < movedAt + 1)) return false;
        Tutorials::meet(reqTable, requirement);
        return true;
    });
}

// One axis of the camera turns the other way round, or not.
void addInversion(const ElementRef& view, const Rect& rect, std::string_view text, int bit) {
    auto button = MVMenu::spawnButton(
        view, rect, {}, {}, {MV_MENU_DEFAULT_BG_COLOR, MV_MENU_DEFAULT_DARKER_COLOR, MV_MENU_DEFAULT_LIGHTER_COLOR});
    const auto show = [button, text, bit, height = rect.h] {
        button->kill(true);
        auto label = button->addChild({.shift = {10, 5}});
        if (get_option("invertedcam") & bit)
            MVMenu::showTextWithImage(label, text, FONTS::MEDIUM, std::min(32., height - 10),
                                      "../textures/menu/general/buttons/checkmark.tga");
        else
            label->addAdaptedText(text);
    };
    show();
    button->addMouseUpHandler([show, bit] {
        set_option("invertedcam", get_option("invertedcam") ^ bit);
        show();
    });
}
void showCameraInvertModes(const ElementRef& view, const ReqTable& reqTable) {
    Tutorials::reqButton(reqTable);
    const double width = std::clamp(WIN_W / 3, 400., 600.), height = std::clamp(WIN_H / 10, 60., 120.);
    const ElementRef& hint = Tutorials::HintMessageView;
    hint->updatePos();
    const double x = hint->pos.x, y = hint->pos.y - 3 * height;
    addInversion(view, {x, y, width, height}, tr("SETTINGSCAMERAINVERTX"), 1);
    addInversion(view, {x, y + 1.4 * height, width, height}, tr("SETTINGSCAMERAINVERTY"), 2);
}

// A state was chosen on the ring around a joint, or by a tap where the player wants no ring.
void waitJointWheel(const ElementRef& view, const ReqTable& reqTable) {
    constexpr const char* name = "tutorial1jointwheel";
    const RequirementRef requirement = Tutorials::addRequirement("waitjointwheel", reqTable);
    auto& events = get_option("tooltipmode") == 3 ? Tooltip::OnTapEvents : Tooltip::OnToggleWheelEvents;
    events[name] = [=] { Tutorials::meet(reqTable, requirement); };
    view->atEnd([&events] { events.erase(name); });
    Tutorials::reqButton(reqTable);
}

void setIntroPlayers() {
    set_joint_color(tori, COLORS::PURE, COLORS::AMETHYST);
    set_torso_color(tori, COLORS::AMETHYST);
    set_joint_color(uke, COLORS::PURE, COLORS::DEMON);
    set_torso_color(uke, COLORS::DEMON);
}

void fractureToriKnee() {
    usage_event("tutorial1cbreakleg");
    fracture_joint(tori, JOINTS::L_KNEE);
}
}

StepFunctions TutorialsInternal::firstSteps() {
    const auto show = [](bool withShift, bool out) {
        return [=](const ElementRef& view, const ReqTable&) { drawWASDStatic(view, withShift, out); };
    };
    StepFunctions functions = {{"PrepareCameraControls", show(false, false)},
                               {"DrawWASDCameraControls", drawWASD},
                               {"DrawWASDShiftCameraControls", drawWASDShift},
                               {"HideWASDShiftControls", show(true, true)},
                               {"SetIntroPlayers", setIntroPlayers},
                               {"DrawXKey", drawSingleKey('x', true)},
                               {"DrawZKey", drawSingleKey('z', true)},
                               {"DrawCKey", drawSingleKey('c', false)},
                               {"BreakLeg", fractureToriKnee},
                               {"PrepareCamera", prepareClassicCamera}};
    if (!is_mobile()) return functions;
    functions["PrepareCameraControls"] = [] {
        prepareClassicCamera();
        enable_camera_movement();
        enable_mouse_camera_movement();
    };
    functions["DrawWASDCameraControls"] = waitCameraPositionChange;
    functions["DrawWASDShiftCameraControls"] = showCameraInvertModes;
    functions["HideWASDShiftControls"] = [] {};
    functions["DrawXKey"] = waitJointWheel;
    functions["DrawZKey"] = [](const ElementRef&, const ReqTable& reqTable) { Tutorials::reqButton(reqTable); };
    functions["DrawCKey"] = waitForHoldAll;
    return functions;
}
