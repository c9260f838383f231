#include "client/rooms/rooms.h"
#include "client/touch/internal.h"
#include "client/ui/lend.h"
#include "engine/game.h"
#include "engine/hooks.h"
#include "engine/options.h"

// The frame of all that stands over the fight on a touch screen.

using namespace MVHudInternal;

namespace MVHud {
namespace {

// Out of sight it also is out of reach. Lessons and events need it.
void comeAndGo(UIElement& frame, bool first) {
    static bool HudEnableHintDisplayed = false; // how it comes back
    const bool isShown = TUTORIAL_ISACTIVE || get_option("hud") == 1;
    if (isShown != (frame.pos.x == 0)) frame.moveTo(isShown ? 0 : 2 * WIN_W);
    if (!isShown && !first && !std::exchange(HudEnableHintDisplayed, true))
        MVMenu::showStatusMessage(tr("HUDINFODISABLEDTOUCH"));
}

// Whoever takes over a replay, or winds it back, need not tell.
void followGame() {
    static std::pair<int, int> before;
    const WorldState& world = UIElement::WorldState;
    const std::pair now{world.game_type, world.replay_mode};
    if (std::exchange(before, now) != now) refreshButtons();
}

// What others have taken away: the frame always has the same children.
std::vector<bool> lockedHolders() {
    std::vector<bool> locked;
    if (MainElement)
        for (const ElementRef& holder : MainElement->child) locked.push_back(!holder->destroyed && !holder->show());
    return locked;
}

// What is built later lies above, and is offered a touch first.
void fill() {
    spawnCommitButton();
    spawnGhostButton();
    spawnHoldRelaxAllButton();
    spawnRewindButton();
    spawnPauseButton();
    spawnEditButton();
    spawnGripButton();
    spawnCancelMoveButton();
    spawnCameraButtons();
    spawnHubButton();
    spawnHub();
    spawnChatButton();
    spawnChat();
}
}

double DefaultButtonSize() { return std::max(100., WIN_H / 10); }
double DefaultSmallerButtonSize() { return 0.7 * DefaultButtonSize(); }
UIElementSize HubSize() { return {std::min(std::max(500., 0.3 * WIN_W), 0.4 * WIN_W), WIN_H}; }

void Reload() {
    const bool wasChatOpen = isChatOpen();
    const std::vector<bool> wasLocked = lockedHolders();
    if (MainElement) MainElement->kill();
    MiscButtonHolders.clear();
    ButtonsToRefresh.clear();
    MainElement = UIElement::make({.globalid = Globalid, .size = {WIN_W, WIN_H}});
    MainElement->addCustomDisplay(true, [frame = MainElement.get()](bool first) {
        comeAndGo(*frame, first);
        if (!first) followGame();
    });
    // The engine's own stand in the way.
    for (const char* option : {"feedback", "hint"}) lendOption(MainElement, option, 0);
    fill();
    for (size_t i = 0; i < std::min(wasLocked.size(), MainElement->child.size()); ++i)
        if (wasLocked[i]) MainElement->child[i]->hide(true);
    if (wasChatOpen) toggleChat(true);
    refreshButtons();
}

void setVisible(const std::vector<ElementRef>& holders, bool isShown) {
    if (!MainElement) return;
    for (const ElementRef& holder : holders) holder->setVisible(isShown, true);
    refreshButtons();
}

void loadHud() {
    Reload();
    add_hook("resolution_changed", HookNameUI, Reload);
    LanguageChanged.listen(Reload);
    for (const char* event :
         {"new_game", "spec_update", "bout_update", "enter_frame", "enter_freeze", "exit_freeze", "new_game_mp"})
        add_hook(event, HookNameUI, refreshButtons);
    loadChat();
}
}

void MVHudInternal::refreshButtons() {
    for (const MVHudButton& entry : ButtonsToRefresh) showIf(entry.shouldBeDisplayed(), entry.holder);
    MVHud::reloadHubDynamicButtons();
}

bool MVHudInternal::isPlaying() {
    if (get_world_state().game_type == GameType::SINGLEPLAYER || players_accept_input()) return true;
    const auto& bouts = QueueList::Cache.Players.Bouts;
    const auto isMe = [](const QueueListPlayerRef& player) { return player && player->isMe; };
    return bouts.size() >= 2 && (isMe(bouts[0]) || isMe(bouts[1]));
}
