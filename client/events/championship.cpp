#include "client/base/characters.h"
#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/base/outside.h"
#include "client/data/player.h"
#include "client/data/request.h"
#include "client/data/texts.h"
#include "client/events/hub.h"
#include "client/menu/layout.h"
#include "client/menu/lists.h"
#include "client/menu/menu.h"
#include "client/progress/progress.h"
#include "client/rooms/rooms.h"
#include "client/store/store.h"
#include "client/ui/listen.h"
#include "client/ui/tween.h"
#include "engine/console.h"
#include "engine/draw.h"
#include "engine/network.h"
#include "engine/platform.h"
#include <cmath>

// A competition in the rooms of one mod: what the player has won there, what all play for together, and the best.

using namespace EventsInternal;

namespace {

struct ModChampionshipPlayerReward : BattlePassReward {
    int requirement = 0; // wins
};
struct ModChampionshipInfo {
    int games = 0; // that the player has won
    std::vector<ModChampionshipPlayerReward> rewards;
    int objective = 0, progress = 0, reward = 0, timeleft = 0; // of all together; below 0 since it ended
};

ModChampionshipInfo readChampionship(std::string_view reply) {
    ModChampionshipInfo info;
    std::map<char, ModChampionshipPlayerReward> rewards; // by their slot
    const std::pair<std::string_view, int ModChampionshipInfo::*> numbers[] = {
        {"MODCHAMPIONSHIP", &ModChampionshipInfo::games},
        {"CHAMPOBJECTIVE", &ModChampionshipInfo::objective},
        {"CHAMPGAMES", &ModChampionshipInfo::progress},
        {"CHAMPREWARD", &ModChampionshipInfo::reward},
        {"CHAMPTIMELEFT", &ModChampionshipInfo::timeleft}};
    for (const std::string_view text : linesOf(reply)) {
        const WordLine line(text);
        for (const auto& [word, field] : numbers)
            if (line.is(word, 0)) info.*field = parseWhole(line.value).value_or(0);
        if (!line.is("CHAMPREWARDS") || line.number < 0 || line.number > 9) continue;
        ModChampionshipPlayerReward reward;
        LineReader values(line.value);
        values >> reward.qc >> reward.st >> reward.itemid >> reward.requirement >> reward.claimed;
        if (values.ok) rewards[char(line.number)] = reward;
    }
    for (const auto& [slot, reward] : rewards) info.rewards.push_back(reward);
    info.rewards = table::qsort(info.rewards, {{&ModChampionshipPlayerReward::requirement}});
    return info;
}

void modChampionshipConnect() {
    const auto rooms =
        RoomList::countPlayers([](std::string_view room) { return RoomList::isNumberedRoom(room, "modmania"); });
    const auto suited = std::ranges::find_if(rooms, [](const auto& r) { return r.players >= 2 && r.players <= 4; });
    const std::string room = suited != rooms.end() ? suited->name : rooms.empty() ? "modmania1" : rooms[0].name;
    close_menu();
    runCmd("jo " + room);
}

void addTitle(const ElementRef& column, std::string_view text, std::string_view below) {
    const auto [title, info, rest] = inRows(Area(column, 10, 5), {45, 25, REST});
    MVMenu::spawnTitle(column, title, text);
    MVMenu::spawnLabel(column, info, below, {.maxscale = 0.9});
}

// ---- What the player has won

struct RewardRow {
    ElementRef row, label;
};
using RewardRows = std::shared_ptr<std::vector<RewardRow>>; // that can be claimed

void showClaimed(const RewardRows& rows) {
    for (const RewardRow& row : *rows) {
        row.row->inactiveColor = MV_MENU_DEFAULT_DARKER_COLOR;
        row.label->uiColor = UICOLORWHITE;
        row.label->addAdaptedText(tr("REWARDSCLAIMSUCCESS"), {.align = LEFTMID});
    }
}

// A bar covers the row until the server has answered, and draws back to the other side.
void showClaiming(const RewardRows& rows, const ElementRef& row, const std::shared_ptr<std::optional<bool>>& isDone) {
    constexpr double least = 20, duration = 1.6;
    for (const RewardRow& other : *rows) other.row->deactivate(true);
    auto bar = row->addChild({.size = {least, row->size.h},
                              .bgColor = MV_MENU_DEFAULT_DARKER_ORANGE,
                              .shapeType = ROUNDED,
                              .rounded = least / 2,
                              .interactive = true});
    const auto mark = MVMenu::displayLoadingMark(row, {}, (row->size.h - 10) / 3);
    await(row, [=, row = row.get(), start = UIElement::clock, isBack = false]() mutable {
        const double ratio = (UIElement::clock - start) / duration, whole = row->size.w;
        if (!isBack) {
            bar->size.w = std::max(bar->size.w, std::ceil(UITween::SineTween(bar->size.w, whole, ratio)));
            if ((ratio < 1 && bar->size.w < whole) || !*isDone) return false;
            mark.kill();
            if (**isDone) showClaimed(rows);
            isBack = true;
            start = UIElement::clock;
            return false;
        }
        bar->size.w = std::floor(UITween::SineTween(bar->size.w, 0, ratio));
        bar->moveTo(whole - bar->size.w);
        if (ratio < 1 && bar->size.w >= least) return false;
        if (!**isDone)
            for (const RewardRow& other : *rows) other.row->activate(true);
        bar->kill();
        return true;
    });
}
void claim(const RewardRows& rows, const ElementRef& row) {
    const auto isDone = std::make_shared<std::optional<bool>>();
    const auto end = [isDone](const ActionOutcome& outcome) {
        if (!outcome.isDone) MVMenu::showStatusMessage(outcome.text);
        *isDone = outcome.isDone;
    };
    showClaiming(rows, row, isDone);
    Request::act({.call = [] { claim_quest({-1}); },
                  .name = "modchampionship_claimreward",
                  .owner = row,
                  .changes = Store::refreshPossessions,
                  .outcome = gatewayOutcome(tr("REWARDSCLAIMSUCCESS"), tr("REWARDSCLAIMERROROTHER")),
                  .done = end,
                  .failed = end,
                  .cancelled = [isDone] { *isDone = false; }});
}

// From the row's right end. Gives the room that is left.
Area addPrizes(const ElementRef& row, const ModChampionshipPlayerReward& reward, double side) {
    Area rest(row, 10, 5);
    for (const auto part : {&BattlePassReward::qc, &BattlePassReward::st, &BattlePassReward::itemid}) {
        if (reward.*part <= 0) continue;
        BattlePassReward prize{.claimed = reward.claimed, .static_ = true};
        prize.*part = reward.*part;
        const bool takesTap = is_mobile(); // which tells what the prize is, and claims nothing
        const Area place = centred(rest.takeRight(side, 5), side);
        BattlePass::showPrizeItem(addPart(row, place, {.interactive = takesTap}), prize);
    }
    return rest;
}

void showModChampionshipPlayerRewards(const ElementRef& area, const ModChampionshipInfo& info) {
    const double height = std::min(70., area->size.h / double(info.rewards.size()) - 8),
                 side = std::min(area->size.w / 6 - 5, height - 10);
    const auto claimable = std::make_shared<std::vector<RewardRow>>();
    Area below = area;
    for (const ModChampionshipPlayerReward& reward : info.rewards) {
        const bool canClaim = !reward.claimed && reward.requirement <= info.games;
        auto row = addPart(area, below.takeTop(height, 8),
                           {.bgColor = canClaim ? MV_MENU_DEFAULT_ORANGE : MV_MENU_DEFAULT_DARKER_COLOR,
                            .hoverColor = MV_MENU_DEFAULT_DARKER_ORANGE,
                            .pressedColor = MV_MENU_DEFAULT_DARKEST_ORANGE,
                            .inactiveColor = MV_MENU_DEFAULT_ORANGE,
                            .shapeType = ROUNDED,
                            .rounded = 10,
                            .interactive = canClaim});
        const Area rest = addPrizes(row, reward, side);
        const int missing = reward.requirement - info.games;
        const std::string text = canClaim         ? tr("REWARDSCLAIM")
                                 : reward.claimed ? tr("REWARDSCLAIMSUCCESS")
                                                  : counted(missing, "EVENTSWINTOUNLOCK"_key, "EVENTSWINSTOUNLOCK"_key);
        auto label = MVMenu::spawnLabel(row, rest, text, {.align = LEFTMID});
        if (canClaim) {
            label->uiColor = UICOLORBLACK;
            claimable->push_back({row, label});
            row->addMouseUpHandler([claimable, row] { claim(claimable, row); });
        }
    }
    area->size.h = below.y;
}

void showOwnStanding(const ElementRef& column, const ModChampionshipInfo& info) {
    addTitle(column, tr("EVENTSMYSTATS"),
             tr("EVENTSGAMESWON") + ": " + (info.games ? num(info.games) : tr("WORDNONE")));
    Area rest = inRows(Area(column, 10), {95, REST, 15})[1];
    if (!info.rewards.empty()) {
        const ElementRef rewards = addPart(column, Area(rest).takeTop(rest.h - 65));
        showModChampionshipPlayerRewards(rewards, info);
        rest.takeTop(rewards->size.h, 20);
    }
    if (rest.h > 35)
        MVMenu::spawnButton(column, rest.takeBottom(std::min(60., rest.h)), tr("FRIENDSLISTJOINROOM"),
                            modChampionshipConnect);
}

// ---- What all play for

void addGauge(const ElementRef& column, const ModChampionshipInfo& info) {
    const double side = std::min(0.7 * column->size.w, column->size.h - 250);
    if (side < 20) return;
    const double whole = info.objective > 0 ? double(info.progress) / info.objective : 0, ratio = std::min(whole, 1.);
    const bool isExceeded = whole > 1;
    const Color ring = isExceeded ? MV_MENU_DEFAULT_DARKER_ORANGE : MV_MENU_DEFAULT_DARKEST_COLOR,
                tile = isExceeded ? MV_MENU_DEFAULT_ORANGE : MV_MENU_DEFAULT_LIGHTER_COLOR;
    const auto [title, middle, about] = inRows(Area(column, 15), {85, side, REST});
    auto gauge = addPart(column, centred(middle, side));
    gauge->addCustomDisplay(true, [gauge = gauge.get(), side, ratio, ring] {
        const auto draw = [&](const Color& c, double sweep) {
            setColor(c);
            draw_disk(gauge->pos.x + side / 2, gauge->pos.y + side / 2, side / 2.75, side / 2 - 5, is_mobile() ? 0 : 50,
                      1, -60, sweep, 0);
        };
        draw(ring, -240);
        draw(UICOLORWHITE, -240 * ratio);
    });
    if (info.reward)
        BattlePass::showPrizeItem(
            addPart(gauge, centred(gauge, side / 3)),
            {.itemid = info.reward, .locked = ratio < 1, .static_ = true, .bgColor = tile, .bgOutlineColor = ring});
    const Area bottom = Area(gauge).takeBottom(side / 4.5);
    if (ratio == 1)
        MVMenu::spawnTitle(gauge, bottom, tr("EVENTSCOMPLETED") + "!");
    else
        MVMenu::spawnLabel(gauge, bottom,
                           num(info.progress) + " / " + num(info.objective) + "\n" +
                               tr(forCount(info.objective, "WORDGAME"_key, "WORDGAMES"_key)));
    MVMenu::spawnLabel(column, inRows(about, {10, REST, 30})[1], tr("MODCHAMPIONSHIPGLOBALREWARDINFO"),
                       {.maxscale = 0.9});
}

// ---- The best

struct TopPlayer {
    std::string name, games;
};
std::vector<TopPlayer> readToplist(std::string_view reply) {
    std::vector<TopPlayer> players;
    for (const std::string_view line : linesOf(reply)) {
        if (line.starts_with('#')) break; // another list
        TopPlayer player;
        LineReader values(line);
        values >> player.name >> player.games;
        if (values.ok && player.games != "WINS") players.push_back(player);
    }
    return players;
}

void showPlayer(const ElementRef& row, size_t place, const TopPlayer& player) {
    Area rest(row, 10, 5);
    MVMenu::spawnLabel(row, rest.takeLeft(40, 10), "#" + num(place));
    MVMenu::spawnLabel(row, rest.takeLeft(row->size.w * 0.6 - 60), player.name, {.align = LEFTMID});
    MVMenu::spawnLabel(row, rest, player.games + " " + withinLine(tr("EVENTSGAMESWON")),
                       {.align = RIGHTMID, .maxscale = 0.8});
}

void showToplist(const ElementRef& column) {
    column->kill(true);
    const auto show = [column](const std::vector<TopPlayer>& players) {
        column->kill(true);
        MVMenu::showList(column,
                         {.title = tr("EVENTSTOPLIST"),
                          .count = players.size(),
                          .fill = [players](const ElementRef& row, size_t i) { showPlayer(row, i + 1, players[i]); },
                          .clickable = false,
                          .smudge = 3});
    };
    const auto fail = [column](std::string_view text) {
        column->kill(true);
        MVMenu::showList(column, {.title = tr("EVENTSTOPLIST"), .emptyText = std::string(text), .smudge = 3});
    };
    Request::send({.call = [] { download_server_info("modchampionship&do=toplist"); },
                   .name = "modchampionshiptoplist",
                   .during = MVMenu::displayLoadingMark(column, tr("EVENTSLOADINGTOPPLAYERS")),
                   .success =
                       [=](const std::string& reply) {
                           reply.starts_with("USER") ? show(readToplist(reply)) : fail(tr("REQUESTUNKNOWNERROR"));
                       },
                   .refused = fail,
                   .failure = [=] { fail(tr("REQUESTCONNECTIONERROR")); }});
}

void load(const ElementRef& view);

void showModChampionship(const ElementRef& view, const ModChampionshipInfo& info) {
    view->kill(true);
    const auto [own, all, best] = MVMenu::addPanels(view, {0.35 * REST, 0.3 * REST, 0.35 * REST});
    onOtherPlayer(own, [view] { load(view); });
    for (int i = 0; const ElementRef& column : {own, all}) MVMenu::addBottomBloodSmudge(column, ++i);
    showOwnStanding(own, info);
    addTitle(all, tr("EVENTSCOMMUNITYOBJECTIVE"), timeOf(info.timeleft));
    addGauge(all, info);
    showToplist(best);
}

void load(const ElementRef& view) {
    view->kill(true);
    auto panel = MVMenu::spawnPanel(view);
    onOtherPlayer(panel, [view] { load(view); });
    const auto fail = [panel](std::string_view text) {
        panel->kill(true);
        MVMenu::addBottomBloodSmudge(panel);
        panel->addAdaptedText(text);
    };
    Request::send(
        {.call = [] { download_server_info("modchampionship" + param("username", MV_MENU_PLAYER_INFO.username)); },
         .name = "modchampionship",
         .during = MVMenu::displayLoadingMark(panel, tr("EVENTSLOADING")),
         .success = [view](const std::string& reply) { showModChampionship(view, readChampionship(reply)); },
         .refused = [=](const std::string& why) { fail(inLines(tr("ACCOUNTINFOERROR"), why)); },
         .failure = [=] { fail(tr("REQUESTCONNECTIONERROR")); }});
}
}

void Events::loadModChampionship(const ElementRef& view, std::optional<int> event) {
    showNavigation(MV_MENU_EVENTS_OPEN, event);
    MVMenu::OpenAgain = [event] { loadModChampionship(MVMenu::CurrentSection, event); };
    RoomList::RefreshIfNeeded(); // for who joins
    load(view);
}
