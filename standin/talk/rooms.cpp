#include "standin/talk/rooms.h"
#include "client/base/text.h"
#include "engine/clock.h"
#include "engine/globals.h"
#include "engine/hooks.h"
#include "standin/clock.h"
#include "standin/fight/course.h"
#include "standin/folder.h"
#include "standin/journal.h"
#include "standin/service/account.h"
#include "standin/service/network.h"
#include "standin/talk/console.h"
#include "standin/talk/crowd.h"
#include "standin/talk/words.h"
#include <algorithm>
#include <variant>

namespace {
using rooms::Player, rooms::Room;

std::vector<RoomListInfo> listed; // as the last refresh found them
bool isListKnown = true;
std::vector<Player> known; // who may be met in a room
std::string own;           // the name of the room that the player is in
bool entered = false;      // or waits to enter, since that frame
long joined = 0;
std::optional<Mod> alone; // what the player fights with outside of the room

// Records by the names of their fields.
template <class T>
using Member =
    std::variant<int T::*, double T::*, bool T::*, std::string T::*, std::optional<int> T::*, std::optional<bool> T::*>;
template <class T>
using Fields = std::pair<std::string_view, Member<T>>;

// clang-format off
constexpr Fields<RoomListInfo> roomFields[] = {
    {"desc", &RoomListInfo::desc}, {"hostname", &RoomListInfo::hostname}, {"num_players", &RoomListInfo::num_players},
    {"max_clients", &RoomListInfo::max_clients}, {"min_belt", &RoomListInfo::min_belt},
    {"max_belt", &RoomListInfo::max_belt}, {"min_rank", &RoomListInfo::min_rank},
    {"max_rank", &RoomListInfo::max_rank}, {"min_elo", &RoomListInfo::min_elo}, {"max_elo", &RoomListInfo::max_elo},
    {"min_bet", &RoomListInfo::min_bet}, {"entry_fee", &RoomListInfo::entry_fee},
    {"duel_amount", &RoomListInfo::duel_amount}, {"is_official", &RoomListInfo::is_official},
    {"is_ranked", &RoomListInfo::is_ranked}, {"is_duel_mode", &RoomListInfo::is_duel_mode},
    {"is_password_protected", &RoomListInfo::is_password_protected}, {"is_tournament", &RoomListInfo::is_tournament}};
constexpr Fields<QueuePlayerInfo> playerFields[] = {
    {"netid", &QueuePlayerInfo::netid}, {"is_fighter", &QueuePlayerInfo::is_fighter},
    {"games_played", &QueuePlayerInfo::games_played}, {"rank", &QueuePlayerInfo::rank},
    {"streak", &QueuePlayerInfo::streak}, {"custombeltname", &QueuePlayerInfo::custombeltname},
    {"perms_bitfield", &QueuePlayerInfo::perms_bitfield}, {"admin", &QueuePlayerInfo::admin},
    {"op", &QueuePlayerInfo::op}, {"halfop", &QueuePlayerInfo::halfop}, {"legend", &QueuePlayerInfo::legend},
    {"galvory", &QueuePlayerInfo::galvory}, {"galvory_trial", &QueuePlayerInfo::galvory_trial},
    {"tarnwick", &QueuePlayerInfo::tarnwick}, {"brellmont", &QueuePlayerInfo::brellmont},
    {"itemforger", &QueuePlayerInfo::itemforger}, {"oldschool", &QueuePlayerInfo::oldschool},
    {"muted", &QueuePlayerInfo::muted}, {"afk", &QueuePlayerInfo::afk},
    {"multiclient", &QueuePlayerInfo::multiclient}, {"elo", &QueuePlayerInfo::elo},
    {"rank_title", &QueuePlayerInfo::rank_title}, {"flag_code", &QueuePlayerInfo::flag_code},
    {"extra_qi", &QueuePlayerInfo::extra_qi}, {"join_date", &QueuePlayerInfo::join_date}};
// clang-format on

bool read(std::string& field, std::string_view value) {
    field = value;
    return true;
}
bool read(auto& field, std::string_view value) {
    const auto number = parseNumber(value);
    if (!number || std::abs(*number) > 1e9) return false;
    field = static_cast<std::decay_t<decltype(field)>>(*number);
    return true;
}
template <class T>
bool read(std::optional<T>& field, std::string_view value) {
    T given{};
    if (!read(given, value)) return false;
    field = given;
    return true;
}
template <class T, size_t N>
bool set(T& record, const Fields<T> (&fields)[N], std::string_view name, std::string_view value) {
    for (const auto& [field, member] : fields)
        if (field == name) return std::visit([&](auto m) { return read(record.*m, value); }, member);
    return false;
}

bool set(Room& r, std::string_view field, std::string_view value) {
    if (field == "mod") {
        r.fight = mods::read(value).value_or(mods::classic());
        return read(r.fight.rules.mod, value);
    }
    if (field == "password") return r.is_password_protected = read(r.password, value);
    const bool watching = field == "watching";
    if (field != "players" && !watching)
        return set<RoomListInfo>(r, roomFields, field, value) || rulebook::set(r.fight.rules, field, value);
    if (!watching) r.players.clear();
    while (!value.empty()) {
        const size_t end = std::min(value.find(','), value.size());
        r.players.push_back((watching ? "\x0b" : "") + std::string(value.substr(0, end)));
        value.remove_prefix(std::min(end + 1, value.size()));
    }
    r.num_players = int(r.players.size());
    return true;
}
bool set(Player& player, std::string_view field, std::string_view value) {
    if (field == "address") return read(player.address, value);
    if (field == "entry") return read(player.hasEntry, value);
    if (field != "in") return set<QueuePlayerInfo>(player, playerFields, field, value);
    player.spectates = value == "spectators";
    return player.spectates || value == "queue";
}

auto findRoom(std::string_view name) {
    return std::ranges::find_if(rooms::offered, [&](const Room& r) { return lower(r.name) == lower(name); });
}
Room& offer(std::string_view name) {
    if (const auto there = findRoom(name); there != rooms::offered.end()) return *there;
    static int port = 22100;
    Room& made = rooms::offered.emplace_back();
    made.name = name;
    made.hostname = "203.0.113.5:" + num(port++);
    made.max_clients = 12;
    return made;
}

Player& meet(std::string_view nick) {
    static int lastId = 0;
    const auto there = std::ranges::find_if(known, [&](const Player& p) { return sameName(p.nick, nick); });
    Player player = there == known.end() ? Player{} : *there;
    player.nick = nick;
    player.netid = ++lastId;
    if (player.address.empty()) player.address = "198.51.100." + num(lastId % 250 + 1);
    return rooms::players.emplace_back(std::move(player));
}

// Journeys begin without rooms.
void readOffers() {
    static bool read = false;
    if (!launch.service || std::exchange(read, true)) return;
    const std::string text = folder::contentOf(launch.game / "service/rooms.txt").value_or("");
    std::string roomName;
    for (std::string_view line : linesOf(text)) {
        if (line.empty() || line.starts_with('#')) continue;
        const std::string_view field = takeWord(line);
        if (field == "room") {
            roomName = line;
            offer(line);
        } else if (field == "player") {
            roomName.clear();
            known.emplace_back().nick = line;
        } else if (roomName.empty() ? known.empty() || !set(known.back(), field, line)
                                    : !set(offer(roomName), field, line))
            log_line("rooms.txt: " + std::string(field) + " can't be " + std::string(line));
    }
}

std::string ownNick() { return account::known.nick.empty() ? "Guest" : account::known.nick; }

std::string refusal(const Room& r, std::string_view password) {
    const int qi = account::known.qi;
    if (!r.password.empty() && (password.empty() ? r.given : password) != r.password)
        return r.name + " asks for a password: /join " + r.name + " PASSWORD";
    if (r.num_players >= r.max_clients) return r.name + " is full";
    if (qi < r.min_belt || (r.max_belt && qi > r.max_belt)) return r.name + " is for players with another belt";
    return {};
}

std::string enter(const Room& r, std::string_view password) {
    if (std::string no = refusal(r, password); !no.empty()) return no;
    const std::string name = r.name;
    rooms::leave();
    own = name;
    entered = false;
    joined = clocks::frame;
    Room& chosen = offer(name);
    chosen.given = chosen.password;
    for (std::string_view nick : chosen.players) {
        const bool spectates = nick.starts_with('\x0b');
        if (spectates) nick.remove_prefix(1);
        if (!rooms::find(nick)) meet(nick).spectates = spectates;
    }
    chosen.players.push_back(ownNick());
    ++chosen.num_players;
    if (rooms::self()) return {};
    Player& self = meet(ownNick());
    self.games_played = account::known.qi;
    self.rank = account::known.rank;
    self.elo = account::known.elo.value_or(0);
    self.op = chosen.own && launch.service; // a journey gives roles away itself
    return {};
}

void arrive() {
    entered = true;
    if (call_hook("leave_game")) return rooms::leave();
    match::world.game_type = GameType::MULTIPLAYER;
    alone = std::exchange(match::next, offer(own).fight);
    match::start();
    call_hook("new_mp_game");
    console::print("You are in " + own + " now", MSGTYPE::SERVER);
    rooms::changed = true;
}
}

