#include "client/base/helpers.h"
#include "client/data/player.h"
#include "client/menu/menu.h"
#include "client/tools/internal.h"
#include "engine/console.h"
#include "engine/keyboard.h"

// The flame forge: a window over the game in which flames are designed, looked for and kept. The fighter wears what it
// shows, until it is closed.

namespace {

using namespace Flames;

const Tools::WindowPlace FLAMES_MENU_POS;
const Shared<double> FLAMES_LIST_SHIFT = 0.;

void send(int setting, int value) { set_flame_setting(setting, value, FLAMES_CURRENT_FLAMEID); }

void showPrice(const WindowRef& w) {
    w->price->addAdaptedText(tr("FLAMESPRICEESTIMATE") + ": " + num(getFlameCostEstimate(currentFlame())) + " QC",
                             {.maxscale = 0.8});
}

void showFlame() {
    if (FLAMES_MENU_MODE == FLAMES_MODE_BROWSER) return sendPreview();
    const FlameSettings& flame = currentFlame();
    for (size_t id = 0; id < flame.size(); ++id) {
        const auto depends = getFlameParameters()[id].depends;
        if (flame[id] && (!depends || flame[size_t(*depends)] == 1)) send(int(id), *flame[id]);
    }
}

// ---- The editor

void spawnFlameSettings(const WindowRef& w);

void addHeading(const WindowRef& w, std::string_view text) {
    w->addRow()->addChild({.shift = {10, 6}})->addAdaptedText(text, {.align = LEFTMID, .maxscale = 0.9});
}

void addControl(const WindowRef& w, int setting) {
    const FlameParameter& parameter = getFlameParameters()[size_t(setting)];
    FlameSettings& flame = currentFlame();
    if (parameter.depends && flame[size_t(*parameter.depends)] != 1) return;
    const int value = *flame[size_t(setting)];
    const auto change = [w, setting](int next) {
        currentFlame()[size_t(setting)] = next;
        send(setting, next);
        showPrice(w);
    };
    const ElementRef row = w->addRow();
    auto [name, control] = inColumns({row, 10, 4}, {std::min(row->size.w / 3, 180.) - 10, REST}, 10);
    if (parameter.depends) name.takeLeft(10);
    MVMenu::spawnLabel(row, name, parameter.label(),
                       {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = parameter.depends ? 0.55 : 0.65});
    if (parameter.toggle) {
        constexpr double side = 26;
        const auto box = addPart(row, centred(control.takeLeft(side), side), {.shapeType = ROUNDED, .rounded = 4});
        MVMenu::spawnToggle2(box, {}, value == 1, [=](bool on) {
            change(on);
            if (hasDependency(setting)) spawnFlameSettings(w);
        });
    } else {
        SliderCallbacks callbacks{.sliderFunc = [change, setting](double to) {
            if (const int whole = int(std::floor(to)); currentFlame()[size_t(setting)] != whole) change(whole);
        }};
        if (parameter.isBodyPart())
            callbacks.sliderLabelFunc = [](double part) {
                const std::string name = bodyPartName(int(std::floor(part)));
                return name.empty() ? "?" : name;
            };
        MVMenu::spawnSlider2(row, control, value,
                             {.minValue = double(parameter.min),
                              .maxValue = double(parameter.max),
                              .textWidth = 40,
                              .boundParent = w->list.listingView},
                             std::move(callbacks));
    }
    send(setting, value);
}

void spawnFlameSettings(const WindowRef& w) {
    w->list.listingHolder->kill(true);
    fill(currentFlame());
    for (const FlameGroup& group : getFlameGroups()) {
        addHeading(w, tr(group.heading));
        for (const int setting : group.settings) addControl(w, setting);
    }
    showPrice(w);
    Tools::scrollRowsInPlace(w->list, w->rows(), FLAMES_LIST_SHIFT);
}

void askForName() {
    MVMenu::showConfirmationWindowInput([] { return tr("FLAMESSAVINGFLAME"); }, [] { return tr("FLAMESFLAMENAME"); },
                                        [] { return tr("FLAMESSAVINGEMPTYDATE"); },
                                        [flame = currentFlame()](const std::string& name) { store(name, flame); },
                                        {.globalid = MV_MENU_HUB_GLOBALID});
}

// ---- The frame

void addBottomBar(const WindowRef& w) {
    const ElementRef& bar = w->list.secondBar;
    bar->kill(true);
    const auto [top, buttons, margin] = inRows(bar, {REST, 33, 5});
    const auto [left, right] =
        inColumns({buttons, 5, 0}, {REST, (FLAMES_MENU_MODE == FLAMES_MODE_FORGER ? 2 : 1) * REST});
    const auto addButton = [&](const Area& place, std::string_view text, Callback<void()> action) {
        MVMenu::spawnButton(bar, Area(place, 2, 0), text, std::move(action), MV_MENU_BUTTON_TRANS);
    };
    const auto open = [&](const Area& place, std::string_view text, int mode) {
        addButton(place, text, [w, mode] { showMode(w, mode); });
    };
    switch (FLAMES_MENU_MODE) {
    case FLAMES_MODE_FORGER:
        w->price = addPart(bar, {top, 10, 3});
        open(left, tr("FLAMESBROWSE"), FLAMES_MODE_BROWSER);
        addButton(right, tr("FLAMESFORGEFLAME"), forge);
        break;
    case FLAMES_MODE_BROWSER:
        addSearch(w, addPart(bar, {top, 7, 4}));
        open(left, tr("FLAMESFORGERTITLE"), FLAMES_MODE_FORGER);
        open(right, tr("FLAMESSTOREDFLAMES"), FLAMES_MODE_BROWSER_STORED);
        break;
    default:
        open(left, tr("FLAMESFORGERTITLE"), FLAMES_MODE_FORGER);
        open(right, tr("FLAMESBROWSERTITLE"), FLAMES_MODE_BROWSER);
    }
}

void addTopBar(const WindowRef& w) {
    const ElementRef& bar = w->list.firstBar;
    Area rest(bar, 8, 7);
    const Area choice = rest.takeRight(std::min(170., bar->size.w * 0.38), 6), save = rest.takeRight(rest.h, 6);
    std::vector<DropdownElement> slots;
    for (int slot = 0; slot < FlameSlots; ++slot)
        slots.push_back({.text = tr("FLAMESSLOTID") + " " + num(slot + 1), .action = [w, slot] {
                             FLAMES_CURRENT_FLAMEID = slot;
                             if (FLAMES_MENU_MODE != FLAMES_MODE_BROWSER_STORED) showMode(w, FLAMES_MENU_MODE);
                         }});
    MVMenu::spawnDropdown(
        addPart(bar, choice, {.bgColor = MV_MENU_DEFAULT_DARKEST_COLOR, .shapeType = ROUNDED, .rounded = 4}),
        std::move(slots),
        {.selectedItem = FLAMES_CURRENT_FLAMEID, .textSettings = {.scale = 0.7}, .listTextSettings = {.scale = 0.7}});
    w->save = Tools::spawnIconButton(bar, save, "../textures/menu/general/buttons/savewhite.tga", askForName,
                                     MV_MENU_BUTTON_TRANS);
    w->title = addPart(bar, {rest, 2, -2, 0, -2});
}
}

