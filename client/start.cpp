#include "client/start.h"
#include "client/community/community.h"
#include "client/home/home.h"
#include "client/menu/downloader.h"
#include "client/menu/webpage.h"
#include "client/rooms/rooms.h"
#include "client/store/store.h"
#include "client/tools/tools.h"
#include "engine/chat.h"
#include "engine/clock.h"
#include "engine/console.h"
#include "engine/hooks.h"
#include "engine/network.h"
#include "engine/options.h"
#include "engine/platform.h"
#include "engine/scripts.h"

// The main menu's script, which opens the closed menu and closes the open one, and what it sets going.

namespace {

bool wasOpened = false; // in this run

std::string launchOption() {
    std::string option = ARG.empty() ? ARG1 : ARG;
    ARG.clear();
    ARG1.clear();
    return option;
}

// Once in a run. True when there is one, and it wasn't counted yet.
bool countLoginReward() {
    if (MV_MENU_NOTIFICATION_LOGINREWARDS || !Store::Ready || !PlayerInfo::getLoginRewards().available) return false;
    ++MV_MENU_NOTIFICATIONS_COUNT;
    return MV_MENU_NOTIFICATION_LOGINREWARDS = true;
}
void watchLoginReward() {
    MVMenu::MenuMain->addChild({})->addCustomDisplay([] {
        if (Store::Discounts.Zudid && countLoginReward()) MVMenu::showNotifications();
    });
}

void openAt(const std::string& option) {
    const bool isClan = option.find("clans ") != option.npos;
    if (option != "15" && option != "friendslist" && !isClan) return MVMenu::showMain();
    const int section = option == "15" ? MenuSection::STORE : isClan ? MenuSection::CLANS : MV_LAST_MENU_SCREEN_OPEN;
    if (MVMenu::Sections.contains(section)) MV_LAST_MENU_SCREEN_OPEN = section; // whose tab is marked
    MVMenu::showMain(true);
    if (option == "15") return MVMenu::showStoreMain();
    if (option == "friendslist") return MVMenu::showFriendsList();
    MVMenu::showClans(PlayerInfo::Get(replaced(option, "clans ", "")).clan.tag);
}

void offerNewVersion() {
    const auto latest = parseNumber(get_network_response()), current = parseNumber(MORVANTA_VERSION);
    if (!latest || !current || *current >= *latest) return;
    MVMenu::showConfirmationWindow("Morvanta " + num(*latest) +
                                       " is now available.\nWould you like to download it now?",
                                   [] { openPage(WEBSITE + "downloads.php"); });
}

// ---- The player's own files

// The user bar shows it without starting afresh.
void refreshClan() {
    MV_MENU_PLAYER_INFO.getUserData();
    MV_MENU_PLAYER_INFO.getClan();
    MV_MENU_CUSTOMS_REFRESHED = true;
    ProfileChanged.tell();
}
void refreshCustoms(const std::string& path) { // most are other players'
    const std::string& me = MV_MENU_PLAYER_INFO.username;
    if (me.empty() || !path.ends_with("custom/" + lower(me) + "/item.dat")) return;
    MV_MENU_PLAYER_INFO.getItems(PLAYERINFO_CSCOPE_ALL);
    refreshClan();
    if (MV_MENU_MAIN_ISOPEN) MVMenu::showUserBar();
}

// ---- Hooks. Their order is the order in which layers are drawn.

// All of it anew, on the screen where it is.
void reopenMenu() {
    if (!MV_MENU_MAIN_ISOPEN) return;
    Store::endPreview(); // it keeps the menu from closing
    close_menu();
    open_menu(MenuId::DISPLAY_MAIN);
}

void drawMenuLayer() {
    constexpr const char* set = MVMenu::HookName;
    add_hook("draw2d", set, [] { UIElement::drawVisuals(MV_MENU_MAIN_GLOBALID); });
    add_hook("draw_viewport", set, [] { UIElement3D::drawViewport(MV_MENU_MAIN_GLOBALID); });
    add_hook("resolution_changed", set, reopenMenu);
}

void logIn() {
    const std::string before = MV_MENU_PLAYER_INFO.username;
    readProfile(); // so that the requests carry the new name
    MVMenu::RefreshData();
    if (!MV_MENU_MAIN_ISOPEN) return;
    MVMenu::showUserBar();
    MVMenu::reloadNavigationIfNeeded();
    if (MV_MENU_PLAYER_INFO.username == before) return;
    MVMenu::showBottomBar(true);
    if (MV_MENU_SPECIAL_SCREEN_ISOPEN || MVMenu::HasCustomNavigation) return;
    MVMenu::CurrentSection->kill(true); // a guest's has fewer tiles
    MVMenu::openMenu(MV_LAST_MENU_SCREEN_OPEN);
}

void listen() {
    constexpr const char* set = "__mvMainMenuStatic";
    add_hook("login", set, logIn);
    add_hook("new_mp_game", set, [] { set_discord_rpc("", ""); });
}

// While the menu is open, none of these layers is drawn but for the hub's things in the world.
void drawLayersInGame(const char* set, std::vector<int> layers, std::vector<int> viewports) {
    add_hook("draw2d", set, [layers] {
        if (!MV_MENU_MAIN_ISOPEN)
            for (const int layer : layers) UIElement::drawVisuals(layer);
    });
    add_hook("draw_viewport", set, [viewports] {
        if (!MV_MENU_MAIN_ISOPEN)
            for (const int layer : viewports) UIElement3D::drawViewport(layer);
    });
}

void drawGameLayers() {
    constexpr const char* set = "__mvMainHubVisual";
    drawLayersInGame(set, {MV_TOOLTIP_GLOBALID, MV_QUEUELIST_GLOBALID, MV_MENU_HUB_GLOBALID},
                     {MV_QUEUELIST_GLOBALID, MV_MENU_HUB_GLOBALID});
    add_hook("draw3d", set, [] { UIElement3D::drawVisuals(MV_MENU_HUB_GLOBALID); });
    for (const char* event : {"enter_frame", "enter_freeze", "new_game"})
        add_hook(event, set, [] { UIElement3D::drawEnterFrame(MV_MENU_HUB_GLOBALID); });
    if (is_mobile())
        drawLayersInGame("__mvMobileHudVisual", {MV_HUD_GLOBALID, MV_HUD_HUB_GLOBALID},
                         {MV_HUD_GLOBALID, MV_HUD_HUB_GLOBALID});
}

// ---- The script

void openMainMenu() {
    loadManagers();
    readProfile();
    if (!Store::Ready || MV_MENU_DEBUG) {
        Store::GetItems();
        Store::GetModelsData();
    }
    countLoginReward();
    const std::string option = launchOption();
    if (option == "register") {
        MV_MENU_MAIN_ISOPEN = 0;
        usage_event("registertutorial");
    } else
        openAt(option);

    MVMenu::refreshIfOutdated();
    if (!wasOpened && MVMenu::MenuMain) {
        wasOpened = true;
        if (!is_steam() && !is_mobile()) Request::queue(get_latest_version, "versioncheck", offerNewVersion);
        watchLoginReward();
    }
    drawMenuLayer();
    listen();
    drawGameLayers();
    if (option == "register") remove_hooks(MVMenu::HookName);
}

void toggleMainMenu() {
    if (TUTORIAL_ISACTIVE || STORE_VANILLA_PREVIEW) return;
    if (std::exchange(STORE_VANILLA_POST, false)) {
        set_option("hud", 1);
        chat_input_activate();
    }
    loadToolkit();
    MV_MENU_DEBUG = get_option("menudebug") == 1;
    MV_MENU_GLOBAL_SCALE = std::min({1., WIN_H / 720, WIN_W / 1280});
    if (MV_MENU_MAIN_ISOPEN) return MVMenu::Quit();
    if (!get_option("newmenu")) { // the tools over the game work without it
        loadManagers();
        readProfile();
        drawGameLayers();
        echo("You need to enable new UI to load this.");
        echo("   ^08/opt newmenu 1");
        return;
    }
    if (MVMenu::Init(MENU_VERSION)) openMainMenu();
}
}

void loadManagers() {
    static bool loaded = false;
    if (std::exchange(loaded, true)) return;
    loadToolkit();
    MVMenu::load();
    MVMenu::loadHome();
    RoomList::load();
    Store::load();
    Ranking::load();
    Friends::load();
    QueueList::load();
    Tools::load();
    Downloader::onFile("data/clans.txt", refreshClan);
    Downloader::onFile("/item.dat", refreshCustoms);
    Downloader::load();
}

void start_client() { add_script("system/menu_main", toggleMainMenu); }
