#include "client/base/files.h"
#include "client/base/lines.h"
#include "client/base/outside.h"
#include "client/base/text.h"
#include "client/data/filekinds.h"
#include "tests/game.h"
#include <csignal>
#include <sys/resource.h>

TEST(Text, numbers) {
    EXPECT_EQ(num(110.5), "110.5");
    EXPECT_EQ(num(500000.0), "500000");
    EXPECT_EQ(num(0.1 + 0.2), "0.3");
    EXPECT_EQ(num(-0.0), "0");
    EXPECT_EQ(parseNumber(" 12.5 "), 12.5);
    EXPECT_EQ(parseNumber("-1e3"), -1000);
    for (const char* text : {"", " ", "12a", "1,5", "nan", "inf", "1 2"}) EXPECT_FALSE(parseNumber(text)) << text;
    EXPECT_EQ(parseWhole("12.9"), 12);
    EXPECT_FALSE(parseWhole("1e300"));
    EXPECT_EQ(wholeNumber("99999999999999999999", 20, 7), 7);
}

TEST(Outside, whatPlayersWriteStaysInItsPlace) {
    EXPECT_EQ(param("username", "Ann & Bob+1"), "&username=Ann %26 Bob%2B1");
    EXPECT_EQ(param("q", "a=b#c%\n"), "&q=a%3Db%23c%25%0A");
    EXPECT_EQ(param("q", "Zoë [x]"), "&q=Zoë [x]");
    EXPECT_EQ(commandText("sword\nquit\r"), "swordquit");
    for (const char* name : {"", ".", "..", "a/b", "a\\b", "a\nb", "c:"}) EXPECT_FALSE(isPathName(name)) << name;
    EXPECT_FALSE(isPathName(std::string(255, 'a'))) << "an ending would be too much";
    EXPECT_EQ(customFolder("Ann"), "../custom/ann");
    EXPECT_EQ(customFolder("../ann"), "");
}

TEST(Answers, tellWhatWasDone) {
    struct Case {
        std::string reply;
        std::optional<bool> isDone;
        std::string text, refused = {};
    };
    for (const auto& [reply, isDone, text, refused] :
         {Case{"GATEWAY 0; 0 4711\n", true, "4711"},
          {"GATEWAY 0; 1 Not now.\r\nCome back!", false, "Not now.\nCome back!"},
          {"GATEWAY 0; 1\nERROR 0;Too dear", false, "Too dear"},
          {"GATEWAY 0; 1Too few", false, "Too few"},
          {"GATEWAY 0; The file is too large 1", false, "The file is too large 1"},
          {"GATEWAY 0; 2048 pixels are the most 1", false, "2048 pixels are the most 1"},
          {"GATEWAY 0; 0\nSUCCESS 0;Two are sold\nERROR 0;One is yours", true, "Two are sold", "One is yours"},
          {"SUCCESS 0;77\r\n", true, "77"},
          {"SUCCESS", true, ""},
          {"ERROR 0;Sold out", false, "Sold out"},
          {"ERROR", false, ""},
          {"Who knows", {}, "Who knows"},
          {"", {}, ""}}) {
        const GatewayAnswer answer(reply);
        EXPECT_EQ(answer.isDone, isDone) << reply;
        EXPECT_EQ(answer.text, text);
        EXPECT_EQ(answer.refused, refused);
    }
    EXPECT_EQ(refusalIn("ERROR 0;No such player\n"), "No such player");
    EXPECT_EQ(refusalIn("ERROR;No such flame"), "No such flame");
    EXPECT_EQ(refusalIn("ERROR There is none"), "ERROR There is none");
    EXPECT_EQ(refusalIn("GATEWAY 0; 1\nERROR 0;Not now"), "Not now");
    for (const char* data : {"TITLE 0;HOUSE OF TERROR", "ERROR\t1\t950\t", "ERRORS 5", "Ann\t5\nERROR 0;x", ""})
        EXPECT_FALSE(refusalIn(data)) << data;
    for (const char* page :
         {"\n<!DOCTYPE html>", "<h1>Bad Gateway</h1>", "{\"error\":\"no\"}\n", "504 Gateway Time-out"})
        EXPECT_TRUE(isErrorPage(page)) << page;
    for (const char* text : {"<3 your hat", "<grin> Hi", "500 Credits\t7.99\tUSD\t", "404", ""})
        EXPECT_FALSE(isErrorPage(text)) << text;
}

