#include "engine/network.h"
#include "client/progress/progress.h"
#include "engine/console.h"
#include "engine/downloads.h"
#include "engine/hooks.h"
#include "engine/purchases.h"
#include "standin/frame.h"
#include "standin/service/account.h"
#include "standin/service/battlepass.h"
#include "standin/service/market.h"
#include "standin/service/network.h"
#include "standin/talk/console.h"
#include "tests/game.h"
#include <algorithm>

namespace {
using Texts = std::vector<std::string>;

struct Network : Game {
    Texts events; // as the client sees them
    Network() {
        add_hook("network_complete", "test", [this] { events.push_back("complete " + get_network_response()); });
        add_hook("network_error", "test", [this] { events.push_back("error " + get_network_error()); });
        add_hook("downloader_complete", "test", [this](const std::string& path) {
            events.push_back(path + ": " + folder::read(path).value_or("missing"));
        });
    }
    Texts frame() {
        events.clear();
        play_frame();
        return events;
    }
};
}

TEST_F(Network, tasksRunOneAfterTheOther) {
    network::reply({"get_latest_version", {}}, {"5.80"});
    network::reply({"fetch_replay_comments", {"7"}}, {"no such replay", true});
    EXPECT_EQ(get_network_task(), 0);
    get_latest_version();
    fetch_replay_comments(7);
    fetch_replay_comments(8);
    EXPECT_NE(get_network_task(), 0);
    EXPECT_EQ(frame(), Texts{"complete 5.80"});
    EXPECT_EQ(frame(), Texts{"error no such replay"});
    EXPECT_EQ(get_network_response(), "");
    EXPECT_NE(get_network_task(), 0);
    EXPECT_EQ(frame(), Texts{"complete "});
    EXPECT_EQ(get_network_task(), 0);
    EXPECT_EQ(frame(), Texts());
}

TEST_F(Network, aTaskNeverEndsInTheFrameThatStartsIt) {
    for (const char* event : {"mouse_move", "draw2d"}) {
        add_hook(event, "start", [&] {
            remove_hooks("start");
            get_latest_version();
        });
        events.clear();
        play_frame([] { call_hook("mouse_move", 1, 1); });
        EXPECT_EQ(events, Texts()) << event;
        EXPECT_EQ(frame(), Texts{"complete "}) << event;
    }
}

TEST_F(Network, aHandlerMayStartTheNextTask) {
    network::reply({"download_server_info", {"first"}}, {"1"});
    network::reply({"download_server_info", {"second"}}, {"2"});
    remove_hook("network_complete", "test");
    add_hook("network_complete", "request", [&] {
        remove_hooks("request");
        EXPECT_EQ(get_network_task(), 0);
        download_server_info("second");
    });
    add_hook("network_complete", "test", [&] { events.push_back(get_network_response()); });
    download_server_info("first");
    EXPECT_EQ(frame(), Texts{"1"});
    EXPECT_EQ(frame(), Texts{"2"});
}

TEST_F(Network, quietCallsRaiseNothing) {
    account::service.qc = 500;
    account::service.seconds = 60;
    update_qc_balance();
    EXPECT_EQ(get_network_task(), 0);
    EXPECT_EQ(get_master().master.qc, 0);
    EXPECT_EQ(frame(), Texts());
    EXPECT_EQ(get_master().master.qc, 500);
    EXPECT_EQ(get_master().master.seconds, 0);
    refresh_reward();
    frame();
    EXPECT_EQ(get_master().master.seconds, 60);
}

TEST_F(Network, answersAreKeptBackAndLetGo) {
    network::hold({"download_server_info", {"battlepass*"}});
    download_server_info("battlepass&get=levels");
    EXPECT_EQ(frame(), Texts());
    network::reply({"download_server_info", {"battlepass&get=levels"}}, {"LEVEL"});
    network::free({"download_server_info", {}});
    EXPECT_EQ(frame(), Texts{"complete LEVEL"});
}

TEST_F(Network, repliesFindEncodedValues) {
    network::reply({"download_server_info", {"bountystats&username=Ann & Bob"}}, {"both"});
    download_server_info("bountystats&username=Ann %26 Bob");
    EXPECT_EQ(frame(), Texts{"complete both"});
}

