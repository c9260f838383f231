#include "standin/picture/scene.h"
#include "client/menu/menu.h"
#include "client/ui/toolkit.h"
#include "engine/appearance.h"
#include "engine/camera.h"
#include "engine/draw.h"
#include "engine/draw3d.h"
#include "engine/options.h"
#include "engine/platform.h"
#include "engine/text.h"
#include "standin/fight/appearance.h"
#include "standin/fight/course.h"
#include "standin/fight/fighters.h"
#include "standin/picture/models.h"
#include "standin/picture/picture.h"
#include "standin/window.h"
#include "tests/game.h"
#include <cmath>
#include <fstream>

struct Scene : Game {
    Scene() { fighters::place({}); }

    // One frame: what is drawn in the world and in viewports, and what the client does to the camera.
    template <class F = void (*)()>
    static void frame(
        F&& draws = [] {}, scene::Pass pass = scene::WORLD) {
        clocks::advance();
        picture::begin();
        scene::begin();
        scene::aimCamera();
        scene::enter(pass);
        draws();
        scene::enter(scene::NONE);
    }

    // Red, green and blue of a pixel of the last frame.
    static std::array<int, 3> pixel(int x, int y) {
        const auto file = launch.home / "frame.ppm";
        EXPECT_TRUE(picture::save(file));
        std::ifstream in(file, std::ios::binary);
        std::string format;
        int width = 0, height = 0, most = 0;
        in >> format >> width >> height >> most;
        in.seekg(1 + 3 * (std::streamoff(y) * width + x), std::ios::cur);
        return {in.get(), in.get(), in.get()};
    }
};

bool isRed(const std::array<int, 3>& c) { return c[0] > 150 && c[1] < 90 && c[2] < 90; }
bool isGreen(const std::array<int, 3>& c) { return c[1] > 150 && c[0] < 90 && c[2] < 90; }
double apart(const Vector3Base& a, const Vector3Base& b) { return space::length(space::operator-(a, b)); }

TEST_F(Scene, placesOnTheScreenAndBack) {
    scene::placeCamera({5, 0, 1}, {0, 0, 1});
    frame();
    const Vector3Base middle = get_screen_pos(0, 0, 1), right = get_screen_pos(0, 1, 1),
                      above = get_screen_pos(0, 0, 2);
    EXPECT_NEAR(middle.x, layoutWidth() / 2, 1e-6);
    EXPECT_NEAR(middle.y, layoutHeight() / 2, 1e-6);
    EXPECT_EQ(middle.z, 0);
    EXPECT_GT(right.x, middle.x);
    EXPECT_LT(above.y, middle.y);
    EXPECT_NE(get_screen_pos(9, 0, 1).z, 0) << "behind the camera";
    EXPECT_NE(get_screen_pos(0, 50, 1).z, 0) << "beside the window";

    // From the front each joint that can be seen is found where it is shown; the head is a body part.
    scene::placeCamera({1, 3, 1.3}, {1, -0.1, 1.1});
    set_option("uke", 0);
    frame();
    for (const int joint : {JOINTS::R_KNEE, JOINTS::L_KNEE, JOINTS::R_ELBOW, JOINTS::L_ELBOW}) {
        const Vector3Base at = get_joint_screen_pos(0, joint);
        EXPECT_EQ(scene::pick(at.x, at.y).joint, joint);
    }
    const Vector3Base head = get_body_screen_pos(0, BODYPARTS::HEAD);
    EXPECT_EQ(scene::pick(head.x, head.y - 20).body, BODYPARTS::HEAD);
    EXPECT_EQ(scene::pick(5, 5).player, -1);
    EXPECT_THROW(get_joint_screen_pos(7, 0), ScriptError);
    EXPECT_THROW(get_body_screen_pos(0, 21), ScriptError);
}