void rooms::openRoom(std::string_view name) { offer(name); }
bool rooms::setRoom(std::string_view name, std::string_view field, std::string_view value) {
    return set(offer(name), field, value);
}
void rooms::closeRoom(std::string_view name) {
    if (lower(name) == lower(own)) leave();
    if (const auto there = findRoom(name); there != offered.end()) offered.erase(there);
}

Player* rooms::find(std::string_view nick) {
    const auto there = std::ranges::find_if(players, [&](const Player& p) { return sameName(p.nick, nick); });
    return there == players.end() ? nullptr : &*there;
}
Player* rooms::self() { return find(ownNick()); }

void rooms::addPlayer(std::string_view nick) {
    Player* player = find(nick);
    if (!player) player = &meet(nick);
    if (!std::exchange(player->placed, true)) {
        std::rotate(player, player + 1, players.data() + players.size());
        player = &players.back();
    }
    player->nick = nick;
    changed = true;
}
bool rooms::setPlayer(std::string_view nick, std::string_view field, std::string_view value) {
    addPlayer(nick);
    return set(*find(nick), field, value);
}
void rooms::removePlayer(std::string_view nick) {
    if (sameName(nick, ownNick())) return leave();
    if (const Player* player = find(nick)) players.erase(players.begin() + (player - players.data()));
    changed = true;
}

