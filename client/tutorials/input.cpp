#include "client/tooltip/tooltip.h"
#include "client/touch/touch.h"
#include "client/tutorials/internal.h"
#include "client/ui/lend.h"
#include "engine/game.h"
#include "engine/keyboard.h"
#include "engine/world.h"
#include <algorithm>

// Which keys, joints and body parts reach the game during a run.

namespace {

constexpr int firstScancode = 4; // of the letter a

std::vector<TutorialsInternal::UnignoredKey> UnignoredKeys;

// The game's own hint names keys: it goes while they are locked.
void hideHint(bool isHidden) {
    static ElementRef borrower;
    if (borrower) borrower->kill();
    borrower = isHidden ? Tutorials::MainView->addChild({.size = {0, 0}}) : nullptr;
    if (borrower) lendOption(borrower, "hint", 0);
}

// The letters by their place on the keyboard too, and with the keys of the camera the arrows.
void unlockKey(char key) {
    const int code = static_cast<unsigned char>(key);
    if (key >= 'a' && key <= 'z')
        UnignoredKeys.push_back({code, code - 'a' + firstScancode});
    else
        UnignoredKeys.push_back({code});
    constexpr std::pair<char, int> arrows[] = {
        {'a', KEYS::LEFT}, {'w', KEYS::UP}, {'d', KEYS::RIGHT}, {'s', KEYS::DOWN}};
    for (const auto& [letter, arrow] : arrows)
        if (letter == key) UnignoredKeys.push_back({arrow});

    constexpr std::pair<std::string_view, const char*> buttons[] = {
        {"c", "holdall"}, {"b", "ghost"}, {" ", "spacebar"}, {"v", "grip"}, {"pr", "rewind"}, {"1234567", "camera"}};
    for (const auto& [keys, part] : buttons)
        if (keys.find(key) != keys.npos) TutorialsInternal::HandleMobileOption({part}, true);
}

bool CanControlJoint(int joint) {
    const auto& joints = TutorialsInternal::UnignoredJoints;
    return std::ranges::find(joints, joint) != joints.end();
}
int refuse(int part) {
    Tooltip::DestroyAndDeselect();
    return part > -1;
}
}

namespace TutorialsInternal {
void HandleMobileOption(const std::vector<std::string_view>& names, bool isShown) {
    using namespace MVHud;
    for (const std::string_view name : names) {
        std::vector<ElementRef> holders;
        if (name == "rewind" || name == "hud") holders = MiscButtonHolders;
        const std::pair<std::string_view, ElementRef> buttons[] = {{"holdall", HoldAllButtonHolder},
                                                                   {"spacebar", CommitStepButtonHolder},
                                                                   {"ghost", GhostButtonHolder},
                                                                   {"grip", GripButtonHolder},
                                                                   {"camera", CameraButtonHolder},
                                                                   {"keyframes", CameraKeyframeButtonHolder},
                                                                   {"keyframes", CameraKeyframeEditButtonHolder},
                                                                   {"minichat", ChatMiniHolder}};
        for (const auto& [part, holder] : buttons)
            if (name == part || name == "hud") holders.push_back(holder);
        setVisible(holders, isShown);
    }
}

void lockInput(const TutorialStep& step) {
    if (step.jointlock) {
        TUTORIALJOINTLOCK = true;
        UnignoredJoints.clear();
        HandleMobileOption({"holdall", "grip"}, false);
    }
    if (step.jointunlock) {
        TUTORIALJOINTLOCK = false;
        for (int joint = JOINTS::NECK; joint <= JOINTS::L_ANKLE; ++joint) UnignoredJoints.push_back(joint);
    }
    if (step.keyboardlock) {
        TUTORIALKEYBOARDLOCK = true;
        UnignoredKeys.clear();
        hideHint(true);
        HandleMobileOption({"hud"}, false);
    }
    if (step.playerlock) disable_player_select(*step.playerlock);
}

void unlockInput(const TutorialStep& step) {
    if (step.shiftunlock)
        for (const int shift : {303, 304}) UnignoredKeys.push_back({shift});
    if (step.keystounlock)
        std::ranges::for_each(*step.keystounlock, unlockKey);
    else if (step.keyboardunlock) {
        TUTORIALKEYBOARDLOCK = false;
        hideHint(false);
        HandleMobileOption({"hud"}, true);
        if (TUTORIALJOINTLOCK) HandleMobileOption({"holdall", "grip"}, false);
    }
}

int HandleKeyPress(int key, int scancode) {
    if (key == KEYS::ESCAPE) return 0; // a run can always be left
    if (!TUTORIALJOINTLOCK && !TUTORIALKEYBOARDLOCK) return (key == 'p' || key == 'r') && !TUTORIAL_SPECIAL_RP_IGNORE;
    const auto open = std::ranges::find_if(UnignoredKeys, [=](const UnignoredKey& unlocked) {
        return unlocked.key == key || unlocked.scancode == scancode;
    });
    if (open == UnignoredKeys.end()) return 1;
    const bool setsJoint = open->key == 'z' || open->key == 'x';
    return setsJoint && !CanControlJoint(get_world_state().selected_joint);
}

int HandleJointSelect(int, int joint) {
    if (!TUTORIALJOINTLOCK || CanControlJoint(joint)) return 0;
    return refuse(joint);
}
int HandleBodySelect(int, int body) {
    if (!TUTORIALJOINTLOCK || body == BODYPARTS::R_HAND || body == BODYPARTS::L_HAND) return 0;
    return refuse(body);
}
}
