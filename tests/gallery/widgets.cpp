#include "client/menu/menu.h"
#include "standin/window.h"
#include "tests/screen.h"
#include <cstdlib>

// Every widget in each of its states, to be looked at:
//
//     cmake --build build/check --target gallery
//
// leaves pictures in build/check. The tests draw them too, and notice what breaks.
struct Gallery : Screen {
    void open(int width, int height, int scale = 10) {
        journal::on = false;
        window.scale = scale;
        resize_window(width, height);
        MVMenu::GetTranslation();
        MV_MENU_GLOBAL_SCALE = std::min({1., WIN_H / 720, WIN_W / 1280});
        empty();
    }
    void empty() {
        killAll();
        root = UIElement::make({.size = {WIN_W, WIN_H}, .bgColor = MV_MENU_DEFAULT_BG_COLOR, .uiColor = UICOLORWHITE});
    }
    static void save(const std::string& name) {
        wait(0.4);
        const char* folder = std::getenv("MORVANTA_PICTURES");
        EXPECT_TRUE(!folder || picture::save(std::filesystem::path(folder) / (name + ".png")));
    }
    ElementRef cell(double x, double y, double w, double h, const char* name = "") {
        if (*name)
            root->addChild({.pos = {x, y - 18}, .size = {w, 16}})
                ->addAdaptedText(name, {.font = FONTS::SMALL, .align = LEFTMID});
        return root->addChild({.pos = {x, y},
                               .size = {w, h},
                               .bgColor = MV_MENU_DEFAULT_DARKER_COLOR,
                               .shapeType = ROUNDED,
                               .rounded = 4});
    }
    static std::vector<DropdownElement> belts(int count) {
        std::vector<DropdownElement> all;
        for (int i = 1; i <= count; ++i) all.push_back({.text = "Belt " + num(i), .locked = i == 3});
        return all;
    }

