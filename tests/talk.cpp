#include "client/base/text.h"
#include "engine/chat.h"
#include "engine/console.h"
#include "engine/files.h"
#include "engine/game.h"
#include "engine/hooks.h"
#include "engine/keyboard.h"
#include "engine/network.h"
#include "engine/options.h"
#include "engine/platform.h"
#include "engine/purchases.h"
#include "engine/scripts.h"
#include "standin/frame.h"
#include "standin/input.h"
#include "standin/service/account.h"
#include "standin/service/network.h"
#include "standin/talk/console.h"
#include "standin/talk/rooms.h"
#include "standin/talk/textline.h"
#include "standin/window.h"
#include "tests/game.h"

namespace {

struct Talk : Game {
    std::vector<std::string> events; // that were raised since the last look

    void listen(std::string_view event) {
        add_hook_handler(event, "test", [this, event = std::string(event)](const HookArgs& args) {
            events.push_back(event + (args.text.empty() ? "" : " " + std::string(args.text)));
            return 0;
        });
    }
    std::vector<std::string> raised() { return std::exchange(events, {}); }
    std::string lastLine() { return console::lines.empty() ? "" : console::lines.back().text; }

    void press(int key) {
        input::key(key, 0, true);
        input::key(key, 0, false);
    }
    void click(double x, double y) {
        input::move(x, y);
        input::button(1, true);
        input::button(1, false);
    }
};
using Names = std::vector<std::string>;
}

TEST_F(Talk, whatACommandPrintsPassesTheClientInsideTheCall) {
    listen("console");
    listen("console_post");
    run_cmd("echo ^04hello", false, true);
    EXPECT_EQ(raised(), (Names{"console ^04hello", "console_post ^04hello"}));
    run_cmd("option hud 0", false, false);
    EXPECT_EQ(raised().front(), "console /option hud 0");
    EXPECT_EQ(get_option("hud"), 0);
    EXPECT_EQ(journal::calls.size(), 2) << "the console's own calls aren't the client's";

    add_hook("console", "censor", [] { return 1; });
    run_cmd("nonsense", false, true);
    EXPECT_EQ(raised(), Names{"console There is no command nonsense"});
    EXPECT_EQ(lastLine(), "hud is 0");
    echo("past all of them", 0, true);
    EXPECT_TRUE(raised().empty());
    EXPECT_EQ(lastLine(), "past all of them");
}

TEST_F(Talk, scriptsAreFoundByTheirPath) {
    std::string got;
    add_script("tools/belts", [&] { got += "<" + ARG + ">"; });
    for (const char* command : {"ls tools/belts", "ls /tools/belts.mvx a b", "ls data/script/tools/belts c"})
        run_cmd(command);
    EXPECT_EQ(got, "<><a b><c>");
    folder::write("profile.mvs", "option chat 0\r\nls tools/belts d \n\nls none\n");
    console::runStartupCommands();
    EXPECT_EQ(got, "<><a b><c><d >");
    EXPECT_EQ(get_option("chat"), 0);
    EXPECT_EQ(lastLine(), "There is no script none");
    EXPECT_EQ(get_files("data/script/tools", ".mvx"), Names{"belts.mvx"});

    folder::write("data/script/my tools/fly high.mvx", "X = 1");
    run_cmd("ls /my tools/fly high.mvx a b");
    EXPECT_TRUE(lastLine().starts_with("This game can't run /my tools/fly high.mvx")) << lastLine();
}

TEST_F(Talk, escapeLeavesTheGameWhereTheMenuStaysAsItWas) {
    bool locked = false;
    add_script("system/menu_main", [&] {
        if (locked) return;
        if (console::mainMenuIsOpen())
            remove_hooks("__mvMainMenuVisual");
        else
            add_hook("draw2d", "__mvMainMenuVisual", [] {});
    });
    listen("leave_game");
    press(KEYS::ESCAPE);
    EXPECT_TRUE(console::mainMenuIsOpen());
    close_menu();
    close_menu();
    EXPECT_FALSE(console::mainMenuIsOpen()) << "a closed menu isn't toggled";
    EXPECT_TRUE(raised().empty());
    locked = true;
    press(KEYS::ESCAPE);
    EXPECT_EQ(raised(), Names{"leave_game"});
}

