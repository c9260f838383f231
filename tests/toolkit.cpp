#include "client/base/characters.h"
#include "client/ui/listen.h"
#include "client/ui/stage.h"
#include "engine/options.h"
#include "engine/text.h"
#include "tests/screen.h"

// Screens as the toolkit draws and drives them.
struct Toolkit : Screen {};

TEST_F(Toolkit, aRoundedBoxIsDrawnPieceByPiece) {
    root->addChild({.pos = {100, 100},
                    .size = {60, 40},
                    .bgColor = UICOLORRED,
                    .shapeType = ROUNDED,
                    .rounded = {10, 4},
                    .innerShadow = {3, 0},
                    .shadowColor = UICOLORBLACK});
    frame();
    EXPECT_EQ(drawn(), "draw_disk 110 110 0 10 50 1 -180 90 0\n" // the shadow's upper half
                       "draw_disk 150 110 0 10 50 1 90 90 0\n"
                       "draw_quad 110 100 40 10\n"
                       "draw_quad 100 110 60 10\n"
                       "draw_disk 104 136 0 4 50 1 -90 90 0\n" // and its lower one
                       "draw_disk 156 136 0 4 50 1 0 90 0\n"
                       "draw_quad 104 136 52 4\n"
                       "draw_quad 100 120 60 16\n"
                       "draw_disk 110 113 0 10 50 1 -180 90 0\n" // the body
                       "draw_disk 104 136 0 4 50 1 -90 90 0\n"
                       "draw_disk 150 113 0 10 50 1 90 90 0\n"
                       "draw_disk 156 136 0 4 50 1 0 90 0\n"
                       "draw_quad 110 103 40 10\n"
                       "draw_quad 100 113 60 23\n"
                       "draw_quad 104 136 52 4\n");
}

TEST_F(Toolkit, hoverEasesInAndEndsExactly) {
    auto button =
        root->addChild({.size = {100, 40}, .bgColor = {0, 0, 0, 1}, .hoverColor = {1, 0, 0, 1}, .interactive = true});
    frame();
    call_hook("mouse_move", 50, 20);
    clocks::skip(0.03);
    frame(); // 0.05 seconds on
    EXPECT_NEAR(button->animateColor->r, 0.2929, 1e-3);
    clocks::skip(0.05);
    frame();
    EXPECT_EQ(*button->animateColor, (Color{1, 0, 0, 1}));
    call_hook("mouse_move", 500, 20);
    frame();
    EXPECT_EQ(button->animateColor->r, 0);
}

TEST_F(Toolkit, coloursFollowInEveryState) {
    auto box = root->addChild({.size = {100, 40}, .bgColor = UICOLORRED, .interactive = true});
    const auto shown = [&] {
        frame();
        return journal::drawn.begin()->color;
    };
    call_hook("mouse_move", 50, 20);
    box->bgColor->a = 0.5;
    EXPECT_EQ(shown().a, 0.5);
    box->deactivate();
    box->bgColor->a = 0.25;
    EXPECT_EQ(shown().a, 0.25);
}

TEST_F(Toolkit, aStillFrameAllocatesNothing) {
    journal::on = false;
    for (int i = 0; i < 500; ++i) {
        const double x = i % 12 * 100, y = i / 12 * 17;
        root->addChild({.pos = {x, y}, .size = {24, 16}, .bgImage = "../../custom/tori/head.tga"});
        root->addChild({.pos = {x + 25, y}, .size = {24, 16}})
            ->addAdaptedText("Long enough to be cut short", {.font = i % 3 * 2, .shadow = 2});
        root->addChild({.pos = {x + 50, y}, .size = {24, 16}})->addCustomDisplay([e = root->child.back().get()] {
            e->uiText("Drawn by hand", {.scale = 0.3, .shadow = 2});
        });
        root->addChild({.pos = {x + 75, y},
                        .size = {24, 16},
                        .bgColor = UICOLORTORI,
                        .hoverColor = UICOLORRED,
                        .shapeType = ROUNDED,
                        .rounded = 4,
                        .innerShadow = 1,
                        .shadowColor = UICOLORBLACK,
                        .interactive = true})
            ->hoverState = BTN_HVR;
    }
    wait(0.2);
    EXPECT_EQ(allocationsIn([] { wait(0.2); }), 0);
}

