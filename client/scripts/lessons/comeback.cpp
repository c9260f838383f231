#include "client/base/helpers.h"
#include "client/menu/layout.h"
#include "client/scripts/internal.h"
#include "client/tutorials/tutorials.h"
#include "client/ui/stage.h"
#include "engine/console.h"
#include "engine/draw.h"
#include "engine/game.h"
#include "engine/world.h"

// The practice of comebacks by itself. A bar at the top counts them, and behind it are settings that make them harder.

namespace {

constexpr const char *set = "comebackTutorial", *mod = "system/comebackpractice.mvm";
constexpr double barHeight = 70, panelHeight = 350, closed = -420, open = -25; // places of the panel, below the bar
constexpr int hoverSound = 31, upSound = 50;

struct ComebackPractice {
    ElementRef comebackPracticeBar, settingsView, apply, confirmBox;
    ComebackSettings settingsState = COMEBACK_SETTINGS; // as they were chosen, and not applied yet
    bool isopen = false;
};
using PracticeRef = std::shared_ptr<ComebackPractice>;

// ---- A game of it

void end(const PracticeRef& p) {
    remove_hooks(set);
    if (p->comebackPracticeBar) p->comebackPracticeBar->kill();
}
void quit() {
    Stage::leave();
    set_default_rules();
    open_menu(MenuId::DISPLAY_FREE);
}
// The player has begun another game. With a replay or a mod that he has chosen he goes on.
void leave() {
    const std::string playing = get_game_rules().mod;
    const bool hasChosen = get_world_state().replay_mode || (playing != mod && playing != "classic.mvm");
    hasChosen ? Stage::leave() : quit();
}

void reset() {
    Comeback::reset();
    Stage::play([] { Comeback::start(mod); }, leave);
    Comeback::setStartPose();
    set_ghost(GhostMode::GHOST_BOTH);
}

// Asks first when that costs the player a game.
void showConfirmation(const PracticeRef& p, Callback<void()> action) {
    if (!get_world_state().match_frame) return action();
    if (p->confirmBox) p->confirmBox->kill();
    const ElementRef& bar = p->comebackPracticeBar;
    const ElementRef box = p->confirmBox = addPart(bar, centred({0, 0, bar->size.w, WIN_H}, 400, 140),
                                                   {.bgColor = MV_MENU_DEFAULT_BG_COLOR, .interactive = true});
    MVMenu::spawnLabel(box, {10, 5, 380, 70}, "Are you sure you want to reset the game?",
                       {.font = FONTS::BIG, .maxscale = 0.5});
    const auto addAnswer = [&](const char* text, double x, Callback<void()> answer) {
        MVMenu::spawnButton(box, {x, 80, 180, 50}, text,
                            [=] {
                                box->kill();
                                answer();
                            },
                            {MV_MENU_DEFAULT_DARKER_COLOR, {0, 0, 0, 0.3}, {1, 0, 0, 0.2}})
            ->hoverSound = hoverSound;
    };
    addAnswer("Yes", 10, std::move(action));
    addAnswer("No", 210, {});
}

// ---- The settings

void toggleSettings(const PracticeRef& p) {
    p->isopen = !p->isopen;
    const ElementRef& panel = p->settingsView;
    panel->addCustomDisplay(
        [panel = panel.get(), start = UIElement::clock, from = panel->shift.y, to = p->isopen ? open : closed] {
            constexpr double duration = 0.5;
            const double passed = (UIElement::clock - start) / duration;
            if (panel->shift.y != to) panel->moveTo({}, UITween::SineTween(from, to, passed));
        });
}

void updateApply(const PracticeRef& p) {
    const bool canApply = !(p->settingsState == COMEBACK_SETTINGS);
    p->apply->kill(true);
    p->apply->addAdaptedText(canApply ? "Apply settings" : "No changes specified");
    p->apply->setActive(canApply, true);
}

void addSetting(const PracticeRef& p, const Comeback::Setting& setting, const Area& place) {
    const auto [name, choices] = inRows(place, {30, 25}, 5);
    MVMenu::spawnLabel(p->settingsView, name, setting.name, {.font = FONTS::BIG, .maxscale = 0.55});
    for (size_t i = 0; const Area& column : inColumns(choices, setting.choices.size())) {
        const Comeback::Choice& choice = setting.choices[i++];
        auto button = addPart(p->settingsView, column,
                              {.bgColor = UICOLORWHITE,
                               .hoverColor = {0.4, 0, 0, 1},
                               .pressedColor = UICOLORBLACK,
                               .interactive = true,
                               .hoverSound = hoverSound});
        button->addCustomDisplay(true, [=, b = button.get(), practice = p.get()] {
            const bool isChosen = practice->settingsState.*setting.field == choice.value;
            b->uiText(choice.label, {.scale = 0.8,
                                     .shadow = isChosen ? 1.4 : 0,
                                     .col1 = isChosen ? Tint(UICOLORWHITE) : *b->getButtonColor(),
                                     .col2 = UICOLORBLACK});
        });
        button->addMouseUpHandler([=, field = setting.field, value = choice.value] {
            p->settingsState.*field = value;
            updateApply(p);
        });
    }
}

void spawnSettings(const PracticeRef& p) {
    Area free(p->settingsView, 10, 30);
    for (const Comeback::Setting& setting : Comeback::settings("Endless")) addSetting(p, setting, free.takeTop(60, 20));
    p->apply = MVMenu::spawnButton(p->settingsView, Area(p->settingsView, 20, 20).takeBottom(50), {},
                                   [p] {
                                       toggleSettings(p);
                                       showConfirmation(p, [p] {
                                           COMEBACK_SETTINGS = p->settingsState;
                                           updateApply(p);
                                           reset();
                                       });
                                   },
                                   {MV_MENU_DEFAULT_DARKER_COLOR, {0, 0, 0, 0.6}, {1, 0, 0, 0.2}});
    p->apply->hoverSound = hoverSound;
    p->apply->upSound = upSound;
    updateApply(p);
}

// ---- The bar

ElementRef addPlate(const ElementRef& bar, const Rect& place, double rounded) {
    return addPart(bar, place,
                   {.bgColor = MV_MENU_DEFAULT_BG_COLOR,
                    .shapeType = ROUNDED,
                    .rounded = rounded,
                    .innerShadow = {0, 10},
                    .shadowColor = TopBottomTint(UICOLORBLACK, MV_MENU_DEFAULT_DARKER_COLOR),
                    .interactive = true});
}

// In a ring that empties. A match without an end has none.
void drawFramesLeft(UIElement& e) {
    const WorldState& world = UIElement::WorldState;
    if (world.game_frame <= 0 || world.game_frame > 8192) return;
    const int left = std::max(0, world.game_frame - world.match_frame);
    set_color(0, 0, 0, 0.65);
    draw_disk(e.pos.x + 25, e.pos.y + 25, 12.5, 25, 500, 1, 180, 360. * left / world.game_frame, 0);
    e.uiText(num(left), {.scale = 0.7});
}

void drawCross(const UIElement& e) {
    const double left = e.pos.x + 14, top = e.pos.y + 14, right = left + 22, bottom = top + 22;
    const double white = e.hoverState != BTN_DN;
    set_color(white, white, white, 1);
    draw_line(left, top, right, bottom, 6);
    draw_line(left, bottom, right, top, 6);
}

ElementRef addCircle(const ElementRef& bar, double x, Callback<void()> action, const char* image = nullptr) {
    auto circle = bar->addChild({.pos = {x, 5},
                                 .size = {50, 50},
                                 .bgColor = {0, 0, 0, 0},
                                 .hoverColor = {0, 0, 0, 0.1},
                                 .pressedColor = {1, 0, 0, 0.3},
                                 .shapeType = ROUNDED,
                                 .rounded = 25,
                                 .interactive = true});
    circle->addMouseUpHandler(std::move(action));
    if (image) circle->addChild({.shift = {7.5, 7.5}, .bgImage = image});
    return circle;
}

void drawUI(const PracticeRef& p) {
    const double width = WIN_W / 2;
    const ElementRef bar = p->comebackPracticeBar =
        UIElement::make({.pos = {WIN_W / 4, 0}, .size = {width, barHeight}, .uiColor = UICOLORWHITE});
    p->settingsView = addPlate(bar, {70, closed, width - 140, panelHeight}, 25);
    spawnSettings(p);
    addPlate(bar, {0, -2 * barHeight, width, 2 * barHeight}, barHeight);

    const auto [scorePlace, framesPlace, buttons] = inColumns(Area(bar, 50, 5).takeTop(50), {REST, 50, REST}, 15);
    auto score = addPart(bar, scorePlace);
    score->addCustomDisplay(true, [s = score.get()] {
        s->uiText("Score: " + num(COMEBACK_SCORE), {.font = FONTS::BIG, .align = LEFTMID, .scale = 0.6});
    });
    auto frames = addPart(bar, framesPlace);
    frames->addCustomDisplay(true, [f = frames.get()] { drawFramesLeft(*f); });
    addCircle(
        bar, -180, [p] { showConfirmation(p, reset); }, "../textures/menu/general/buttons/restart.tga");
    addCircle(
        bar, -130, [p] { toggleSettings(p); }, "../textures/menu/general/buttons/settingswhite.tga");
    auto close = addCircle(bar, -80, quit);
    close->addCustomDisplay([c = close.get()] { drawCross(*c); });
}

void begin(const ElementRef& act) {
    const auto p = std::make_shared<ComebackPractice>();
    act->atEnd([p] { end(p); });
    for (const char* option : {"score", "name", "timer"}) Stage::setOption(option, 0);
    reset();
    drawUI(p);
    add_hook("draw3d", set, [] {
        Comeback::follow(0);
        if (get_world_state().selected_player == uke) select_player(tori); // uke isn't the player's to move
    });
    add_hook("unload", set, Stage::quit);
    add_hook("resolution_changed", set, [p] {
        p->comebackPracticeBar->kill();
        p->isopen = false;
        drawUI(p);
    });
}
}

void ShelfScripts::comebackPractice() { Stage::take(begin); }
