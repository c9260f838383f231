#include "client/home/news.h"
#include "client/data/player.h"
#include "tests/game.h"

namespace {

struct NewsFile : Game {
    static void write(const std::string& lines) { folder::write("data/news.txt", lines); }
    static std::string cached() {
        std::string all;
        for (const NewsItemRef& item : News::Cache)
            all += (item->id ? num(*item->id) : "built-in") + (item->isRead ? "" : "!") + " ";
        return all;
    }
};
}

TEST_F(NewsFile, givesEachPlayerWhatHeCanUse) {
    write("TITLE 0;of nothing\nNEWSID 0;27\nNEWSID\nNEWSID 0;5\nFEATURED 0;1\nNEWSID 0;12\nBATTLEPASS 0;1\n"
          "EVENTID 0;1\nNEWSID 0;99\n");
    MV_MENU_PLAYER_INFO.username = "ann";
    MV_MENU_PLAYER_INFO.data.qi = 20;
    News::getNews(true);
    EXPECT_EQ(cached(), "27! 2 5 12! ");
    MV_MENU_PLAYER_INFO.data.qi = 19;
    News::getNews(true);
    EXPECT_EQ(cached(), "27! 2 5 ");
    MV_MENU_PLAYER_INFO.username = "";
    News::getNews(true);
    EXPECT_EQ(cached(), "27! 2 built-in ");
    write("EVENTID 0;1\n");
    News::getNews(true);
    EXPECT_EQ(cached(), "built-in built-in ");
}

TEST_F(NewsFile, tellsOfEvents) {
    folder::write("data/textures/menu/promo/events/title.tga", "a picture");
    write("NEWSID 0;1\nNAME 0;no event yet\n"
          "EVENTID 0;7\nNAME 0;Old\n"
          "EVENTID 0;7\nNAME 0;Race\nIMAGE 0;../../race.tga\nPLAYNAME 0;race\nREQUIREMOD 0;\nOVERLAYTRANS 0;half\n"
          "UICOLOR 0;800040\n"
          "DESCDATATEXT 0;1too early\nDESCDATA 0;1Rules\nDESCDATATEXT 0;1Be fast\nDESCDATAIMGTITLE 0;1title.tga\n"
          "DESCDATAIMGTITLE 0;1missing.tga\n"
          "PRIZEDATA 0;1First\nPRIZEQC 0;12500\nPRIZEST 0;1lots\nPRIZEITEMS 0;1312 45 678 9\n"
          "PRIZEDATA 0;2Second\nPRIZEITEMS 0;2212\n");
    const auto events = News::getEvents();
    ASSERT_EQ(events.size(), 1);
    const NewsEventItemData& race = events.at(7);
    EXPECT_EQ(race.name + race.image + race.eventid, "Racerace") << "and no picture from elsewhere";
    EXPECT_TRUE(race.requireMod);
    EXPECT_EQ(race.overlaytransparency, 0);
    EXPECT_EQ(race.uiColor, Color(0.5, 0, 0.25, 1));
    EXPECT_EQ(race.data.at(1).title + race.data.at(1).desc, "RulesBe fast");
    EXPECT_EQ(race.data.at(1).imagetitle, "../textures/menu/promo/events/title.tga");
    const NewsEventPrizeBit &first = race.prizes.at(1), &second = race.prizes.at(2);
    EXPECT_EQ(first.qc, 2500);
    EXPECT_EQ(first.st, 0);
    EXPECT_EQ(first.itemids, (std::vector{12, 45, 678}));
    EXPECT_EQ(second.itemids, std::vector<int>()) << "fewer than were announced";
}