TEST_F(Toolkit, aScreenThatIsRebuiltWhileItIsDrawnIsThereAtOnce) {
    auto screen = root->addChild({}), above = root->addChild({.size = {10, 10}, .bgColor = UICOLORRED});
    screen->addCustomDisplay([&, screen](bool first) {
        if (first) return;
        screen->kill();
        root->addChild({.size = {300, 50}})->addAdaptedText("ready", {.align = LEFT});
        above->reload();
    });
    frame();
    EXPECT_EQ(drawn(), "draw_text_angle_scale ready 0 0 0 1 2\ndraw_quad 0 0 10 10\n");
    above->addCustomDisplay([&](bool first) { // what moves in the order meanwhile is drawn once
        if (!first) root->reload();
    });
    for (int i = 0; i < 2; ++i) {
        frame();
        EXPECT_EQ(journal::drawn.size(), 2u);
    }
}

TEST_F(Toolkit, pressesGoToTheNewestOfTheirLayer) {
    std::string heard;
    const auto button = [&](const char* name, UIElementOptions options) {
        options.interactive = true;
        options.size = {100, 100};
        auto e = UIElement::make(options);
        e->addMouseHandlers([&heard, name] { heard += std::string(name) + "-down "; },
                            [&heard, name] { heard += std::string(name) + "-up "; }, {}, {},
                            [&heard, name] { heard += std::string(name) + "-out "; });
        return e;
    };
    const auto heardNow = [&] { return std::exchange(heard, ""); };
    auto below = button("below", {}), above = button("above", {}), menu = button("menu", {.globalid = 1001});

    click(50, 50);
    EXPECT_EQ(heardNow(), "above-down above-up ");
    below->reload();
    click(50, 50);
    EXPECT_EQ(heardNow(), "below-down below-up ");
    below->clickThrough = true;
    click(50, 50);
    EXPECT_EQ(heardNow(), "below-down above-down below-up above-up ");
    call_hook("mouse_button_down", 1, 50, 50);
    call_hook("mouse_button_up", 1, 500, 50);
    EXPECT_EQ(heardNow(), "below-down above-down below-out above-out ");
    EXPECT_EQ(call_hook("mouse_button_down", 1, 100, 50), 0); // an edge is outside

    MV_MENU_MAIN_ISOPEN = 1;
    click(50, 50);
    EXPECT_EQ(heardNow(), "menu-down menu-up ");
    EXPECT_EQ(call_hook("mouse_button_down", 1, 600, 600), 1); // the open menu keeps every press
    MV_MENU_MAIN_ISOPEN = 0;
    for (const auto& e : {below, above, menu}) e->kill();
}

TEST_F(Toolkit, aFieldIsTypedIntoByKeysAndByWholeWords) {
    auto field = root->addChild({.size = {300, 30},
                                 .interactive = true,
                                 .textfield = true,
                                 .textfieldstr = std::string("hello wor"),
                                 .textfieldsingleline = true});
    int changes = 0;
    std::string entered;
    field->addInputCallback([&] { ++changes; });
    field->addEnterAction([&](const std::string& text) { entered = text; });
    EXPECT_EQ(call_hook("key_down", 8, 42), 0); // the game's, until a field has the keyboard
    field->btnDown = [&] { field->enableMenuKeyboard(); };
    click(50, 10);
    ASSERT_TRUE(field->keyboard);

    const auto key = [](int code) { return call_hook("key_down", code, 0) + call_hook("key_up", code, 0); };
    EXPECT_EQ(key(8), 2);
    type("x");
    EXPECT_EQ(*field->textfieldstr, "hello wox");
    key(8);
    type("world"); // an on-screen keyboard completes the word at the cursor
    EXPECT_EQ(*field->textfieldstr, "hello world");
    for (int i = 0; i < 20; ++i) key(276);
    key(127);
    type("J");
    EXPECT_EQ(*field->textfieldstr, "Jello world");
    type("\\");
    type("n");
    EXPECT_EQ(*field->textfieldstr, "Jello world");
    EXPECT_EQ(field->textfieldindex, 1);
    input::clipboard = "a\nb";
    type("a\nb"); // a paste isn't a completion
    EXPECT_EQ(*field->textfieldstr, "Jabello world");
    key(13);
    EXPECT_EQ(entered, "Jabello world");
    EXPECT_EQ(changes, 9);

    call_hook("mouse_button_down", 4, 0, 1); // the wheel ends typing
    EXPECT_FALSE(field->keyboard);
}

