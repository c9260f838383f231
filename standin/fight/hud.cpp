#include "client/base/text.h"
#include "engine/draw.h"
#include "engine/options.h"
#include "engine/platform.h"
#include "engine/text.h"
#include "standin/fight/fighters.h"
#include "standin/fight/match.h"
#include "standin/fight/referee.h"
#include "standin/journal.h"
#include "standin/talk/console.h"
#include "standin/talk/panel.h"
#include "standin/talk/words.h"
#include "standin/window.h"
#include <algorithm>
#include <cmath>

using panel::use;

// As the camera sees them at first: tori on the left, uke on the right, the clock between them.

namespace {

constexpr double margin = 20;
// As the world's shader has it for texts: light ones by night.
Color ink(double alpha = 1) {
    Color color = get_color_rgba(COLORS::TEXT);
    color.a = alpha;
    return color;
}
Color ofFighter(int player) { // as they are dressed
    if (player == 0) return ink();
    return ink().g > 0.5 ? Color{0.56, 0.74, 1, 1} : Color{0.16, 0.34, 0.62, 1};
}

constexpr int bigNumbers = 0; // of FONTS, in every language

void drawSide(int player, bool score, bool name) {
    if (player >= static_cast<int>(fighters::all.size())) return;
    const Fighter& fighter = fighters::all[player];
    const auto write = [&](std::string_view text, double y, int font, const Color& color) {
        const double right = layoutWidth() - margin - inUnits(window.safeRight);
        const double x = player == 1 ? right - get_string_length(text, font) : margin + inUnits(window.safeLeft);
        panel::writeOutlined(text, x, y, font, color);
    };
    const double top = inUnits(window.safeTop) + 8;
    if (score) write(num(std::ceil(fighter.score)), top, bigNumbers, ink());
    if (name) write(localize_rtl(fighter.name), top + (score ? 52 : 0), FONTS::MEDIUM, ofFighter(player));
}

// Of the running turn's frames, or of the seconds that a room leaves for planning one.
double shareOfTurn() {
    const WorldState& world = match::world;
    const double frames = 1 - double(world.turn_frame) / std::max(1, world.match_turn_frame),
                 seconds = double(world.turn_timeout) / std::max(1, world.reaction_time);
    return std::clamp(std::min(frames, seconds), 0., 1.);
}

// The frames that are left of the match, and around them what is left of the turn.
void drawClock() {
    const WorldState& world = match::world;
    const double x = layoutWidth() / 2, y = inUnits(window.safeTop) + 54.;
    const int left = std::max(0, world.game_frame - world.match_frame);
    use(panel::against(ink(), 0.6));
    draw_disk(x, y, 0, 44, 60, 1, 0, 360, 0);
    use(ink(0.15));
    draw_disk(x, y, 36, 42, 60, 1, 0, 360, 0);
    const bool isUrgent = world.turn_timeout < std::min(6, world.reaction_time);
    use(isUrgent ? Color{0.85, 0.1, 0.1, 1} : ink());
    if (left) draw_disk(x, y, 36, 42, 60, 1, 180, -360 * shareOfTurn(), 0);
    use(ink());
    const std::string text = num(left);
    draw_text(text, x - get_string_length(text, FONTS::MEDIUM) / 2, y - 15, FONTS::MEDIUM);
}

std::string nameOf(int player) {
    return player >= 0 && player < static_cast<int>(fighters::all.size()) ? fighters::all[player].name : "";
}

// On the floor, where it hides nobody, over the line that says how to go on. On a touch screen the chat is there.
void drawResult() {
    if (!referee::verdict.isFinal()) return;
    const int winner = match::world.winner;
    const std::string won = nameOf(winner), out = nameOf(referee::verdict.out);
    const std::string text = localize_rtl(won.empty() ? spoken("Draw") : won + " " + spoken("wins"));
    const int font = FONTS::BIG ? FONTS::BIG + 10 : FONTS::BIG; // twice as large where it is a small one
    const double x = (layoutWidth() - get_string_length(text, font)) / 2;
    const double bar = match::world.replay_mode ? 90 : 0; // of the replay
    const double y = is_mobile() ? inUnits(window.safeTop) + 105 : panel::hintTop(out.empty() ? 0 : 1) - 60 - bar;
    if (!out.empty()) panel::drawHints({{"", out + " " + spoken("is disqualified")}}, 1);
    panel::writeOutlined(text, x, y, font, won.empty() ? ink() : ofFighter(winner % 2));
}
}

void match::draw() {
    if (!get_option("hud") || console::mainMenuIsOpen()) return;
    const bool score = get_option("score"), name = get_option("name");
    for (const int player : {0, 1}) drawSide(player, score, name);
    if (get_option("timer")) drawClock();
    if (score) drawResult();
}
