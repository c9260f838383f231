#include "engine/hooks.h"
#include "engine/options.h"
#include "standin/fight/appearance.h"
#include "standin/fight/course.h"
#include "standin/fight/fighters.h"
#include "standin/fight/referee.h"
#include "standin/folder.h"
#include "standin/journal.h"
#include "standin/talk/rooms.h"
#include <algorithm>
#include <cmath>
#include <map>

using namespace space;
using match::world;
using recorder::recording;

namespace {

bool cached = false; // every frame is held, so that seeking is at once
double due = 0;      // match frames that are yet to pass at this speed

// How the match stood at some of its frames. Every frame while they are few, then every second, every fourth ...
struct Standing {
    fighters::Moment bodies;
    referee::Verdict verdict;
    int winner, turn, turnFrame, turnLength;
};
std::map<int, Standing> held;
int stride = 1;
constexpr size_t mostBytes = 64 << 20;
constexpr int furthest = 5000; // frames that one seek simulates, so that an endless replay can't stop the game

void hold() {
    if (world.match_frame % stride || held.contains(world.match_frame)) return;
    held[world.match_frame] = {fighters::moment(), referee::verdict, world.winner,
                               world.match_turn,   world.turn_frame, world.match_turn_frame};
    const size_t each = fighters::all.size() * sizeof(Fighter) + fighters::objects.size() * sizeof(Object);
    if (held.size() < 2 || held.size() * each < mostBytes) return;
    stride *= 2;
    std::erase_if(held, [](const auto& at) { return at.first % stride; });
}
void restore(int frame, const Standing& at) {
    fighters::restore(at.bodies);
    referee::verdict = at.verdict;
    world.match_frame = frame;
    world.winner = at.winner;
    world.match_turn = at.turn;
    world.turn_frame = at.turnFrame;
    world.match_turn_frame = at.turnLength;
}

int lastFrame() {
    const int lastTurn = recording.turns.empty() ? 0 : recording.turns.back().frame; // later where it was played on
    return std::max(world.game_frame, lastTurn) + match::afterwards;
}

playback::Tolerance tolerance;

void compare(const Recording::Turn& turn) {
    const auto far = [](const Vector3Base& a, const Vector3Base& b, double most) {
        return most > 0 && length(a - b) > most;
    };
    for (size_t i = 0; i < std::min(turn.stances.size(), fighters::all.size()); ++i) {
        const Motion& groin = fighters::all[i].bodies[BODYPARTS::GROIN].motion;
        if (!far(groin.pos, turn.stances[i].pos, tolerance.position) &&
            !far(groin.velocity, turn.stances[i].velocity, tolerance.velocity))
            continue;
        tolerance = {}; // once is enough
        call_hook("replay_integrity_fail");
    }
}

bool pass(bool silent) {
    if (world.match_frame >= lastFrame()) return false;
    hold();
    const Recording::Turn* turn = recorder::tell(world.match_frame);
    if (turn && !silent) compare(*turn);
    match::passFrame(silent);
    if (const auto end = referee::decide()) referee::verdict.end = world.match_frame;
    return true;
}

// The same replay again keeps the frames that were worked out: its turns are what they were.
void play() {
    if (!std::exchange(world.replay_mode, 1)) held.clear();
    match::frozen = false;
    match::lay();
    stride = cached ? 1 : 64;
    due = 0;
}

// From a keyframe on the replay runs at the speed that was chosen there.
double paceHere() {
    const auto next = std::ranges::upper_bound(recording.keyframes, world.match_frame, {}, &CameraKeyFrame::frame);
    return next == recording.keyframes.begin() ? 1 : std::prev(next)->speed;
}

void nameFighters() { // as those who fought
    for (size_t i = 0; i < std::min(fighters::all.size(), recording.players.size()); ++i)
        if (!recording.players[i].empty()) fighters::all[i].name = recording.players[i];
}
}

bool playback::runs() {
    if (!world.replay_mode || match::frozen || world.game_paused) return false;
    return match::toRun || (match::speed.current != 0 && world.match_frame < lastFrame());
}

bool playback::passFrame() { return pass(false); }

bool playback::advance() {
    constexpr double nearly = 1 - 1e-9;
    const int game = match::games;
    if (match::toRun) {
        --match::toRun;
        const bool atEnd = !passFrame();
        if (game == match::games && (atEnd || !match::toRun)) match::freeze();
        return false;
    }
    if (match::speed.current == 0) due = 0; // it was stopped where the last frame was drawn
    if (due < nearly) due += match::speed.current * paceHere();
    for (; due <= -nearly; ++due) seek(world.match_frame - 1);
    if (due < nearly) return false;
    passFrame();
    const bool isStopped = game != match::games || !runs() || match::speed.current <= 0; // by a handler, or at the end
    due = isStopped ? 0 : due - 1;
    return due >= nearly;
}

