#include "client/base/lines.h"
#include "client/base/outside.h"
#include "client/data/downloader.h"
#include "client/home/home.h"
#include "client/rooms/internal.h"
#include "engine/clock.h"
#include "engine/network.h"
#include "engine/platform.h"
#include <cctype>
#include <cmath>

// The ranked season: its tiers, what the server tells of the player's part in it, and the best of all.

namespace {

constexpr double highestElo = 100000;

// ---- Reading replies

// Where the first line begins that begins so, or the text's end.
size_t lineAt(std::string_view text, std::string_view start) {
    if (text.starts_with(start)) return 0;
    const size_t before = text.find("\n" + std::string(start));
    return before == text.npos ? text.size() : before + 1;
}

// Each row of values; what begins with "#" is none. What a row lacks counts as 0. In an open one the last value has no
// tab.
template <class F>
void eachRow(std::string_view text, F read, bool areOpen = false) {
    for (const std::string_view line : linesOf(text)) {
        if (line.starts_with('#') || line.find('\t') == line.npos) continue;
        const std::string closed = std::string(line) + (areOpen ? "\t" : "");
        LineReader row(closed);
        read(row);
    }
}

// "QiRequirement 250". All digits of the line make one number.
std::optional<int> valueOf(std::string_view line, std::string_view key) {
    const size_t first = key.size() + 1;
    if (!line.starts_with(key) || line.size() <= first || line[key.size()] != ' ' || !isDigit(line[first])) return {};
    std::string digits(line);
    std::erase_if(digits, [](char c) { return !isDigit(c); });
    return parseWhole(digits);
}

// Of "Silver II" it is silver2. Every capital I counts as a numeral.
std::string pictureOf(std::string_view title) {
    std::string name;
    int level = 0;
    for (const char c : title)
        if (c == 'I')
            ++level;
        else if (c > 0 && std::isalnum(c))
            name += c;
    return "../textures/menu/ranking/" + lower(name) + (level ? num(level) : "") + ".tga";
}

std::vector<std::shared_ptr<RankingTier>> tiersIn(std::string_view text) {
    std::vector<std::shared_ptr<RankingTier>> tiers;
    eachRow(text, [&](LineReader& row) {
        const auto tier = std::make_shared<RankingTier>();
        row >> tier->title >> tier->minElo >> tier->showRank;
        tier->image = pictureOf(tier->title);
        tier->maxElo = highestElo;
        if (!tiers.empty()) tiers.back()->maxElo = tier->minElo;
        tiers.push_back(tier);
    });
    return tiers;
}

// ---- Asking

int gamesPlayed() { return MV_MENU_PLAYER_INFO.ranking.wins + MV_MENU_PLAYER_INFO.ranking.loses; }

void forget() {
    Ranking::PlayerData.reset();
    Ranking::PlayerTrends.reset();
    Ranking::PlayerModRanking.reset();
    Ranking::PlayerGameStats.reset();
    Ranking::LastBalance.reset();
}
}

void RankingInternal::readSeason(std::string_view reply, std::int64_t askedAt) {
    RankedSeason& season = Ranking::Season;
    const std::int64_t endBefore = Ranking::TimeLeft;
    const size_t tiers = lineAt(reply, "#");
    for (const std::string_view line : linesOf(reply.substr(0, tiers))) {
        if (const auto games = valueOf(line, "QualifyGames")) season.QualificationMatches = *games;
        if (const auto qi = valueOf(line, "QiRequirement")) Ranking::Season.QiRequirement = *qi;
        if (const auto seconds = valueOf(line, "TimeLeft")) Ranking::TimeLeft = askedAt + *seconds;
    }
    if (auto read = tiersIn(reply.substr(tiers)); !read.empty()) season.RankingTiers = std::move(read);
    MV_MENU_PLAYER_INFO.getRanking();
    set_ranking_qualifygames(season.QualificationMatches);
    if (Ranking::TimeLeft != endBefore) MVMenu::reloadNavigationIfNeeded();
}

void RankingInternal::ParseTrends(std::string_view reply) {
    RankingTrends trends;
    std::vector<RankingPlayerModData> mods;
    reply = reply.substr(0, lineAt(reply, "#NO DATA FOUND"));
    const size_t history = lineAt(reply, "#ELO");
    eachRow(reply.substr(0, history), [&](LineReader& row) {
        RankingPlayerModData& mod = mods.emplace_back();
        row >> mod.name >> mod.rank >> mod.elo >> mod.modid >> mod.wins >> mod.loses;
    });
    eachRow(reply.substr(history), [&](LineReader& row) {
        RankingTrendEntry& entry = trends.entries.emplace_back();
        row >> entry.elo >> entry.rank;
        trends.topElo = std::max(trends.topElo, entry.elo);
        trends.minElo = std::min(trends.minElo, entry.elo);
    });
    Ranking::PlayerTrends = std::move(trends);
    Ranking::PlayerModRanking = std::move(mods);
}