TEST_F(Toolkit, aWordIsReplacedOnlyByOneThatCompletesOrCorrectsIt) {
    struct {
        const char *before, *typed, *text, *after = "";
    } const cases[] = {{"hello wor", "world", "hello world foo", "ld foo"},
                       {"teh", "The", "The"},
                       {"thanks", "❤️", "thanks❤️"},
                       {"thanks", "Привет", "thanksПривет"},
                       {"❤️", "👍🏽", "❤️👍🏽"},
                       {"哈", "哈哈", "哈哈哈"},
                       {"안녕", "하세요", "안녕하세요"},
                       {"안녕하", "안녕하세요", "안녕하세요"},
                       {"สวัสดี", "ครับ", "สวัสดีครับ"},
                       {"สวัส", "สวัสดี", "สวัสดีครับ", "ดีครับ"}};
    for (const auto& [before, typed, text, after] : cases) {
        auto field = root->addChild({.textfield = true, .textfieldstr = std::string(before) + after});
        field->textfieldindex = countCharacters(before);
        field->textInput(typed);
        EXPECT_EQ(*field->textfieldstr, text);
        field->kill();
    }
}

TEST_F(Toolkit, aFieldTakesNoMoreThanItsLength) {
    auto field =
        root->addChild({.interactive = true, .textfield = true, .textfieldstr = std::string("grün"), .maxLength = 6});
    field->textfieldUpdate("é und");
    EXPECT_EQ(*field->textfieldstr, "grüné ");
    field->textfieldUpdate("x");
    field->textfieldUpdate("", 1);
    field->textfieldUpdate("!");
    EXPECT_EQ(*field->textfieldstr, "grüné!");
}

TEST_F(Toolkit, theTextOfAFieldMayChangeUnderIt) {
    Shared<std::string> text = std::string("a long message");
    auto field = root->addChild({.interactive = true, .textfield = true, .textfieldstr = text});
    field->keyboard = true;
    field->addEnterAction([&](const std::string& entered) {
        field->clearTextfield();
        EXPECT_EQ(entered, "äx");
    });
    *text = "ä";
    UIElement::handleInput("x");
    EXPECT_EQ(*text, "äx");
    UIElement::handleKeyUp(13);
    EXPECT_EQ(*text, "");
    UIElement::handleInput("word"); // looks at what stands around the cursor
    EXPECT_EQ(*text, "word");
}

TEST_F(Toolkit, aFieldShowsTheLineOfItsCursor) {
    auto field = root->addChild({.textfield = true, .textfieldstr = std::string("1\n2\n3\n4")});
    for (const int height : {20, 48, 60, 72, 80}) {
        field->size = {100, height};
        field->addCustomDisplay(true, [&] { field->uiText("1\n2\n3\n4|", {.textfield = true}); });
        frame();
        EXPECT_NE(texts().find("[4|]"), std::string::npos) << height;
        EXPECT_EQ(field->uiTextFits("1\n2\n3\n4|", {.textfield = true}), height >= 24) << "it scrolls, so it fits";
    }
    field->size = {100, 200};
    field->addCustomDisplay(true, [&] { field->uiText("one two three\n\nfour|", {.textfield = true}); });
    frame();
    EXPECT_EQ(texts(), "[one two ][three\n][\n][four|]");
}

TEST_F(Toolkit, numbersKeepTheirSignOnlyInFront) {
    auto field = root->addChild(
        {.interactive = true, .textfield = true, .isNumeric = true, .allowNegative = true, .allowDecimal = true});
    field->keyboard = true;
    for (const char* typed : {"-", "1", "a", ".", "5", "-"}) UIElement::handleInput(typed);
    EXPECT_EQ(*field->textfieldstr, "-1.5");
}

