#include "client/base/text.h"
#include "client/data/downloader.h"
#include "client/data/player.h"
#include "client/data/texts.h"
#include "client/data/webpage.h"
#include "client/menu/menu.h"
#include "client/menu/widgets.h"
#include "client/rooms/flags.h"
#include "engine/hooks.h"
#include "engine/network.h"
#include "standin/frame.h"
#include "standin/input.h"
#include "standin/service/account.h"
#include "standin/service/network.h"
#include "standin/talk/console.h"
#include "tests/game.h"
#include <algorithm>
#include <stdexcept>

namespace {

struct Services : Game {
    std::string log;

    Services() {
        WIN_W = 1280;
        WIN_H = 720;
    }
    // The answer as its callbacks see it.
    RequestCallback note(const std::string& what) {
        return [this, what](const PromiseRef& promise) {
            log += what + (promise->failed ? " failed " + get_network_error() : " " + get_network_response()) + "; ";
        };
    }
    PromiseRef ask(const std::string& what) {
        return Request::queue([what] { download_server_info(what); }, what, note(what), note(what));
    }
    std::string after(int frames) {
        log.clear();
        while (frames--) play_frame();
        return log;
    }
    static void say(const std::string& what, const std::string& answer, bool failed = false) {
        network::reply({"download_server_info", {what}}, {answer, failed});
    }
    static void line(const std::string& player, const std::string& lines) {
        folder::write("custom/" + player + "/item.dat", lines);
    }
};
}

// ---- Requests

TEST_F(Services, requestsRunOneByOneAndReadTheirOwnReplies) {
    say("a", "1");
    say("b", "no such thing", true);
    say("c", "3");
    const PromiseRef a = ask("a"), b = ask("b");
    const PromiseRef broken = Request::queue([] { throw std::runtime_error("no"); }, "broken", {},
                                             [this] {
                                                 log += "broken; ";
                                                 ask("c");
                                             });
    const PromiseRef careless = Request::queue([] { download_server_info("d"); }, "d", [] { throw ScriptError("x"); });
    EXPECT_FALSE(a->ready);
    EXPECT_EQ(after(12), "a 1; b failed no such thing; broken; c 3; ");
    EXPECT_TRUE(a->ready && b->ready && broken->ready && careless->ready);
    EXPECT_TRUE(!a->failed && b->failed && broken->failed && !careless->failed);
    EXPECT_NE(folder::read("stderr.txt")->find("x"), std::string::npos);

    const PromiseRef none = Request::queue(nullptr, "none", note("none"), note("none"));
    EXPECT_TRUE(none->ready && none->failed && none->id.empty());
    EXPECT_EQ(after(3), "");
}

TEST_F(Services, aRequestThatIsStartedByHandKeepsItsReply) {
    say("queued", "1");
    say("by hand", "2");
    download_server_info("by hand");
    Request::make("netrequest", note("by hand"));
    ask("queued");
    EXPECT_EQ(after(5), "by hand 2; queued 1; ");

    ask("queued"); // is on its way when the other one starts
    play_frame();
    Request::make("netrequest", note("by hand"));
    download_server_info("by hand");
    EXPECT_EQ(after(5), "queued 1; by hand 2; ");
}

TEST_F(Services, theReplyOfARequestThatWasGivenUpReachesNobody) {
    say("late", "1");
    say("next", "2");
    network::hold({"download_server_info", {"late"}});
    const PromiseRef late = ask("late");
    ask("next");
    play_frame();
    Request::finalize("next"); // waits for its turn, and keeps it
    EXPECT_TRUE(Request::cancelCurrentRequest());
    EXPECT_FALSE(Request::cancelCurrentRequest());
    EXPECT_EQ(after(3), "");
    network::free({"download_server_info", {"late"}});
    EXPECT_EQ(after(5), "next 2; ");
    EXPECT_FALSE(late->ready);
}

