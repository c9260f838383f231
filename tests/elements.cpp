#include "client/ui/registry.h"
#include "client/ui/toolkit.h"
#include "engine/hooks.h"
#include "standin/picture/picture.h"
#include "tests/game.h"

extern "C" size_t __sanitizer_get_current_allocated_bytes();

struct Elements : Game {
    Elements() {
        loadToolkit();
        WIN_W = 1280;
        WIN_H = 720;
    }
};

TEST_F(Elements, placesAreMeasuredFromTheNearerEdge) {
    auto root = UIElement::make({.pos = {200, 0}, .size = {100, 100}});
    auto far = root->addChild({.pos = {-50, -20}, .size = {50, 20}});
    EXPECT_EQ(far->pos, Point(250, 80));
    auto inner = far->addChild({.pos = {5, 5}});
    root->moveTo(300);
    EXPECT_EQ(inner->pos, Point(255, 85)); // until the layer is drawn
    EXPECT_EQ(inner->getLocalPos(400, 100), Point(45, 15));
    UIElement::drawVisuals(1000);
    EXPECT_EQ(inner->pos, Point(355, 85));

    auto child = root->addChild({.pos = {10, 0}});
    child->moveTo(-15, {}, true);
    EXPECT_EQ(child->getPos(), Point(-105, 0)); // the same place, from the other edge
    child->moveTo(15, {}, true);
    EXPECT_EQ(child->getPos(), Point(-90, 0));

    child->moveTo(20, 30); // what is built on it before it is drawn stands where it will be
    EXPECT_EQ(child->addChild({.pos = {1, 2}})->pos, Point(321, 32));

    auto viewport = child->addChild({.size = {50, 50}, .viewport = true});
    UIElement3D::makeViewport(viewport);
    child->moveTo(30);
    UIElement::drawVisuals(1000);
    child->moveTo(60); // in the next frame, with all that is drawn on it
    UIElement3D::drawViewport(1000);
    EXPECT_EQ(viewport->pos, Point(330, 30));
    root->kill();
}

TEST_F(Elements, killingEndsEverything) {
    std::string order;
    auto root = UIElement::make({.size = {100, 100}});
    auto child = root->addChild({.interactive = true, .keyboard = true, .permanentListener = true});
    child->killAction = [&] {
        order += "child ";
        throw std::runtime_error("broken");
    };
    root->killAction = [&] { order += "root"; };
    int keys = 0;
    child->addKeyboardHandlers([&] { ++keys; });
    UIElement::handleMouseDn(1, 500, 500);
    UIElement::handleKeyDown('a');
    EXPECT_EQ(keys, 1);

    root->kill();
    root->kill();
    EXPECT_EQ(order, "child root");
    EXPECT_TRUE(child->destroyed && !child->show(true));
    child->addKeyboardHandlers([&] { ++keys; });
    EXPECT_EQ(UIElement::handleMouseDn(1, 50, 50), 0);
    UIElement::handleKeyDown('a');
    EXPECT_EQ(keys, 1);
    EXPECT_TRUE(child->addChild({})->destroyed);
}

TEST_F(Elements, aDyingChildMayTakeItsParentsAlong) {
    auto root = UIElement::make({.size = {100, 100}});
    auto overlay = root->addChild({}), window = overlay->addChild({}), label = window->addChild({});
    ElementRef late;
    int deaths = 0;
    window->killAction = [&, overlay] {
        ++deaths;
        overlay->kill();
        late = overlay->addChild({.interactive = true, .textfield = true, .textfieldstr = std::string("typed")});
    };
    window->kill();
    EXPECT_EQ(deaths, 1);
    EXPECT_TRUE(overlay->destroyed && label->destroyed && late->destroyed && !root->destroyed);
    EXPECT_EQ(UIElement::handleMouseDn(1, 50, 50), 0);

    // What was killed can still be read.
    EXPECT_EQ(*late->textfieldstr, "typed");
    EXPECT_EQ(label->parent, window);
    EXPECT_TRUE(window->child[0]->destroyed);

    // One that always comes back is gone all the same.
    std::function<void()> build = [&] { root->addChild({})->killAction = [&] { build(); }; };
    build();
    root->kill(true);
    EXPECT_TRUE(root->child.empty());
    root->kill();
}

TEST_F(Elements, whatIsBeingShownMayBeHiddenOrKilled) {
    auto root = UIElement::make({.size = {100, 100}}), screen = root->addChild({.interactive = true}),
         first = screen->addChild({}), second = screen->addChild({.interactive = true});
    screen->hide();
    first->onShow = [&] { screen->hide(); };
    EXPECT_FALSE(screen->show());
    EXPECT_FALSE(second->displayed);
    first->onShow = [&] { screen->kill(); };
    EXPECT_FALSE(screen->show());
    EXPECT_EQ(UIVisualManager[1000].count(), 1u);
    EXPECT_EQ(UIElement::handleMouseDn(1, 50, 50), 0);
    root->kill();
}

TEST_F(Elements, anElementMayGoWithAnother) {
    auto root = UIElement::make({.size = {100, 100}}), panel = root->addChild({}),
         label = root->addChild({.pos = {5, 5}});
    panel->child.push_back(label); // it keeps its place, and leaves nothing behind
    panel->hide();
    EXPECT_FALSE(label->displayed);
    panel->show();
    EXPECT_EQ(label->pos, Point(5, 5));
    label->kill();
    root->kill();
}

TEST_F(Elements, aHandlerMayBeHandedOn) {
    auto first = UIElement::make({.interactive = true}), second = UIElement::make({.interactive = true});
    int clicks = 0;
    first->btnUp = [&] { ++clicks; };
    second->btnUp = first->btnUp;
    second->btnUp(1, 0, 0);
    first->kill();
    second->btnUp = first->btnUp; // nothing is left of it
    second->btnUp(1, 0, 0);
    second->btnUp = [&] { ++clicks; };
    second->btnUp(1, 0, 0);
    EXPECT_EQ(clicks, 2);
    second->kill();
}

TEST_F(Elements, aCallbackMayKillItsOwnTree) {
    auto root = UIElement::make({.size = {100, 100}});
    std::function<void()> build = [&] {
        root->kill(true);
        auto button = root->addChild({.interactive = true});
        button->addMouseUpHandler([&build, button, root] {
            build();
            EXPECT_TRUE(button->destroyed);
        });
    };
    build();
    for (int i = 0; i < 3; ++i) {
        const auto before = root->child[0];
        UIElement::handleMouseDn(1, 50, 50);
        UIElement::handleMouseUp(1, 50, 50);
        EXPECT_NE(root->child[0], before);
    }
    root->kill();
}

TEST_F(Elements, tenThousandScreensLeaveNothingBehind) {
    auto root = UIElement::make({.size = {1280, 720}});
    size_t before = 0;
    for (int i = 0; i < 10000; ++i) {
        auto screen = root->addChild({});
        for (int b = 0; b < 5; ++b) {
            auto button = screen->addChild({.size = {100, 20}, .bgColor = UICOLORRED, .interactive = true});
            button->addAdaptedText("A button with a long enough text");
            button->addMouseUpHandler([screen, button, root] { screen->kill(); });
        }
        picture::begin();
        journal::drawn.clear();
        UIElement::drawVisuals(1000);
        screen->kill();
        if (i == 999) before = __sanitizer_get_current_allocated_bytes();
    }
    EXPECT_LE(__sanitizer_get_current_allocated_bytes(), before + 1000);
    EXPECT_LE(root->child.size(), 1u);
    root->kill();
}
