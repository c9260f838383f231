#include "client/base/helpers.h"
#include "client/community/internal.h"
#include "client/data/downloader.h"
#include "client/data/player.h"
#include "client/rooms/rooms.h"
#include "engine/clock.h"
#include "engine/hooks.h"
#include "engine/options.h"
#include "standin/frame.h"
#include "standin/service/network.h"
#include "standin/talk/rooms.h"
#include "tests/game.h"

// What is known of the others, without screens.

namespace {

struct CommunityData : Game {
    CommunityData() { MVMenu::GetTranslation(); }
    // Names, and in which room they are.
    static void rooms(const std::map<std::string, std::string>& players) {
        for (const auto& [room, names] : players) {
            rooms::openRoom(room);
            rooms::setRoom(room, "players", names);
        }
        RoomList::load();
        refresh_roomlist();
        for (int i = 0; i < 5; ++i) play_frame();
    }
    static std::string filtered(const std::string& line) {
        std::string text = ChatIgnore::FilterInput(line).line;
        for (char& c : text)
            if (std::string_view("!@#$^&*").find(c) != std::string_view::npos) c = '.';
        return text;
    }
    static void ban(const std::string& word, int mode) {
        ChatIgnore::BanWord(word, mode);
        ChatIgnore::PopulateLists();
    }
    static std::string line(int id, const std::string& rest) { return "CLAN\t" + num(id) + "\t" + rest; }
    static std::string tags(const ClanListFilters& filters) {
        std::string all;
        for (const Clan& clan : Clans::populateClanList(filters)) all += clan.tag + " ";
        return all;
    }
};
}

// ---- Friends

TEST_F(CommunityData, friendsAreFoundInTheirRooms) {
    folder::write("data/buddies.txt", "Bob 0 0\n\n[abc]  0 0\nyan 1 2 3\nzoe\n");
    ASSERT_TRUE(Friends::Init());
    ASSERT_EQ(Friends::FriendsList.size(), 4);
    EXPECT_TRUE(Friends::isFriend("BOB"));
    EXPECT_FALSE(Friends::isFriend("[abc]bob"));

    rooms({{"r1", "[ABC]xi,\x0b[q]bob"}, {"r2", "[abc]Yan,(abc)uma,[abcd]vic"}});
    Friends::updateStates();
    std::string online;
    for (const auto* list : {&Friends::FriendsList, &Friends::ClanFriends})
        for (const FriendInfo& known : *list)
            if (known.online) online += known.username + "@" + known.room + " ";
    EXPECT_EQ(online, "Bob@r1 yan@r2 [ABC]xi@r1 (abc)uma@r2 ");

    Friends::addFriend("Eve");
    Friends::addFriend("eve");
    Friends::removeFriend("EVE");
    EXPECT_FALSE(Friends::isFriend("Eve")) << "there is only one of her";
}

// ---- The chat's filter

TEST_F(CommunityData, masksWordsAndNothingElse) {
    ban("zat", ChatIgnore::ModeAnyPart);
    ban("dog", ChatIgnore::ModeWholeWord);
    const std::pair<const char*, const char*> cases[] = {
        {"<bob>hello", "<bob>hello"},
        {"<zat>hi", "<zat>hi"},
        {"^07<bob>zat", ".07<bob>..."},
        {"zat", "..."},
        {"<bob>my zaaat likes inzatiation", "<bob>my ..... likes ......."},
        {"<bob>ZAT 2a7 z4\xD1\x82", "<bob>... ... ..."},
        {"<bob>azatc4t", "<bob>.....4t"},
        {"<bob>dog, DOG and dogma, d0g_ d06", "<bob>..., DOG and dogma, d0g_ ..."},
        {"dog", "..."},
        {"<a<bob>zat>dog", "<a<bob>zat>..."},
        {"<bob>\xFFzat\xC3", "<bob>\xFF...\xC3"},
        {"<bob>\xC3\xA9zat\xC3\xA9", "<bob>....."}, // the rest of the word has an accent
        {"", ""},
    };
    for (const auto& [line, expected] : cases) {
        EXPECT_EQ(filtered(line), expected) << line;
        EXPECT_EQ(ChatIgnore::FilterInput(line).isChanged, std::string_view(line) != expected) << line;
    }
    for (int i = 0; i < 50; ++i) EXPECT_EQ(stripColors(ChatIgnore::FilterInput("zat12").line).size(), 5);

    EXPECT_THROW(ChatIgnore::BanWord("", ChatIgnore::ModeAnyPart), std::invalid_argument);
    EXPECT_THROW(ChatIgnore::BanWord("cat", 2), std::invalid_argument);
}

