#include "client/base/helpers.h"
#include "client/data/texts.h"
#include "client/home/home.h"
#include "client/home/news.h"
#include "client/menu/menu.h"
#include "client/tooltip/tooltip.h"
#include "client/touch/touch.h"
#include "client/tutorials/internal.h"
#include "client/ui/stage.h"
#include "engine/chat.h"
#include "engine/console.h"
#include "engine/game.h"
#include "engine/hooks.h"
#include "engine/keyboard.h"
#include "engine/platform.h"

// A run from its start to its end, and what the runner hears of the engine meanwhile.

using namespace TutorialsInternal;

namespace Tutorials {
namespace {

Callback<ElementRef(Callback<void()> leave)> QuitPopupOverride;

void SetDiscordRPC() {
    constexpr std::string_view names[] = {"TUTORIALSINTRONAME"_key, "TUTORIALSPUNCHNAME"_key, "TUTORIALSKICKNAME"_key,
                                          "MAINMENUFIGHTUKENAME"_key, "MAINMENUCOMEBACKNAME"_key};
    const auto lesson = parseWhole(CurrentTutorial, 1, int(std::size(names)));
    if (lesson) set_discord_rpc(tr(names[*lesson - 1]), tr("DISCORDRPCINTUTORIAL"));
}

// Enter first shows a message that is being typed whole, and at the next press it is the Continue button's.
int pressKey(int key, int scancode, bool& hasSkipped) {
    if (key == KEYS::ENTER && !std::exchange(doSkip, true)) hasSkipped = true;
    return HandleKeyPress(key, scancode);
}
int releaseKey(int key, int scancode, bool& hasSkipped) {
    if (key == KEYS::ESCAPE && !isAtEnd) TUTORIAL_LEAVEGAME = false; // it is the player who wants to leave
    if (key != KEYS::ENTER || std::exchange(hasSkipped, false)) return HandleKeyPress(key, scancode);
    pressButton();
    return 0;
}

// Touch screens have their chat, and their turns frame by frame, outside of runs alone.
void letHudBe(bool isFree) {
    MVHud::setVisible({MVHud::ChatButtonHolder}, isFree);
    MVHud::ToggleReadyLongPress(isFree);
    if (isFree) MVHud::SetTutorialHubOverride(nullptr);
}

bool closeQuestion() {
    const ElementRef popup = std::exchange(QuitOverlay, nullptr);
    if (popup) popup->kill();
    return popup != nullptr;
}

// The run is over, whoever has the game now.
void putBack() {
    MoveMemory::TutorialMode = false;
    TUTORIALJOINTLOCK = TUTORIALKEYBOARDLOCK = false;
    for (const char* set : {HookName, StepHook, StaticHook}) remove_hooks(set);
    HandleMobileOption({"hud"}, true);
    letHudBe(true);
    CurrentStep = nullptr;
    releaseButton();
    if (const ElementRef view = std::exchange(MainView, nullptr)) view->kill();
    if (const Element3DRef view = std::exchange(MainView3D, nullptr)) view->kill();
    StepOverlay = nullptr;
    Atmospheres::Unload();
    Atmospheres::LoadDefaultAtmo();
    for (const int player : {0, 1}) MoveMemory::stopMove(player);
    TUTORIAL_LEAVEGAME = TUTORIAL_ISACTIVE = isAtEnd = false;
    closeQuestion();
    QuitPopupOverride = nullptr;
    set_discord_rpc("", "");
}

int pressPointer() {
    const WorldState world = get_world_state();
    return world.selected_joint != -1 ? HandleJointSelect(world.selected_player, world.selected_joint)
                                      : HandleBodySelect(world.selected_player, world.selected_body);
}

void LoadHooks() {
    const auto hasSkipped = std::make_shared<bool>(false);
    add_hook("key_down", HookName, [=](int key, int code) { return pressKey(key, code, *hasSkipped); });
    add_hook("key_up", HookName, [=](int key, int code) { return releaseKey(key, code, *hasSkipped); });
    add_hook("draw3d", HookName, [] { UIElement3D::drawVisuals(Globalid); });
    add_hook("enter_frame", HookName, [] {
        if (!MV_MENU_MAIN_ISOPEN) UIElement3D::drawEnterFrame(Globalid);
        EnterFrameCheck();
    });
    add_hook("leave_game", HookName, [] {
        if (!TUTORIAL_LEAVEGAME && !MV_MENU_MAIN_ISOPEN) quitPopup();
    });
    add_hook("console", HookName, [] { return 1; });
    add_hook("mouse_button_down", HookName, pressPointer);
    add_hook("joint_select", HookName, HandleJointSelect);
    add_hook("body_select", HookName, HandleBodySelect);
    if (is_mobile()) add_hook("touch_toggle_hud", HookName, [] { return 1; });
    add_hook("dropfile", HookName, [] { return 1; });
    Tooltip::Init(); // both hear what the runner lets pass
    MoveMemory::Init();
}
}

namespace {
void begin(const std::string& id, const std::string& path, bool postTutorial) {
    const TutorialSteps steps = loadTutorial(id, path);
    if (steps.empty()) return;
    if (!getLocalization(id, {}, path)) {
        quit();
        return MVMenu::showStatusMessage(tr("TUTORIALSNOLOCALIZATIONFOUND"));
    }
    UpdateConfig();
    SetDiscordRPC();
    usage_event("tutorial" + id + "begin");
    runTutorialBase(steps, postTutorial);
}
}

void runTutorial(const std::string& id, const std::string& path, bool postTutorial) {
    takeGame([=] { begin(id, path, postTutorial); });
}

void runTutorialBase(const TutorialSteps& steps, bool postTutorial) {
    RequireCloseMenu = postTutorial;
    LoadHooks();
    start_new_game();
    Stage::closeChat();
    letHudBe(false);
    if (postTutorial) { // the engine still waits for the menu that follows a registration
        open_menu(MenuId::DISPLAY_MAIN);
        close_menu();
        TUTORIAL_LEAVEGAME = false;
    }
    runSteps(steps);
}

void quit() {
    Stage::leave();
    runCmd("lm classic");
    if (!MV_MENU_MAIN_ISOPEN) open_menu(MenuId::DISPLAY_MAIN);
}

void setQuitPopupOverride(Callback<ElementRef(Callback<void()> leave)> popup) { QuitPopupOverride = std::move(popup); }

namespace {
// One question takes the place of another, as the way may be another one.
bool askToLeave(const Callback<void()>& leave) {
    if (isAtEnd) return false;
    closeQuestion();
    const auto go = [leave] {
        stay();
        leave();
    };
    QuitOverlay = QuitPopupOverride ? QuitPopupOverride(leave)
                                    : MVMenu::showConfirmationWindow(tr("TUTORIALSLEAVINGPROMPT"), go,
                                                                     {.cancelAction = stay, .globalid = Globalid});
    return true;
}
}

void quitPopup() {
    static bool ignored = false; // leaving the menu leaves the game too
    if (ignored) return;
    if (!closeQuestion()) return void(askToLeave(quit));
    if (!RequireCloseMenu) return;
    ignored = true;
    close_menu();
    ignored = false;
}

void load() {
    const std::pair<const char*, StepFunctions (*)()> files[] = {
        {"1", firstSteps}, {"2", punching}, {"3", kicking}, {"4", challenge}, {"5", comeback}};
    for (const auto& [id, functions] : files) FunctionFiles[std::string("tutorial/data/funcs") + id] = functions;
}
}

void TutorialsInternal::stay() {
    QuitOverlay = nullptr;
    close_menu();
    TUTORIAL_LEAVEGAME = false;
}

void TutorialsInternal::takeGame(Callback<void()> begin) {
    Stage::take([begin = std::move(begin)](const ElementRef& act) {
        act->atEnd(Tutorials::putBack);
        Stage::askFirst(Tutorials::askToLeave);
        TUTORIAL_ISACTIVE = TUTORIAL_LEAVEGAME = true;
        Tutorials::loadOverlay();
        begin();
    });
}
void TutorialsInternal::removeStepHooks() { remove_hooks(Tutorials::StepHook); }
