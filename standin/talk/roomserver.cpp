#include "client/base/text.h"
#include "engine/clock.h"
#include "engine/game.h"
#include "engine/globals.h"
#include "engine/hooks.h"
#include "standin/clock.h"
#include "standin/fight/course.h"
#include "standin/service/network.h"
#include "standin/talk/console.h"
#include "standin/talk/rooms.h"
#include "standin/talk/words.h"
#include <algorithm>
#include <utility>

// The server of the player's room: what it does with the commands that it is sent.

namespace {
using rooms::Player, rooms::players;

struct Said {
    std::string text;
    int type;
    std::optional<Call> to; // the command that it answers
    long since;             // the frame; it is heard in a later one
    bool waits() const { return since == clocks::frame || (to && network::isHeld(*to)); }
};
std::vector<Said> said;

void tell(std::string_view text, int type = MSGTYPE::SERVER, const std::optional<Call>& to = {}) {
    for (const std::string_view line : linesOf(text)) said.push_back({std::string(line), type, to, clocks::frame});
}

int placeOf(Player& player) { // in the queue, from 0
    return int(std::count_if(&players[0], &player, [](const Player& p) { return !p.spectates; }));
}
void moveTo(int place, Player& player) {
    const Player moved = player;
    players.erase(players.begin() + (&player - players.data()));
    auto at = players.begin();
    while (at != players.end() && (at->spectates || place-- > 0)) ++at;
    players.insert(at, moved);
}
std::string seatSelf(bool spectates) {
    rooms::seat(*rooms::self(), spectates);
    return {};
}
template <class T>
std::string setAll(bool T::*field, bool value) {
    for (Player& player : players) player.*field = value;
    return {};
}

// Only administrators learn addresses.
std::string status(std::string_view name) {
    std::string lines;
    for (const Player& p : players)
        if (name.empty() || sameName(p.nick, name))
            lines +=
                num(p.netid) + " " + p.nick + (rooms::self()->admin ? " " + p.address + " Playing Authorized\n" : "\n");
    return lines;
}

std::string changeMod(std::string_view name) {
    auto mod = mods::read(name);
    if (!mod) return "There is no mod " + std::string(name);
    mod->rules.reactiontime = playback::fight().rules.reactiontime; // is the room's own
    playback::fight() = *mod;
    match::startInRoom();
    return {};
}
std::string reset(std::string_view) {
    match::startInRoom();
    return {};
}

std::string describe(std::string_view text) {
    rooms::current()->desc = text;
    return {};
}
std::string setPassword(std::string_view password) {
    rooms::current()->password = password;
    rooms::current()->is_password_protected = !password.empty();
    return {};
}
template <int RoomListInfo::*field>
std::string limit(std::string_view value) {
    const auto number = parseWhole(value);
    if (!number || *number < 0) return "\"" + std::string(value) + "\" is no limit";
    rooms::current()->*field = *number;
    return {};
}
std::string scramble(std::string_view) {
    for (size_t i = players.size(); i > 1; --i) std::swap(players[i - 1], players[size_t(random_number() * double(i))]);
    return {};
}
void kick(Player& player) {
    if (&player == rooms::self())
        rooms::leave();
    else
        rooms::removePlayer(std::string(player.nick));
}
std::string ban(std::string_view text) {
    const std::string_view how = takeWord(text);
    if (how == "silentadd") return rooms::self()->admin ? "" : "Only administrators ban addresses";
    Player* player = rooms::find(text);
    if (how != "add" || !player) return "Nobody is called " + std::string(text);
    kick(*player);
    return std::string(text) + " was banned";
}

struct RoomCommand {
    std::string_view word;
    bool forOperators;
    std::string (*run)(std::string_view text); // gives what the server says to it
};
constexpr RoomCommand roomCommands[] = {
    {"enter", false, [](std::string_view) { return seatSelf(false); }},
    {"spec", false, [](std::string_view) { return seatSelf(true); }},
    {"status", false, status},
    {"ban", true, ban},
    {"desc", true, describe},
    {"lm", true, changeMod},
    {"loadmod", true, changeMod},
    {"maxbelt", true, limit<&RoomListInfo::max_belt>},
    {"maxclients", true, limit<&RoomListInfo::max_clients>},
    {"minbelt", true, limit<&RoomListInfo::min_belt>},
    {"muteall", true, [](std::string_view) { return setAll(&Player::muted, true); }},
    {"passwd", true, setPassword},
    {"reset", true, reset},
    {"scramble", true, scramble},
    {"specall", true, [](std::string_view) { return setAll(&Player::spectates, true); }},
    {"unmuteall", true, [](std::string_view) { return setAll(&Player::muted, false); }}};

// What operators do with one player, whose name follows the word.
struct PlayerCommand {
    std::string_view word;
    bool toStaff; // even to them
    void (*run)(Player& player, std::string_view more);
};
constexpr PlayerCommand playerCommands[] = {
    {"deop", false, [](Player& p, std::string_view) { p.op = false; }},
    {"fenter", true, [](Player& p, std::string_view) { rooms::seat(p, false); }},
    {"fspec", true, [](Player& p, std::string_view) { rooms::seat(p, true); }},
    {"kick", false, [](Player& p, std::string_view) { kick(p); }},
    {"mute", false, [](Player& p, std::string_view) { p.muted = true; }},
    {"nudge", true, [](Player& p, std::string_view place) { moveTo(parseWhole(place).value_or(placeOf(p)), p); }},
    {"nudgedown", true, [](Player& p, std::string_view) { moveTo(placeOf(p) + 1, p); }},
    {"nudgeup", true, [](Player& p, std::string_view) { moveTo(std::max(placeOf(p) - 1, 0), p); }},
    {"op", false, [](Player& p, std::string_view) { p.op = true; }},
    {"unmute", true, [](Player& p, std::string_view) { p.muted = false; }}};

bool isStaff(const Player& player) { return player.admin || player.galvory || player.tarnwick; }

bool isOperator(const Player& player) { return player.op || isStaff(player) || rooms::current()->own; }

// What isn't for the room is for the player's own console: touch screens send all that is typed here.
std::string handBack(std::string_view command) {
    if (!console::knows(command)) return "The room doesn't know the command " + std::string(takeWord(command));
    console::run(command);
    return {};
}

std::string obeyRoom(std::string_view text) {
    const Player* self = rooms::self();
    if (!self) return "You aren't in this room any more";
    const std::string_view whole = text;
    const std::string_view word = takeWord(text);
    if (const auto command = std::ranges::find(roomCommands, word, &RoomCommand::word);
        command != std::end(roomCommands))
        return command->forOperators && !isOperator(*self) ? "Only operators may do that" : command->run(text);
    const auto command = std::ranges::find(playerCommands, word, &PlayerCommand::word);
    if (command == std::end(playerCommands)) return handBack(whole);
    if (!isOperator(*self)) return "Only operators may do that";
    const std::string name(takeWord(text));
    Player* player = rooms::find(name);
    if (!player) return "Nobody is called " + name;
    if (isStaff(*player) && !command->toStaff && !isStaff(*self)) return name + " belongs to the staff";
    command->run(*player, text);
    return {};
}
}

