#include "standin/talk/rooms.h"
#include "client/rooms/internal.h"
#include "standin/frame.h"
#include "standin/service/account.h"
#include "standin/service/network.h"
#include "standin/talk/console.h"
#include "standin/talk/crowd.h"
#include "tests/game.h"

// What is known of rooms, players and the ranked season, without the screens.

namespace {

struct Rooms : Game {
    Rooms() {
        loadToolkit();
        RoomList::load();
    }
    static void refresh() {
        RoomListInternal::RefreshData();
        for (int i = 0; i < 3; ++i) play_frame();
    }
    static void room(const std::string& name, std::map<std::string, std::string> fields = {}) {
        rooms::openRoom(name);
        for (const auto& [field, value] : fields) rooms::setRoom(name, field, value);
    }
    static std::string listed() {
        std::string names;
        for (const RoomRef& room : RoomList::getFilteredList()) names += room->name + " ";
        return names;
    }
};
}

TEST_F(Rooms, listIsKeptForAMinute) {
    room("duel1", {{"players", "[x]Ann,\x0b"
                               "Bob"},
                   {"desc", "^04Come %007in"},
                   {"mod", "judo.mvm"}});
    room("empty1");
    play_frame();
    EXPECT_TRUE(RoomList::RefreshIfNeeded());
    EXPECT_TRUE(RoomList::RefreshIfNeeded()) << "as long as none has come";
    for (int i = 0; i < 3; ++i) play_frame();
    EXPECT_FALSE(RoomList::RefreshIfNeeded());
    ASSERT_EQ(RoomList::GetRooms().size(), 2);
    const RoomListInfoExtended& first = *RoomList::GetRooms()[0];
    EXPECT_EQ(num(first.id) + first.desc_clean + first.mod, "1Come injudo.mvm");
    ASSERT_EQ(RoomList::GetPlayers().size(), 2);
    EXPECT_EQ(RoomList::GetPlayers()[1].username, "\x0b"
                                                  "Bob");
    EXPECT_EQ(RoomList::GetPlayers()[1].room, "duel1");

    clocks::skip(59);
    play_frame();
    EXPECT_FALSE(RoomList::RefreshIfNeeded());
    RoomListInternal::chooseSorting("name", SORT_ASCENDING); // while somebody looks through the list, it stays
    clocks::skip(59);
    play_frame();
    EXPECT_FALSE(RoomList::RefreshIfNeeded());
    clocks::skip(2);
    play_frame();
    EXPECT_TRUE(RoomList::RefreshIfNeeded());

    network::reply({"refresh_roomlist", {}}, {"The server is asleep", true});
    refresh();
    EXPECT_TRUE(RoomList::GetPlayers().empty());
    EXPECT_EQ(RoomListInternal::UpdateError, "The server is asleep");
    EXPECT_FALSE(RoomList::RefreshIfNeeded());
}

TEST_F(Rooms, filtersAndOrder) {
    room("b", {{"min_belt", "100"}, {"players", "x"}, {"entry_fee", "-5"}});
    room("A", {{"max_belt", "99"}, {"is_official", "1"}});
    room("c", {{"min_belt", "20"}, {"max_belt", "98"}, {"players", "x,y"}, {"is_ranked", "1"}});
    refresh();
    MV_MENU_PLAYER_INFO.data.qi = 99;
    EXPECT_EQ(listed(), "A ");
    MV_MENU_PLAYER_INFO.data.qi = 98;
    EXPECT_EQ(listed(), "A c ");
    RoomListFilters& f = RoomList::Filters;
    f.MatchesBelt = FILTER_OFF;
    EXPECT_EQ(listed(), "b ");
    f.MatchesBelt = FILTER_ANY;
    EXPECT_EQ(listed(), "b A c ") << "as the server has them, whether official or not";
    f.HasEntryFee = FILTER_ON;
    EXPECT_EQ(listed(), "b ");
    f.HasEntryFee = FILTER_ANY;
    f.IsRanked = FILTER_OFF;
    EXPECT_EQ(listed(), "b A ");
    f.IsRanked = FILTER_ANY;

    struct Choice {
        const char* field;
        bool order;
        const char* expected;
    };
    for (const auto& [field, order, expected] : {Choice{"id", SORT_ASCENDING, "c A b "},
                                                 {"name", SORT_ASCENDING, "A b c "},
                                                 {"name", SORT_ASCENDING, "c b A "},
                                                 {"num_players", SORT_DESCENDING, "c b A "},
                                                 {"max_belt", SORT_ASCENDING, "b c A "},
                                                 {"min_belt", SORT_ASCENDING, "A c b "}}) {
        RoomListInternal::chooseSorting(field, order);
        EXPECT_EQ(listed(), expected) << field;
    }
    RoomList::resetFilters();
    EXPECT_EQ(listed(), "b A c ");
}