TEST_F(Toolkit, tabMovesTheFocus) {
    auto first = root->addChild({.interactive = true, .textfield = true}),
         second = root->addChild({.interactive = true, .textfield = true});
    std::string heard;
    first->addTabSwitch(second, {1, 2, 3});
    first->addOnLoseTabFocus([&] { heard += "lost "; });
    second->btnDown = [&](int button, double x, double y) { heard += num(button) + num(x) + num(y) + " "; };
    second->addOnReceiveTabFocus([&] { heard += "received"; });
    first->keyboard = true;
    UIElement::handleKeyUp(9);
    EXPECT_EQ(heard, "lost 123 received");
    EXPECT_TRUE(second->keyboard && !first->keyboard);
    second->kill();
    first->keyboard = true;
    UIElement::handleKeyUp(9); // its target is gone
    EXPECT_TRUE(first->keyboard);
}

TEST_F(Toolkit, textsShrinkWrapAndAreCut) {
    const auto fitted = [&](UIElementSize size, const char* text, AdaptedTextOptions options = {}) {
        auto label = root->addChild({.size = size});
        label->addAdaptedText(text, options);
        frame();
        const std::string shown = texts();
        label->kill();
        return num(math::round(label->textScale * 100)) + shown;
    };
    EXPECT_EQ(fitted({200, 30}, "one line"), "100[one line]");
    EXPECT_EQ(fitted({100, 60}, "two short lines"), "100[two short ][lines]");
    EXPECT_EQ(fitted({100, 24}, "two short lines"), "65[two short lines]");
    EXPECT_EQ(fitted({40, 24}, "unbreakable", {.minscale = 1}), "100[un...]");
    EXPECT_EQ(fitted({60, 60}, "a b\\nc d"), "100[a b\n][c d]");
    EXPECT_EQ(fitted({100, 60}, "three lines of text", {.minscale = 1}), "100[three ][lines of...]");
    EXPECT_EQ(fitted({60, 30}, "BIG", {.font = FONTS::BIG, .minscale = 0.5}), "50[BIG][BIG][BIG]");
}

TEST_F(Toolkit, textsStandWhereTheyAreAligned) {
    auto label = root->addChild({.pos = {100, 100}, .size = {200, 100}});
    // Of the room beside it a share is to its left.
    const auto line = [](const std::string& text, double share, int y, std::string_view whole = {}) {
        const double free = 200 - get_string_length(whole.empty() ? text : whole, FONTS::MEDIUM);
        return "draw_text_angle_scale " + text + " " + num(std::floor(100 + share * free)) + " " + num(y) + " 0 1 2\n";
    };
    const std::tuple<int, double, int> places[] = {{LEFT, 0, 100},    {CENTER, 0.5, 100},    {RIGHT, 1, 100},
                                                   {LEFTMID, 0, 138}, {CENTERMID, 0.5, 138}, {RIGHTBOT, 1, 176}};
    for (const auto& [align, share, y] : places) {
        label->addAdaptedText("Four", {.align = align});
        frame();
        EXPECT_EQ(drawn(), line("Four", share, y)) << align;
    }
    label->addAdaptedText("a line that is wrapped", {.align = RIGHT}); // a blank at a line's end counts
    frame();
    EXPECT_EQ(drawn(), line("a line that is ", 1, 100) + line("wrapped", 1, 124));
    label->size.h = 40; // what is cut begins where the whole line would
    label->addAdaptedText("a line that is wrapped", {.align = CENTER, .minscale = 1});
    frame();
    EXPECT_EQ(drawn(), line("a line that is...", 0.5, 100, "a line that is "));
}

struct Lists : Toolkit {
    ElementRef view, holder, bar, top;
    Shared<std::vector<ElementRef>> rows;
    Shared<double> place = 0.;

