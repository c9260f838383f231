#include "client/base/helpers.h"
#include "client/menu/place.h"
#include "client/rooms/rooms.h"
#include "client/tools/tools.h"
#include "client/touch/internal.h"
#include "engine/console.h"
#include "engine/files.h"
#include "engine/game.h"

// The hub button at the bottom right, and the panel that it opens: the tools, the way to the main menu, and what suits
// the moment.

using namespace MVHudInternal;

namespace {

constexpr double inset = 10, gap = 20, menuHeight = 50;

ElementRef HubHolder;               // of the panel; hidden while it is closed
ElementRef HubDynamicButtonsHolder; // of what suits the moment

double hubEdge() { return std::max(SAFE_Y, gap); }
double panelWidth() { return MVHud::HubSize().w - 2 * inset; }
double toolSide() {
    constexpr int tools = 4;
    return (panelWidth() - (tools - 1) * inset) / tools;
}

void toggleHub(bool isOpen) {
    const double width = MVHud::HubSize().w;
    if (isOpen) {
        MVHud::reloadHubDynamicButtons(true);
        HubHolder->moveTo(width);
    }
    slidePanel(HubHolder, {isOpen ? 0 : width + SAFE_X, 0}, isOpen);
}
Callback<void()> closeAnd(Callback<void()> action) {
    return [action] {
        toggleHub(false);
        action();
    };
}

// ---- What is always there

// White, at the right of what holds it, with the way to the main menu at its bottom.
ElementRef addPanel(const ElementRef& hub, Callback<void()> close) {
    const UIElementSize size = MVHud::HubSize();
    const ElementRef panel = hub->addChild({.pos = {-size.w - SAFE_X, 0},
                                            .size = {size.w + SAFE_X, size.h},
                                            .bgColor = {1, 1, 1, 0.7},
                                            .uiColor = UICOLORWHITE,
                                            .interactive = true});
    MVMenu::spawnButton(panel, {inset, size.h - hubEdge() - menuHeight, panelWidth(), menuHeight},
                        "> " + tr("MOBILEHUDTOMAINMENU"), [close] {
                            open_menu(MenuId::DISPLAY_MAIN);
                            close();
                        });
    return panel;
}

void addTool(const ElementRef& panel, int place, std::string_view title, const char* icon, Callback<void()> action) {
    constexpr double titleHeight = 30;
    const double side = toolSide(), inner = side - 2 * inset;
    const ElementRef button = panel->addChild({.pos = {inset + place * (side + inset), hubEdge()},
                                               .size = {side, side},
                                               .bgImage = "../textures/menu/button_backdrop.tga",
                                               .imageColor = MV_MENU_DEFAULT_BG_COLOR,
                                               .imageHoverColor = MV_MENU_DEFAULT_DARKER_ORANGE,
                                               .imagePressedColor = MV_MENU_DEFAULT_DARKER_ORANGE,
                                               .disableUnload = true,
                                               .interactive = true});
    button->addChild({.pos = {inset, 2}, .size = {inner, inner}, .bgImage = icon, .disableUnload = true});
    MVMenu::spawnLabel(button, {5, -titleHeight, side - 10, titleHeight}, tr(title),
                       {.font = FONTS::LMEDIUM, .maxscale = 0.8});
    button->addMouseUpHandler(std::move(action));
}
void addMoves(const ElementRef& panel, Callback<void()> chosen) {
    addTool(panel, 0, "MOVEMEMORYTITLE"_key, "../textures/menu/general/movememory_icon.tga", [chosen] {
        chosen();
        MoveMemory::MainElement ? MoveMemory::Quit() : MoveMemory::showMain();
    });
}

void addTools(const ElementRef& panel) {
    const auto run = [](const char* script) { return closeAnd([script] { runCmd("ls " + std::string(script)); }); };
    addMoves(panel, [] { toggleHub(false); });
    addTool(panel, 1, "MAINMENUMODLISTNAME"_key, "../textures/menu/general/mods_icon.tga", run("system/mods"));
    addTool(panel, 2, "MAINMENUGAMERULESNAME"_key, "../textures/menu/general/gamerules_icon.tga",
            run("system/gamerules"));
    addTool(panel, 3, "SHADERSATMOSNAME"_key, "../textures/menu/general/shaders_icon.tga", run("system/atmo"));
}

// ---- What suits the moment

struct HudDynamicButtonData {
    std::string title;
    TouchIcon icon;
    Callback<void()> action;
    bool displayCondition = true;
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
        MVMenu::spawnButton(HubDynamicButtonsHolder, rect, {}, closeAnd(data.action),
                            {MV_MENU_DEFAULT_BG_COLOR, MV_MENU_DEFAULT_DARKER_COLOR, MV_MENU_DEFAULT_LIGHTER_COLOR});
    const double side = rect.h - 2 * inset;
    button->addChild({.pos = {inset, inset},
                      .size = {side, side},
                      .bgImage = data.icon.image,
                      .imageAtlas = data.icon.atlas.w > 0,
                      .atlas = data.icon.atlas,
                      .disableUnload = true});
    const double x = side + 2 * inset;
    MVMenu::spawnLabel(button, {x, 3, rect.w - x - inset, rect.h - 6}, data.title, {.align = LEFTMID});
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
            TutorialHubOverride ? TutorialHubOverride() : open_menu(MenuId::DISPLAY_MAIN);
        });
}

void MVHud::spawnHub() {
    const auto close = [] { toggleHub(false); };
    HubHolder = MainElement->addChild({.globalid = HubGlobalid, .pos = {WIN_W, 0}, .interactive = true});
    HubHolder->addMouseUpHandler(close);
    const ElementRef panel = addPanel(HubHolder, close);
    addTools(panel);
    const double top = hubEdge() + toolSide() + gap, bottom = hubEdge() + menuHeight + gap;
    HubDynamicButtonsHolder =
        panel->addChild({.pos = {inset, top}, .size = {panelWidth(), panel->size.h - top - bottom}});
    HubHolder->hide(true);
}

void MVHud::showLessonHub(const ElementRef& view, Callback<void()> chosen) {
    const ElementRef hub = view->addChild({.pos = {HubSize().w, 0}, .size = {WIN_W, WIN_H}, .interactive = true});
    const auto close = [hub = hub.get()] { slidePanel(hub->shared_from_this(), {HubSize().w + SAFE_X, 0}, false); };
    hub->addMouseUpHandler(close);
    addMoves(addPanel(hub, close), [=] {
        close();
        chosen();
    });
    slidePanel(hub, {0, 0}, true);
}

void MVHud::reloadHubDynamicButtons(bool force) {
    static HubDynamicState shown;
    if (!force && (!HubHolder->displayed || readState() == shown)) return;
    shown = readState();
    HubDynamicButtonsHolder->kill(true);
    const double height = std::min(50., std::floor(HubDynamicButtonsHolder->size.h / 5));
    double y = 0;
    for (const HudDynamicButtonData& data : listButtons()) {
        if (!data.displayCondition) continue;
        addDynamicButton({0, y + 3, HubDynamicButtonsHolder->size.w, height - 6}, data);
        y += height;
    }
    if (!HubHolder->displayed) HubDynamicButtonsHolder->hide(); // they come with it
}
