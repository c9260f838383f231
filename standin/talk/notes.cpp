#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/console.h"
#include "engine/draw.h"
#include "engine/game.h"
#include "engine/options.h"
#include "engine/sound.h"
#include "engine/text.h"
#include "standin/fight/appearance.h"
#include "standin/fight/fighters.h"
#include "standin/fight/match.h"
#include "standin/journal.h"
#include "standin/service/account.h"
#include "standin/talk/chat.h"
#include "standin/talk/crowd.h"
#include "standin/talk/panel.h"
#include "standin/talk/words.h"
#include <algorithm>

namespace {

std::string hint; // in place of the usual one
std::string emoted;
double emotedAt = -100;
constexpr double emoteLasts = 5;

// In a room he may be uke.
size_t ownFighter() {
    const auto own = std::ranges::find_if(
        fighters::all, [](const Fighter& fighter) { return sameName(fighter.name, account::known.nick); });
    return own == fighters::all.end() ? 0 : size_t(own - fighters::all.begin());
}

// A joint's state as it is drawn on the fighters, in the player's own colours.
template <int state>
void drawState(double x, double y, double radius) {
    const JointColors& own = looks::all[ownFighter()].joints[0];
    const auto draw = [&](int color, double size, double from, double sweep) {
        panel::use(get_color_rgba(color));
        draw_disk(x, y, 0, radius * size, 0, 1, from, sweep, 0);
    };
    if (state != JOINT_STATE::HOLD) draw(own.relax ? own.relax : COLORS::RELAX, 0.72, 0, 360);
    if (state == JOINT_STATE::RELAX) return;
    const bool isWhole = state == JOINT_STATE::HOLD;
    draw(own.force ? own.force : COLORS::HOLD, 1, state == JOINT_STATE::FORWARD ? 40 : 220, isWhole ? 360 : 180);
}

// What the player can do now.
void drawHint() {
    const WorldState& world = match::world;
    const std::string pause = spoken(world.game_paused ? "go on" : "pause"), anew = spoken("a new fight");
    if (!get_option("hint")) return;
    if (!hint.empty())
        panel::drawHints({{"", hint}});
    else if (world.replay_mode)
        panel::drawHints(
            {{"R", spoken("again")}, {"P", pause}, {"E", spoken("fight on from here")}, {spoken("SPACE"), anew}});
    else if (world.game_paused)
        panel::drawHints({{"P", pause}});
    else if (match::isOver() && !world.game_type)
        panel::drawHints({{spoken("SPACE"), anew}, {"R", spoken("watch it again")}, {"F", spoken("save the replay")}});
    else if (is_game_frozen() && (!world.game_type || players_accept_input())) {
        panel::drawHints({{"", "", drawState<JOINT_STATE::FORWARD>},
                          {"", spoken("contract or extend"), drawState<JOINT_STATE::BACK>},
                          {"", spoken("hold"), drawState<JOINT_STATE::HOLD>},
                          {"", spoken("relax"), drawState<JOINT_STATE::RELAX>}},
                         1);
        panel::drawHints({{"", spoken("Click joints to change them")}, {spoken("SPACE"), spoken("runs the turn")}});
    }
}
// Touch screens have no hints, but their players wait, too.
void drawWait() {
    const int ahead = crowd::fightsAhead();
    if (ahead && !match::world.game_paused) panel::drawHints({{"", spoken("Fights before yours") + ": " + num(ahead)}});
}
void drawEmote() {
    if (clock_real() > emotedAt + emoteLasts || !get_option("emote")) return;
    const Vector3Base head = get_body_screen_pos(0, BODYPARTS::HEAD);
    panel::writeOutlined(emoted, head.x - get_string_length(emoted, FONTS::LMEDIUM) / 2, head.y - 70, FONTS::LMEDIUM,
                         {0.05, 0.05, 0.05, 1});
}
}

void chat::emote(std::string_view text) {
    emoted = localize_rtl(text);
    emotedAt = clock_real();
    journal::unnoted([] { play_sound(SoundId::SND_SHOUT); });
}
void chat::drawNotes() {
    drawHint();
    drawWait();
    drawEmote();
}

void set_hint_override(std::string_view text) {
    journal::call("set_hint_override", text);
    hint = text;
}
