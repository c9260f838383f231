#pragma once
#include "client/data/texts.h"
#include "client/menu/defines.h"
#include "client/menu/widgets.h"
#include "client/ui/toolkit.h"
#include <map>

// The main menu's frame. An area's `load` hands in its screens, which build into CurrentSection:
//
//     void showRanking() { MVMenu::spawnPanel(MVMenu::CurrentSection)->addAdaptedText(tr("NAVBUTTONRANKING")); }
//     void showFriends() {
//         const ElementRef section = MVMenu::beginSideScreen(
//             SideScreen::FRIENDS, {{.text = tr("NAVBUTTONTOMAIN"), .action = MVMenu::leaveSideScreen}});
//         MVMenu::spawnPanel(section)->addAdaptedText(tr("FRIENDSLISTTITLE"));
//     }
//     void load() {
//         MVMenu::Sections[MenuSection::RANKING] = {showRanking};
//         MVMenu::SideScreens[SideScreen::FRIENDS] = {showFriends};
//     }
//
// A section is one of the main tabs. A side screen lies over it with a navigation bar of its own and leads back to it;
// `openSideScreen` empties the frame first. The menu reopens where it was closed.

struct MenuNavButton {
    std::string text = {};
    std::string misctext = {}; // a badge
    std::optional<int> sectionId = {};
    Callback<void()> action = {}; // in a screen's own navigation
    bool right = false, hidden = false;
    std::optional<Color> bgColor = {}, hoverColor = {}, pressedColor = {}, uiColor = {};
};
struct NavigationOptions {
    bool customNav = false;          // buttons run their actions instead of opening main sections
    bool customNavHighlight = false; // one of them is marked
    int selectedId = 0;
};

namespace MVMenu {
inline constexpr const char *ver = "5.71", *HookName = "__mvMainMenuVisual"; // by which the engine knows the open menu

// Elements of the open menu; of a closed one they are destroyed or missing.
inline ElementRef MenuMain, CurrentSection, NavigationBar, HideButton, BottomLeftBar, BottomRightBar;
inline bool HasCustomNavigation = false;
inline bool isAlive(const ElementRef& e) { return e && !e->destroyed; }

void load(); // for scripts that need the menu's kit without the menu
bool Init(int version);
bool GetTranslation(std::string_view language = "english"); // without any texts the menu is closed, and the player told
void Quit();

void showMain(bool noload = false); // builds the whole menu, and opens the last section unless told not to
void rebuild();                     // the open one, for another window or language; the windows over it stay
// What builds the open screen again, where its number doesn't lead back to it. It is forgotten with the screen.
inline Callback<void()> OpenAgain;
void CreateCurrentSectionView();
void clearNavSection();        // an empty section without a navigation bar, for the next screen
void openMenu(int screenId);   // the side screen that is open, or else that main section
bool openSection(int section); // false while its area isn't there
bool openSideScreen(int screen);
// The start of a side screen that is built: the emptied section, under a navigation bar of its own. The menu reopens
// there.
ElementRef beginSideScreen(int screen, std::vector<MenuNavButton> navigation,
                           const NavigationOptions& options = {.customNav = true});
void toggleSideScreen(int screen); // leaves the one that is open
void leaveSideScreen();            // back to the main section
void showGameLogo();
void toggleHidden(); // slides the menu out of the window, or back

void showNavigationBar();
void showNavigationBar(std::vector<MenuNavButton> buttonsData, const NavigationOptions& options = {});
void reloadNavigationIfNeeded(); // after the default buttons' data has changed

// What the areas hand in. What leads to one that isn't there does nothing.
struct Screen {
    Callback<void()> open;
    Callback<void()> quit = leaveSideScreen; // of a side screen
    bool withoutLeftBar = false;
    // Whose it is. For another player it is built anew, and for a guest a member's is left. What follows him by itself
    // is anybody's.
    enum Owner { ANYBODYS, PLAYERS, MEMBERS } owner = ANYBODYS;
};
inline std::map<int, Screen> Sections, SideScreens; // by MenuSection and SideScreen
inline Callback<bool(int screen)> refuseSideScreen; // tells the player why, for as long as it can't be opened
inline Callback<std::vector<MenuNavButton>()> getMainNavigationButtons;
inline Callback<void()> showUserBar;
inline Callback<void(bool leftOnly)> showBottomBar;
}
