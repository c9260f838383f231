#include "client/scripts/internal.h"
#include "client/scripts/lessons/lesson.h"
#include "engine/appearance.h"
#include "engine/console.h"
#include "engine/draw3d.h"
#include "engine/game.h"
#include "engine/platform.h"
#include "engine/world.h"
#include <cstdio>

// The second lesson: a jumping head kick, built again joint by joint.

namespace {

using Step = LessonStep;
using Lines = std::vector<std::string>;
using namespace JOINTS;
using namespace JOINT_STATE;

constexpr std::string_view spaceLock = " lerpk", fullLock = "zxc lerpk"; // the keys that they keep
constexpr const char* kick = "loadreplay system/tut_2-1.rpl";

struct Goal {
    int joint, state;
};

// Balls that grow and fade on the joints that a step is about. Under the pointer these have colours of their own.
class JointAlert {
    std::vector<std::pair<int, Vector3Base>> joints; // with their places
    JointColors colors;                              // that they get back: the last one's
    double body_alert_size = 0, body_alert_alpha = 0;

public:
    void start_joint_alert(const std::vector<Goal>& goals);
    void end_joint_alert();
    void render_joint_alert();
};

class BasicMoves final : public Lesson {
    void prepare() override;
    void restore() override;

    JointAlert alert;
    void lock_keyboard(std::string_view keys);
    void unlock_keyboard() { remove_hooks("keyboard"); }
    void lock_mouse();
    void unlock_mouse() { remove_hooks("mouselock"); }

