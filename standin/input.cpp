#include "standin/input.h"
#include "engine/game.h"
#include "engine/hooks.h"
#include "engine/keyboard.h"
#include "engine/options.h"
#include "engine/platform.h"
#include "standin/fight/course.h"
#include "standin/fight/fighters.h"
#include "standin/fight/match.h"
#include "standin/folder.h"
#include "standin/journal.h"
#include "standin/picture/gpu.h"
#include "standin/picture/scene.h"
#include "standin/talk/console.h"
#include <map>

namespace {

enum Button { PRIMARY = 1, SECONDARY = 3, WHEEL_UP = 4, WHEEL_DOWN = 5 };
constexpr int ALL_STATES = 1; // of the option that tells what a click does to a joint

struct Key {
    int scancode = 0;
    bool down = false;
    bool kept = false; // by the client, since it was pressed
    input::Modifiers with = {};
};
std::map<int, Key> keys; // by code, as they were last used
bool dragging = false;   // the camera
int type = -1;           // as it was last used

void select(const scene::Picked& under) {
    match::select(under.player, under.joint, under.body);
    if (!input::byTouch()) return;
    // The client refuses a joint that it shows something for, yet asks at the press that follows what was touched.
    const bool isSelected = under.player == match::world.selected_player;
    match::world.selected_joint = isSelected ? under.joint : -1;
    match::world.selected_body = isSelected ? under.body : -1;
}

// A pointer may lie still while the fighters or the view move under it. Only a hand's move selects another fighter.
void lookAgain() {
    static scene::Picked before;
    if (!gpu::screen || dragging || input::byTouch()) return;
    scene::Picked under = scene::pick(input::x, input::y);
    if (under.player != match::world.selected_player) under = {};
    if (under != before) select(before = under);
}

int nextState(int state, bool back, int choice) {
    using namespace JOINT_STATE;
    switch (choice) {
    case ALL_STATES:
        return back ? (state + 2) % 4 + 1 : state % 4 + 1;
    case 2:
        return state == HOLD ? RELAX : HOLD;
    default:
        return state == FORWARD ? BACK : FORWARD;
    }
}
// Changes a joint's state or a hand's grip; false where there is neither.
bool change(const scene::Picked& under, bool back, int choice) {
    if (!players_accept_input() || under.player < 0 || under.player != match::world.selected_player) return false;
    Fighter& fighter = fighters::all[under.player];
    if (under.joint >= 0 && under.joint == match::world.selected_joint) {
        // On a phone the client sets the joint that a finger touches.
        int& state = fighter.joints[under.joint].state;
        if (!is_mobile() || !input::byTouch()) state = nextState(state, back, choice);
        return true;
    }
    const int hand = under.body - BODYPARTS::R_HAND;
    if (hand < 0 || hand > 1 || under.body != match::world.selected_body) return false;
    fighter.grips[hand] = !fighter.grips[hand];
    return true;
}

void press(int button) {
    const scene::Picked under = button == PRIMARY ? scene::pick(input::x, input::y) : scene::Picked();
    if (button == PRIMARY && !change(under, get_shift_key_state(), get_option("mousebuttons"))) {
        dragging = input::byTouch();
        if (under.player < 0 && get_option("backgroundclick")) journal::unnoted([] { select_player(-1, true); });
    }
    if (button == SECONDARY) dragging = true;
}

void keyAction(int code, const input::Modifiers& with) {
    if (code == KEYS::ESCAPE)
        console::toggleMainMenu();
    else if (!console::keyAction(code, with))
        match::keyAction(code, with);
}

// What the player drops on the window is played or loaded, from a copy: the game reads only its own folder.
void open(const std::filesystem::path& file) {
    const bool isReplay = file.extension() == ".rpl", isMod = file.extension() == ".mvm";
    const auto content = folder::contentOf(file);
    if (!content || (!isReplay && !isMod)) return log_line("can't open " + file.string());
    const std::string copy = "downloads/" + file.filename().string();
    folder::write((isReplay ? "replay/" : "data/mod/") + copy, *content);
    if (isReplay)
        open_replay(copy);
    else
        console::run("loadmod " + copy); // which asks the room that he is in
}

// A and D turn the camera, W and S move it nearer and away or, with Shift, up and down.
void steerCamera() {
    const auto pressed = [](int code) { return keys[code].down && !keys[code].kept; };
    const int right = pressed('d') - pressed('a'), forth = pressed('w') - pressed('s');
    const bool raise = get_shift_key_state();
    if (right || forth) scene::steerCamera(right, raise ? 0 : forth, raise ? forth : 0);
}
}

