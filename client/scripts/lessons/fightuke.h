#pragma once
#include "client/scripts/lessons/button.h"
#include "client/ui/stage.h"
#include "engine/hooks.h"
#include <array>
#include <memory>
#include <optional>

// Fights against uke, who plays known moves and talks about them, until the player has beaten him three times in a row.
// A menu at the right edge changes the mod.

class FightUke : public std::enable_shared_from_this<FightUke> {
public:
    FightUke();
    void activate_uke(); // begins a fight
    void unload_tutorial();

private:
    template <class F>
    void listen(std::string_view event, const char* set, F handler) {
        Stage::hear(event, set,
                    HookHandler([self = shared_from_this(), handle = hook_handler(std::move(handler))](
                                    const HookArgs& args) { return handle(args); }));
    }

    // The fight.
    int cur_mod;
    int chosen_combo = 0, move = 0, hint = 0; // what uke plays, and how far he has come with it and with his advice
    int win_count = 0, lose_count = 0;        // in a row; in all
    bool uke_welcome = false;                 // he has taunted before
    enum Offer { NONE, SHOWN, ANSWERED } offer = NONE; // to go on, or to play online
    void start_game();
    void taunt();
    void choose_combo();
    void do_combo_move();
    void redo_combo_move();
    void speak();
    void check_victory();
    void redirect(int winner, bool ranFully);
    void runAway();
    void goOnline();

    // What is drawn over it.
    enum Button { AIKIDO, JUDO, WUSHU, MOD_PROCEED, MOD_DECLINE, STAY, GOTOMP, ARROW, BUTTONS };
    double width, height; // the window's
    std::array<LessonButton, BUTTONS> buttons;
    bool isPressed = false;
    bool modchoice = false, initchange = false; // the menu is open, or on its way there or back
    double slide = 0;                           // how far it has come out, in pixels
    std::optional<int> mod_pending;             // waits until the player agrees to lose his wins
    bool knowsMenu = false;                     // he has changed the mod, and needs no advice to do so
    double modchange_flag = 0;                  // frames for which it was given
    double modchange_trans = 0;                 // how far it has risen
    int tab = -1, background = -1;              // textures
    void fitWindow();
    void load_icons();
    void unload_icons();
    bool asksForMod() const { return mod_pending && (win_count == 1 || win_count == 2); }
    bool isLive(int button) const;
    void selectTori(); // uke moves by himself
    void mouse_move(double x, double y);
    void mouse_down(double x, double y);
    int mouse_up(double x, double y);
    int press(int button);
    void pickMod(int mod);
    void change_mod(int mod);
    void overlay();
    void drawMenu();
    void drawBanner();
    void drawDialogs() const;
    void drawButton(int button, const Color& up, double x, double alpha = 1) const;
};