    void addRow() {
        rows->push_back(holder->addChild({.pos = {0, rows->size() * 50}, .size = {280, 50}}));
        rows->back()->hide();
    }
    void build(int count, RowsOnDemand onDemand = {}) {
        view = root->addChild({.pos = {0, 100}, .size = {300, 200}, .interactive = true});
        holder = view->addChild({.size = {280, 200}});
        top = root->addChild({.size = {300, 0}});
        auto track = view->addChild({.pos = {-20, 0}, .size = {20, 200}});
        bar = track->addChild({.size = {20, 40}, .interactive = true, .scrollEnabled = true});
        for (int i = 0; i < count; ++i) addRow();
        bar->makeScrollBar({.listHolder = holder,
                            .listElements = rows,
                            .toReload = top,
                            .posShift = place,
                            .onDemand = std::move(onDemand)});
    }
    std::string shown() {
        std::string all;
        for (size_t i = 0; i < rows->size(); ++i)
            if ((*rows)[i]->displayed) all += (all.empty() ? "" : " ") + num(i + 1);
        return all;
    }
};

TEST_F(Lists, showOnlyTheRowsInView) {
    build(10);
    EXPECT_EQ(shown(), "1 2 3 4 5");
    call_hook("mouse_move", 100, 200);
    wheel(-1);
    EXPECT_EQ(shown(), "2 3 4 5 6");
    wheel(-100);
    EXPECT_EQ(shown(), "7 8 9 10");
    EXPECT_EQ(bar->shift.y, 160);
    frame();
    EXPECT_EQ(rows->back()->pos, Point(0, 250));

    call_hook("mouse_move", 290, 280); // drag the bar beyond the start, and back
    call_hook("mouse_button_down", 1, 290, 280);
    call_hook("mouse_move", 290, -500);
    frame();
    EXPECT_EQ(shown(), "1 2 3 4 5");
    call_hook("mouse_button_up", 1, 290, -500);
}

TEST_F(Lists, mayLieOnTheirSide) {
    const auto view = root->addChild({.size = {200, 100}, .interactive = true});
    const auto holder = view->addChild({.size = {200, 80}});
    std::vector<ElementRef> columns;
    for (int i = 0; i < 10; ++i) {
        columns.push_back(holder->addChild({.pos = {i * 50, 0}, .size = {50, 80}}));
        columns.back()->hide();
    }
    const auto track = view->addChild({.pos = {0, -20}, .size = {200, 20}});
    const auto bar = track->addChild({.size = {80, 20}, .interactive = true, .scrollEnabled = true});
    bar->makeHorizontalScrollBar({.listHolder = holder, .listElements = columns, .toReload = root->addChild({})});
    EXPECT_TRUE(columns[3]->displayed && !columns[5]->displayed);
    call_hook("mouse_move", 100, 50);
    wheel(-100);
    EXPECT_TRUE(columns[9]->displayed && !columns[4]->displayed);
    EXPECT_EQ(bar->shift.x, 120);
}

TEST_F(Lists, glideOnAfterADrag) {
    build(100);
    call_hook("mouse_move", 100, 280);
    call_hook("mouse_button_down", 1, 100, 280);
    frame();
    call_hook("mouse_move", 100, 250);
    frame();
    const double dragged = holder->shift.y;
    EXPECT_EQ(dragged, -230);
    call_hook("mouse_button_up", 1, 100, 250);
    for (int i = 0; i < 10; ++i) frame();
    const double gliding = holder->shift.y;
    EXPECT_LT(gliding, dragged - 100);
    for (int i = 0; i < 40; ++i) frame();
    const double rest = holder->shift.y;
    frame();
    EXPECT_EQ(holder->shift.y, rest);

    view->kill();
    UIElement::handleMouseDn(1, 100, 250); // nothing of it is left to be dragged
    frame();
}

// The finger reports its place more often than a slow phone draws.
TEST_F(Lists, rollAsFarWhereFewPicturesAreDrawn) {
    build(200);
    const auto roll = [this](double rate) {
        constexpr double begins = 0.4, ends = 0.52, speed = 1000;
        const double before = holder->shift.y;
        double reported = begins;
        clocks::step = 1 / rate;
        for (double now = 0; now < 2; now += *clocks::step)
            frame([&] {
                for (; reported < std::min(now, ends); reported += 0.008) {
                    if (reported == begins) press(100, 280);
                    move(100, 280 - speed * (reported - begins));
                }
                if (reported >= ends && view->hoverState == BTN_DN) release();
            });
        return before - holder->shift.y;
    };
    const double far = roll(60);
    EXPECT_NEAR(far, 310, 30);
    for (const double rate : {12., 25., 75., 144.}) EXPECT_NEAR(roll(rate), far, far / 5) << rate;
}

