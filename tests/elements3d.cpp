#include "engine/draw3d.h"
#include "standin/fight/fighters.h"
#include "standin/picture/models.h"
#include "tests/screen.h"

extern "C" size_t __sanitizer_get_current_allocated_bytes();

struct Elements3D : Screen {
    Element3DRef world;
    Elements3D() {
        fighters::place({});
        world = UIElement3D::make({});
    }
    ~Elements3D() override { world->kill(); }

    static std::string inWorld(std::string_view only = {}) {
        journal::drawn.clear();
        UIElement3D::drawVisuals(MV_MENU_HUB_GLOBALID);
        return drawn(only);
    }
    // Which viewports are opened, and the radius of each sphere that is drawn in them.
    static std::string inViewports() {
        journal::drawn.clear();
        UIElement3D::drawViewport(MV_MENU_HUB_GLOBALID);
        std::string all;
        for (const Drawn& made : journal::drawn)
            all += made.name == "set_viewport" ? "|" : num(journal::drawn.number(made, 1));
        return all;
    }
    static void expectNear(const Vector3Base& a, const Vector3Base& b) {
        EXPECT_LT(std::hypot(a.x - b.x, a.y - b.y, a.z - b.z), 1e-9) << num(a.x) << " " << num(a.y) << " " << num(a.z);
    }
    static std::string word(const Vector3Base& v) { return num(v.x) + "," + num(v.y) + "," + num(v.z); }
};

TEST_F(Elements3D, childrenMoveAndTurnWithTheirParent) {
    auto root = world->addChild({.rot = {0, 0, 90}});
    auto child = root->addChild({.pos = {1, 0, 0}, .rot = {0, 0, 30}}), leaf = child->addChild({.pos = {0, 0, 2}});
    expectNear(child->pos, {0, -1, 0});
    expectNear(leaf->pos, {0, -1, 2});
    EXPECT_NEAR(child->rotXYZ.z, 120, 1e-9);

    root->rotate(0, 0, 90);
    expectNear(root->pos, {});
    expectNear(child->pos, {-1, 0, 0});
    root->moveTo({}, 5);
    child->moveTo(1); // along the parent's x
    expectNear(child->pos, {-2, 5, 0});
    child->moveTo(1, {}, {}, true);
    expectNear(leaf->pos, {-1, 5, 2});
    child->rotate(90); // about the parent's x, which points to -x now
    expectNear(leaf->pos, {-1, 3, 0});
    root->resetRotation();
    expectNear(child->pos, {1, 5, 0});
}

TEST_F(Elements3D, shapesAreDrawnByTheirCalls) {
    const std::string turned = " " + journal::word(EulerRotation{0, 0, 90}.toMatrixMV()),
                      plain = " 1,0,0,0,0,1,0,0,0,0,1,0";
    folder::write("custom/m.obj", "v 0 0 0\nv 1 0 0\nv 1 1 0\nf 1 2 3\n");
    const std::pair<UIElement3DOptions, std::string> cases[] = {
        {{.shapeType = CUBE}, "draw_box_m 1,2,3 4,5,6" + turned + " -1 0\n"},
        {{.shapeType = SPHERE}, "draw_sphere_m 1,2,3 4" + plain + " -1 0\n"},
        {{.shapeType = SPHERE, .bgImage = "../../custom/tori/head.tga"},
         "draw_sphere_m 1,2,3 4" + turned + " custom/tori/head.tga 0\n"},
        {{.shapeType = CAPSULE, .ignoreDepth = true}, "draw_capsule_m 1,2,3 5 4" + turned + " -1 1\n"},
        {{.objModel = "../../custom/m"}, "draw_obj_m 0 1,2,3 4,5,6" + turned + " 0\n"},
        {{.objModel = "../../custom/none"}, ""},
    };
    for (auto [options, calls] : cases) {
        options.pos = {1, 2, 3};
        options.size = {4, 5, 6};
        options.rot = {0, 0, 90};
        options.bgColor = UICOLORRED;
        auto e = world->addChild(options);
        EXPECT_EQ(inWorld(), calls);
        e->bgColor->a = 0;
        EXPECT_EQ(inWorld(), "");
        e->kill();
    }
}

