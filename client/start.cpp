#include "client/base/helpers.h"
#include "client/community/community.h"
#include "client/data/downloader.h"
#include "client/data/webpage.h"
#include "client/events/events.h"
#include "client/home/home.h"
#include "client/market/market.h"
#include "client/progress/progress.h"
#include "client/replays/replays.h"
#include "client/rooms/rooms.h"
#include "client/scripts/scripts.h"
#include "client/settings/settings.h"
#include "client/store/store.h"
#include "client/tools/tools.h"
#include "client/tooltip/tooltip.h"
#include "client/touch/touch.h"
#include "client/tutorials/tutorials.h"
#include "client/ui/listen.h"
#include "client/ui/registry.h"
#include "engine/console.h"
#include "engine/hooks.h"
#include "engine/network.h"
#include "engine/options.h"
#include "engine/platform.h"
#include "engine/scripts.h"

// What every script stands on, whether or not the main menu is ever opened, and the menu's own script, which opens the
// closed menu and closes the open one.

namespace {

bool wasOpened = false, isVersionAsked = false; // in this run

// ---- The ground. Its hooks come first: so the layers over the game are drawn below what opens later.

// While the menu is open, none of these layers is drawn but for the hub's things in the world.
void drawGameLayers() {
    constexpr const char* set = "__mvMainHubVisual";
    // Windows lie over all else. A finger holds a joint that it sees, the pointer may find one behind what lies over
    // the game.
    const std::vector<int> layers =
        is_mobile() ? std::vector{MV_QUEUELIST_GLOBALID,       MV_HUD_GLOBALID,     MV_HUD_HUB_GLOBALID,
                                  MV_TUTORIAL_MODERN_GLOBALID, MV_TOOLTIP_GLOBALID, MV_MENU_HUB_GLOBALID}
                    : std::vector{MV_TOOLTIP_GLOBALID, MV_QUEUELIST_GLOBALID, MV_TUTORIAL_MODERN_GLOBALID,
                                  MV_MENU_HUB_GLOBALID};
    add_hook("draw2d", set, [layers] {
        if (!MV_MENU_MAIN_ISOPEN)
            for (const int layer : layers) UIElement::drawVisuals(layer);
    });
    add_hook("draw_viewport", set, [layers] {
        if (!MV_MENU_MAIN_ISOPEN)
            for (const int layer : layers) UIElement3D::drawViewport(layer);
    });
    add_hook("draw3d", set, [] { UIElement3D::drawVisuals(MV_MENU_HUB_GLOBALID); });
    for (const char* event : {"enter_frame", "enter_freeze", "new_game"})
        add_hook(event, set, [] { UIElement3D::drawEnterFrame(MV_MENU_HUB_GLOBALID); });
}

// The player's own files.
void refreshClan() {
    MV_MENU_PLAYER_INFO.getUserData();
    MV_MENU_PLAYER_INFO.getClan();
    MV_MENU_CUSTOMS_REFRESHED = true; // the user bar shows it without starting afresh
    ProfileChanged.tell();
}
void refreshCustoms(const std::string& path) { // most are other players'
    const std::string& me = MV_MENU_PLAYER_INFO.username;
    if (me.empty() || !path.ends_with("custom/" + lower(me) + "/item.dat")) return;
    MV_MENU_PLAYER_INFO.getItems(PLAYERINFO_CSCOPE_ALL);
    refreshClan();
    if (MV_MENU_MAIN_ISOPEN) MVMenu::showUserBar();
}

// Guests have fewer tabs.
bool isOffered(int section) {
    return std::ranges::any_of(MVMenu::getMainNavigationButtons(), [section](const MenuNavButton& button) {
        return button.sectionId == section && !button.hidden;
    });
}

// The open screen tells of the former player, if it is his. Those under the main tabs' bar always may.
void showScreenAnew() {
    const bool isGuest = MV_MENU_PLAYER_INFO.username.empty();
    const int side = MV_MENU_SPECIAL_SCREEN_ISOPEN, section = MV_LAST_MENU_SCREEN_OPEN;
    const bool isFromTab = side == SideScreen::NONE, isClosed = isGuest && !isOffered(section);
    const auto& screens = isFromTab ? MVMenu::Sections : MVMenu::SideScreens;
    const auto open = screens.find(isFromTab ? section : side);
    const auto owner = open == screens.end() ? MVMenu::Screen::ANYBODYS : open->second.owner;
    if (owner == MVMenu::Screen::ANYBODYS && !(isFromTab && (!MVMenu::HasCustomNavigation || isClosed))) return;
    std::vector<ElementRef> windows; // over it
    for (UIElement* window : UIWindows)
        if (window->parent == MVMenu::MenuMain) windows.push_back(window->shared_from_this());
    for (const ElementRef& window : windows) window->kill();
    if (isClosed) MV_LAST_MENU_SCREEN_OPEN = MenuSection::PLAY;
    if (isFromTab || (isGuest && owner == MVMenu::Screen::MEMBERS)) return MVMenu::leaveSideScreen();
    MVMenu::openSideScreen(side);
}

void logIn() {
    const std::string before = MV_MENU_PLAYER_INFO.username;
    readProfile(); // so that the requests carry the new name
    const bool isAnother = MV_MENU_PLAYER_INFO.username != before;
    if (isAnother) Downloader::askForOwnFiles();
    MVMenu::RefreshData();
    Notifications::getTotalNotifications();
    if (!MV_MENU_MAIN_ISOPEN) return;
    MVMenu::showUserBar();
    MVMenu::reloadNavigationIfNeeded();
    if (!isAnother) return;
    MVMenu::showBottomBar(true);
    showScreenAnew();
}

void scaleMenu() { MV_MENU_GLOBAL_SCALE = std::min({1., WIN_H / 720, WIN_W / 1280}); }

void layGround() {
    constexpr const char* set = "__mvMainMenuStatic";
    loadToolkit();
    scaleMenu();
    add_hook("resolution_changed", set, scaleMenu); // before whoever lays himself out anew
    readProfile();                                  // first: what the areas find in the game's folder is this player's
    MVMenu::load();
    MVMenu::loadHome();
    Replays::load();
    RoomList::load();
    Store::load();
    Market::load();
    Ranking::load();
    Community::load();
    QueueList::load();
    Settings::load();
    Tools::load();
    Tutorials::load();
    Tooltip::Init();
    Touch::load();
    Progress::load();
    EventScripts::load();
    ScriptShelf::load();
    Downloader::onFile("data/clans.txt", refreshClan);
    Downloader::onFile("/item.dat", refreshCustoms);
    Downloader::load();
    if (!get_option("newmenu")) Downloader::next(); // no news will come, with which the others would begin
    readProfile();                                  // now with his clan and his rank, as the areas know them
    drawGameLayers();
    add_hook("login", set, logIn);
    add_hook("new_mp_game", set, [] { set_discord_rpc("", ""); });
}

// ---- The menu

std::string launchOption() {
    std::string option = ARG.empty() ? ARG1 : ARG;
    ARG.clear();
    ARG1.clear();
    return option;
}

// Once for each player. True when there is one, and it wasn't counted yet.
bool countLoginReward() {
    if (MV_MENU_NOTIFICATION_LOGINREWARDS || !Store::Ready || !PlayerInfo::getLoginRewards().available) return false;
    ++MV_MENU_NOTIFICATIONS_COUNT;
    return MV_MENU_NOTIFICATION_LOGINREWARDS = true;
}
// The first one of a run shows itself, but takes nobody from where he has gone meanwhile.
void watchLoginReward(bool isFirst) {
    const auto screen = [] { return std::pair(MV_LAST_MENU_SCREEN_OPEN, MV_MENU_SPECIAL_SCREEN_ISOPEN); };
    listen(MVMenu::MenuMain, "pre_draw", [isFirst, screen, before = screen()] { // also in a window of another size
        if (Store::Discounts.Zudid && countLoginReward() && isFirst && screen() == before) MVMenu::showNotifications();
    });
}

void openAt(const std::string& option) {
    const bool isClan = option.find("clans ") != option.npos;
    if (option != "15" && option != "friendslist" && !isClan) return MVMenu::showMain();
    const int section = option == "15" ? MenuSection::STORE : isClan ? MenuSection::CLANS : MV_LAST_MENU_SCREEN_OPEN;
    if (MVMenu::Sections.contains(section)) MV_LAST_MENU_SCREEN_OPEN = section; // whose tab is marked
    MV_MENU_SPECIAL_SCREEN_ISOPEN = SideScreen::NONE;
    MVMenu::showMain(true);
    if (option == "15")
        MVMenu::showStoreMain();
    else if (option == "friendslist")
        MVMenu::showFriendsList();
    else
        MVMenu::showClans(PlayerInfo::Get(replaced(option, "clans ", "")).clan.tag);
    if (MVMenu::CurrentSection->child.empty()) MVMenu::openMenu(MV_LAST_MENU_SCREEN_OPEN); // there is no such screen
}

void offerNewVersion(const std::string& reply) {
    const auto latest = parseNumber(reply), current = parseNumber(MORVANTA_VERSION);
    if (!latest || !current || *current >= *latest) return;
    if (!MV_MENU_MAIN_ISOPEN) {
        isVersionAsked = false; // the menu asks again when it is opened
        return;
    }
    MVMenu::showConfirmationWindow("Morvanta " + num(*latest) + " " + tr("UPDATEAVAILABLE"),
                                   [] { openPage(WEBSITE + "downloads.php"); });
}

void fitMenu() {
    Store::endPreview(); // it stands in the menu's place
    MVMenu::rebuild();
}

void drawMenuLayer() {
    constexpr const char* set = MVMenu::HookName;
    add_hook("draw2d", set, [] { UIElement::drawVisuals(MV_MENU_MAIN_GLOBALID); });
    add_hook("draw_viewport", set, [] { UIElement3D::drawViewport(MV_MENU_MAIN_GLOBALID); });
    add_hook("resolution_changed", set, fitMenu);
}

void openMainMenu() {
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
    } else {
        openAt(option);
        drawMenuLayer();
    }
    MVMenu::refreshIfOutdated();
    if (MVMenu::MenuMain) {
        const bool isFirst = !std::exchange(wasOpened, true);
        if (!std::exchange(isVersionAsked, true) && !is_steam() && !is_mobile())
            Request::send(
                {.call = get_latest_version, .name = "versioncheck", .success = offerNewVersion, .failure = [] {}});
        watchLoginReward(isFirst);
    }
    Notifications::getTotalNotifications();
    Request::remindOfActions();
    if (option == "register") Tutorials::runTutorial("1", {}, true);
}

void toggleMainMenu() {
    if (Tutorials::isAtEnd) return Tutorials::quit();
    if (TUTORIAL_ISACTIVE || STORE_VANILLA_PREVIEW) return;
    loadToolkit();
    MV_MENU_DEBUG = get_option("menudebug") == 1;
    scaleMenu();
    if (MV_MENU_MAIN_ISOPEN) return MVMenu::Quit();
    if (!get_option("newmenu")) {
        echo("You need to enable new UI to load this.");
        echo("   ^08/opt newmenu 1");
        return;
    }
    if (MVMenu::Init(MENU_VERSION)) openMainMenu();
}
}

void start_client() {
    layGround();
    add_script("system/menu_main", toggleMainMenu);
    add_script("system/discordrpc", DiscordRPC::run);
}
