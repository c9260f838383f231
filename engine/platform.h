#pragma once
#include "engine/globals.h"
#include "engine/types.h"
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// What kind of game this is, the player's account, and what the platform offers.

bool is_mobile();
bool is_steam();
bool is_steam_logon();
std::optional<double> get_steam_stat(std::string_view name);

// The account as the engine last heard of it.
struct PlayerMasterInfo {
    std::string nick; // empty when nobody is logged in
    int rank = 0;
    std::optional<double> elo; // only with a ranking this season
    int season_win = 0, season_lose = 0;
    int days = 0, available = 0, seconds = 0; // login rewards: streak, whether today's is there, seconds left for it
    int qc = 0, st = 0, qi = 0;
    int clanid = 0;
    std::string clan_name;
};
struct PlayerMaster {
    PlayerMasterInfo master;
};
PlayerMaster get_master();

bool enable_blur(); // behind the main menu; whether it is on
void disable_blur();
void play_haptics(double strength, int kind = HAPTICS::IMPACT);

void request_app_review();
void open_achievements();
bool is_gamecenter_available();
void open_gamecenter_dashboard();
void award_achievement(int achievement);
int get_tutorial_level(); // the highest tutorial that the platform knows of
void set_tutorial_level(int tutorial);
void set_ranking_qualifygames(int games);