TEST(FileKinds, knowWhatCameInPlaceOfAFile) {
    const std::string picture = std::string("\0\0\2\0\0\0\0\0\0\0\0\0\1\0\1\0\x18\0", 18) + "rgb";
    const std::pair<const char*, std::string> files[] = {
        {"custom/ann/head.tga", picture},
        {"data/models/store/3.obj", "# a hat\nv 0 0 1\n"},
        {"data/mod/downloads/judo.mvm", "# Judo\nmatchframes 500\n"},
        {"replay/downloads/kick.rpl", "#!/usr/bin/morvanta\nFRAME 0; 0\n"},
        {"custom/ann/item.dat", "CLAN 0;0\n"},
        {"data/script/events/run.dat", "EVENTNAME 0;Run\nSTEP\n"},
        {"data/tutorials/tutorial1_english.txt", "HI1\tHello\n"}};
    for (const auto& [path, content] : files) {
        EXPECT_TRUE(isOfItsKind(path, content)) << path;
        for (const char* page : {"", "<html>\n<style>\n\tp {\nmargin: 0;\n</style>", "503 Service Unavailable",
                                 "{\"error\": 5}", "no healthy upstream", "error code: 1015"})
            EXPECT_FALSE(isOfItsKind(path, page)) << path << ": " << page;
    }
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
    EXPECT_TRUE(out.close());
    EXPECT_FALSE(out.close());
    EXPECT_FALSE(out.writeLine("z"));
    EXPECT_EQ(folder::read("data/script/movememory.mm"), "x\ny\n");
    const File missing = Files::Open("../data/none.txt");
    EXPECT_FALSE(missing);
    EXPECT_TRUE(missing.isroot);
    EXPECT_EQ(missing.path, "data/none.txt");
}

TEST_F(FilesTest, writtenAnewAFileReplacesTheOldOneWholeOrNotAtAll) {
    const char* path = "../data/marks.cfg";
    const auto write = [path](const std::string& text, bool close = true) {
        File file = Files::Open(path, FILES_MODE_WRITE);
        file.write(text);
        return close && file.close();
    };
    const auto isLeft = [] { return folder::read("data/marks.cfg") == "old" && !folder::read("data/marks.cfg.new"); };
    for (const char* platform : {"linux", "android"}) { // by handle and by index
        choose_platform(platform);
        EXPECT_TRUE(write("older"));
        EXPECT_TRUE(write("old"));
        EXPECT_FALSE(write("dropped", false)); // as by an exception
        EXPECT_TRUE(isLeft());

        // The disk is full.
        const rlimit before = [] {
            rlimit limit;
            getrlimit(RLIMIT_FSIZE, &limit);
            return limit;
        }();
        std::signal(SIGXFSZ, SIG_IGN);
        const rlimit full{100, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
        const bool isWritten = write(std::string(100'000, 'x')), isWrittenAtTheEnd = write(std::string(200, 'x'));
        setrlimit(RLIMIT_FSIZE, &before);
        EXPECT_FALSE(isWritten || isWrittenAtTheEnd);
        EXPECT_TRUE(isLeft());
    }
    // It can't be put in its place.
    std::filesystem::create_directories(launch.home / "data/taken.cfg/x");
    File file = Files::Open("../data/taken.cfg", FILES_MODE_WRITE);
    EXPECT_TRUE(file.write("x"));
    EXPECT_FALSE(file.close());
    EXPECT_FALSE(folder::read("data/taken.cfg.new"));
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