TEST_F(Network, uploadsNeedTheirFile) {
    folder::write("replay/my replays/run.rpl", "FRAME 0;");
    upload_replay("run", "", "", "replay/my replays/run.rpl");
    EXPECT_EQ(frame(), Texts{"complete "});
    upload_replay("run", "", "", "/etc/passwd");
    EXPECT_EQ(frame(), Texts{"error Can't read the file /etc/passwd"});
    upload_item_texture(5, (launch.home / "none.tga").string());
    EXPECT_EQ(frame()[0].substr(0, 26), "error Can't read the file ");
    upload_item_texture(5, (launch.home / "replay/my replays/run.rpl").string()); // picked, so it may lie anywhere
    EXPECT_EQ(frame(), Texts{"complete "});
}

TEST_F(Network, downloadsAreListedUntilTheyArrive) {
    network::serve("data/clans.txt", "old");
    network::serve("data/clanlevels.txt", "new");
    folder::write("data/clans.txt", "old");
    folder::write("data/clanlevels.txt", "old");
    download_clan();
    EXPECT_EQ(get_downloads(), (Texts{"data/clanlevels.txt", "data/clanachievements.txt"}));
    EXPECT_EQ(frame(), Texts{"data/clanlevels.txt: new"});
    EXPECT_EQ(get_downloads(), Texts());
    download_clan();
    EXPECT_EQ(frame(), Texts());
}

TEST_F(Network, announcedFilesAreListedAfterTheHandlers) {
    network::serve("data/news.txt", "NEWSID 0;1");
    size_t inHandler = 9, beforeDrawing = 9;
    add_hook("network_complete", "look", [&] { inHandler = get_downloads().size(); });
    add_hook("pre_draw", "look", [&] { beforeDrawing = get_downloads().size(); });
    download_server_file("news&ver=5.72&build=1", 0);
    EXPECT_EQ(frame(), Texts{"complete SUCCESS 0;"});
    EXPECT_EQ(inHandler, 0u);
    EXPECT_EQ(beforeDrawing, 1u);
    EXPECT_EQ(frame(), Texts{"data/news.txt: NEWSID 0;1"});
    download_server_file("news", 0);
    frame();
    EXPECT_EQ(beforeDrawing, 0u);
}

TEST_F(Network, requestsAnnounceTheirFiles) {
    const struct {
        const char* request;
        int mode;
        Texts files;
    } cases[] = {
        {"get_icon&itemid=9042", 0, {"data/textures/store/items/9042.tga"}},
        {"customtexture&invid=7", 0, {"data/textures/store/inventory/7.tga"}},
        {"marketplace&user=Ann&shop_image", 0, {"data/textures/store/market/ann.tga"}},
        {"marketplace&featured", 0, {"data/textures/store/market/Bob.tga"}},
        {"get_event_image&name=race.tga", 0, {"data/textures/menu/promo/race.tga"}},
        {"get_event_replay&name=opener", 0, {"replay/system/events/opener.rpl"}},
        {"tutorial_2&language=english", 0, {"data/tutorials/tutorial2.dat", "data/tutorials/tutorial2_english.txt"}},
        {"tutorial_race",
         0,
         {"data/script/events/race.dat", "data/script/events/race_english.txt", "data/mod/system/events/race.mvm"}},
        {"1234_2", 1, {"data/models/store/1234_2.obj", "data/models/store/1234_obj.tga"}},
        {"get_icon&itemid=../../../custom.cfg%00", 0, {}},
        {"tutorial_../../x", 0, {}},
        {"", 0, {}},
    };
    network::reply({"download_server_file", {"marketplace&featured"}}, {"TITLE 0;Shop\tUSER 0;Bob\tDESC 0;All"});
    for (const auto& [request, mode, files] : cases) {
        download_server_file(request, mode);
        frame();
        EXPECT_EQ(get_downloads(), files) << request;
        frame();
    }
    network::reply({"download_server_file", {}}, {"ERROR 0;No icon"});
    download_server_file("get_icon&itemid=9042", 0);
    frame();
    EXPECT_EQ(get_downloads(), Texts());
}

TEST_F(Network, namesStayInTheirFolder) {
    for (const char* name : {"../../profile", "a/b", "", ".."}) {
        download_mod(name);
        download_replay(1, name);
        download_head(name);
    }
    network::download({"../outside", "/etc/passwd"});
    EXPECT_EQ(get_downloads(), Texts());
    download_head("Ann");
    EXPECT_EQ(get_downloads(), (Texts{"custom/ann/head.tga", "custom/ann/item.dat"}));
}

