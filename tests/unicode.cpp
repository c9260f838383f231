#include "client/ui/unicode.h"
#include "client/base/characters.h"
#include "engine/types.h"
#include <gtest/gtest.h>

TEST(Characters, brokenTextIsReadToItsEnd) {
    EXPECT_EQ(countCharacters("aé€😀"), 4);
    EXPECT_EQ(countCharacters("a\xE2\x82"), 3); // cut short: a byte each
    EXPECT_EQ(characterRange("aé€b", 1, 2), "é€");
    EXPECT_EQ(characterRange("aé", 5), "");
    EXPECT_EQ(characterOffset("aé€", 2), 3u);
    EXPECT_EQ(upperCase("straße, żółw, ёж, ωμέγα"), "STRAßE, ŻÓŁW, ЁЖ, ΩΜΈΓΑ");
    EXPECT_EQ(lowerCase("ŻÓŁW ЁЖ ΩΜΈΓΑ ŞTIINȚĂ İÇİN ŸẾ× ԲԱՐԵՎ"), "żółw ёж ωμέγα ştiință için ÿế× բարեվ");
    EXPECT_TRUE(isLetter("ß") && isLetter("中") && !isLetter("€") && !isLetter("7") && !isLetter("×"));
}

TEST(Characters, whatIsSeenAsOneStaysTogether) {
    struct {
        const char* text;
        int cut, whole, after, erased; // the place before and behind the middle, and where Backspace goes from the end
    } const cases[] = {
        {"abc", 1, 1, 1, 2},     {"a🇩🇪🇫🇷", 2, 1, 3, 3},   {"a👍🏽", 2, 1, 3, 1}, {"👨‍👩‍👧", 3, 0, 5, 0},
        {"a❤️", 2, 1, 3, 1}, {"1️⃣", 1, 0, 3, 0}, {"ที่", 2, 0, 3, 2},         {"e\u0301e", 1, 0, 2, 2}};
    for (const auto& [text, cut, whole, after, erased] : cases) {
        EXPECT_EQ(wholeUpTo(text, cut), whole) << text;
        EXPECT_EQ(wholeFrom(text, cut), after) << text;
        EXPECT_EQ(countCharacters(shortened(text, cut)), whole) << text;
        EXPECT_EQ(backspace(text, countCharacters(text)), erased) << text;
    }
}

TEST(UnicodeString, escapesAndBack) {
    const std::pair<const char*, const char*> cases[] = {{"é", "\\u00e9"}, {"A€", "\\u0041\\u20ac"}, {"", ""}};
    for (const auto& [text, escaped] : cases) {
        EXPECT_EQ(UnicodeString::FromUTF8(text).data, escaped);
        EXPECT_EQ(UnicodeString::New(escaped).ToUTF8(), text);
    }
    EXPECT_EQ(UnicodeString::FromUTF8("a😀").data, "");
    EXPECT_EQ(UnicodeString::FromUTF8("a\xE2\x82").data, "");
    EXPECT_EQ(UnicodeString::New("%u00e9 \\uzzzz \\u41").ToUTF8(), "é \\uzzzz A");
}

TEST(UTF8, positionsCountFromBothEnds) {
    const std::string text = "aé€b";
    EXPECT_EQ(UTF8::Len("aé"), 2);
    EXPECT_EQ(UTF8::Len("a\xFF"), -1);
    EXPECT_EQ(UTF8::Len("abc", 3, 2), 1);
    EXPECT_EQ(UTF8::Offset(text, 3), 4);
    EXPECT_EQ(UTF8::Offset(text, 0, 3), 2);
    EXPECT_EQ(UTF8::Codepoint(text, 2, 4), (std::vector<long>{0xE9, 0x20AC}));
    EXPECT_EQ(UTF8::Codes(text)[2].position, 4);
    EXPECT_EQ(UTF8::Bytes("€") + UTF8::Bytes("a") + UTF8::Bytes("\xC3"), 3);
    EXPECT_EQ(UTF8::Char({0x61, 0x20AC}), "a€");
    EXPECT_EQ(UTF8::Force("a\xFF"
                          "b"),
              "a\xEF\xBF\xBD"
              "b");

    EXPECT_EQ(UTF8::Sub(text, 2, 3), "é€");
    EXPECT_EQ(UTF8::Sub(text, -5), text);
    EXPECT_EQ(UTF8::Sub(text, 1, -2), "aé€");
    EXPECT_EQ(UTF8::Sub("ab€", 1, -1), "ab€");
    EXPECT_EQ(UTF8::Sub(text, 2, 99), "é€b");
    EXPECT_EQ(UTF8::Sub(text, 0, 0), "");

    EXPECT_THROW(UTF8::Codepoint("a\xE2\x82", 2), ScriptError); // cut short
    EXPECT_THROW(UTF8::Codes("\xFF"), ScriptError);
    EXPECT_THROW(UTF8::Offset(text, 1, 3), ScriptError);
    EXPECT_THROW(UTF8::Char({1, 0x110000}), ScriptError);
    EXPECT_THROW(UTF8::Bytes(""), ScriptError);
}
