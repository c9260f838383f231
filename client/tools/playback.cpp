#include "client/base/helpers.h"
#include "client/menu/menu.h"
#include "client/tools/internal.h"
#include "engine/world.h"

// A fighter's turns are recorded as they are committed, and played back one in each pause between them.

namespace {

using namespace MoveMemoryInternal;

std::string hookSet(const char* what, int player) { return MoveMemory::HookName + std::string(what) + num(player); }

// ---- Recording

MemoryMove::Turn turnOf(int player) {
    MemoryMove::Turn turn;
    for (int joint = 0; joint <= JOINTS::L_ANKLE; ++joint) turn[joint] = get_joint_info(player, joint).state;
    turn[MemoryMove::RIGHT_GRIP] = get_grip_info(player, BODYPARTS::R_HAND);
    turn[MemoryMove::LEFT_GRIP] = get_grip_info(player, BODYPARTS::L_HAND);
    return turn;
}
std::string progressOf(const MemoryMove& recording) {
    return tr("MOVEMEMORYRECORDINGTURN") + " #" + num(recording.turns() + 1);
}

void endRecording(int player) {
    remove_hooks(hookSet("Record", player));
    killToolbar(player);
}

// ---- Playing

struct Playback {
    MemoryMove move;
    int player = 0;
    bool withToolbar = true;
    int turn = 1;  // that is played
    int frame = 0; // of the match, when it began

    std::string progress() const {
        return move.name + ": " + tr("WORDTURN") + " " + num(turn) + " " + tr("PAGINATIONPAGEOF") + " " +
               num(move.turns());
    }
    void apply() const {
        const auto now = move.movements.find(turn);
        if (now == move.movements.end()) return;
        const MemoryMove::Turn& entries = now->second;
        for (const auto& [grip, hand] : {std::pair(MemoryMove::RIGHT_GRIP, BODYPARTS::R_HAND),
                                         std::pair(MemoryMove::LEFT_GRIP, BODYPARTS::L_HAND)})
            if (const auto entry = entries.find(grip); entry != entries.end())
                set_grip_info(player, hand, std::clamp(entry->second, 0, 1));
        for (const auto& [joint, state] : entries)
            if (joint >= 0 && joint <= JOINTS::L_ANKLE)
                set_joint_state(player, joint, std::clamp(state, int(JOINT_STATE::FORWARD), int(JOINT_STATE::RELAX)),
                                true);
    }
};
using PlaybackRef = std::shared_ptr<Playback>;

bool playTurn(const PlaybackRef& playback) {
    if (playback->turn > playback->move.turns()) {
        MoveMemory::stopMove(playback->player);
        return false;
    }
    playback->apply();
    return true;
}
void playNext(const PlaybackRef& playback) {
    const int before = std::exchange(playback->frame, get_world_state().match_frame);
    if (playback->frame < before) return MoveMemory::stopMove(playback->player); // the fight was wound back
    playback->turn += playback->frame > before;
    if (playTurn(playback) && playback->withToolbar) updateToolbar(playback->player);
}
}

void MoveMemory::recordMove() {
    const WorldState world = get_world_state();
    const int player = world.selected_player;
    if (player < 0) return MVMenu::showStatusMessage(tr("MOVEMEMORYERRORNOTINGAME"));
    if (PlaybackActive[player]) return MVMenu::showStatusMessage(tr("MOVEMEMORYERRORSTOPMOVE"));
    const auto recording = std::make_shared<MemoryMove>();
    for (int turn = 1; turn <= world.match_turn; ++turn) recording->movements[turn]; // those before it change nothing
    const auto end = [player] { endRecording(player); };
    const auto show = [=] {
        if (PlaybackActive[player]) return; // whose progress stands there meanwhile
        if (!updateToolbar(player))
            showToolbar(
                player, [recording] { return progressOf(*recording); }, end,
                [recording, end] { showSaveRecordingComplete(recording, end); });
    };
    endRecording(player);
    show();
    const std::string set = hookSet("Record", player);
    add_hook("exit_freeze", set, [=] {
        recording->movements[recording->turns() + 1] = turnOf(player);
        show();
    });
    add_hook("leave_game", set, [recording, end] {
        if (recording->turns() > 0) showSaveRecordingComplete(recording);
        end();
    });
}