    void showControls() {
        MVMenu::spawnDropdown(cell(20, 40, 220, 40, "dropdown"), belts(5));
        MVMenu::spawnDropdown(cell(20, 110, 220, 40, "disabled"), belts(5))->selectedElement->deactivate(true);
        MVMenu::spawnDropdown(cell(20, 180, 220, 40, "open"), belts(5), {.selectedItem = 1})->open();
        MVMenu::spawnDropdown(cell(260, 180, 220, 40, "open, long"), belts(40),
                              {.maxHeight = 260, .selectedItem = 20, .listTextSettings = {.scale = 0.7}})
            ->open();
        MVMenu::spawnDropdown(cell(260, 40, 220, 40, "hovered"), belts(5), {.textSettings = {.uppercase = false}});

        MVMenu::spawnSlider2(cell(520, 40, 340, 40, "slider"), {}, 0.3, {}, {});
        auto dragged =
            MVMenu::spawnSlider2(cell(520, 110, 340, 40, "dragged"), {}, 7.25,
                                 {.maxValue = 10, .minValueDisp = "slow", .maxValueDisp = "fast", .decimal = 1}, {});
        dragged->setValue(7.25, true);
        MVMenu::spawnSlider2(root->addChild({.pos = {520, 180}, .size = {340, 50}}), {}, 1,
                             {.isBoolean = true, .darkerMode = true, .displayName = "Gravity"}, {});
        MVMenu::spawnSlider2(cell(880, 40, 40, 190), {}, 1,
                             {.minValue = -1, .maxValue = 2, .textWidth = 16, .vertical = true}, {});
        MVMenu::spawnToggle2(cell(940, 40, 30, 30, "off"), {}, false, {});
        MVMenu::spawnToggle2(cell(980, 40, 30, 30, "on"), {}, true, {});
        auto focused = MVMenu::spawnToggle2(cell(1020, 40, 30, 30, "focus"), {}, true, {});
        focused->button->onReceiveFocus();

        MVMenu::spawnTextField2(cell(940, 110, 320, 30, "text field"), {}, std::string("Ann"));
        MVMenu::spawnTextField2(cell(940, 180, 320, 30, "hint"), {}, {},
                                "Search for players, clans and everything else there is in the game");
        MVMenu::spawnTextField2(cell(520, 260, 340, 100, "several lines"), {},
                                std::string("A text that is longer than its line.\nAnd another one."), {},
                                {.fontId = FONTS::SMALL, .allowMultiline = true, .darkerMode = true});
        MVMenu::spawnTextField2(cell(940, 260, 320, 30, "typed into"), {}, std::string("Bob"))->btnDown(1, 0, 0);

        MVMenu::displayLoadingMark(cell(520, 400, 160, 130, "loading"), "Loading the list");
        MVMenu::displayLoadingMark(cell(700, 400, 160, 130));
        MVMenu::displayLoadingMarkSmall(cell(940, 320, 320, 40), "Waiting for the server");
        MVMenu::showTextExternal(cell(940, 380, 320, 40), "Forum");
        MVMenu::showTextWithImage(cell(940, 440, 320, 40), "Back to the list", FONTS::BIG, 30,
                                  MV_MENU_BUTTON_CROSSWHITE, {.textLeft = true, .maxTextScale = 0.5});
        MVMenu::spawnButton(root, {940, 500, 150, 40}, "Continue", {});
        MVMenu::spawnButton(root, {1110, 500, 150, 40}, "Cancel", {}, MV_MENU_BUTTON_TRANS);
        MVMenu::spawnCloseButton(root, {1210, 560, 50, 50}, {});
        MVMenu::addOuterRounding(root->addChild({.pos = {1110, 560}, .size = {80, 80}, .bgColor = UICOLORWHITE}),
                                 MV_MENU_DEFAULT_BG_COLOR, {20, 10});
        MVMenu::showLoginError(cell(520, 560, 340, 150), "the market");
        auto help = cell(940, 640, 40, 40);
        MVMenu::displayHelpPopup(help, "A popup explains what it belongs to, in a line or in two.",
                                 {.side = POPUP_RIGHT, .forceManualPosCheck = true});
        move(950, 650);
    }

    void showList(const Rect& at, int orientation, int count) {
        auto view = cell(at.x, at.y, at.w, at.h);
        const bool vertical = orientation == SCROLL_VERTICAL;
        auto list = MVMenu::prepareScrollableList(
            view, {.firstBarSize = 40, .accentColor = MV_MENU_DEFAULT_DARKEST_COLOR, .orientation = orientation});
        if (vertical) list.firstBar->addAdaptedText("A list");
        std::vector<ElementRef> rows;
        for (int i = 0; i < count; ++i) {
            const double along = i * 44;
            const UIElementSize holder = list.listingHolder->size;
            rows.push_back(list.listingHolder->addChild(
                {.pos = vertical ? Point(0, along) : Point(along, 0),
                 .size = vertical ? UIElementSize(holder.w, 44) : UIElementSize(44, holder.h)}));
            rows.back()
                ->addChild({.shift = {2, 2}, .bgColor = MV_MENU_DEFAULT_BG_COLOR, .interactive = true})
                ->addAdaptedText(num(i + 1));
        }
        MVMenu::scrollRows(list, rows, {.posShift = 20.});
        MVMenu::addBottomBloodSmudge(list.secondBar, 1);
    }
    void showTiles() {
        MVMenu::MenuMain = root;
        MVMenu::CurrentSection = root->addChild({.pos = {20, 20}, .size = {WIN_W - 40, WIN_H - 60}});
        const std::string picture = "../../custom/tori/head.tga";
        root->bgColor = MV_MENU_DEFAULT_INACTIVE_COLOR_DARK;
        MVMenu::showSection(
            {{.title = "Mods", .subtitle = "Change the rules of the fight", .image = picture, .size = 0.25},
             {.title = "Rooms", .image = picture, .ratio = 0.5, .size = 0.25, .vsize = 0.5},
             {.title = "Scripts",
              .subtitle = "What other players have written, and how to use it",
              .image = picture,
              .ratio = 1.055,
              .image2 = picture,
              .ratio2 = 0.5,
              .size = 0.25,
              .vsize = 0.5},
             {.image = picture, .size = 0.25, .vsize = 0.5},
             {.title = "Locked",
              .subtitle = "Comes later",
              .image = picture,
              .ratio = 0.66,
              .size = 0.25,
              .vsize = 0.5,
              .locked = true,
              .lockedMessage = "Finish the first tutorial"},
             {.title = "All events", .subtitle = "No picture", .size = 0.25}});
    }
    void showLists() {
        showList({20, 20, WIN_W / 3, WIN_H - 60}, SCROLL_VERTICAL, 40);
        showList({WIN_W / 3 + 40, 20, WIN_W / 3, WIN_H / 2 - 60}, SCROLL_VERTICAL, 3);
        showList({WIN_W / 3 + 40, WIN_H / 2, WIN_W * 2 / 3 - 60, WIN_H / 3}, SCROLL_HORIZONTAL, 60);
        auto window = MVMenu::spawnMoveableWindow(WindowRect{.x = WIN_W, .y = 0});
        MVMenu::spawnTextField2(window.view, {10, 10, window.view->size.w - 20, 30});
    }
};

