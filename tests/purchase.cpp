#include "client/data/request.h"
#include "client/store/store.h"
#include "engine/network.h"
#include "standin/frame.h"
#include "standin/service/network.h"
#include "tests/game.h"

// An item that the player got elsewhere: the server is asked which one it is.
struct ReceivedItem : Game {
    ReceivedItem() {
        folder::write("data/store.txt",
                      "PRODUCT\t1\tBlood\t7\tEcto Blood\t0\t5\t0\t5\t0\t0\t0\t0\t0\t0\t1\t12\t0\t0\t\t\t\n");
        start_game();
        network::reply({"claim_reward", {}}, {"SUCCESS 0;77"});
    }
    static std::string follow(const network::Answer& details) {
        network::reply({"download_server_info", {"getitemid&invid=77"}}, details);
        journal::calls.clear();
        Request::queue(claim_reward, "reward", [] { Store::showPostPurchaseScreen({}, true); });
        for (int i = 0; i < 10; ++i) play_frame();
        std::string calls;
        for (const Call& call : journal::calls)
            if (call.name == "download_inventory" || call.name == "update_qc_balance") calls += call.name + " ";
        return calls;
    }
};

TEST_F(ReceivedItem, isThePlayersWhateverTheServerSaysOfIt) {
    for (const network::Answer& details :
         {network::Answer{"timed out", true}, {"ERROR 0;Who knows"}, {"ITEMID 0;99"}}) {
        EXPECT_EQ(follow(details), "update_qc_balance download_inventory ") << details.text;
        EXPECT_EQ(MVMenu::StatusMessage->messageView->str, tr("STOREPURCHASEDITEMPLACEDININVENTORY"));
    }
}

TEST_F(ReceivedItem, isOfferedByItsName) {
    EXPECT_EQ(follow({"ITEMID 0;7"}), "update_qc_balance download_inventory ");
    const auto box = std::ranges::find(journal::calls, "open_dialog_box", &Call::name);
    ASSERT_NE(box, journal::calls.end());
    EXPECT_EQ(box->args[1], "You got Ecto Blood!\n\uE000\nWould you like to use Ecto Blood now?");
    EXPECT_EQ(box->args[2], "77");
}