TEST_F(Network, aHandlerMayListAndClearDownloads) {
    for (const char* file : {"data/store.txt", "data/store_obj.txt", "data/quest.txt"}) network::serve(file, "x");
    add_hook("downloader_complete", "next", [&](const std::string& path) {
        if (path == "data/store.txt") clear_download(), download_quest("ann");
    });
    download_morvashop();
    EXPECT_EQ(frame(), (Texts{"data/store.txt: x", "data/store_obj.txt: x"}));
    EXPECT_EQ(frame(), Texts{"data/quest.txt: x"});
}

TEST_F(Network, aServedFileMayArriveUnasked) {
    network::serve("data/news.txt", "same");
    folder::write("data/news.txt", "same");
    network::deliver("data/news.txt");
    EXPECT_EQ(events, Texts{"data/news.txt: same"});
    network::hold({"data/store.txt", {}});
    network::serve("data/store.txt", "x");
    download_morvashop();
    EXPECT_EQ(frame(), Texts());
    EXPECT_EQ(get_downloads(), Texts{"data/store.txt"});
    network::free({"data/store.txt", {}});
    EXPECT_EQ(frame(), Texts{"data/store.txt: x"});
}

namespace {
// The game as it is played, against a server with the test's own files.
struct Online : Network {
    const std::filesystem::path shipped = launch.game;
    Online() {
        launch.service = true;
        launch.game = launch.home / "shipped";
        clocks::setDate(20000 * 86400LL);
    }
    std::string answer() {
        for (const std::string& seen : frame())
            if (seen.starts_with("complete ")) return seen;
        return "";
    }
};
}

TEST_F(Online, theMostTellingFileAnswers) {
    const std::string replies = "shipped/service/replies/";
    folder::write(replies + "download_server_info/bountystats&username=Ann & Bob.txt", "both\n\n");
    folder::write(replies + "download_server_info/bountystats&username.txt", "somebody");
    folder::write(replies + "download_server_info/bountystats.txt", "all");
    folder::write(replies + "download_server_info.txt", "anything");
    folder::write(replies + "report_player/Bob&0.txt", "taken");
    const std::pair<const char*, const char*> cases[] = {{"bountystats&username=Ann %26 Bob", "complete both\n"},
                                                         {"bountystats&username=../Eve", "complete somebody"},
                                                         {"bountystats&page=2", "complete all"},
                                                         {"", "complete anything"},
                                                         {"../download_server_info", "complete anything"}};
    for (const auto& [request, expected] : cases) {
        download_server_info(request);
        EXPECT_EQ(answer(), expected) << request;
    }
    report_player("Bob", "0", "He kicks", "");
    EXPECT_EQ(answer(), "complete taken");
    report_player("Eve", "0", "", "");
    EXPECT_EQ(answer(), "complete ");
}

TEST_F(Online, aRequestForFilesTellsWhetherTheyCome) {
    folder::write("shipped/service/files/data/textures/store/items/9042.tga", "picture");
    download_server_file("get_icon&itemid=9042", 0);
    EXPECT_EQ(answer(), "complete SUCCESS 0;");
    EXPECT_EQ(frame(), Texts{"data/textures/store/items/9042.tga: picture"});
    download_server_file("get_icon&itemid=9043", 0);
    EXPECT_TRUE(answer().starts_with("complete ERROR 0;"));
    EXPECT_EQ(get_downloads(), Texts());
}

TEST_F(Online, whatIsShippedIsUnderstood) {
    launch.game = shipped;
    get_latest_version();
    EXPECT_EQ(answer(), "complete " + MORVANTA_VERSION);
    account::login("Ann");
    EXPECT_GT(get_master().master.qc, 0);
    EXPECT_FALSE(std::filesystem::exists(launch.home / "stderr.txt"));
}