TEST_F(Talk, buddiesAndIgnoredPlayersLieInFiles) {
    run_cmd("ab testuser");
    run_cmd("rb testuser");
    EXPECT_EQ(folder::read("data/buddies.txt"), "");
    for (const char* command : {"addbuddy Bob", "ab bob", "ab eve", "rb EVE"}) run_cmd(command);
    EXPECT_EQ(folder::read("data/buddies.txt"), "Bob 0 0\n");

    folder::write("data/ignored.txt", "ann 2\nbroken\n\n");
    add_ignore_list("Ann", IGNORE_MODE::MODELS);
    add_ignore_list("eve");
    remove_ignore_list("ann", IGNORE_MODE::SOUNDS);
    EXPECT_EQ(folder::read("data/ignored.txt"), "ann 4\neve 1\n");
    console::print("^07<^05[tag]Eve^07> buy my things", MSGTYPE::PLAYER);
    EXPECT_EQ(lastLine().find("buy"), std::string::npos);
    remove_ignore_list("Eve");
    EXPECT_EQ(get_ignore_list().size(), 1);
}

TEST_F(Talk, settingsAreKeptAndGraphicsWait) {
    folder::write("custom.cfg",
                  "hud 0\nnonsense 5\nblood many\ncustomworldshader \"night.inc\"\nsoundcategory 99 1 1\nuke");
    folder::write("data/shader/night.inc", "sky_color 0 0 0.5 1\nfloor_color 1 2\nno_such 1 1 1 1\n");
    EXPECT_EQ(get_option("hud"), 0);
    EXPECT_EQ(get_option("uke"), 1);
    EXPECT_EQ(get_option("nonsense"), 0);
    EXPECT_EQ(get_shader_option(ShaderOptionId::SKY_COLOR), (Color{0, 0, 0.5, 1}));

    set_option("width", 1000);
    constexpr int shaders = 0;
    set_graphics_option(shaders, 1);
    EXPECT_EQ(get_option("shaders"), 0);
    EXPECT_EQ(window.width, 1280);
    save_custom_config();
    const std::string kept = folder::read("custom.cfg").value();
    for (const char* line : {"customworldshader \"night.inc\"\n", "\nshaders 1\n", "\nwidth 1000\n", "\nhud 0\n"})
        EXPECT_NE(kept.find(line), kept.npos) << line;
    reload_graphics();
    EXPECT_EQ(get_option("shaders"), 1);
    EXPECT_EQ(window.width, 1000);
    resize_window(800, 600);
    EXPECT_EQ(get_option("width"), 800) << "or the next reload would undo it";
}

TEST_F(Talk, theDialogBoxHasTheGameToItself) {
    listen("mouse_move");
    listen("mouse_button_up");
    listen("key_up");
    listen("network_complete");
    network::reply({"open_dialog_box", {"9"}}, {"SUCCESS 0;"});
    open_dialog_box(9, "Fuse these effects?", "12;3;100|", true);
    click(20, 20); // beside the box
    press('a');
    play_frame();
    EXPECT_TRUE(raised().empty());
    EXPECT_EQ(get_network_task(), 0);
    ASSERT_TRUE(dialog::isOpen());

    int task = 0;
    add_hook("mouse_move", "waiter", [&](double x) { task = x > layoutWidth() / 2 ? get_network_task() : -1; });
    press(KEYS::ENTER);
    EXPECT_FALSE(dialog::isOpen());
    EXPECT_EQ(task, 1) << "the task runs before the movement that tells of the yes";
    EXPECT_EQ(raised(), Names{"mouse_move"});
    play_frame();
    play_frame();
    EXPECT_EQ(raised(), Names{"network_complete"});
    EXPECT_EQ(get_network_response(), "SUCCESS 0;");

    input::key(KEYS::ENTER, 0, true);
    open_dialog_box(1, "Take it off?", "12", true);
    input::key(KEYS::ENTER, 0, true);
    input::key(KEYS::ENTER, 0, false);
    EXPECT_TRUE(dialog::isOpen()) << "a key that is held from before answers nothing";
    press(KEYS::ESCAPE);
    EXPECT_EQ(task, -1);
    EXPECT_EQ(get_network_task(), 0);
}

TEST_F(Talk, typesIntoTheChat) {
    const auto type = [&](const char* text) {
        press('t');
        input::text(text);
        press(KEYS::ENTER);
    };
    listen("key_up");
    type("hello");
    EXPECT_EQ(lastLine(), "^07<^05You^07> hello");
    EXPECT_EQ(raised(), Names{"key_up"}) << "of the key that opened it";
    type("/echo hi");
    EXPECT_EQ(lastLine(), "hi");
    press('t');
    press(KEYS::UP);
    press(KEYS::UP);
    for (const int key : {int(KEYS::BACKSPACE), int(KEYS::LEFT), int(KEYS::DELETE)}) press(key);
    input::text("p");
    press(KEYS::ENTER);
    EXPECT_EQ(lastLine(), "^07<^05You^07> help");
    EXPECT_EQ(get_chat_history(), (Names{"hello", "/echo hi", "help"}));

    run_cmd("whisper Eve");
    const int tab = console::lines.back().tab;
    EXPECT_EQ(get_chat_tab_name(tab), "Eve");
    type("psst");
    EXPECT_EQ(console::lines.back().tab, tab);
    chat_input_deactivate();
    press('t');
    EXPECT_FALSE(chat_input_is_active());
}

