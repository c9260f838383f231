#include "client/base/lines.h"
#include "client/base/outside.h"
#include "client/data/request.h"
#include "client/data/texts.h"
#include "client/events/internal.h"
#include "client/menu/layout.h"
#include "client/menu/lists.h"
#include "client/menu/menu.h"
#include "client/menu/place.h"
#include "client/ui/listen.h"
#include "engine/network.h"

// The panel of the quickest players. Folded, it leaves a strip at the window's edge that tells the best result.

namespace EventScripts {
namespace {

constexpr double width = 300, strip = 25, barHeight = 45, rowHeight = 30;

struct Player {
    std::string name;
    int frames = 0;
};
std::vector<Player> readPlayers(const std::string& reply) {
    std::vector<Player> players;
    for (const std::string_view line : linesOf(reply)) {
        if (line.empty() || line.starts_with("#INFO")) continue;
        LineReader reader(line);
        Player player;
        reader >> player.name >> player.frames;
        if (reader.ok) players.push_back(std::move(player));
    }
    return players;
}

struct Toplist {
    ElementRef view, panel;
    ScrollableList list;
    std::optional<bool>* chosen;

    // In a narrow window it would lie over the goal, which a run begins with on the fighter's right.
    bool isUnfolded() const { return chosen->value_or(view->size.w / 2 - width >= 0.4 * view->size.h); }
    double foldedBy() const { return (panel->shift.x - (view->size.w - width - SAFE_X)) / (width - strip); }
    void addFoldButton() const;
    void addBar() const;
    void request() const;
    void tell(const std::string& text) const;
    void show(const std::vector<Player>& players) const;
    void showBest(int frames) const;
};

void Toplist::addFoldButton() const {
    const ButtonColors colors = {MV_MENU_DEFAULT_BG_COLOR, MV_MENU_DEFAULT_DARKER_COLOR, MV_MENU_DEFAULT_DARKEST_COLOR};
    auto button = MVMenu::spawnButton(
        list.firstBar, {0, 0, strip, barHeight}, {}, [t = *this] { *t.chosen = !t.isUnfolded(); }, colors);
    button->addCustomDisplay([t = *this, button = button.get(), folded = isUnfolded() ? 0. : 1.]() mutable {
        const double step = UIElement::frames / 18, before = folded;
        folded = std::clamp(folded + (t.isUnfolded() ? -step : step), 0., 1.);
        if (folded != before)
            placeFrom(*t.panel, t.view->size.w - SAFE_X - width + folded * (width - strip), t.panel->shift.y);
        drawTriangle(*button, strip / 3, 270 - 180 * folded);
    });
}
void Toplist::addBar() const {
    const auto [folding, title, reloading] = inColumns(list.firstBar, {strip, REST, strip});
    MVMenu::spawnLabel(list.firstBar, Area(title, 0, 5), tr("EVENTSQUICKESTPLAYERS"));
    auto reload =
        MVMenu::spawnButton(list.firstBar, reloading, {},
                            [t = *this] {
                                t.panel->kill();
                                spawnToplist(t.view, *t.chosen);
                            },
                            {MV_MENU_DEFAULT_BG_COLOR, MV_MENU_DEFAULT_DARKER_COLOR, MV_MENU_DEFAULT_DARKEST_COLOR});
    addPart(reload, centred(reload, strip - 4), {.bgImage = "../textures/menu/general/buttons/reload.tga"});
}

void Toplist::request() const {
    Request::send(
        {.call = [event =
                      Tutorials::CurrentTutorial] { download_server_info("event_toplist" + param("event", event)); },
         .name = "fetch_toplist",
         .during = MVMenu::displayLoadingMark(list.listingHolder, tr("EVENTSLOADINGTOPLIST")).view,
         .success = [t = *this](const std::string& reply) { t.show(readPlayers(reply)); },
         .refused = [t = *this](const std::string& why) { t.tell(why); },
         .failure = [t = *this] { t.tell(tr("EVENTSTOPLISTERROR")); }});
}
void Toplist::tell(const std::string& text) const {
    const Area place = inColumns(list.listingHolder, {strip, REST, 5})[1];
    MVMenu::spawnLabel(list.listingHolder, Area(place, 0, 10), text, {.maxscale = 0.8});
}

void Toplist::show(const std::vector<Player>& players) const {
    if (players.empty()) return tell(tr("EVENTSTOPLISTEMPTY"));
    const auto build = [players, holder = list.listingHolder](size_t place) {
        const Player& player = players[place];
        const ElementRef row = addRow(holder, rowHeight, place);
        const auto [name, frames] = inColumns(Area(row, 10, 2).takeTop(25), {REST, REST}, 10);
        MVMenu::spawnLabel(row, name, player.name, {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.7});
        MVMenu::spawnLabel(row, frames, num(player.frames) + " " + tr("EVENTSFRAMES"),
                           {.font = FONTS::LMEDIUM, .align = RIGHTMID, .maxscale = 0.7});
        addPart(row, Area(row, 25, 0.5).takeBottom(0.5), {.bgColor = {1, 1, 1, 0.2}});
        return row;
    };
    MVMenu::scrollRows(list, RowsOnDemand{players.size(), rowHeight, build});
    showBest(players[0].frames);
}
// It reads upward.
void Toplist::showBest(int frames) const {
    const std::string text = tr("EVENTSTOPSPEED") + " " + num(frames) + " " + tr("EVENTSFRAMES");
    const double height = panel->size.h - barHeight;
    auto label = panel->addChild({.pos = {0, barHeight}, .size = {strip, height}, .bgColor = MV_MENU_DEFAULT_BG_COLOR});
    auto line = label->addChild({.size = {height, strip}});
    placeFrom(*line, (strip - height) / 2, (height - strip) / 2);
    line->addCustomDisplay([t = *this, label = label.get(), line = line.get(), text] {
        const double alpha = t.foldedBy();
        label->bgColor->a = alpha;
        line->uiText(text, {.font = FONTS::MEDIUM, .scale = 0.8, .angle = -90, .col1 = Color{1, 1, 1, alpha}});
    });
}
}
void spawnToplist(const ElementRef& view, std::optional<bool>& isUnfolded) {
    Toplist t{.view = view, .chosen = &isUnfolded};
    const double height = std::min(400., view->size.h - 200);
    t.panel = view->addChild({.size = {width, height}, .bgColor = MV_MENU_DEFAULT_BG_COLOR, .interactive = true});
    placeFrom(*t.panel, view->size.w - SAFE_X - (t.isUnfolded() ? width : strip), 20);
    t.list = MVMenu::prepareScrollableList(
        t.panel, {.firstBarSize = barHeight, .secondBarSize = 14, .accentColor = MV_MENU_DEFAULT_BG_COLOR});
    t.addFoldButton();
    t.addBar();
    t.request();
    listen(t.panel, "resolution_changed", [t] {
        t.panel->kill();
        spawnToplist(t.view, *t.chosen);
    });
}
}
