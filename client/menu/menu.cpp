#include "client/menu/menu.h"
#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/base/outside.h"
#include "client/data/player.h"
#include "client/menu/window.h"
#include "client/ui/listen.h"
#include "client/ui/registry.h"
#include "client/ui/stage.h"
#include "engine/camera.h"
#include "engine/console.h"
#include "engine/hooks.h"
#include "engine/platform.h"
#include "engine/window.h"
#include <cmath>

namespace MVMenu {
namespace {

constexpr double pi = std::numbers::pi;
constexpr const char *arrowDown = "../textures/menu/general/buttons/arrowbot.tga",
                     *arrowUp = "../textures/menu/general/buttons/arrowtop.tga";

// The menu slides down out of the window and back, so that the game behind it can be seen.
struct {
    enum { SHOWN, HIDING, HIDDEN, RETURNING } state = SHOWN;
    double progress = 0;
} slide;

double hideButtonSize() { return std::min(64., 80 * MV_MENU_GLOBAL_SCALE); } // where there is room for it
double hideButtonTop() { return hideButtonSize() + 10; }                     // above the window's bottom
double safeLeft() { return get_window_safe_size().x; }

// A picture of the player's own, or the menu's.
std::string ownPicture(bool equipped, const std::string& file, const std::string& otherwise) {
    const std::string folder = customFolder(MV_MENU_PLAYER_INFO.username);
    if (!equipped || folder.empty() || !Files::Exists(folder + "/" + file)) return otherwise;
    return "../" + folder + "/" + file;
}

void moveMenu(double by) {
    MenuMain->moveTo({}, by, true);
    const double top = WIN_H - hideButtonTop() - MenuMain->pos.y; // the button stays where it is
    HideButton->moveTo({}, top < 0 ? top - WIN_H : top);
}
void restMenu(double top, const char* arrow, decltype(slide.state) state) {
    moveMenu(top - MenuMain->pos.y);
    HideButton->updateImage(arrow);
    slide.state = state;
}

void slideMenu() {
    const double frames = UIElement::frames, step = WIN_H / 15 * frames;
    if (slide.state == slide.HIDING) {
        slide.progress += pi / 40 * frames;
        moveMenu(step * std::sin(slide.progress));
        if (MenuMain->pos.y >= WIN_H) restMenu(WIN_H, arrowUp, slide.HIDDEN);
    } else if (slide.state == slide.RETURNING) {
        slide.progress += pi / 50 * frames;
        moveMenu(-step * std::sin(slide.progress));
        if (MenuMain->pos.y > 0 && slide.progress < pi) return; // where pictures take long, the steps fall short
        restMenu(0, arrowDown, slide.SHOWN);
        if (!UIElement::lightUIMode) enable_blur();
    }
}

void addHideButton() {
    const double side = hideButtonSize();
    slide = {};
    HideButton = MenuMain->addChild({.pos = {(WIN_W - side) / 2, -hideButtonTop()},
                                     .size = {side, side},
                                     .bgImage = arrowDown,
                                     .imageColor = MV_MENU_DEFAULT_BG_COLOR,
                                     .imageHoverColor = MV_MENU_DEFAULT_LIGHTER_COLOR,
                                     .imagePressedColor = MV_MENU_DEFAULT_DARKER_COLOR,
                                     .disableUnload = true,
                                     .shapeType = ROUNDED,
                                     .rounded = side / 2,
                                     .interactive = true});
    HideButton->addMouseUpHandler(toggleHidden);
    MenuMain->addChild({})->addCustomDisplay(slideMenu); // goes on when a search bar hides the button
}

void addSplatters() {
    const double side = (WIN_H - 320) * MV_MENU_GLOBAL_SCALE, beyond = 60 * MV_MENU_GLOBAL_SCALE;
    const bool own = MV_MENU_PLAYER_INFO.items.textures.gui.splatter;
    if (beyond > 0.22 * side) return; // in low windows they are specks, and reach further out than they are painted
    const Point area = CurrentSection->shift;
    const double y = area.y + (CurrentSection->size.h - side) / 2;
    const auto add = [&](double x, const char* picture) {
        MenuMain->addChild({.pos = {x, y},
                            .size = {side, side},
                            .bgImage = ownPicture(own, "splatt1.tga", picture),
                            .imageColor = MV_MENU_DEFAULT_BG_COLOR,
                            .disableUnload = true});
    };
    add(area.x - beyond, MV_MENU_BLOODSPLATTER_LEFT);
    add(area.x + CurrentSection->size.w + beyond - side, MV_MENU_BLOODSPLATTER_RIGHT);
}

// All but the windows over it.
void fillMenu() {
    CreateCurrentSectionView();
    // Covers the screen above the menu too, which comes into view when the menu slides down.
    MenuMain->addChild({.pos = {0, -2 * WIN_H}, .size = {WIN_W, 3 * WIN_H}, .bgColor = {0, 0, 0, 0}});
    if (!UIElement::lightUIMode) enable_blur();
    if (!is_mobile()) addHideButton();
    addSplatters();
    showGameLogo();
    showUserBar();
    showNavigationBar();
    showBottomBar(false);
}
}

void load() {
    Request::tellPlayer = [](std::string_view message) { showStatusMessage(message); };
    DialogAnswer::coverWindow = [] { return spawnWindowOverlay(); };
    loadTexts(get_language());
}

bool GetTranslation(std::string_view language) {
    if (loadTexts(language)) return true;
    echo("^04Localization data not found, exiting main menu");
    echo(is_steam() ? "^07If this error persists, please verify integrity of game files in your Steam Library"
                    : "^07If this error persists, please reinstall Morvanta to repair system files");
    Quit();
    return false;
}

bool Init(int version) {
    MV_MENU_MAIN_ISOPEN = 1;
    set_build_version(num(version));
    return GetTranslation(get_language());
}

void Quit() {
    remove_hooks(HookName);
    enable_camera_movement();
    disable_blur();
    disable_menu_keyboard();
    MV_MENU_MAIN_ISOPEN = 0;
    Stage::openChat();
    if (const ElementRef menu = std::exchange(MenuMain, nullptr)) menu->kill();
}

void showMain(bool noload) {
    // On phones a tap beside everything closes the menu; on desktops the root takes no clicks.
    MenuMain = UIElement::make({.globalid = MV_MENU_MAIN_GLOBALID,
                                .size = {WIN_W, WIN_H},
                                .uiColor = MV_MENU_UI_TEXT_COLOR,
                                .uiShadowColor = MV_MENU_UI_TEXT_SHADOW_COLOR,
                                .interactive = is_mobile()});
    MenuMain->addMouseUpHandler(close_menu);
    fillMenu();
    if (!noload) openMenu(MV_LAST_MENU_SCREEN_OPEN);
}

void rebuild() {
    if (!isAlive(MenuMain)) return; // there are no texts
    buildAnew(CurrentSection, [again = OpenAgain] {
        for (const ElementRef& part : std::vector(MenuMain->child))
            if (!in_array(part.get(), UIWindows)) part->kill();
        MenuMain->size = {WIN_W, WIN_H};
        MenuMain->moveTo(0, 0);
        fillMenu();
        again ? again() : openMenu(MV_LAST_MENU_SCREEN_OPEN);
        return CurrentSection;
    });
}

void CreateCurrentSectionView() {
    if (!isAlive(MenuMain)) return;
    const double s = MV_MENU_GLOBAL_SCALE;
    Point pos;
    UIElementSize size;
    if (SCREEN_RATIO > 2) { // right of the vertical navigation bar
        const double left = std::max(safeLeft(), 50 * s) + 25 * s, bar = std::min(WIN_W / 8, 300.);
        pos = {left + bar, 130 * s};
        size = {WIN_W - left - 75 * s - bar, WIN_H - 235 * s};
    } else {
        const double side = std::max(safeLeft(), 75.) * s, bar = std::min(WIN_H / 16, 60.);
        pos = {side, 140 * s + bar};
        size = {WIN_W - 2 * side, WIN_H - 235 * s - bar};
    }
    CurrentSection = MenuMain->addChild({.pos = pos, .size = size, .interactive = is_mobile()});
}

void clearNavSection() {
    OpenAgain = nullptr;
    if (isAlive(NavigationBar)) NavigationBar->kill();
    NavigationBar = nullptr;
    if (isAlive(CurrentSection))
        CurrentSection->kill(true);
    else
        CreateCurrentSectionView();
}

void openMenu(int screenId) {
    if (isAlive(BottomLeftBar)) BottomLeftBar->show();
    if (!openSideScreen(MV_MENU_SPECIAL_SCREEN_ISOPEN)) openSection(screenId);
}

bool openSection(int section) {
    const auto found = Sections.find(section);
    if (found == Sections.end() || !isAlive(MenuMain)) return false;
    if (!isAlive(CurrentSection)) CreateCurrentSectionView();
    OpenAgain = nullptr;
    Screen(found->second).open();
    return true;
}

bool openSideScreen(int screen) {
    if (refuseSideScreen(screen)) return true;
    const auto found = SideScreens.find(screen);
    if (found == SideScreens.end() || !isAlive(MenuMain)) return false;
    clearNavSection();
    Screen(found->second).open();
    return true;
}

ElementRef beginSideScreen(int screen, std::vector<MenuNavButton> navigation, const NavigationOptions& options) {
    clearNavSection();
    showNavigationBar(std::move(navigation), options);
    const auto known = SideScreens.find(screen);
    if (isAlive(BottomLeftBar)) BottomLeftBar->setVisible(known == SideScreens.end() || !known->second.withoutLeftBar);
    MV_MENU_SPECIAL_SCREEN_ISOPEN = screen;
    return CurrentSection;
}

void toggleSideScreen(int screen) {
    if (MV_MENU_SPECIAL_SCREEN_ISOPEN != screen)
        openSideScreen(screen);
    else if (const auto found = SideScreens.find(screen); found != SideScreens.end())
        Screen(found->second).quit();
}

void leaveSideScreen() {
    MV_MENU_SPECIAL_SCREEN_ISOPEN = SideScreen::NONE;
    clearNavSection();
    showNavigationBar();
    openMenu(MV_LAST_MENU_SCREEN_OPEN);
}

void showGameLogo() {
    const auto& own = MV_MENU_PLAYER_INFO.items.textures.gui;
    const std::string logo = ownPicture(own.logo, "logo.tga", MV_MENU_GAME_LOGO);
    const double size = logo == MV_MENU_GAME_LOGO ? 90 * MV_MENU_GLOBAL_SCALE : 120, title = 256 * MV_MENU_GLOBAL_SCALE;
    MenuMain->addChild({.pos = {size * 5 / 9, 10},
                        .size = {size, size},
                        .bgImage = logo,
                        .disableUnload = true,
                        .interactive = is_mobile()});
    MenuMain->addChild({.pos = {size * 14 / 9 + 5, 15},
                        .size = {title, title},
                        .bgImage = ownPicture(own.header, "header.tga", MV_MENU_GAME_TITLE),
                        .disableUnload = true,
                        .interactive = is_mobile()});
}

void toggleHidden() {
    if (slide.state == slide.SHOWN) {
        slide.state = slide.HIDING;
        slide.progress = -pi / 6; // rises a little before it falls
        disable_blur();
    } else if (slide.state == slide.HIDDEN) {
        slide.state = slide.RETURNING;
        slide.progress = pi / 2;
    }
}
}
