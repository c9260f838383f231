#include "client/menu/columns.h"
#include "client/menu/place.h"
#include "client/rooms/internal.h"
#include "client/tools/tools.h"

// The player's part in the ranked season, beside the best of all.

using namespace RankingInternal;

namespace {

constexpr double gap = 10;

ElementRef addTile(const ElementRef& side, const Rect& rect, bool isButton) {
    return side->addChild({.pos = {rect.x, rect.y},
                           .size = {rect.w, rect.h},
                           .bgColor = MV_MENU_BUTTON.normal,
                           .hoverColor = MV_MENU_BUTTON.hover,
                           .pressedColor = MV_MENU_BUTTON.pressed,
                           .inactiveColor = MV_MENU_BUTTON.normal,
                           .shapeType = ROUNDED,
                           .rounded = 10,
                           .interactive = isButton});
}
constexpr double titleHeight = 40;
void addTitle(const ElementRef& tile, std::string_view text) {
    MVMenu::spawnTitle(tile, {gap, 5, tile->size.w - 2 * gap, titleHeight - 5}, text, 0.5);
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
    const double side = std::min({view->size.w, view->size.h, 256.}), drawn = side * 1.3;
    const double middle = view->size.w / 2, top = (view->size.h - side) / 2;
    auto icon = view->addChild({.size = {drawn, drawn},
                                .bgImage = me.tier->image,
                                .imageColor = me.qualifying ? Color{0.2, 0.2, 0.2, 1} : UICOLORWHITE});
    placeFrom(*icon, middle - drawn / 2, top - (drawn - side) / 2);
    const double lineHeight = std::min(35., side / 3);
    const double y = top + side - 2 * lineHeight;
    view->addChild({.pos = {0, y}, .size = {view->size.w, lineHeight}, .uiShadowColor = MV_MENU_DEFAULT_DARKER_COLOR})
        ->addAdaptedText(nameOf(*me.tier), {.font = FONTS::BIG, .maxscale = MVMenu::headingScale(0.6), .shadow = 4});
    const std::string wins = winsToNextTier(me.elo.value_or(0), me.nextTierElo.value_or(0));
    if (wins.empty()) return;
    const double width = std::min(view->size.w, std::max(side * 0.8, 220.));
    auto box = view->addChild({.pos = {middle - width / 2, y + lineHeight},
                               .size = {width, lineHeight},
                               .bgColor = {0.55, 0.05, 0.05, 0.75},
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
    const double w = view->size.w, h = view->size.h;
    double y = 0;
    if (me.tier->showRank) {
        showRank(view->addChild({.size = {w, h / 3}}), me.rank);
        y = h / 3;
    }
    if (me.qualifying) {
        MVMenu::spawnLabel(view, {0, y, w, h - y}, tr("MATCHMAKEQUALIFICATIONINFO"), {.maxscale = 0.9});
        return;
    }
    const double eloHeight = y > 0 ? h / 3 : h / 2;
    const int games = me.wins + me.loses;
    std::string played = num(games) + " " + tr("MATCHMAKEFIGHTSTOTAL");
    if (games) played += "\n" + num(math::round(10000. * me.wins / games) / 100) + "% " + tr("MATCHMAKEWINRATE");
    MVMenu::spawnLabel(view, {0, y, w, eloHeight}, fixed(me.elo.value_or(0)) + " " + tr("MATCHMAKEELO"),
                       {.font = FONTS::BIG, .maxscale = MVMenu::headingScale(0.6)});
    MVMenu::spawnLabel(view, {0, y + eloHeight, w, h - y - eloHeight}, played, {.align = CENTER, .maxscale = 0.9});
}

void ShowUserEloStats(const ElementRef& card) {
    card->kill(true);
    card->setActive(Ranking::PlayerTrends.has_value(), true);
    addTitle(card, tr("MATCHMAKEGLOBALRANKING"));
    const PlayerInfoRanking me = standing();
    const double half = (card->size.w - 3 * gap) / 2, h = card->size.h - titleHeight - gap;
    showTier(card->addChild({.pos = {gap, titleHeight}, .size = {half, h}}), me);
    showRating(card->addChild({.pos = {half + 2 * gap, titleHeight}, .size = {half, h}}), me);
}

// ---- His mods

void ShowUserModStats(const ElementRef& tile) {
    constexpr size_t mostRows = 4;
    constexpr double highest = 55;
    tile->kill(true);
    addTitle(tile, tr("MATCHMAKERANKINGMODS"));
    auto area = tile->addChild({.pos = {0, titleHeight + 5}, .size = {tile->size.w, tile->size.h - titleHeight - 10}});
    if (!Ranking::PlayerModRanking) return void(MVMenu::displayLoadingMark(area));
    const auto mods =
        table::qsort(*Ranking::PlayerModRanking, {{&RankingPlayerModData::name}, {&RankingPlayerModData::rank}});
    const size_t count = std::min({mostRows, mods.size(), std::max(size_t(area->size.h / highest), size_t(1))});
    if (!count)
        return area->addChild({.shift = {10, 5}})->addAdaptedText(tr("MATCHMAKERANKEDMODSEMPTY"), {.maxscale = 0.9});
    const double height = std::min(area->size.h / double(count), highest);
    for (size_t i = 0; i < count; ++i) {
        const RankingPlayerModData& mod = mods[i];
        auto row = MVMenu::spawnButton(area, {7, double(i) * height + 2, area->size.w - 14, height - 4}, {},
                                       [mod] { ShowModRanking(mod); });
        const double w = row->size.w - 20, h = row->size.h / 2;
        MVMenu::spawnLabel(row, {10, 2, w, h - 2}, Mods::NameOf(mod.name), {.align = LEFTMID, .maxscale = 0.9});
        MVMenu::spawnLabel(row, {10, h, w, h - 2},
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
    const double w = tile->size.w, h = tile->size.h, side = std::min({256., w - 20, h / 2 - titleHeight});
    tile->addChild({.pos = {(w - side) / 2, titleHeight + 5},
                    .size = {side, side},
                    .bgImage = stat.icon,
                    .imageColor = {1, 1, 1, 0.65}});
    addTitle(tile, tr(stat.title));
    tile->setActive(Ranking::PlayerGameStats.has_value(), true);
    if (!Ranking::PlayerGameStats) return void(MVMenu::displayLoadingMark(tile));
    const auto found = Ranking::PlayerGameStats->find(stat.id);
    const RankingGameStat value = found == Ranking::PlayerGameStats->end() ? RankingGameStat() : found->second;
    MVMenu::spawnLabel(tile, {gap, h / 2 + 10, w - 2 * gap, h / 2 - 50},
                       GetShortenedValue(value.seasonal.value_or(0)) + "\n" + tr("MATCHMAKETHISSEASON"),
                       {.font = FONTS::BIG, .maxscale = MVMenu::headingScale(0.6), .shadow = 2});
    MVMenu::spawnLabel(tile, {gap, h - 40, w - 2 * gap, 30},
                       GetShortenedValue(value.weekly.value_or(0)) + " " + tr("MATCHMAKEPASTWEEK"),
                       {.font = FONTS::LMEDIUM, .maxscale = 0.75});
}

// Shows an element's content now and whenever it has changed.
void showCurrent(const ElementRef& element, Change& change, Callback<void()> show) {
    show();
    change.listen(element, show);
}

void ShowUserStats(const ElementRef& side) {
    const double w = side->size.w, h = side->size.h, cardWidth = 0.65 * (w - 30), cardHeight = 0.4 * (h - 20);
    auto card = addTile(side, {gap, gap, cardWidth, cardHeight}, true);
    card->addMouseUpHandler(ShowUserTrends);
    showCurrent(card, TrendsChanged, [card] { ShowUserEloStats(card); });
    auto mods = addTile(side, {cardWidth + 2 * gap, gap, w - cardWidth - 3 * gap, cardHeight}, false);
    showCurrent(mods, TrendsChanged, [mods] { ShowUserModStats(mods); });

    constexpr double count = std::size(gameStats);
    const double top = cardHeight + 2 * gap, width = (w - (count + 1) * gap) / count;
    double x = gap;
    for (const GameStat& stat : gameStats) {
        auto tile = addTile(side, {x, top, width, h - top - 20}, true);
        tile->addMouseUpHandler([&stat] { ShowGameStatToplist(stat.id, tr(stat.listTitle)); });
        showCurrent(tile, GameStatsChanged, [tile, &stat] { ShowUserGameStat(tile, stat); });
        x += width + gap;
    }
}
}

void Ranking::showMain() {
    const ElementRef& section = MVMenu::CurrentSection;
    section->kill(true);
    const double w = section->size.w, column = math::clamp(400, w / 5, w * 2 / 5) + 10;
    const ElementRef side = MVMenu::addColumn(section, 0, w - column);
    MVMenu::addBottomBloodSmudge(side, 1);
    showGlobalToplist(MVMenu::addColumn(section, w - column, w));
    ShowUserStats(side);
    refreshPlayerData();
}
