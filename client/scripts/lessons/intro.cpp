#include "client/base/helpers.h"
#include "client/data/webpage.h"
#include "client/scripts/internal.h"
#include "client/scripts/lessons/controlkeys.h"
#include "client/scripts/lessons/lesson.h"
#include "client/scripts/lessons/roomscreen.h"
#include "client/tools/tools.h"
#include "client/ui/toolkit.h"
#include "engine/camera.h"
#include "engine/chat.h"
#include "engine/console.h"
#include "engine/draw3d.h"
#include "engine/game.h"
#include "engine/keyboard.h"
#include "engine/platform.h"
#include "engine/world.h"
#include <cmath>
#include <optional>

// The first lesson: the camera, the joints, mods, replays and rooms.

namespace {

using Step = LessonStep;
// The box in the middle, in which the player is welcomed.
struct WelcomeBox {
    double width = 0, height = 80, speed = 3;
    bool grow(); // true when it has reached its size
    bool collapse();
    void resize(double toWidth, double toHeight);
    void draw() const;
};

class Intro final : public Lesson {
    void prepare() override;
    void restore() override;
    void tut_visuals() override;
    double lineTop(size_t line) const override;
    void tut_stage2_drawdq();

    std::optional<WelcomeBox> box = WelcomeBox{};
    ControlKeys keys;
    std::optional<RoomScreen> room;
    bool dq_render = false;
    double dq_size = 0, dq_alpha = 1;

    std::vector<Step> welcome();
    std::vector<Step> controls();
    std::vector<Step> winning();
    std::vector<Step> mods();
    std::vector<Step> rooms();