void input::move(double toX, double toY) {
    const double dx = toX - x, dy = toY - y;
    x = toX;
    y = toY;
    if (dialog::isOpen()) return;
    call_hook("mouse_move", x, y);
    if (dragging)
        scene::dragCamera(dx, dy);
    else if (!byTouch())
        select(scene::pick(x, y));
}

void input::button(int button, bool down) {
    if (!down) dragging = false;
    if (dialog::takesButton(button, down)) return;
    const bool isTouch = down && byTouch();
    const int player = match::world.selected_player;
    if (isTouch) select(scene::pick(x, y));
    taken = call_hook(down ? "mouse_button_down" : "mouse_button_up", button, x, y) != 0;
    if (isTouch && taken) { // it was meant for what lies over the fighters
        select({});
        match::selectPlayer(player);
    }
    if (down && !taken && !(button == PRIMARY && console::click(x, y))) press(button);
}

void input::wheel(int steps) {
    if (steps == 0 || dialog::isOpen()) return;
    taken = call_hook("mouse_button_down", steps > 0 ? WHEEL_UP : WHEEL_DOWN, x, steps) != 0;
    if (taken) return;
    if (!get_option("scrollcontrols") || !change(scene::pick(x, y), steps < 0, ALL_STATES)) scene::zoomCamera(steps);
}

void input::key(int code, int scancode, bool down) {
    Key& key = keys[code];
    const bool wasDown = std::exchange(key.down, down);
    if (down && !wasDown)
        key = {scancode, true, false, {get_keyboard_ctrl() > 0, get_keyboard_alt() > 0, get_shift_key_state() > 0}};
    taken = console::takesKey(code, down) || call_hook(down ? "key_down" : "key_up", code, scancode) != 0;
    key.kept = key.kept || taken;
    if (wasDown && !down && !key.kept) keyAction(code, key.with);
}
bool input::held(int code) {
    const auto key = keys.find(code);
    return key != keys.end() && key->second.down;
}

void input::hold() {
    if (dialog::isOpen()) return;
    for (const auto& [code, key] : keys)
        if (key.down && !key.kept) call_hook("key_hold", code, key.scancode);
    steerCamera();
    lookAgain();
}

void input::text(std::string_view text) {
    if (!console::takesText(text) && textEnabled) call_hook_text("text_input", text);
}

void input::dropFile(std::string_view path) {
    if (!dialog::isOpen() && !call_hook_text("dropfile", path)) open(path);
}

void input::use(int used) {
    const int before = byTouch() ? INPUT_TYPE::TOUCH : INPUT_TYPE::MOUSE;
    type = used;
    if (used != before) call_hook("input_type_change", used);
}
bool input::byTouch() { return type < 0 ? is_mobile() || launch.touch : type == INPUT_TYPE::TOUCH; }

void input::gesture(double dx, double dy, double pinch) {
    if (dialog::isOpen() || call_hook("touch_fingermotion_ignore")) return;
    if (dx || dy) scene::dragCamera(dx, dy);
    if (pinch) scene::zoomCamera(pinch * 20);
}
void input::letGo() {
    const int player = match::world.selected_player;
    match::selectPlayer(-1);
    match::selectPlayer(player);
    button(PRIMARY, false);
}
void input::threeFingerTap() {
    if (!dialog::isOpen() && !call_hook("touch_toggle_hud")) set_option("hud", !get_option("hud"));
}
