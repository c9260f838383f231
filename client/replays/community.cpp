#include "client/base/characters.h"
#include "client/base/lines.h"
#include "client/data/request.h"
#include "client/replays/internal.h"
#include "engine/network.h"

// What the server says of the community's replays.

namespace {

std::optional<ReplayServerInfo> readReplay(std::string_view text) {
    if (std::ranges::count(text, '\t') < 3) return {};
    ReplayServerInfo r;
    LineReader line(text);
    line >> r.id >> r.name >> r.author >> r.date >> r.description >> r.downloads >> r.score >> r.votes >> r.tags >>
        r.uservote;
    return r;
}

std::weak_ptr<UIElement> asked; // what covers the menu until the answer is there

void ask(const ReplayServerQuery& query) {
    Replays::MV_MENU_REPLAYS_ONLINE = true;
    const Wait wait(tr("REPLAYSUPDATINGCOMMUNITY"));
    asked = wait.overlay;
    Request::send({.call = [query] { fetch_replay_results(query.action, query.offset, query.search); },
                   .name = "netCommunityReplays",
                   .during = wait.overlay,
                   .success =
                       [query](const std::string& reply) {
                           Replays::ServerCacheSettings = query;
                           Replays::ServerCache.clear();
                           Replays::ServerCacheTotal = 0;
                           Replays::ParseServerReplaysData(reply);
                           Replays::showServerReplays();
                       },
                   .failure =
                       [query](const std::string& error) {
                           MVMenu::showConfirmationWindow(tr("ERRORTRYAGAIN") + "\n" + error, [query] { ask(query); });
                       }});
}
}

void Replays::getServerReplays(std::optional<int> action, std::optional<int> offset,
                               std::optional<std::string> search) {
    if (!action && !offset && !search && MVMenu::isAlive(asked.lock())) return; // the menu was built anew meanwhile
    const ReplayServerQuery& last = ServerCacheSettings;
    ask({action.value_or(last.action), offset.value_or(last.offset), search ? lowerCase(*search) : last.search});
}

void Replays::ParseServerReplaysData(std::string_view reply) {
    for (const std::string_view line : linesOf(reply))
        if (line.starts_with("#Total"))
            ServerCacheTotal = digitsIn(line).value_or(0);
        else if (!line.starts_with('#'))
            if (auto replay = readReplay(line)) ServerCache.push_back(std::move(*replay));
}

std::vector<ReplayComment> Replays::ParseReplayComments(std::string_view reply) {
    std::vector<ReplayComment> comments;
    for (const std::string_view text : linesOf(reply)) {
        if (text.empty() || text.starts_with('#')) continue;
        LineReader line(text);
        ReplayComment& c = comments.emplace_back();
        line.skip() >> c.user;
        line.skip() >> c.comment >> c.date;
    }
    return comments;
}

std::vector<std::string> Replays::GetPopularTags() {
    return {"multiplayer", "kick",    "sparring", "aikido", "parkour", "madman", "tricking", "manipulation",
            "realism",     "awesome", "punch",    "split",  "jump",    "judo",   "running"};
}
