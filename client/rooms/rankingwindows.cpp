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
    constexpr double left = 70, top = 10, right = 20, bottom = 30, legend = 20;
    if (trends.entries.size() < fewest)
        return view->addChild({.shift = {20, 20}})->addAdaptedText(tr("MATCHMAKEMOREGAMESREQUIREDFORTRENDS"));
    const UIElementSize size(view->size.w - left - right, view->size.h - top - bottom);
    auto area = view->addChild({.pos = {left, top}, .size = size});
    const std::vector<Point> points = pointsOf(trends, size);
    area->addCustomDisplay([a = area.get(), points] { drawChart(*a, points); });
    for (size_t i = 0; i < points.size(); ++i) addPoint(area, points[i], trends.entries[i].elo);

    const auto addLegend = [&](double y, const std::string& text) {
        MVMenu::spawnLabel(view, {0, top + y, left - 10, legend}, text,
                           {.font = FONTS::LMEDIUM, .align = RIGHTMID, .maxscale = 0.7});
    };
    addLegend(0, num(trends.topElo));
    addLegend((size.h - legend) / 2, tr("WORDELO"));
    addLegend(size.h - legend, num(trends.minElo));
    MVMenu::spawnLabel(view, {left, top + size.h + 5, size.w, bottom - 5},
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

void RankingInternal::ShowUserTrends() {
    if (!Ranking::PlayerTrends) return;
    const double lowest = 500, highest = WIN_H - 2 * MVMenu::UserBar->size.h - 40;
    const MenuWindow window = MVMenu::spawnWindow(
        {std::min(std::max(0.65 * WIN_W, 800.), 0.8 * WIN_W), std::min(std::max(WIN_H / 2, lowest), highest)},
        tr("MATCHMAKERANKINGTRENDS"), false);
    ShowTrends(window.view->addChild({.shift = {10, 10}}), *Ranking::PlayerTrends);
}

void RankingInternal::ShowGameStatToplist(std::string_view stat, std::string_view title) {
    const double margin = MVMenu::UserBar->size.h + 20;
    const MenuWindow window = MVMenu::spawnWindow({WIN_W / 2, WIN_H - 2 * margin}, title, false);
    auto body = window.view->addChild({.shift = {10, 10}});
    const auto showError = [body](const std::string& reason) {
        body->addAdaptedText(tr("RANKINGTOPLISTERROR") + (reason.empty() ? "" : "\n" + reason));
    };
    const auto show = [body, showError](const std::string& reply) {
        const RankingGameStatToplist list = ParseGameStatsToplist(reply);
        if (list.weekly.empty()) return showError("");
        const double w = body->size.w / 2 - 5;
        const auto add = [&](double x, std::string_view title, const auto& rows) {
            showColumn(body->addChild({.pos = {x, 0},
                                       .size = {w, body->size.h},
                                       .bgColor = MV_MENU_DEFAULT_DARKER_COLOR,
                                       .shapeType = ROUNDED,
                                       .rounded = 10}),
                       title, rows);
        };
        add(0, tr("RANKINGPASTWEEK"), list.weekly);
        add(w + 10, tr("RANKINGTHISSEASON"), list.seasonal);
    };
    Request::send(
        {.call = [id = std::string(stat)] { download_server_info("ranking_gamestats_toplist" + param("stat", id)); },
         .name = "ranking_gamestats_" + std::string(stat),
         .during = MVMenu::displayLoadingMark(body, tr("NETWORKLOADING")),
         .success = show,
         .failure = showError});
}
