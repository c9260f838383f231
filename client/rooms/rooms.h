#pragma once
#include "client/data/player.h"
#include "engine/rooms.h"
#include <cstdint>
#include <map>

// Playing with others: the rooms on offer, the players in the own room, and the ranked season.

// In a room's list the name of who watches begins with a mark. It is no part of the name.
inline constexpr char SPECTATOR_MARK = '\x0b';
inline std::string_view withoutMark(std::string_view name) {
    return name.starts_with(SPECTATOR_MARK) ? name.substr(1) : name;
}

// ---- Rooms on offer. The engine fetches their list when it is asked to.

struct RoomListInfoExtended : RoomListInfo { // the id counts from 1
    std::string desc_clean;                  // without colour codes
    std::string mod;
};
using RoomRef = std::shared_ptr<const RoomListInfoExtended>;
struct RoomListPlayer {
    std::string username, room; // the name as the room has it, with its mark and tag
};

using RoomListFilterState = std::optional<bool>; // with it, without it, or either
inline constexpr RoomListFilterState FILTER_ANY = std::nullopt, FILTER_OFF = false, FILTER_ON = true;
struct RoomListFilters {
    RoomListFilterState MatchesBelt = FILTER_ON, PasswordProtected, IsTournament, IsOfficial, IsRanked, DuelMode,
                        HasEntryFee;
    std::vector<std::string> SortBy; // names of a room's fields, of which the last one counts most
    std::vector<bool> SortOrder;     // of each
};

struct RoomCount {
    std::string name;
    int players;
};

namespace RoomList {
inline constexpr const char *ver = "5.70", *HookName = "__mvRoomListManager";
inline constexpr double RefreshPeriod = 60; // seconds
inline RoomListFilters Filters;

void load();
bool RefreshIfNeeded(); // true when a new list was asked for: it is there at "roomlist_update"
std::vector<RoomRef> GetRooms();
std::vector<RoomListPlayer> GetPlayers();                                            // of all rooms
std::vector<RoomCount> countPlayers(Callback<bool(std::string_view room)> isWanted); // the fullest first
bool isNumberedRoom(std::string_view room, std::string_view kind);                   // "beginner2"
std::vector<RoomRef> getFilteredList();
void resetFilters(); // the order; what is left out stays

void showMain();
void createRoom();
}

// ---- The own room

struct QueueListPlayerInfo : QueuePlayerInfo {
    int id = 0; // the place in the queue, or among those who watch, from 0
    bool spectator = false, isMe = false;
    PlayerInfo pInfo = {};
    ElementRef button = {};
};
// A place is empty when the engine doesn't know who is there.
using QueueListPlayerRef = std::shared_ptr<QueueListPlayerInfo>;
struct QueueListCachePlayers {
    std::vector<QueueListPlayerRef> Bouts, Specs; // the first two fight
    int total = 0;
};
struct QueueListCache {
    std::optional<OnlineRoomInfo> Room;
    QueueListCachePlayers Players;
};

namespace QueueList {
inline constexpr const char *ver = "5.70", *HookName = "__mvQueueListManager";
inline constexpr int Globalid = MV_QUEUELIST_GLOBALID;
inline QueueListCache Cache; // empty outside a room, and while the option "hud" is 0

void load();
QueueListPlayerRef getCurrentPlayerInfo(); // nothing while the player isn't in the lists
void show(const QueueListPlayerRef& player);
void report(const std::string& name);
}

// ---- The ranked season. What is unset hasn't come yet.

struct RankingTrendEntry {
    double elo = 0;
    int rank = 0;
};
struct RankingTrends {
    std::vector<RankingTrendEntry> entries; // the last one is the latest
    double topElo = 0, minElo = 10000;
};
struct RankingPlayerModData {
    std::string name;
    int rank = 0;
    double elo = 0;
    int modid = 0, wins = 0, loses = 0;
};
struct RankingPlayerData {
    std::string name;
    int games = 0;
};
struct RankingTopPlayer : PlayerInfoRanking {
    std::string username;
    int games = 0;
};
struct RankingGameStat {
    std::optional<double> seasonal, weekly;
};
using RankingGameStats = std::map<std::string, RankingGameStat, std::less<>>;

namespace Ranking {
inline constexpr const char* ver = "5.65";
inline constexpr double EloFactor = 1, EloDivisor = 400;
inline constexpr int ToplistStalePeriod = 300; // seconds

inline RankedSeason Season{
    .RankingTiers = {std::make_shared<RankingTier>(
        RankingTier{.title = "Undefined", .image = "../textures/menu/ranking/silver.tga", .maxElo = 100000})},
    .QualifyingTier = std::make_shared<RankingTier>(RankingTier{.image = "../textures/menu/ranking/silver.tga"})};
inline std::int64_t TimeLeft = 0; // when it ends, in seconds since 1970
bool isSeasonOn();                // for this player

inline std::optional<RankingPlayerData> PlayerData;
inline std::optional<RankingTrends> PlayerTrends;
inline std::optional<std::vector<RankingPlayerModData>> PlayerModRanking;
inline std::optional<RankingGameStats> PlayerGameStats;
inline std::optional<int> LastBalance; // of premium currency, when the statistics were asked for
inline std::optional<std::vector<RankingTopPlayer>> EloRanking;
inline std::int64_t EloRankingTimestamp = 0;

void load();
std::shared_ptr<RankingTier> GetTierFromElo(double elo); // nothing where there is none
bool IsUpdateRequired();
void showMain();
}