void RankingInternal::ParseGameStats(std::string_view reply) {
    RankingGameStats stats;
    eachRow(reply.substr(0, lineAt(reply, "INVALID USER")), [&](LineReader& row) {
        std::string period, id;
        double value = 0;
        row >> period >> id >> value;
        RankingGameStat& stat = stats[id];
        if (period == "1") stat.weekly = value;
        if (period == "0") stat.seasonal = value;
    });
    Ranking::PlayerGameStats = std::move(stats);
}

std::vector<RankingTopPlayer> RankingInternal::ParseMainData(std::string_view reply) {
    std::vector<RankingTopPlayer> players;
    const auto read = [&](LineReader& row) {
        RankingTopPlayer& player = players.emplace_back();
        row >> player.username >> player.rank >> player.elo.emplace() >> player.wins >> player.loses;
        player.games = player.wins + player.loses;
    };
    eachRow(reply, read, true);
    return players;
}

RankingGameStatToplist RankingInternal::ParseGameStatsToplist(std::string_view reply) {
    RankingGameStatToplist list;
    eachRow(reply, [&](LineReader& row) {
        RankingGameStatToplistEntry entry;
        std::string period;
        row.skip() >> entry.rank >> entry.user >> entry.result >> period;
        (period == "7" ? list.weekly : list.seasonal).push_back(std::move(entry));
    });
    if (list.seasonal.empty()) list.seasonal = list.weekly;
    return list;
}

// ---- Answers

std::shared_ptr<RankingTier> Ranking::GetTierFromElo(double elo) {
    for (const auto& tier : Season.RankingTiers)
        if (tier->minElo <= elo && elo < tier->maxElo) return tier;
    return nullptr;
}

bool Ranking::IsUpdateRequired() {
    const std::string& me = MV_MENU_PLAYER_INFO.username;
    const bool isFirst = !PlayerData;
    if (isFirst) PlayerData = {me, gamesPlayed()};
    return isFirst || PlayerData->name != me || PlayerData->games != gamesPlayed();
}

std::string RankingInternal::GetShortenedValue(double value) {
    std::string unit;
    for (const char* next : {"K", "M", "B"}) {
        if (value / 1000 <= 1000) break;
        value = std::floor(value / 1000);
        unit = next;
    }
    return numberFormat(value) + unit;
}

std::string RankingInternal::winsToNextTier(double elo, double next) {
    if (elo <= 0 || next <= elo) return {};
    const double average = (elo + 1600) / 2;
    const auto winsAgainst = [&](double opponent) {
        const double chance = 1 / (1 + std::pow(10, (opponent - elo) / Ranking::EloDivisor));
        return std::ceil((next - elo) / (Ranking::EloFactor * (1 - chance)));
    };
    const double fewest = winsAgainst(1.01 * average), most = winsAgainst(1600 / elo * average);
    return num(fewest) + (fewest == most ? "" : " - " + num(most)) + " " +
           tr(forCount(most, "MATCHMAKEWINTONEXTTIER"_key, "MATCHMAKEWINSTONEXTTIER"_key));
}

// ---- The server

void RankingInternal::Init() {
    const Shared<std::int64_t> askedAt;
    Request::send({.call =
                       [askedAt] {
                           *askedAt = clock_date();
                           download_server_info("ranking_config");
                       },
                   .name = "rankingInitConfigurate",
                   .success = [askedAt](const std::string& reply) { readSeason(reply, *askedAt); },
                   .failure = [] {}}); // then there is no season to be seen
}

void RankingInternal::refreshPlayerData() {
    using namespace Ranking;
    const auto readTrends = [](const std::string& reply) {
        ParseTrends(reply);
        TrendsChanged.tell();
    };
    const auto askForStats = [name = MV_MENU_PLAYER_INFO.username] {
        download_server_info("ranking_gamestats" + param("username", name));
    };
    const auto readStats = [](const std::string& reply) {
        LastBalance = MV_MENU_PLAYER_INFO.data.qc;
        ParseGameStats(reply);
        GameStatsChanged.tell();
    };
    if (!PlayerModRanking || !PlayerTrends || IsUpdateRequired())
        Request::send(
            {.call = fetch_ranking_trends, .name = "ranking_trends", .ofPlayer = true, .success = readTrends});
    if (!LastBalance || *LastBalance != MV_MENU_PLAYER_INFO.data.qc || IsUpdateRequired())
        Request::send({.call = askForStats, .name = "ranking_gamestats", .ofPlayer = true, .success = readStats});
}

bool Ranking::isSeasonOn() { return TimeLeft > clock_date() && MV_MENU_PLAYER_INFO.data.qi >= Season.QiRequirement; }

void Ranking::load() {
    MVMenu::Sections[MenuSection::RANKING] = {showMain};
    PlayerInfoSources::rankedSeason = [] { return &Ranking::Season; };
    forgetWithPlayer(forget);
    Downloader::SafeCall(RankingInternal::Init); // after what the opening menu asks for
}
