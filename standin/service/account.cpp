#include "standin/service/account.h"
#include "client/base/outside.h"
#include "client/base/text.h"
#include "client/market/market.h"
#include "client/progress/progress.h"
#include "engine/clock.h"
#include "engine/game.h"
#include "engine/hooks.h"
#include "standin/clock.h"
#include "standin/folder.h"
#include "standin/journal.h"
#include "standin/service/battlepass.h"
#include "standin/service/inventory.h"
#include "standin/service/items.h"
#include "standin/service/market.h"
#include "standin/service/server.h"
#include "standin/talk/rooms.h"
#include "standin/talk/words.h"
#include <cmath>
#include <numeric>
#include <sstream>

PlayerMaster get_master() { return {account::known}; }

namespace {

using Info = PlayerMasterInfo;

// What the service knows besides, in days from 1970 on.
std::int64_t claimedOn = 0;       // the last login reward
std::int64_t subscribedUntil = 0; // and what it brings, in percent of what is bought:
constexpr int subscribersBonus = 10;
std::vector<std::string> payments; // with real money, as lines of the reply; the latest first

constexpr std::pair<std::string_view, int Info::*> numbers[] = {{"qc", &Info::qc},
                                                                {"st", &Info::st},
                                                                {"qi", &Info::qi},
                                                                {"rank", &Info::rank},
                                                                {"season_win", &Info::season_win},
                                                                {"season_lose", &Info::season_lose},
                                                                {"days", &Info::days},
                                                                {"available", &Info::available},
                                                                {"seconds", &Info::seconds},
                                                                {"clanid", &Info::clanid}};
constexpr std::pair<std::string_view, std::string Info::*> texts[] = {{"nick", &Info::nick},
                                                                      {"clan_name", &Info::clan_name}};

// Nobody pays half a coin.
std::optional<int> exactWhole(std::string_view text) {
    const double number = numberOr(text, 0.5);
    return number == std::floor(number) ? parseWhole(text, -2'000'000'000, 2'000'000'000) : std::nullopt;
}

// An account's file has a field a line, its name and its value.
constexpr const char* loggedIn = "service/login.txt"; // who is

void saveAccount() {
    std::string lines = "claimed " + num(claimedOn) + "\nsubscribed " + num(subscribedUntil) + "\n";
    for (const char* field :
         {"nick", "qc", "st", "qi", "days", "rank", "season_win", "season_lose", "elo", "clanid", "clan_name"})
        lines += std::string(field) + " " + *account::get(field) + "\n";
    for (const std::string& payment : payments) lines += "payment " + payment + "\n";
    if (!folder::write(account::file(".txt"), lines)) log_line("account: can't save it");
}
void load(const std::string& lines) {
    for (std::string_view value : linesOf(lines)) {
        const std::string_view field = takeWord(value);
        if (field == "claimed")
            claimedOn = parseWhole(value).value_or(0);
        else if (field == "subscribed")
            subscribedUntil = parseWhole(value).value_or(0);
        else if (field == "payment")
            payments.emplace_back(value);
        else if (!account::set(field, value))
            log_line("account: can't read \"" + std::string(field) + "\"");
    }
}

bool isSubscriber() { return clocks::today() < subscribedUntil; }

// Today's login reward, and whether yesterday's was taken.
void countDays() {
    if (clocks::today() > claimedOn + 1) account::service.days = 0;
    account::service.available = clocks::today() > claimedOn;
    account::service.seconds = int(clocks::secondsUntil(clocks::today() + 1)) +
                               int(clock_real()); // the client counts it from the game's start
}

void enter(std::string_view name) {
    account::service.nick = name;
    if (!launch.service) return; // the journey says what the account holds
    account::service = {.nick = std::string(name)};
    claimedOn = subscribedUntil = 0;
    payments.clear();
    folder::write(loggedIn, name);
    if (name.empty()) return;
    const auto kept = folder::read(account::file(".txt"));
    load(kept ? *kept : server::answer({"login", {lower(name)}}).text);
    countDays();
    saveAccount();
    inventory::dress();
}

void keepPayment(int item, const std::string& dollars) {
    const std::string time = num(clock_date());
    payments.insert(payments.begin(), num(item) + "\t" + dollars + "\tUSD\t" + (is_steam() ? "steam" : "paypal") +
                                          "\t0\t" + time + "\t" + num(payments.size() + 1) + "-" + time + "\t");
}

// What the account's screen shows.
std::string facts() {
    const Info& me = account::service;
    if (me.nick.empty()) return "";
    countDays();
    unsigned id = 0;
    for (const char c : lower(me.nick)) id = id * 31 + static_cast<unsigned char>(c);
    std::string lines = "USERNAME 0;" + me.nick + "\nUSERID 0;" + num(100'000 + id % 900'000) + "\nQI 0;" + num(me.qi) +
                        "\nQIRESET 0;" + num(int(clocks::secondsUntil(clocks::today() + 1))) + "\n";
    if (isSubscriber()) lines += "SUBSCRIPTION 1;" + num(clocks::secondsUntil(subscribedUntil)) + " Zudid\n";
    return lines;
}

std::string buyFromStore(std::string_view itemAndPrice, int Info::*balance) {
    const size_t colon = itemAndPrice.find(':');
    const auto item = exactWhole(itemAndPrice.substr(0, colon));
    const int price = colon == itemAndPrice.npos ? -1 : exactWhole(itemAndPrice.substr(colon + 1)).value_or(-1);
    if (account::service.nick.empty()) return "ERROR 0;You aren't logged in";
    if (!item || price < 0) return "ERROR 0;There is no such item";
    if (!account::pay(balance, price)) return "ERROR 0;You can't afford this item";
    return "SUCCESS 0;" + num(inventory::add(*item));
}

// The game's own table says what each of the seven days brings: "REWARD", day, type, QC and item, with TABs between.
void reward(int day) {
    constexpr int darizAzizu = 2528;
    std::istringstream table(folder::read("data/script/system/loginrewards.txt").value_or(""));
    for (std::string line, key; std::getline(table, line);) {
        int of = 0, type = 0, qc = 0, item = 0;
        if (!(std::istringstream(line) >> key >> of >> type >> qc >> item) || key != "REWARD" || of != day) continue;
        const int times = isSubscriber() ? 2 : 1;
        account::earn(qc * times, item == darizAzizu ? times : 0);
        if (item && item != darizAzizu) inventory::add(item);
        return;
    }
}
std::string claimReward() {
    if (account::service.nick.empty()) return "REWARDS 0; 1 0 0";
    countDays();
    if (!account::service.available) return "REWARDS 0; 1 0 0";
    reward(account::service.days % 7 + 1);
    battlepass::earn(isSubscriber() ? 15 : 10);
    ++account::service.days;
    claimedOn = clocks::today();
    countDays();
    saveAccount();
    return "REWARDS 0; 0 0 0";
}
}

