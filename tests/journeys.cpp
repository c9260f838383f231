#include "standin/journeys/journeys.h"
#include "client/base/text.h"
#include "client/ui/toolkit.h"
#include "engine/console.h"
#include "engine/downloads.h"
#include "engine/draw.h"
#include "engine/draw3d.h"
#include "engine/hooks.h"
#include "engine/network.h"
#include "engine/options.h"
#include "engine/scripts.h"
#include "engine/text.h"
#include "standin/journeys/play.h"
#include "tests/game.h"
#include <fstream>

using screen::Box;

namespace {

struct Drawing {
    std::string text;
    double x = 0, y = 0;
    double alpha = 1;
    int font = 2;
};
void drawTexts(const std::vector<Drawing>& drawings) {
    journal::drawn.clear();
    for (const auto& [text, x, y, alpha, font] : drawings)
        journal::draw({1, 1, 1, alpha}, "draw_text_angle_scale", text, x, y, 0, 1, font);
}

std::vector<std::string> textsOf(const std::string& line) {
    std::vector<std::string> texts;
    for (const Command& command : read_script(line, "x.journey"))
        for (const Word& word : command.words) texts.push_back(word.text);
    return texts;
}
std::string errorOf(const std::string& text) {
    try {
        read_script(text, "x.journey");
    } catch (const JourneyError& error) {
        return error.what();
    }
    return "";
}
}

