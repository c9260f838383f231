#include "client/base/outside.h"
#include "client/community/community.h"
#include "client/touch/internal.h"
#include "engine/draw.h"
#include "engine/options.h"
#include "tests/game.h"

// The chat of touch screens, without its panel.

using namespace MVHudInternal;

namespace {
struct Chat : Game {
    static std::string kept(const std::string& line, int type = MSGTYPE::USER) {
        keepMessage(line, type, 0);
        return ChatMessages.back()->text;
    }
};
}

TEST_F(Chat, coloursTheBracketAsTheNameTagEnds) {
    const std::pair<const char*, const char*> lines[] = {{"<^05Bob^07> hi", "^07"},
                                                         {"<^05Bob%107> hi", "%107"},
                                                         {"<Bob> look ^04> here", ""},
                                                         {"<^051234> hi", ""},
                                                         {"<%0451234> hi", ""},
                                                         {"^07 no tag", ""},
                                                         {">", ""}};
    for (const auto& [line, color] : lines) EXPECT_EQ(kept(line), std::string(color) + line);
    EXPECT_EQ(kept("<^05Bob^07> hi", MSGTYPE::SERVER), "<^05Bob^07> hi");
}

TEST_F(Chat, masksWordsOnlyWhenAskedTo) {
    ChatIgnore::BanWord("turnip", ChatIgnore::ModeWholeWord);
    ChatIgnore::PopulateLists();
    const std::string line = "<Bob> what a turnip";
    set_option("chatcensor", 2);
    EXPECT_EQ(kept(line), line);
    set_option("chatcensor", 3);
    EXPECT_NE(kept(line), line);
}

TEST_F(Chat, linesGoOnInTheirColour) {
    const auto is = [](const std::optional<Color>& color, int id) {
        return color && color->r == get_color_rgba(id).r && color->b == get_color_rgba(id).b;
    };
    EXPECT_TRUE(is(getLastColorFromString("^05blue %107100 points"), 107));
    EXPECT_TRUE(is(getLastColorFromString("^05blue %999 ^0"), 5));
    EXPECT_FALSE(getLastColorFromString("100% of ^4"));

    ChatMessage::Layout layout;
    const auto& lines = layOutMessage(layout, "aaaa ^05bbbb cccc dddd", 1, 100);
    ASSERT_EQ(lines.size(), 4);
    EXPECT_FALSE(lines[0].color || lines[1].color);
    EXPECT_TRUE(is(lines[2].color, 5) && is(lines[3].color, 5));
}

TEST_F(Chat, forgetsTheOldest) {
    for (size_t i = 0; i <= ChatMaxHistory; ++i) kept(num(i));
    EXPECT_EQ(ChatMessages.size(), ChatMaxHistory);
    EXPECT_EQ(ChatMessages.front()->text, "1");
}

TEST(History, keepsNoPasswords) {
    for (const auto& [typed, kept] : {std::pair("/passwd  secret word", "/passwd"),
                                      {"/PASS x", "/PASS"},
                                      {"/join den secret", "/join den"},
                                      {"/jo  den", "/jo  den"},
                                      {"/passwd", "/passwd"},
                                      {"/lm classic", "/lm classic"},
                                      {"join den secret", "join den secret"}})
        EXPECT_EQ(withoutPassword(typed), kept);
}
