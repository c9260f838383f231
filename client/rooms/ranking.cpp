#include "client/menu/place.h"
#include "client/rooms/internal.h"
#include "client/tools/tools.h"

// The player's part in the ranked season, beside the best of all.

using namespace RankingInternal;

namespace {

constexpr double gap = 10;

ElementRef addTile(const ElementRef& side, const Rect& rect, bool isButton) {
    return addPart(side, rect,
                   {.bgColor = MV_MENU_BUTTON.normal,
                    .hoverColor = MV_MENU_BUTTON.hover,
                    .pressedColor = MV_MENU_BUTTON.pressed,
                    .inactiveColor = MV_MENU_BUTTON.normal,
                    .shapeType = ROUNDED,
                    .rounded = 10,
                    .interactive = isButton});
}
constexpr double titleHeight = 40;
void addTitle(const ElementRef& tile, std::string_view text) {
    MVMenu::spawnTitle(tile, Area(tile, gap, 5).takeTop(titleHeight - 5), text, 0.5);
}

// ---- His rating

// Who has no rating yet is on his way to one.
PlayerInfoRanking standing() {
    PlayerInfoRanking me = MV_MENU_PLAYER_INFO.ranking;
    if (me.tier) return me;
    me.tier = Ranking::Season.QualifyingTier;
    me.qualifying = true;
    return me;
}

// Above 0 when his last change of rank was upwards.
int rankTrend(int rank) {
    if (!rank || !Ranking::PlayerTrends) return 0;
    const auto& entries = Ranking::PlayerTrends->entries;
    const auto before = std::find_if(entries.rbegin(), entries.rend(), [&](const auto& e) { return e.rank != rank; });
    return before == entries.rend() ? 0 : rank > before->rank ? -1 : 1;
}

void showTier(const ElementRef& view, const PlayerInfoRanking& me) {
    const double side = std::min({view->size.w, view->size.h, 256.}), drawn = std::min(side * 1.3, view->size.w);
    auto icon = view->addChild({.size = {drawn, drawn},
                                .bgImage = me.tier->image,
                                .imageColor = me.qualifying ? Color{0.2, 0.2, 0.2, 1} : UICOLORWHITE});
    const Area place = centred(view, drawn); // may be higher than the view
    placeFrom(*icon, place.x, place.y);
    const double lineHeight = std::min(35., side / 3);
    Area rest = centred(view, view->size.w, side);
    const Area lower = rest.takeBottom(lineHeight), upper = rest.takeBottom(lineHeight);
    addPart(view, upper, {.uiShadowColor = MV_MENU_DEFAULT_DARKER_COLOR})
        ->addAdaptedText(nameOf(*me.tier), {.font = FONTS::BIG, .maxscale = MVMenu::headingScale(0.6), .shadow = 4});
    const std::string wins = winsToNextTier(me.elo.value_or(0), me.nextTierElo.value_or(0));
    if (wins.empty()) return;
    const double width = std::min(view->size.w, std::max(side * 0.8, 220.));
    auto box = addPart(view, centred(lower, width, lineHeight),
                       {.bgColor = withAlpha(MV_MENU_DEFAULT_DARKEST_COLOR, 0.75),
                        .shapeType = ROUNDED,
                        .rounded = lineHeight / 2,
                        .interactive = true,
                        .clickThrough = true,
                        .hoverThrough = true});
    box->addChild({.shift = {10, 4}})->addAdaptedText(wins, {.font = FONTS::LMEDIUM, .maxscale = 0.8});
    MVMenu::displayPopup(box, tr("MATCHMAKEELOGAININFO"), {.side = POPUP_BELOW});
}

void showRank(const ElementRef& row, int rank) {
    const std::string text = tr("MATCHMAKERANK") + " " + num(rank);
    const int trend = rankTrend(rank);
    if (!trend)
        return row->addAdaptedText(text,
                                   {.font = FONTS::BIG, .align = CENTERBOT, .maxscale = MVMenu::headingScale(0.6)});
    MVMenu::showTextWithImage(row, text, FONTS::BIG, row->size.h * 0.75,
                              trend > 0 ? "../textures/menu/general/trendup.tga"
                                        : "../textures/menu/general/trenddown.tga",
                              {.maxTextScale = 0.6, .imageColor = trend > 0 ? UICOLORGREEN : UICOLORRED});
}

std::string fixed(double value) {
    char text[32];
    std::snprintf(text, sizeof text, "%4.2f", value);
    return text;
}

void showRating(const ElementRef& view, const PlayerInfoRanking& me) {
    const auto [rank, rest] = inRows(view, {me.tier->showRank ? view->size.h / 3 : 0, REST});
    const auto [elo, fights] = inRows(rest, {REST, REST});
    if (me.tier->showRank) showRank(addPart(view, rank), me.rank);
    if (me.qualifying) return void(MVMenu::spawnLabel(view, rest, tr("MATCHMAKEQUALIFICATIONINFO"), {.maxscale = 0.9}));
    const int games = me.wins + me.loses;
    std::string played = counted(games, "MATCHMAKEFIGHTTOTAL"_key, "MATCHMAKEFIGHTSTOTAL"_key);
    if (games) played += "\n" + num(math::round(10000. * me.wins / games) / 100) + "% " + tr("MATCHMAKEWINRATE");
    MVMenu::spawnLabel(view, elo, fixed(me.elo.value_or(0)) + " " + tr("MATCHMAKEELO"),
                       {.font = FONTS::BIG, .maxscale = MVMenu::headingScale(0.6)});
    MVMenu::spawnLabel(view, fights, played, {.align = CENTER, .maxscale = 0.9});
}

void ShowUserEloStats(const ElementRef& card) {
    card->kill(true);
    card->setActive(Ranking::PlayerTrends.has_value(), true);
    addTitle(card, tr("MATCHMAKEGLOBALRANKING"));
    const PlayerInfoRanking me = standing();
    const auto [title, rest, margin] = inRows({card, gap}, {titleHeight, REST, gap});
    const auto [tier, rating] = inColumns(rest, {REST, REST}, gap);
    showTier(addPart(card, tier), me);
    showRating(addPart(card, rating), me);
}

// ---- His mods

void ShowUserModStats(const ElementRef& tile) {
    constexpr size_t mostRows = 4;
    constexpr double highest = 55;
    tile->kill(true);
    addTitle(tile, tr("MATCHMAKERANKINGMODS"));
    const ElementRef area = addPart(tile, inRows(tile, {titleHeight, REST, 0}, 5)[1]);
    if (!Ranking::PlayerModRanking) return void(MVMenu::displayLoadingMark(area));
    const auto mods =
        table::qsort(*Ranking::PlayerModRanking, {{&RankingPlayerModData::name}, {&RankingPlayerModData::rank}});
    const size_t count = std::min({mostRows, mods.size(), std::max(size_t(area->size.h / highest), size_t(1))});
    if (!count)
        return area->addChild({.shift = {10, 5}})->addAdaptedText(tr("MATCHMAKERANKEDMODSEMPTY"), {.maxscale = 0.9});
    const double height = std::min(area->size.h / double(count), highest);
    for (size_t i = 0; i < count; ++i) {
        const RankingPlayerModData& mod = mods[i];
        const ElementRef place = addRow(area, height);
        auto row = MVMenu::spawnButton(place, Area(place, 7, 2), {}, [mod] { ShowModRanking(mod); });
        const auto [upper, lower] = inRows({row, 10, 2}, {REST, REST});
        MVMenu::spawnLabel(row, upper, Mods::NameOf(mod.name), {.align = LEFTMID, .maxscale = 0.9});
        MVMenu::spawnLabel(row, lower,
                           tr("MATCHMAKERANK") + " " + num(mod.rank) + ", " + num(mod.elo) + " " + tr("MATCHMAKEELO"),
                           {.font = FONTS::LMEDIUM, .align = RIGHTMID, .maxscale = 0.7});
    }
}

// ---- His statistics

struct GameStat {
    std::string_view id, title, listTitle;
    const char* icon;
};
constexpr GameStat gameStats[] = {
    {"games", "RANKINGGAMESTATGAMES"_key, "RANKINGGAMESTATTOPLISTGAMES"_key,
     "../textures/menu/general/quests/qtype1.tga"},
    {"score", "RANKINGGAMESTATSCORE"_key, "RANKINGGAMESTATTOPLISTSCORE"_key,
     "../textures/menu/general/quests/qtype3.tga"},
    {"dismembers", "RANKINGGAMESTATDISMEMBERS"_key, "RANKINGGAMESTATTOPLISTDISMEMBERS"_key,
     "../textures/menu/general/quests/qtype4.tga"},
    {"decaps", "RANKINGGAMESTATDECAPS"_key, "RANKINGGAMESTATTOPLISTDECAPS"_key,
     "../textures/menu/general/quests/qtypedecap.tga"},
    {"qc", "RANKINGGAMESTATQC"_key, "RANKINGGAMESTATTOPLISTQC"_key, "../textures/menu/general/quests/qtypeqc.tga"}};

void ShowUserGameStat(const ElementRef& tile, const GameStat& stat) {
    tile->kill(true);
    const double half = tile->size.h / 2, side = std::min({256., tile->size.w - 20, half - titleHeight});
    addPart(tile, centred(inRows(tile, {titleHeight, side}, 5)[1], side),
            {.bgImage = stat.icon, .imageColor = {1, 1, 1, 0.65}});
    addTitle(tile, tr(stat.title));
    tile->setActive(Ranking::PlayerGameStats.has_value(), true);
    if (!Ranking::PlayerGameStats) return void(MVMenu::displayLoadingMark(tile));
    static const RankingGameStat none;
    const auto found = Ranking::PlayerGameStats->find(stat.id);
    const RankingGameStat& value = found == Ranking::PlayerGameStats->end() ? none : found->second;
    const auto [upper, season, week] = inRows({tile, gap, gap}, {half, REST, 30});
    MVMenu::spawnLabel(tile, season, GetShortenedValue(value.seasonal.value_or(0)) + "\n" + tr("MATCHMAKETHISSEASON"),
                       {.font = FONTS::BIG, .maxscale = MVMenu::headingScale(0.6), .shadow = 2});
    MVMenu::spawnLabel(tile, week, GetShortenedValue(value.weekly.value_or(0)) + " " + tr("MATCHMAKEPASTWEEK"),
                       {.font = FONTS::LMEDIUM, .maxscale = 0.75});
}

// Shows an element's content now and whenever it has changed.
void showCurrent(const ElementRef& element, Change& change, Callback<void()> show) {
    show();
    change.listen(element, show);
}

void ShowUserStats(const ElementRef& side) {
    const auto [upper, lower, smudge] = inRows({side, gap, gap}, {0.4 * (side->size.h - 20), REST, 0}, gap);
    const auto [left, right] = inColumns(upper, {0.65 * REST, 0.35 * REST}, gap);
    auto card = addTile(side, left, true);
    card->addMouseUpHandler(ShowUserTrends);
    showCurrent(card, TrendsChanged, [card] { ShowUserEloStats(card); });
    auto mods = addTile(side, right, false);
    showCurrent(mods, TrendsChanged, [mods] { ShowUserModStats(mods); });

    const std::vector<Area> places = inColumns(lower, std::size(gameStats), gap);
    for (size_t i = 0; const GameStat& stat : gameStats) {
        auto tile = addTile(side, places[i++], true);
        tile->addMouseUpHandler([&stat] { ShowGameStatToplist(stat.id, tr(stat.listTitle)); });
        showCurrent(tile, GameStatsChanged, [tile, &stat] { ShowUserGameStat(tile, stat); });
    }
}
}

void Ranking::showMain() {
    const ElementRef& section = MVMenu::CurrentSection;
    section->kill(true);
    const double w = section->size.w;
    const auto [own, best] = MVMenu::addPanels(section, {REST, math::clamp(400, w / 5, w * 2 / 5) + 10});
    MVMenu::addBottomBloodSmudge(own, 1);
    showGlobalToplist(best);
    ShowUserStats(own);
    refreshPlayerData();
}
