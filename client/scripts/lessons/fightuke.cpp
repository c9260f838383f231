#include "client/scripts/lessons/fightuke.h"
#include "client/base/helpers.h"
#include "client/data/webpage.h"
#include "client/scripts/internal.h"
#include "client/tools/tools.h"
#include "client/tutorials/tutorials.h"
#include "client/ui/toolkit.h"
#include "engine/camera.h"
#include "engine/console.h"
#include "engine/game.h"
#include "engine/platform.h"
#include "engine/world.h"

// How uke fights, what he says, and what follows the end of a fight.

namespace {

constexpr const char* server = "203.0.113.5 22005"; // of the beginners' rooms

struct Combo : MemoryMove {
    std::vector<const char*> advice; // a line each turn
};
struct Mod {
    std::vector<const char*> commands;
    int length; // a fight that has come so far was a whole one
    std::vector<Combo> combos;
};

Combo combo(std::vector<const char*> advice, const std::vector<std::string_view>& turns) {
    return {Tutorials::makeMove("", "", "", turns), std::move(advice)};
}
Combo known(size_t move, std::vector<const char*> advice) { return {Tutorials::ukeMoves()[move], std::move(advice)}; }

const std::vector<Mod>& mods() {
    static const std::vector<Mod> all = {
        {{"lm aikido.mvm"},
         350,
         {known(0, {"Hollin taught me this one.", "I'll kick you right out of the ring!"}),
          known(1, {"This is Pippard's aikido kick lift.", "My left arm lifts you while my right leg trips you up.",
                    "Enjoy the fall!"}),
          known(2, {"wrenhold thought this move up.", "And now I throw you to the floor."}),
          known(3, {"A basic opener: I turn, grab you and get ready to kick.",
                    "The kick lifts you, and my raised arm adds momentum.",
                    "I hold my hip, so that my legs are steady when I land.",
                    "A relaxed left pec lets my arm swing down: one more support.", "Saffo explained it all to me."}),
          known(4, {"wrenhold thought this move up.", "And now I push you to the floor."}),
          known(5, {"wrenhold thought this move up.", "And now I push you out of the ring."})}},
        {{"lm judo.mvm", "set matchframes 500", "rt"},
         500,
         {combo({"This one is called Dragon Kick.", "A heavy leg does the damage."},
                {"33333323333343233323 00", "13313323333343233323 00", "13313322333333133423 00",
                 "12213322333323133421 00", "22213342333323132121 00"}),
          combo({"A very basic move, the Noobclap.", "I just hold on to you until you make a mistake."},
                {"33332332333333333333 11"}),
          combo({"Judo isn't aikido: a good grab can be worth more than damage.",
                 "Who doesn't control his opponent gets taken apart.", "And then he is disqualified."},
                {"31333333133433333333 11", "31323332333433333333 11", "34322332324412433333 11",
                 "34322332324422433333 11", "14112332324422243333 11"}),
          combo({"Many who know judo a little like this one.",
                 "A leg kick while I hold most joints. Now don't let me fall!"},
                {"33323333333334333323 00", "33343221333333133323 00", "33342221334333233123 00",
                 "44342231334333313133 00", "42341232333333313333 00"})}},
        {{"lm wushu.mvm"},
         500,
         {combo({"A kind of Heli. Wushu players love it.", "I jump upside down and kick with my legs.",
                 "Are you dead yet?"},
                {"23313333122313233323 00", "23343234122313233323 00", "34343134122313113323 00",
                 "33343134323343123343 00", "34444134323344323343 00"}),
          combo({"Doesn't this look peaceful?", "My leg doesn't, does it?", "Now I just have to stay on my feet."},
                {"33333333333333333333 00", "33333333334333323333 00", "33313341334343323331 00",
                 "33113331334342423331 00", "32113331334342423131 00"}),
          combo({"First I spin around ...", "... and then my leg comes."},
                {"13331334333333331332 00", "13331433333332331432 00", "33243233123332331432 00",
                 "33243233123332313132 00", "33243233123331213132 00"}),
          combo({"I push forward.", "Here comes the leg!", "And if that missed, I still have my hands."},
                {"32323333333333331333 00", "32343333333333131333 00", "32343334433343221331 00",
                 "32344334333243221331 00", "32343334333243322331 00"}),
          combo({"Another kind of Heli: my hands push me off.", "And my legs do the kicking."},
                {"33333332332333333243 00", "33134334332333333223 00", "33133334332334133123 00",
                 "31143334332332133123 00", "31143331433313133423 00"})}}};
    return all;
}

void say(const std::string& text) { echo("^07<^05Uke^07> " + text); }
void sayNothing(int lines) {
    while (lines--) echo(" ");
}
}

void FightUke::start_game() {
    start_new_game();
    for (const char* command : mods()[cur_mod].commands) runCmd(command);
    runCmd("clear");
    set_gameover_timelimit(4); // the next fight begins by itself
}