namespace {
struct Season : Game {
    static std::string tier(double elo) {
        const auto tier = Ranking::GetTierFromElo(elo);
        return tier ? tier->title : "none";
    }
};
}

TEST_F(Season, readsItsTiers) {
    RankingInternal::readSeason(
        "QualifyGames 5\nQiRequirement 250\nTimeLeft 360\nTimeLeft  7\nQiRequirement x9\n"
        "#tiers\nBronze\t0\t0\t\n\nSilver II\t500\t0\t\n# more\nGold\t900\t1\t\nIron\t2000\t1\n",
        1000);
    const RankedSeason& season = Ranking::Season;
    EXPECT_EQ(season.QualificationMatches, 5);
    EXPECT_EQ(Ranking::Season.QiRequirement, 250);
    EXPECT_EQ(Ranking::TimeLeft, 1360);
    ASSERT_EQ(season.RankingTiers.size(), 4);
    std::string tiers;
    for (const auto& t : season.RankingTiers)
        tiers += t->image.substr(t->image.rfind('/') + 1) + num(t->maxElo) + (t->showRank ? "r " : " ");
    EXPECT_EQ(tiers, "bronze.tga500 silver2.tga900 gold.tga2000r ron1.tga100000 ") << "whose last value lacks its tab";
    EXPECT_EQ(tier(500) + tier(499.9) + tier(100000) + tier(-1), "Silver IIBronzenonenone");

    RankingInternal::readSeason("QualifyGames 1 0\nTimeLeft 1.5\nQiRequirement 99999999999999", 2000);
    EXPECT_EQ(season.QualificationMatches, 10);
    EXPECT_EQ(Ranking::TimeLeft, 2015);
    EXPECT_EQ(Ranking::Season.QiRequirement, 250);
    EXPECT_EQ(season.RankingTiers.size(), 4) << "a reply without tiers keeps those that are known";
}

TEST_F(Season, readsWhatConcernsThePlayer) {
    using namespace Ranking;
    RankingInternal::ParseTrends(
        "#MODS\njudo.mvm\t3\t1720.5\t12\t7\t2\t\nbroken\tx\t\n#ELO\n500\t9\t\n520\t8\t\n490\t10\t\n");
    ASSERT_EQ(PlayerModRanking->size(), 2);
    EXPECT_EQ(PlayerModRanking->at(0).elo, 1720.5);
    EXPECT_EQ(PlayerModRanking->at(0).loses, 2);
    EXPECT_EQ(PlayerModRanking->at(1).rank, 0);
    ASSERT_EQ(PlayerTrends->entries.size(), 3);
    EXPECT_EQ(PlayerTrends->entries[2].rank, 10);
    EXPECT_EQ(num(PlayerTrends->topElo) + " " + num(PlayerTrends->minElo), "520 490");
    RankingInternal::ParseTrends("#NO DATA FOUND\njudo.mvm\t3\t1720.5\t12\t7\t2\t");
    EXPECT_TRUE(PlayerTrends->entries.empty() && PlayerModRanking->empty());

    RankingInternal::ParseGameStats("#\n1\tgames\t12\t\n0\tgames\t240\t\n3\tqc\t9\t\nINVALID USER\n1\tscore\t5\t\n");
    EXPECT_EQ(PlayerGameStats->size(), 2);
    EXPECT_EQ(PlayerGameStats->at("games").weekly, 12);
    EXPECT_EQ(PlayerGameStats->at("games").seasonal, 240);
    EXPECT_FALSE(PlayerGameStats->at("qc").weekly || PlayerGameStats->at("qc").seasonal);

    const auto top = RankingInternal::ParseMainData("#top\nAnn\t1\t1900.5\t30\t10\nBob\t2\t1800\t5\t5\t\n");
    ASSERT_EQ(top.size(), 2);
    EXPECT_EQ(top[0].games + top[1].games, 50);
    EXPECT_EQ(top[0].username + num(*top[0].elo), "Ann1900.5");

    auto toplist = RankingInternal::ParseGameStatsToplist("x\t1\tAnn\t50\t7\t\nx\t2\tBob\t40\t7\t\n");
    EXPECT_EQ(toplist.seasonal.size(), 2);
    toplist = RankingInternal::ParseGameStatsToplist("x\t1\tAnn\t50\t90\t\n");
    EXPECT_EQ(toplist.weekly.size(), 0);
    EXPECT_EQ(toplist.seasonal[0].user, "Ann");
}