std::string account::file(std::string_view ending) {
    return "service/accounts/" + lower(service.nick) + std::string(ending);
}

bool account::pay(int Info::*balance, int price) {
    if (price < 0 || price > service.*balance) return false;
    service.*balance -= price;
    saveAccount();
    return true;
}

void account::earn(int qc, int st) {
    service.qc += qc;
    service.st += st;
    saveAccount();
}

// A currency's amount stands in the item's name: "5,000 QC".
void account::deliver(int item) {
    if (service.nick.empty()) return;
    const Line sold = soldAs(num(item));
    const std::string& category = sold[CATEGORY];
    std::string amount = sold[NAME].substr(0, sold[NAME].find(' '));
    std::erase(amount, ',');
    const double count = numberOr(amount, 0), bonus = isSubscriber() ? std::ceil(count * subscribersBonus / 100) : 0;
    if (item == ITEM_PREMIUM_SHOP)
        market::openPremiumShop();
    else if (item == BATTLEPASS_SUBSCRIPTION_ITEM)
        battlepass::openPremium();
    else if (category == "45")
        service.qc += int(count + bonus);
    else if (category == "84")
        service.st += int(count + bonus);
    else if (category == "68")
        service.qi += int(count);
    else if (category == "79")
        subscribedUntil = std::max(subscribedUntil, clocks::today()) + 30;
    else
        inventory::add(item);
    keepPayment(item, sold[DOLLARS]);
    saveAccount();
    refreshBalances();
}

std::optional<std::string> account::answer(const Call& call) {
    if (call.name == "buy_qc") return buyFromStore(call.args[0], &Info::qc);
    if (call.name == "buy_st") return buyFromStore(call.args[0], &Info::st);
    if (call.name == "claim_reward") return claimReward();
    if (call.name == "get_player_userinfo" && call.args[0].empty()) return facts();
    if (call.name == "download_payments_history")
        return std::accumulate(payments.begin(), payments.end(),
                               std::string("#item price currency provider recurring time id\n"),
                               [](const std::string& all, const std::string& line) { return all + line + "\n"; });
    if (call.name == "download_server_info" && call.args[0].starts_with("store_discounts") && isSubscriber())
        return "PRIME 0;" + num(subscribersBonus);
    if (call.name != "refresh_reward" && call.name != "update_qc_balance") return {};
    if (!service.nick.empty()) countDays();
    return "";
}

void account::resume() {
    std::string name = folder::read(loggedIn).value_or("");
    name.resize(std::min(name.find_first_of("\r\n"), name.size())); // it may have been written by hand
    enter(isPathName(name) ? name : "");
    refresh();
}
void account::login(std::string_view name) {
    if (!name.empty() && !isPathName(name)) return log_line("login: bad name \"" + std::string(name) + "\"");
    if (rooms::current() && !sameName(name, known.nick)) // where he is known by the other name
        journal::unnoted([] { start_new_game(); });
    enter(name);
    refresh();
    call_hook("login"); // also when nobody is left
}
void account::remove() {
    if (service.nick.empty()) return;
    folder::remove(file(".txt"));
    login("");
}

void account::refresh() { known = service; }
void account::refreshBalances() {
    known.qc = service.qc;
    known.st = service.st;
}
void account::refreshBalancesAndReward() {
    refreshBalances();
    refreshReward();
}
void account::refreshReward() {
    known.days = service.days;
    known.available = service.available;
    known.seconds = service.seconds;
}

std::optional<std::string> account::get(std::string_view field) {
    for (const auto& [name, text] : texts)
        if (name == field) return service.*text;
    for (const auto& [name, number] : numbers)
        if (name == field) return num(service.*number);
    if (field == "elo") return service.elo ? num(*service.elo) : "";
    return {};
}
bool account::set(std::string_view field, std::string_view value) {
    for (const auto& [name, text] : texts)
        if (name == field) {
            service.*text = value;
            return true;
        }
    if (field == "elo") {
        service.elo = parseNumber(value);
        return true;
    }
    const auto number = exactWhole(value);
    for (const auto& [name, member] : numbers)
        if (name == field && number) {
            service.*member = *number;
            return true;
        }
    return false;
}
