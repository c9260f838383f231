#include "client/base/helpers.h"
#include "client/scripts/internal.h"
#include "client/scripts/rounded.h"
#include "client/ui/stage.h"
#include "engine/console.h"
#include "engine/draw.h"
#include "engine/hooks.h"
#include "engine/rooms.h"
#include "engine/text.h"
#include "engine/window.h"
#include "engine/world.h"
#include <memory>

// For those who watch a room: the bets, how the fight stands, and the belt of everybody in the queue.

namespace {

constexpr const char* set = "b_c_hud";

struct Belt {
    int from; // Qi
    Color color;
    const char* name = "";
};
constexpr Belt ranks[] = {{50000, UICOLORBLACK, "G"}, {20000, UICOLORBLACK, "C"}, {15000, UICOLORBLACK, "M"},
                          {10000, UICOLORBLACK, "T"}, {9000, UICOLORBLACK, "9"},  {8000, UICOLORBLACK, "8"},
                          {7000, UICOLORBLACK, "7"},  {6000, UICOLORBLACK, "6"},  {5000, UICOLORBLACK, "5"},
                          {4000, UICOLORBLACK, "4"},  {3000, UICOLORBLACK, "3"},  {2000, UICOLORBLACK, "2"},
                          {1000, UICOLORBLACK, "1"},  {500, {0.4, 0.15, 0}},      {200, {0, 0, 1}},
                          {100, {0, 1, 0}},           {50, {1, 0.75, 0}},         {20, {1, 1, 0}},
                          {0, {0.9, 0.9, 0.9}}};
constexpr Belt unknown{0, {0.8, 0.8, 0.8}, "!"};

Belt get_belt(const std::optional<QueuePlayerInfo>& player) {
    const auto belt =
        std::ranges::find_if(ranks, [&](const Belt& b) { return player && player->games_played >= b.from; });
    return belt == std::end(ranks) ? unknown : *belt;
}

class FightHud {
    std::string winning, margin, turnFrames, mod;
    const double width = get_window_size().width;

    void drawBets() const {
        const auto betsOn = [](int player) {
            const BetInfo bets = get_bet_info(player);
            return "Bet: " + num(bets.qc) + " QC by " + num(bets.num) + " players";
        };
        constexpr double margin = 300, line = 17;
        const std::string right = betsOn(0), left = betsOn(1);
        const double needed = 2 * margin + shownWidth(left, FONTS::SMALL) + shownWidth(right, FONTS::SMALL);
        setColor(UICOLORBLACK);
        draw_right_text(right, margin, needed < width ? 5 : 5 + line, FONTS::SMALL); // narrow windows: below the other
        draw_text(left, margin, 5, FONTS::SMALL);
    }

    void drawStats(size_t players) const {
        set_color(0.15, 0.15, 0.15, 0.8);
        draw_rounded_quad(5, 155, 235, 162, 10);
        set_color(0.15, 0.15, 0.15, 0.85);
        draw_rounded_quad(5, 155, 235, 30, 10);
        const std::string rows[] = {"Winning: " + winning, "Winning by: " + margin, "Turnframes: " + turnFrames,
                                    "Mod: " + mod, "Players: " + num(players)};
        constexpr double top = 192, apart = 25;
        set_color(0.85, 0.85, 0.85, 0.65);
        for (size_t row = 0; row < std::size(rows); ++row) draw_rounded_quad(10, top + apart * row, 225, 18, 9);
        set_color(0.8, 0.8, 0.8, 1);
        draw_text("Stats", 15, 157, FONTS::MEDIUM);
        setColor(UICOLORBLACK);
        for (size_t row = 0; row < std::size(rows); ++row)
            draw_text(asSeen(rows[row]), 15, top + apart * row, FONTS::SMALL);
    }

    // Left of the names in the room's list, each beside its own.
    void drawBelt(const std::string& name, int place) const {
        constexpr double apart = 25; // the list's rows
        const Belt belt = get_belt(get_bout_info(place));
        const double length = shownWidth(name, FONTS::SMALL), x = width - length - 56, y = 146 + apart * place;
        setColor(UICOLORBLACK);
        draw_quad(x - 1, y - 1, 16, 16);
        setColor(belt.color);
        draw_quad(x, y, 14, 14);
        setColor(UICOLORWHITE, 0.3);
        draw_quad(x, y, 14, 7);
        setColor(UICOLORWHITE);
        draw_text(asSeen(belt.name), width - (length + 49 + shownWidth(belt.name, FONTS::SMALL) / 2), y - 2,
                  FONTS::SMALL);
    }

public:
    void refresh() {
        const auto tori = get_player_info(0), uke = get_player_info(1);
        const double ahead = tori && uke ? tori->score - uke->score : 0;
        winning = ahead > 0 ? tori->name : ahead < 0 ? uke->name : "tie";
        margin = num(math::round(std::abs(ahead)));
        turnFrames = num(get_world_state().match_turn_frame);
        mod = get_game_rules().mod;
    }
    void draw() const {
        const std::vector<std::string> queue = get_bouts();
        drawBets();
        drawStats(queue.size());
        for (int place = 0; place < int(queue.size()); ++place) drawBelt(queue[place], place);
    }
};
}

void ShelfScripts::belts() {
    const auto hud = std::make_shared<FightHud>();
    hud->refresh();
    Stage::hear("enter_frame", set, [hud] { hud->refresh(); });
    for (const char* event : {"new_mp_game", "new_game", "end_game", "match_begin"})
        Stage::hear(event, set, [hud] {
            hud->refresh();
            speedgraph_reset();
        });
    Stage::hear("draw2d", set, [hud] { hud->draw(); });
    const std::string line = "^07" + std::string(22, '-');
    echo(line);
    echo("^07Fight HUD, by the makers of Morvanta");
    echo("^07custom hud with special stats.");
    echo(line);
}
