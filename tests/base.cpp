#include "client/base/files.h"
#include "client/base/outside.h"
#include "client/base/text.h"
#include "tests/game.h"

TEST(Text, numbers) {
    EXPECT_EQ(num(110.5), "110.5");
    EXPECT_EQ(num(500000.0), "500000");
    EXPECT_EQ(num(0.1 + 0.2), "0.3");
    EXPECT_EQ(num(-0.0), "0");
    EXPECT_EQ(parseNumber(" 12.5 "), 12.5);
    EXPECT_EQ(parseNumber("-1e3"), -1000);
    for (const char* text : {"", " ", "12a", "1,5", "nan", "inf", "1 2"}) EXPECT_FALSE(parseNumber(text)) << text;
}

TEST(Outside, whatPlayersWriteStaysInItsPlace) {
    EXPECT_EQ(param("username", "Ann & Bob+1"), "&username=Ann %26 Bob%2B1");
    EXPECT_EQ(param("q", "a=b#c%\n"), "&q=a%3Db%23c%25%0A");
    EXPECT_EQ(param("q", "Zoë [x]"), "&q=Zoë [x]");
    EXPECT_EQ(commandText("sword\nquit\r"), "swordquit");
    for (const char* name : {"", ".", "..", "a/b", "a\\b", "a\nb", "c:"}) EXPECT_FALSE(isPathName(name)) << name;
    EXPECT_EQ(customFolder("Ann"), "../custom/ann");
    EXPECT_EQ(customFolder("../ann"), "");
}

using FilesTest = Game;

TEST_F(FilesTest, linesKeepTheirEmptyOnes) {
    const std::pair<const char*, std::vector<std::string>> cases[] = {
        {"a\r\nb\r\n", {"a", "b"}}, {"a\n\nb", {"a", "", "b"}}, {"a\n\n", {"a", ""}}, {"", {}}, {"\n", {""}}};
    for (const auto& [content, lines] : cases) {
        folder::write("data/lines.txt", content);
        EXPECT_EQ(Files::Open("../data/lines.txt").readAll(), lines);
    }
}

TEST_F(FilesTest, opensBelowTheRootOrTheScripts) {
    File out = Files::Open("movememory.mm", FILES_MODE_WRITE);
    ASSERT_TRUE(out);
    EXPECT_TRUE(out.writeLine("x") && out.writeLine("y\n"));
    out.close();
    out.close();
    EXPECT_FALSE(out.writeLine("z"));
    EXPECT_EQ(folder::read("data/script/movememory.mm"), "x\ny\n");
    const File missing = Files::Open("../data/none.txt");
    EXPECT_FALSE(missing);
    EXPECT_TRUE(missing.isroot);
    EXPECT_EQ(missing.path, "data/none.txt");
}

TEST_F(FilesTest, neverLeavesTheGame) {
    for (const char* path :
         {"../../outside.txt", "../../../../../etc/passwd", "/etc/passwd", "../data/../../x", "../data"})
        EXPECT_FALSE(Files::Open(path)) << path;
    EXPECT_FALSE(folder::write("../outside.txt", "x"));
}

TEST_F(FilesTest, keepsAPlayersCustomsUnderOneName) {
    EXPECT_TRUE(folder::write("custom/Ann/Item.dat", "x"));
    EXPECT_EQ(folder::read("custom/ann/Item.dat"), "x");
    EXPECT_TRUE(Files::Open("../custom/ANN/Item.dat"));
}

TEST_F(FilesTest, logsAtTheGamesClock) {
    clocks::setReal(12.5);
    Files::LogError("broken");
    EXPECT_EQ(folder::read("stderr.txt"), "[LogError 12.5] broken\n");
    Files::WriteDebug("one");
    Files::WriteDebug("two", true);
    EXPECT_EQ(folder::read("debug.txt"), "12.5: two\n");
}
