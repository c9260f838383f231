#include "standin/frame.h"
#include "client/tooltip/tooltip.h"
#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/downloads.h"
#include "engine/files.h"
#include "engine/game.h"
#include "engine/globals.h"
#include "engine/hooks.h"
#include "engine/keyboard.h"
#include "engine/network.h"
#include "engine/options.h"
#include "engine/window.h"
#include "engine/world.h"
#include "standin/fight/match.h"
#include "standin/fight/space.h"
#include "standin/input.h"
#include "standin/service/network.h"
#include "standin/talk/console.h"
#include "standin/window.h"
#include "tests/game.h"
#include <SDL.h>

namespace {

using Seen = std::vector<std::string>;

// Notes events as they come, with their numbers.
struct FrameTest : Game {
    Seen seen;
    void note(std::initializer_list<const char*> events, int answer = 0) {
        for (const std::string event : events)
            add_hook_handler(event, "test", HookHandler([this, event, answer](const HookArgs& args) {
                                 std::string line = event + std::string(args.text.empty() ? "" : " ");
                                 line += args.text;
                                 for (const double number : args.number)
                                     if (number) line += ' ' + journal::word(number);
                                 seen.push_back(line);
                                 return answer;
                             }));
    }
    Seen take() { return std::exchange(seen, {}); }
};
}

TEST(Pace, isTheFightsOwn) {
    for (const double rate : {12., 25., 30., 58., 60., 75., 120., 144., 500.}) {
        clocks::Pace pace;
        int passed = 0;
        for (int i = 0; i < 10 * rate; ++i) passed += pace.frames(60 / rate);
        EXPECT_NEAR(passed, 600, 1) << rate;
    }
    clocks::Pace pace;
    for (int i = 0; i < 1000; ++i)
        EXPECT_EQ(pace.frames(60 / (i % 2 ? 75. : 50.)), 1) << "a clock that wavers doesn't show";
}

TEST_F(FrameTest, goesInItsOrder) {
    match::begin();
    note({"post_draw3d", "draw_viewport", "draw2d", "draw3d", "camera", "pre_draw", "enter_frame",
          "downloader_complete", "network_complete", "mouse_move"});
    network::serve("data/quests_global.dat", "1");
    get_latest_version();
    download_global_quests();
    run_frames(1);
    double clock = 0;
    const double before = clock_real();
    play_frame([&] {
        clock = clock_real();
        input::move(5, 6);
    });
    EXPECT_EQ(take(), (Seen{"mouse_move 5 6", "network_complete", "downloader_complete data/quests_global.dat",
                            "enter_frame", "pre_draw", "camera", "draw3d", "draw2d", "draw_viewport", "post_draw3d"}));
    EXPECT_DOUBLE_EQ(clock, before + 0.02); // input is of the new frame
}

// The client counts frames of the fight where they are drawn, and measures there how long they took.
TEST_F(FrameTest, drawsEachFrameOfTheFight) {
    match::begin();
    run_frames(100);
    const auto passes = [this](double frames) { // while a picture is painted
        std::vector<double> times;
        add_hook("draw2d", "times", [&] { times.push_back(clock_real()); });
        const double before = clock_real();
        clocks::skip((frames - 1) * *clocks::step);
        play_frame();
        for (double& time : times) time = std::round((time - before) / *clocks::step * 10) / 10;
        remove_hooks("times");
        return std::pair(take(), times);
    };
    using Times = std::vector<double>;
    note({"enter_frame"});
    EXPECT_EQ(passes(3), std::pair(Seen(3, "enter_frame"), Times{1, 2, 3}));
    EXPECT_EQ(passes(0.6), std::pair(Seen{"enter_frame"}, Times{0.6}));
    EXPECT_EQ(passes(0.4), std::pair(Seen{}, Times{0.4}));
    rewind_replay();
    set_replay_speed(2);
    EXPECT_EQ(passes(1), std::pair(Seen(2, "enter_frame"), Times{1, 1}));
    freeze_game();
    EXPECT_EQ(passes(6), std::pair(Seen{}, Times{6}));
}

TEST_F(FrameTest, givesInputItsCodes) {
    note({"mouse_move", "mouse_button_down", "mouse_button_up", "key_down", "key_up", "text_input", "key_hold"});
    input::move(100, 50);
    input::button(1, true);
    input::button(1, false);
    input::wheel(2);
    input::wheel(-1);
    input::wheel(0);
    EXPECT_EQ(take(), (Seen{"mouse_move 100 50", "mouse_button_down 1 100 50", "mouse_button_up 1 100 50",
                            "mouse_button_down 4 100 2", "mouse_button_down 5 100 -1"}));
    input::text("a"); // nobody writes
    enable_menu_keyboard();
    input::text("zo\xc3\xab");
    disable_menu_keyboard();
    EXPECT_EQ(take(), Seen{"text_input zo\xc3\xab"});
    input::key('m', 16, true);
    play_frame();
    input::key('m', 16, false);
    play_frame();
    EXPECT_EQ(take(), (Seen{"key_down 109 16", "key_hold 109 16", "key_up 109 16"}));
}