TEST_F(CommunityData, masksInsultsAndNoWordThatOnlyLooksLikeOne) {
    ChatIgnore::PopulateLists();
    for (const char* insult :
         {"Shit",         "SHIT",         "shiiit", "5hit",     "Cunt",   "cunts",    "Niggers", "NIGGA", "Slut",
          "Bitches",      "MotherFucker", "wh0re",  "Assholes", "Faggot", "Retarded", "PUTA",    "Merda", "Caralho",
          "Cuz\xC3\x83O", "Нахуй",        "на хуй", "ПИЗДЕЦ",   "Бляди",  "Долбоёб",  "пидорас"}) {
        const std::string masked = filtered(std::string("<bob>") + insult);
        EXPECT_EQ(masked.find_first_not_of('.', 5), std::string::npos) << masked;
    }
    for (const char* harmless :
         {"classic assassin of Scunthorpe", "he sniggers, a niggardly fellow", "a flame retardant belt", "I scored 455",
          "Yamashita cooks shiitake", "saltwater, fodder, cocktail, Dickens", "reputation and computation",
          "Die Vorzimmerdame mit dem Ass ist nicht dick", "Türme, die emporragen", "Le train est en retard",
          "disputa enviada, deputado", "o arrombador", "Je kunt het", "дебаты, колебать, страхуй, не психуй",
          "барсука"})
        EXPECT_EQ(filtered(harmless), harmless);
}