TEST_F(Lists, letARowBeClickedByARestlessFinger) {
    build(100);
    int clicks = 0;
    for (const auto& row : *rows) {
        auto button = row->addChild({.interactive = true, .clickThrough = true, .hoverThrough = true});
        button->addMouseUpHandler([&] { ++clicks; });
        if (!row->displayed) button->hide();
    }
    for (const int distance : {5, 30}) {
        const double before = holder->shift.y;
        press(100, 270);
        move(100, 270 - distance);
        frame();
        EXPECT_EQ(holder->shift.y, before - distance);
        release();
        EXPECT_EQ(clicks, 1) << distance;
        wait(1);
    }
}

TEST_F(Lists, scrollWhereverADragBegins) {
    build(100);
    int clicks = 0;
    std::vector<ElementRef> buttons;
    for (const auto& row : *rows) {
        buttons.push_back(row->addChild({.interactive = true}));
        buttons.back()->addMouseUpHandler([&] { ++clicks; });
        if (!row->displayed) buttons.back()->hide();
    }
    const auto drag = [&](double by) {
        const double before = holder->shift.y;
        press(100, 220);
        move(100, 220 - by);
        frame();
        const double moved = before - holder->shift.y;
        release();
        wait(1);
        return moved;
    };
    EXPECT_EQ(drag(30), 30);
    EXPECT_EQ(clicks, 0);
    EXPECT_EQ(drag(5), 5);
    EXPECT_EQ(clicks, 1);
    press(100, 270); // it keeps up, however often the finger moves between two frames
    const double before = holder->shift.y;
    for (int y = 260; y >= 220; y -= 10) move(100, y);
    frame();
    EXPECT_EQ(holder->shift.y, before - 50);
    frame();
    EXPECT_EQ(holder->shift.y, before - 50);
    release();
    wait(1);
    for (const auto& button : buttons) button->addMouseMoveHandler([] {}); // as a slider's knob, which keeps its drag
    EXPECT_EQ(drag(30), 0);
}

TEST_F(Lists, areDraggedBesideASlider) {
    build(100);
    choose_platform("android");
    int presses = 0;
    const auto slider = (*rows)[1]->addChild({.pos = {0, 20}, .size = {280, 10}, .interactive = true});
    slider->addMouseDownHandler([&] { ++presses; });
    press(100, 175);
    release();
    EXPECT_EQ(presses, 1);
    press(100, 145);
    move(100, 130);
    release();
    EXPECT_EQ(presses, 1);
}

TEST_F(Lists, followTheirRows) {
    build(40);
    call_hook("mouse_move", 100, 200);
    wheel(-100);
    EXPECT_EQ(shown(), "37 38 39 40");
    addRow();
    bar->listReload();
    EXPECT_EQ(shown(), "37 38 39 40 41");
    EXPECT_LT(bar->shift.y, 160);
    while (rows->size() > 6) {
        rows->back()->kill();
        rows->pop_back();
    }
    bar->listReload();
    EXPECT_EQ(shown(), "3 4 5 6"); // not what lies beyond the end
    EXPECT_EQ(bar->shift.y, 160);
    rows->clear();
    bar->listReload();
    wheel(-1);
    frame();
    addRow();
    bar->listReload();
    EXPECT_EQ(shown(), "1");
    EXPECT_EQ(holder->shift.y, -200);
}

TEST_F(Lists, takeTheRowsThatTheyBuiltAlong) {
    const auto living = [&] { return std::ranges::count(holder->child, false, &UIElement::destroyed); };
    build(0, {100000, 50, [&](size_t place) { return holder->addChild({.pos = {0, place * 50}, .size = {280, 50}}); }});
    EXPECT_EQ(living(), 5);
    bar->kill();
    EXPECT_EQ(living(), 0);
}

