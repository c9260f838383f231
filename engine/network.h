#pragma once
#include <string>
#include <string_view>
#include <vector>

// Requests. The engine runs one network task at a time; a request starts it and returns at once. The task ends in a
// later frame, never inside the call, with exactly one of the events "network_complete" and "network_error". The
// reply or the error text can then be read until the next task starts.

int get_network_task();             // 0 when no task runs
std::string get_network_response(); // the reply of the last task that was completed
std::string get_network_error();    // the error of the last task that failed

// General queries: an action word and its parameters, "bountystats&username=ann".
void download_server_info(std::string_view request);
void download_market_info(std::string_view parameters);
// Asks for files. Mode 0 takes a request text; the files enter the download queue after the handlers of its
// "network_complete". Mode 1 takes an item's id (and "_" and a level), and its model is there when the request ends.
void download_server_file(std::string_view request, int mode);

void get_latest_version();
void get_player_userinfo(std::string_view name = {}); // without a name: of the current user
void download_payments_history();
void fetch_replay_results(int list, int offset, std::string_view search = {}); // 1 by date, 2 rating, 3 popularity
void fetch_replay_comments(int replay);
void fetch_ranking_toplist(std::string_view mod = {}); // without a mod: the global ranking
void fetch_ranking_trends();

void claim_quest(const std::vector<int>& quests); // -1 claims the reward of the mod championship
void claim_quest_global(int quest);
void claim_reward();
void battlepass_claim_reward();
void check_color_achievement(int color = 0);
void report_player(std::string_view name, std::string_view reason, std::string_view message, std::string_view replay);

// Files are named below the game's folder, except those that the player chose in the file picker or dropped.
void upload_replay(std::string_view name, std::string_view description, std::string_view tags, std::string_view file);
void upload_event_replay(std::string_view name, std::string_view description, std::string_view tags,
                         std::string_view file);
void upload_item_texture(int inventid, std::string_view image);
void upload_texture_image(std::string_view target, std::string_view image);
void submit_texture_item_mode(int inventid, int mode); // a TextureDisplayMode

namespace TextureDisplayMode {
// clang-format off
enum {
    DEFAULT = 0, TEXTURE_ALL = 2, TEXTURE_RELAX, TEXTURE_FORCE, COLOR_RELAX, COLOR_FORCE, TEXTURE_RELAX_COLOR_FORCE,
    COLOR_RELAX_TEXTURE_FORCE
};
// clang-format on
}

void buy_qc(std::string_view itemAndPrice); // "1234:500"
void buy_st(std::string_view itemAndPrice);

// The inbox.
void get_notifications_count();
void get_notifications(int after = 0); // only messages after that one
void get_notifications_pmtext(int message);
void delete_notification(int message);

// Nobody waits for these: no event follows, and get_network_task doesn't show them.
void update_qc_balance(bool reward = false); // get_master then has the new balances
void refresh_reward();
void initiate_delete_account();

// Older names and queries, kept for players' scripts.
void download_replay_result(int list, int offset, std::string_view search = {});
void download_replay_comments(int replay);
void download_fetch_bounties();
void check_global_achievements();