TEST_F(FrameTest, namesKeysAsTheClientDoes) {
    const std::pair<int, int> codes[] = {{SDLK_a, 97},         {SDLK_RIGHTBRACKET, 93},
                                         {SDLK_DELETE, 127},   {SDLK_KP_PERIOD, 266},
                                         {SDLK_KP_ENTER, 271}, {SDLK_UP, 273},
                                         {SDLK_LEFT, 276},     {SDLK_F13, 294},
                                         {SDLK_LSHIFT, 304},   {SDLK_RCTRL, 305},
                                         {SDLK_RGUI, 312},     {SDLK_PRINTSCREEN, 316},
                                         {0xe4, 0xe4},         {0x131, 0}}; // 0x131, a Turkish i, is no Ctrl
    for (const auto& [sdl, code] : codes) EXPECT_EQ(input::keyCode(sdl), code) << sdl;
}

// Ctrl and V also pastes where the key's letter is an Arabic one.
TEST_F(FrameTest, knowsKeysOfOtherAlphabetsByTheirPlace) {
    SDL_InitSubSystem(SDL_INIT_EVENTS);
    const auto press = [](SDL_Scancode place, SDL_Keycode letter) {
        SDL_Event event{
            .key = {.type = SDL_KEYDOWN, .state = SDL_PRESSED, .keysym = {.scancode = place, .sym = letter}}};
        SDL_PushEvent(&event);
        pump_window();
    };
    note({"key_down"});
    press(SDL_SCANCODE_V, 0x631);
    press(SDL_SCANCODE_Y, SDLK_z);
    press(SDL_SCANCODE_UP, SDLK_UP);
    EXPECT_EQ(take(), (Seen{"key_down 118 25", "key_down 122 28", "key_down 273 82"}));
    SDL_QuitSubSystem(SDL_INIT_EVENTS);
}

TEST_F(FrameTest, knowsHeldModifiers) {
    const auto modifiers = [] { return std::vector{get_shift_key_state(), get_keyboard_ctrl(), get_keyboard_alt()}; };
    std::vector<int> during;
    add_hook("key_up", "test", [&] { during = modifiers(); });
    input::key(306, 224, true);
    input::key('k', 14, true);
    input::key('k', 14, false);
    EXPECT_EQ(during, (std::vector{0, 1, 0}));
    input::key(306, 224, false);
    EXPECT_EQ(modifiers(), (std::vector{0, 0, 0}));
}

// A key does what the game has it do when it is released, unless the client kept the press or the release.
TEST_F(FrameTest, keysActUnlessTheClientKeepsThem) {
    match::begin();
    const auto space = [] {
        input::key(' ', 44, true);
        EXPECT_EQ(is_game_frozen(), 1);
        input::key(' ', 44, false);
    };
    for (const char* event : {"key_down", "key_up"}) {
        add_hook(event, "test", [] { return 1; });
        space();
        EXPECT_EQ(is_game_frozen(), 1) << event;
        remove_hook(event, "test");
    }
    space();
    EXPECT_EQ(is_game_frozen(), 0);
}

TEST_F(FrameTest, modifiersCountAsTheyWereAtThePress) {
    constexpr int ctrl = 306;
    match::begin();
    set_joint_state(0, JOINTS::NECK, JOINT_STATE::RELAX);
    input::key(ctrl, 224, true);
    input::key('z', 29, true);
    input::key(ctrl, 224, false);
    input::key('z', 29, false);
    EXPECT_EQ(get_joint_info(0, JOINTS::NECK).state, JOINT_STATE::HOLD); // undone
}

// A click changes the joint under the pointer and no other, however the client answers.
TEST_F(FrameTest, clicksChangeWhatTheyHit) {
    match::begin();
    play_frame();
    const auto state = [](int joint) { return get_joint_info(0, joint).state; };
    const auto click = [](int joint) {
        const Vector3Base at = get_joint_screen_pos(0, joint);
        input::move(at.x, at.y);
        input::button(1, true);
        input::button(1, false);
    };
    constexpr int knee = JOINTS::R_KNEE, wrist = JOINTS::R_WRIST;
    click(knee);
    EXPECT_EQ(state(knee), JOINT_STATE::FORWARD);
    click(knee);
    EXPECT_EQ(state(knee), JOINT_STATE::BACK);

    add_hook("joint_select", "test", [](int, int joint) { return joint != knee; });
    click(wrist);
    EXPECT_EQ(state(wrist), JOINT_STATE::HOLD);
    EXPECT_EQ(state(knee), JOINT_STATE::BACK); // still selected, but not what was hit
    remove_hook("joint_select", "test");

    add_hook("mouse_button_down", "test", [] { return 1; });
    click(wrist);
    EXPECT_EQ(state(wrist), JOINT_STATE::HOLD);
}

