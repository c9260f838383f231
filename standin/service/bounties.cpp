#include "standin/service/bounties.h"
#include "client/base/helpers.h"
#include "client/community/community.h"
#include "standin/folder.h"
#include "standin/service/account.h"
#include "standin/service/server.h"

namespace {

constexpr const char* placed = "service/bounties.txt";

std::string allBounties() {
    return folder::read(placed).value_or("") +
           server::kept("service/replies/download_server_info/bounties.txt").value_or("");
}

std::string place(const std::vector<std::string>& order) {
    const std::string refused = "GATEWAY 0; 1 ";
    if (order.size() != 4) return refused + "That is no bounty";
    const auto amount = parseWhole(order[1], 1);
    if (!amount || order[0].empty()) return refused + "That is no bounty";
    if (lower(order[0]) == lower(account::service.nick)) return refused + "Nobody may hunt himself";
    const int price = *amount + (order[3].empty() ? 0 : Bounty::ClaimTextPrice);
    if (!account::pay(&PlayerMasterInfo::qc, price)) return refused + "You can't afford it";
    // A player is known by his number; who has none here gets one of his name's.
    const std::string user = num(1000 + std::hash<std::string>()(lower(order[0])) % 1'000'000);
    folder::write(placed,
                  user + "\t" + order[0] + "\t" + num(*amount) + "\t0\t0\t\t0\t\n" + folder::read(placed).value_or(""));
    return "GATEWAY 0; 0";
}
}

std::optional<std::string> bounties::answer(const Call& call) {
    if (call.name == "download_server_info" && call.args[0] == "bounties") return allBounties();
    if (call.name == "open_dialog_box" && call.args[0] == num(Bounty::BOUNTY_ADD_ACTION))
        return place(explode(call.args[2], ";"));
    return {};
}
