#pragma once
#include "client/menu/layout.h"
#include "client/menu/menu.h"
#include "client/rooms/rooms.h"

// What the area's files share with nobody else.

// Who has a tier reads its name as the season gives it.
inline const std::string& nameOf(const RankingTier& tier) {
    return tier.title.empty() ? tr("MATCHMAKEQUALIFYING") : tier.title;
}

// ---- roomlist.cpp
namespace RoomListInternal {
inline constexpr double never = -10000;
inline std::vector<RoomRef> Cache;     // as the engine lists them
inline double UpdateTimestamp = never; // by the toolkit's clock
inline std::string UpdateError;        // of the last refresh
inline Change Updated;                 // after each refresh, and after a failed one

void RefreshData();
void ResetCache(bool reload = false); // with the flag it counts as never filled
void Connect(const RoomListInfo& room);

bool isStale();
bool matchesBelt(const RoomListInfo& room);             // the player's
void chooseSorting(std::string_view field, bool order); // or the other way round, if the rooms are sorted by it

// ---- roominfo.cpp
void prepareInfoView(const ElementRef& column);
void showRoomInfo(const RoomRef& room);
// For what stands for a room in the list: a click selects it, and a second one soon after it joins the room.
Callback<void()> selectOrJoin(const RoomRef& room, Callback<void()> select);
// ---- featured.cpp
void chooseFeatured(const std::vector<RoomRef>& rooms); // some with players in them, by chance
// Shows as many as fit side by side, in two rows of the list. Gives these rows; none without such a room.
std::vector<ElementRef> showRoomListFeatured(const ElementRef& holder, double rowHeight, const Marked& marked);
// ---- filters.cpp
void showFilters();
inline Change FiltersChanged;
}

// ---- queue.cpp

// What a player may be besides; the order is that of importance. Each has a picture in the sheet of the badges.
struct QueueListInfoField {
    bool QueuePlayerInfo::*title;
    std::string_view text, desc;
    int atlasX;
    std::optional<Color> color = {}; // of the badge and of the player's name
};
namespace QueueListInternal {
inline constexpr QueueListInfoField InfoFields[] = {
    {&QueuePlayerInfo::galvory, "QUEUELISTGALVORYTITLE"_key, "QUEUELISTGALVORYDESC"_key, 64,
     Color{0.684, 0.129, 0.949, 1}},
    {&QueuePlayerInfo::tarnwick, "QUEUELISTASHVELTTITLE"_key, "QUEUELISTASHVELTDESC"_key, 192,
     Color{0.996, 0.496, 0.031, 1}},
    {&QueuePlayerInfo::brellmont, "QUEUELISTBRELLMONTTITLE"_key, "QUEUELISTBRELLMONTDESC"_key, 128,
     Color{0.027, 0.598, 0, 1}},
    {&QueuePlayerInfo::admin, "QUEUELISTINGAMEADMINTITLE"_key, "QUEUELISTINGAMEADMINDESC"_key, 0,
     Color{0.55, 0.05, 0.05, 1}},
    {&QueuePlayerInfo::galvory_trial, "QUEUELISTGALVORYTRIALTITLE"_key, "QUEUELISTGALVORYTRIALDESC"_key, 64,
     Color{0.625, 0.395, 0.719, 1}},
    {&QueuePlayerInfo::op, "QUEUELISTROOMOPTITLE"_key, "QUEUELISTROOMOPDESC"_key, 384},
    {&QueuePlayerInfo::muted, "QUEUELISTMUTEDTITLE"_key, "QUEUELISTMUTEDDESC"_key, 448},
    {&QueuePlayerInfo::itemforger, "QUEUELISTITEMFORGERTITLE"_key, "QUEUELISTITEMFORGERDESC"_key, 320},
    {&QueuePlayerInfo::legend, "QUEUELISTLEGENDTITLE"_key, "QUEUELISTLEGENDDESC"_key, 256},
    {&QueuePlayerInfo::oldschool, "QUEUELISTOLDSCHOOLTITLE"_key, "QUEUELISTOLDSCHOOLDESC"_key, 512}};

const QueueListInfoField* GetStatusIcon(const QueuePlayerInfo& player); // the most important; nothing without any
ElementRef showBadge(const ElementRef& holder, const Rect& rect, const QueueListInfoField& field);
Color getNameColor(const QueueListPlayerInfo& player);
std::string captionOf(const QueueListPlayerInfo& player);
inline bool isStaff(const QueuePlayerInfo& player) { return player.admin || player.galvory || player.tarnwick; }

bool readRoom(); // into the cache; false outside a room

// ---- card.cpp
inline ElementRef PopupWindow; // the card of a player; it takes every click beside it
void DestroyPopup();
// ---- moderation.cpp
// The rows below what is said of the player, from the top of what is left.
void addPlayerControls(const ElementRef& box, Area& rest, const QueueListPlayerInfo& player,
                       const QueueListPlayerInfo& me);
void placeIPBan(const std::string& name);
}

// ---- season.cpp
struct RankingGameStatToplistEntry {
    int rank = 0;
    std::string user;
    double result = 0;
};
struct RankingGameStatToplist {
    std::vector<RankingGameStatToplistEntry> weekly, seasonal;
};
namespace RankingInternal {
inline Change TrendsChanged, GameStatsChanged;

void Init(); // asks for the season
void readSeason(std::string_view reply, std::int64_t askedAt);
void ParseTrends(std::string_view reply);
void ParseGameStats(std::string_view reply);
std::vector<RankingTopPlayer> ParseMainData(std::string_view reply);
RankingGameStatToplist ParseGameStatsToplist(std::string_view reply);
void refreshPlayerData(); // what of his ranking may be another one by now

std::string GetShortenedValue(double value);                // "1,234K"
std::string winsToNextTier(double elo, double nextTierElo); // an estimate; empty where there is none

// ---- rankingwindows.cpp
double windowHeight(); // of each
void ShowUserTrends();
void ShowGameStatToplist(std::string_view stat, std::string_view title);
// ---- toplist.cpp
void showGlobalToplist(const ElementRef& view);
void ShowModRanking(const RankingPlayerModData& mod);
}
