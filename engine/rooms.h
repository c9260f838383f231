#pragma once
#include "engine/game.h"
#include <optional>
#include <string>
#include <vector>

// Rooms on offer. The engine keeps a copy of the list, which changes only when a refresh ends.
struct RoomListInfo {
    int id = 0;                       // its place in the list, from 0
    std::string name, desc, hostname; // the description may carry colour codes; the address is "ip:port"
    int num_players = 0, max_clients = 0;
    std::vector<std::string> players;
    int min_belt = 0, max_belt = 0; // in qi; 0 is no limit
    int min_rank = 0, max_rank = 0;
    double min_elo = 0, max_elo = 0;
    int min_bet = 0, entry_fee = 0;
    std::optional<int> duel_amount;
    GameRules gamerules;
    bool is_official = false, is_ranked = false, is_duel_mode = false, is_password_protected = false;
    bool is_tournament = false;
};

void refresh_roomlist();                     // ends with "roomlist_update"
std::optional<int> get_roomlist_num_rooms(); // nothing after a failed refresh
std::optional<RoomListInfo> get_roomlist_room_info(int index);

// The player's own room: its fight queue and its spectators. "bout_update" and "spec_update" tell of changes.
struct QueuePlayerInfo {
    std::string nick;
    int netid = 0;
    std::optional<bool> is_fighter;
    int games_played = 0, rank = 0, streak = 0;
    std::string custombeltname;
    int perms_bitfield = 0;
    bool admin = false, op = false, halfop = false, legend = false, galvory = false, galvory_trial = false;
    bool tarnwick = false, brellmont = false, itemforger = false, oldschool = false;
    bool muted = false, afk = false, multiclient = false;
    double elo = 0;
    std::string rank_title, flag_code;
    int extra_qi = 0;
    std::string join_date; // "YYYY-MM-DD"
};

std::vector<std::string> get_bouts();                    // names, in the queue's order
std::optional<QueuePlayerInfo> get_bout_info(int index); // from 0
std::vector<std::string> get_spectators();
std::optional<QueuePlayerInfo> get_spectator_info(int index);
int get_current_netid(); // the player's own

struct OnlineRoomInfo {
    std::string name, ip;
};
// Nothing outside a room. Before the player enters one "leave_game" is raised: then it is that room, and who discards
// the event keeps him out.
std::optional<OnlineRoomInfo> get_room_info();

struct BetInfo {
    int qc = 0, num = 0; // the sum of the bets on a fighter, and how many there are
};
BetInfo get_bet_info(int player);

struct MatchmakerInfo {
    int matching = 0, ranked = 0, grappling = 0, kicking = 0, striking = 0;
};
struct MatchmakerData {
    MatchmakerInfo info;
};
MatchmakerData get_matchmaker();