void FightUke::activate_uke() {
    remove_hooks("fight uke"); // the last mod's combo isn't for this game: its place may not be there
    reset_camera(1);
    for (const char* option : {"text", "uke", "name", "score", "timer"}) Stage::setOption(option, 1);
    if (!is_mobile()) // there they would stand in the way of the touch controls
        for (const char* option : {"hint", "feedback"}) Stage::setOption(option, 1);
    for (LessonButton& button : buttons) button.state = BTN_UP;
    load_icons();
    Stage::play([this] { start_game(); });
    listen("draw2d", "general", [this] { overlay(); });
    listen("resolution_changed", "general", [this] { fitWindow(); });
    listen("mouse_button_down", "general", [this](int, double x, double y) { mouse_down(x, y); });
    listen("mouse_button_up", "general", [this](int, double x, double y) { return mouse_up(x, y); });
    listen("mouse_move", "general", [this](double x, double y) { mouse_move(x, y); });
    listen("enter_freeze", "fight uke", [this] { do_combo_move(); });
    listen("exit_freeze", "fight uke", [this] {
        redo_combo_move(); // the player may have changed uke's joints
        speak();
    });
    listen("end_game", "fight uke", [this] { check_victory(); });
    listen("unload", "general", Stage::quit);
    sayNothing(4);
    taunt();
    choose_combo();
}

// ---- What uke does and says

void FightUke::choose_combo() {
    chosen_combo = int(table::randomPlace(mods()[cur_mod].combos.size()));
    move = hint = 0;
    do_combo_move();
}
void FightUke::do_combo_move() {
    ++move;
    redo_combo_move();
}
void FightUke::redo_combo_move() {
    const MemoryMove& combo = mods()[cur_mod].combos[chosen_combo];
    const auto turn = combo.movements.find(move);
    if (turn == combo.movements.end()) return; // he goes on as he is
    for (const auto& [part, state] : turn->second) {
        if (part < MemoryMove::RIGHT_GRIP)
            set_joint_state(uke, part, state);
        else
            set_grip_info(uke, part == MemoryMove::RIGHT_GRIP ? BODYPARTS::R_HAND : BODYPARTS::L_HAND, state);
    }
}
void FightUke::speak() {
    const auto& advice = mods()[cur_mod].combos[chosen_combo].advice;
    if (hint < int(advice.size())) say(advice[hint++]);
}

void FightUke::taunt() {
    using Pair = std::array<const char*, 2>;
    static constexpr Pair taunts[3][3] = {{{"I won again! Fighting like this, you'll never beat me.", "Never!"},
                                           {"Ah, victory ... c'est la vie, mon ami!", "It's so much fun to beat you."},
                                           {"Oh, I'm terribly sorry that I won again.", "Just kidding!"}},
                                          {{"That was pure chance!", "WIN TWICE MORE, IN A ROW, IF YOU CAN!"},
                                           {"Not bad, you fight quite well.", "Two more wins, and I'll believe it."},
                                           {"Huh? I must have dozed off.", "You won't beat me again anyway."}},
                                          {{"LUCK! AND I HIT THE WRONG JOINT!", "You'll never beat me again."},
                                           {"Is this really your first time at Morvanta?", "You've beaten me twice!"},
                                           {"Good game!", "One more win, and you're ready for real opponents."}}};
    const auto tell = [](const std::string& first, const char* second) {
        say(first);
        say(second);
    };
    if (offer == SHOWN) return;
    if (offer == ANSWERED) {
        if (!win_count) return tell("Anybody can lose a fight.", "Let's fight again, and see who wins!");
        const std::string nick = get_master().master.nick;
        return tell((nick.empty() ? "" : nick + "! ") + "You'll be a great fighter one day.",
                    "It is an honour to go on sparring with you.");
    }
    if (!win_count && !uke_welcome)
        return tell("It's payback time!", "We fight until you win three times in a row. Or run away!");
    uke_welcome = true;
    const Pair& lines = taunts[win_count][table::randomPlace(3)];
    tell(lines[0], lines[1]);
}

// ---- The end of a fight

void FightUke::check_victory() {
    remove_hooks("fight uke");
    const WorldState world = get_world_state();
    const bool ranFully = world.match_frame >= mods()[cur_mod].length;
    Stage::play({}, [=, self = shared_from_this(), winner = world.winner] { self->redirect(winner, ranFully); });
}

// The next game has begun.
void FightUke::redirect(int winner, bool ranFully) {
    if (winner == WorldStateWinner::TORI) {
        ++win_count;
        if (offer == NONE && win_count == 3) {
            offer = SHOWN;
            return;
        }
    } else if (winner == WorldStateWinner::UKE) {
        win_count = 0;
        ++lose_count;
    } else if (!ranFully)
        return runAway();
    activate_uke();
}

void FightUke::runAway() {
    runCmd("lm classic.mvm");
    runCmd("clear");
    say("You're running away from me? Muahahaha!");
    echo(" ");
    echo("Finding Uke too tough to beat?");
    echo("Visit the link below for tips and tricks!");
    echo(FORUM + "tips");
    Stage::leave();
}

void FightUke::goOnline() {
    offer = ANSWERED;
    Stage::leave();
    runCmd("option beginner 5");
    runCmd(std::string("connect ") + server);
    sayNothing(4);
    say("You won... Now you shall face hell!");
}

void FightUke::unload_tutorial() {
    unload_icons();
    for (const char* set : {"general", "fight uke"}) remove_hooks(set);
}

void ShelfScripts::fightUke() {
    Stage::take([fight = std::make_shared<FightUke>()](const ElementRef& act) {
        act->atEnd([fight] { fight->unload_tutorial(); });
        fight->activate_uke();
    });
}