TEST_F(Lists, mayBeClosedByARow) {
    build(10);
    const size_t hooks = get_hooks("pre_draw").size();
    (*rows)[1]->onShow = [&] { view->kill(); };
    bar->makeScrollBar({.listHolder = holder, .listElements = rows});
    EXPECT_TRUE(bar->destroyed);
    EXPECT_EQ(get_hooks("pre_draw").size(), hooks - 2);
}

TEST_F(Lists, beginAtTheTopWhenTheyFit) {
    place = 100.; // from a time when the list was longer
    build(2);
    EXPECT_EQ(shown(), "1 2");
    EXPECT_EQ(holder->shift.y, -200);
}

TEST_F(Lists, letGoOfTheCameraWhenTheyVanish) {
    build(10);
    const auto last = [] { return journal::calls.back().name; };
    for (const bool killed : {false, true}) {
        call_hook("mouse_button_down", 1, 100, 250);
        EXPECT_EQ(last(), "disable_mouse_camera_movement");
        killed ? view->kill() : view->hide();
        frame();
        EXPECT_EQ(last(), "enable_mouse_camera_movement");
        EXPECT_FALSE(view->scrollableListTouchScrollActive);
        view->show();
    }
}

TEST_F(Toolkit, whoFailsWhileHeTakesTheGameGivesItBack) {
    set_option("hint", 1);
    Stage::take([](const ElementRef&) {
        Stage::setOption("hint", 0);
        throw std::runtime_error("it can't begin");
    });
    EXPECT_FALSE(Stage::isTaken());
    EXPECT_EQ(get_option("hint"), 1);
}

TEST_F(Toolkit, aChangeThatAListenerTellsAgainIsHeardByAll) {
    Change change;
    int first = 0, second = 0;
    change.listen([&] {
        if (++first == 1) change.tell();
    });
    change.listen([&] { ++second; });
    for (int told = 1; told <= 2; ++told) {
        change.tell();
        for (int i = 0; i < 3; ++i) call_hook("pre_draw");
        EXPECT_EQ(first, told + 1);
        EXPECT_EQ(second, first);
    }
}

struct Fingers : Toolkit {
    std::string clicked;
    Fingers() { choose_platform("android"); }
    ElementRef button(const char* name, const ElementRef& parent, const Rect& rect) {
        auto e = parent->addChild({.pos = {rect.x, rect.y}, .size = {rect.w, rect.h}, .interactive = true});
        e->addMouseUpHandler([this, name] { clicked += name; });
        return e;
    }
    std::string tap(double x, double y) {
        click(x, y);
        return std::exchange(clicked, "");
    }
};

TEST_F(Fingers, areTakenToTheButtonThatTheyJustMissed) {
    const auto back = button("back", root, {0, 0, 1000, 600});
    const auto bar = back->addChild({.pos = {100, 300}, .size = {300, 20}, .interactive = true});
    button("a", bar, {0, 0, 20, 20});
    button("b", bar, {60, 0, 20, 20});
    button("tile", back, {500, 100, 200, 200});
    button("c", back, {710, 100, 20, 20});
    EXPECT_EQ(tap(110, 290), "a");
    EXPECT_EQ(tap(135, 310), "a"); // the nearer one
    EXPECT_EQ(tap(145, 310), "b");
    EXPECT_EQ(tap(300, 290), ""); // it is the bar's
    EXPECT_EQ(tap(110, 200), "back");
    EXPECT_EQ(tap(695, 110), "tile"); // a neighbour keeps his own
    EXPECT_EQ(tap(707, 110), "c");    // a large one has less need of what is between
    EXPECT_EQ(tap(703, 110), "c");
    back->addChild({.pos = {90, 250}, .size = {100, 45}, .interactive = true}); // what lies over it covers it no less
    EXPECT_EQ(tap(110, 290), "");
    ASSERT_TRUE(choose_platform("linux"));
    EXPECT_EQ(tap(735, 110), "back"); // a mouse is exact
}

TEST_F(Fingers, leaveNoHighlight) {
    const auto box = button("", root, {0, 0, 100, 100});
    press(50, 50);
    EXPECT_EQ(box->hoverState, BTN_DN);
    release();
    UIElement::handleMouseHover(MOUSE_X, MOUSE_Y); // as lists do that are built anew
    EXPECT_EQ(box->hoverState, BTN_NONE);
}
