#include "client/base/helpers.h"
#include "client/data/texts.h"
#include "client/menu/defines.h"
#include "client/menu/menu.h"
#include "client/menu/place.h"
#include "client/tutorials/internal.h"
#include "client/ui/listen.h"
#include "engine/console.h"
#include "engine/game.h"
#include "engine/hooks.h"

// The fifth lesson: whenever tori scores, Uke is somewhere else.

using namespace TutorialsInternal;

namespace {

void restart() {
    Tutorials::changeGame([] { Comeback::start("system/tutorial/comebackpractice.mvm"); });
}

// ---- The bar at the top, and the settings behind it

constexpr double barHeight = 70, panelHeight = 350;

struct Panel {
    ElementRef holder; // of the bar too
    ElementRef view, settingsButton, apply;
    std::vector<ElementRef> choices;
    ComebackSettings chosen = COMEBACK_SETTINGS;
    bool isOpen = false;
};
using PanelRef = std::shared_ptr<Panel>;

double panelTop(const Panel& panel) { return panel.isOpen ? 60 : barHeight - panelHeight; }

void updateApply(const PanelRef& panel) {
    const bool canApply = !(panel->chosen == COMEBACK_SETTINGS);
    panel->apply->kill(true);
    panel->apply->addAdaptedText(canApply ? tr("SETTINGSAPPLY") : tr("SETTINGSNOCHANGES"));
    panel->apply->setActive(canApply && panel->isOpen, true);
}

void addSetting(const PanelRef& panel, const Comeback::Setting& setting, double y, double height) {
    const double width = panel->view->size.w - 20, share = width / double(setting.choices.size());
    MVMenu::spawnTitle(panel->view, {10, y, width, height / 2}, setting.name, 0.5);
    for (size_t i = 0; i < setting.choices.size(); ++i) {
        const Comeback::Choice& choice = setting.choices[i];
        auto button =
            MVMenu::spawnButton(panel->view, {10 + share * double(i), y + height / 2, share - 5, height / 2 - 8}, {},
                                [panel, field = setting.field, value = choice.value] {
                                    panel->chosen.*field = value;
                                    updateApply(panel);
                                });
        button->addCustomDisplay([=, button = button.get(), panel = panel.get(), field = setting.field] {
            const bool isChosen = panel->chosen.*field == choice.value;
            if (isChosen)
                button->uiText(choice.label,
                               {.font = FONTS::MEDIUM, .shadow = 4, .col1 = UICOLORBLACK, .col2 = UICOLORWHITE});
            else
                button->uiText(choice.label, {.font = FONTS::MEDIUM});
        });
        panel->choices.push_back(button);
    }
}

// Slides it out from behind the bar, or back.
void togglePanel(const PanelRef& panel) {
    panel->isOpen = !panel->isOpen;
    panel->settingsButton->deactivate(true);
    for (const ElementRef& choice : panel->choices) choice->setActive(panel->isOpen, true);
    updateApply(panel);
    slideTo(panel->view, {}, panelTop(*panel), [panel = panel.get()](double seconds) {
        if (seconds >= 1) panel->settingsButton->activate(true);
    });
}

void applySettings(const PanelRef& panel, const ElementRef& view, const ReqTable& reqTable) {
    MVMenu::showConfirmationWindow(tr("CONFIRMAREYOUSURE"),
                                   [=] {
                                       if (!MVMenu::isAlive(view)) return;
                                       COMEBACK_SETTINGS = panel->chosen;
                                       reqTable->skip = 1;
                                       Tutorials::reqDelay(view, reqTable, 0);
                                   },
                                   {.globalid = Tutorials::Globalid});
}
void askToRestart(const ElementRef& view, const ReqTable& reqTable) {
    MVMenu::showConfirmationWindow(tr("TUTORIALSRESETGAME"),
                                   [=] {
                                       if (!MVMenu::isAlive(view)) return;
                                       reqTable->skip = -2; // to the step before this one
                                       Tutorials::reqDelay(view, reqTable, 0);
                                   },
                                   {.globalid = Tutorials::Globalid});
}

void addPanel(const PanelRef& panel, const ElementRef& view, const ReqTable& reqTable) {
    panel->view = panel->holder->addChild({.size = {WIN_W / 2 - 20, panelHeight},
                                           .bgColor = MV_MENU_DEFAULT_BG_COLOR,
                                           .shapeType = ROUNDED,
                                           .rounded = {0, 10}});
    placeFrom(*panel->view, WIN_W / 4 + 10, panelTop(*panel));
    double y = 15;
    for (const Comeback::Setting& setting : Comeback::settings(Tutorials::getText("ENDLESS"))) {
        addSetting(panel, setting, y, 90);
        y += 92;
    }
    panel->apply = MVMenu::spawnButton(panel->view, {10, -48, panel->view->size.w - 20, 38}, {},
                                       [=] { applySettings(panel, view, reqTable); });
    for (const ElementRef& choice : panel->choices) choice->setActive(panel->isOpen, true);
}

void addBar(const PanelRef& panel, const ElementRef& view, const ReqTable& reqTable) {
    auto bar = panel->holder->addChild({.pos = {WIN_W / 4, 0},
                                        .size = {WIN_W / 2, barHeight},
                                        .bgColor = MV_MENU_DEFAULT_BG_COLOR,
                                        .shapeType = ROUNDED,
                                        .rounded = {0, 10}});
    const double third = bar->size.w / 3, side = std::min(50., third / 2 - 5);
    auto score = bar->addChild({.pos = {10, 0}, .size = {third - 10, barHeight}});
    score->addCustomDisplay(true, [score = score.get(), label = Tutorials::getText("SCORE")] {
        score->uiText(label + ": " + num(COMEBACK_SCORE), {.align = LEFTMID});
    });
    auto frames = bar->addChild({.pos = {third, 0}, .size = {third, barHeight}});
    if (COMEBACK_SETTINGS.matchframes == Comeback::endless)
        frames->addAdaptedText(Tutorials::getText("ENDLESSMODE"));
    else
        frames->addCustomDisplay(true, [frames = frames.get()] {
            const WorldState& world = UIElement::WorldState;
            frames->uiText(num(std::max(0, world.game_frame - world.match_frame)), {.font = FONTS::BIG});
        });
    const auto addButton = [&](double x, const char* picture, Callback<void()> action) {
        auto button = MVMenu::spawnButton(bar, {x, (barHeight - side) / 2, side, side}, {}, std::move(action));
        button->addChild({.shift = {8, 8}, .bgImage = picture});
        return button;
    };
    panel->settingsButton = addButton(bar->size.w - side - 5, "../textures/menu/general/buttons/settingswhite.tga",
                                      [panel] { togglePanel(panel); });
    addButton(bar->size.w - 2 * side - 10, "../textures/menu/general/buttons/restart.tga",
              [=] { askToRestart(view, reqTable); });
}

void showPanel(const ElementRef& view, const ReqTable& reqTable, const Panel& before = {}) {
    const auto panel = std::make_shared<Panel>(view->addChild({}));
    panel->chosen = before.chosen;
    panel->isOpen = before.isOpen;
    addPanel(panel, view, reqTable);
    addBar(panel, view, reqTable);
    updateApply(panel);
    listen(panel->holder, "resolution_changed", [=] {
        panel->holder->kill();
        showPanel(view, reqTable, *panel);
    });
}

// ---- The steps

void comebackInit() {
    Comeback::reset();
    restart();
}

void practice(const ElementRef& view, const ReqTable& reqTable) {
    Tutorials::CurrentStep->skip = 0;
    usage_event("tutorial5fight");
    Comeback::setStartPose();
    Comeback::reset();

    showPanel(view, reqTable);

    add_hook("draw2d", Tutorials::StepHook, [] { Comeback::follow(1); });
    awaitGameEnd(view, [=] { Tutorials::reqDelay(view, reqTable, 0); });
    add_hook("key_up", Tutorials::StepHook, [] { return isModifierHeld(); });
}

// What the teacher thinks of the score.
void setMessage(const ElementRef& view, const ReqTable& reqTable) {
    constexpr const char* keys[] = {"SENSEIMSGFAIL", "SENSEIMSGEND1", "SENSEIMSGEND2", "SENSEIMSGEND3",
                                    "SENSEIMSGEND4"};
    const int score = COMEBACK_SCORE;
    const char* key = keys[score < 3 ? score : score < 6 ? 3 : 4];
    Tutorials::setStepMessage(key, "SENSEI");
    const std::string* text = Tutorials::getMessage(key);
    const std::string whole = text ? replaced(*text, "%d", num(score)) : "";
    Tutorials::showMessage(view, reqTable, text ? &whole : nullptr, "SENSEI");
}
}

StepFunctions TutorialsInternal::comeback() {
    return {{"ComebackInit", comebackInit},
            {"PracticeCombacks", practice},
            {"SetMessage", setMessage},
            {"SetMod", restart}};
}
