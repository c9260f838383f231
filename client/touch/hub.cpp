#include "client/base/helpers.h"
#include "client/menu/place.h"
#include "client/rooms/rooms.h"
#include "client/tools/tools.h"
#include "client/touch/internal.h"
#include "client/tutorials/tutorials.h"
#include "engine/console.h"
#include "engine/files.h"
#include "engine/game.h"

// The hub button at the bottom right, and the panel that it opens: the tools, the way to the main menu, and what suits
// the moment.

using namespace MVHudInternal;

namespace {

constexpr double margin = 10, gap = 20, menuHeight = 50;

ElementRef holder, dynamicButtons; // of the panel, hidden while it is closed; of what suits the moment

double edge() { return std::max(SAFE_Y, gap); }

void toggleHub(bool isOpen) {
    const double width = MVHud::HubSize().w;
    if (isOpen) {
        MVHud::reloadHubDynamicButtons(true);
        holder->moveTo(width);
    }
    slidePanel(holder, {isOpen ? 0 : width + SAFE_X, 0}, isOpen);
}
Callback<void()> closeAnd(Callback<void()> action) {
    return [action] {
        toggleHub(false);
        action();
    };
}

// ---- What is always there

ElementRef addPanel(const ElementRef& parent) {
    const UIElementSize size = MVHud::HubSize();
    return parent->addChild({.pos = {-size.w - SAFE_X, 0},
                             .size = {size.w + SAFE_X, size.h},
                             .bgColor = {1, 1, 1, 0.7},
                             .uiColor = UICOLORWHITE,
                             .interactive = true});
}
double panelWidth() { return MVHud::HubSize().w - 2 * margin; }
double toolSide() {
    constexpr int tools = 4;
    return panelWidth() / tools - margin * (tools - 1) / tools;
}

void addTool(const ElementRef& view, const Rect& rect, std::string_view title, const char* icon,
             Callback<void()> action) {
    constexpr double titleHeight = 30;
    const ElementRef button = view->addChild({.pos = {rect.x, rect.y},
                                              .size = {rect.w, rect.h},
                                              .bgImage = "../textures/menu/button_backdrop.tga",
                                              .imageColor = MV_MENU_DEFAULT_BG_COLOR,
                                              .imageHoverColor = MV_MENU_DEFAULT_DARKER_ORANGE,
                                              .imagePressedColor = MV_MENU_DEFAULT_DARKER_ORANGE,
                                              .disableUnload = true,
                                              .interactive = true});
    const double side = rect.w - 2 * margin;
    button->addChild({.pos = {margin, 2}, .size = {side, side}, .bgImage = icon, .disableUnload = true});
    MVMenu::spawnLabel(button, {5, -titleHeight, rect.w - 10, titleHeight}, title,
                       {.font = FONTS::LMEDIUM, .maxscale = 0.8});
    button->addMouseUpHandler(std::move(action));
}

void addMoveMemory(const ElementRef& view, Callback<void()> action) {
    addTool(view, {margin, edge(), toolSide(), toolSide()}, tr("MOVEMEMORYTITLE"),
            "../textures/menu/general/movememory_icon.tga", std::move(action));
}
void toggleMoveMemory() { MoveMemory::MainElement ? MoveMemory::Quit() : MoveMemory::showMain(); }

void addTools(const ElementRef& view) {
    const auto run = [](const char* script) { return [script] { runCmd("ls " + std::string(script)); }; };
    addMoveMemory(view, closeAnd(toggleMoveMemory));
    double x = margin;
    const auto add = [&](std::string_view title, const char* icon, Callback<void()> action) {
        x += toolSide() + margin;
        addTool(view, {x, edge(), toolSide(), toolSide()}, tr(title), icon, closeAnd(std::move(action)));
    };
    add("MAINMENUMODLISTNAME"_key, "../textures/menu/general/mods_icon.tga", run("system/mods"));
    add("MAINMENUGAMERULESNAME"_key, "../textures/menu/general/gamerules_icon.tga", run("system/gamerules"));
    add("SHADERSATMOSNAME"_key, "../textures/menu/general/shaders_icon.tga", run("system/atmo"));
}

void addMenuButton(const ElementRef& view, Callback<void()> action) {
    MVMenu::spawnButton(view, {margin, view->size.h - edge() - menuHeight, panelWidth(), menuHeight},
                        "> " + tr("MOBILEHUDTOMAINMENU"), std::move(action));
}

// ---- What suits the moment

struct HudDynamicButtonData {
    std::string title;
    TouchIcon icon;
    Callback<void()> action;
    bool isOffered = true;
};

void saveMod() {
    const std::string mod = get_gamerule("mod"), name = mod.substr(mod.find_last_of("/\\") + 1);
    const bool isSaved = export_mod("data/mod/downloads/" + name);
    MVMenu::showStatusMessage(isSaved ? name + " " + tr("MOBILEHUDSAVEMODSUCCESS")
                                      : tr("MOBILEHUDSAVEMODFAILURE") + " " + name);
}

std::vector<HudDynamicButtonData> listButtons() {
    constexpr size_t mostMoves = 2;
    constexpr double cell = 128;
    const auto icon = [](const char* name) { return TouchIcon{"../textures/menu/general/" + std::string(name)}; };
    const auto tellServer = [](const char* command) { return [command] { runCmd(command, true); }; };
    const auto queueIcon = [&](double x) {
        TouchIcon both = icon("spectate_joinqueue_icon.tga");
        both.atlas = {x, 0, cell, cell};
        return both;
    };

    std::vector<HudDynamicButtonData> buttons;
    for (const MemoryMove& move : MoveMemory::getSuggestedMoves())
        if (buttons.size() < mostMoves)
            buttons.push_back({move.name, icon("movememory_icon.tga"), [move] { MoveMemory::playMove(move); },
                               players_accept_input()});
    const auto me = QueueList::getCurrentPlayerInfo();
    const std::string mod = get_gamerule("mod");
    const bool isFromRoom = mod.starts_with('/') || mod.starts_with('\\');
    buttons.push_back({tr("MOBILEHUDHUBSPECTATE"), queueIcon(0), tellServer("spec"), me && !me->spectator});
    buttons.push_back({tr("MOBILEHUDHUBJOINQUEUE"), queueIcon(cell), tellServer("enter"), me && me->spectator});
    buttons.push_back(
        {tr("REPLAYSSAVEREPLAY"), icon("buttons/savewhite.tga"), [] { runCmd("ls system/replay_save"); }});
    buttons.push_back({tr("MOBILEHUDSAVEMOD"), icon("buttons/download.tga"), saveMod,
                       get_world_state().game_type != 1 && isFromRoom});
    return buttons;
}

void addDynamicButton(const Rect& rect, const HudDynamicButtonData& data) {
    const ElementRef button =
        MVMenu::spawnButton(dynamicButtons, rect, {}, closeAnd(data.action),
                            {MV_MENU_DEFAULT_BG_COLOR, MV_MENU_DEFAULT_DARKER_COLOR, MV_MENU_DEFAULT_LIGHTER_COLOR});
    const double side = rect.h - 2 * margin;
    button->addChild({.pos = {margin, margin},
                      .size = {side, side},
                      .bgImage = data.icon.image,
                      .imageAtlas = data.icon.atlas.w > 0,
                      .atlas = data.icon.atlas,
                      .disableUnload = true});
    const double x = side + 2 * margin;
    MVMenu::spawnLabel(button, {x, 3, rect.w - x - margin, rect.h - 6}, data.title, {.align = LEFTMID});
}

// What the buttons depend on, but for whether joints can be set, which changes with each turn.
struct HubDynamicState {
    int gameType = 0, replayMode = 0;
    std::array<bool, 4> role = {}; // in the room
    bool operator==(const HubDynamicState&) const = default;
};
HubDynamicState readState() {
    const WorldState world = get_world_state();
    const auto me = QueueList::getCurrentPlayerInfo();
    if (!me) return {world.game_type, world.replay_mode};
    return {world.game_type, world.replay_mode, {me->spectator, me->admin, me->halfop, me->op}};
}
}

