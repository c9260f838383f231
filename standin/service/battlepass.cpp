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
enum Level { LEVEL, XP, XP_TOTAL, QC, ST, ITEM, QC_PREMIUM, ST_PREMIUM, ITEM_PREMIUM, LEVEL_VALUES };
enum Pass { PASS_LEVEL = 1, PASS_XP, PREMIUM, PREMIUM_LEVEL, PRICE, SEASON, PASS_VALUES };

constexpr std::int64_t seasonLength = 60 * 24 * 60 * 60;
std::string season() { return num(clock_date() / seasonLength); }

std::vector<Line> levels() {
    const std::string text = server::answer({"download_server_info", {"battlepass&get=levels"}}).text;
    std::vector<Line> lines;
    for (const std::string& line : explode(text, "\n"))
        if (Line cut = explode(line, "\t"); cut.size() >= LEVEL_VALUES && cut[0] != "LEVEL") lines.push_back(cut);
    return lines;
}

// A player's line has the season's number in the place of the time that is left.
std::string file() { return "service/accounts/" + lower(account::service.nick) + ".battlepass.txt"; }
Line pass() {
    Line kept = explode(folder::read(file()).value_or(""), "\t");
    if (kept.size() == PASS_VALUES && kept[SEASON] == season()) return kept;
    kept = explode(server::answer({"battlepass", {}}).text, "\t"); // what everybody begins a season with
    kept.resize(PASS_VALUES, "0");
    kept[SEASON] = season();
    return kept;
}
void save(const Line& pass) { folder::write(file(), table::implode(pass, "\t")); }

int whole(std::string_view text) { return wholeNumber(text); }
int reached(const Line& pass) {
    int last = 0;
    for (const Line& level : levels())
        if (whole(level[XP_TOTAL]) <= whole(pass[PASS_XP])) last = whole(level[LEVEL]);
    return last;
}

std::string claim() {
    Line now = pass();
    const int last = reached(now);
    const bool isPremium = now[PREMIUM] == "1";
    const auto waits = [last](const Line& level, const std::string& claimed) {
        return whole(level[LEVEL]) > whole(claimed) && whole(level[LEVEL]) <= last;
    };
    const auto give = [](const std::string& qc, const std::string& st, const std::string& item) {
        account::earn(whole(qc), whole(st));
        if (whole(item)) inventory::add(whole(item));
    };
    bool any = false;
    for (const Line& level : levels()) {
        const bool isFree = waits(level, now[PASS_LEVEL]), isBought = isPremium && waits(level, now[PREMIUM_LEVEL]);
        if (isFree) give(level[QC], level[ST], level[ITEM]);
        if (isBought) give(level[QC_PREMIUM], level[ST_PREMIUM], level[ITEM_PREMIUM]);
        any = any || isFree || isBought;
    }
    if (!any) return "GATEWAY 0; 1 There is nothing to claim";
    now[PASS_LEVEL] = num(last);
    if (isPremium) now[PREMIUM_LEVEL] = num(last);
    save(now);
    return "GATEWAY 0; 0";
}

std::string buyLevel(std::string_view price) {
    Line now = pass();
    const int next = reached(now) + 1;
    for (const Line& level : levels()) {
        if (whole(level[LEVEL]) != next) continue;
        if (price != now[PRICE] || !account::pay(&PlayerMasterInfo::st, whole(price)))
            return "GATEWAY 0; 1 You don't have enough Dariz Azizus for the next level";
        now[PASS_XP] = level[XP_TOTAL];
        save(now);
        return "GATEWAY 0; 0";
    }
    return "GATEWAY 0; 1 You have reached the last level";
}
}

void battlepass::earn(int xp) {
    Line now = pass();
    now[PASS_XP] = num(whole(now[PASS_XP]) + xp);
    save(now);
}
void battlepass::openPremium() {
    Line now = pass();
    now[PREMIUM] = "1";
    save(now);
}

std::optional<std::string> battlepass::answer(const Call& call) {
    if (account::service.nick.empty()) return {};
    if (call.name == "battlepass_claim_reward") return claim();
    if (call.name == "open_dialog_box" && call.args[0] == num(BATTLEPASS_PURCHASE_LEVEL)) return buyLevel(call.args[2]);
    if (call.name != "download_server_info" || !call.args[0].starts_with("battlepass&username=")) return {};
    Line told = pass();
    told[SEASON] = num(seasonLength - clock_date() % seasonLength);
    return table::implode(told, "\t");
}