TEST_F(Services, theDialogBoxIsAnsweredByThePointer) {
    MVMenu::load(); // covers the window meanwhile
    struct Case {
        const char* what;
        bool yes;
        double x;
        const char* outcome;
    };
    const auto play = [this](const Case& c, auto&& open) {
        log.clear();
        open();
        play_frame();
        ASSERT_TRUE(dialog::isOpen()) << c.what;
        dialog::answer(c.yes);
        input::move(c.x, 100);
        clocks::step = 0.5;
        for (int i = 0; i < 9; ++i) play_frame();
        EXPECT_EQ(log, c.outcome) << c.what;
    };
    const auto add = [this](const char* text) { return [this, text] { log += text; }; };

    for (const Case& c : {Case{"yes", true, 900, "opening; yes; sold done; next ; "},
                          {"no", false, 300, "opening; no; next ; "},
                          {"yes, but the pointer was moved", true, 300, "opening; yes; sold done; next ; "},
                          {"no, but the pointer was moved", false, 900, "opening; yes; no; next ; "},
                          {"no, in the very middle", false, 640, "opening; yes; no; next ; "}})
        play(c, [&] {
            network::reply({"open_dialog_box", {"300"}}, {"done"});
            Request::act({.action = 300,
                          .message = "Sell?",
                          .name = "sell",
                          .owner = UIElement::make({}),
                          .changes = add("sold "),
                          .outcome =
                              [](const std::string& reply) {
                                  return ActionOutcome{reply, true};
                              },
                          .done = [this](const ActionOutcome& outcome) { log += outcome.text + "; "; },
                          .cancelled = add("no; "),
                          .opening = add("opening; "),
                          .confirmed = add("yes; ")});
            ask("next");
        });
    for (const Case& c :
         {Case{"yes", true, 641, "yes; "}, {"no", false, 639, "no; "}, {"the middle is a no", false, 640, "no; "}})
        play(c, [&] { DialogAnswer::ask(2, "Activate?", "501", add("yes; "), add("no; ")); });
}

// ---- Texts

TEST_F(Services, aLanguageLacksNothingThatEnglishHas) {
    const std::string languages = "data/script/system/language/";
    folder::write(languages + "english.txt", "# A comment\tx\r\nONE\tone\r\nTWO\ttwo\tignored\nlanguage\tno\nBARE\n");
    folder::write(languages + "hebrew.txt", "ONE\tאב 12\nBARE\t\nLONG\tאב גד\\nהו זח טי\n");
    EXPECT_TRUE(MVMenu::GetTranslation());
    EXPECT_EQ(tr("ONE") + tr("TWO") + tr("BARE") + tr("# A comment") + tr("THREE"), "onetwo");
    EXPECT_TRUE(hasText("BARE") && !hasText("THREE"));
    EXPECT_EQ(MVMenu::textLanguage(), "english");

    EXPECT_TRUE(MVMenu::GetTranslation("hebrew"));
    EXPECT_EQ(asSeen(tr("ONE")), "12 בא") << "as it is seen from the left";
    EXPECT_EQ(asSeen(tr("ONE") + " Ann, " + tr("ONE")), "12 בא ,Ann 12 בא") << "joined texts follow each other";
    EXPECT_EQ(asSeen("Ann " + tr("ONE")), "12 בא Ann") << "whatever they begin with";
    EXPECT_EQ(tr("TWO"), "two");
    EXPECT_EQ(textAdapt(tr("LONG"), FONTS::MEDIUM, 1, 60), (std::vector<std::string>{"אב גד\n", "הו זח ", "טי"}));
    EXPECT_EQ(FONTS::BIG + FONTS::MEDIUM, 8);
    EXPECT_EQ(LEFT + LEFTBOT + LEFTMID, RIGHT + RIGHTBOT + RIGHTMID);

    EXPECT_TRUE(MVMenu::GetTranslation("french")) << "there is no such file";
    EXPECT_EQ(tr("ONE"), "one");
    EXPECT_EQ(FONTS::BIG + FONTS::MEDIUM + LEFT + LEFTBOT + LEFTMID, 0 + 2 + 0 + 3 + 6);

    folder::remove(languages + "english.txt");
    MV_MENU_MAIN_ISOPEN = 1;
    EXPECT_FALSE(MVMenu::GetTranslation());
    EXPECT_NE(console::lines[0].text.find("Localization data not found"), std::string::npos);
    folder::write(languages + "english.txt", "ONE\tagain\n");
    EXPECT_TRUE(MVMenu::GetTranslation()) << "the next opening tries again";
    EXPECT_EQ(tr("ONE"), "again");
}

// ---- Players

