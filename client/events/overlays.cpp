#include "client/base/helpers.h"
#include "client/data/texts.h"
#include "client/events/internal.h"
#include "client/menu/menu.h"
#include "client/menu/window.h"
#include "client/touch/touch.h"
#include "client/ui/keys.h"
#include "engine/draw.h"
#include "engine/game.h"
#include "engine/platform.h"

// What lies over the game during a run: fades, the task window's toggle, the game's rules.

using namespace Tutorials;

namespace EventScripts {
namespace {

ElementRef mvOutOverlay, taskToggle;

void fade(const ElementRef& view, const ReqTable& reqTable, bool out) {
    const RequirementRef requirement = addRequirement("transition", reqTable);
    if (mvOutOverlay) mvOutOverlay->kill();
    const ElementRef cover = (out ? MainView : view)->addChild({.size = view->size});
    if (out) mvOutOverlay = cover;
    cover->addCustomDisplay(true, [=, cover = cover.get(), white = 0.]() mutable {
        white = std::min(white + 0.02 * UIElement::frames, 1.);
        set_color(1, 1, 1, out ? white : 1 - white);
        draw_quad(cover->pos.x, cover->pos.y, cover->size.w, cover->size.h);
        if (white < 1 || requirement->ready) return;
        if (!out) cover->kill();
        meet(reqTable, requirement);
    });
}
}

void introOverlay(const ElementRef& view, const ReqTable& reqTable) { fade(view, reqTable, false); }
void outroOverlay(const ElementRef& view, const ReqTable& reqTable) { fade(view, reqTable, true); }

// ---- Triangles that turn round when something is folded

void drawTriangle(const UIElement& in, double radius, double angle) {
    setColor(UICOLORWHITE);
    draw_disk(in.pos.x + in.size.w / 2, in.pos.y + in.size.h / 2, 0, radius, 3, 1, 60 + angle, 360, 0);
}

void spawnTaskToggle(std::optional<double> foldsAfter) {
    if (MVMenu::isAlive(taskToggle)) return;
    const ElementRef& window = TaskViewHolder.view;
    const double side = window->size.h;
    taskToggle = window->addChild({.pos = {window->size.w, 0},
                                   .size = {side, side},
                                   .bgColor = withAlpha(MV_MENU_DEFAULT_BG_COLOR, 0.7),
                                   .hoverColor = MV_MENU_DEFAULT_BG_COLOR,
                                   .pressedColor = MV_MENU_DEFAULT_DARKEST_COLOR,
                                   .interactive = true});
    struct State {
        bool isOpen = true;
        double angle = 90;
        std::optional<double> foldsAt;
    };
    const auto state = std::make_shared<State>();
    if (foldsAfter) state->foldsAt = UIElement::clock + *foldsAfter;
    const auto toggle = [state] {
        state->foldsAt.reset();
        state->isOpen = !state->isOpen;
        showTaskWindow(std::make_shared<TutorialStepRequirements>(), !state->isOpen, true);
    };
    taskToggle->addMouseUpHandler(toggle);
    taskToggle->addCustomDisplay([=, e = taskToggle.get()] {
        const double turn = 10 * UIElement::frames; // in degrees
        state->angle = state->isOpen ? std::max(state->angle - turn, 90.) : std::min(state->angle + turn, 270.);
        drawTriangle(*e, e->size.w / 5, state->angle);
        if (state->foldsAt && UIElement::clock > *state->foldsAt) toggle();
    });
}

// ---- The rules window

namespace {

using Row = std::pair<std::string, std::string>;

std::vector<Row> ruleRows() {
    const GameRules rules = get_game_rules();
    const auto isOn = [](int rule) { return rule ? tr("SETTINGSENABLED") : tr("SETTINGSDISABLED"); };
    std::vector<Row> rows = {{tr("EVENTSRULEMOD"), rules.mod.substr(rules.mod.rfind('/') + 1)},
                             {tr("EVENTSRULEGRAVITY"), rules.gravity.substr(rules.gravity.rfind(' ') + 1)},
                             {tr("EVENTSRULEDISMEMBERMENT"), isOn(rules.dismemberment)}};
    if (rules.dismemberment) rows.emplace_back(tr("EVENTSRULEDMTHRESHOLD"), num(rules.dismemberthreshold));
    rows.emplace_back(tr("EVENTSRULEFRACTURE"), isOn(rules.fracture));
    if (rules.fracture) rows.emplace_back(tr("EVENTSRULEFRACTHRESHOLD"), num(rules.fracturethreshold));
    rows.emplace_back(tr("EVENTSRULEGRIP"), isOn(rules.grip));
    return rows;
}

void fillRules(const ElementRef& overlay, bool closesByClick) {
    const double height = std::max(250., WIN_H / 4), bar = std::min(40., height / 5);
    auto panel = addPart(overlay, centred(overlay, WIN_W / 2, height),
                         {.bgColor = MV_MENU_DEFAULT_BG_COLOR, .shapeType = ROUNDED, .rounded = 5});
    const auto [title, table] = inRows(Area(panel, 20, 10), {bar, REST}, 10);
    MVMenu::spawnTitle(panel, Area(title, 30), tr("MAINMENUGAMERULESNAME"));
    if (closesByClick)
        MVMenu::spawnCloseButton(panel, Area(panel, 5, 5).takeTop(bar).takeRight(bar), [overlay] { overlay->kill(); });
    const std::vector<Row> rows = ruleRows();
    for (size_t i = 0; const Area& row : inRows(table, rows.size())) {
        const auto [rule, value] = inColumns(row, {REST, REST}, 20);
        MVMenu::spawnLabel(panel, rule, rows[i].first, {.font = FONTS::LMEDIUM, .align = RIGHTMID, .maxscale = 0.8});
        MVMenu::spawnLabel(panel, value, rows[i++].second, {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.8});
    }
}
ElementRef showRules(bool closesByClick) {
    const ElementRef overlay =
        MVMenu::spawnWindowOverlay({.withMouseHandler = closesByClick, .globalid = Tutorials::Globalid});
    MVMenu::keepFilled(overlay, [=, o = overlay.get()] { fillRules(o->shared_from_this(), closesByClick); });
    return overlay;
}
}

RulesWindow::RulesWindow(const ElementRef& view, RulesKey key) : key(key), state(std::make_shared<State>()) {
    view->atEnd([state = state] {
        if (state->overlay) state->overlay->kill();
    });
}
bool RulesWindow::pressKey(int pressed) const {
    if (pressed != 'g' || HeldWithKey.ctrl != (key == RulesKey::TOGGLES_WITH_CTRL)) return false;
    const bool isOpen = MVMenu::isAlive(state->overlay);
    if (!isOpen)
        state->overlay = showRules(key == RulesKey::TOGGLES);
    else if (key != RulesKey::HOLDS)
        state->overlay->kill();
    return true;
}
bool RulesWindow::releaseKey(int released) const {
    if (released != 'g' || key != RulesKey::HOLDS || !MVMenu::isAlive(state->overlay)) return false;
    state->overlay->kill();
    return true;
}

constexpr double replayButtonWidth = 290;
double replayButtonLeft() { // beside the touch HUD's buttons
    return WIN_W - replayButtonWidth - (is_mobile() ? 3.3 * MVHud::DefaultButtonSize() : SAFE_X);
}
void spawnReplayButton(const ElementRef& view, Callback<void()> choose) {
    constexpr double width = replayButtonWidth, height = 40;
    auto button =
        MVMenu::spawnButton(view, {replayButtonLeft() - WIN_W, -height - 15, width, height}, {}, std::move(choose),
                            {MV_MENU_DEFAULT_BG_COLOR, MV_MENU_DEFAULT_DARKER_COLOR, MV_MENU_DEFAULT_DARKEST_COLOR});
    MVMenu::spawnLabel(button, {10, 5, 235, 30},
                       is_mobile() ? tr("EVENTSLOADREPLAYTOUCH") : tr("EVENTSLOADCUSTOMREPLAY"));
    MVMenu::spawnCloseButton(button, {254, 4, 32, 32}, [button] { button->kill(); });
    MVMenu::keepPlaced(button,
                       [](const Area& view) { return Area(replayButtonLeft(), view.h - height - 15, width, height); });
}
}