TEST_F(Online, purchasesArePaidOnce) {
    folder::write("shipped/service/replies/login.txt", "qc 700\nst 1\n");
    buy_qc("42:500");
    EXPECT_TRUE(answer().starts_with("complete ERROR 0;")); // nobody is logged in
    account::login("Ann");
    buy_qc("42:500");
    EXPECT_EQ(answer(), "complete SUCCESS 0;101");
    for (const char* bad : {"42:500", "42:-5", "42:0.5", "42", ":", "", "42:1e99"}) {
        buy_qc(bad);
        EXPECT_TRUE(answer().starts_with("complete ERROR 0;")) << bad;
    }
    buy_st("43:1");
    EXPECT_EQ(answer(), "complete SUCCESS 0;102");
    EXPECT_EQ(get_master().master.qc, 700);
    update_qc_balance();
    frame();
    EXPECT_EQ(get_master().master.qc, 200);
    EXPECT_EQ(get_master().master.st, 0);
}

TEST_F(Online, aRequestTakesTheCheapestOffer) {
    const auto sale = [](std::string id, std::string price) {
        return id + "\t1\t1\t11\t7\tBob\t2030-01-01\t" + price + "\t0\t0\t0\t0\t0\t0\t0\t\n";
    };
    folder::write("shipped/service/replies/login.txt", "qc 1000\n");
    folder::write("shipped/service/market.txt", sale("1", "450") + sale("2", "300") + sale("3", "350"));
    account::login("Ann");
    const auto ask = [](const char* price) {
        return market::answer({"open_dialog_box", {"301", "", "11:" + std::string(price) + ":0:0:0"}}).value_or("");
    };
    EXPECT_TRUE(ask("400").ends_with("It waits in your inventory."));
    EXPECT_EQ(account::service.qc, 700);
    EXPECT_TRUE(ask("100").ends_with("what you are looking for."));
    EXPECT_EQ(account::service.qc, 600);
    const std::string left = market::answer({"download_server_info", {"marketplace&offers"}}).value_or("");
    EXPECT_EQ(std::ranges::count(left, '\n'), 3);
}

TEST_F(Online, accountsAreKept) {
    int logins = 0;
    add_hook("login", "test", [&] { ++logins; });
    folder::write("shipped/service/replies/login.txt", "qc 700\nelo 1600.5\nclan_name Two words\n");
    account::login("Ann");
    buy_qc("42:500");
    frame();
    account::login("../Eve");
    EXPECT_EQ(get_master().master.nick, "Ann");
    account::login("Bob");
    EXPECT_EQ(get_master().master.qc, 700);
    account::login("ann");
    EXPECT_EQ(logins, 3);
    account::service = account::known = {};
    account::resume();
    const PlayerMasterInfo ann = get_master().master;
    EXPECT_EQ(ann.nick, "Ann");
    EXPECT_EQ(ann.qc, 200);
    EXPECT_EQ(ann.elo, 1600.5);
    EXPECT_EQ(ann.clan_name, "Two words");
    initiate_delete_account();
    frame();
    EXPECT_EQ(get_master().master.nick, "");
    account::login("Ann");
    EXPECT_EQ(get_master().master.qc, 700);
}

TEST_F(Online, theLoginRewardComesOnceADay) {
    folder::write("data/script/system/loginrewards.txt", "REWARD\t1\t0\t50\t0\t\nREWARD\t2\t1\t0\t2528\t\n");
    const auto claim = [&](int day) {
        clocks::setDate((20000 + day) * 86400LL + 3600);
        claim_reward();
        const std::string reply = answer();
        update_qc_balance(true);
        frame();
        const PlayerMasterInfo& me = account::known;
        return reply + ", " + std::to_string(me.days) + " days, " + std::to_string(me.qc) + " QC, " +
               std::to_string(me.st) + " ST";
    };
    account::login("Ann");
    EXPECT_EQ(get_master().master.available, 1);
    EXPECT_EQ(claim(0), "complete REWARDS 0; 0 0 0, 1 days, 50 QC, 0 ST");
    EXPECT_EQ(get_master().master.available, 0);
    EXPECT_EQ(get_master().master.seconds, 82800);
    EXPECT_EQ(claim(0), "complete REWARDS 0; 1 0 0, 1 days, 50 QC, 0 ST");
    EXPECT_EQ(claim(1), "complete REWARDS 0; 0 0 0, 2 days, 50 QC, 1 ST");
    EXPECT_EQ(claim(4), "complete REWARDS 0; 0 0 0, 1 days, 100 QC, 1 ST"); // a missed day begins anew
}

