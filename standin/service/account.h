#pragma once
#include "engine/platform.h"
#include "standin/journal.h"
#include <optional>
#include <string>
#include <string_view>

// The player's account as the service keeps it, and the engine's copy, which get_master gives.
namespace account {
inline PlayerMasterInfo service, known;

void resume();                     // who was logged in when the last run ended
void login(std::string_view name); // raises "login"; an unknown name begins an account, an empty one logs out
void remove();                     // deletes the account and logs out

void refresh(); // the copy becomes current, or just a part of it
void refreshBalances();
void refreshReward();
void refreshBalancesAndReward();

std::string file(std::string_view ending); // one that the service keeps for the player: ".inbox.txt"

// The service's fields by name, as text: "qc", "clan_name" ...
std::optional<std::string> get(std::string_view field);
bool set(std::string_view field, std::string_view value); // false for an unknown field or a value that isn't one

bool pay(int PlayerMasterInfo::*balance, int price); // false when there isn't enough
void earn(int qc, int st = 0);
void deliver(int item); // that was paid for with money

// The replies that change the account: purchases and the login reward. Nothing for any other call.
std::optional<std::string> answer(const Call& call);
}
