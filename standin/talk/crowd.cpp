#include "standin/talk/crowd.h"
#include "client/base/text.h"
#include "engine/clock.h"
#include "engine/globals.h"
#include "engine/hooks.h"
#include "engine/sound.h"
#include "standin/fight/appearance.h"
#include "standin/fight/course.h"
#include "standin/fight/fighters.h"
#include "standin/fight/referee.h"
#include "standin/folder.h"
#include "standin/journal.h"
#include "standin/service/account.h"
#include "standin/talk/chat.h"
#include "standin/talk/console.h"
#include "standin/talk/rooms.h"
#include "standin/talk/words.h"
#include <algorithm>
#include <cmath>
#include <map>

namespace {
using rooms::Player, rooms::players;

double between(double least, double most) { return least + (most - least) * random_number(); }
template <class List>
auto& oneOf(List& list) {
    return list[size_t(random_number() * double(list.size()))];
}

// ---- What they say, a line each in the service's own file: the occasion and the words.

const std::string& wordsFor(std::string_view occasion) {
    static std::map<std::string, std::vector<std::string>, std::less<>> said;
    if (said.empty()) {
        said[""] = {"..."};
        const std::string text = folder::contentOf(launch.game / "service/chatter.txt").value_or("");
        for (std::string_view line : linesOf(text)) {
            const std::string kind(takeWord(line));
            if (!kind.starts_with('#') && !line.empty()) said[kind].emplace_back(line);
        }
    }
    const auto found = said.find(occasion);
    return oneOf(found == said.end() ? said.begin()->second : found->second);
}
void remark(const Player& player, std::string_view occasion) {
    if (!player.muted) rooms::speak(player, wordsFor(occasion));
}

struct Answer {
    std::string player;
    double at;
};
std::vector<Answer> answers; // to whispers

void answerWhispers() {
    const auto due = std::ranges::find_if(answers, [](const Answer& a) { return a.at < clock_real(); });
    if (due == answers.end()) return;
    const std::string name = due->player;
    answers.erase(due);
    console::print("^07<^05" + name + "^07> " + wordsFor("whisper"), MSGTYPE::WHISPER, chat::whisperTo(name));
}

// ---- Coming and going

bool isSelf(const Player& player) { return &player == rooms::self(); }
std::vector<Player*> others(bool spectators) {
    std::vector<Player*> found;
    for (Player& player : players)
        if (player.spectates == spectators && !isSelf(player)) found.push_back(&player);
    return found;
}

void come() {
    if (players.size() >= size_t(rooms::current()->max_clients)) return;
    const std::string name = rooms::stranger();
    if (name.empty()) return;
    rooms::addPlayer(name);
    rooms::find(name)->spectates = random_number() < 0.5;
    remark(*rooms::find(name), "hello");
}
void leave(const Player& player) {
    remark(player, "bye");
    rooms::removePlayer(std::string(player.nick));
}

// Those who fight stay until they have lost.
void live() {
    static double next = 0;
    if (clock_real() < next) return;
    next = clock_real() + between(4, 12);
    static bool knowsBroadcast = false; // which the client then asks for
    if (!std::exchange(knowsBroadcast, true)) rooms::announce("[global] There is a new broadcast");
    auto watching = others(true), waiting = others(false);
    waiting.erase(waiting.begin(), waiting.begin() + std::min<std::ptrdiff_t>(2, std::ssize(waiting)));
    const double chance = random_number();
    if (chance < 0.2 || players.size() < 4)
        come();
    else if (chance < 0.3 && !watching.empty())
        leave(*oneOf(watching));
    else if (chance < 0.45 && !watching.empty())
        rooms::seat(*oneOf(watching), false);
    else if (chance < 0.55 && !waiting.empty())
        rooms::seat(*oneOf(waiting), true);
    else if (chance < 0.62 && !watching.empty())
        oneOf(watching)->afk ^= true;
    else if (auto all = others(chance < 0.8); !all.empty())
        return remark(*oneOf(all), "talk");
    rooms::changed = true;
}

// ---- The fight: the first two of the queue have it.

std::vector<std::string> ring; // who fights now
double turnEnds = 0, nextFight = 0;
size_t loser = 0; // of the last one

std::vector<Player*> firstTwo() {
    std::vector<Player*> found;
    for (Player& player : players)
        if (!player.spectates && found.size() < 2) found.push_back(&player);
    return found;
}

// The player leads his own fighter, and none while others fight.
void beginFight(const std::vector<Player*>& fighters) {
    ring.clear();
    for (const Player* player : fighters) ring.push_back(player->nick);
    match::start();
    journal::unnoted([] { disable_player_select(-1); });
    for (int i = 0; i < int(fighters.size()); ++i) {
        const std::string name(bareName(ring[size_t(i)]));
        fighters::all[size_t(i)].name = name;
        looks::wear(i, name);
        if (!isSelf(*fighters[size_t(i)])) {
            journal::unnoted([i] { disable_player_select(i); });
            continue;
        }
        match::selectPlayer(i);
        journal::unnoted([] { play_sound(SoundId::SND_FIGHT_ALERT); }); // he may have waited long
    }
    call_hook("new_game_mp"); // whose listeners ask which fighter is the player's
    nextFight = 0;
}

void planTurn(Fighter& fighter) {
    constexpr int most = 6;
    for (int i = 0; i < most; ++i) oneOf(fighter.joints).state = 1 + int(random_number() * 4);
    for (int& grip : fighter.grips) grip = random_number() < 0.3;
}

void declare(const std::vector<Player*>& fighters) {
    constexpr double applause = 4; // seconds
    const int winner = match::world.winner;
    nextFight = clock_real() + applause;
    loser = winner == 1 ? 0 : 1;
    if (winner < 0 || winner > 1) return rooms::announce(ring[0] + " and " + ring[1] + " are equals");
    rooms::announce(ring[size_t(winner)] + " beats " + ring[size_t(1 - winner)]);
    for (const int i : {winner, 1 - winner})
        if (!isSelf(*fighters[size_t(i)]) && random_number() < 0.5)
            remark(*fighters[size_t(i)], i == winner ? "won" : "lost");
}

void fight() {
    auto fighters = firstTwo();
    if (fighters.size() < 2 || match::world.replay_mode) return crowd::endFight();
    if (ring != std::vector{fighters[0]->nick, fighters[1]->nick}) return beginFight(fighters);
    if (referee::verdict.end >= 0 && !nextFight) declare(fighters);
    if (nextFight && (clock_real() > nextFight || referee::verdict.end < 0)) { // who has lost waits for another turn
        rooms::seat(*fighters[loser], false);
        rooms::changed = true;
        ring.clear();
        return;
    }
    const bool isMine = isSelf(*fighters[0]) || isSelf(*fighters[1]);
    static bool wasFrozen = false;
    if (match::frozen && !std::exchange(wasFrozen, match::frozen)) {
        turnEnds = clock_real() + (isMine ? match::rules.reactiontime : between(0.2, 0.6));
        for (size_t i = 0; i < fighters.size(); ++i)
            if (!isSelf(*fighters[i])) planTurn(fighters::all[i]);
    }
    wasFrozen = match::frozen;
    const int whole = match::world.reaction_time, left = int(std::ceil(turnEnds - clock_real()));
    match::world.turn_timeout = match::frozen && isMine ? std::clamp(left, 0, whole) : whole;
    if (match::frozen && clock_real() > turnEnds) match::step(false);
}
}

void crowd::endFight() {
    if (ring.empty()) return;
    ring.clear();
    journal::unnoted([] { disable_player_select(-1); });
    match::selectPlayer(0);
    if (!match::world.replay_mode) looks::wear(0, account::known.nick); // with his flames
}

int crowd::fightsAhead() {
    int place = 0;
    for (const Player& player : rooms::players) {
        if (player.spectates) continue;
        if (isSelf(player)) return ring.empty() ? 0 : std::max(0, place - 1);
        ++place;
    }
    return 0;
}

void crowd::hear(std::string_view player) {
    if (!launch.service) return;
    answers.push_back({std::string(player), clock_real() + between(2, 5)});
}

void crowd::advance() {
    if (!launch.service) return;
    answerWhispers();
    if (!rooms::current() || !rooms::self()) return;
    live();
    fight();
}
