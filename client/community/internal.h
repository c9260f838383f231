#pragma once
#include "client/community/community.h"
#include "client/menu/layout.h"
#include "client/menu/menu.h"
#include "client/ui/listen.h"
#include <cstdint>
#include <map>
#include <span>

// What the area's files share with each other and nobody else, file by file.

namespace Community {
ElementRef spawnIconButton(const ElementRef& parent, const Rect& rect, const char* icon, Callback<void()> action);
void spawnJoinButton(const ElementRef& parent, const Rect& rect, const std::string& room);
void addOnlineMark(const ElementRef& row, const Area& place, const Color& color);
}

// ---- friends.cpp, friendsscreen.cpp, ignorewindow.cpp

namespace Friends {
std::vector<IgnoreListEntry> getIgnoreList(); // by name
void showMain();

struct IgnoreListMode {
    int mode;
    const char* icon;
    std::string_view hint;
};
std::span<const IgnoreListMode> getIgnoreTypes();
// What may be typed of a name.
std::string nameCharacters(std::string_view input);
}

// ---- chatfilter.cpp

namespace ChatIgnore {
void load();
}

// ---- clans.cpp: what the server's files tell of them

enum ClanJoinMode { CLAN_JOINMODE_INVITEONLY, CLAN_JOINMODE_FREEFORALL };
enum ClanActivityStatus { CLAN_ACTIVITY_DEAD, CLAN_ACTIVITY_ALIVE, CLAN_ACTIVITY_ACTIVE };

struct Clan {
    int id = 0;
    std::string name, tag; // the latter without brackets
    bool is_official = false;
    int rank = 0; // 0: unranked
    int level = 0, xp = 0, members_total = 0;
    int join_mode = CLAN_JOINMODE_INVITEONLY;
    int top_achievement = 0; // 0: none
    int is_active = CLAN_ACTIVITY_DEAD;
    std::vector<std::string> members, leaders; // the leaders are members too
    std::string memberscustom, leaderscustom;  // the clan's own words for them
    std::optional<Color> bgColor = {};
    bool colorNegative = false; // texts on its colour are dark

    static std::optional<Clan> FromDataLine(std::string_view line);
};
struct ClanLevel {
    int id = 0, min_xp = 0, max_members = 0;
    bool official_only = false;
};
struct ClanAchievement {
    int id = 0;
    std::string name, description;
};

// What is listed, and in which order.
struct ClanListFilters {
    int join_mode = CLAN_JOINMODE_INVITEONLY; // the least
    bool is_official = false;                 // only those that are
    std::string sortby = "rank";              // a field of Clan
    bool desc = SORT_ASCENDING;
};

namespace Clans {
inline std::map<int, Clan> Data; // by their ids, as the next two
inline std::map<int, ClanLevel> Levels;
inline std::map<int, ClanAchievement> Achievements;
inline Change DataChanged;                              // any of the three
inline Shared<ClanListFilters> SearchFilters = nullptr; // the last search

void load();
bool Download();
bool isReady(); // all three files are there
int highestLevel();
bool isBeginnerClan(int clanid); // they take any number of members
bool hasRoom(const Clan& clan);
const Clan* findClan(std::string_view tag);
std::vector<Clan> populateClanList(const ClanListFilters& filters);
// Until all is there.
void awaitClans(const ElementRef& view, std::string_view message, Callback<bool()> isThere, Callback<void()> show);

// ---- clanimages.cpp

inline constexpr const char* DefaultLogo = "../textures/clans/default.tga";
ElementRef showClanLogo(const ElementRef& parent, const Rect& rect, int clanid);
void loadClanLogo(int clanid, const ElementRef& logo, bool reload = false);

// The heads of a roster, which are downloaded one after another while `owner` lives.
class RosterHeads {
    struct State;
    std::shared_ptr<State> state;

public:
    RosterHeads(const ElementRef& owner, std::vector<std::string> players);
    ElementRef showPlayerAvatar(const ElementRef& parent, double avatarWidth, const std::string& player) const;
};

// ---- clanpage.cpp

void showClan(int clanid);
}

// ---- bounties.cpp

struct PlayerBounty {
    std::string player;
    int reward = 0;
    int claimed = 0; // seconds that it took
    std::string claimedby;
    bool decap = false;
    std::string room; // of the player, while he is online
};
struct PlayerBountyInfo {
    std::optional<int> claimed;         // by the player himself
    int userClaimed = 0, userTotal = 0; // on his own head
};
// A bounty that is about to be placed.
struct BountyOrder {
    std::string player;
    int amount = 0;
    std::string text, claimtext;

    // As they were typed. What the player is asked and what the server gets is the same.
    BountyOrder(std::string_view player, std::string_view amount, std::string_view text, std::string_view claimtext);
    int price() const;
    std::string data() const; // as the server takes it
    std::string question() const;
};

namespace Bounty {
inline constexpr double StalePeriod = 300; // seconds
inline constexpr int least = 100;          // of a bounty, in QC
inline std::vector<PlayerBounty> DataList;
inline std::optional<double> LastUpdate; // of the list

void ParseBountyData(std::string_view reply);
PlayerBountyInfo ParseUserStats(std::string_view reply);
void findRooms(); // where the players are now
std::vector<PlayerBounty> sorted();
std::optional<PlayerBounty> GetTarget();       // the best open one, of somebody who is online if there is any
std::string cleanText(std::string_view typed); // as much of it as a bounty can carry

// ---- bountyscreen.cpp

void prepare(bool reload = false);
}

// ---- broadcasts.cpp

struct Broadcast {
    int id = 0;
    std::string msg, room, user;
    std::int64_t time = 0;    // when it was fetched
    int minqi = 0, maxqi = 0; // of who may see it; 0 is no upper bound

    static Broadcast FromReply(std::string_view reply);
};
namespace Broadcasts {
inline constexpr double DisplayDuration = 12, StalePeriod = 600; // seconds
inline int LastBroadcast = 0;                                    // the last one that was shown or not meant to be
bool isMeantForPlayer(const Broadcast& broadcast);
void fetchBroadcast();
bool showBroadcast(const Broadcast& broadcast); // false for one that is old or was seen
}
