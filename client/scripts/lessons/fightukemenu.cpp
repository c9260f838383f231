#include "client/scripts/lessons/fightuke.h"
#include "client/scripts/lessons/lesson.h"
#include "client/ui/toolkit.h"
#include "engine/draw.h"
#include "engine/game.h"
#include "engine/text.h"
#include "engine/world.h"

// The menu of mods at the right edge of the window, the advice to use it, and the two questions.

namespace {

constexpr double menuWidth = 100; // pixels that come out
constexpr const char* labels[] = {
    "aikido", "judo", "wushu", "CHANGE MOD", "CANCEL", "STAY WITH UKE", "GO KICK SOME BUTTS"};

void drawBox(double x, double y, double w, double h) {
    set_color(1, 1, 1, 0.8);
    draw_quad(x, y, w, h);
    set_color(0, 0, 0, 1);
    for (const double side : {x, x + w}) draw_line(side, y, side, y + h, 1);
    for (const double side : {y, y + h}) draw_line(x, side, x + w, side, 1);
}
}

FightUke::FightUke() : cur_mod(int(table::randomPlace(3))) { fitWindow(); }

void FightUke::fitWindow() {
    width = WIN_W;
    height = WIN_H;
    const double middle = height / 2, low = height - height / 3 - 60;
    buttons = {{{width - 82, middle - 130, 70, 20},
                {width - 67, middle - 55, 52, 20},
                {width - 82, middle + 20, 70, 20},
                {width / 2 - 205, middle + height / 16, 132, 20},
                {width / 2 + 85, middle + height / 16, 75, 20},
                {width / 2 - 235, low, 145, 20},
                {width / 2 + 57, low, 205, 20},
                {width - slide - 10, middle - 50, 10, 20}}};
}

void FightUke::load_icons() {
    if (tab < 0) tab = load_texture("../textures/tutorial/slidebutton.tga");
    if (background < 0) background = load_texture("../textures/tutorial/sliderbg.tga");
}
void FightUke::unload_icons() {
    for (int* texture : {&tab, &background})
        if (const int loaded = std::exchange(*texture, -1); loaded >= 0) unload_texture(loaded);
}

// ---- The pointer

bool FightUke::isLive(int button) const {
    if (button == ARROW) return !initchange;
    if (button <= WUSHU) return modchoice && !initchange;
    return button <= MOD_DECLINE ? asksForMod() : offer == SHOWN;
}

void FightUke::mouse_move(double x, double y) {
    for (int i = 0; i < BUTTONS; ++i)
        if (isLive(i)) buttons[i].follow(x, y, isPressed);
}
void FightUke::selectTori() {
    if (get_world_state().selected_player == uke) select_player(tori);
}
void FightUke::mouse_down(double x, double y) {
    isPressed = true;
    selectTori();
    mouse_move(x, y);
}
int FightUke::mouse_up(double x, double y) {
    isPressed = false;
    selectTori();
    for (int i = 0; i < BUTTONS; ++i) {
        if (!isLive(i) || !buttons[i].holds(x, y)) continue;
        buttons[i].state = BTN_HOVER;
        return press(i);
    }
    return 0;
}

int FightUke::press(int button) {
    switch (button) {
    case ARROW:
        initchange = true;
        break;
    case MOD_PROCEED:
        win_count = 0;
        change_mod(*mod_pending);
        break;
    case MOD_DECLINE:
        mod_pending.reset();
        break;
    case STAY:
        offer = ANSWERED;
        activate_uke();
        break;
    case GOTOMP:
        goOnline();
        return 1;
    default:
        pickMod(button);
    }
    return 0;
}

void FightUke::pickMod(int mod) {
    const bool interrupts = mod == cur_mod || get_world_state().match_turn != 0;
    if (interrupts && (win_count == 1 || win_count == 2) && offer != ANSWERED)
        mod_pending = mod;
    else
        change_mod(mod);
}
void FightUke::change_mod(int modpick) {
    mod_pending.reset();
    cur_mod = modpick;
    knowsMenu = true;
    activate_uke();
}

// ---- Drawing

void FightUke::overlay() {
    drawMenu();
    if (lose_count > 4 && width > 1040) drawBanner();
    drawDialogs();
}

void FightUke::drawButton(int button, const Color& up, double x, double alpha) const {
    select_color_links(buttons[button].state, up, alpha);
    draw_text(labels[button], x, buttons[button].y, FONTS::MEDIUM);
}

// It comes out a little further in each frame, or goes back.
void FightUke::drawMenu() {
    LessonButton& arrow = buttons[ARROW];
    if (initchange) {
        arrow.state = BTN_UP;
        if (approach(slide, modchoice ? 0 : menuWidth, 5)) {
            initchange = false;
            modchoice = !modchoice;
            arrow.x = width - slide - 10;
        }
    }
    const double left = width - slide;
    set_color(1, 1, 1, 1);
    if (slide > 0) draw_quad(left, height / 2 - 161, 256, 256, background);
    draw_quad(left - 20, height / 2 - 102, 128, 128, tab);
    if (slide > 0)
        for (const int mod : {AIKIDO, JUDO, WUSHU})
            drawButton(mod, UICOLORWHITE, buttons[mod].x + menuWidth - slide, slide / menuWidth);
    const double size = arrow.state == BTN_DOWN ? 10 : arrow.state == BTN_HOVER ? 16 : 14;
    select_color_links(BTN_UP, UICOLORBLACK);
    draw_disk(left, height / 2 - 40, 0, size, 3, 1, 270, 360, 0);
}

// It rises once, stays for a while and sinks, at once when the player has found the menu.
void FightUke::drawBanner() {
    constexpr int frames = 600;
    const bool isWanted = !knowsMenu && modchange_flag < frames;
    modchange_flag += isWanted * UIElement::frames;
    approach(modchange_trans, isWanted ? 100 : 0, 1);
    if (modchange_trans <= 0) return;
    const double top = height - modchange_trans / 2;
    set_color(1, 1, 1, 0.9);
    draw_quad(0, top, width, 60);
    set_color(0, 0, 0, 0.4);
    draw_quad(0, top, width, 1);
    set_color(0, 0, 0, std::min(modchange_trans / 2, 1.));
    draw_centered_text("Feeling Uke too tough to beat in this mod? Try picking another one in the menu on the right!",
                       height - modchange_trans / 2.8, FONTS::MEDIUM);
}

void FightUke::drawDialogs() const {
    const double box = std::max(width / 2, 550.); // in small windows as wide as their texts
    const auto write = [](const char* text, double y, int font = FONTS::MEDIUM) {
        set_color(0, 0, 0, 1);
        draw_centered_text(text, y, font);
    };
    const auto drawButtons = [this](std::initializer_list<int> shown) {
        for (const int button : shown) drawButton(button, UICOLORBLACK, buttons[button].x);
    };
    if (asksForMod()) {
        drawBox((width - box) / 2, height / 2 - height / 8, box, height / 4);
        write("Do you want to change the mod?", height / 3 + 50);
        write("This will change your current win count to 0", height / 3 + 80);
        drawButtons({MOD_PROCEED, MOD_DECLINE});
    }
    if (offer == SHOWN) {
        drawBox((width - box) / 2, height / 3, box, height / 3);
        write("Congratulations!", height / 3 + 15, FONTS::BIG);
        write("Do you want to continue fighting Uke", height / 3 + 80);
        write("or are you ready to try your skills in Multiplayer?", height / 3 + 105);
        drawButtons({STAY, GOTOMP});
    }
}