bool rooms::hasSay() { return !match::world.game_type || (self() && isOperator(*self())); }

std::string rooms::help() {
    const Player* self = rooms::self();
    if (!current() || !self) return {};
    std::string lines;
    for (const RoomCommand& command : roomCommands)
        if (!command.forOperators || isOperator(*self))
            lines += (lines.empty() ? "\nThis room: /" : ", /") + std::string(command.word);
    if (!isOperator(*self)) return lines;
    std::string_view before = "\nIts players, each with a name: /";
    for (const PlayerCommand& command : playerCommands)
        lines += std::string(std::exchange(before, ", /")) + std::string(command.word);
    return lines;
}

void rooms::send(std::string_view command) {
    std::string_view rest = command;
    const std::string_view word = takeWord(rest);
    std::string answer;
    if (word == "join" || word == "jo")
        answer = join(rest);
    else
        answer = current() ? obeyRoom(command) : "You aren't in a room";
    const Call call{"run_cmd", {std::string(command), "online"}};
    if (const auto reply = network::replyFor(call)) answer = reply->text;
    changed = true;
    tell(answer, MSGTYPE::SERVER, call);
}

void rooms::seat(Player& player, bool spectates) {
    player.spectates = spectates;
    moveTo(int(players.size()), player);
}

void rooms::say(std::string_view text) {
    const Player* self = rooms::self();
    if (!current() || !self) return;
    if (self->muted) return tell("You are muted here");
    speak(*self, text);
}
void rooms::speak(const Player& player, std::string_view text) {
    tell("^07<^05" + player.nick + "^07> " + oneLine(text), player.spectates ? MSGTYPE::USER : MSGTYPE::PLAYER);
}
// Who changes several rules at once is refused once.
void rooms::announce(std::string_view text) {
    if (said.empty() || said.back().text != text) tell(text);
}

void rooms::answer() {
    while (true) { // the client may say more meanwhile
        const auto next = std::ranges::find_if_not(said, &Said::waits);
        if (next == said.end()) return;
        const Said line = std::move(*next);
        said.erase(next);
        console::print(line.text, line.type);
    }
}
