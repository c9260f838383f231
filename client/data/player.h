#pragma once
#include "client/data/request.h"
#include "client/ui/element3d.h"
#include "client/ui/listen.h"
#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Who a player is: name and clan, balances and belt, ranking, and what the fighter wears. For the player who is logged
// in the engine knows; others are read from their customs file.

struct PlayerInfoBelt {
    std::string_view key; // of its name
    std::string icon;
    int minQi = -1;
    std::optional<int> maxQi;
    std::shared_ptr<PlayerInfoBelt> nextBelt; // nothing for the highest

    const std::string& name() const; // "Green"
    std::string title() const;       // "Green Belt", as the language has it
};
struct PlayerInfoData {
    int qc = 0, st = 0, qi = 0;
    std::optional<PlayerInfoBelt> belt;
};
struct PlayerInfoClan {
    int id = 0; // 0: none
    std::string name, tag;
    bool isleader = false;
};

// A tier of the ranked season, from its first rating to the next tier's.
struct RankingTier {
    std::string title, image;
    double minElo = 0, maxElo = 0;
    bool showRank = false; // of the players in it
};
struct RankedSeason {
    std::vector<std::shared_ptr<RankingTier>> RankingTiers; // ascending
    std::shared_ptr<RankingTier> QualifyingTier;            // of those who haven't played enough yet
    int QualificationMatches = 10;
    int QiRequirement = 100; // from which on the ranking is offered
};
struct PlayerInfoRanking {
    int rank = 0;
    std::optional<double> elo;
    int wins = 0, loses = 0;
    std::shared_ptr<RankingTier> tier;
    std::optional<double> nextTierElo; // 0: none
    bool qualifying = false;
};
struct LoginRewards {
    int days = 0;
    bool available = false;
    int timeLeft = 0; // seconds
};

// The customs file. Body slots are by BODYPARTS, joint slots by JOINTS.
struct PlayerInfoCustomColors {
    int force = COLORS::HOLD, relax = COLORS::RELAX, pgrad = 0, sgrad = 0, torso = 0;
};
struct PlayerCustomGUITextures {
    bool splatter = false, logo = false, background = false, header = false;
};
struct PlayerInfoCustomTextures {
    std::array<bool, 21> body = {}; // worn
    PlayerCustomGUITextures gui;
};
struct PlayerCustomObject {
    bool equipped = false;
    int colorid = 0, alpha = 255;
    bool textured = false, dynamic = false, partless = false, ghosted = false;
};
struct PlayerInfoCustomObjects {
    std::array<PlayerCustomObject, 21> body;
    std::array<PlayerCustomObject, 20> joint;
};
struct PlayerInfoCustomEffects {
    RenderEffect force, relax, body, head;
};
struct PlayerInfoCustoms {
    int scope = 0; // what of them was read
    PlayerInfoCustomColors colors;
    PlayerInfoCustomTextures textures;
    PlayerInfoCustomObjects objs;
    PlayerInfoCustomEffects effects;
};

inline const std::string DefaultHeadTexture = "../../custom/tori/head.tga"; // of who wears none of his own

enum PlayerInfoScope { PLAYERINFO_SCOPE_NONE, PLAYERINFO_SCOPE_GENERAL };
enum PlayerInfoCustomsScope {
    PLAYERINFO_CSCOPE_COLORS = 1,
    PLAYERINFO_CSCOPE_TEXTURES = 2,
    PLAYERINFO_CSCOPE_OBJECTS = 4,
    PLAYERINFO_CSCOPE_EFFECTS = 8,
    PLAYERINFO_CSCOPE_ALL = 15
};

// A row of the account screen. Warnings carry a hint and stand first.
struct ServerUserinfoRow {
    std::string name, value, hint;
    std::optional<Color> customColor, customHoverColor, customUiColor;
    Callback<void()> action;
};
struct ServerUserinfo : RequestPromise {
    std::string reply;
    bool isLocalUser = false;
    std::vector<ServerUserinfoRow> rows() const; // in the language of now
};

class PlayerInfo {
public:
    inline static constexpr const char* ver = "5.72";

    std::string username; // without the clan's tag; empty for a guest
    PlayerInfoClan clan;
    PlayerInfoData data;
    PlayerInfoRanking ranking;
    PlayerInfoCustoms items;
    bool isCurrentUser = false;

    static PlayerInfo Get(int scope = PLAYERINFO_SCOPE_NONE); // who is logged in
    static PlayerInfo Get(std::string_view name, int scope = PLAYERINFO_SCOPE_NONE);

    const PlayerInfoData& getUserData();
    const PlayerInfoClan& getClan();
    const PlayerInfoRanking& getRanking(); // always of who is logged in
    const PlayerInfoCustoms& getItems(int scope = PLAYERINFO_CSCOPE_COLORS);
    ImagePath getHeadTexture() const; // his own, if the items say that he wears one

    static void refreshBalances(); // asks the server; the menu shows the new ones when they have come
    static void awaitBalances();   // the same without asking, for when the engine hears of them by itself
    static PlayerInfoBelt getBeltFromQi(double qi);
    static void getRankTier(PlayerInfoRanking& ranking);
    static LoginRewards getLoginRewards();
    static std::shared_ptr<ServerUserinfo> getServerUserinfo(std::optional<std::string> username = {});
};

inline PlayerInfo MV_MENU_PLAYER_INFO;         // who is logged in
inline bool MV_MENU_CUSTOMS_REFRESHED = false; // the user bar shows it once
inline Change ProfileChanged;                  // his balances, his clan or what he wears

// Renews it: at the start, at a login, and whenever the menu opens. For another player than before, all that was kept
// for that one is emptied, before anything is asked for the new one. Who keeps something says in his `load` how:
//
//     forgetWithPlayer([] { Store::Inventory.reset(); });
void readProfile();
void forgetWithPlayer(Callback<void()> forget);

// What the profile asks of the clans, the ranking and the battle pass, as far as they are there.
namespace PlayerInfoSources {
struct ClanMember {
    std::string name; // the clan's
    bool isleader = false;
};
// A clan by its id, with what the player is in it. Without an id: the last one whose members he is among.
inline Callback<std::optional<ClanMember>(int clan, const std::string& player)> clanOf;
inline Callback<const RankedSeason*()> rankedSeason;
inline Callback<bool()> hasBattlePass; // its data has come
inline Callback<void()> accountWarned; // the player's own account has warnings: the user bar marks it if it doesn't yet
}
