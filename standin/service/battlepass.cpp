#include "standin/service/battlepass.h"
#include "client/base/helpers.h"
#include "client/progress/progress.h"
#include "engine/clock.h"
#include "standin/folder.h"
#include "standin/service/account.h"
#include "standin/service/inventory.h"
#include "standin/service/items.h"
#include "standin/service/server.h"

namespace {

// The values of both lines, as the client reads them.
namespace STEP {
enum { LEVEL, XP, XP_TOTAL, QC, ST, ITEM, QC_PREMIUM, ST_PREMIUM, ITEM_PREMIUM };
}
namespace PASS {
enum { LEVEL = 1, XP, PREMIUM, PREMIUM_LEVEL, PRICE, SEASON, VALUES };
}

constexpr std::int64_t seasonLength = 60 * 24 * 60 * 60;
std::string season() { return num(clock_date() / seasonLength); }

std::vector<Line> levels() {
    std::vector<Line> lines =
        linesWith(server::answer({"download_server_info", {"battlepass&get=levels"}}).text, STEP::ITEM_PREMIUM);
    std::erase_if(lines, [](const Line& line) { return line[0] == "LEVEL"; });
    return lines;
}

// A player's line has the season's number in the place of the time that is left.
constexpr std::string_view passFile = ".battlepass.txt";
Line pass() {
    Line kept = explode(folder::read(account::file(passFile)).value_or(""), "\t");
    if (kept.size() == PASS::VALUES && kept[PASS::SEASON] == season()) return kept;
    kept = explode(server::answer({"battlepass", {}}).text, "\t"); // what everybody begins a season with
    kept.resize(PASS::VALUES, "0");
    kept[PASS::SEASON] = season();
    return kept;
}
void savePass(const Line& pass) { folder::write(account::file(passFile), table::implode(pass, "\t")); }

int reached(const Line& pass) {
    int last = 0;
    for (const Line& level : levels())
        if (wholeNumber(level[STEP::XP_TOTAL]) <= wholeNumber(pass[PASS::XP])) last = wholeNumber(level[STEP::LEVEL]);
    return last;
}

std::string claimLevels() {
    Line now = pass();
    const int last = reached(now);
    const bool isPremium = now[PASS::PREMIUM] == "1";
    const auto waits = [last](const Line& level, const std::string& claimed) {
        return wholeNumber(level[STEP::LEVEL]) > wholeNumber(claimed) && wholeNumber(level[STEP::LEVEL]) <= last;
    };
    const auto give = [](const std::string& qc, const std::string& st, const std::string& item) {
        account::earn(wholeNumber(qc), wholeNumber(st));
        if (wholeNumber(item)) inventory::add(wholeNumber(item));
    };
    bool any = false;
    for (const Line& level : levels()) {
        const bool isFree = waits(level, now[PASS::LEVEL]),
                   isBought = isPremium && waits(level, now[PASS::PREMIUM_LEVEL]);
        if (isFree) give(level[STEP::QC], level[STEP::ST], level[STEP::ITEM]);
        if (isBought) give(level[STEP::QC_PREMIUM], level[STEP::ST_PREMIUM], level[STEP::ITEM_PREMIUM]);
        any = any || isFree || isBought;
    }
    if (!any) return "GATEWAY 0; 1 There is nothing to claim";
    now[PASS::LEVEL] = num(last);
    if (isPremium) now[PASS::PREMIUM_LEVEL] = num(last);
    savePass(now);
    return "GATEWAY 0; 0";
}

std::string buyLevel(std::string_view price) {
    Line now = pass();
    const int next = reached(now) + 1;
    for (const Line& level : levels()) {
        if (wholeNumber(level[STEP::LEVEL]) != next) continue;
        if (price != now[PASS::PRICE] || !account::pay(&PlayerMasterInfo::st, wholeNumber(price)))
            return "GATEWAY 0; 1 You don't have enough Dariz Azizus for the next level";
        now[PASS::XP] = level[STEP::XP_TOTAL];
        savePass(now);
        return "GATEWAY 0; 0";
    }
    return "GATEWAY 0; 1 You have reached the last level";
}
}

void battlepass::earn(int xp) {
    Line now = pass();
    now[PASS::XP] = num(wholeNumber(now[PASS::XP]) + xp);
    savePass(now);
}
void battlepass::openPremium() {
    Line now = pass();
    now[PASS::PREMIUM] = "1";
    savePass(now);
}

std::optional<std::string> battlepass::answer(const Call& call) {
    if (account::service.nick.empty()) return {};
    if (call.name == "battlepass_claim_reward") return claimLevels();
    if (call.name == "open_dialog_box" && call.args[0] == num(BATTLEPASS_PURCHASE_LEVEL)) return buyLevel(call.args[2]);
    if (call.name != "download_server_info" || !call.args[0].starts_with("battlepass&username=")) return {};
    Line told = pass();
    told[PASS::SEASON] = num(seasonLength - clock_date() % seasonLength);
    return table::implode(told, "\t");
}