TEST_F(Gallery, showsTheWidgets) {
    open(1280, 720);
    showControls();
    save("controls");

    empty();
    showTiles();
    save("tiles");
    click(MVMenu::CurrentSection->child[2]);
    press(MOUSE_X, MOUSE_Y);
    save("tile-pressed");
    release();

    empty();
    showLists();
    save("lists");
}

TEST_F(Gallery, aFrameAllocatesNothing) {
    open(1280, 720);
    showControls();
    wait(2.5); // a round of the spinners, which fills the buffers
    EXPECT_EQ(allocationsIn([] { wait(2); }), 0);
    EXPECT_GT(allocationsIn([] { std::string(100, ' '); }), 0); // they were counted
}

// A phone, and a window with large letters.
TEST_F(Gallery, showsThemOnSmallScreens) {
    for (const char* screen : {"phone", "large"}) {
        const bool isPhone = screen == std::string("phone");
        ASSERT_TRUE(choose_platform(isPhone ? "android" : "linux"));
        isPhone ? open(844, 390) : open(1280, 720, 20);
        const auto saveHere = [&](const char* name) { save(std::string(screen) + "-" + name); };
        showTiles();
        saveHere("tiles");
        empty();
        showLists();
        saveHere("lists");
        empty();
        showControls();
        saveHere("controls");
        empty();
        MVMenu::showConfirmationWindow("Do you want to leave the room? The match goes on without you.", {},
                                       {.thirdAction = [] {}, .thirdButtonText = "Later"});
        MVMenu::showStatusMessage("The replay has been saved");
        saveHere("question");
        empty();
        MVMenu::showConfirmationWindowInput("Rename the replay", "A new name", {}, {.subtitle = "It keeps its place"});
        saveHere("question-input");
    }
}

TEST_F(Gallery, showsTheWindows) {
    open(1280, 720);
    const std::string sentence = "Do you want to leave the room? The match goes on without you. ";
    MVMenu::showConfirmationWindow(sentence, {});
    MVMenu::showStatusMessage("The replay has been saved");
    save("question");

    empty();
    std::string longText;
    for (int i = 0; i < 30; ++i) longText += sentence;
    MVMenu::showConfirmationWindow(longText, {}, {.thirdAction = [] {}, .thirdButtonText = "Later"});
    MVMenu::showStatusMessage(longText);
    save("question-long");

    empty();
    MVMenu::showConfirmationWindowInput("Rename the replay", "A new name", {}, {.subtitle = "It keeps its place"});
    save("question-input");
}