TEST(JourneyScript, words) {
    using Texts = std::vector<std::string>;
    const std::pair<const char*, Texts> cases[] = {
        {"see  Ann\t*  # greets\n\n# nothing\r\nstart\r\n", {"see", "Ann", "*", "start"}},
        {R"(see "a # b" "" x="1 2")", {"see", "a # b", "", "x=1 2"}},
        {R"(see "\*\{\\\"\n\x0b*" a\b)", {"see", "\\*\\{\\\\\"\n\x0b*", "a\\\\b"}},
        {R"(see {^KEY} "a{KEY}b")", {"see", "{^KEY}", "a{KEY}b"}},
        {"file a.txt << # as it is\n# *\t{\n\nend\nstart", {"file", "a.txt", "# \\*\t\\{\n\n", "start"}}};
    for (const auto& [text, words] : cases) EXPECT_EQ(textsOf(text), words) << text;

    const Command command = read_script("see \"near\" near x=\"a=b\" \"y=1\"", "x.journey").at(0);
    EXPECT_FALSE(command.words[1].is("near"));
    EXPECT_TRUE(command.words[2].is("near"));
    EXPECT_EQ(command.words[3].equals, 1u);
    EXPECT_EQ(command.words[4].equals, std::string::npos);
}

TEST(JourneyScript, mistakesNameTheirLine) {
    const std::pair<const char*, const char*> cases[] = {{"start\nsee \"a", "x.journey:2: a quote isn't closed"},
                                                         {"file a <<\nend of it", "x.journey:1: no line \"end\""},
                                                         {"see \"\\q\"", "x.journey:1: there is no \\q"},
                                                         {"\nsee {KEY", "x.journey:2: a { begins a {KEY}"},
                                                         {"include no.journey", "x.journey:1: can't read no.journey"}};
    for (const auto& [text, error] : cases) EXPECT_TRUE(errorOf(text).starts_with(error)) << errorOf(text);
}

TEST(JourneyMatching, words) {
    struct Case {
        const char *described, *made;
        bool fits;
    };
    constexpr Case cases[] = {{"*", "", true},
                              {"a*c*e", "abcde", true},
                              {"a*c", "abcd", false},
                              {"\\*", "*", true},
                              {"\\*", "a", false},
                              {"Ann", "ann", false},
                              {"2..5", "5", true},
                              {"2..5", "5.1", false},
                              {"-5..-2", "-3", true},
                              {"0.3", "0.349", true},
                              {"0.30", "0.349", false},
                              {"7", "7.0005", true},
                              {"7", "7.1", false},
                              {"0,1,*", "0,1,5", true},
                              {"0,1", "0,1,5", false},
                              {"1,0.5", "1,0.5004", true},
                              {"back.tga", "../textures/menu/back.tga", true},
                              {"menu/back.tga", "../textures/menu/back.tga", true},
                              {"ack.tga", "../textures/menu/back.tga", false},
                              {"../textures/back.tga", "data/textures/back.tga", true},
                              {"../../custom/a.tga", "custom/a.tga", true},
                              {"../../custom/Ann/head.tga", "custom/ann/head.tga", true},
                              {"rooms", "data/rooms", false}};
    for (const auto& [described, made, fits] : cases)
        EXPECT_EQ(journal::Pattern(described).fits(std::string_view(made)), fits) << described << ' ' << made;
}

TEST(JourneyMatching, callsMayBeCutShortAndRecordsTakenApart) {
    const Call made{"draw_box", {"1,2,3", "5,5,5", "-1"}};
    const std::pair<std::vector<std::string>, bool> cases[] = {{{}, true},
                                                               {{"1,2,3", "5,5,5"}, true},
                                                               {{"1", "2", "3", "5"}, true},
                                                               {{"*", "5", "5", "5", "-1"}, true},
                                                               {{"1", "2", "4"}, false},
                                                               {{"1,2,3", "5,5,5", "-1", "1"}, false}};
    for (const auto& [args, fits] : cases) {
        EXPECT_EQ(journal::fits({"draw_box", args}, made), fits) << testing::PrintToString(args);
        journal::on = true;
        journal::drawn.clear();
        journal::draw({}, "draw_box", Vector3Base{1, 2, 3}, Vector3Base{5, 5, 5}, -1);
        EXPECT_EQ(journal::Description({"draw_box", args}).fits(journal::drawn, journal::drawn[0]), fits);
    }
}

using JourneyScreen = Game;

TEST_F(JourneyScreen, textsAreMadeOfTheLinesDrawn) {
    const int outlined = generate_font(2, 1, 4);
    drawTexts({{"Hello, ", 100, 100, 1, outlined}, // a shadow
               {"Hello, ", 102, 102},
               {"Hello, ", 102, 102},
               {"hidden", 300, 100, 0},
               {"far away", -500, 100},
               {"^04World", 102, 126},
               {"Score", 500, 100},
               {"10", 600, 100},
               {"10", 600, 130}});
    const std::pair<const char*, size_t> cases[] = {{"hello, world", 1},
                                                    {"HELLO,\nWORLD", 1},
                                                    {"^04world", 1},
                                                    {"^05world", 0},
                                                    {"hello", 0},
                                                    {"hidden", 0},
                                                    {"far away", 0},
                                                    {"10", 2},
                                                    {"10 10", 1},
                                                    {"Hel*ld", 1},
                                                    {"*10", 2},
                                                    {"sc*", 1},
                                                    {"*nothing*", 0},
                                                    {"2..10.5", 2},
                                                    {"11..20", 0},
                                                    {"\\*", 0},
                                                    {"*", 5}};
    for (const auto& [text, count] : cases) EXPECT_EQ(screen::texts(text).size(), count) << text;
    EXPECT_EQ(screen::texts("hello, world").at(0).box.x, 102);
    drawTexts({{"In the", 110, 100}, {"middle", 105, 124}});
    EXPECT_EQ(screen::texts("in the middle").at(0).x, 110);
    drawTexts({{"Hello, ", 102, 102}, {"^04World", 102, 126}});
    EXPECT_EQ(screen::nearestText("Hello, word"), "Hello, ^04World");
    drawTexts({{"Cro|wn", 102, 102}}); // is being typed
    EXPECT_EQ(screen::texts("Crown").size(), 1u);
    EXPECT_EQ(screen::texts("Cro|wn").size(), 1u);
    EXPECT_EQ(screen::texts("Crown|").size(), 0u);
}

TEST_F(JourneyScreen, neighboursArentOneText) {
    drawTexts({{"1", 100, 100},
               {"2", 140, 100},
               {"12", 180, 100},
               {"At", 100, 300},
               {"home", 100, 324},
               {"At home", 300, 300}});
    EXPECT_EQ(screen::texts("12").size(), 1u);
    EXPECT_EQ(screen::texts("At home").size(), 2u);
}

TEST_F(JourneyScreen, aBusyScreenIsReadQuickly) {
    std::vector<Drawing> texts;
    for (int i = 0; i < 2000; ++i) texts.push_back({"Entry number " + std::to_string(i), 10, double(i % 700)});
    drawTexts(texts);
    const std::clock_t began = std::clock();
    for (int frame = 0; frame < 100; ++frame) {
        EXPECT_TRUE(screen::texts("it never comes").empty());
        EXPECT_TRUE(screen::texts("* it never comes *").empty());
    }
    EXPECT_LT(std::clock() - began, 8 * CLOCKS_PER_SEC); // a fifth on an idle machine, with the sanitizers
}

TEST_F(JourneyScreen, placesAreFoundByWhatIsNearThem) {
    loadToolkit();
    auto root = UIElement::make({.size = {1280, 720}});
    const auto label = [&](const char* text, double x, double y) {
        root->addChild({.pos = {x, y}, .size = {200, 24}})->addAdaptedText(text, {.align = LEFTMID});
    };
    const auto framed = [&](double x, double y, double w, double h) {
        auto frame = root->addChild(
            {.pos = {x, y}, .size = {w, h}, .bgColor = {0, 0, 0, 1}, .shapeType = ROUNDED, .rounded = 4});
        return frame->addChild(
            {.shift = Point{1, 1}, .bgColor = {1, 0, 0, 1}, .shapeType = ROUNDED, .rounded = 4, .interactive = true});
    };
    label("Sound", 100, 100);
    framed(500, 100, 24, 24);
    label("Volume", 100, 130);
    root->addChild({.pos = {500, 139}, .size = {200, 6}, .bgColor = {0, 0, 0, 1}}); // the groove
    root->addChild({.pos = {620, 132}, .size = {20, 20}, .bgColor = {1, 0, 0, 1}, .shapeType = ROUNDED, .rounded = 10});
    label("Name", 100, 200);
    framed(100, 230, 300, 30)->addAdaptedText("Ann");
    framed(100, 270, 300, 30)->addAdaptedText("your motto", {.col1 = Tint{1, 1, 1, 0.5}});
    root->addChild(
        {.pos = {305, 195}, .size = {10, 60}, .bgColor = {0, 0, 0, 0.3}, .shapeType = ROUNDED, .rounded = 5});
    label("Remove", 700, 100);
    label("Remove", 700, 124);
    journal::drawn.clear();
    UIElement::drawVisuals(1000);

    const double remove = 700 + get_string_length("Remove", FONTS::MEDIUM) / 2;
    const std::tuple<const char*, double, double> cases[] = {
        {"box near Sound", 512, 112}, {"box near Volume", 630, 142},
        {"box near Name", 250, 285},  {"Remove near Sound", remove, 112},
        {"Remove", remove, 136},      {"30 40", 30, 40},
        {"by 5 -6", 5, -6},           {"", 0, 0}};
    for (const auto& [place, x, y] : cases) {
        const auto commands = read_script("click " + std::string(place), "x.journey");
        Words words(std::span(commands[0].words).subspan(1));
        const journey::Point point = journey::place(words);
        EXPECT_EQ(std::pair(point.x, point.y), std::pair(x, y)) << place;
    }
    root->kill();
}

TEST_F(JourneyScreen, samplesAreWhatTheGameReads) {
    for (const Command& command : read_script("file data/a.tga sample\nfile data/b.obj sample", "x.journey"))
        journey::perform(command);
    EXPECT_GE(load_texture("../a.tga"), 0);
    EXPECT_TRUE(load_obj(0, "data/b"));
}

// Plays journeys with scripts that do what a client would.
struct JourneyRun : testing::Test {
    std::filesystem::path file =
        std::filesystem::temp_directory_path() / ("run-" + std::to_string(getpid()) + ".journey");
    std::string output;

    JourneyRun() {
        add_script("ask", [] { get_latest_version(); });
        add_script("load", [] { download_mod("duel"); });
        add_script("confirm", [] { open_dialog_box(9, "Sure?", "item 5", true); });
        add_hook("network_complete", "test", [] { // what the client asks at its start is answered with nothing
            if (const std::string reply = get_network_response(); !reply.empty()) echo("reply " + reply);
        });
        add_hook("network_error", "test", [] { echo("error " + get_network_error()); });
        add_hook("downloader_complete", "test", [](std::string path) { echo("loaded " + path); });
    }
    ~JourneyRun() override { std::filesystem::remove(file); }

    int play(const std::string& journey) {
        std::ofstream(file) << "set option.newmenu 0\n" << journey;
        testing::internal::CaptureStderr();
        const pid_t self = getpid();
        const int code = run_journey(file);
        if (getpid() != self) _exit(code); // a run of the game, which is a process of its own
        output = testing::internal::GetCapturedStderr();
        return code;
    }
};

TEST_F(JourneyRun, requestsAreAnsweredRefusedAndHeld) {
    EXPECT_EQ(play(R"(
reply get_latest_version -> "5.80"
start
console "ls ask"
chat "reply 5.80"
fail get_latest_version -> refused
hold get_latest_version
console "ls ask"
frames 100
no chat "error *"
free get_latest_version
chat "error refused"
2 call get_latest_version
no call get_latest_version
)"),
              0)
        << output;
}

TEST_F(JourneyRun, downloadsComeFromWhatIsServed) {
    EXPECT_EQ(play(R"(
serve data/mod/downloads/duel.mvm "matchframes 100"
hold data/mod/downloads/duel.mvm
start
console "ls load"
frames 100
has data/mod/downloads/duel.mvm none
free data/mod/downloads/duel.mvm
chat "loaded *data/mod/downloads/duel.mvm"
has data/mod/downloads/duel.mvm "matchframes 100"
deliver data/mod/downloads/duel.mvm
then chat "loaded *"
)"),
              0)
        << output;
}

TEST_F(JourneyRun, eventsCountAndKeepTheirOrder) {
    for (const char* event : {"exit_freeze", "enter_frame", "enter_freeze"})
        add_hook(event, "test", [event] { echo(event); });
    EXPECT_EQ(play(R"(
start
forget
no chat enter_freeze
key space
chat exit_freeze
then chat enter_frame
is game.frozen 1
9 chat enter_frame
then chat enter_freeze
no chat *
no then chat enter_freeze
)"),
              0)
        << output;
}

TEST_F(JourneyRun, theDialogBoxIsAnswered) {
    add_hook("mouse_move", "test", [](double x) { echo("pointer " + num(x)); });
    EXPECT_EQ(play(R"(
reply open_dialog_box 9 * "item 5" -> "SUCCESS 0;12"
start
console "ls confirm"
see "Sure?"
answer no
chat "pointer 320"
no see "Sure?"
frames 5
no chat "reply *"
console "ls confirm"
answer yes 700
chat "pointer 700"
then chat "reply SUCCESS 0;12"
console "ls confirm"
click Confirm
chat "reply *"
)"),
              0)
        << output;
}

TEST_F(JourneyRun, typedTextReachesTheFieldAndNotTheGame) {
    add_script("field", [] {
        loadToolkit();
        auto field = UIElement::make({.pos = {100, 100},
                                      .size = {300, 30},
                                      .interactive = true,
                                      .textfield = true,
                                      .textfieldsingleline = true});
        field->addMouseDownHandler([field] { field->enableMenuKeyboard(); });
        field->addEnterAction([](std::string_view text) { echo("typed " + std::string(text)); });
    });
    EXPECT_EQ(play(R"(
set clipboard "b, c"
start
console "ls field"
click 120 110
type "Ann  x"
is taken 1
key BackSpace BackSpace ctrl+v
input "!"
key Left Delete Return
chat "typed Ann b, c"
frames 20
is game.match_frame 0
)"),
              0)
        << output;
}

TEST_F(JourneyRun, aFreshRunKeepsWhatWasPreparedAndWritten) {
    add_script("save", [] {
        set_option("uilight", get_option("uilight") + 1);
        save_custom_config();
    });
    EXPECT_EQ(play(R"(
set option.uilight 5
set me.nick Ann
reply get_latest_version -> "1"
set tori.at.joints 1 2 3
set game.match_frame 7
set tori.joint.4 1
set rule.winpoint 50
start
is game.match_frame 7
is tori.joint.4 1
console "ls save"
set option.tooltip 3
file data/x.txt "from the first run"
wait 60
console "ls ask"
chat "reply 1"
start
no chat "reply *"
is option.uilight 6
is option.tooltip 3
is me.nick Ann
is clock 100.02
is date "2030-01-01 12:01:00"
is game.match_frame 0
is rule.winpoint 50
is tori.at.joint.7 1 2 3
has data/x.txt "from the first run"
console "ls ask"
chat "reply 1"
)"),
              0)
        << output;
}

TEST_F(JourneyRun, failuresTellWhatWasThere) {
    add_hook("draw2d", "test", [] {
        set_color(1, 1, 1, 1);
        draw_text("Battle Pass", 10, 20, 2);
    });
    add_script("crash", [] { std::abort(); });
    const std::pair<const char*, const char*> cases[] = {
        {"see \"Battle Pas\"", "\"Battle Pas\" isn't on the screen; there is \"Battle Pass\""},
        {"see \"Battle Pass\" x=11", "it is at 10,20 x=10"},
        {"no see \"Battle*\"", "it was found 1 times"},
        {"click Store", "\"Store\" isn't on the screen"},
        {"call play_sound", "it wasn't called"},
        {"is window 5", "it is 1280 720"},
        {"sea x", "there is no command \"sea\""},
        {"frames", "something is missing"},
        {"see {NOSUCHKEY}", "no language file has the text {NOSUCHKEY}"},
        {"console \"ls crash\"", "the game ended: Aborted"}};
    for (const auto& [command, message] : cases) {
        EXPECT_EQ(play("start\n" + std::string(command)), 1);
        const std::string place = file.string() + ":3: " + command + "\n    ";
        EXPECT_NE(output.find(place + message), output.npos) << output;
    }
}
