#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/console.h"
#include "engine/draw.h"
#include "engine/game.h"
#include "engine/options.h"
#include "engine/text.h"
#include "standin/fight/match.h"
#include "standin/journal.h"
#include "standin/talk/chat.h"
#include "standin/window.h"

namespace {

std::string hint; // in place of the usual one
std::string emoted;
double emotedAt = -100;
constexpr double emoteLasts = 5;

// What the player can do now.
std::string_view usualHint() {
    if (match::world.replay_mode) return "R starts the replay again, P pauses it, E lets you fight on from here";
    if (is_game_frozen()) return "Click joints to change them, then press SPACE to run the turn";
    return {};
}

void drawHint() {
    const std::string_view text = hint.empty() ? usualHint() : std::string_view(hint);
    if (!get_option("hint") || text.empty()) return;
    set_color(0.2, 0.2, 0.2, 0.9);
    draw_centered_text(text, layoutHeight() - inUnits(window.safeBottom) - 26, FONTS::SMALL);
}
void drawEmote() {
    if (clock_real() > emotedAt + emoteLasts || !get_option("emote")) return;
    const Vector3Base head = get_body_screen_pos(0, BODYPARTS::HEAD);
    set_color(0.05, 0.05, 0.05, 1);
    draw_text(emoted, head.x - get_string_length(emoted, FONTS::LMEDIUM) / 2, head.y - 70, FONTS::LMEDIUM);
}
}

void chat::emote(std::string_view text) {
    emoted = text;
    emotedAt = clock_real();
}
void chat::drawNotes() {
    drawHint();
    drawEmote();
}

void set_hint_override(std::string_view text) {
    journal::call("set_hint_override", text);
    hint = text;
}