TEST_F(Services, aNameIsPartedFromItsClan) {
    const char* cases[][3] = {{"[AB_1]john", "john", "AB1"},
                              {"(x)y[z]w", "w", "z"},
                              {"john", "john", ""},
                              {"[a][b]john", "john", "a"},
                              {"[john", "[john", ""},
                              {"]x[ (c) eve", " eve", "c"},
                              {"[[ab]john", "john", "ab"},
                              {"{Ünï x}a", "a", "nx"},
                              {"", "", ""},
                              {"[x]", "", "x"},
                              {"old [x] a", " a", "x"}};
    for (const auto& [raw, name, tag] : cases) {
        const PlayerInfo player = PlayerInfo::Get(raw);
        EXPECT_EQ(player.username, name) << raw;
        EXPECT_EQ(player.clan.tag, tag) << raw;
        EXPECT_FALSE(player.isCurrentUser);
    }
}

TEST_F(Services, beltsFollowFromQi) {
    MVMenu::GetTranslation(); // has the belts' names
    const std::pair<double, const char*> cases[] = {{-5, ""},
                                                    {-1, " White"},
                                                    {0, "White Yellow"},
                                                    {19, "White Yellow"},
                                                    {20, "Yellow Orange"},
                                                    {1999, "Black 2nd Dan Black"},
                                                    {999999, "One Elite"},
                                                    {5e6, "Elite"}};
    for (const auto& [qi, belts] : cases) {
        const PlayerInfoBelt belt = PlayerInfo::getBeltFromQi(qi);
        EXPECT_EQ(belt.name() + (belt.nextBelt ? " " + belt.nextBelt->name() : ""), belts) << qi;
    }
    EXPECT_EQ(PlayerInfo::getBeltFromQi(30).icon, "../textures/menu/belts/yellow.tga");
    EXPECT_EQ(PlayerInfo::getBeltFromQi(30).maxQi, 49);
}

TEST_F(Services, othersAreKnownByTheirCustomsFile) {
    MVMenu::GetTranslation(); // has the belts' names
    account::service = {.nick = "[TAG]Ann", .elo = 1650, .season_win = 6, .season_lose = 4, .qc = 10, .qi = 20};
    account::refresh();
    const PlayerInfo me = PlayerInfo::Get(PLAYERINFO_SCOPE_GENERAL);
    EXPECT_EQ(me.username + me.data.belt->name() + num(me.data.qc), "AnnYellow10");

    line("bob", "QC 0;1500 20\nBELT 0; 1000 \nCLAN 0;7 XYZ\nCLAN 0;8 OLD\n");
    PlayerInfoSources::clanOf = [](int clan, const std::string& player) {
        return std::optional(PlayerInfoSources::ClanMember{num(clan) + " of " + player, clan == 7});
    };
    PlayerInfo bob = PlayerInfo::Get("[b]Bob", PLAYERINFO_SCOPE_GENERAL);
    EXPECT_EQ(num(bob.data.qc) + " " + num(bob.data.st) + " " + bob.data.belt->name(), "1500 20 Black");
    bob.getClan();
    EXPECT_EQ(num(bob.clan.id) + bob.clan.tag + bob.clan.name, "7XYZ7 of Bob");
    EXPECT_TRUE(bob.clan.isleader);

    line("bob", "CLAN 0;0\nQC 0;15x 3\nBELT 0;many");
    bob.getUserData();
    EXPECT_EQ(num(bob.data.qc) + num(bob.data.st) + bob.data.belt->name(), "00White");
    EXPECT_EQ(bob.getClan().name, "") << "the file says that he is in none";
    EXPECT_EQ(PlayerInfo::Get("[E]Eve").getClan().name, "0 of Eve") << "without a file the members are searched";
    EXPECT_EQ(PlayerInfo::Get("").getClan().name, "");
    EXPECT_FALSE(PlayerInfo::Get("../bob", PLAYERINFO_SCOPE_GENERAL).data.belt);

    const auto silver = std::make_shared<RankingTier>(RankingTier{"Silver", "", 0, 1700});
    const auto gold = std::make_shared<RankingTier>(RankingTier{"Gold", "", 1700, 100000});
    RankedSeason season{{silver, gold}, std::make_shared<RankingTier>(RankingTier{"Qualifying"}), 10};
    PlayerInfoSources::rankedSeason = [&season] { return &season; };
    const auto tier = [&bob] {
        bob.getRanking();
        return bob.ranking.tier->title + num(*bob.ranking.nextTierElo);
    };
    EXPECT_EQ(tier(), "Silver1700");
    account::known.elo = 1700;
    EXPECT_EQ(tier(), "Gold0");
    season.QualificationMatches = 11;
    EXPECT_EQ(tier(), "Qualifying0");
    PlayerInfoSources::rankedSeason = nullptr;
    PlayerInfoSources::clanOf = nullptr;
}

