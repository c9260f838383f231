#include "client/data/downloader.h"
#include "client/menu/menu.h"
#include "standin/launch.h"
#include "standin/service/network.h"
#include "tests/screen.h"

// What the menu's widgets do when they are used. How they look is seen in tests/gallery/widgets.cpp.
struct Widgets : Screen {
    Widgets() {
        MVMenu::GetTranslation();
        frame();
    }
    ElementRef add(double x, double y, double w, double h) { return root->addChild({.pos = {x, y}, .size = {w, h}}); }
    static size_t calls(std::string_view name) { return size_t(std::ranges::count(journal::calls, name, &Call::name)); }
    // After a drag the camera follows the mouse again.
    static bool cameraIsFree() {
        return calls("enable_mouse_camera_movement") >= calls("disable_mouse_camera_movement");
    }
    static std::string join(const std::vector<int>& numbers) {
        std::string all;
        for (const int n : numbers) all += (all.empty() ? "" : " ") + num(n);
        return all;
    }
    // A number that the callbacks of a widget hold. It is gone when they are.
    std::weak_ptr<int> watched;
    std::shared_ptr<int> held() {
        auto count = std::make_shared<int>(0);
        watched = count;
        return count;
    }
};

TEST_F(Widgets, aListScrollsUnderItsBars) {
    auto list = MVMenu::prepareScrollableList(add(0, 0, 300, 300), {.firstBarSize = 40, .secondBarSize = 60});
    std::string clicked;
    const auto fill = [&](int count) {
        std::vector<ElementRef> rows;
        for (int i = 0; i < count; ++i) {
            rows.push_back(list.listingHolder->addChild({.pos = {0, i * 50}, .size = {280, 50}, .interactive = true}));
            rows.back()->addMouseUpHandler([&clicked, i] { clicked += num(i) + " "; });
        }
        return rows;
    };
    const Shared<double> place;
    auto bar = MVMenu::scrollRows(list, fill(20), {.posShift = place});
    EXPECT_EQ(bar->size, UIElementSize(10, 38)); // a fifth of the lane
    frame();
    move(100, 100);
    wheel(-3);
    frame();
    click(100, 45);
    click(100, 39); // the row above it lies under the bar
    EXPECT_EQ(clicked, "3 ");
    EXPECT_GT(*place, 0);

    // Fewer rows in the same list: the old bar goes, and the place that was kept is none any more.
    list.listingHolder->kill(true);
    auto fewer = fill(2);
    bar = MVMenu::scrollRows(list, fewer, {.posShift = place});
    frame();
    EXPECT_EQ(fewer[0]->pos.y, 40);
    EXPECT_FALSE(bar->interactive);
    EXPECT_EQ(UIScrollbarHandler.size(), 1u);
}