TEST_F(CommunityData, masksLongLinesWithoutLookingBack) {
    ban("zazazazazazazazazaz", ChatIgnore::ModeAnyPart);
    ban("!", ChatIgnore::ModeAnyPart); // what masks are made of
    std::string line;
    for (int i = 0; i < 50'000; ++i) line += "za";
    EXPECT_EQ(filtered(line), ".......");
    line.clear();
    for (int i = 0; i < 20'000; ++i) line += "zaz ";
    EXPECT_EQ(filtered(line), line);
}

// ---- Clans

TEST_F(CommunityData, readsClans) {
    const std::string numbers = "1\t3\t2\t900\t3\t1\t0\t2\t";
    const auto clan = Clan::FromDataLine(line(7, "Reed\tree\t" + numbers + "ann  bob\tcid\tffffff\tBosses\tCrew\tx"));
    ASSERT_TRUE(clan);
    EXPECT_EQ(table::implode(clan->members, ","), "ann,bob,cid");
    EXPECT_EQ(clan->leaderscustom + clan->memberscustom, "BossesCrew");
    EXPECT_NEAR(clan->bgColor->r, 255 / 256., 1e-9);
    EXPECT_TRUE(clan->colorNegative);

    const auto plain = Clan::FromDataLine(line(8, "Oak\toak\t0\tnone\t2\t\t3\t1\t0\t2\t\t\t\t"));
    ASSERT_TRUE(plain);
    EXPECT_TRUE(!plain->bgColor && !plain->colorNegative && plain->members.empty() && !plain->rank);
    for (const std::string& broken :
         {line(9, "No\tno\t" + numbers + "\t\tfff\t\t\t"), line(9, "No\tno\t" + numbers + "\t\tred000\t\t\t"),
          line(9, "No\tno\t" + numbers + "\t\t"), std::string("CLAN\tx\tNo\tno\t")})
        EXPECT_FALSE(Clan::FromDataLine(broken)) << broken;
}

TEST_F(CommunityData, listsActiveClans) {
    Clans::Data = {{1, {.id = 1, .name = "b", .tag = "one", .is_official = true, .rank = 2, .is_active = 2}},
                   {2, {.id = 2, .name = "A", .tag = "two", .rank = 0, .join_mode = 1, .is_active = 2}},
                   {3, {.id = 3, .name = "c", .tag = "three", .rank = 1, .join_mode = 1, .is_active = 2}},
                   {4, {.id = 4, .name = "d", .tag = "dead", .rank = 4}},
                   {5, {.id = 5, .name = "e", .tag = "alive", .rank = 5, .is_active = 1}}};
    EXPECT_EQ(tags({}), "three one two ");
    EXPECT_EQ(tags({.desc = true}), "one three two ") << "who has no rank comes last";
    EXPECT_EQ(tags({.join_mode = 1}), "three two ");
    EXPECT_EQ(tags({.is_official = true}), "one ");
    EXPECT_EQ(tags({.sortby = "name"}), "two one three ");
    EXPECT_EQ(tags({.sortby = "is_official"}), "two three one ");
    EXPECT_EQ(tags({.sortby = "join_mode", .desc = true}), tags({.sortby = "join_mode"}));
}

TEST_F(CommunityData, aClanMayGrowIntoItsNextLevel) {
    Clans::Levels = {{1, {1, 0, 10}}, {2, {2, 100, 20}}};
    const auto hasRoom = [](int id, int level, int members) {
        return Clans::hasRoom({.id = id, .level = level, .members_total = members});
    };
    EXPECT_TRUE(hasRoom(7, 1, 19));
    EXPECT_FALSE(hasRoom(7, 1, 20));
    EXPECT_TRUE(hasRoom(7, 2, 19));
    EXPECT_FALSE(hasRoom(7, 2, 20));
    EXPECT_TRUE(hasRoom(2193, 1, 5000));
}

TEST_F(CommunityData, anErrorPageReplacesNoClans) {
    folder::write("data/clans.txt", line(7, "Reed\tree\t1\t3\t2\t900\t3\t1\t0\t2\tann\tcid\t\t\t\t"));
    Clans::load();
    EXPECT_EQ(PlayerInfoSources::clanOf(7, "cid")->isleader, true);
    EXPECT_EQ(PlayerInfoSources::clanOf(0, "ann")->name, "Reed");
    EXPECT_FALSE(PlayerInfoSources::clanOf(8, "ann"));
    network::serve("data/clans.txt", "<html>502</html>");
    EXPECT_TRUE(Clans::Download());
    EXPECT_FALSE(Clans::Download()) << "the last one was just now";
    Downloader::load();
    for (int i = 0; i < 5; ++i) play_frame();
    EXPECT_EQ(Clans::Data.size(), 1);
    clocks::setReal(clock_real() + 11);
    EXPECT_TRUE(Clans::Download());
    clocks::setReal(clock_real() + 11);
    EXPECT_FALSE(Clans::Download()) << "it is on its way";
}

// ---- Bounties

TEST_F(CommunityData, readsBountiesAndWhereTheirPlayersAre) {
    rooms({{"r1", "[x]BOB,eve"}});
    Bounty::ParseBountyData("#USERID\tPLAYER\tQC\t\t\t\t\t\n1\tBob\t300\t0\t0\t\t1\t\n1\tBob\t900\t0\t0\t\t0\t\n"
                            "2\tCid\t500\t0\t0\t\t0\t\n3\tDan\t800\t0\t7200\tann\t0\t\n4\tEve\t10\t0\t0\t\t0\n"
                            "x\tEve\t10\t0\t0\t\t0\t\n");
    std::string list;
    for (const PlayerBounty& bounty : Bounty::sorted()) list += bounty.player + num(bounty.reward) + bounty.room + " ";
    EXPECT_EQ(list, "Cid500 Bob300r1 Dan800 ");
    EXPECT_EQ(Bounty::GetTarget()->player, "Bob");
    Bounty::DataList.erase(Bounty::DataList.begin());
    EXPECT_EQ(Bounty::GetTarget()->player, "Cid");
    Bounty::DataList.clear();
    EXPECT_FALSE(Bounty::GetTarget());

    const PlayerBountyInfo info =
        Bounty::ParseUserStats("CLAIMED 0;3\nUSERTOTAL 0;x\nUSERCLAIMED 0;1\nUSERCLAIMED 0;2");
    EXPECT_EQ(info.claimed, 3);
    EXPECT_EQ(num(info.userClaimed) + num(info.userTotal), "20");
    EXPECT_FALSE(Bounty::ParseUserStats("").claimed);
}

TEST_F(CommunityData, aBountyIsSentAsThePlayerConfirmsIt) {
    const BountyOrder order("Bo;b", " 500", "for;\nfun;", "well done;");
    EXPECT_EQ(order.data(), "Bob;500;forfun;well done");
    EXPECT_EQ(order.price(), 2500);
    EXPECT_NE(order.question().find(" 500 "), std::string::npos);
    EXPECT_NE(order.question().find(" Bob?"), std::string::npos);
    EXPECT_EQ(BountyOrder("Bob", "1e2", "", ";").data(), "Bob;100;;");
    EXPECT_EQ(BountyOrder("Bob", "500", "", ";").price(), 500);
    EXPECT_EQ(BountyOrder("Bob", "50O", "", "").amount, 0);
    EXPECT_EQ(Bounty::cleanText(std::string(31, 'a') + "\xC3\xA9"), std::string(31, 'a')) << "no half of a letter";
}

// ---- Broadcasts

TEST_F(CommunityData, readsBroadcasts) {
    const auto broadcast = [](const std::string& msg, const std::string& qi = "0 0") {
        return Broadcast::FromReply("BROADCASTID 0;12\nBROADCASTUSER 0;bob\nBROADCASTMSG 0;" + msg +
                                    "\nBROADCASTQI 0;" + qi);
    };
    const std::pair<const char*, const char*> rooms[] = {{"come, /join ^04judo1!", "judo1"},
                                                         {"JO a or joi b", "b"},
                                                         {"/join a - everybody may join us", "a"},
                                                         {"join a, not joins b", "a"},
                                                         {"tonight in the dojo of Ann", ""},
                                                         {"join a. Do join !", ""},
                                                         {"join", ""},
                                                         {"jo", ""}};
    for (const auto& [msg, room] : rooms) EXPECT_EQ(broadcast(msg).room, room) << msg;

    const auto isMeant = [](const Broadcast& b) { return Broadcasts::isMeantForPlayer(b); };
    MV_MENU_PLAYER_INFO.data.qi = 60;
    EXPECT_TRUE(isMeant(broadcast("")) && isMeant(broadcast("", "60 60")) && isMeant(broadcast("", "10 x")));
    EXPECT_FALSE(isMeant(broadcast("", "10 50")) || isMeant(broadcast("", "61 0")));
    EXPECT_TRUE(isMeant(Broadcast::FromReply("BROADCASTID 0;1"))) << "without limits it is for everybody";
    EXPECT_TRUE(isMeant(broadcast("join tourney1")));
    set_option("showbroadcast", 5);
    EXPECT_FALSE(isMeant(broadcast("join tourney1")));
    EXPECT_TRUE(isMeant(broadcast("join tourney12")));
}
