#include "standin/service/quests.h"
#include "client/home/news.h"
#include "client/progress/internal.h"
#include "engine/console.h"
#include "engine/hooks.h"
#include "standin/frame.h"
#include "standin/service/account.h"
#include "standin/service/entries.h"
#include "standin/service/inbox.h"
#include "standin/service/network.h"
#include "tests/game.h"
#include <algorithm>

// What quests ask for, and how their files are read.

namespace {

struct QuestFiles : Game {
    QuestFiles() {
        account::set("nick", "Ann");
        account::refresh();
        start_game();
    }
    static void deliver(const std::string& path, const std::string& content) {
        network::serve(path, content);
        network::deliver(path);
        for (int i = 0; i < 3; ++i) play_frame();
    }
    static std::string ids(const std::optional<QuestList>& quests) {
        std::string all;
        for (const QuestRef& quest : *quests) all += num(quest->id) + (quest->canBeClaimed() ? "! " : " ");
        return all;
    }
};
}

TEST_F(QuestFiles, sortWhatIsNearestToItsEndFirst) {
    deliver("data/quest.txt", "#id\n"
                              "1\t1\t1\t4\n"
                              "2\t1\t5\t5\t0\t\n"
                              "3\t1\t1\t4\t900\n"
                              "4\t1\t1\t4\t60\n"
                              "5\t1000\t5\t5\n"   // the server rewards it by itself
                              "6\t1\tmany\t0\n"); // nothing asks for nothing
    EXPECT_EQ(ids(Quests::QuestsData), "2! 4 3 1 6 5 ");
    EXPECT_EQ(MV_MENU_QUESTS_COUNT, 1);
    const QuestRef quest = Quests::getQuestById(4);
    Quests::setQuestProgress(*quest, 100);
    EXPECT_EQ(quest->progress, 4);
    EXPECT_EQ(MV_MENU_QUESTS_COUNT, 2);

    deliver("data/quests_global.dat", "questid\ttype\n"
                                      "11\t2\tA\t4\t1\t0\t0\t1\t0\t5\tlost\n"
                                      "12\t1\tB\t4\t1\t0\t0\t1\t0\t5\tkept\t\n"
                                      "13\t1\tC\t4\t9\t0\t1\t1\t0\t5\t\t\n");
    EXPECT_EQ(ids(Quests::QuestsGlobalData), "13 12 11 ");
    EXPECT_EQ(Quests::descriptionOf(*Quests::QuestsGlobalData->at(1)), "kept");
    EXPECT_EQ(Quests::descriptionOf(*Quests::QuestsGlobalData->at(2)), "");
    EXPECT_FALSE(Quests::getQuestById(11));

    deliver("data/quest.txt", "<html>Sorry</html>");
    EXPECT_EQ(ids(Quests::QuestsData), "2! 4! 3 1 6 5 ");
}

TEST_F(QuestFiles, tellWhatIsToBeDone) {
    const std::pair<QuestData, const char*> cases[] = {
        {{.type = 1, .requirement = 1000}, "Play 1,000 games"},
        {{.type = 1, .requirement = 5, .ranked = true, .dq = QUESTS_DQ}, "Disqualify your opponent in 5 ranked games"},
        {{.type = 2, .requirement = 5, .decap = true, .ranked = true},
         "Win 5 ranked fights by decapitation in ranked fights"},
        {{.type = 2, .requirement = 5, .modid = 7, .modname = "judo", .matchmake = true, .official = true},
         "Win 5 fights in judo through matchmaking"},
        {{.type = 4, .requirement = 5, .decap = true, .official = true},
         "Decapitate your opponents 5 times in official rooms"},
        {{.type = 2, .requirement = 1, .ranked = true}, "Win 1 ranked fight"},
        {{.type = 99, .modid = 7, .modname = "judo"}, "in judo"},
    };
    for (const auto& [quest, text] : cases) EXPECT_EQ(Quests::getQuestObjective(quest), text);
    EXPECT_EQ(Quests::getQuestName({.type = 4, .decap = true, .name = "-"}), "Headhunter");
    EXPECT_EQ(Quests::getQuestName({.type = 4, .name = "My own"}), "My own");

    const QuestData few{.type = 1, .requirement = 5, .ranked = true, .dq = QUESTS_DQ},
        many{.type = 1, .requirement = 20, .ranked = true};
    loadTexts("german"); // the verb comes last
    EXPECT_EQ(Quests::getQuestObjective(few), "Lass deinen Gegner 5 gewertete Kämpfe durch Disqualifikation verlieren");
    loadTexts("arabic"); // "ranked" comes behind "fights", which are one from eleven on
    EXPECT_EQ(Quests::getQuestObjective(many), "العب 20 قتال مصنف");
}

