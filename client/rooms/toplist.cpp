#include "client/home/home.h"
#include "client/rooms/internal.h"
#include "client/tools/tools.h"
#include "engine/clock.h"
#include "engine/network.h"

// The best players of the season, in all mods or in one.

using namespace RankingInternal;

namespace {

struct Toplist {
    std::vector<RankingTopPlayer> players;
    std::optional<size_t> me; // my place among them
    bool isGlobal = true;
};

// Who isn't among the best stands after them.
Toplist withMe(std::vector<RankingTopPlayer> players, const PlayerInfoRanking& standing) {
    const std::string& name = MV_MENU_PLAYER_INFO.username;
    const auto there = std::ranges::find(players, name, &RankingTopPlayer::username);
    const size_t place = size_t(there - players.begin());
    if (there == players.end() && !players.empty()) players.push_back({standing, name, standing.wins + standing.loses});
    return {std::move(players), place};
}

std::string gamesOf(const RankingTopPlayer& player) {
    const double winRate = math::round(100. * player.wins / std::max(player.games, 1));
    return counted(player.games, "WORDGAME"_key, "WORDGAMES"_key) + ", " + num(winRate) + "% " + tr("MATCHMAKEWINRATE");
}

// A player takes two rows, which scroll more finely than one of twice the height. Gives the half of his box.
ElementRef addHalf(const ElementRef& row, bool isUpper, bool isMe) {
    return addPart(row, isUpper ? Area(row, 5, 2, 5, 0) : Area(row, 5, 0, 5, 2),
                   {.bgColor = isMe ? MV_MENU_DEFAULT_INACTIVE_COLOR_DARK : MV_MENU_DEFAULT_DARKER_COLOR,
                    .shapeType = ROUNDED,
                    .rounded = isUpper ? TopBottom(10, 0) : TopBottom(0, 10)});
}

void fillRow(const ElementRef& row, const Toplist& list, size_t place) {
    const bool isUpper = place % 2 == 0;
    RankingTopPlayer player = list.players[place / 2];
    if (list.isGlobal) PlayerInfo::getRankTier(player);
    auto box = addHalf(row, isUpper, place / 2 == list.me);
    Area rest(box, 0, 0, 15, 0);
    if (list.isGlobal && player.tier) {
        constexpr double pictureSide = 256;
        addPart(box, rest.takeLeft(2 * rest.h, 5),
                {.bgImage = player.tier->image,
                 .imageAtlas = true,
                 .atlas = {0, isUpper ? 0 : pictureSide / 2, pictureSide, pictureSide / 2}});
    } else
        rest.takeLeft(15);
    const AdaptedTextOptions small{.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.65};
    if (!isUpper) {
        rest.takeBottom(5);
        const auto [tier, games] = inColumns(rest, {0.3 * REST, 0.7 * REST});
        if (player.tier) MVMenu::spawnLabel(box, tier, nameOf(*player.tier), small);
        AdaptedTextOptions atRight = small;
        atRight.align = RIGHTMID;
        return void(MVMenu::spawnLabel(box, games, gamesOf(player), atRight));
    }
    const auto [name, rank] = inColumns(rest, {0.65 * REST, 0.35 * REST});
    MVMenu::spawnLabel(box, name, player.username, {.align = LEFTBOT});
    if (list.isGlobal && !(player.tier && player.tier->showRank)) return;
    MVMenu::spawnLabel(box, rank, tr("MATCHMAKERANK") + " " + num(player.rank), {.align = RIGHTBOT, .maxscale = 0.8});
}

ScrollableList ShowToplist(const ElementRef& view, const Toplist& list, const std::string& title) {
    view->kill(true);
    return MVMenu::showList(view, {.title = title,
                                   .emptyText = tr("MATCHMAKERANKEDTOPEMPTY"),
                                   .count = 2 * list.players.size(),
                                   .rowHeight = 36,
                                   .fill = [list](const ElementRef& row, size_t i) { fillRow(row, list, i); },
                                   .clickable = false,
                                   .firstBarSize = list.isGlobal ? 50. : 55.,
                                   .secondBarSize = 36,
                                   .smudge = list.isGlobal ? 2 : 0});
}

void refreshRankingToplist(const ElementRef& view, const std::string& mod,
                           Callback<void(const std::string& reply)> show) {
    const auto tell = [view](const std::string& text) {
        view->kill(true);
        MVMenu::addBottomBloodSmudge(view, 2);
        view->addChild({.shift = {view->size.w / 8, view->size.h / 3}})->addAdaptedText(text);
    };
    Request::send({.call = [mod] { fetch_ranking_toplist(mod); },
                   .name = "ranking_toplist" + (mod.empty() ? "nil" : mod),
                   .during = MVMenu::displayLoadingMark(view, tr("EVENTSLOADINGTOPPLAYERS")),
                   .success = std::move(show),
                   .refused = tell,
                   .failure = [tell] { tell(tr("ERRORTRYAGAIN")); }});
}
}

void RankingInternal::showGlobalToplist(const ElementRef& view) {
    const auto show = [view] {
        ShowToplist(view, withMe(*Ranking::EloRanking, MV_MENU_PLAYER_INFO.ranking), tr("MATCHMAKETOPRANKEDPLAYERS"));
    };
    if (Ranking::EloRanking && clock_date() - Ranking::EloRankingTimestamp <= Ranking::ToplistStalePeriod)
        return show();
    refreshRankingToplist(view, "", [show](const std::string& reply) {
        Ranking::EloRanking = ParseMainData(reply);
        Ranking::EloRankingTimestamp = clock_date();
        show();
    });
}

void RankingInternal::ShowModRanking(const RankingPlayerModData& mod) {
    const MenuWindow window = MVMenu::spawnWindow({math::clamp(WIN_W / 3, 350, 500), windowHeight()}, {}, false);
    const std::string title =
        tr("RANKINGMODBESTPLAYERS1") + " " + Mods::NameOf(mod.name) + " " + tr("RANKINGMODBESTPLAYERS2");
    const PlayerInfoRanking standing{.rank = mod.rank, .elo = mod.elo, .wins = mod.wins, .loses = mod.loses};
    refreshRankingToplist(window.view, num(mod.modid), [window, title, standing](const std::string& reply) {
        Toplist list = withMe(ParseMainData(reply), standing);
        list.isGlobal = false;
        window.addTitle(ShowToplist(window.view, list, "").firstBar, title);
    });
}