TEST_F(Services, customsAreReadWithoutTrustingThem) {
    PlayerInfo ann = PlayerInfo::Get("Ann");
    const auto& customs = ann.getItems(PLAYERINFO_CSCOPE_ALL);
    EXPECT_EQ(customs.colors.force, COLORS::HOLD);

    line("ann",
         "FORCOL 0;0 30\nRELCOL 0;0 0\nGRADCOL1 0;0 31\nGRADCOL2 0;0 9999\nBODCOL 0;0 0 1 32\r\n"
         "TEXBODY 0; 0 1 1 1 0\nTEXGUI 0; 1 0\n"
         "OBJ4 0; 1 12 255 1 0 1 0\nOBJJOINT19 0; 1 5\nOBJ3 0; 0 1 1 1 1 1 1\n"
         "EFFECT0 0; 1 4 40 0.5 2\nEFFECT3 0; 1 2 x\n"
         "OBJ21 0; 1 1 1 1 1 1 1\nOBJ99999999999 0; 1 1 1\nOBJ 0; 1 9 9 1 1 1 1\nEFFECT7 0; 1 1\nEFFECT 0;\n 0;\n0;");
    ann.getItems(PLAYERINFO_CSCOPE_ALL);
    EXPECT_EQ(customs.colors.force, 30);
    EXPECT_EQ(customs.colors.relax, COLORS::RELAX);
    EXPECT_EQ(customs.colors.pgrad, 31);
    EXPECT_EQ(customs.colors.sgrad, 0) << "there is no such colour";
    EXPECT_EQ(customs.colors.torso, 32);
    EXPECT_TRUE(customs.textures.body[BODYPARTS::HEAD] && customs.textures.body[BODYPARTS::GROIN]);
    EXPECT_EQ(std::ranges::count(customs.textures.body, true), 2);
    EXPECT_TRUE(customs.textures.gui.logo && !customs.textures.gui.splatter && !customs.textures.gui.header);
    const PlayerCustomObject& groin = customs.objs.body[BODYPARTS::GROIN];
    EXPECT_TRUE(groin.equipped && groin.textured && !groin.dynamic && groin.partless && !groin.ghosted);
    EXPECT_EQ(groin.colorid, 12);
    EXPECT_TRUE(customs.objs.joint[JOINTS::L_ANKLE].equipped);
    EXPECT_EQ(std::ranges::count(customs.objs.body, true, &PlayerCustomObject::equipped), 1);
    EXPECT_EQ(customs.effects.force.glowColor, 40);
    EXPECT_EQ(customs.effects.force.ditherPixelSize, 2);
    EXPECT_EQ(customs.effects.head.id, 2);
    EXPECT_EQ(customs.effects.relax.id, 0);

    ann.getItems(PLAYERINFO_CSCOPE_TEXTURES);
    EXPECT_TRUE(customs.textures.body[0]);
    EXPECT_EQ(customs.colors.force, COLORS::HOLD);
}

