#include "client/base/characters.h"
#include "client/base/helpers.h"
#include "client/data/texts.h"
#include "client/tools/internal.h"
#include "client/ui/lend.h"
#include "client/ui/text.h"
#include "engine/console.h"
#include "engine/game.h"
#include "engine/options.h"
#include "engine/world.h"

// The rules of the game that is played, to be changed for the next one.

namespace {

using namespace Gamerules;

const Tools::WindowPlace rulesPlace;

struct OpenRules {
    ScrollableList list;
    ElementRef title;
    Shared<std::string> search = {};
    std::vector<Gamerule> rules = getRules();
    std::shared_ptr<GameruleChanges> changedValues = std::make_shared<GameruleChanges>();
    Shared<double> place = 0.;
    std::map<std::string, ElementRef> controls = {};
};
using OpenRulesRef = std::shared_ptr<OpenRules>;

std::string titleOf(const std::string& search) {
    constexpr int longest = 16;
    std::string title = tr("MAINMENUGAMERULESNAME");
    if (search.empty()) return title;
    const bool isLong = countCharacters(search) > longest;
    return title + ": \"" + (isLong ? withSign(shortened(search, longest), "...") : search) + "\"";
}

void spawnMainList(const OpenRulesRef& w) {
    const std::string& search = *w->search;
    w->title->addAdaptedText(titleOf(search),
                             {.font = FONTS::BIG, .align = LEFTMID, .maxscale = MVMenu::headingScale(0.6)});
    const auto typedInto =
        std::ranges::find_if(w->controls, [](const auto& c) { return c.second->keyboard && c.second->textfield; });
    const std::string focus = typedInto == w->controls.end() ? "" : typedInto->first;
    w->list.listingHolder->kill(true);
    Editors editors{.list = w->list, .changedValues = w->changedValues, .rebuild = [w] { spawnMainList(w); }};
    for (const Gamerule& rule : w->rules)
        if (isListed(rule, search, w->rules, *w->changedValues)) editors.showGamerule(rule);
    Tools::scrollRowsInPlace(w->list, w->list.listingHolder->child, w->place);
    w->controls = editors.controls;
    if (const auto field = w->controls.find(focus); field != w->controls.end()) field->second->btnDown(1, 0, 0);
}

void readRules(const OpenRulesRef& w) {
    w->rules = getRules();
    spawnMainList(w);
}

bool restartsGame() { return get_option("grnewgame") == 1; }
void setRestart(bool on) {
    set_option("grnewgame", on);
    saveOptions();
}

// A room's server needs a moment to hear of the rules.
void restart() {
    if (get_world_state().game_type != GameType::MULTIPLAYER) return start_new_game();
    const auto wait = UIElement::make({});
    listen(wait, "pre_draw", [wait, start = UIElement::clock] {
        if (UIElement::clock < start + 0.5) return;
        wait->kill();
        runCmd("reset");
    });
}

void applyChanges(const OpenRulesRef& w) {
    Gamerules::apply(w->rules, *w->changedValues);
    w->changedValues->clear();
    if (!restartsGame()) return readRules(w);
    Gamerules::Quit();
    restart();
}

void fillRules(const OpenRulesRef& w, const ElementRef& view) {
    w->list = MVMenu::prepareScrollableList(view, {.firstBarSize = 50, .secondBarSize = 75});
    const ElementRef &top = w->list.firstBar, &bottom = w->list.secondBar;
    w->title = top->addChild({.shift = {10, 5}});
    Tools::spawnSearchField(w->list, w->search, [w] { spawnMainList(w); });
    const auto [option, apply] = inColumns(Area(bottom, 5, 5).takeBottom(30), {REST, REST}, 10);
    Tools::spawnOption(bottom, option, tr("GAMERULESRESTARTGAME"), restartsGame(), setRestart);
    MVMenu::spawnButton(
        bottom, apply, tr("WORDAPPLY"), [w] { applyChanges(w); }, MV_MENU_BUTTON_TRANS);
    spawnMainList(w);
    listen(view, "new_game", [w] { readRules(w); });
}
}

void Gamerules::showMain() {
    usage_event("gamerules");
    Tools::openWindow(
        MainElement, rulesPlace,
        {.fill = [w = std::make_shared<OpenRules>()](const MoveableWindow& window) { fillRules(w, window.view); }});
}
void Gamerules::Quit() { Tools::closeWindow(MainElement); }