    void lock_keyboard();
    void unlock_keyboard();
    Callback<bool()> hasReleased(Callback<bool(int key)> isWanted) { return hasHeard("key_up", std::move(isWanted)); }

public:
    Intro();
};

// ---- Steps

void closeTools() {
    Mods::Quit();
    Gamerules::Quit();
}
void openTool(int menu) { // one at a time: both stand at the left
    closeTools();
    open_menu(menu);
}

Step talk(std::vector<std::string> lines) { return {.lines = std::move(lines), .button = true}; }

std::vector<Step> Intro::welcome() {
    return {
        {.scene = Step::CLEARS,
         .begin =
             [this] {
                 Stage::play([] {
                     command("loadreplay system/tut_1-0.rpl");
                     command("lp 0tori");
                     command("lp 1uke");
                 });
             },
         .until = [] { return isAtFrame(191); },
         .end = freeze_game},
        {.lasts = 1},
        {.until = [this] { return box->grow(); }},
        {.lines = {"Welcome to Morvanta!"}, .stays = 3},
        {.lines = {"Two ragdolls fight here, and one of them is yours.", "You move it by its joints, turn by turn."},
         .during = [this] { box->resize(680, 100); },
         .stays = 5},
        {.lines = {"This lesson takes you through the basics,", "and shows a few other things on the way."},
         .stays = 5},
        {.lines = {"But first, let's see how this fight ends."},
         .during = [this] { box->resize(600, 80); },
         .stays = 3},
        {.begin = [this] { box->speed = 6; }, .until = [this] { return box->collapse(); }},
        {.begin = unfreeze_game, .until = [] { return isAtFrame(get_world_state().game_frame); }, .end = freeze_game},
        {.lasts = 1},
        {.scene = Step::WHITENS, .pace = 0.05, .end = [this] { box.reset(); }},
    };
}

std::vector<Step> Intro::controls() {
    const auto withCaps = [this](bool shift) {
        return [=, this] { keys.draw_camera_controls(height, trans_modifier, shift); };
    };
    return {
        {.scene = Step::CLEARS,
         .pace = 0.045,
         .begin =
             [this] {
                 Stage::play([] {
                     set_default_rules();
                     command("set engagedistance 500");
                     start_new_game();
                 });
                 start_morvashop_camera(4);
                 Stage::setOption("uke", 0);
             }},
        {.lines = {"The camera"},
         .scene = Step::BOX_RISES,
         .begin =
             [this] {
                 unlock_keyboard();
                 keys.wasd_render = true;
             },
         .lasts = 5},
        {.lines = {"Move the camera with the 'W/A/S/D' keys."},
         .during = withCaps(false),
         .until = [this] { return keys.wasd_press; },
         .button = true,
         .end = [this] { keys.shift_render = true; }},
        {.lines = {"Now hold Shift and press 'W' or 'S':", "the camera rises and sinks."},
         .during = withCaps(true),
         .until = [this] { return (keys.held.contains('w') || keys.held.contains('s')) && keys.pressed_shift; },
         .button = true,
         .end = [this] { keys.wasd_press = keys.shift_press = false; }},
        {.lines = {"The mouse moves it too: hold the right button", "anywhere and move the mouse."},
         .begin = [this] { keys.wasd_render = false; },
         .until =
             [before = Vector3Base(), isKnown = false]() mutable {
                 const Vector3Base now = get_camera_info().pos;
                 if (!std::exchange(isKnown, true)) before = now;
                 return now != before;
             },
         .button = true},
        {.scene = Step::BOX_SINKS, .begin = [this] { lock_keyboard(); }},
        {.scene = Step::WHITENS,
         .end =
             [this] {
                 reset_camera(1);
                 unlock_keyboard();
                 keys.wasd_render = true;
             }},
        {.scene = Step::CLEARS, .end = [this] { showTooltips(true); }},
        {.lines = {"And now your fighter!"}, .scene = Step::BOX_RISES, .stays = 3},
        {.lines = {"Click a joint with the left button: its mode changes.",
                   "The mouse wheel can do that too, see the settings."},
         .until = hasHeard("mouse_button_down", [this] { return tooltips.isOverJoint(); }),
         .button = true},
        {.lines = {"There are four modes: a joint can hold,", "relax, contract and extend."}, .lasts = 3},
        {.lines = {"The 'Z' and 'X' keys change the joint", "that is under the pointer. Try one!"},
         .begin = [this] { keys.zxc_render = true; },
         .until = hasReleased([this](int key) { return (key == 'z' || key == 'x') && tooltips.isOverJoint(); }),
         .button = true},
        {.lines = {"'C' sets all joints at once:", "they hold, or they relax."},
         .until = hasReleased([](int key) { return key == 'c'; }),
         .button = true},
        {.lines = {"In a fight you can grab your opponent.", "Click one of your hands to change its grip."},
         .until = hasHeard("mouse_button_down",
                           [this](int button) { return button == MOUSE_LEFT && tooltips.isOverHand(); }),
         .button = true},
        {.lines = {"Press the space bar to end your turn."},
         .until = hasReleased([](int key) { return key == ' '; }),
         .end =
             [this] {
                 run_frames(100);
                 showTooltips(false);
             },
         .keepsLines = true},
        {.lines = {"Press the space bar to end your turn."}, .lasts = 1},
        {.scene = Step::BOX_SINKS},
        {.scene = Step::WHITENS},
    };
}

std::vector<Step> Intro::winning() {
    return {
        {.scene = Step::CLEARS,
         .begin =
             [this] {
                 Stage::play([] {
                     command("loadreplay system/tut_1-1.rpl");
                     Stage::setOption("uke", 1);
                 });
                 run_frames(220);
                 dq_render = true;
             }},
        {.lines = {"Joints that work together", "make remarkable moves."}, .scene = Step::BOX_RISES, .stays = 4},
        talk({"See the ring on the ground?", "It means disqualification, DQ for short."}),
        talk({"Whose body touches the ground first", "is disqualified."}),
        talk({"You win when your opponent is disqualified,", "or when you have scored more than he has."}),
        {.scene = Step::BOX_SINKS},
        {.scene = Step::WHITENS, .end = [this] { dq_render = false; }},
    };
}

std::vector<Step> Intro::mods() {
    return {
        {.scene = Step::CLEARS,
         .pace = 0.045,
         .begin =
             [this] {
                 Stage::play([] {
                     set_default_rules();
                     start_new_game();
                     Stage::setOption("uke", 1);
                 });
                 openTool(MenuId::DISPLAY_MODS);
             }},
        {.lines = {"Morvanta has many mods."}, .scene = Step::BOX_RISES, .stays = 5},
        talk({"The mod browser is open on the left."}),
        talk({"Entries with a folder beside them", "hold more mods."}),
        talk({"A mod is a file that ends with .mvm.", "You can make your own with the mod maker."}),
        talk({"To find one, type its name", "in the search field below the list."}),
        {.lines = {"Now load aikido.mvm with a double click."},
         .begin = [] { Stage::play({}, {}); }, // whichever mod he loads
         .until =
             [] {
                 const std::string mod = get_game_rules().mod;
                 return mod == "aikido.mvm" || mod == "/aikido.mvm";
             },
         .end =
             [this] {
                 Stage::play({});
                 openTool(MenuId::DISPLAY_RULES);
             }},
        talk({"A mod changes the rules of the game, such as", "gravity, or how far apart the players start."}),
        talk({"The game rules are open on the left."}),
        talk({"Some mods also add objects to the arena,", "or change the fighters' bodies."}),
        {.lines = {"Take this replay with the mod rk_f1.mvm."},
         .begin =
             [this] {
                 closeTools();
                 Stage::play([] {
                     close_menu();
                     command("loadreplay system/tut_1-2.rpl");
                     freeze_game();
                 });
             },
         .button = true},
        talk({"It makes another game of it:", "here the fighters race each other."}),
        talk({"Have a look at the other mods later!"}),
        {.scene = Step::BOX_SINKS},
        {.begin = unfreeze_game, .until = [] { return isAtFrame(775); }, .end = freeze_game},
        {.lines = {"You can keep your fights as replays."}, .scene = Step::BOX_RISES, .button = true},
        talk({"The 'F' key saves the fight that you play."}),
        {.lines = {"You'll find it under Replays in the menu."}, .button = true, .keepsLines = true},
        {.lines = {"You'll find it under Replays in the menu."}, .scene = Step::BOX_SINKS},
        {.scene = Step::WHITENS},
    };
}

std::vector<Step> Intro::rooms() {
    // The replay plays on behind the message, and holds at that frame.
    const auto told = [this](std::vector<std::string> lines, int frame, RoomScreen::Panel about = RoomScreen::NONE) {
        return Step{.lines = std::move(lines),
                    .begin = [=, this] { room->panel = about; },
                    .during = [=] { isAtFrame(frame) ? freeze_game() : unfreeze_game(); },
                    .button = true};
    };
    std::vector<Step> steps = {
        {.scene = Step::CLEARS,
         .pace = 0.045,
         .begin =
             [this] {
                 const std::string nick = get_master().master.nick;
                 room = RoomScreen{.playername = nick.empty() ? "You" : nick};
                 Stage::setOption("score", 1);
                 Stage::play([] {
                     command("loadreplay system/tut_1-3.rpl");
                     freeze_game();
                 });
             }},
        told({"Playing online"}, 10),
        told({"When you enter a room,", "you are put on its waiting list."}, 30),
        told({"These two are fighting now,", "and everybody watches them."}, 50, RoomScreen::FIGHTING),
        told({"These players wait for their turn.", "You are the green one."}, 80, RoomScreen::WAITING),
        told({"Below them are those who only watch."}, 110, RoomScreen::SPECTATORS),
        told({"Who wins a match", "fights the next player on the list."}, 145),
        told({"Learn some moves,", "and you can take on any of them."}, 180),
        told({"Have fun!"}, 220),
        {.lines = {"Have fun!"}, .scene = Step::BOX_SINKS, .begin = unfreeze_game},
        {.until = [] { return isAtFrame(400); }, .end = freeze_game},
        {.scene = Step::WHITENS, .end = [this] { room.reset(); }},
    };
    steps[1].scene = Step::BOX_RISES;
    steps[8].keepsLines = true;
    return steps;
}

// ---- The run

void Intro::lock_keyboard() {
    const auto keep = [](int key) { return key != KEYS::ESCAPE; };
    listen("key_down", "keyboard", keep);
    listen("key_up", "keyboard", [keep](int key) {
        if (key == KEYS::ENTER) hide_chat_button();
        return keep(key);
    });
}
void Intro::unlock_keyboard() {
    listen("key_down", "keyboard", [this](int key) { return keys.key_down_func(key); });
    listen("key_up", "keyboard", [this](int key) { return keys.key_up_func(key); });
}

void Intro::prepare() {
    Stage::setOption("uke", 1);
    command("lm classic.mvm");
    lock_keyboard();
    listen("draw3d", "tutorial", [this] {
        if (dq_render && isAtFrame(220)) tut_stage2_drawdq();
    });
}

void Intro::restore() {
    command("clear");
    for (int blank = 0; blank < 3; ++blank) echo(" ");
    echo("Any questions? The other players on the beginners' board are glad to help:");
    echo(FORUM + "beginners");
}

Intro::Intro() {
    actions = 31;
    next = ShelfScripts::movesLesson;
    for (const auto stage : {&Intro::welcome, &Intro::controls, &Intro::winning, &Intro::mods, &Intro::rooms})
        for (Step& step : (this->*stage)()) steps.push_back(std::move(step));
}

// ---- Drawing

bool WelcomeBox::grow() {
    constexpr double full = 600;
    if (width >= full) return approach(width, full, 1);
    width += std::floor(speed * speed) * UIElement::frames;
    speed += (speed < 5 ? 0.1 : -0.1) * UIElement::frames;
    return width == full;
}
bool WelcomeBox::collapse() {
    width -= std::floor(speed * speed) * UIElement::frames;
    speed -= 0.1 * UIElement::frames;
    return width <= 0;
}
void WelcomeBox::resize(double toWidth, double toHeight) {
    approach(width, toWidth, 4);
    approach(height, toHeight, 1);
}
void WelcomeBox::draw() const {
    if (width <= 0) return;
    const double w = width + 4, x = (WIN_W - w) / 2, y = (WIN_H - height) / 2, right = x + w, bottom = y + height;
    set_color(1, 1, 1, 0.8);
    draw_quad(x, y, w, height);
    set_color(0.82, 0.39, 0.39, width / 600);
    draw_line(x, y, right, y, 2);
    draw_line(x, bottom, right, bottom, 2);
    draw_line(x, y, x, bottom, 2);
    draw_line(right, y, right, bottom, 2);
}

// It spreads from under tori's head, fades and begins again.
void Intro::tut_stage2_drawdq() {
    dq_size += 0.05 * UIElement::frames;
    if (dq_size >= 10) dq_alpha -= 0.02 * UIElement::frames;
    if (dq_alpha < 0) {
        dq_size = 0;
        dq_alpha = 1;
    }
    const Vector3Base head = get_body_info(tori, BODYPARTS::HEAD).pos;
    set_color(1, 0, 0, dq_alpha);
    draw_disk_3d({head.x, head.y, 0.1}, std::max(0., dq_size - 0.4), dq_size, 32, 2, 180, -360, 0);
}

double Intro::lineTop(size_t line) const {
    if (!box) return Lesson::lineTop(line);
    return height / 2 + (step().lines.size() == 1 ? -9 : line ? 3 : -25);
}

void Intro::tut_visuals() {
    if (box) return box->draw();
    Lesson::tut_visuals();
    if (room) room->draw(width, trans_modifier, run_delay());
}
}

void ShelfScripts::introLesson() { std::make_shared<Intro>()->start_tutorial(); }
