#include "client/scripts/lessons/lesson.h"
#include "client/menu/defines.h"
#include "client/ui/toolkit.h"
#include "engine/camera.h"
#include "engine/console.h"
#include "engine/game.h"
#include "engine/keyboard.h"
#include "engine/platform.h"
#include "engine/text.h"
#include "engine/world.h"

namespace {

constexpr double fading = 0.025, rising = 1.5, boxHeight = 90; // in each frame; pixels
constexpr const char* ownSets[] = {"tutorial", "keyboard", "mouselock", "conditions", "bodyparts"};
}

bool approach(double& value, double goal, double by) {
    by *= UIElement::frames;
    value = value < goal ? std::min(value + by, goal) : std::max(value - by, goal);
    return value == goal;
}

bool isAtFrame(int frame) {
    const WorldState world = get_world_state();
    return !world.replay_mode || world.match_frame >= std::min(frame, world.game_frame);
}

void draw_sheet(double alpha) {
    set_color(1, 1, 1, alpha);
    draw_quad(0, 0, WIN_W, WIN_H);
}

// ---- A run

Lesson::Lesson() { fitWindow(); }
void Lesson::fitWindow() {
    width = WIN_W;
    height = WIN_H;
    proceed = {width - 81, height - 76, 62, 62};
    next_tut = {width / 2 - 50, height / 2 + 30, 100, 20};
    quit = {width / 2 - 25, height / 2 + 65, 50, 20};
}

void Lesson::start_tutorial() {
    // It takes the touch buttons away, and waits for keys that a phone doesn't have.
    if (is_mobile()) return echo("This lesson needs a keyboard. Those in the menu under Practice don't.");
    Stage::take([self = shared_from_this()](const ElementRef& act) { self->run(act); });
}

void Lesson::run(const ElementRef& act) {
    if (MV_MENU_MAIN_ISOPEN) close_menu();
    act->atEnd([self = shared_from_this()] { self->end(); });
    for (const char* option : {"backgroundclick", "autosave", "hud", "hint", "tooltip"}) Stage::setOption(option, 0);
    prepare();
    listen("draw2d", "tutorial", [this] { play(); });
    listen("resolution_changed", "tutorial", [this] { fitWindow(); });
    listen("unload", "tutorial", Stage::quit);
    listen("mouse_button_down", "tutorial", [this](int, double x, double y) {
        isPressed = true;
        eachLiveButton([=](LessonButton& button) {
            if (button.holds(x, y)) button.state = BTN_DOWN;
        });
    });
    listen("mouse_button_up", "tutorial", [this](int, double x, double y) { mouse_up(x, y); });
    listen("mouse_move", "tutorial", [this](double x, double y) {
        eachLiveButton([=, this](LessonButton& button) { button.follow(x, y, isPressed); });
    });
}

void Lesson::end() {
    for (const char* set : ownSets) remove_hooks(set);
    restore();
    reset_camera(1);
}

Callback<bool()> Lesson::hasHeard(std::string_view event, Callback<bool(int)> isWanted, bool keeps) {
    return [=, this, heard = std::shared_ptr<bool>()]() mutable {
        if (heard) return *heard;
        heard = std::make_shared<bool>(false);
        listenForStep(event, [=](int what) {
            *heard |= isWanted(what);
            return keeps && what != KEYS::ESCAPE;
        });
        return false;
    };
}

void Lesson::command(const std::string& text) { runCmd(text, false, CMD_ECHO_FORCE_DISABLED); }

void Lesson::showTooltips(bool shown) {
    hand_joint_render = shown;
    if (!shown) return remove_hooks("bodyparts");
    listen("joint_select", "bodyparts", [this](int player, int joint) { tooltips.set_joint_tooltip(player, joint); });
    listen("body_select", "bodyparts", [this](int player, int body) { tooltips.set_hand_tooltip(player, body); });
}

// ---- The pointer

bool Lesson::isLive() const { return wait_for_continue && isReady && (!buttonAwaitsLines || change_init); }

template <class F>
void Lesson::eachLiveButton(F f) {
    if (isLive()) f(proceed);
    if (!tut_end()) return;
    f(next_tut);
    f(quit);
}

void Lesson::mouse_up(double x, double y) {
    isPressed = false;
    if (isLive() && proceed.holds(x, y)) {
        proceed.state = BTN_UP;
        wait_for_continue = false;
        ++completion;
    } else if (tut_end() && quit.holds(x, y)) {
        Stage::quit();
    } else if (tut_end() && next_tut.holds(x, y)) {
        Stage::leave();
        next();
    }
}

// ---- Steps

double Lesson::run_delay() const { return UIElement::clock - t0; }