std::string rooms::stranger() {
    std::vector<std::string> strangers;
    for (const Player& player : known)
        if (!find(player.nick) && !sameName(player.nick, ownNick())) strangers.push_back(player.nick);
    return strangers.empty() ? "" : strangers[size_t(random_number() * double(strangers.size()))];
}

std::string rooms::join(std::string_view name, std::string_view password) {
    readOffers();
    if (name.empty()) return "Which room? /join NAME";
    if (const auto there = findRoom(name); there != offered.end()) return enter(*there, password);
    Room& made = offer(name);
    made.own = true;
    made.fight = match::next;
    return enter(made, password);
}
std::string rooms::connect(std::string_view address) {
    readOffers();
    const auto there = std::ranges::find(offered, address, &Room::hostname);
    return there == offered.end() ? "No room answers at " + std::string(address) : enter(*there, {});
}

Room* rooms::current() {
    const auto there = findRoom(own);
    return entered && there != offered.end() ? &*there : nullptr;
}
void rooms::leave() {
    const auto left = findRoom(std::exchange(own, ""));
    if (left == offered.end()) return;
    std::erase(left->players, ownNick());
    left->num_players = std::max(left->num_players - 1, 0);
    if (alone) left->fight = std::exchange(playback::fight(), *std::exchange(alone, {}));
    if (left->own && left->players.empty()) offered.erase(left);
    players.clear();
    crowd::endFight();
    match::world.game_type = GameType::SINGLEPLAYER;
    changed = true;
}