// On a phone the client answers the selection itself, and at the press asks the world what was touched.
TEST_F(FrameTest, aFingerHoldsWhatItTouches) {
    choose_platform("android");
    match::begin();
    play_frame();
    int touched = -1;
    add_hook("joint_select", "test", [] { return 1; });
    add_hook("mouse_button_down", "test", [&] { touched = get_world_state().selected_joint; });
    const Vector3Base at = get_joint_screen_pos(0, JOINTS::R_KNEE);
    input::move(at.x, at.y);
    input::button(1, true);
    EXPECT_EQ(touched, JOINTS::R_KNEE);
    EXPECT_EQ(get_joint_info(0, JOINTS::R_KNEE).state, JOINT_STATE::HOLD); // the client's to change
}

// One finger is the pointer; another one taps beside it, or makes a gesture of both.
TEST_F(FrameTest, aSecondFingerTapsOrSlides) {
    SDL_InitSubSystem(SDL_INIT_EVENTS);
    const auto finger = [](SDL_EventType type, int id, double x, double dx = 0, double y = 0.5) {
        SDL_Event event{
            .tfinger = {.type = Uint32(type), .fingerId = id, .x = float(x), .y = float(y), .dx = float(dx)}};
        SDL_PushEvent(&event);
        pump_window();
    };
    note({"mouse_button_down", "mouse_button_up"});
    finger(SDL_FINGERDOWN, 1, 0.25);
    finger(SDL_FINGERDOWN, 2, 0.75);
    finger(SDL_FINGERMOTION, 2, 0.75, 0.001);
    finger(SDL_FINGERUP, 2, 0.75);
    finger(SDL_FINGERUP, 1, 0.25);
    EXPECT_EQ(take(), (Seen{"mouse_button_down 1 320 360", "mouse_button_up 1 320 360", "mouse_button_down 1 960 360",
                            "mouse_button_up 1 960 360"}));

    // A pinch that begins on a fighter changes nothing of him.
    choose_platform("android");
    set_option("mousebuttons", 3);
    Tooltip::Init();
    match::begin();
    play_frame();
    const Vector3Base at = get_joint_screen_pos(0, JOINTS::R_KNEE);
    const int state = get_joint_info(0, JOINTS::R_KNEE).state;
    const Vector3Base camera = get_camera_info().pos;
    finger(SDL_FINGERDOWN, 1, at.x / 1280, 0, at.y / 720);
    EXPECT_EQ(get_world_state().selected_joint, JOINTS::R_KNEE);
    finger(SDL_FINGERDOWN, 2, 0.75);
    finger(SDL_FINGERMOTION, 2, 0.85, 0.1);
    finger(SDL_FINGERUP, 2, 0.85);
    finger(SDL_FINGERUP, 1, 0.25);
    play_frame();
    EXPECT_EQ(get_joint_info(0, JOINTS::R_KNEE).state, state);
    EXPECT_NE(get_camera_info().pos.x, camera.x);
    SDL_QuitSubSystem(SDL_INIT_EVENTS);
}

// Three that tap at once hide the game's display, unless the client keeps that.
TEST_F(FrameTest, fingersPressAndTap) {
    SDL_InitSubSystem(SDL_INIT_EVENTS);
    const auto fingers = [](SDL_EventType type, int count) {
        for (int i = 0; i < count; ++i) {
            SDL_Event event{.tfinger = {.type = Uint32(type), .fingerId = i, .x = 0.25f, .y = 0.5f}};
            SDL_PushEvent(&event);
        }
        pump_window();
    };
    note({"input_type_change", "mouse_move", "mouse_button_down", "mouse_button_up", "touch_toggle_hud"});
    fingers(SDL_FINGERDOWN, 1);
    fingers(SDL_FINGERUP, 1);
    EXPECT_EQ(take(), (Seen{"input_type_change 1", "mouse_move 320 360", "mouse_button_down 1 320 360",
                            "mouse_button_up 1 320 360"}));
    fingers(SDL_FINGERDOWN, 3);
    fingers(SDL_FINGERUP, 3);
    EXPECT_EQ(take().back(), "touch_toggle_hud");
    EXPECT_EQ(get_option("hud"), 0);
    add_hook("touch_toggle_hud", "test", [] { return 1; });
    fingers(SDL_FINGERDOWN, 3);
    fingers(SDL_FINGERUP, 3);
    EXPECT_EQ(get_option("hud"), 0);
    SDL_QuitSubSystem(SDL_INIT_EVENTS);
}

