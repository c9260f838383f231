#include "client/base/helpers.h"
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

constexpr double inset = 10;

ElementRef HubHolder;               // of the panel; hidden while it is closed
ElementRef HubDynamicButtonsHolder; // of what suits the moment

struct HubParts {
    std::vector<Area> tools;
    Area moment, menu; // what suits the former, and the way to the latter
};
HubParts hubParts() {
    constexpr double gap = 20;
    const Area all({0, 0, MVHud::HubSize().w, MVHud::HubSize().h}, inset, std::max(SAFE_Y, gap));
    const std::vector<Area> columns = inColumns(all, 4, inset);
    const auto [tools, moment, menu] = inRows(all, {columns[0].w, REST, 50}, gap);
    return {inColumns(tools, columns.size(), inset), moment, menu};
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
    const ElementRef panel = addPart(hub, Area(hub).takeRight(MVHud::HubSize().w + SAFE_X),
                                     {.bgColor = {1, 1, 1, 0.7}, .uiColor = UICOLORWHITE, .interactive = true});
    MVMenu::spawnButton(panel, hubParts().menu, "> " + tr("MOBILEHUDTOMAINMENU"), [close] {
        open_menu(MenuId::DISPLAY_MAIN);
        close();
    });
    return panel;
}

void addTool(const ElementRef& panel, size_t place, std::string_view title, const char* icon, Callback<void()> action) {
    const ElementRef button = addPart(panel, hubParts().tools[place],
                                      {.bgImage = "../textures/menu/button_backdrop.tga",
                                       .imageColor = MV_MENU_DEFAULT_BG_COLOR,
                                       .imageHoverColor = MV_MENU_DEFAULT_DARKER_ORANGE,
                                       .imagePressedColor = MV_MENU_DEFAULT_DARKER_ORANGE,
                                       .disableUnload = true,
                                       .interactive = true});
    const double side = button->size.w - 2 * inset;
    button->addChild({.pos = {inset, 2}, .size = {side, side}, .bgImage = icon, .disableUnload = true});
    MVMenu::spawnLabel(button, Area(button, 5).takeBottom(30), tr(title), {.font = FONTS::LMEDIUM, .maxscale = 0.8});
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
                       get_world_state().game_type != GameType::MULTIPLAYER && isFromRoom});
    return buttons;
}

void addDynamicButton(const Area& place, const HudDynamicButtonData& data) {
    const ElementRef button =
        MVMenu::spawnButton(HubDynamicButtonsHolder, place, {}, closeAnd(data.action),
                            {MV_MENU_DEFAULT_BG_COLOR, MV_MENU_DEFAULT_DARKER_COLOR, MV_MENU_DEFAULT_LIGHTER_COLOR});
    const double side = place.h - 2 * inset;
    const auto [icon, title] = inColumns(Area(button, inset, 3), {side, REST}, inset);
    addPart(button, centred(icon, side),
            {.bgImage = data.icon.image,
             .imageAtlas = data.icon.atlas.w > 0,
             .atlas = data.icon.atlas,
             .disableUnload = true});
    MVMenu::spawnLabel(button, title, data.title, {.align = LEFTMID});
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
    HubDynamicButtonsHolder = addPart(panel, hubParts().moment);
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
    Area free = HubDynamicButtonsHolder;
    const double height = std::min(50., std::floor(free.h / 5));
    for (const HudDynamicButtonData& data : listButtons())
        if (data.displayCondition) addDynamicButton(Area(free.takeTop(height), 0, 3), data);
    if (!HubHolder->displayed) HubDynamicButtonsHolder->hide(); // they come with it
}