TEST_F(Scene, theCameraHandsItsViewOver) {
    for (int i = 0; i < 5; ++i) frame();
    // What a client places in the free camera and gives to the default one stays to the last digit while nothing moves.
    const Vector3Base pos = {3, 2, 2.5}, lookat = {1, 0, 1};
    set_camera_mode(CAMERA_MODE::FREE);
    set_camera_lookat(lookat.x, lookat.y, lookat.z);
    set_camera_pos(pos.x, pos.y, pos.z);
    set_camera_mode(CAMERA_MODE::DEFAULT);
    frame();
    const Vector3Base kept = get_camera_info().pos;
    EXPECT_LT(apart(kept, pos), 1e-9);
    for (int i = 0; i < 50; ++i) frame();
    EXPECT_EQ(get_camera_info().pos, kept);
    EXPECT_EQ(get_camera_mode().mode, CAMERA_MODE::DEFAULT);

    // For other modes a placed view holds for one frame.
    set_camera_pos(9, 9, 9);
    EXPECT_EQ(get_camera_info().pos, (Vector3Base{9, 9, 9}));
    frame();
    EXPECT_EQ(get_camera_info().pos, kept);

    reset_camera();
    frame();
    EXPECT_LT(apart(get_camera_info().pos, kept), 0.5) << "it glides";
    for (int i = 0; i < 60; ++i) frame();
    EXPECT_GT(apart(get_camera_info().pos, kept), 1);
}

TEST_F(Scene, theCameraMovesOnlyWhenItMay) {
    frame();
    const auto moves = [](auto&& by) {
        const Vector3Base before = get_camera_info().pos;
        by();
        frame();
        return apart(before, get_camera_info().pos) > 1e-3;
    };
    const auto drag = [] { scene::dragCamera(40, 0); };
    const auto steer = [] { scene::steerCamera(1, 0, 0); };
    EXPECT_TRUE(moves(drag) && moves(steer));
    disable_mouse_camera_movement();
    EXPECT_FALSE(moves(drag));
    EXPECT_TRUE(moves(steer));
    disable_camera_movement();
    enable_mouse_camera_movement();
    EXPECT_TRUE(moves(drag));
    EXPECT_FALSE(moves(steer));
}

TEST_F(Scene, theCameraFollowsTheFight) {
    frame();
    const Vector3Base before = get_camera_info().lookat;
    for (Fighter& fighter : fighters::all)
        for (Body& body : fighter.bodies) body.pos.x += 20;
    frame();
    EXPECT_LT(get_camera_info().lookat.x, before.x + 3) << "no jump";
    for (int i = 0; i < 200; ++i) frame();
    EXPECT_NEAR(get_camera_info().lookat.x, before.x + 20, 0.01);
}

// Whatever the window's shape, a fight begins with both in view, below what is written over them.
TEST_F(Scene, showsBothFightersFromHeadToFoot) {
    constexpr std::pair<int, int> sizes[] = {{640, 360}, {1280, 720}, {3440, 1440}, {1024, 768}, {720, 1280}};
    for (const auto& [width, height] : sizes) {
        resize_window(width, height);
        ++match::games;
        frame();
        for (const int player : {0, 1})
            for (int body = 0; body < 21; ++body) {
                const Vector3Base at = get_body_screen_pos(player, body);
                EXPECT_NEAR(at.x, layoutWidth() / 2, layoutWidth() * 0.49) << width << " " << body;
                EXPECT_NEAR(at.y, layoutHeight() / 2, layoutHeight() * 0.4) << width << " " << body;
            }
    }
}

// In the player's own colours: both halves of a joint's ball tell them apart.
TEST_F(Scene, tellsTheStatesOfJointsApart) {
    set_option("uke", 0);
    set_joint_color(0, COLORS::GREEN, COLORS::RED);
    scene::placeCamera({1, 3, 1.3}, {1, -0.1, 1.1});
    std::string halves;
    for (const int state : {JOINT_STATE::FORWARD, JOINT_STATE::BACK, JOINT_STATE::HOLD, JOINT_STATE::RELAX}) {
        set_joint_state(0, JOINTS::R_KNEE, state);
        frame();
        const Vector3Base at = get_joint_screen_pos(0, JOINTS::R_KNEE);
        for (const int side : {-1, 1}) {
            const auto color = pixel(int(at.x) + 10 * side, int(at.y) - 8 * side);
            halves += color[0] > color[1] ? 'r' : 'g';
        }
        halves += ' ';
    }
    EXPECT_EQ(halves, "gr rg rr gg ");
}