TEST_F(Elements3D, attachedShapesFollowTheFighter) {
    const auto calls = [&](UIElement3DOptions options) {
        options.pos = {0, 0, 1};
        options.size = {2, 3, 4};
        options.playerAttach = options.playerAttach.value_or(0);
        options.bgColor = UICOLORRED;
        auto e = world->addChild(options);
        e->moveTo(100); // it doesn't move by itself
        const std::string made = inWorld();
        e->kill();
        return made.substr(0, made.find(' ', made.find(' ', made.find(' ') + 1) + 1)); // with two arguments
    };
    const Vector3Base hand = get_body_info(0, BODYPARTS::R_HAND).pos, knee = get_joint_pos2(0, JOINTS::R_KNEE);
    const std::string above = word({hand.x, hand.y, hand.z + 1});
    EXPECT_EQ(calls({.attachBodypart = BODYPARTS::R_HAND}), "draw_box_m " + above + " 2,3,4");
    EXPECT_EQ(calls({.attachBodypart = BODYPARTS::R_HAND, .shapeType = SPHERE}), "draw_sphere_m " + above + " 2");
    EXPECT_EQ(calls({.attachBodypart = BODYPARTS::R_HAND, .shapeType = CAPSULE}),
              "draw_capsule_m " + word(hand) + " 3");
    EXPECT_EQ(calls({.attachJoint = JOINTS::R_KNEE, .shapeType = SPHERE}),
              "draw_sphere_m " + word(knee) + " " + num(2 * get_joint_radius(0, JOINTS::R_KNEE)));
    EXPECT_EQ(calls({.attachJoint = JOINTS::R_KNEE, .shapeType = CAPSULE}), "draw_capsule_m " + word(knee) + " 3");

    // A fighter who has left doesn't take the others' markers along.
    world->addChild({.playerAttach = 3, .attachBodypart = BODYPARTS::HEAD, .bgColor = UICOLORRED});
    EXPECT_EQ(calls({.attachBodypart = BODYPARTS::R_HAND}), "draw_box_m " + above + " 2,3,4");

    auto root = UIElement3D::make({.playerAttach = 0, .attachBodypart = BODYPARTS::R_HAND});
    auto ring = root->addChild({.pos = {0, 0, 1}});
    root->syncPlayer();
    const MatrixMV& axes = get_body_info(0, BODYPARTS::R_HAND).rot;
    expectNear(root->pos, hand);
    expectNear(ring->pos, {hand.x + axes.r2, hand.y + axes.r6, hand.z + axes.r10});
    root->kill();
}

TEST_F(Elements3D, viewportsGoWithTheirHolder) {
    const auto ball = [](double radius) {
        return UIElement3DOptions{.size = {radius, 0, 0}, .shapeType = SPHERE, .bgColor = UICOLORRED};
    };
    auto first = root->addChild({.size = {50, 50}, .viewport = true}),
         second = root->addChild({.size = {50, 50}, .viewport = true});
    auto scene = UIElement3D::makeViewport(first);
    auto group = scene->addChild(ball(1));
    group->addChild(ball(2));
    UIElement3D::makeViewport(second)->addChild(ball(3));
    EXPECT_EQ(inViewports(), "|12|3");
    EXPECT_EQ(inWorld(), "");
    first->hide();
    EXPECT_EQ(inViewports(), "|3");
    root->reload();
    EXPECT_EQ(inViewports(), "|12|3");
    group->hide(true);
    first->reload();
    EXPECT_EQ(inViewports(), "|3|");
    group->show(true);
    EXPECT_EQ(inViewports(), "|3|12");

    scene->kill(); // a holder's scene may be built anew
    UIElement3D::makeViewport(first)->addChild(ball(4));
    EXPECT_EQ(inViewports(), "|3|4");
    root->kill(true);
    EXPECT_EQ(inViewports(), "");
    EXPECT_TRUE(UIElement3D::makeViewport(first)->destroyed && group->destroyed);
}

