#include "client/touch/internal.h"
#include "client/tutorials/tutorials.h"
#include "engine/game.h"
#include "engine/hooks.h"
#include "engine/world.h"

// The buttons that drive the fight, at the bottom right. Some share a place: they are never needed together.

using namespace MVHudInternal;

namespace {

bool ReadyLongPressEnabled = true; // lessons allow whole turns alone

double large() { return MVHud::DefaultButtonSize(); }
double small() { return MVHud::DefaultSmallerButtonSize(); }

bool isAlone() { return get_world_state().game_type == GameType::SINGLEPLAYER; }
bool isPlayedBack() { return get_world_state().replay_mode != 0; }
bool isReplayAlone() { return isAlone() && isPlayedBack(); }
bool canWind() { return isAlone() && (!TUTORIAL_ISACTIVE || TUTORIAL_SPECIAL_RP_IGNORE); } // lessons don't allow it
bool isPlanned() { return !isPlayedBack() && is_game_frozen() == 1; }

// A lesson decides itself what these keys do.
bool tellLesson(char key) {
    if (TUTORIAL_ISACTIVE) call_hook("key_up", key);
    return TUTORIAL_ISACTIVE;
}

// Whether a tap plays a single frame. The menu's first entry does what a tap doesn't.
HoldMenu stepMenu(double side, const Shared<bool>& single, std::string_view whole, Callback<void(bool single)> step) {
    const double width = 2.6 * large();
    return {.size = {width, 0.9 * large()}, .x = (side - width) / 2, .above = 0.1 * large(), .entries = [=] {
                const std::string& other = *single ? tr(whole) : tr("HUDSTEPFRAMESINGLE");
                return std::vector<HoldMenuEntry>{
                    {.text = other, .action = [=] { step(!*single); }},
                    {.text = tr("HUDSTEPSINGLETOGGLE"), .action = [=] { *single = !*single; }, .isChecked = *single}};
            }};
}

// ---- Ready

void commit(bool single) {
    if (TUTORIAL_ISACTIVE && call_hook("key_up", ' ')) // an event does something else, or waits for something else
        return;
    if (isPlayedBack())
        start_new_game(true);
    else
        step_game(single && isAlone() && ReadyLongPressEnabled);
    refreshButtons();
}

// ---- Hold all, relax all

bool isAnyHeld() {
    const int player = get_world_state().selected_player;
    for (int joint = JOINTS::NECK; player >= 0 && joint <= JOINTS::L_ANKLE; ++joint)
        if (get_joint_info(player, joint).state == JOINT_STATE::HOLD) return true;
    return false;
}
void setAllJoints() {
    const int player = get_world_state().selected_player, state = isAnyHeld() ? JOINT_STATE::RELAX : JOINT_STATE::HOLD;
    for (int joint = JOINTS::NECK; player >= 0 && joint <= JOINTS::L_ANKLE; ++joint)
        set_joint_state(player, joint, state, true);
}

// ---- The others

void changeGhost() {
    using namespace GhostMode;
    const int mode = get_ghost();
    if (get_world_state().selected_player < 0)
        set_ghost(mode == GHOST_BOTH ? GHOST_NONE : GHOST_BOTH);
    else
        set_ghost((mode + 1) % 3);
}

void changeGrips() {
    const int player = get_world_state().selected_player;
    if (player < 0) return;
    const bool isGripping = get_grip_info(player, BODYPARTS::R_HAND) || get_grip_info(player, BODYPARTS::L_HAND);
    for (const int hand : {BODYPARTS::R_HAND, BODYPARTS::L_HAND}) set_grip_info(player, hand, !isGripping);
    const int ghost = get_ghost();
    if (ghost == GhostMode::GHOST_NONE) return;
    set_ghost(GhostMode::GHOST_NONE); // which then shows the new grips
    set_ghost(ghost);
}

void edit() {
    if (!tellLesson('e')) edit_game();
    refreshButtons();
}
void rewindReplay() {
    if (!tellLesson('r')) rewind_replay();
}
}

