#include "standin/service/championship.h"
#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "standin/folder.h"
#include "standin/service/account.h"
#include "standin/service/inventory.h"

namespace {

constexpr const char* reply = "service/replies/download_server_info/modchampionship.txt";

struct Reward {
    int qc = 0, st = 0, item = 0, requirement = 0, claimed = 0;
};

std::string claimedFile() { return account::file(".championship.txt"); } // for how many wins
int claimedWins() { return wholeNumber(folder::read(claimedFile()).value_or("")); }

std::string claim(const std::vector<Reward>& rewards, int wins) {
    const int before = claimedWins();
    bool isAny = false;
    for (const Reward& reward : rewards) {
        if (reward.claimed || reward.requirement > wins || reward.requirement <= before) continue;
        account::earn(reward.qc, reward.st);
        if (reward.item) inventory::add(reward.item);
        isAny = true;
    }
    if (!isAny) return "GATEWAY 0; 1 You have this reward already";
    folder::write(claimedFile(), num(wins));
    return "GATEWAY 0; 0";
}
}

std::optional<std::string> championship::answer(const Call& call) {
    const bool isClaim = call.name == "claim_quest" && call.args[0] == "-1";
    const bool isQuestion = call.name == "download_server_info" && call.args[0].starts_with("modchampionship&username");
    const auto text = folder::contentOf(launch.game / reply);
    if (!text || account::service.nick.empty() || !(isClaim || isQuestion)) return {};

    int wins = 0;
    std::vector<Reward> rewards;
    std::string answer;
    for (const std::string_view whole : linesOf(*text)) {
        const WordLine line(whole);
        if (line.is("MODCHAMPIONSHIP")) wins = wholeNumber(line.value);
        if (!line.is("CHAMPREWARDS")) {
            answer += std::string(whole) + "\n";
            continue;
        }
        Reward r;
        LineReader reader(line.value);
        reader >> r.qc >> r.st >> r.item >> r.requirement >> r.claimed;
        if (r.requirement <= claimedWins()) r.claimed = 1;
        rewards.push_back(r);
        answer += "CHAMPREWARDS " + num(rewards.size()) + ";";
        for (const int value : {r.qc, r.st, r.item, r.requirement, r.claimed}) answer += num(value) + "\t";
        answer += "\n";
    }
    return isClaim ? claim(rewards, wins) : answer;
}
