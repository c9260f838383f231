#pragma once
#include "client/ui/element.h"
#include "engine/chat.h"

// The others: friends and those who are ignored, what may be said, clans, bounties, and news for everybody.

namespace Community {
void load();
}

// ---- Friends

struct FriendInfo {
    std::string username;
    bool online = false;
    std::string room; // where he was seen last
};

namespace Friends {
inline constexpr const char* ver = "5.62";
// A name in brackets, "[abc]", is a whole clan. Those of its players who are online are the clan friends.
inline std::vector<FriendInfo> FriendsList, ClanFriends;

bool Init();         // reads the list; false when there is no file
void updateStates(); // who is online, by the rooms as they are known

// Whole names, in whatever case.
bool isFriend(std::string_view name);
void addFriend(std::string_view name);
void removeFriend(std::string_view name);

int ignoreModeOf(std::string_view name); // a sum of IGNORE_MODE
inline bool isIgnored(std::string_view name, int mode) { return ignoreModeOf(name) & mode; }
// The window that sets it.
void manageIgnoreList(const std::string& name, Callback<void()> onComplete = {});
}

// ---- The chat's filter, which masks offensive words behind a line's name tag

namespace ChatIgnore {
inline constexpr const char *ver = "5.70", *HookName = "__mvMenuChatCensorIgnore";
enum { ModeWholeWord, ModeAnyPart }; // the latter masks every word that holds it

// Adds a word, in lower case. It counts once the lists are compiled anew. Throws for an empty word and an unknown mode.
bool BanWord(std::string_view word, int ignoreMode);
void PopulateLists();

struct Filtered {
    std::string line;
    bool isChanged = false;
};
Filtered FilterInput(std::string_view line);
}

// ---- Clans

namespace Clans {
inline constexpr const char* ver = "5.60";
void showMain(const std::string& clantag = {}); // the list, or the page of that clan
}

// ---- Bounties, which players put on each other

namespace Bounty {
inline constexpr const char* ver = "5.60";
inline constexpr int BOUNTY_ADD_ACTION = 110; // of the engine's dialog box: "player;amount;text;claim text"
inline constexpr int ClaimTextPrice = 2000;   // in QC, as the amount
}

// ---- Broadcasts, which somebody has sent to all players

namespace Broadcasts {
inline constexpr const char *ver = "5.70", *HookName = "__mvBroadcastsManager";
void load(); // begins or ends to listen for them, as the option "showbroadcast" has it now
}

// ---- Discord

namespace DiscordRPC {
void run(); // the script: somebody there, whom ARG names, wants to join the player's game
}
