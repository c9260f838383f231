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

// Half of the window is the bar's, and in very narrow ones as much as its numbers need.
double barMargin() { return std::clamp((WIN_W - 500) / 2, 0., WIN_W / 4); }
double panelTop(const Panel& panel) { return panel.isOpen ? 60 : barHeight - panelHeight; }

void updateApply(const PanelRef& panel) {
    const bool canApply = !(panel->chosen == COMEBACK_SETTINGS);
    panel->apply->kill(true);
    panel->apply->addAdaptedText(canApply ? tr("SETTINGSAPPLY") : tr("SETTINGSNOCHANGES"));
    panel->apply->setActive(canApply && panel->isOpen, true);
}

void addSetting(const PanelRef& panel, const Comeback::Setting& setting, const Area& place) {
    auto [title, choices] = inRows(place, {45, 37});
    choices.takeRight(5);
    MVMenu::spawnTitle(panel->view, title, setting.name, 0.5);
    for (size_t i = 0; const Area& column : inColumns(choices, setting.choices.size(), 5)) {
        const Comeback::Choice& choice = setting.choices[i++];
        auto button =
            MVMenu::spawnButton(panel->view, column, {}, [panel, field = setting.field, value = choice.value] {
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
    panel->view = panel->holder->addChild({.size = {WIN_W - 2 * barMargin() - 20, panelHeight},
                                           .bgColor = MV_MENU_DEFAULT_BG_COLOR,
                                           .shapeType = ROUNDED,
                                           .rounded = {0, 10}});
    placeFrom(*panel->view, barMargin() + 10, panelTop(*panel));
    Area free(panel->view, 10, 15);
    for (const Comeback::Setting& setting : Comeback::settings(Tutorials::getText("ENDLESS")))
        addSetting(panel, setting, free.takeTop(82, 10));
    panel->apply = MVMenu::spawnButton(panel->view, Area(panel->view, 10, 10).takeBottom(38), {},
                                       [=] { applySettings(panel, view, reqTable); });
    for (const ElementRef& choice : panel->choices) choice->setActive(panel->isOpen, true);
}

void addBar(const PanelRef& panel, const ElementRef& view, const ReqTable& reqTable) {
    auto bar = addPart(panel->holder, Area({0, 0, WIN_W, barHeight}, barMargin()),
                       {.bgColor = MV_MENU_DEFAULT_BG_COLOR, .shapeType = ROUNDED, .rounded = {0, 10}});
    auto [scorePlace, framesPlace, buttons] = inColumns(bar, {REST, REST, REST});
    scorePlace.takeLeft(10);
    auto score = addPart(bar, scorePlace);
    score->addCustomDisplay(true, [score = score.get(), label = Tutorials::getText("SCORE")] {
        score->uiText(label + ": " + num(COMEBACK_SCORE), {.align = LEFTMID});
    });
    auto frames = addPart(bar, framesPlace);
    if (COMEBACK_SETTINGS.matchframes == Comeback::endless)
        frames->addAdaptedText(Tutorials::getText("ENDLESSMODE"));
    else
        frames->addCustomDisplay(true, [frames = frames.get()] {
            const WorldState& world = UIElement::WorldState;
            frames->uiText(num(std::max(0, world.game_frame - world.match_frame)), {.font = FONTS::BIG});
        });
    const double side = std::min(50., buttons.w / 2 - 5);
    buttons.takeRight(5);
    const auto addButton = [&](const char* picture, Callback<void()> action) {
        const Area place = centred(buttons.takeRight(side, 5), side);
        auto button = MVMenu::spawnButton(bar, place, {}, std::move(action));
        button->addChild({.shift = {8, 8}, .bgImage = picture});
        return button;
    };
    panel->settingsButton =
        addButton("../textures/menu/general/buttons/settingswhite.tga", [panel] { togglePanel(panel); });
    addButton("../textures/menu/general/buttons/restart.tga", [=] { askToRestart(view, reqTable); });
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
