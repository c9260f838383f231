#include "client/menu/defines.h"
#include "client/tutorials/internal.h"
#include "client/ui/keys.h"
#include "client/ui/listen.h"
#include "engine/hooks.h"
#include "engine/world.h"

// Keys that the player is asked to press.

namespace TutorialsInternal {
bool isKey(int key, int scancode, char wanted) {
    constexpr int first = 4, last = 29; // the places of a to z
    return key == wanted || (scancode >= first && scancode <= last && scancode - first + 'a' == wanted);
}

ElementRef addKeyCap(const ElementRef& parent, const Rect& rect, std::string_view label) {
    auto cap = addPart(parent, rect, {.bgColor = MV_MENU_DEFAULT_BG_COLOR, .shapeType = ROUNDED, .rounded = 10});
    cap->addAdaptedText(label);
    return cap;
}
void light(const ElementRef& cap, bool on) {
    *cap->bgColor = on ? MV_MENU_DEFAULT_LIGHTEST_COLOR : MV_MENU_DEFAULT_BG_COLOR;
}

Point keyCapPlace(char key) { return {250 - (key == ' ' ? 150 : 50), -200}; }

bool isModifierHeld() { return HeldWithKey.shift || HeldWithKey.ctrl || HeldWithKey.alt; }

void waitForKey(const ElementRef& view, const ReqTable& reqTable, const KeyWait& wait) {
    const RequirementRef requirement = Tutorials::addRequirement(wait.type, reqTable);
    const double width = wait.key == ' ' ? 300 : 100;
    const std::string label = wait.key == ' ' ? "SPACEBAR" : std::string(1, wait.key);
    const ElementRef cap = wait.cap ? addKeyCap(view, {wait.cap->x, wait.cap->y, width, 70}, label) : nullptr;
    const auto isPressed = std::make_shared<bool>(!cap);
    add_hook("key_down", Tutorials::StepHook, [=](int key, int scancode) {
        if (!cap || !isKey(key, scancode, wait.key)) return;
        if (wait.overJoint && get_world_state().selected_joint < 0) return;
        light(cap, *isPressed = true);
    });
    add_hook("key_up", Tutorials::StepHook, [=](int key, int scancode) {
        if (!isKey(key, scancode, wait.key) || !*isPressed) return;
        if (cap) light(cap, *isPressed = false);
        Tutorials::meet(reqTable, requirement);
    });
}

void waitForJointChange(const ElementRef& view, const ReqTable& reqTable, const std::string& type) {
    const RequirementRef requirement = Tutorials::addRequirement(type, reqTable);
    const auto states = [] {
        std::vector<int> all;
        for (int joint = JOINTS::NECK; joint <= JOINTS::L_ANKLE; ++joint)
            all.push_back(get_joint_info(tori, joint).state);
        return all;
    };
    await(view, [=, before = states()] {
        const bool hasChanged = states() != before;
        if (hasChanged) Tutorials::meet(reqTable, requirement);
        return hasChanged;
    });
}
}
