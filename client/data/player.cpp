#include "client/data/player.h"
#include "client/base/guard.h"
#include "client/base/lines.h"
#include "client/base/outside.h"
#include "client/data/customsfile.h"
#include "client/data/texts.h"
#include "engine/hooks.h"
#include "engine/network.h"
#include "engine/platform.h"
#include <algorithm>
#include <cctype>
#include <iterator>

namespace {

// ---- Names

struct Pair {
    size_t open, close;
};
// The leftmost pair of brackets in a name, and the one that opens last.
struct Pairs {
    std::optional<Pair> leftmost, last;
};
Pairs pairsOf(std::string_view name, char opening, char closing) {
    Pairs pairs;
    std::vector<size_t> open;
    for (size_t i = 0; i < name.size(); ++i) {
        if (name[i] == opening) open.push_back(i);
        if (name[i] != closing || open.empty()) continue;
        const Pair pair{open.back(), i};
        open.pop_back();
        if (!pairs.leftmost || pair.open < pairs.leftmost->open) pairs.leftmost = pair;
        if (!pairs.last || pair.open > pairs.last->open) pairs.last = pair;
    }
    return pairs;
}

struct FullName {
    std::string tag, name;
};
// "[AB_1]john" is john of AB1. Brackets may also be ( ) or { }.
FullName splitName(std::string_view raw) {
    for (const std::string_view brackets : {"[]", "()", "{}"}) {
        const auto [leftmost, last] = pairsOf(raw, brackets[0], brackets[1]);
        if (!last) continue;
        std::string tag(raw.substr(leftmost->open, leftmost->close - leftmost->open));
        std::erase_if(tag, [](unsigned char c) { return c > 127 || !std::isalnum(c); });
        return {tag, std::string(raw.substr(last->close + 1))};
    }
    return {"", std::string(raw)};
}

// ---- Balances

// "1500 20": either may be left out.
void readBalances(std::string_view text, PlayerInfoData& data) {
    data.qc = data.st = 0;
    const auto values = valuesOf(text);
    if (values.empty() || !std::ranges::all_of(values, [](auto v) { return std::ranges::all_of(v, isDigit); })) return;
    const bool hasFirst = isDigit(text[0]);
    if (hasFirst) data.qc = wholeNumber(values[0]);
    if (values.size() > size_t(hasFirst)) data.st = wholeNumber(values.back());
}

// ---- Belts

struct Belt {
    std::string_view name;
    const char* icon;
    int minQi;
};
constexpr Belt belts[] = {{"", "", -1},
                          {"BELTWHITE"_key, "white", 0},
                          {"BELTYELLOW"_key, "yellow", 20},
                          {"BELTORANGE"_key, "orange", 50},
                          {"BELTGREEN"_key, "green", 100},
                          {"BELTBLUE"_key, "blue", 200},
                          {"BELTBROWN"_key, "brown", 500},
                          {"BELTBLACK"_key, "black", 1000},
                          {"BELTBLACK2DAN"_key, "black2dan", 2000},
                          {"BELTBLACK3DAN"_key, "black3dan", 3000},
                          {"BELTBLACK4DAN"_key, "black4dan", 4000},
                          {"BELTBLACK5DAN"_key, "black5dan", 5000},
                          {"BELTBLACK6DAN"_key, "black6dan", 6000},
                          {"BELTBLACK7DAN"_key, "black7dan", 7000},
                          {"BELTBLACK8DAN"_key, "black8dan", 8000},
                          {"BELTBLACK9DAN"_key, "black9dan", 9000},
                          {"BELTBLACK10DAN"_key, "black10dan", 10000},
                          {"BELTMASTER"_key, "master", 15000},
                          {"BELTCUSTOM"_key, "custom", 20000},
                          {"BELTGOD"_key, "god", 50000},
                          {"BELTONE"_key, "one", 100000},
                          {"BELTELITE"_key, "elite", 1000000}};

PlayerInfoBelt infoOf(const Belt* belt) {
    const std::string icon = *belt->icon ? "../textures/menu/belts/" + std::string(belt->icon) + ".tga" : "";
    const bool isHighest = belt + 1 == std::end(belts);
    return {belt->name, icon, belt->minQi, isHighest ? std::nullopt : std::optional(belt[1].minQi - 1), nullptr};
}
}

const std::string& PlayerInfoBelt::name() const { return tr(key); }
std::string PlayerInfoBelt::title() const {
    const std::string& word = tr("WORDBELT"); // in some languages it is part of the belt's name
    return name() + (word.empty() ? "" : " " + word);
}

PlayerInfo PlayerInfo::Get(int scope) {
    PlayerInfo player = Get(get_master().master.nick);
    player.isCurrentUser = true;
    if (scope & PLAYERINFO_SCOPE_GENERAL) player.getUserData();
    return player;
}
PlayerInfo PlayerInfo::Get(std::string_view name, int scope) {
    PlayerInfo player;
    const FullName full = splitName(name);
    player.username = full.name;
    player.clan.tag = full.tag;
    if (scope & PLAYERINFO_SCOPE_GENERAL) player.getUserData();
    return player;
}