TEST_F(Season, counts) {
    const auto shortened = RankingInternal::GetShortenedValue;
    EXPECT_EQ(shortened(999) + " " + shortened(1'000'000) + " " + shortened(1'000'001) + " " + shortened(1.5e9) + " " +
                  shortened(2e12),
              "999 1,000,000 1,000K 1,500M 2,000B");
    MVMenu::GetTranslation();
    const auto wins = [](double elo, double next) {
        const std::string text = RankingInternal::winsToNextTier(elo, next);
        return text.substr(0, text.find(" " + tr("MATCHMAKEWINSTONEXTTIER")));
    };
    EXPECT_EQ(wins(1600, 1700), "192 - 200");
    EXPECT_EQ(wins(1500, 1600), "169 - 142") << "the other way round below 1600";
    EXPECT_EQ(wins(0, 1600) + wins(1700, 1700), "");
}

TEST_F(Season, isAskedForAnewWhenItMayHaveChanged) {
    loadToolkit();
    Ranking::load();
    account::known.nick = "Ann";
    readProfile();
    const auto asked = [] {
        journal::calls.clear();
        RankingInternal::refreshPlayerData();
        for (int i = 0; i < 8; ++i) play_frame();
        std::string names;
        for (const Call& call : journal::calls)
            if (call.name == "fetch_ranking_trends" || call.name == "download_server_info") names += call.name[0];
        return names;
    };
    for (int i = 0; i < 5; ++i) play_frame(); // the season's own request
    EXPECT_EQ(asked(), "fd");
    EXPECT_EQ(asked(), "f") << "the first time it is asked whether he has played since";
    EXPECT_EQ(asked(), "");
    MV_MENU_PLAYER_INFO.data.qc = 5;
    EXPECT_EQ(asked(), "d");
    MV_MENU_PLAYER_INFO.ranking.wins = 1;
    EXPECT_EQ(asked(), "fd");
    EXPECT_EQ(asked(), "fd");

    // Another player starts without the first one's, also when they come after his login.
    network::reply({"fetch_ranking_trends", {}}, {"judo\t1\t2\t3\t4\t5\t"});
    RankingInternal::refreshPlayerData();
    account::known.nick = "Bob";
    readProfile();
    for (int i = 0; i < 8; ++i) play_frame();
    EXPECT_FALSE(Ranking::PlayerModRanking || Ranking::PlayerGameStats || Ranking::LastBalance);
    EXPECT_EQ(asked(), "fd");
    EXPECT_EQ(Ranking::PlayerModRanking->size(), 1);
}

// Where nobody else is, a clockwork stands in for the others.
TEST_F(Rooms, areAliveForAPlayer) {
    launch.service = true;
    clocks::step = 0.1;
    account::known.nick = "Ann";
    ASSERT_EQ(rooms::join("duel1"), "");
    const auto await = [](std::string_view text, int type = MSGTYPE::SERVER) -> std::string {
        for (int i = 0; i < 4000; ++i) {
            for (const console::Line& line : console::lines)
                if (line.type == type && line.text.find(text) != line.text.npos) return line.text;
            play_frame();
        }
        return "";
    };
    EXPECT_NE(await("You are in duel1"), "");
    const std::string result = await(" beats "), loser = result.substr(result.rfind(' ') + 1);
    for (int i = 0; i < 50; ++i) play_frame();
    EXPECT_FALSE(in_array(loser, std::vector{get_bouts()[0], get_bouts()[1]})) << "who has lost waits: " << result;
    crowd::hear("Mothwing");
    EXPECT_NE(await("Mothwing^07>", MSGTYPE::WHISPER), "");
    EXPECT_TRUE(rooms::self());
    rooms::leave();
    for (int i = 0; i < 5; ++i) play_frame();
    EXPECT_EQ(get_world_state().game_type, 0);
}