TEST_F(Online, theBattlePassGivesEachRewardOnce) {
    folder::write("shipped/service/replies/login.txt", "st 5\n");
    folder::write("shipped/service/replies/battlepass.txt", "BPUSER\t0\t45\t0\t0\t3\t0\n");
    folder::write("shipped/service/replies/download_server_info/battlepass&get=levels.txt",
                  "LEVEL\n1\t50\t50\t100\t0\t0\t0\t0\t7\n2\t50\t100\t0\t2\t8\t30\t0\t0\n");
    account::login("Ann");
    const auto claim = [&] {
        battlepass_claim_reward();
        const std::string reply = answer();
        const PlayerMasterInfo& me = account::service;
        return reply.substr(9, 12) + ": " + std::to_string(me.qc) + " QC, " + std::to_string(me.st) + " ST";
    };
    EXPECT_EQ(claim(), "GATEWAY 0; 1: 0 QC, 5 ST"); // no level is reached
    battlepass::earn(10);
    EXPECT_EQ(claim(), "GATEWAY 0; 0: 100 QC, 5 ST");
    open_dialog_box(BATTLEPASS_PURCHASE_LEVEL, "", "1", true); // not the price
    dialog::answer(true);
    EXPECT_TRUE(answer().starts_with("complete GATEWAY 0; 1"));
    open_dialog_box(BATTLEPASS_PURCHASE_LEVEL, "", "3", true);
    dialog::answer(true);
    EXPECT_EQ(answer(), "complete GATEWAY 0; 0");
    EXPECT_EQ(claim(), "GATEWAY 0; 0: 100 QC, 4 ST");
    battlepass::openPremium();
    EXPECT_EQ(claim(), "GATEWAY 0; 0: 130 QC, 4 ST"); // of both levels
    EXPECT_EQ(claim(), "GATEWAY 0; 1: 130 QC, 4 ST");
    download_server_info("battlepass&username=Ann");
    EXPECT_TRUE(answer().starts_with("complete BPUSER\t2\t100\t1\t2\t3\t"));
}

TEST_F(Online, phonesSellThroughTheirStore) {
    add_hook("purchase_status", "test",
             [&](bool success, int error) { events.push_back(std::to_string(success) + std::to_string(error)); });
    register_platform_mtx({42});
    EXPECT_EQ(get_platform_item_price(42), "");
    EXPECT_EQ(buy_platform_mtx(42), std::nullopt);
    choose_platform("android");
    EXPECT_NE(get_platform_item_price(42), "");
    EXPECT_EQ(get_platform_item_price(43), "");
    EXPECT_EQ(get_purchase_done(), PurchaseCompleteState::PURCHASE_UNKNOWN);
    EXPECT_EQ(buy_platform_mtx(42), 0);
    EXPECT_EQ(frame(), Texts()) << "the store asks first";
    dialog::answer(true);
    EXPECT_EQ(events, Texts{"10"});
    EXPECT_EQ(get_purchase_done(), PurchaseCompleteState::PURCHASE_COMPLETE);
    EXPECT_EQ(get_purchase_message(), "finalized");
    network::reply({"buy_platform_mtx", {"42"}}, {"12"});
    EXPECT_EQ(buy_platform_mtx(42), 12);
    EXPECT_EQ(frame(), Texts());
}

TEST_F(Online, aCancelledPurchaseOnSteamIsntTheLastOne) {
    launch.steam = true;
    run_cmd("steam purchase 42");
    dialog::answer(true);
    EXPECT_EQ(get_purchase_done(), PurchaseCompleteState::PURCHASE_COMPLETE);
    run_cmd("steam purchase 43");
    dialog::answer(false);
    EXPECT_EQ(get_purchase_done(), PurchaseCompleteState::PURCHASE_ERROR);
}

TEST_F(Network, aTaskWaitsForTheDialogBox) {
    network::reply({"open_dialog_box", {"9"}}, {"GATEWAY 0; 0"});
    get_latest_version();
    open_dialog_box(9, "Upgrade?", "77", true);
    update_qc_balance();
    account::service.qc = 5;
    EXPECT_EQ(frame(), Texts());
    EXPECT_EQ(get_master().master.qc, 5); // nobody waits for this one
    dialog::answer(true);
    EXPECT_EQ(frame(), Texts{"complete "});
    EXPECT_EQ(frame(), Texts{"complete GATEWAY 0; 0"});
}