const PlayerInfoData& PlayerInfo::getUserData() {
    data = {};
    if (isCurrentUser) {
        const PlayerMasterInfo master = get_master().master;
        return data = {master.qc, master.st, master.qi, getBeltFromQi(master.qi)};
    }
    for (const std::string& text : customsLines(username)) {
        const WordLine line(text);
        if (line.is("BELT", 0)) {
            data.qi = wholeNumber(line.value);
            data.belt = getBeltFromQi(data.qi);
        }
        if (line.is("QC", 0)) readBalances(line.value, data);
    }
    return data;
}

ImagePath PlayerInfo::getHeadTexture() const {
    const std::string folder = customFolder(username);
    if (!items.textures.body[BODYPARTS::HEAD] || folder.empty()) return DefaultHeadTexture;
    return {"../" + folder + "/head.tga", DefaultHeadTexture};
}

namespace {
// QC and Dariz Azizus, as the engine has heard of them.
std::pair<int, int> balances() {
    const PlayerMasterInfo master = get_master().master;
    return {master.qc, master.st};
}
std::pair<int, int> seenBalances;
}

void PlayerInfo::refreshBalances() {
    update_qc_balance();
    awaitBalances();
}
void PlayerInfo::awaitBalances() {
    add_hook("pre_draw", "__mvPlayerBalances", [] { // no event tells when the engine has heard of them
        if (balances() == seenBalances) return;
        seenBalances = balances();
        MV_MENU_PLAYER_INFO.getUserData();
        MV_MENU_CUSTOMS_REFRESHED = true;
        ProfileChanged.tell();
    });
}

namespace {
std::vector<Callback<void()>>& kept() {
    static std::vector<Callback<void()>> values;
    return values;
}
}
void forgetWithPlayer(Callback<void()> forget) { kept().push_back(std::move(forget)); }

void readProfile() {
    const std::string before = std::exchange(MV_MENU_PLAYER_INFO, PlayerInfo::Get()).username;
    if (MV_MENU_PLAYER_INFO.username != before)
        for (const auto& forget : kept()) guarded([&] { forget(); });
    seenBalances = balances();
    MV_MENU_PLAYER_INFO.getUserData();
    MV_MENU_PLAYER_INFO.getClan();
    MV_MENU_PLAYER_INFO.getRanking();
    MV_MENU_PLAYER_INFO.getItems(PLAYERINFO_CSCOPE_ALL);
    MV_MENU_CUSTOMS_REFRESHED = false;
    ProfileChanged.tell();
}

const PlayerInfoClan& PlayerInfo::getClan() {
    clan = {.tag = clan.tag};
    const auto lines = customsLines(username);
    const auto line = std::ranges::find_if(lines, [](const std::string& l) { return WordLine(l).is("CLAN", 0); });
    if (line != lines.end()) {
        const auto values = valuesOf(WordLine(*line).value);
        clan.id = values.empty() ? 0 : wholeNumber(values[0]);
        if (!clan.id) return clan;
        if (values.size() > 1) clan.tag = values.back();
    }
    if (username.empty()) return clan;
    if (const auto member = PlayerInfoSources::clanOf(clan.id, username)) {
        clan.name = member->name;
        clan.isleader = member->isleader;
    }
    return clan;
}

const PlayerInfoRanking& PlayerInfo::getRanking() {
    ranking = {};
    const PlayerMasterInfo master = get_master().master;
    if (!master.elo) return ranking;
    ranking = {.rank = master.rank, .elo = master.elo, .wins = master.season_win, .loses = master.season_lose};
    getRankTier(ranking);
    return ranking;
}
void PlayerInfo::getRankTier(PlayerInfoRanking& ranking) {
    const RankedSeason* season = PlayerInfoSources::rankedSeason();
    if (!season) return;
    ranking.qualifying = ranking.wins + ranking.loses < season->QualificationMatches;
    if (ranking.qualifying) {
        ranking.tier = season->QualifyingTier;
        ranking.nextTierElo = 0;
        return;
    }
    const double elo = ranking.elo.value_or(0);
    for (const auto& tier : season->RankingTiers) {
        if (elo < tier->minElo || elo >= tier->maxElo) continue;
        ranking.tier = tier;
        ranking.nextTierElo = tier->maxElo < 10000 ? tier->maxElo : 0; // the last one is open
        return;
    }
}

PlayerInfoBelt PlayerInfo::getBeltFromQi(double qi) {
    const auto next = std::ranges::find_if(belts, [qi](const Belt& belt) { return belt.minQi > qi; });
    if (next == std::begin(belts)) return infoOf(next);
    PlayerInfoBelt belt = infoOf(next - 1);
    if (next != std::end(belts)) belt.nextBelt = std::make_shared<PlayerInfoBelt>(infoOf(next));
    return belt;
}

LoginRewards PlayerInfo::getLoginRewards() {
    const PlayerMasterInfo master = get_master().master;
    return {master.days, master.available == 1, master.seconds};
}