// ---- The service that answers while the game is played

namespace {
struct PlayedQuests : Game {
    PlayedQuests() {
        launch.service = true;
        clocks::setDate(20000 * 86400LL);
        account::login("Ann");
        quests::watch();
        start_game();
        pass(60);
        close_menu();
    }
    static void pass(int frames) {
        while (frames--) play_frame();
    }
    static void endFight() {
        call_hook("end_game", GAMEOVER_TYPE::END_SCORE);
        pass(5);
    }
};
}

TEST_F(PlayedQuests, moveWithTheFightsAndPayOnce) {
    endFight();
    const QuestRef quest = Quests::getQuestById(1); // play three fights
    ASSERT_TRUE(quest);
    EXPECT_EQ(quest->progress, 1);
    EXPECT_EQ(*quests::answer({"claim_quest", {"1"}}), "GATEWAY 0; 1 This quest isn't finished yet");
    endFight();
    endFight();
    pass(1000); // one message after the other
    EXPECT_TRUE(quest->canBeClaimed());

    const int before = account::service.qc;
    Quests::claim({quest});
    Quests::claim({quest}); // it is on its way
    pass(20);
    EXPECT_EQ(account::service.qc, before + 100);
    EXPECT_EQ(Quests::getQuestById(1)->progress, 0); // it begins anew
    EXPECT_EQ(MV_MENU_PLAYER_INFO.data.qc, before + 100);
}

TEST_F(PlayedQuests, anEventsFirstRunBringsWhatItsNewsPromise) {
    folder::write("replay/run.rpl", "#ENDFRAME 400\n");
    const Call entry{"upload_event_replay", {"run", "", "GVEVNTflashcourse", "replay/run.rpl"}};
    const auto events = News::getEvents();
    const auto event = std::ranges::find_if(events, [](const auto& e) { return e.second.eventid == "flashcourse"; });
    ASSERT_NE(event, events.end());
    const int before = account::service.qc, promised = event->second.prizes.rbegin()->second.qc;
    EXPECT_GT(promised, 0);
    EXPECT_EQ(*entries::answer(entry), "SUCCESS 0;1");
    EXPECT_EQ(account::service.qc, before + promised);
    EXPECT_EQ(*entries::answer(entry), "SUCCESS 0;0");
}

TEST_F(PlayedQuests, messagesAreKeptUntilTheyAreDeleted) {
    const std::string before = *inbox::answer({"get_notifications", {"0"}}), id = before.substr(0, before.find('\t'));
    const std::string count = *inbox::answer({"get_notifications_count", {}});
    EXPECT_FALSE(inbox::answer({"get_notifications_pmtext", {id}})->empty());
    EXPECT_NE(*inbox::answer({"get_notifications_count", {}}), count);
    EXPECT_EQ(*inbox::answer({"delete_notification", {id}}), "1");
    EXPECT_EQ(*inbox::answer({"delete_notification", {id}}), "0");
    EXPECT_LT(inbox::answer({"get_notifications", {"0"}})->size(), before.size());
}