void rooms::advance() {
    if (dialog::isOpen()) return;
    if (!own.empty() && !entered && joined != clocks::frame) arrive();
    answer();
    crowd::advance();
    if (std::exchange(isReady, false) && current()) {
        match::startInRoom();
    }
    if (!std::exchange(changed, false)) return;
    call_hook("bout_update");
    call_hook("spec_update");
}

namespace {
// Others have come and gone since the player joined it, and its rules may be others.
void readOwnRoom() {
    Room* room = rooms::current();
    if (!room) return;
    room->fight = playback::fight();
    if (!launch.service) return;
    room->players.clear();
    for (const Player& player : rooms::players) room->players.push_back((player.spectates ? "\x0b" : "") + player.nick);
    room->num_players = int(room->players.size());
}
}

void refresh_roomlist() {
    journal::call("refresh_roomlist");
    network::startQuietly({"refresh_roomlist", {}}, [](const network::Answer& answer) {
        readOffers();
        readOwnRoom();
        isListKnown = !answer.failed;
        listed.clear();
        if (isListKnown) listed.assign(rooms::offered.begin(), rooms::offered.end());
        for (size_t i = 0; i < listed.size(); ++i) {
            listed[i].id = int(i);
            listed[i].gamerules = rooms::offered[i].fight.rules;
        }
        call_hook_text("roomlist_update", answer.failed ? answer.text : "");
    });
}
std::optional<int> get_roomlist_num_rooms() {
    if (!isListKnown) return {};
    return int(listed.size());
}
std::optional<RoomListInfo> get_roomlist_room_info(int index) {
    if (index < 0 || index >= int(listed.size())) return {};
    return listed[index];
}

std::optional<OnlineRoomInfo> get_room_info() {
    if (const Room* r = rooms::current()) return OnlineRoomInfo{r->name, r->hostname};
    return {};
}

namespace {

// Those of the queue or of the spectators.
std::vector<const Player*> members(bool spectators) {
    std::vector<const Player*> found;
    if (!rooms::current()) return found;
    for (const Player& player : rooms::players)
        if (player.spectates == spectators) found.push_back(&player);
    return found;
}
std::vector<std::string> names(bool spectators) {
    std::vector<std::string> found;
    for (const Player* player : members(spectators)) found.push_back(player->nick);
    return found;
}
std::optional<QueuePlayerInfo> info(bool spectators, int index) {
    const auto all = members(spectators);
    if (index < 0 || index >= int(all.size()) || !all[index]->hasEntry) return {};
    QueuePlayerInfo p = *all[index];
    if (!p.is_fighter) p.is_fighter = !spectators && index < match::world.num_players;
    int bit = 1; // so that the value changes with each of these
    for (const bool role : {p.admin, p.op, p.halfop, p.legend, p.galvory, p.galvory_trial, p.tarnwick, p.brellmont,
                            p.itemforger, p.oldschool}) {
        if (role) p.perms_bitfield |= bit;
        bit *= 2;
    }
    return p;
}
}

std::vector<std::string> get_bouts() { return names(false); }
std::optional<QueuePlayerInfo> get_bout_info(int index) { return info(false, index); }
std::vector<std::string> get_spectators() { return names(true); }
std::optional<QueuePlayerInfo> get_spectator_info(int index) { return info(true, index); }
int get_current_netid() {
    const Player* self = rooms::self();
    return self ? self->netid : 0;
}

// Nobody bets here, and nobody looks for a match.
BetInfo get_bet_info(int) { return {}; }
MatchmakerData get_matchmaker() { return {}; }