FlameSettings& Flames::currentFlame() { return (*FLAMES_PARAMETERS)[size_t(FLAMES_CURRENT_FLAMEID)]; }

void Flames::showMode(const WindowRef& w, int mode) {
    if (!MVMenu::isAlive(w->title)) return; // an answer came late
    FLAMES_MENU_MODE = mode;
    addBottomBar(w);
    w->save->setVisible(mode == FLAMES_MODE_FORGER, true);
    const std::string& title = mode == FLAMES_MODE_FORGER    ? tr("FLAMESFORGERTITLE")
                               : mode == FLAMES_MODE_BROWSER ? tr("FLAMESBROWSERTITLE")
                                                             : tr("FLAMESSTOREDFLAMES");
    w->title->addAdaptedText(title, {.align = LEFTMID});
    mode == FLAMES_MODE_FORGER    ? spawnFlameSettings(w)
    : mode == FLAMES_MODE_BROWSER ? spawnBrowseMenu(w)
                                  : spawnBrowseMenuStored(w);
}

static void fillWindow(const WindowRef& w, const MoveableWindow& window) {
    const double side = window.grip->size.h;
    const auto button = MVMenu::spawnButton(window.grip->parent, {-2 * side, 0, side, side}, {}, minimize);
    addPart(button, Area(button, 8, 8).takeBottom(3), {.bgColor = UICOLORWHITE});
    w->list = MVMenu::prepareScrollableList(window.view, {.firstBarSize = 50, .secondBarSize = 80, .scrollSize = 15});
    addTopBar(w);
    showMode(w, FLAMES_MENU_MODE);
}
void Flames::showMain() {
    usage_event("flameforge");
    FLAMES_MENU_MINIMIZED = false;
    buildParameters();
    Tools::openWindow(
        FLAMES_MENU_MAIN_ELEMENT, FLAMES_MENU_POS,
        {.size = [] { return UIElementSize(std::min(600., WIN_W / 2), WIN_H * 3 / 4); },
         .fill = [w = std::make_shared<Window>()](const MoveableWindow& window) { fillWindow(w, window); }},
        [] {
            if (!FLAMES_MENU_MINIMIZED) recoverPlayerFlames();
        });
    ProfileChanged.listen(FLAMES_MENU_MAIN_ELEMENT, showFlame); // the fighter may wear his own clothes again
}

void Flames::minimize() {
    FLAMES_MENU_MINIMIZED = true;
    Tools::closeWindow(FLAMES_MENU_MAIN_ELEMENT);
}
void Flames::quit() {
    const bool wasOpen = FLAMES_MENU_MAIN_ELEMENT != nullptr;
    FLAMES_MENU_MINIMIZED = false;
    Tools::closeWindow(FLAMES_MENU_MAIN_ELEMENT);
    if (!wasOpen) recoverPlayerFlames();
}
void Flames::toggle() {
    if (FLAMES_MENU_MAIN_ELEMENT) return get_shift_key_state() > 0 ? minimize() : quit();
    if (!FLAMES_MENU_MINIMIZED) storeCurrentFlames();
    showMain();
}
