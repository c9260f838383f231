#include "engine/text.h"
#include "standin/journeys/journeys.h"
#include "standin/journeys/play.h"
#include "standin/window.h"
#include "tests/game.h"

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
    const std::pair<const char*, size_t> cases[] = {
        {"hello, world", 1}, {"HELLO,\nWORLD", 1}, {"^04world", 1},  {"^05world", 0}, {"hello", 0},
        {"hidden", 0},       {"far away", 0},      {"10", 2},        {"10 10", 1},    {"Hel*ld", 1},
        {"*10", 2},          {"sc*", 1},           {"*nothing*", 0}, {"\\*", 0},      {"*", 5}};
    for (const auto& [text, count] : cases) EXPECT_EQ(screen::texts(text).size(), count) << text;
    EXPECT_EQ(screen::texts("hello, world").at(0).box.x, 102);
    EXPECT_EQ(screen::nearestText("Hello, word"), "Hello, ^04World");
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
    EXPECT_LT(std::clock() - began, 2 * CLOCKS_PER_SEC); // with the sanitizers; a tenth without
}
