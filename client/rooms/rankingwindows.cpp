#include "client/base/outside.h"
#include "client/home/home.h"
#include "client/menu/place.h"
#include "client/rooms/internal.h"
#include "engine/draw.h"
#include "engine/network.h"

// Windows over the ranking: how the player's rating went, and who is the best at one thing.

using namespace RankingInternal;

namespace {

// ---- The rating

std::vector<Point> pointsOf(const RankingTrends& trends, const UIElementSize& area) {
    const double range = trends.topElo - trends.minElo, step = area.w / double(trends.entries.size() - 1);
    std::vector<Point> points;
    for (const RankingTrendEntry& entry : trends.entries)
        points.emplace_back(double(points.size()) * step,
                            range > 0 ? (trends.topElo - entry.elo) / range * area.h : area.h / 2);
    return points;
}

void drawChart(const UIElement& area, const std::vector<Point>& points) {
    const auto [x, y] = area.pos;
    set_color(1, 1, 1, 0.4);
    draw_line(x, y, x, y + area.size.h, 1);
    draw_line(x, y + area.size.h, x + area.size.w, y + area.size.h, 1);
    set_color(1, 1, 1, 0.6);
    for (size_t i = 1; i < points.size(); ++i)
        draw_line(x + points[i - 1].x, y + points[i - 1].y, x + points[i].x, y + points[i].y, 2);
}

void addPoint(const ElementRef& area, const Point& at, double elo) {
    constexpr double side = 24, inset = 8;
    auto target = area->addChild({.size = {side, side},
                                  .bgColor = {0, 0, 0, 0.01},
                                  .hoverColor = MV_MENU_DEFAULT_DARKEST_COLOR,
                                  .shapeType = ROUNDED,
                                  .rounded = side / 2,
                                  .interactive = true});
    placeFrom(*target, at.x - side / 2, at.y - side / 2);
    target->addChild(
        {.shift = {inset, inset}, .bgColor = UICOLORWHITE, .shapeType = ROUNDED, .rounded = side / 2 - inset});
    MVMenu::displayPopup(target, num(elo) + " " + tr("WORDELO"), {.side = POPUP_ABOVE});
}

void ShowTrends(const ElementRef& view, const RankingTrends& trends) {
    constexpr size_t fewest = 4;
    if (trends.entries.size() < fewest)
        return view->addChild({.shift = {20, 20}})->addAdaptedText(tr("MATCHMAKEMOREGAMESREQUIREDFORTRENDS"));
    const auto [scale, chart, right] = inColumns(view, {60, REST, 10}, 10);
    const auto [above, curve, games] = inRows(chart, {5, REST, 25}, 5);
    const auto [highest, unit, lowest] = inRows({scale.x, curve.y, scale.w, curve.h}, {20, REST, 20});
    const ElementRef area = addPart(view, curve);
    const std::vector<Point> points = pointsOf(trends, area->size);
    area->addCustomDisplay([a = area.get(), points] { drawChart(*a, points); });
    for (size_t i = 0; i < points.size(); ++i) addPoint(area, points[i], trends.entries[i].elo);

    const AdaptedTextOptions legend{.font = FONTS::LMEDIUM, .align = RIGHTMID, .maxscale = 0.7};
    MVMenu::spawnLabel(view, highest, num(trends.topElo), legend);
    MVMenu::spawnLabel(view, unit, tr("WORDELO"), legend);
    MVMenu::spawnLabel(view, lowest, num(trends.minElo), legend);
    MVMenu::spawnLabel(view, games,
                       tr("RANKINGTRENDSLEGENDLASTGAMES1") + " " + num(trends.entries.size()) + " " +
                           tr("RANKINGTRENDSLEGENDLASTGAMES2"),
                       {.font = FONTS::LMEDIUM, .maxscale = 0.7});
}

// ---- The best at one thing

void showColumn(const ElementRef& column, std::string_view title,
                const std::vector<RankingGameStatToplistEntry>& rows) {
    const auto fill = [rows](const ElementRef& row, size_t i) {
        const RankingGameStatToplistEntry& entry = rows[i];
        auto box =
            row->addChild({.shift = {5, 2}, .bgColor = MV_MENU_DEFAULT_BG_COLOR, .shapeType = ROUNDED, .rounded = 6});
        const auto [rank, name, result, margin] = inColumns(box, {40, REST, 0.35 * box->size.w - 10, 0}, 10);
        MVMenu::spawnLabel(box, rank, "#" + num(entry.rank), {.align = RIGHTMID, .maxscale = 0.8});
        MVMenu::spawnLabel(box, name, entry.user, {.align = LEFTMID, .maxscale = 0.8});
        MVMenu::spawnLabel(box, result, GetShortenedValue(entry.result), {.align = RIGHTMID, .maxscale = 0.8});
    };
    MVMenu::showList(column, {.title = std::string(title),
                              .count = rows.size(),
                              .rowHeight = 40,
                              .fill = fill,
                              .clickable = false,
                              .firstBarSize = 60,
                              .secondBarSize = 40,
                              .smudge = 0});
}
}

// Below the user bar, or over it where nothing of a list would be left.
double RankingInternal::windowHeight() {
    return std::max(WIN_H - 2 * (MVMenu::UserBar->size.h + 20), std::min(WIN_H - 20, 320.));
}

void RankingInternal::ShowUserTrends() {
    if (!Ranking::PlayerTrends) return;
    constexpr double lowest = 500;
    const MenuWindow window = MVMenu::spawnWindow(
        {std::min(std::max(0.65 * WIN_W, 800.), 0.8 * WIN_W), std::min(std::max(WIN_H / 2, lowest), windowHeight())},
        tr("MATCHMAKERANKINGTRENDS"), false);
    ShowTrends(window.view->addChild({.shift = {10, 10}}), *Ranking::PlayerTrends);
}

void RankingInternal::ShowGameStatToplist(std::string_view stat, std::string_view title) {
    const MenuWindow window =
        MVMenu::spawnWindow({std::max(WIN_W / 2, std::min(0.8 * WIN_W, 600.)), windowHeight()}, title, false);
    auto body = window.view->addChild({.shift = {10, 10}});
    const auto showError = [body](const std::string& reason) {
        body->addAdaptedText(tr("RANKINGTOPLISTERROR") + (reason.empty() ? "" : "\n" + reason));
    };
    const auto show = [body, showError](const std::string& reply) {
        const RankingGameStatToplist list = ParseGameStatsToplist(reply);
        if (list.weekly.empty()) return showError("");
        const auto [left, right] = inColumns(body, {REST, REST}, 10);
        const auto add = [&](const Area& place, std::string_view title, const auto& rows) {
            showColumn(
                addPart(body, place, {.bgColor = MV_MENU_DEFAULT_DARKER_COLOR, .shapeType = ROUNDED, .rounded = 10}),
                title, rows);
        };
        add(left, tr("RANKINGPASTWEEK"), list.weekly);
        add(right, tr("RANKINGTHISSEASON"), list.seasonal);
    };
    Request::send(
        {.call = [id = std::string(stat)] { download_server_info("ranking_gamestats_toplist" + param("stat", id)); },
         .name = "ranking_gamestats_" + std::string(stat),
         .during = MVMenu::displayLoadingMark(body, tr("NETWORKLOADING")),
         .success = show,
         .failure = showError});
}