TEST_F(FrameTest, theCameraFollowsTheHand) {
    match::begin();
    play_frame();
    using namespace space;
    const auto moves = [](const Callback<void()>& player) {
        const Vector3Base before = get_camera_info().pos;
        play_frame(player);
        return length(get_camera_info().pos - before) > 0.01;
    };
    input::move(10, 10);
    EXPECT_FALSE(moves([] { input::move(20, 10); }));
    EXPECT_TRUE(moves([] { input::wheel(1); }));
    input::button(3, true);
    EXPECT_TRUE(moves([] { input::move(60, 10); }));
    input::button(3, false);
    EXPECT_FALSE(moves([] { input::move(20, 10); }));
    input::key('a', 4, true);
    EXPECT_TRUE(moves({}));
    input::key('a', 4, false);
    EXPECT_FALSE(moves({}));
}

TEST_F(FrameTest, opensWhatIsDropped) {
    match::begin();
    match::saveReplay("fight");
    const auto outside = launch.home / "elsewhere.rpl";
    std::filesystem::copy(launch.home / "replay/my replays/fight.rpl", outside);
    add_hook("dropfile", "test", [] { return 1; });
    input::dropFile(outside.string());
    EXPECT_EQ(get_world_state().replay_mode, 0);
    remove_hook("dropfile", "test");
    input::dropFile((launch.home / "none.rpl").string());
    EXPECT_EQ(get_world_state().replay_mode, 0);
    input::dropFile(outside.string());
    EXPECT_EQ(get_world_state().replay_mode, 1);
}

TEST_F(FrameTest, measuresTheWindowInLayoutUnits) {
    note({"resolution_changed"});
    set_option("width", 1920);
    set_option("height", 1080);
    set_option("highdpi", 15);
    reload_graphics();
    EXPECT_EQ(take(), Seen{"resolution_changed"});
    const WindowSize size = get_window_size();
    EXPECT_EQ((std::vector{size.width, size.height, size.physicalWidth, size.physicalHeight}),
              (std::vector{1280, 720, 1920, 1080}));
    window.safeLeft = 66;
    window.safeBottom = 30;
    const WindowSafeSize safe = get_window_safe_size();
    EXPECT_EQ((std::vector{safe.x, safe.y, safe.width, safe.height}), (std::vector{44, 0, 1236, 700}));
    reload_graphics();
    EXPECT_EQ(take(), Seen{}); // nothing changed
}

TEST_F(FrameTest, scalesTheInterfaceAsThePlayerWantsWhereTheWindowHasRoom) {
    set_option("highdpi", automaticScale);
    constexpr int sizes[][3] = {{3840, 2160, 30}, {3440, 1440, 20}, {1920, 1080, 15}, {1366, 768, 10},
                                {1024, 576, 8},   {800, 600, 6},    {640, 360, 6}};
    for (const auto& [width, height, scale] : sizes) {
        resize_window(width, height);
        EXPECT_EQ(get_option("highdpi"), scale) << width;
        EXPECT_EQ(get_window_size().width, (width * 10 + scale - 1) / scale);
    }
    save_custom_config(); // which isn't the player's choice
    EXPECT_NE(folder::read("custom.cfg")->find("\nhighdpi 1\n"), std::string::npos);

    constexpr int highdpi = 8;
    set_graphics_option(highdpi, 20);
    reload_graphics();
    for (const auto& [width, height, scale] : sizes) {
        resize_window(width, height);
        EXPECT_EQ(get_option("highdpi"), 20);
        EXPECT_EQ(window.scale, std::min(scale, 20)) << width;
    }

    resize_window(1920, 1080);
    set_graphics_option(highdpi, get_maximum_dpi_scale()); // as large as it can be, and so in any window
    reload_graphics();
    resize_window(3840, 2160);
    EXPECT_EQ(window.scale, 30);
}

TEST_F(FrameTest, clearsCustomsOnPhonesAlone) {
    folder::write("custom/ann/head.tga", "x");
    EXPECT_FALSE(remove_customs());
    choose_platform("android");
    EXPECT_EQ(remove_customs(), 0);
    EXPECT_FALSE(folder::read("custom/ann/head.tga"));
    EXPECT_FALSE(choose_platform("ANDROID 12"));
}