TEST_F(Scene, readsModels) {
    const std::string cube = "v 0 0 0\nv 1 0 0\nv 1 1 0\nv 0 1 0\nvt 0 0\nvn 0 0 1\n";
    const struct {
        const char *name, *faces;
        int triangles; // 0: it is refused
    } cases[] = {{"one of four corners", "f 1 2 3 4\n", 2},
                 {"counted back, over two lines", "f -4/1/1 -3/1/1 \\\n -2/1/1\n", 1},
                 {"no texture place", "f 1//1 2//1 3//1\n", 1},
                 {"no such corner", "f 1 2 9\n", 0},
                 {"a corner 0", "f 0 1 2\n", 0},
                 {"words", "f a b c\n", 0},
                 {"no faces", "", 0},
                 {"a number that is none", "v 1 x 2\nf 1 2 3\n", 0}};
    for (const auto& [name, faces, triangles] : cases) {
        folder::write("custom/m.obj", cube + faces);
        EXPECT_EQ(load_obj(5, "custom/m"), triangles > 0) << name;
        ASSERT_EQ(models::in(5) != nullptr, triangles > 0) << name;
        if (!triangles) continue;
        EXPECT_EQ(models::in(5)->indices.size(), size_t(triangles) * 3) << name;
    }
    EXPECT_FALSE(load_obj(5, "custom/missing"));
    EXPECT_FALSE(load_obj(128, "custom/m"));
    unload_obj(128);
}

TEST_F(Scene, modelsNeedTheirTextures) {
    const std::string pixel("\0\0\2\0\0\0\0\0\0\0\0\0\1\0\1\0\x18\x20\0\0\xff", 21); // a red one
    folder::write("custom/m.obj", "mtllib m.mtl\nv 0 0 0\nv 1 0 0\nv 1 1 0\nusemtl skin\nf 1 2 3\n");
    EXPECT_TRUE(load_obj(0, "custom/m"));
    EXPECT_TRUE(models::in(0)->pictures.empty());
    folder::write("custom/m_obj.tga", pixel);
    EXPECT_TRUE(load_obj(0, "custom/m"));
    EXPECT_EQ(models::in(0)->parts.back().picture, 0);
    folder::write("custom/m.mtl", "newmtl skin\nmap_Kd -s 1 1 1 C:\\art\\red.tga\r\n");
    EXPECT_FALSE(load_obj(0, "custom/m")) << "its texture is missing";
    EXPECT_FALSE(models::in(0));
    folder::write("custom/red.tga", pixel);
    EXPECT_TRUE(load_obj(0, "custom/m"));
    folder::write("custom/red.tga", "no picture");
    EXPECT_FALSE(load_obj(0, "custom/m"));
}

TEST_F(Scene, aViewportShowsItsOwnDrawsAlone) {
    const auto draws = [] {
        set_color(1, 0, 0, 1);
        draw_sphere_m({0, 0, 10}, 1); // before any viewport
        set_viewport(100, 100, 200, 200);
        draw_sphere_m({0, 0, 10}, 1);
        set_viewport(400, 100, 200, 200);
        set_color(0, 1, 0, 1);
        draw_box_m({0, 0, 10}, {2, 2, 2});
        set_color(1, 0, 0, 1);
        draw_box_m({0, 3, 10}, {2, 2, 2}); // further away
    };
    frame(draws, scene::VIEWPORT);
    EXPECT_TRUE(isRed(pixel(200, 200)));
    EXPECT_TRUE(isRed(pixel(103, 200)) && isRed(pixel(200, 296))) << "the sphere fills the square";
    EXPECT_FALSE(isRed(pixel(97, 200)) || isRed(pixel(104, 104)));
    for (const int x : {402, 500, 597}) EXPECT_TRUE(isGreen(pixel(x, 102)) && isGreen(pixel(x, 297))) << x;
    EXPECT_FALSE(isGreen(pixel(604, 200)));
}