void MVHud::SetTutorialHubOverride(Callback<void()> showHub) { TutorialHubOverride = std::move(showHub); }

void MVHud::spawnHubButton() {
    const double side = DefaultSmallerButtonSize();
    HubButtonHolder = addHolder(-1.4 * side, -1.5 * side, side);
    generateTouchButton(HubButtonHolder, {.image = "../textures/menu/general/buttons/options.tga"})
        .button->addMouseUpHandler([] {
            if (!TUTORIAL_ISACTIVE) return toggleHub(true);
            TutorialHubOverride ? TutorialHubOverride() : Tutorials::quitPopup(); // the menu doesn't open meanwhile
        });
}

void MVHud::spawnHub() {
    holder = MainElement->addChild({.globalid = HubGlobalid, .pos = {WIN_W, 0}, .interactive = true});
    holder->addMouseUpHandler([] { toggleHub(false); });
    const ElementRef panel = addPanel(holder);
    addTools(panel);
    addMenuButton(panel, [] {
        open_menu(MenuId::DISPLAY_MAIN);
        toggleHub(false);
    });
    const double top = edge() + toolSide() + gap;
    dynamicButtons = panel->addChild(
        {.pos = {margin, top}, .size = {panelWidth(), panel->size.h - edge() - menuHeight - gap - top}});
    holder->hide(true);
}

void MVHud::showLessonHub(const ElementRef& view, Callback<void()> chosen) {
    const double outside = HubSize().w + SAFE_X;
    const ElementRef overlay = view->addChild({.pos = {outside, 0}, .interactive = true});
    const auto close = [overlay = overlay.get(), outside] {
        slidePanel(overlay->shared_from_this(), {outside, 0}, false);
    };
    overlay->addMouseUpHandler(close);
    const ElementRef panel = addPanel(overlay);
    addMoveMemory(panel, [=] {
        close();
        toggleMoveMemory();
        chosen();
    });
    addMenuButton(panel, [=] {
        close();
        Tutorials::quitPopup();
    });
    slidePanel(overlay, {0, 0}, true);
}

void MVHud::reloadHubDynamicButtons(bool force) {
    static HubDynamicState shown;
    if (!force && (!holder->displayed || readState() == shown)) return;
    shown = readState();
    dynamicButtons->kill(true);
    const double height = std::min(50., std::floor(dynamicButtons->size.h / 5));
    double y = 0;
    for (const HudDynamicButtonData& data : listButtons()) {
        if (!data.isOffered) continue;
        addDynamicButton({0, y + 3, dynamicButtons->size.w, height - 6}, data);
        y += height;
    }
    if (!holder->displayed) dynamicButtons->hide(); // they come with it
}