TEST_F(Talk, aRoomAnswers) {
    for (const char* event : {"new_mp_game", "bout_update", "roomlist_update"}) listen(event);
    account::known.nick = "Ann";
    rooms::setRoom("duel1", "players", "Eve,\x0b[mox]Bob");
    EXPECT_FALSE(rooms::setRoom("duel1", "max_clients", "many"));
    refresh_roomlist();
    EXPECT_EQ(get_roomlist_num_rooms(), 0);
    play_frame();
    play_frame();
    ASSERT_EQ(get_roomlist_num_rooms(), 1);
    std::string address = get_roomlist_room_info(0)->hostname;
    address[address.find(':')] = ' ';
    raised();

    run_cmd("co " + address);
    EXPECT_FALSE(get_room_info());
    play_frame();
    play_frame();
    EXPECT_EQ(raised(), (Names{"new_mp_game", "bout_update"}));
    EXPECT_EQ(get_room_info()->name, "duel1");
    EXPECT_EQ(get_bouts(), (Names{"Eve", "Ann"}));
    EXPECT_EQ(get_spectators(), Names{"[mox]Bob"});
    EXPECT_EQ(get_bout_info(1)->netid, get_current_netid());

    const auto send = [&](const char* command) {
        run_cmd(command, true, true);
        play_frame();
        play_frame();
    };
    send("kick Eve");
    EXPECT_EQ(lastLine(), "Only operators may do that");
    rooms::setPlayer("Ann", "admin", "1");
    send("fenter Bob");
    EXPECT_EQ(get_bouts(), (Names{"Eve", "Ann", "[mox]Bob"}));
    send("nudge Bob 0");
    send("nudgeup Ann");
    EXPECT_EQ(get_bouts(), (Names{"[mox]Bob", "Ann", "Eve"}));
    send("status Eve");
    EXPECT_TRUE(lastLine().ends_with(" Playing Authorized")) << lastLine();
    send("kick Eve");
    send("spec");
    EXPECT_EQ(get_bouts(), Names{"[mox]Bob"});
    run_cmd("lm classic");
    EXPECT_FALSE(get_room_info()) << "who plays alone has left";
}

TEST_F(Talk, aNewRoomObeysWhoOpenedIt) {
    run_cmd("join den", true, true);
    play_frame();
    play_frame();
    for (const char* command : {"desc Come in", "passwd sesame", "maxclients 4", "minbelt 20"})
        run_cmd(command, true, true);
    const rooms::Room* room = rooms::current();
    ASSERT_TRUE(room);
    EXPECT_EQ(room->desc, "Come in");
    EXPECT_TRUE(room->is_password_protected);
    EXPECT_EQ(room->max_clients, 4);
    EXPECT_EQ(room->min_belt, 20);
    listen("new_game_mp");
    start_new_game(true); // he only says that he is ready
    EXPECT_TRUE(raised().empty());
    play_frame();
    EXPECT_EQ(raised(), Names{"new_game_mp"});
    rooms::leave();
    EXPECT_TRUE(rooms::offered.empty()) << "it closes behind the last one";
}

// The sample shop's window asks in the platform's place, and what was paid for is there when it closes.
TEST_F(Talk, whatIsPaidForComes) {
    launch.service = true;
    account::login("Ann");
    const int before = account::known.qc;
    const auto answers = [](bool yes) {
        play_frame();
        play_frame();
        ASSERT_TRUE(dialog::isOpen());
        dialog::answer(yes);
    };
    PLATFORM = "ANDROID";
    std::string status;
    add_hook("purchase_status", "test", [&](bool isPaid, int fault) { status = num(isPaid) + " " + num(fault); });
    EXPECT_EQ(buy_platform_mtx(1538), 0);
    answers(false);
    EXPECT_EQ(status, "0 1");
    EXPECT_EQ(account::known.qc, before);
    buy_platform_mtx(1538);
    answers(true);
    EXPECT_EQ(status, "1 0");
    EXPECT_EQ(get_purchase_done(), PurchaseCompleteState::PURCHASE_COMPLETE);
    EXPECT_EQ(account::known.qc, before + 5000);

    PLATFORM = "LINUX";
    open_url("https://morvanta.example/morva_shop.php?action=process&item=4342", true);
    answers(true);
    download_server_info("store_discounts&username=Ann");
    play_frame();
    play_frame();
    EXPECT_EQ(get_network_response(), "PRIME 0;10");
    launch.steam = true;
    run_cmd("steam purchase 1538");
    answers(true);
    EXPECT_EQ(account::known.qc, before + 10500) << "subscribers get more";
}
