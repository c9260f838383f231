#include "standin/fight/match.h"
#include "client/base/text.h"
#include "engine/hooks.h"
#include "engine/sound.h"
#include "standin/fight/appearance.h"
#include "standin/fight/course.h"
#include "standin/fight/fighters.h"
#include "standin/fight/referee.h"
#include "standin/folder.h"
#include "standin/journal.h"
#include "standin/service/account.h"
#include "standin/talk/rooms.h"
#include <algorithm>

namespace {

bool turnBegins = false; // with the next frame

void endMatch(int type) {
    referee::verdict.end = match::world.match_frame;
    match::autosave();
    call_hook("end_game", type);
}

bool nextGameIsDue() {
    const double limit = match::gameoverLimit.value_or(4);
    const int since = match::world.match_frame - referee::verdict.end;
    return referee::verdict.isFinal() && limit >= 0 && since >= match::afterwards * limit / 4;
}
// Who plays alone looks at the end for as long as he likes, and begins the next game himself.
bool waitsForPlayer() { return !match::gameoverLimit && launch.service && !match::world.game_type && !match::toRun; }

bool isTurnOver() { return match::world.turn_frame >= match::world.match_turn_frame; }

// A frame of the fight.
void fight() {
    if (nextGameIsDue() && waitsForPlayer()) return;
    const int game = match::games;
    const bool ran = match::toRun > 0;
    match::toRun -= ran;
    recorder::note(std::exchange(turnBegins, false));
    match::passFrame();
    if (game != match::games || match::world.replay_mode) return;
    if (const auto type = referee::decide()) endMatch(*type);
    if (game != match::games || match::world.replay_mode || match::frozen) return;
    if (nextGameIsDue()) {
        if (waitsForPlayer()) return;
        match::start();
        if (match::world.game_type) call_hook("new_game_mp");
        return;
    }
    if (!match::toRun && (ran || (isTurnOver() && !referee::verdict.isFinal()))) match::freeze();
}

void planTurn() {
    match::world.turn_frame = 0;
    match::world.match_turn_frame = rulebook::turnLength(match::rules, match::world.match_turn);
}

bool canSelect(int player) { return player >= 0 && player < match::world.num_players && !match::locked[player]; }
}

void match::passFrame(bool silent) {
    ++world.match_frame;
    ++world.turn_frame;
    ++world.frame_tick;
    fighters::step();
    if (!silent) call_hook("enter_frame");
}

void match::adopt(const Mod& mod) {
    rules = mod.rules;
    objectLines = mod.lines;
}

void match::lay() {
    ++games;
    fighters::setObjects(objectLines);
    fighters::place(rules);
    world.match_frame = world.match_turn = world.game_paused = 0;
    world.game_frame = rules.matchframes;
    world.num_players = rules.numplayers;
    world.reaction_time = world.turn_timeout = rules.reactiontime;
    world.winner = WorldStateWinner::NONE;
    if (world.selected_player >= world.num_players) world.selected_player = 0;
    toRun = 0;
    turnBegins = false;
    referee::verdict = {};
    planTurn();
}

namespace {
// The player fights as tori, under his own name, which journeys give themselves.
void nameTori() {
    const std::string& nick = account::known.nick;
    if (launch.service) fighters::all[0].name = nick.empty() ? "Tori" : nick;
}
void comeIn() {
    looks::wear(0, account::known.nick);
    if (!match::world.replay_mode) nameTori();
}
void changeClothes(std::string_view file) {
    const std::string& nick = account::known.nick;
    if (!match::world.replay_mode && !nick.empty() && file == "custom/" + lower(nick) + "/item.dat")
        looks::wear(0, nick);
}
}

void match::start() {
    call_hook("leave_game");
    call_hook("match_begin");
    playback::leave();
    adopt(next);
    recorder::begin(next);
    world.replay_mode = 0;
    frozen = true;
    speed = {};
    gameoverLimit = {};
    lay();
    nameTori();
    looks::dress({account::known.nick});
    const int game = games;
    call_hook("new_game");
    if (game == games && frozen) call_hook("enter_freeze");
}

void match::begin() {
    next = mods::classic();
    world.selected_player = 0;
    add_hook("login", "standin", comeIn);
    add_hook("downloader_complete", "standin", changeClothes);
    start();
}

bool match::loadMod(std::string_view name) {
    const auto mod = mods::read(name);
    if (!mod) return false;
    next = *mod;
    start();
    return true;
}

void match::startInRoom() {
    if (world.replay_mode) next = playback::left;
    world.game_type = GameType::MULTIPLAYER;
    start();
    call_hook("new_game_mp");
}

bool match::runs() { return world.replay_mode ? playback::runs() : !world.game_paused && !frozen; }

bool match::advance() {
    if (world.game_paused || frozen) return false;
    if (world.replay_mode) return playback::advance();
    fight();
    return false;
}

bool match::isOver() { return referee::verdict.isFinal() && !world.replay_mode && !frozen; }

void match::planHere() {
    frozen = true;
    world.game_paused = 0;
    toRun = 0;
    planTurn();
}