TEST_F(Elements3D, modelsAreSharedUntilTheLastOneGoes) {
    for (const char* name : {"a", "b"})
        folder::write("custom/" + std::string(name) + ".obj", "v 0 0 0\nv 1 0 0\nv 1 1 0\nf 1 2 3\n");
    folder::write("custom/broken.obj", "f 1 2 3\n");
    const auto show = [&](const char* name, bool disableUnload = false) {
        return world->addChild({.objModel = "../../custom/" + std::string(name), .disableUnload = disableUnload});
    };
    auto first = show("a"), second = show("a");
    EXPECT_EQ(first->objModel, 0);
    EXPECT_EQ(second->objModel, 0);
    first->kill();
    EXPECT_TRUE(models::in(0));
    second->kill();
    EXPECT_FALSE(models::in(0));

    auto broken = show("broken");
    EXPECT_EQ(broken->objModel, -1);
    EXPECT_EQ(show("b")->objModel, 0) << "its slot stayed free";
    EXPECT_TRUE(broken->updateObj("../../custom/a"));
    EXPECT_FALSE(broken->updateObj("../../custom/none"));
    EXPECT_EQ(broken->objModel, -1) << "the one before is given up";
    show("a", true)->kill();
    EXPECT_TRUE(models::in(1)) << "it was to stay";
    world->kill(true);

    std::vector<Element3DRef> all;
    for (int i = 0; i < 130; ++i) {
        const std::string name = "n" + num(i);
        folder::write("custom/" + name + ".obj", "v 0 0 0\nv 1 0 0\nv 1 1 0\nf 1 2 3\n");
        all.push_back(show(name.c_str()));
    }
    EXPECT_EQ(std::ranges::count(all, -1, &UIElement3D::objModel), 3);
    EXPECT_EQ(show("n5")->objModel, -1) << "nothing more once the last slot is used";
    all[5]->kill();
    EXPECT_GE(show("n6")->objModel, 0);
}

TEST_F(Elements3D, effectsAreSwitchedOffAgain) {
    auto e = world->addChild({.size = {1, 1, 1}, .bgColor = UICOLORRED, .effects = RenderEffect{.voronoiScale = 3}});
    const std::string on = "set_draw_effect 0 0 0 0 3 1 0 0 0 1\n", off = "set_draw_effect 0 0 0 0 0 1 0 0 0 1\n";
    EXPECT_EQ(inWorld("set_draw_effect"), on + off);
    e->effectNoUnload = true;
    EXPECT_EQ(inWorld("set_draw_effect"), on);
}

TEST_F(Elements3D, callbacksMayKillWhatIsWalked) {
    std::string heard;
    const auto marker = [&](const char* name) {
        auto e = world->addChild({.size = {1, 1, 1}, .bgColor = UICOLORRED});
        e->addOnEnterFrame([&heard, name] { heard += name; });
        return e;
    };
    auto first = marker("a"), second = marker("b"), third = marker("c");
    auto holder = root->addChild({.viewport = true});
    UIElement3D::makeViewport(holder)->addOnEnterFrame([&] { heard += "viewport"; });
    third->hide();
    first->addOnEnterFrame([&, first] {
        heard += "A";
        first->kill();
        second->reload(); // it isn't called twice
        marker("d");
    });
    for (int i = 0; i < 2; ++i) {
        UIElement3D::drawEnterFrame(MV_MENU_HUB_GLOBALID);
        heard += " ";
    }
    EXPECT_EQ(heard, "A bd ");
    second->addCustomDisplay([&, second](bool isFirst) { isFirst ? void() : second->kill(); }, true);
    EXPECT_EQ(inWorld(), "draw_box_m 0,0,0 1,1,1 1,0,0,0,0,1,0,0,0,0,1,0 -1 0\n"); // the last one alone
}

TEST_F(Elements3D, killingEndsEverything) {
    std::string order;
    auto parent = world->addChild({}), child = parent->addChild({}), after = world->addChild({});
    Element3DRef late;
    child->killAction = [&] {
        order += "child ";
        parent->kill(); // which is what kills it
        throw std::runtime_error("broken");
    };
    parent->killAction = [&] {
        order += "parent";
        late = parent->addChild({});
    };
    parent->kill();
    parent->kill();
    EXPECT_EQ(order, "child parent");
    EXPECT_TRUE(late->destroyed && !late->show(true) && !child->isDisplayed());
    EXPECT_EQ(world->child[1], after) << "the others keep their places";
    EXPECT_TRUE(world->child[0]->destroyed);

    size_t before = 0;
    for (int i = 0; i < 5000; ++i) {
        auto scene = world->addChild({.size = {1, 1, 1}, .bgColor = UICOLORRED});
        for (int n = 0; n < 3; ++n) scene->addChild({})->addCustomDisplay([scene] {});
        scene->kill();
        if (i == 999) before = __sanitizer_get_current_allocated_bytes();
    }
    EXPECT_LE(__sanitizer_get_current_allocated_bytes(), before + 1000);
}