TEST_F(Scene, aWindowLiesOverTheViewportsBelowIt) {
    loadToolkit();
    const auto showBall = [](const ElementRef& parent, double x, double y) {
        auto holder = parent->addChild({.pos = {x, y}, .size = {200, 200}, .viewport = true});
        UIElement3D::makeViewport(holder)->addChild(
            {.pos = {0, 0, 10}, .size = {1, 1, 1}, .shapeType = SPHERE, .bgColor = UICOLORRED});
    };
    const auto show = [] {
        scene::enter(scene::NONE);
        UIElement::drawVisuals(MV_MENU_HUB_GLOBALID);
        scene::enter(scene::VIEWPORT);
        UIElement3D::drawViewport(MV_MENU_HUB_GLOBALID);
    };
    auto screen = UIElement::make({.size = {WIN_W, WIN_H}});
    showBall(screen, 100, 100);
    auto overlay = MVMenu::spawnWindowOverlay();
    auto window = overlay->addChild({.pos = {100, 100}, .size = {600, 100}, .bgColor = UICOLORGREEN});
    showBall(window, 300, 0);
    frame(show);
    EXPECT_TRUE(isGreen(pixel(200, 150)) && isGreen(pixel(350, 150)));
    EXPECT_TRUE(isRed(pixel(500, 150)) && isRed(pixel(500, 250))) << "what it holds itself";
    const int dimmed = pixel(200, 250)[0];
    overlay->kill();
    frame(show);
    EXPECT_TRUE(isRed(pixel(200, 150)));
    EXPECT_NEAR(dimmed, pixel(200, 250)[0] * 0.6, 2);
    screen->kill();
}

// Painting is most of what a frame costs, and must still never be saved where a picture would look different.
TEST_F(Scene, aPictureIsPaintedAgainOnlyWhereSomethingChanges) {
    const std::string pixel("\0\0\2\0\0\0\0\0\0\0\0\0\1\0\1\0\x18\x20\0\0\xff", 21);
    folder::write("data/textures/a.tga", pixel);
    folder::write("custom/m.obj", "v 0 0 0\nv 1 0 0\nv 1 1 0\nf 1 2 3\n");
    load_obj(0, "custom/m");
    struct {
        double place = 0, height = 1;
        std::string text = "a";
        int texture = load_texture("../textures/a.tga"), level = 0;
        DrawEffect effect;
    } drawn;
    const auto isPainted = [&] {
        frame([&] {
            set_draw_effect(drawn.effect);
            draw_box_m({0, 0, drawn.height}, {1, 1, 1});
            draw_obj_m(0, {}, {1, 1, 1});
            set_draw_effect();
            scene::enter(scene::NONE);
            draw_quad(drawn.place, 0, 10, 10, drawn.texture);
            for (int i = 0; i < drawn.level; ++i) picture::beginLevel();
            draw_text("^87" + drawn.text, 0, 0, 4);
            scene::enter(scene::VIEWPORT);
            set_viewport(drawn.place, 0, 100, 100);
            draw_sphere_m({0, 0, 10}, 1);
        });
        return picture::show();
    };
    const struct {
        const char* name;
        std::function<void()> change;
    } changes[] = {{"a place", [&] { drawn.place = 5; }},
                   {"a text", [&] { drawn.text = "b"; }},
                   {"a level", [&] { drawn.level = 1; }},
                   {"a shape in the world", [&] { drawn.height = 2; }},
                   {"its effect", [&] { drawn.effect = {.id = EFFECT_TYPE::FRESNEL, .glowIntensity = 1}; }},
                   {"another texture by the same id",
                    [&] {
                        unload_texture(drawn.texture);
                        drawn.texture = generate_texture_gradient({}, {});
                    }},
                   {"how it repeats", [&] { set_texture_wrapmode(drawn.texture, TEXTURE_WRAP::REPEAT); }},
                   {"another model in the same slot", [] { load_obj(0, "custom/m"); }},
                   {"a colour of the palette",
                    [] {
                        set_shader_option(ShaderOptionId::CUSTOM_COLOR_TEXT, {1, 0, 0, 1});
                    }},
                   {"the light",
                    [] {
                        set_shader_option(ShaderOptionId::SUN_LIGHT_DIR, {1, 0, 1, 0});
                    }},
                   {"a fighter", [] { fighters::all[0].bodies[0].pos.z += 1; }},
                   {"the camera", [] { set_camera_pos(9, 9, 9); }},
                   {"the world's blur", [] { enable_blur(); }},
                   {"antialiasing", [] { set_option("antialiasing", !get_option("antialiasing")); }},
                   {"the window's size", [] { resize_window(800, 600); }},
                   {"a window that was covered", [] { picture::isLost = true; }},
                   {"a graphics reload", [] { reload_graphics(); }}};
    set_camera_mode(CAMERA_MODE::FREE);
    for (int i = 0; i < 3; ++i) isPainted();
    for (const auto& [name, change] : changes) {
        EXPECT_FALSE(isPainted()) << "before " << name;
        change();
        EXPECT_TRUE(isPainted()) << name;
    }
    drawn.effect = {.id = EFFECT_TYPE::COLORSHIFT};
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(isPainted()) << "it goes on";
}

