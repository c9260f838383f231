#pragma once
#include "engine/callback.h"
#include "engine/chat.h"

// Whom the player knows.

struct FriendInfo {
    std::string username;
    bool online = false;
    std::string room; // where he was seen last
};

namespace Friends {
inline constexpr const char* ver = "5.62";
inline std::vector<FriendInfo> FriendsList;

void load();
bool Init(); // reads the list; false when there is no file

// Names without their clan's tag, in whatever case.
bool isFriend(std::string_view name);
void addFriend(std::string_view name);
void removeFriend(std::string_view name);

int ignoreModeOf(std::string_view name); // a sum of IGNORE_MODE
inline bool isIgnored(std::string_view name, int mode) { return ignoreModeOf(name) & mode; }
// The window that sets it.
void manageIgnoreList(const std::string& name, Callback<void()> onComplete = {});
}