TEST_F(Widgets, aLongListBuildsOnlyWhatIsInView) {
    const auto list = MVMenu::prepareScrollableList(add(0, 0, 300, 300), {.firstBarSize = 50});
    std::map<size_t, std::weak_ptr<UIElement>> rows;
    std::string clicked;
    const auto build = [&](size_t place) {
        auto row = list.listingHolder->addChild({.pos = {0, place * 50},
                                                 .size = {280, 50},
                                                 .interactive = true,
                                                 .clickThrough = true,
                                                 .hoverThrough = true});
        row->addMouseUpHandler([&clicked, place] { clicked += num(place) + " "; });
        rows[place] = row;
        return row;
    };
    const auto shown = [&] {
        std::string places;
        for (const auto& [place, row] : rows)
            if (!row.expired()) places += num(place) + " ";
        return places;
    };
    MVMenu::scrollRows(list, RowsOnDemand{10'000, 50, build});
    frame();
    EXPECT_EQ(shown(), "0 1 2 3 4 ");
    move(100, 100);
    wheel(-5000);
    frame();
    EXPECT_EQ(shown(), "5000 5001 5002 5003 5004 ");

    // A finger that clicks doesn't keep still. One that drags the list clicks nothing.
    const auto drag = [](double by) {
        press(100, 75);
        frame();
        move(100, 75 + by);
        frame();
        release();
    };
    drag(-4);
    EXPECT_EQ(clicked, "5000 ");
    drag(-50);
    EXPECT_EQ(clicked, "5000 ");
    EXPECT_EQ(shown(), "5001 5002 5003 5004 5005 ");
}

TEST_F(Widgets, aPagerShowsTheEndsAndWhatIsNear) {
    const std::tuple<int, int, int, const char*> pages[] = {
        {0, 5, 7, "1"},
        {8, 5, 4, "1 3 4 5 8"},
        {10, 12, 5, "1 2 3 4 5 6 7 8 9 10"},
        {100, 7, 50, "1 40 49 50 51 60 100"},
        {100, 5, 50, "1 49 50 51 100"},
        {100, 4, 50, "1 40 50 100"},
        {100, 10, 50, "1 40 47 48 49 50 51 52 60 100"},
        {100, 7, 1, "1 2 3 4 11 51 100"},
        {100, 4, 99, "1 49 99 100"},
        {1000, 9, 500, "1 400 490 499 500 501 510 600 1000"},
        {100, 2, 50, "1 50 100"},
        {100, 0, 50, "1 50 100"},
    };
    for (const auto& [total, most, current, shown] : pages)
        EXPECT_EQ(join(MVMenu::generatePaginationData(total, most, current)), shown) << total << " " << most;
}

TEST_F(Widgets, aDropdownRunsAnActionOnlyForAnotherChoice) {
    std::string chosen;
    const auto choice = [&](const char* name) {
        return DropdownElement{.text = name, .action = [&chosen, name] { chosen += name; }};
    };
    std::vector<DropdownElement> elements{choice("a"), choice("b"), choice("c"), choice("d")};
    elements[1].hidden = elements[1].selected = true;
    elements[2].locked = true;
    auto dropdown = MVMenu::spawnDropdown(add(100, 100, 200, 30), elements);
    frame();
    EXPECT_EQ(texts(), "[B]"); // hidden, and yet what is shown at first
    EXPECT_EQ(dropdown->selectedId(), 0);

    click(dropdown->selectedElement);
    frame();
    EXPECT_EQ(texts(), "[A][C][D]");
    click(150, 145); // locked: a click beside the others
    frame();
    EXPECT_EQ(texts(), "[B]");
    click(dropdown->selectedElement);
    frame();
    click(150, 175);
    frame();
    EXPECT_EQ(texts(), "[D]");
    click(150, 110);
    frame();
    click(150, 175);
    EXPECT_EQ(chosen, "d");

    frame();
    EXPECT_EQ(press(150, 110), 1);
    release();
    frame();
    EXPECT_EQ(press(900, 600), 1); // beside the list: it closes, and nobody else gets the press
    release();
    frame();
    EXPECT_EQ(texts(), "[D]");

    move(150, 110);
    wheel(1); // over the box: the one before, locked or not
    wheel(-5);
    wheel(-1);
    EXPECT_EQ(chosen, "dcd");
    move(600, 600);
    wheel(1);
    dropdown->selectedElement->deactivate(true);
    click(150, 110);
    EXPECT_FALSE(dropdown->layer->displayed);
    EXPECT_EQ(chosen, "dcd");
}

TEST_F(Widgets, aDropdownOpensWhereThereIsRoom) {
    struct Case {
        double boxTop, height;
        DropdownOptions options;
        double top;
    };
    const Case cases[] = {
        {100, 600, {.maxHeight = 200}, 100},
        {100, 600, {.maxHeight = 200, .noOverlaying = true}, 130},
        {300, 600, {.maxHeight = 200, .forceDisplayAbove = true}, 100},
        {560, 600, {.maxHeight = 200}, 360},
        {150, 600, {.maxHeight = 500}, 75}, // neither below nor above
    };
    for (const Case& c : cases) {
        WIN_H = c.height;
        auto holder = add(40, c.boxTop, 200, 30);
        auto dropdown = MVMenu::spawnDropdown(holder, std::vector<DropdownElement>(20), c.options);
        dropdown->open();
        frame();
        EXPECT_EQ(dropdown->layer->pos, Point(0, 0));
        EXPECT_EQ(dropdown->layer->child[0]->pos, Point(40, c.top)) << c.boxTop;
        holder->kill();
    }
    auto whole = MVMenu::spawnDropdown(add(0, 0, 200, 30), std::vector<DropdownElement>(20));
    whole->open();
    EXPECT_EQ(whole->layer->child[0]->size.h, 480);
}

TEST_F(Widgets, aLongDropdownOpensAtItsChoice) {
    std::vector<DropdownElement> many;
    for (int i = 0; i < 50; ++i) many.push_back({.text = "no" + num(i)});
    auto overlay = MVMenu::spawnWindowOverlay();
    auto holder = overlay->addChild({.pos = {10, 10}, .size = {200, 30}});
    auto dropdown = MVMenu::spawnDropdown(holder, many, {.maxHeight = 200, .selectedItem = 30});
    dropdown->open();
    frame();
    EXPECT_NE(texts().find("[NO30]"), std::string::npos) << texts();
    move(50, 100);
    wheel(-10); // although a window lies over the screen
    frame();
    EXPECT_NE(texts().find("[NO40]"), std::string::npos) << texts();
}

TEST_F(Widgets, aPressOutlastsARebuiltListOnTheSameRow) {
    using Names = std::vector<std::string>;
    const auto view = add(0, 0, 300, 300);
    std::string clicked;
    const auto build = [&](const Names& names) {
        view->kill(true);
        MVMenu::showList(view, {.count = names.size(), .fill = [&, names](const ElementRef& row, size_t i) {
                                    row->about = names[i];
                                    row->addMouseUpHandler([&, name = names[i]] { clicked = name; });
                                }});
        frame();
    };
    const struct {
        Names before, after;
        std::string clicks;
    } cases[] = {{{"Ann", "Bob"}, {"Ann", "Bob"}, "Bob"},
                 {{"Ann", "Bob"}, {"Bob", "Ann"}, "Bob"},
                 {{"Ann", "Bob"}, {"Ann", "Cid"}, ""}};
    for (const auto& c : cases) {
        clicked.clear();
        build(c.before);
        press(50, 125); // on the second row
        build(c.after);
        release();
        EXPECT_EQ(clicked, c.clicks);
    }
}

TEST_F(Widgets, whatCallbacksHoldGoesWithTheirWidget) {
    const auto close = [this](const ElementRef& holder) { return [count = held(), holder] { holder->kill(); }; };
    {
        auto holder = add(0, 0, 200, 30);
        auto dropdown = MVMenu::spawnDropdown(holder, {{.text = "a"}, {.text = "b", .action = close(holder)}});
        dropdown->selectItem(1); // kills it
        EXPECT_TRUE(watched.expired());
        dropdown->selectItem(0);
        dropdown->open();
    }
    {
        auto holder = add(0, 0, 200, 20);
        auto slider = MVMenu::spawnSlider2(holder, {}, {}, {}, {.sliderFunc = close(holder)});
        frame();
        const Point knob = middle(slider->knob);
        press(knob.x, knob.y);
        move(knob.x + 50, knob.y); // kills it in the middle of a drag
        EXPECT_TRUE(watched.expired());
        EXPECT_TRUE(cameraIsFree());
        release();
    }
    {
        auto holder = add(0, 0, 20, 20);
        auto toggle = MVMenu::spawnToggle2(holder, {}, false, close(holder));
        frame();
        click(toggle->button);
        EXPECT_TRUE(watched.expired());
    }
    MVMenu::showConfirmationWindow("Sure?", [count = held()] { MVMenu::showConfirmationWindow("Really?", {}); });
    frame();
    click(900, 420); // Continue
    frame();
    EXPECT_TRUE(watched.expired());
    EXPECT_EQ(texts(), "[Really?][Cancel][Continue]");
}

TEST_F(Widgets, aSliderGivesTheValueUnderTheKnob) {
    std::vector<double> values;
    int pressed = 0, released = 0;
    auto slider = MVMenu::spawnSlider2(add(0, 100, 340, 20), {}, -20, {.minValue = -5, .maxValue = 5, .decimal = 1},
                                       {.sliderFunc = [&](double value) { values.push_back(value); },
                                        .onMouseDown = [&] { ++pressed; },
                                        .onMouseUp = [&] { ++released; }});
    frame();
    const double start = slider->knob->pos.x, travel = 340 - 2 * (42.5 + 5) - 20;
    EXPECT_EQ(start, 47.5);

    press(start + 10 + travel / 2, 110); // beside the knob: it jumps there
    EXPECT_EQ(values, std::vector{0.});
    move(start + 10 + travel * 0.475, 300); // the pointer may leave it
    EXPECT_NEAR(values.back(), -0.25, 1e-9);
    frame();
    EXPECT_NE(texts().find("[-0.3]"), std::string::npos) << texts();
    move(5000, 300);
    EXPECT_EQ(*slider->lastVal, 5);
    release();
    EXPECT_TRUE(cameraIsFree());
    EXPECT_EQ(num(pressed) + num(released), "11");
    wait(1.1);
    EXPECT_EQ(texts(), "[-5][5]"); // the bubble has faded

    values.clear();
    slider->setValue(2.5);
    frame();
    EXPECT_NEAR(slider->knob->pos.x, start + travel * 0.75, 1e-9);
    EXPECT_TRUE(values.empty());
}

TEST_F(Widgets, aSwitchingSliderRestsAtItsEnds) {
    std::vector<double> values;
    auto slider = MVMenu::spawnSlider2(add(0, 100, 20, 340), {}, 0, {.isBoolean = true, .vertical = true},
                                       {.sliderFunc = [&](double value) { values.push_back(value); }});
    frame();
    const Point knob = middle(slider->knob);
    press(knob.x, knob.y);
    for (double y = 0; y < 300; y += 10) move(knob.x, knob.y + y);
    move(knob.x, knob.y);
    release();
    EXPECT_EQ(values, (std::vector{0., 1., 0.}));
}

TEST_F(Widgets, aToggleHandsOverWhatItShows) {
    std::string given;
    auto toggle = MVMenu::spawnToggle2(add(0, 0, 100, 30), {}, true, [&](bool value) { given += num(int(value)); });
    frame();
    EXPECT_EQ(toggle->button->size, UIElementSize(28, 28));
    toggle->setValue(false);
    click(toggle->button);
    click(toggle->button);
    EXPECT_EQ(given, "10");

    auto field = MVMenu::spawnTextField2(add(0, 100, 100, 30));
    field->addTabSwitch(toggle->button);
    field->btnDown(1, 0, 0);
    UIElement::handleKeyUp(9);
    frame();
    EXPECT_EQ(toggle->button->hoverState, BTN_FOCUS);
    EXPECT_TRUE(MV_MENU_INPUT_ISACTIVE);
    click(500, 500); // the keys are the game's again
    frame();
    EXPECT_FALSE(MV_MENU_INPUT_ISACTIVE);
}

TEST_F(Widgets, aFieldSharesItsTextAndShowsItsHint) {
    const Shared<std::string> text;
    auto field = MVMenu::spawnTextField2(add(0, 0, 300, 30), {}, text, "Name", {.maxLength = 4});
    frame();
    EXPECT_EQ(texts(), "[Name]");
    click(field);
    frame();
    EXPECT_EQ(texts(), "[|][Name]");
    for (const char* typed : {"a", "b", "c", "d", "e"}) type(typed);
    UIElement::handleKeyDown(276);
    frame();
    EXPECT_EQ(texts(), "[abc|d]");
    EXPECT_EQ(*text, "abcd");
    click(500, 500);
    frame();
    EXPECT_EQ(texts(), "[abcd]");
    EXPECT_FALSE(MV_MENU_INPUT_ISACTIVE);

    auto key = MVMenu::spawnTextField2(add(0, 50, 300, 30), {}, std::string("K"), "Press a key",
                                       {.showDefaultDuringInput = true});
    frame();
    click(key);
    frame();
    EXPECT_EQ(texts(), "[abcd][Press a key]");
    const size_t before = calls("enable_camera_movement");
    key->kill();
    EXPECT_EQ(calls("enable_camera_movement"), before + 1); // its keys steer again, without a click
}

TEST_F(Widgets, aWindowKeepsWhatLiesBelowFromThePlayer) {
    auto below = add(0, 0, 100, 100)->addChild({.interactive = true});
    int clicks = 0, closed = 0;
    below->addMouseUpHandler([&] { ++clicks; });

    move(50, 50);
    auto overlay = MVMenu::spawnWindowOverlay({.withMouseHandler = true, .killAction = [&] { ++closed; }});
    EXPECT_EQ(below->hoverState, BTN_NONE);
    auto box = overlay->addChild({.pos = {500, 300}, .size = {200, 100}, .interactive = true});
    frame();
    EXPECT_TRUE(MV_MENU_POPUPS_DISABLED);
    click(box);
    EXPECT_FALSE(overlay->destroyed);
    click(below);
    EXPECT_TRUE(overlay->destroyed);
    EXPECT_EQ(num(clicks) + num(closed), "01");
    EXPECT_FALSE(MV_MENU_POPUPS_DISABLED);
}

TEST_F(Widgets, aQuestionGrowsWithItsText) {
    const auto heightOf = [](std::string_view text) {
        auto overlay = MVMenu::showConfirmationWindow(text, {});
        const double height = overlay->child[0]->size.h;
        EXPECT_EQ(overlay->child[0]->pos.y, (WIN_H - height) / 2);
        overlay->kill();
        return height;
    };
    std::string text;
    EXPECT_EQ(heightOf("Sure?"), 144);
    for (int i = 0; i < 40; ++i) text += "and so on ";
    EXPECT_EQ(heightOf(text), 294);
    for (int i = 0; i < 200; ++i) text += "and so on ";
    EXPECT_EQ(heightOf(text), 544); // three quarters of the window
}

TEST_F(Widgets, aQuestionForATextHandsItOver) {
    std::string given;
    const auto ask = [&] {
        MVMenu::showConfirmationWindowInput("Name", "", [&](const std::string& text) { given += "yes " + text; },
                                            {.cancelAction = [&](const std::string& text) { given += "no " + text; }});
        frame();
        type("x"); // without a click
    };
    ask();
    click(500, 410);
    ask();
    click(800, 410);
    EXPECT_EQ(given, "no xyes x");
}

TEST_F(Widgets, aStatusMessageComesStaysAndGoes) {
    MVMenu::showStatusMessage("First");
    const auto first = MVMenu::StatusMessage;
    MVMenu::showStatusMessage("Second", 2);
    const auto second = MVMenu::StatusMessage;
    EXPECT_TRUE(first->view->destroyed);
    frame();
    EXPECT_GT(second->view->pos.y, 650);
    wait(0.5);
    EXPECT_EQ(second->view->pos, Point(320, 656));
    EXPECT_NEAR(second->view->bgColor->a, 0.8, 1e-9);
    wait(2.3);
    EXPECT_LT(second->view->bgColor->a, 0.6);
    wait(0.8);
    EXPECT_TRUE(second->view->destroyed);

    MVMenu::showStatusMessage("Working", 10000);
    wait(1);
    MVMenu::StatusMessage->endTime = UIElement::clock;
    wait(1.1);
    EXPECT_TRUE(MVMenu::StatusMessage->view->destroyed);

    MVMenu::showStatusMessage(std::string(500, 'x')); // one word, which no height makes fit
    EXPECT_LE(MVMenu::StatusMessage->view->size.h, WIN_H * 0.75 + 10);
}

TEST_F(Widgets, durationsAreToldInTheirLargestUnits) {
    const double minute = 60, hour = 60 * minute, day = 24 * hour;
    const std::tuple<double, int, const char*> times[] = {
        {-1, 0, ""},
        {0, 0, ""},
        {0.2, 0, "1 seconds"},
        {59, 0, "59 seconds"},
        {59.5, 0, "1 minute"},
        {61, 0, "1 minute"},
        {2 * hour, 0, "2 hours"},
        {day + hour + minute + 1, 0, "1 day 1 hour 1 minute"},
        {day + hour + minute + 1, 2, "1 day 1 hour"},
        {90 * day, 0, "12 weeks 6 days"},
        {92 * day, 0, "3 months 2 days"},
        {365 * day + 3 * hour, 5, "1 year 3 hours"},
    };
    for (const auto& [seconds, cut, text] : times) EXPECT_EQ(MVMenu::getTime(seconds, cut), text);

    folder::write("data/script/system/language/russian.txt", "REWARDSTIMEHOURS\tchasa\nREWARDSTIMEHOURSRUS\tchasov\n");
    MVMenu::GetTranslation("russian");
    EXPECT_EQ(MVMenu::getTime(4 * hour), "4 chasa");
    EXPECT_EQ(MVMenu::getTime(5 * hour), "5 chasov");
}

TEST_F(Widgets, aPopupShowsWhereThePointerRests) {
    auto button = add(1230, 300, 40, 20)->addChild({.interactive = true});
    MVMenu::displayPopup(button, "old");
    auto popup = MVMenu::displayPopup(button, "a hint", {.side = POPUP_BELOW});
    EXPECT_EQ(MVMenu::Popups.size(), 1u); // the new one took its place
    EXPECT_TRUE(popup->size.w < 100 && popup->size.h < 40) << "it is as small as its text";
    const auto shown = [&] {
        frame();
        return texts();
    };
    move(1240, 310);
    wait(0.2);
    EXPECT_EQ(shown(), "");
    wait(0.1);
    EXPECT_EQ(shown(), "[a hint]");
    EXPECT_EQ(popup->pos, Point(WIN_W - popup->size.w - 10, 325)); // over the edge otherwise
    move(500, 500);
    EXPECT_EQ(shown(), "");

    // An element that takes no clicks, in a row that was built out of sight.
    auto label = add(100, 5000, 50, 20);
    MVMenu::displayPopup(label, "far", {.side = POPUP_RIGHT, .forceManualPosCheck = true});
    label->moveTo(100, 400);
    frame();
    move(110, 410);
    auto overlay = MVMenu::spawnWindowOverlay();
    wait(0.5);
    EXPECT_EQ(shown(), "");
    overlay->kill();
    wait(0.4);
    EXPECT_EQ(shown(), "[far]");
    EXPECT_EQ(MVMenu::Popups[1].lock()->pos.x, 155);
}

TEST_F(Widgets, aPopupOverItsElementKeepsItsFullWidthInTheWindow) {
    WIN_W = 900;
    auto popup = MVMenu::displayPopup(add(850, 100, 40, 20)->addChild({.interactive = true}), "a hint");
    move(860, 110);
    wait(0.4);
    EXPECT_EQ(popup->pos.x, 590);
}

TEST_F(Widgets, onPhonesATapExplains) {
    ASSERT_TRUE(choose_platform("android"));
    auto mute = add(0, 0, 50, 50)->addChild({.interactive = true}),
         button = add(100, 0, 50, 50)->addChild({.interactive = true});
    int clicks = 0;
    button->addMouseUpHandler([&] { ++clicks; });
    EXPECT_EQ(MVMenu::displayPopup(mute, "explained"), nullptr);
    MVMenu::displayPopup(button, "never shown");
    frame();
    click(button);
    EXPECT_EQ(clicks, 1);
    click(mute);
    frame();
    EXPECT_EQ(texts(), "[explained]");
    click(600, 350);
    frame();
    EXPECT_EQ(texts(), "");
}

TEST_F(Widgets, aSectionIsFilledColumnByColumn) {
    MVMenu::MenuMain = root;
    MVMenu::CurrentSection = add(100, 100, 1000, 400);
    std::string clicked;
    MVMenu::showSection({{.title = "one", .size = 0.5, .action = [&] { clicked += "one "; }},
                         {.title = "two", .size = 0.25, .vsize = 0.5},
                         {.title = "three", .size = 0.25, .vsize = 0.5, .quit = true},
                         {.title = "four", .size = 0.25, .action = [&] { clicked += "four "; }, .locked = true}},
                        {}, "Later");
    const auto& tiles = MVMenu::CurrentSection->child;
    const Rect places[] = {{5, 0, 490, 400}, {505, 0, 240, 195}, {505, 205, 240, 195}, {755, 0, 240, 400}};
    for (size_t i = 0; i < 4; ++i)
        EXPECT_EQ((Rect{tiles[i]->shift.x, tiles[i]->shift.y, tiles[i]->size.w, tiles[i]->size.h}), places[i]) << i;
    frame();
    EXPECT_NE(texts().find("[Later]"), std::string::npos);
    for (const ElementRef& tile : tiles) click(tile);
    EXPECT_EQ(clicked, "one ");
    EXPECT_EQ(calls("close_menu"), 1u);
    MVMenu::MenuMain = MVMenu::CurrentSection = nullptr;
}

TEST_F(Widgets, anImageButtonHasAPictureForEachState) {
    const std::string menu = "../textures/menu/";
    auto button = MVMenu::createImageButtons(
        root, {0, 0, 50, 50}, {.normal = menu + "general/back.tga", .hover = menu + "general/buttons/crosswhite.tga"});
    const auto shown = [&] {
        frame();
        return drawn("draw_quad");
    };
    const std::string atRest = shown();
    EXPECT_NE(atRest.find(".tga 0 1,1,1,1"), std::string::npos) << atRest; // in its own colours
    move(10, 10);
    EXPECT_NE(shown(), atRest);
    press(10, 10);
    EXPECT_EQ(shown(), atRest); // has no other when pressed
}

TEST_F(Widgets, aTileTakesTheSecondPictureWhereTheFirstLeavesNoRoom) {
    EXPECT_EQ(MVMenu::getImageDimensions(320, 170, 0.5), UIElementSize(300, 150));
    EXPECT_EQ(MVMenu::getImageDimensions(320, 170, 1), UIElementSize(150, 150));
    auto tile = add(0, 0, 320, 300)->addChild({.interactive = true});
    const auto parts = MVMenu::showHomeButton(tile, {.title = "Scripts", .image = "a.tga", .ratio = 1, .ratio2 = 0.5});
    EXPECT_EQ(parts.image->size, UIElementSize(300, 150));
    // That one stands whole above the text.
    auto high = add(800, 0, 320, 300)->addChild({.interactive = true});
    const auto whole = MVMenu::showHomeButton(high, {.title = "Scripts", .image = "a.tga", .ratio = 1, .ratio2 = 0.8});
    EXPECT_EQ(whole.image->size, UIElementSize(290, 232));
    // Without another, the text covers the picture's foot.
    auto covered = add(400, 0, 320, 300)->addChild({.interactive = true});
    const auto both = MVMenu::showHomeButton(covered, {.title = "Scripts", .image = "a.tga", .ratio = 1});
    EXPECT_EQ(both.image->size.h, 280);
    EXPECT_EQ(both.imageBoundary->size.h, 300 - 48 - 10);
}

TEST_F(Widgets, allTilesThatWaitForAPictureShowItWhenItArrives) {
    const std::string file = "data/textures/menu/promo/cup.tga", other = "../../custom/tori/head.tga";
    const MenuSectionButton news{.image = {"../textures/menu/promo/cup.tga", other}, .ratio = 0.5};
    std::vector<HomeButton> tiles;
    const auto addTile = [&](const MenuSectionButton& data) {
        auto tile = add(double(tiles.size()) * 200, 0, 200, 200)->addChild({.interactive = true});
        tiles.push_back(MVMenu::showHomeButton(tile, data));
    };
    bool isAwaited = false;
    MVMenu::isPictureAwaited = [&](std::string_view name) { return isAwaited && name == "cup.tga"; };
    addTile(news); // the fallback stays, without a mark
    isAwaited = true;
    addTile(news);
    addTile(news);
    tiles[1].image->parent->hide(true);
    frame();
    EXPECT_EQ(std::ranges::count(drawn("draw_disk"), '\n') % 4, 1); // the corners of the pictures, and one mark

    network::serve(file, *folder::read("custom/tori/head.tga"));
    network::deliver(file);
    isAwaited = false;
    frame();
    tiles[1].image->parent->show(true);
    frame();
    frame();
    for (int i = 1; i < 3; ++i) EXPECT_FALSE(tiles[size_t(i)].image->bgImageDefault) << i;
    EXPECT_EQ(std::ranges::count(drawn("draw_disk"), '\n') % 4, 0);
    MVMenu::isPictureAwaited = nullptr;
}

TEST_F(Widgets, aMovedWindowStaysOnTheScreenAndKeepsItsPlace) {
    const Shared<WindowRect> place;
    auto window = MVMenu::spawnMoveableWindow(place);
    EXPECT_EQ(window.window->size, UIElementSize(400, 620));
    frame();
    press(200, 25);
    move(300, 45);
    frame();
    EXPECT_EQ(window.window->pos, Point(110, 30));
    move(5000, -100);
    release();
    EXPECT_TRUE(cameraIsFree());
    window.window->kill();
    EXPECT_EQ(MVMenu::spawnMoveableWindow(place).window->pos, Point(880, 0));
}

TEST_F(Widgets, aSearchBarTakesThePlaceOfTheHideButton) {
    EXPECT_FALSE(MVMenu::spawnSearchBar("", ""));
    MVMenu::MenuMain = root;
    MVMenu::CurrentSection = add(75, 185, 1130, 440);
    MVMenu::BottomLeftBar = add(35, 650, 190, 50);
    MVMenu::BottomRightBar = add(1100, 650, 120, 50);
    MVMenu::HideButton = add(600, 650, 64, 64);
    auto search = MVMenu::spawnSearchBar("belt", "Search");
    ASSERT_TRUE(search);
    EXPECT_EQ(search->holder->pos, Point(300, 655));
    EXPECT_EQ(search->holder->size, UIElementSize(680, 40));
    EXPECT_EQ(*search->field->textfieldstr, "belt");
    EXPECT_FALSE(MVMenu::HideButton->displayed);
    MVMenu::CurrentSection->kill(true);
    EXPECT_TRUE(MVMenu::HideButton->displayed);
    for (auto* e : {&MVMenu::MenuMain, &MVMenu::CurrentSection, &MVMenu::BottomLeftBar, &MVMenu::BottomRightBar,
                    &MVMenu::HideButton})
        *e = nullptr;
}