// Each option that the settings offer for the picture makes a difference in it.
TEST_F(Scene, thePlayersOptionsAreSeen) {
    resize_window(480, 270);
    const std::string states = "32333323341141233322"; // a kick that tears something off
    for (int joint = 0; joint < 20; ++joint) set_joint_state(0, joint, states[size_t(joint)] - '0');
    fighters::rules.dismemberment = 1;
    fighters::rules.dismemberthreshold = 100;
    for (int i = 0; i < 90; ++i) fighters::step();
    folder::write("custom/m.obj", "v 0 0 0\nv 1 0 0\nv 1 1 1\nf 1 2 3\n");
    Look& look = looks::all[1];
    look.models[Look::firstJoint + int(JOINTS::L_KNEE)] = {.file = "custom/m"};
    look.textures[BODYPARTS::L_LEG] = "custom/tori/head.tga";
    look.effects[Look::BODY] = {.id = EFFECT_TYPE::FRESNEL, .glowColor = COLORS::RED, .glowIntensity = 9};
    look.trails[0] = Color{};
    look.trailPieces.push_back({0, {1, 0, 1}, {0, 0, 2}});
    look.hair[0] = {0, 1, 0, 0, 0, 40, 12, 0, 0, 5, 5, 60};
    fighters::blows.push_back({fighters::frame, 1, BODYPARTS::CHEST, -1, 400, 200});

    const std::pair<std::string_view, int> options[] = {
        {"shaders", 1},     {"blood", 2},   {"bloodstains", 1},  {"fluid", 1},       {"reflection", 1},
        {"softshadow", 1},  {"effects", 3}, {"obj", 1},          {"hair", 1},        {"ambientocclusion", 1},
        {"bumpmapping", 1}, {"trails", 1},  {"bodytextures", 1}, {"hairquality", 1}, {"jointobjopacity", 100},
        {"itemeffects", 1}, {"comicfx", 1}, {"antialiasing", 1}, {"bruise", 1},      {"uke", 1},
        {"mipmaplevels", 3}};
    for (const auto& [name, value] : options) set_option(name, value);
    const auto shot = [] {
        picture::begin();
        scene::begin();
        scene::placeCamera({1, 3.5, 1.2}, {1, 0, 0.8});
        scene::aimCamera();
        EXPECT_TRUE(picture::save(launch.home / "frame.ppm"));
        return folder::read("frame.ppm");
    };
    const auto all = shot();
    EXPECT_TRUE(shot() == all);
    for (const auto& [name, value] : options) {
        set_option(name, 0);
        EXPECT_FALSE(shot() == all) << name;
        set_option(name, value);
    }
}

TEST_F(Scene, seeThroughThingsCoverWhatLiesBehind) {
    scene::placeCamera({5, 0, 5}, {0, 0, 5});
    // Drawn from near to far, they must still mix as if from far to near; `nodepth` hides nothing that comes later.
    frame([] {
        set_color(0, 1, 0, 0.9);
        draw_box_m({1, 0, 5}, {0.1, 2, 2});
        set_color(1, 0, 0, 0.9);
        draw_box_m({0, 0, 5}, {0.1, 2, 2});
    });
    EXPECT_TRUE(isGreen(pixel(640, 360)));
    frame([] {
        set_color(0, 1, 0, 1);
        draw_box_m({1, 0, 5}, {0.1, 2, 2}, {}, -1, true);
        set_color(1, 0, 0, 1);
        draw_box_m({0, 0, 5}, {0.1, 2, 2});
    });
    EXPECT_TRUE(isRed(pixel(640, 360)));
}

TEST_F(Scene, oddNumbersAreNotDrawn) {
    frame([] {
        set_color(1, 0, 0, 1);
        const double none = std::nan("");
        draw_box_m({none, 0, 0}, {1, 1, 1});
        draw_sphere_m({0, 0, 0}, 1e300);
        draw_capsule_m({0, 0, 0}, -1, 0);
        draw_line_3d({1, 1, 1}, {1, 1, 1}, 1);
        draw_disk_3d({1, 0, 0.1}, 0, 1, -3, 0, 0, 360, 0);
        set_color(none, 0, 0, none);
        draw_box_m({0, 0, 0}, {1, 1, 1});
    });
    EXPECT_FALSE(isRed(pixel(5, 5)));
}