TEST_F(Services, warningsStandAboveWhatElseIsToldOfAnAccount) {
    MVMenu::GetTranslation();
    const auto rowsOf = [this](std::optional<std::string> player, const std::string& reply) {
        network::reply({"get_player_userinfo", {player.value_or("")}}, {reply});
        const auto info = PlayerInfo::getServerUserinfo(player);
        after(3);
        std::string rows;
        for (const ServerUserinfoRow& row : info->rows())
            rows += row.name + "=" + row.value + (row.hint.empty() ? ";" : "!");
        return rows;
    };
    int warned = 0;
    PlayerInfoSources::accountWarned = [&] { ++warned; };
    EXPECT_EQ(rowsOf({}, "USERNAME 0;Ann\nUSERID 0;12\nQI 0;1000\nTODAYBPXP 0;5\n\nWHAT 0;1\nEMAILERR 1;\n"
                         "BANNED 0;3 Spamming in chat"),
              "Account Status=Suspended (Spamming in chat)!Account Status=Awaiting Email Confirmation!"
              "Username=Ann;User ID=12;Qi=1,000 (Black Belt);");
    EXPECT_EQ(warned, 1);
    EXPECT_EQ(rowsOf("Bob", "EMAILERR 0;\nSUBSCRIPTION 5; 90000 Supporter Pack\nSUBSCRIPTION x;1\nQI 0;-4"),
              "Account Status=No email connected!Supporter Pack=" + MVMenu::getTime(90000, 2) + ";Qi=0 (White Belt);");
    EXPECT_EQ(warned, 1) << "it isn't the player's own account";
    PlayerInfoSources::accountWarned = nullptr;
}

// ---- The rest

TEST_F(Services, thePlayerIsLoggedInOnTheGamesOwnHostsOnly) {
    const std::pair<std::string, const char*> cases[] = {{"https://morvanta.example/receipt?id=1", "1"},
                                                         {"HTTPS://user@Forum.Morvanta.example:443#x", "1"},
                                                         {"http://morvanta.example.evil.example/", "0"},
                                                         {"https://evilmorvanta.example/", "0"},
                                                         {"https://evil.example/?morvanta.example/", "0"},
                                                         {"https://evil.example\\@morvanta.example/", "0"},
                                                         {"https://morvanta.example@evil.example/", "0"},
                                                         {"javascript:alert(1)", ""},
                                                         {"file:///etc/passwd", ""},
                                                         {"https:///morvanta.example", ""},
                                                         {"https://morvanta.example/\nx", ""},
                                                         {"morvanta.example", ""},
                                                         {"https", ""},
                                                         {"", ""}};
    for (const auto& [address, login] : cases) {
        journal::calls.clear();
        openPage(address, true);
        EXPECT_EQ(journal::calls.empty() ? "" : journal::calls[0].args.at(1), login) << address;
    }
    openPage(FORUM);
    EXPECT_EQ(journal::calls.back().args, (std::vector<std::string>{"https://forum.morvanta.example/", "0"}));
}

TEST_F(Services, downloadsFollowOneAnother) {
    account::known.nick = "Ann";
    Downloader::load();
    Downloader::load();
    EXPECT_EQ(Downloader::queue([this] { log += "own"; }), 4);
    std::string calls;
    journal::calls.clear();
    for (int i = 0; i < 5; ++i) call_hook_text("downloader_complete", "data/any.txt");
    for (const Call& call : journal::calls) calls += call.name + " ";
    EXPECT_EQ(calls + log, "download_global_quests download_inventory download_clan own");

    log.clear();
    Downloader::SafeCall([this] {
        log += "a";
        Downloader::SafeCall([this] { log += "c"; });
        throw ScriptError("fails");
    });
    Downloader::SafeCall([this] { log += "b"; });
    EXPECT_EQ(log, "");
    call_hook("pre_draw");
    EXPECT_EQ(log, "ab");
    call_hook("pre_draw");
    call_hook("pre_draw");
    EXPECT_EQ(log, "abc");
}

TEST(Flags, lieInTheirSheets) {
    const std::tuple<const char*, const char*, Rect> cases[] = {
        {"AA", "flag0", {0, 0, 16, 16}},     {"AS", "flag0", {240, 0, 16, 16}}, {"MV", "flag0", {16, 176, 16, 16}},
        {"TH", "flag0", {240, 240, 16, 16}}, {"TJ", "flag1", {0, 0, 16, 16}},   {"GAY", "flag1", {144, 32, 16, 16}},
        {"NIR", "flag1", {48, 48, 16, 16}},  {"us", "flag0", {0, 0, 16, 16}},   {"", "flag0", {0, 0, 16, 16}},
        {"AB AC", "flag0", {0, 0, 16, 16}}};
    for (const auto& [code, sheet, place] : cases) {
        const AtlasData flag = FlagManager::GetFlagInfoByCode(code);
        EXPECT_EQ(flag.filename, "../textures/" + std::string(sheet) + ".tga") << code;
        EXPECT_EQ(flag.atlas, place) << code;
    }
}