void Lesson::begin() {
    hasBegun = true;
    change_init = isReady = isOver = false;
    wait_for_continue = steps[current].button;
    t0 = UIElement::clock;
    sheet = steps[current].scene == LessonStep::CLEARS;
    steps[current].begin();
}

// Whether the scene and the lines are there.
bool Lesson::message_transition() {
    const LessonStep& step = steps[current];
    const bool sinks = step.scene == LessonStep::BOX_SINKS;
    const bool isRead = step.lines.empty() || approach(trans_modifier, !sinks, fading);
    switch (step.scene) {
    case LessonStep::BOX_RISES:
        return approach(height_modifier, boxHeight, rising) && isRead;
    case LessonStep::BOX_SINKS:
        return approach(height_modifier, 0, rising) && isRead;
    case LessonStep::CLEARS:
        return approach(sheet, 0, step.pace) && isRead;
    case LessonStep::WHITENS:
        return approach(sheet, 1, step.pace) && isRead;
    default:
        return isRead;
    }
}

bool Lesson::isDone() {
    const LessonStep& step = steps[current];
    isReady = isReady || !step.until || step.until();
    if (!isReady || (step.scene != LessonStep::SAME && !step.until && !change_init)) return false;
    if (step.button) return !wait_for_continue;
    if (step.lasts) return run_delay() > step.lasts;
    if (step.stays) return change_init && UIElement::clock - t1 > step.stays;
    return step.until || change_init;
}

// The lines fade out, and the next step follows.
void Lesson::step_change() {
    if (!steps[current].keepsLines && !approach(trans_modifier, 0, fading)) return;
    ++current;
    hasBegun = false;
}

void Lesson::play() {
    tut_visuals();
    if (tut_end()) return drawEnd();
    if (!hasBegun) begin();
    const LessonStep& step = steps[current];
    step.during();
    if (!isOver && !change_init && message_transition()) {
        change_init = true;
        t1 = UIElement::clock;
    }
    if (!players_accept_input()) tooltips = {}; // the joint moves away from under the pointer
    if (hand_joint_render) tooltips.draw();
    drawLines();
    if (sheet > 0) draw_sheet(sheet);
    if (!isOver && isDone()) {
        isOver = true;
        remove_hooks("conditions");
        step.end();
    }
    if (isOver) step_change();
}

// ---- Drawing

// Within the box.
double Lesson::lineTop(size_t line) const {
    const double top = height - height_modifier;
    return top + (steps[current].lines.size() == 1 ? 40 : line ? 54 : 24);
}

void Lesson::drawLines() const {
    const auto& lines = steps[current].lines;
    set_color(0, 0, 0, trans_modifier);
    for (size_t i = 0; i < lines.size(); ++i) draw_centered_text(asSeen(lines[i]), lineTop(i), FONTS::MEDIUM);
}

void Lesson::tut_visuals() {
    const double top = height - height_modifier, right = width - 100;
    set_color(0.95, 0.95, 0.95, 0.9);
    draw_quad(100, top, right - 100, boxHeight);
    set_color(0, 0, 0, 1);
    draw_line(100, top, right, top, 1);
    for (const double x : {100., right}) draw_line(x, top, x, top + boxHeight, 1);

    // Red while it can be clicked, and green and blue go with it.
    const bool isAsked = !tut_end() && steps[current].button && isReady && (wait_for_continue || !buttonAwaitsLines);
    approach(redness, isAsked, 1 / 12.);
    approach(completion_change, completion, 0.02);
    const double x = proceed.x + proceed.w / 2, y = proceed.y + proceed.h / 2;
    set_color(0.6 + 0.12 * redness, 0.6 - 0.3 * redness, 0.6 - 0.3 * redness, 1);
    draw_disk(x, y, 0, 25, 100, 1, 180, 360, 0);
    set_color(0.16, 0.66, 0.86, 1);
    draw_disk(x, y, 25, 30, 100, 1, 180, -360 * completion_change / actions, 0);
    set_color(0, 0, 0, 0.2);
    draw_disk(x, y, 30, 31, 100, 1, 180, -360, 0);
    set_color(0, 0, 0, 0.8);
    draw_disk(x, y, 0, proceed.state == BTN_DOWN ? 13 : proceed.state == BTN_HOVER ? 16 : 14, 3, 1, -270, -360, 0);
}

void Lesson::drawEnd() {
    draw_sheet(1);
    approach(trans_modifier, 1, fading);
    set_color(0, 0, 0, trans_modifier);
    draw_centered_text("Do you want to play the next tutorial?", height / 2 - 20, FONTS::MEDIUM);
    select_color_links(next_tut.state, UICOLORBLACK, trans_modifier);
    draw_centered_text("Continue", next_tut.y, FONTS::MEDIUM);
    select_color_links(quit.state, UICOLORBLACK, trans_modifier);
    draw_centered_text("Quit", quit.y, FONTS::MEDIUM);
}