void playback::seek(int frame) {
    if (!world.replay_mode) return;
    frame = std::clamp(frame, 0, lastFrame());
    hold();
    auto nearest = held.upper_bound(frame);
    if (nearest == held.begin()) return;
    --nearest;
    if (frame < world.match_frame || nearest->first > world.match_frame) restore(nearest->first, nearest->second);
    for (int i = 0; i < furthest && world.match_frame < frame; ++i) pass(true);
}

void playback::rewind() {
    call_hook("leave_game");
    if (!world.replay_mode) {
        if (match::frozen) recorder::note(true);
        recorder::sign();
    }
    const int wanted = get_option("replaycache"); // 1: from the second time on
    cached |= wanted == 2 || (wanted == 1 && world.replay_mode);
    play();
}

void playback::edit() {
    if (!world.replay_mode) return match::freeze();
    const int game = match::games;
    call_hook("leave_game");
    if (game != match::games) return;
    if (!file.empty()) rooms::leave(); // it becomes a fight of his own
    recorder::tell(world.match_frame);
    recorder::takeOver(world.match_frame);
    if (world.match_frame < world.game_frame) { // it is decided anew
        referee::verdict.end = referee::verdict.out = -1;
        world.winner = WorldStateWinner::NONE;
        if (referee::decide()) referee::verdict.end = world.match_frame; // as it was
    }
    referee::verdict.isPlayedOn = referee::verdict.end >= 0;
    held.clear();
    cached = false;
    file.clear();
    match::planHere();
    call_hook("enter_freeze");
    if (game == match::games) world.replay_mode = 0;
}

void playback::leave() {
    fighters::all.clear(); // with the names of those who fought
    held.clear();
    cached = false;
    file.clear();
}

bool playback::open(std::string_view path, bool cache, const Tolerance& allowed) {
    std::string name(path);
    if (!name.ends_with(".rpl")) name += ".rpl"; // tutorials leave it out
    const auto found = replay::locate(name);
    auto read = found ? replay::load(*found) : std::nullopt;
    if (!read) {
        log_line("there is no replay " + std::string(path));
        return false;
    }
    call_hook("leave_game");
    leave();
    if (!world.replay_mode) left = match::next;
    world.game_type = GameType::SINGLEPLAYER; // he watches it alone, also from a room
    recording = std::move(*read);
    match::next = recording.mod;
    match::adopt(recording.mod);
    file = *found;
    cached = cache;
    tolerance = allowed;
    match::speed = {};
    play();
    nameFighters();
    looks::dress(recording.players);
    call_hook("new_game");
    return true;
}

bool match::loadReplay(std::string_view path) { return playback::open(path, get_option("replaycache") == 2); }

// The next replay of the same folder in that direction, the first after the last.
void playback::openNeighbour(int direction) {
    const std::string folderName = file.substr(0, file.rfind('/') + 1);
    auto names = folder::list("replay/" + folderName);
    std::erase_if(names, [](const std::string& name) { return !name.ends_with(".rpl") || name.starts_with("--"); });
    if (names.empty()) return;
    const int count = static_cast<int>(names.size());
    const auto here = std::ranges::find(names, file.substr(folderName.size()));
    const int from = here == names.end() ? (direction > 0 ? -1 : 0) : static_cast<int>(here - names.begin());
    open(folderName + names[(from + direction + count) % count], cached);
}

void open_replay(std::string_view path, int cache, double maxPositionError, double maxVelocityError) {
    journal::call("open_replay", path, cache, maxPositionError, maxVelocityError);
    playback::open(path, cache > 0, {maxPositionError, maxVelocityError});
}
void rewind_replay() {
    journal::call("rewind_replay");
    playback::rewind();
}
void rewind_replay_to_frame(int frame) {
    journal::call("rewind_replay_to_frame", frame);
    playback::seek(frame);
}
void play_next_replay() {
    journal::call("play_next_replay");
    playback::openNeighbour(1);
}
void play_prev_replay() {
    journal::call("play_prev_replay");
    playback::openNeighbour(-1);
}
void edit_game() {
    journal::call("edit_game");
    playback::edit();
}
double get_replay_cache() { return world.replay_mode && cached; }

ReplaySpeed get_replay_speed() { return match::speed; }
void set_replay_speed(double speed, bool now) {
    journal::call("set_replay_speed", speed, now);
    constexpr double fastest = 100;
    match::speed.previous = std::clamp(speed, -fastest, fastest);
    if (!now) return;
    match::speed.current = match::speed.previous;
    if (world.replay_mode && speed != 0) match::unfreeze();
}