    void setUp(const std::vector<Goal>& goals);
    Step joints(Lines lines, std::vector<Goal> goals, bool counts = true);
    Step key(Lines lines, char key, Callback<void()> action);
    Step runTurn(Lines lines, int frames) {
        return key(std::move(lines), ' ', [=] { run_frames(frames); });
    }
    void reloadKick();

public:
    BasicMoves();
};

// ---- Kinds of steps

Step message(Lines lines) { return {.lines = std::move(lines), .lasts = 5}; }
Step read(Lines lines) { return {.lines = std::move(lines), .button = true}; }

bool isOneOf(int joint, const std::vector<Goal>& goals) {
    return std::ranges::find(goals, joint, &Goal::joint) != goals.end();
}
bool isMet(const std::vector<Goal>& goals) {
    return std::ranges::all_of(goals, [](const Goal& g) { return get_joint_info(tori, g.joint).state == g.state; });
}
// What C does to all joints, for these alone.
void toggle(const std::vector<Goal>& goals) {
    const bool held =
        std::ranges::all_of(goals, [](const Goal& g) { return get_joint_info(tori, g.joint).state == HOLD; });
    for (const Goal& goal : goals) set_joint_state(tori, goal.joint, held ? RELAX : HOLD);
}

void BasicMoves::setUp(const std::vector<Goal>& goals) {
    alert.start_joint_alert(goals);
    lock_keyboard(spaceLock);
    unlock_mouse();
    listenForStep("key_up", [=](int key) {
        if (key == 'c') toggle(goals);
        return key == 'c' || ((key == 'z' || key == 'x') && !isOneOf(get_world_state().selected_joint, goals));
    });
    listenForStep("mouse_button_down", [=] {
        const WorldState world = get_world_state();
        return world.selected_body >= 0 || !isOneOf(world.selected_joint, goals);
    });
}

// Those joints alone can be changed, until they stand as wanted.
Step BasicMoves::joints(Lines lines, std::vector<Goal> goals, bool counts) {
    return {.lines = std::move(lines),
            .begin = [=, this] { setUp(goals); },
            .until = [=] { return isMet(goals); },
            .end =
                [=, this] {
                    alert.end_joint_alert();
                    completion += counts;
                    lock_keyboard(fullLock);
                    lock_mouse();
                }};
}

// Keys act when they are released, and this one does what the lesson wants instead.
Step BasicMoves::key(Lines lines, char wanted, Callback<void()> action) {
    return {.lines = std::move(lines),
            .begin = [this] { unlock_keyboard(); },
            .until = hasHeard(
                "key_up", [=](int key) { return key == wanted; }, true),
            .end =
                [=, this] {
                    lock_keyboard(fullLock);
                    action();
                    ++completion;
                }};
}

// ---- The lesson

void BasicMoves::reloadKick() {
    Stage::play([] {
        command(kick);
        command(kick); // this one begins from a replay, not from the fight
        const std::string nick = get_master().master.nick;
        command("lp 0" + nick.substr(nick.find(']') + 1));
    });
}

BasicMoves::BasicMoves() {
    actions = 17;
    buttonAwaitsLines = true;
    next = ShelfScripts::fightUke;
    const auto keepLines = [](Step step) {
        step.keepsLines = true;
        return step;
    };
    const auto rising = [](Step step) {
        step.scene = Step::BOX_RISES;
        return step;
    };
    const Lines pecs = {"Contract the right pec and extend the left one.", "Hit space when you're ready."};
    const Lines leg = {"Time to get your leg ready: contract the left hip,", "and end the turn with the space bar."};

    steps = {
        {.scene = Step::CLEARS,
         .begin = [this] { Stage::play([] { command(kick); }); },
         .until = [] { return isAtFrame(45); },
         .end = freeze_game},
        rising(message({"Welcome back!", "This tutorial is about basic moves."})),
        message({"Before your first fight you should know", "what your joints do to your body."}),
        read({"Watch this replay to its end.", "Then try to do the same."}),
        {.scene = Step::BOX_SINKS, .begin = unfreeze_game, .until = [] { return isAtFrame(195); }, .end = freeze_game},
        {.scene = Step::WHITENS, .end = [this] { lock_mouse(); }},
        {.scene = Step::CLEARS,
         .begin =
             [this] {
                 Stage::play([] {
                     command("lm classic.mvm");
                     command("set ed 175");
                     start_new_game();
                 });
                 showTooltips(true);
             }},

        rising(read({"First of all you jump,", "so that your leg reaches Uke's head."})),
        joints({"For the jump, contract your right hip", "and extend the left one."},
               {{L_HIP, BACK}, {R_HIP, FORWARD}}),
        joints({"Contract your left knee and extend the left ankle.", "That gives you momentum for a higher jump."},
               {{L_KNEE, BACK}, {L_ANKLE, BACK}}),
        read({"Great, this turn is nearly done! As it is your first,", "let me help you to make the kick better."}),
        {.lines = {"For the right angle I extend both glutes", "and rotate your chest to the right."},
         .begin =
             [] {
                 for (const Goal& set : {Goal{L_PECS, BACK}, {CHEST, FORWARD}, {L_GLUTE, BACK}, {R_GLUTE, BACK}})
                     set_joint_state(tori, set.joint, set.state);
             },
         .button = true},
        runTurn({"Now press space to finish your turn."}, 20),

        message({"Nice!"}),
        message({"Now your body has to rotate,", "which puts force into the kick."}),
        joints({"Rotate your chest to the left first."}, {{CHEST, BACK}}),
        keepLines(joints(pecs, {{L_PECS, FORWARD}, {R_PECS, BACK}})),
        runTurn(pecs, 10),
        keepLines(joints(leg, {{L_HIP, FORWARD}}, false)),
        runTurn(leg, 10),
        joints({"And now the fun part:", "extend your knee to take Uke's head off!"}, {{L_KNEE, FORWARD}}, false),
        runTurn({"Press the space bar to end the turn."}, 150),

        message({"..."}),
        message({"That wasn't the plan."}),
        keepLines(key({"Let's go back to the moment of the kick:", "press \"R\" to restart the fight."}, 'r',
                      [this] { reloadKick(); })),
        {.until = [] { return isAtFrame(40); },
         .end =
             [] {
                 edit_game();
                 set_joint_state(tori, L_GLUTE, BACK);
             },
         .keepsLines = true},
        read({"This is what ghosts are for:", "they show where a move leads."}),
        {.lines = {"Press \"B\" to see the ghosts of both players."},
         .until = hasHeard("key_up", [](int key) { return key == 'b'; }),
         .end = [this] { ++completion; }},
        read({"Strong as your kick is,", "it hardly touches Uke's head."}),
        joints({"To correct the angle,", "contract your left glute."}, {{L_GLUTE, FORWARD}}, false),
        key({"Press the space bar and see what happens!"}, ' ',
            [this] {
                showTooltips(false);
                set_gameover_timelimit(-1);
                run_frames(500);
            }),
        {.lines = {"Yeah!"}, .lasts = 10},
        {.scene = Step::WHITENS},
    };
}

// ---- The run

void BasicMoves::lock_keyboard(std::string_view keys) {
    const auto lock = [keys](int key) { return key > 0 && key < 128 && keys.find(char(key)) != keys.npos; };
    listen("key_down", "keyboard", lock);
    listen("key_up", "keyboard", lock);
}
void BasicMoves::lock_mouse() {
    listen("mouse_button_down", "mouselock", [] {
        const WorldState world = get_world_state();
        const bool isOverPart = world.selected_joint >= 0 || world.selected_body >= 0;
        if (isOverPart) std::puts("special lock active");
        return isOverPart;
    });
}

void BasicMoves::prepare() {
    lock_keyboard(fullLock);
    listen("draw3d", "tutorial", [this] { alert.render_joint_alert(); });
}

void BasicMoves::restore() {
    alert.end_joint_alert();
    command("clear");
    for (int blank = 0; blank < 9; ++blank) echo(" ");
}

// ---- The alert

void JointAlert::start_joint_alert(const std::vector<Goal>& goals) {
    joints.clear();
    for (const Goal& goal : goals) {
        colors = get_joint_color(tori, goal.joint).joint;
        joints.emplace_back(goal.joint, get_joint_pos(tori, goal.joint));
        set_selected_joint_force_color(tori, goal.joint, COLORS::BLUE);
        set_selected_joint_relax_color(tori, goal.joint, COLORS::FRACTURE);
    }
    body_alert_size = 0.1;
    body_alert_alpha = 1;
}
void JointAlert::end_joint_alert() {
    for (const auto& [joint, pos] : std::exchange(joints, {})) {
        set_selected_joint_relax_color(tori, joint, colors.relax);
        set_selected_joint_force_color(tori, joint, colors.force);
    }
}
void JointAlert::render_joint_alert() {
    if (joints.empty()) return;
    set_color(0.5, 0.5, 1, body_alert_alpha);
    for (const auto& [joint, pos] : joints) draw_sphere(pos, body_alert_size);
    body_alert_size += 0.005 / 3 * UIElement::frames;
    body_alert_alpha -= 0.02 / 3 * UIElement::frames;
    if (body_alert_alpha >= 0) return;
    body_alert_size = 0.1;
    body_alert_alpha = 1;
}
}

void ShelfScripts::movesLesson() { std::make_shared<BasicMoves>()->start_tutorial(); }