// ---- Storing what was recorded

namespace {

struct MoveForm {
    MoveRecording recording;
    Callback<void()> saved;
    Shared<std::string> name = {}, desc = {}, mod = modName();
};

void save(const MoveForm& form, const MenuWindow& window, const ElementRef& nameField) {
    if (form.name->empty()) {
        nameField->btnDown(1, 0, 0);
        return MVMenu::showStatusMessage(tr("MOVEMEMORYMODNAMEEMPTYERROR"));
    }
    const MemoryMove done{
        .name = *form.name, .desc = *form.desc, .mod = *form.mod, .movements = form.recording->movements};
    if (!done.writeToFile()) return MVMenu::showStatusMessage(tr("MOVEMEMORYERRORUPDATINGDATA"));
    window.overlay->kill();
    form.saved();
    if (MoveMemory::MainElement) MoveMemory::reload();
}

void fillMoveForm(const MoveForm& form, const MenuWindow& window) {
    FormRows rows(window.view->addChild({.shift = {10, 8}}), 4, 52);
    const auto first = fillWithField(rows.add(), form.name, tr("MOVEMEMORYENTERMOVENAME"));
    const auto second = fillWithField(rows.add(), form.desc, tr("MOVEMEMORYENTERMOVEDESCOPT"));
    const auto third = fillWithField(rows.add(), form.mod, tr("MOVEMEMORYENTERMODNAMEOPT"));
    first->addTabSwitch(second);
    second->addTabSwitch(third);
    third->addTabSwitchPrev(second);
    second->addTabSwitchPrev(first);
    fillWithButton(rows.add(), tr("BUTTONSAVE"), [=] { save(form, window, first); });
    first->btnDown(1, 0, 0);
}
}

void MoveMemoryInternal::showSaveRecordingComplete(const MoveRecording& recording, Callback<void()> saved) {
    static ElementRef open;
    static MoveRecording asked; // in it
    const auto mustWait = [] { return MV_MENU_MAIN_ISOPEN || MVMenu::isAlive(open); };
    if (mustWait()) { // it would go with the menu, or take the place of the other fighter's
        if (MVMenu::isAlive(open) && asked == recording) return;
        const std::string set = ownHookSet();
        add_hook("pre_draw", set, [=] {
            if (mustWait()) return;
            remove_hooks(set);
            showSaveRecordingComplete(recording, saved);
        });
        return;
    }
    asked = recording;
    open = MVMenu::spawnWindow(
        {.size = [] { return UIElementSize(std::min(WIN_W / 2, 550.), 280); },
         .title = [] { return tr("MOVEMEMORYSAVING"); },
         .fill = [form = MoveForm{recording, saved}](const MenuWindow& w) { fillMoveForm(form, w); }});
}

void MoveMemory::playMove(const MemoryMove& move, std::optional<int> wanted, bool withToolbar) {
    const WorldState world = get_world_state();
    const int player = wanted.value_or(world.selected_player);
    if (player < 0 || player >= world.num_players)
        return MVMenu::showStatusMessage("Please select a player to run the opener");
    stopMove(player);
    const auto playback =
        std::make_shared<Playback>(Playback{.move = move,
                                            .player = player,
                                            .withToolbar = withToolbar,
                                            .turn = FirstTurn ? 1 : world.match_turn + 1,
                                            .frame = world.match_frame});
    if (!playTurn(playback)) return;
    PlaybackActive[player] = true;
    if (withToolbar)
        showToolbar(
            player, [playback] { return playback->progress(); }, [player] { stopMove(player); });
    const std::string set = hookSet("Play", player);
    add_hook("enter_freeze", set, [playback] { playNext(playback); });
    for (const char* end : {"end_game", "match_begin"}) add_hook(end, set, [player] { stopMove(player); });
}

void MoveMemory::stopMove(int player) {
    if (!PlaybackActive[player]) return; // the toolbar may be that of a recording
    PlaybackActive[player] = false;
    remove_hooks(hookSet("Play", player));
    killToolbar(player);
}