namespace MVHud {
void ToggleReadyLongPress(bool enabled) { ReadyLongPressEnabled = enabled; }

void spawnCommitButton() {
    const double side = large();
    const ElementRef& holder = CommitStepButtonHolder = addHolder(-2.2 * side, -side - 0.5 * small(), side);
    ButtonsToRefresh.push_back({holder, isPlaying});
    const ElementRef button = generateTouchButton(holder).button;
    addLabel(button,
             []() -> std::string_view { return isReplayAlone() ? tr("MOBILEHUDNEWGAME") : tr("MOBILEHUDREADY"); });
    const Shared<bool> single = false;
    button->addMouseUpHandler([single] { commit(*single); });
    HoldMenu menu = stepMenu(side, single, "HUDSTEPFRAMEFULL"_key, [](bool isSingle) { step_game(isSingle); });
    menu.mayOpen = [] { return ReadyLongPressEnabled && isAlone() && !isPlayedBack(); };
    addHoldMenu(button, std::move(menu));
}

void spawnGhostButton() {
    const ElementRef& holder = GhostButtonHolder = addHolder(-3.1 * large(), -1.5 * small(), small());
    const ElementRef button =
        generateTouchButton(holder, {.image = "../textures/menu/general/buttons/ghost.tga"}).button;
    button->addMouseUpHandler(changeGhost);
    showWhile(holder, button, isPlanned);
}

void spawnHoldRelaxAllButton() {
    const ElementRef& holder = HoldAllButtonHolder = addHolder(-2.9 * large(), -2.7 * small(), small());
    const ElementRef button = generateTouchButton(holder).button;
    addLabel(button,
             []() -> std::string_view { return isAnyHeld() ? tr("MOBILEHUDRELAXALL") : tr("MOBILEHUDHOLDALL"); });
    button->addMouseUpHandler(setAllJoints);
    showWhile(holder, button, players_accept_input);
}

void spawnRewindButton() {
    const ElementRef holder = MiscButtonHolders.emplace_back(addHolder(-1.2 * large(), -2.7 * small(), small()));
    ButtonsToRefresh.push_back({holder, canWind});
    generateTouchButton(holder, {.image = "../textures/menu/general/buttons/reload.tga", .scale = 0.8})
        .button->addMouseUpHandler(rewindReplay);
}

void spawnPauseButton() {
    constexpr double cell = 128; // paused, running, paused with single frames
    const double side = small();
    const ElementRef holder = MiscButtonHolders.emplace_back(addHolder(-2.05 * large(), -3.15 * side, side));
    ButtonsToRefresh.push_back({holder, [] { return isPlayedBack() && canWind(); }});
    const auto [button, icon] = generateTouchButton(
        holder, {.image = "../textures/menu/general/buttons/playpause.tga", .scale = 0.8, .atlas = {0, 0, cell, cell}});
    const Shared<bool> single = false;
    holder->addCustomDisplay(true, [=, icon = icon.get()] {
        icon->atlas.x = !is_game_paused() ? cell : *single ? 2 * cell : 0;
    });
    button->addMouseUpHandler([single] {
        if (!tellLesson('p')) toggle_game_pause(*single);
    });
    HoldMenu menu = stepMenu(side, single, "HUDRESUMEREPLAY"_key, toggle_game_pause);
    menu.mayOpen = [] { return is_game_paused() && !TUTORIAL_ISACTIVE; };
    addHoldMenu(button, std::move(menu));
}

void spawnEditButton() {
    const ElementRef holder = MiscButtonHolders.emplace_back(addHolder(-2.9 * large(), -2.7 * small(), small()));
    ButtonsToRefresh.push_back({holder, isReplayAlone});
    generateTouchButton(holder, {.image = "../textures/menu/general/buttons/edit.tga", .scale = 0.6})
        .button->addMouseUpHandler(edit);
}

void spawnGripButton() {
    const ElementRef& holder = GripButtonHolder = addHolder(-2.05 * large(), -3.15 * small(), small());
    const ElementRef button =
        generateTouchButton(holder, {.image = "../textures/menu/general/buttons/grip.tga", .scale = 0.8}).button;
    button->addMouseUpHandler(changeGrips);
    showWhile(holder, button, players_accept_input);
}

void spawnCancelMoveButton() {
    const ElementRef holder = addHolder(-1.2 * large(), -2.7 * small(), small());
    ButtonsToRefresh.push_back(
        {holder, [] { return players_accept_input() && !isAlone() && !isPlayedBack() && isPlaying(); }});
    generateTouchButton(holder, {.image = "../textures/menu/general/buttons/undo.tga", .scale = 0.6})
        .button->addMouseDownHandler(undo_move_changes);
}
}
