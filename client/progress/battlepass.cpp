#include "client/progress/battlepass.h"
#include "client/base/lines.h"
#include "client/base/outside.h"
#include "client/data/player.h"
#include "client/data/request.h"
#include "client/menu/menu.h"
#include "engine/clock.h"
#include "engine/network.h"

// The season's levels, and how far the player has come.

namespace {

double seasonEnd = 0; // by clock_real

// What is missing at a line's end, or is no number, is 0.
template <class... Fields>
void readNumbers(std::string_view line, Fields&... fields) {
    const std::string whole = std::string(line) + "\t"; // the last value has no tab of its own
    LineReader values(whole);
    ((fields = wholeNumber(values.next())), ...);
}

BattlePassLevel readLevel(std::string_view line) {
    BattlePassLevel l;
    readNumbers(line, l.level, l.xp, l.xp_total, l.qc, l.st, l.itemid, l.qc_premium, l.st_premium, l.itemid_premium);
    return l;
}
void readLevels(const std::string& reply) {
    BattlePass::LevelData.emplace();
    if (!reply.starts_with("LEVEL")) return;
    for (const std::string_view line : linesOf(reply))
        if (!line.empty() && !line.starts_with("LEVEL")) BattlePass::LevelData->push_back(readLevel(line));
}
void getLevelData() {
    Request::send({.call = [] { download_server_info("battlepass&get=levels"); },
                   .name = "battlepass_levels",
                   .success = readLevels,
                   .failure = [] {}});
}

// Nothing for a refusal, and without a season that it could be about.
std::optional<BattlePassUserData> readUserData(std::string_view reply, double asked) {
    if (!reply.starts_with("BPUSER") || !BattlePass::levelAt(1)) return {};
    BattlePassUserData user{.qi = MV_MENU_PLAYER_INFO.data.qi};
    int word, premium, timeLeft;
    readNumbers(linesOf(reply)[0], word, user.level, user.xp, premium, user.level_premium, user.upgrade_price,
                timeLeft);
    user.premium = premium == 1;
    seasonEnd = asked + timeLeft;
    for (const BattlePassLevel& row : *BattlePass::LevelData) {
        if (row.xp_total > user.xp) break;
        user.level_available = row.level;
    }
    return user;
}
}

namespace BattlePass {
int MaxLevelPrizes() {
    int most = 2;
    if (!LevelData) return most;
    for (const BattlePassLevel& l : *LevelData)
        most = std::max(most, (l.qc > 0) + (l.st > 0) + (l.itemid > 0) + (l.qc_premium > 0) + (l.st_premium > 0) +
                                  (l.itemid_premium > 0));
    return most;
}
const BattlePassLevel* levelAt(int level) {
    return LevelData && level > 0 && size_t(level) <= LevelData->size() ? &(*LevelData)[size_t(level) - 1] : nullptr;
}
// Who has just bought the premium pass may have claimed the free ones before.
bool hasReward() {
    return UserData && (UserData->level_available > UserData->level ||
                        (UserData->premium && UserData->level_available > UserData->level_premium));
}
int getTimeLeft() { return int(seasonEnd - clock_real()); }

void getUserData(const ElementRef& view) {
    const bool isNextSeason = seasonEnd > 0 && getTimeLeft() <= 0;
    if (!LevelData || isNextSeason) getLevelData();
    const Shared<double> asked = 0.;
    const auto read = [view, asked](const std::string& reply) {
        const auto user = readUserData(reply, *asked);
        if (user != UserData) UserDataChanged.tell();
        UserData = user;
        if (user) Quests::addBattlePassQuests();
        if (user || !MVMenu::isAlive(view)) return;
        view->kill(true);
        MVMenu::addBottomBloodSmudge(view);
        view->addAdaptedText(tr("ACCOUNTINFOERROR"));
    };
    Request::send({.call =
                       [asked] {
                           *asked = clock_real();
                           download_server_info("battlepass" + param("username", MV_MENU_PLAYER_INFO.username));
                       },
                   .name = "battlepass_userinfo",
                   .ofPlayer = true,
                   .success = read,
                   .refused = read,
                   .failure = [] {}, // who waits may try again
                   .once = true});
}

void loadBattlePass() {
    MVMenu::Sections[MenuSection::BATTLEPASS] = {showMain};
    PlayerInfoSources::hasBattlePass = [] { return UserData.has_value(); };
    const auto begin = [] {
        UserData.reset();
        listenOnce("pre_draw", [] { // after what the menu asks for at the same time, and shows first
            if (!MV_MENU_PLAYER_INFO.username.empty() && !UserData) getUserData();
        });
    };
    begin();
    forgetWithPlayer(begin);
}

std::vector<BattlePassReward> getUserAvailableRewards(const RewardsIf& override) {
    if (!UserData || !LevelData) return {};
    const int target = override.level.value_or(UserData->level_available);
    double qc = 0, st = 0;
    std::vector<BattlePassReward> items;
    for (const BattlePassLevel& row : *LevelData) {
        if (row.level > target) continue;
        if (row.level > UserData->level) {
            qc += row.qc;
            st += row.st;
            if (row.itemid) items.push_back({.itemid = row.itemid, .static_ = true});
        }
        if ((UserData->premium || override.premium) && row.level > UserData->level_premium) {
            qc += row.qc_premium;
            st += row.st_premium;
            if (row.itemid_premium) items.push_back({.itemid = row.itemid_premium, .premium = true, .static_ = true});
        }
    }
    constexpr double most = 2e9;
    std::vector<BattlePassReward> rewards;
    if (qc > 0) rewards.push_back({.qc = int(std::min(qc, most)), .static_ = true});
    if (st > 0) rewards.push_back({.st = int(std::min(st, most)), .static_ = true});
    rewards.insert(rewards.end(), items.begin(), items.end());
    return rewards;
}
}
