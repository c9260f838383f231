#include "client/home/home.h"
#include "engine/console.h"
#include "engine/options.h"
#include "standin/frame.h"
#include "standin/service/account.h"
#include "tests/screen.h"

extern "C" size_t __sanitizer_get_current_allocated_bytes();

namespace {

struct Menu : Screen {
    Menu() {
        root->kill();
        account::set("nick", "Ann");
        account::refresh();
        start_game();
        play(50);
    }
    static void play(int frames) {
        while (frames--) play_frame();
    }
    // What the client does in a frame.
    static void frame() {
        clocks::advance();
        journal::drawn.clear();
        picture::begin();
        for (const char* event : {"pre_draw", "camera", "draw3d", "draw2d", "draw_viewport", "post_draw3d"})
            call_hook(event);
    }
    static void frames(int count) {
        while (count--) frame();
    }
    static void open(int section) {
        MVMenu::CurrentSection->kill(true);
        MVMenu::openSection(section);
        frames(20);
    }
};
}

TEST_F(Menu, aFrameOfItAllocatesNothing) {
    journal::on = false; // the notes of drawing calls aren't the client's
    ASSERT_EQ(MV_MENU_PLAYER_INFO.username, "Ann");
    for (const int section : {MenuSection::HOME, MenuSection::PLAY, MenuSection::PRACTICE, MenuSection::TOOLS}) {
        open(section);
        EXPECT_EQ(allocationsIn([] { frames(20); }), 0) << section;
    }
}

TEST_F(Menu, aLoginLeavesHiddenWhatASideScreenHasHidden) {
    MVMenu::SideScreens[SideScreen::SETTINGS] = {[] { MVMenu::beginSideScreen(SideScreen::SETTINGS, {}); },
                                                 MVMenu::leaveSideScreen, true};
    MVMenu::openSideScreen(SideScreen::SETTINGS);
    account::set("nick", "Bob");
    account::refresh();
    call_hook("login");
    play(5);
    ASSERT_EQ(MV_MENU_PLAYER_INFO.username, "Bob");
    const auto isShown = [] { return MVMenu::BottomLeftBar->child.at(0)->displayed; };
    EXPECT_FALSE(isShown());
    MVMenu::leaveSideScreen();
    EXPECT_TRUE(isShown());
}

TEST_F(Screen, aWindowStandsOverTheGameWithoutTheMenu) {
    account::set("nick", "Ann");
    account::refresh();
    set_option("newmenu", 0);
    start_game();
    EXPECT_EQ(MV_MENU_PLAYER_INFO.username, "Ann");
    const MenuWindow window = MVMenu::spawnWindow({400, 300}, "Tool");
    bool isClicked = false;
    const ElementRef button = MVMenu::spawnButton(window.view, {0, 0, 100, 40}, "Use it", [&] { isClicked = true; });
    play_frame();
    EXPECT_NE(texts().find("[Tool]"), std::string::npos);
    EXPECT_NE(texts().find("[Use it]"), std::string::npos);
    click(button);
    EXPECT_TRUE(isClicked);
}

TEST_F(Menu, whatIsClosedLeavesNothingBehind) {
    const auto toggle = [](int times) {
        while (times--) {
            close_menu();
            play(2);
            open_menu(MenuId::DISPLAY_MAIN);
            for (const int section : {MenuSection::HOME, MenuSection::TOOLS, MenuSection::STORE}) open(section);
            MVMenu::showHotkeys();
            play(2);
        }
        return __sanitizer_get_current_allocated_bytes();
    };
    journal::on = false;
    const size_t before = toggle(5);
    EXPECT_LE(toggle(20), before);
}