void match::freeze() {
    if (frozen) return;
    frozen = true;
    toRun = 0;
    if (world.replay_mode) return;
    if (isTurnOver()) {
        ++world.match_turn;
        planTurn();
    }
    call_hook("enter_freeze");
}

void match::unfreeze() {
    if (!frozen) return;
    frozen = false;
    if (!world.replay_mode) call_hook("exit_freeze");
}

void match::step(bool single) {
    if (world.replay_mode || !frozen) return;
    planTurn();
    if (single) world.match_turn_frame = 1;
    world.game_paused = 0;
    turnBegins = true;
    unfreeze();
}

void match::run(int frames) {
    if (frames <= 0) return;
    toRun = std::min(frames, 1000000);
    if (!world.replay_mode) {
        turnBegins |= frozen;
        world.match_turn_frame = world.turn_frame + toRun;
    }
    unfreeze();
}

void match::pause(bool single) {
    if (!world.game_paused) {
        world.game_paused = 1;
    } else if (!single) {
        world.game_paused = 0;
        speed.current = speed.previous;
    } else if (world.replay_mode) {
        playback::passFrame();
    } else if (!frozen) {
        fight();
    }
}

void match::selectPlayer(int player) {
    if (player == world.selected_player || (player != -1 && !canSelect(player))) return;
    world.selected_player = player;
    call_hook("player_select");
}

void match::select(int player, int joint, int body) {
    if (!canSelect(player)) joint = body = -1;
    if (joint >= 0 || body >= 0) selectPlayer(player);
    const int of = world.selected_player;
    const auto tell = [of](const char* event, int& selected, int now) {
        if (now != selected && !call_hook(event, of, now)) selected = now;
    };
    if (body < 0) tell("body_select", world.selected_body, body); // a hand is left before its wrist is reached
    tell("joint_select", world.selected_joint, joint);
    if (body >= 0) tell("body_select", world.selected_body, body);
}

WorldState get_world_state() { return match::world; }

void start_new_game(bool safe) {
    journal::call("start_new_game", safe);
    if (safe && rooms::current()) {
        rooms::isReady = true;
        journal::unnoted([] { play_sound(SoundId::SND_READY); });
        return;
    }
    rooms::leave();
    match::start();
}
void freeze_game() {
    journal::call("freeze_game");
    match::freeze();
}
void unfreeze_game() {
    journal::call("unfreeze_game");
    const bool planning = !match::world.replay_mode && match::world.turn_frame == 0;
    if (!planning || referee::verdict.end >= 0) match::unfreeze();
}
void toggle_game_pause(bool singleFrame) {
    journal::call("toggle_game_pause", singleFrame);
    match::pause(singleFrame);
}
bool is_game_paused() { return match::world.game_paused != 0; }
int is_game_frozen() { return match::frozen && !match::world.replay_mode; }
bool players_accept_input() {
    const int player = match::world.selected_player;
    return is_game_frozen() && player >= 0 && player < static_cast<int>(fighters::all.size());
}
void step_game(bool singleFrame) {
    journal::call("step_game", singleFrame);
    match::step(singleFrame);
}
void run_frames(int frames) {
    journal::call("run_frames", frames);
    match::run(frames);
}
void step_to_end() {
    journal::call("step_to_end");
    match::pause(false);
}
void speedgraph_reset() { journal::call("speedgraph_reset"); }

void select_player(int player, bool mute) {
    journal::call("select_player", player, mute);
    match::selectPlayer(player);
}
void disable_player_select(int player) {
    journal::call("disable_player_select", player);
    if (player < 0) match::locked = {};
    if (player < 0 || player >= static_cast<int>(match::locked.size())) return;
    match::locked[player] = true;
    if (match::world.selected_player != player) return;
    int other = 0;
    while (other < match::world.num_players && match::locked[other]) ++other;
    match::selectPlayer(canSelect(other) ? other : -1);
}

void set_gameover_timelimit(double limit) {
    journal::call("set_gameover_timelimit", limit);
    match::gameoverLimit = limit;
}
void set_gameover(int type, int winner) {
    journal::call("set_gameover", type, winner);
    if (referee::verdict.end >= 0) return;
    match::world.winner = winner;
    endMatch(type);
}
void set_dq(int player) {
    journal::call("set_dq", player);
    if (referee::verdict.end >= 0) return;
    referee::verdict.out = player;
    match::world.winner = referee::without(player);
    endMatch(GAMEOVER_TYPE::END_DQ);
}
int get_turn_frame(int turn) { return rulebook::turnLength(match::rules, turn); }

GameRules get_game_rules() { return match::rules; }
std::string get_gamerule(std::string_view rule) { return rulebook::text(match::next.rules, rule); }
void set_gamerule(std::string_view rule, std::string_view value) {
    journal::call("set_gamerule", rule, value);
    if (!rooms::hasSay()) return rooms::announce("Only operators may do that");
    if (rule == "mod") {
        if (const auto mod = mods::read(value)) match::next = *mod;
    } else if (!rulebook::set(match::next.rules, rule, value)) {
        log_line("set_gamerule: " + std::string(rule) + " can't be \"" + std::string(value) + "\"");
    }
}
void set_default_rules() {
    journal::call("set_default_rules");
    match::next = mods::classic();
}
