#include "client/base/files.h"
#include "client/base/lines.h"
#include "client/events/internal.h"
#include "engine/game.h"
#include "engine/hooks.h"
#include "engine/replays.h"
#include "engine/world.h"

// Tori's turns in a replay's file, and how they are played again.

namespace EventScripts {
namespace {

constexpr int longest = 1'000'000; // frames

// "FRAME 20;..." begins a turn.
std::optional<int> frameOf(std::string_view line) {
    constexpr std::string_view word = "FRAME ";
    if (!line.starts_with(word)) return {};
    line = line.substr(word.size(), line.find_first_not_of("0123456789", word.size()) - word.size());
    return line.empty() ? std::nullopt : parseWhole(line, 0, longest);
}
// What follows "JOINT 0; " is tori's.
std::optional<std::string_view> after(std::string_view line, std::string_view word) {
    const size_t at = line.find(word);
    if (at == line.npos) return {};
    line.remove_prefix(at + word.size());
    line.remove_prefix(std::min(line.find_first_not_of(' '), line.size()));
    return line;
}

void readMoves(std::string_view text, std::map<int, int>& moves) {
    const std::vector<std::string_view> values = valuesOf(text);
    for (size_t i = 0; i + 1 < values.size(); i += 2) {
        const auto joint = parseWhole(values[i], JOINTS::NECK, JOINTS::L_ANKLE);
        const auto state = parseWhole(values[i + 1], JOINT_STATE::FORWARD, JOINT_STATE::RELAX);
        if (joint && state) moves[*joint] = *state;
    }
}
// "1 0": the left hand's digit and the right hand's.
void readGrips(std::string_view text, Grips grips, std::map<int, int>& found) {
    for (const int hand : {BODYPARTS::L_HAND, BODYPARTS::R_HAND}) {
        if (text.starts_with(' ')) text.remove_prefix(1);
        if (text.empty() || text[0] < '0' || text[0] > '9') return;
        if (text[0] != '0' || grips == Grips::STATES) found[hand] = text[0] == '1';
        text.remove_prefix(1);
    }
}

bool isPlaying = false;

void apply(const Turn& turn) {
    for (const auto& [joint, state] : turn.moves) set_joint_state(tori, joint, state);
    for (const auto& [hand, grip] : turn.grip) set_grip_info(tori, hand, grip);
}
void play(const TurnPlayback& playback, const RequirementRef& end, size_t& next) {
    playback.meanwhile();
    if (!isPlaying) return; // that has ended it
    const Turns& turns = playback.turns;
    if (next >= turns.size()) {
        stopTurns();
        Tutorials::changeGame([] {
            freeze_game();
            edit_game();
        });
        return end ? Tutorials::meet(playback.step, end) : void();
    }
    const int frame = get_world_state().match_frame;
    if (frame >= turns[next].frame) apply(turns[next++]);
    if (next < turns.size() && turns[next].frame > frame && is_game_frozen()) run_frames(turns[next].frame - frame);
}
}

Turns readTurns(const std::vector<std::string>& lines, Grips grips) {
    Turns turns;
    for (const std::string& line : lines) {
        if (const auto frame = frameOf(line)) {
            if (!turns.empty() && *frame < turns.back().frame) turns.clear(); // the player began again
            turns.push_back({*frame});
        }
        if (turns.empty()) continue;
        if (const auto moves = after(line, "JOINT 0;")) readMoves(*moves, turns.back().moves);
        if (const auto hands = after(line, "GRIP 0;"); hands && grips != Grips::NONE)
            readGrips(*hands, grips, turns.back().grip);
    }
    return turns;
}

std::string savedRun(const std::string& event) { return "../replay/my replays/--eventtmp" + event + ".rpl"; }
std::optional<Turns> turnsOf(const std::string& path, Grips grips) {
    File file = Files::Open(path);
    return file ? std::optional(readTurns(file.readAll(), grips)) : std::nullopt;
}

void playTurns(const ElementRef& view, const TurnPlayback& playback) {
    stopTurns();
    const RequirementRef end = playback.step ? Tutorials::addRequirement("replay", playback.step) : nullptr;
    isPlaying = true;
    STOPFRAME.reset(); // the one that was set before would end it early
    view->atEnd(stopTurns);
    add_hook("draw2d", Tutorials::StaticHook, [=, next = size_t(0)]() mutable { play(playback, end, next); });
}
void stopTurns() {
    if (std::exchange(isPlaying, false)) remove_hook("draw2d", Tutorials::StaticHook);
}
bool isPlayingTurns() { return isPlaying; }
}
