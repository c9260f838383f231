#include "engine/network.h"
#include "standin/folder.h"
#include "standin/service/account.h"
#include "standin/service/network.h"
#include <fstream>

namespace fs = std::filesystem;

namespace {

template <class... A>
Call noted(std::string_view name, const A&... args) {
    journal::call(name, args...);
    return {std::string(name), {journal::word(args)...}};
}
template <class... A>
void request(std::string_view name, const A&... args) {
    network::start(noted(name, args...));
}
// Nobody waits for the answer; what follows from it is done when it is there.
void askQuietly(Call call, void (*then)()) {
    network::startQuietly(std::move(call), [then](const network::Answer& answer) {
        if (!answer.failed) then();
    });
}

void upload(const std::optional<fs::path>& file, Call call) {
    std::error_code none;
    const bool readable = file && fs::is_regular_file(*file, none) && std::ifstream(*file);
    std::string fault = readable ? "" : "Can't read the file " + call.args.back();
    network::start(std::move(call), {}, std::move(fault));
}
}

void download_server_info(std::string_view text) { request("download_server_info", text); }
void download_market_info(std::string_view parameters) { request("download_market_info", parameters); }
void download_server_file(std::string_view text, int mode) { request("download_server_file", text, mode); }

void get_latest_version() { request("get_latest_version"); }
void get_player_userinfo(std::string_view name) { request("get_player_userinfo", name); }
void download_payments_history() { request("download_payments_history"); }
void fetch_replay_results(int list, int offset, std::string_view search) {
    request("fetch_replay_results", list, offset, search);
}
void fetch_replay_comments(int replay) { request("fetch_replay_comments", replay); }
void fetch_ranking_toplist(std::string_view mod) { request("fetch_ranking_toplist", mod); }
void fetch_ranking_trends() { request("fetch_ranking_trends"); }

void claim_quest(const std::vector<int>& quests) { request("claim_quest", quests); }
void claim_quest_global(int quest) { request("claim_quest_global", quest); }
void claim_reward() { request("claim_reward"); }
void battlepass_claim_reward() { request("battlepass_claim_reward"); }
void check_color_achievement(int color) { request("check_color_achievement", color); }
void check_global_achievements() { request("check_global_achievements"); }
void report_player(std::string_view name, std::string_view reason, std::string_view message, std::string_view replay) {
    request("report_player", name, reason, message, replay);
}

void upload_replay(std::string_view name, std::string_view description, std::string_view tags, std::string_view file) {
    upload(folder::find(file), noted("upload_replay", name, description, tags, file));
}
void upload_event_replay(std::string_view name, std::string_view description, std::string_view tags,
                         std::string_view file) {
    upload(folder::find(file), noted("upload_event_replay", name, description, tags, file));
}
void upload_item_texture(int inventid, std::string_view image) {
    upload(folder::picked(image), noted("upload_item_texture", inventid, image));
}
void upload_texture_image(std::string_view target, std::string_view image) {
    upload(folder::picked(image), noted("upload_texture_image", target, image));
}
void submit_texture_item_mode(int inventid, int mode) { request("submit_texture_item_mode", inventid, mode); }

void buy_qc(std::string_view itemAndPrice) { request("buy_qc", itemAndPrice); }
void buy_st(std::string_view itemAndPrice) { request("buy_st", itemAndPrice); }

void get_notifications_count() { request("get_notifications_count"); }
void get_notifications(int after) { request("get_notifications", after); }
void get_notifications_pmtext(int message) { request("get_notifications_pmtext", message); }
void delete_notification(int message) { request("delete_notification", message); }

void update_qc_balance(bool reward) {
    askQuietly(noted("update_qc_balance", reward),
               reward ? account::refreshBalancesAndReward : account::refreshBalances);
}
void refresh_reward() { askQuietly(noted("refresh_reward"), account::refreshReward); }
void initiate_delete_account() { askQuietly(noted("initiate_delete_account"), account::remove); }

void download_replay_result(int list, int offset, std::string_view search) {
    fetch_replay_results(list, offset, search);
}
void download_replay_comments(int replay) { fetch_replay_comments(replay); }
