#include "client/base/characters.h"
#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/community/community.h"

// Friends are kept by the engine, in a file with a name a line.

namespace {

constexpr const char* buddyFile = "../data/buddies.txt";

void command(const std::string& text) { runCmd(text, false, CMD_ECHO_FORCE_DISABLED); }

auto find(std::string_view name) {
    return std::ranges::find_if(Friends::FriendsList,
                                [&](const FriendInfo& known) { return lower(known.username) == lower(name); });
}
}

bool Friends::Init() {
    FriendsList.clear();
    File file = Files::Open(buddyFile);
    if (!file) { // the engine writes it with the first change
        command("ab testuser");
        command("rb testuser");
        file.reopen();
    }
    for (const std::string& line : file.readAll())
        if (const auto values = valuesOf(line); !values.empty()) FriendsList.push_back({std::string(values[0])});
    return bool(file);
}
void Friends::load() { Init(); }

bool Friends::isFriend(std::string_view name) { return find(name) != FriendsList.end(); }
void Friends::addFriend(std::string_view name) {
    FriendsList.push_back({lowerCase(name)});
    command("addbuddy " + FriendsList.back().username);
}
void Friends::removeFriend(std::string_view name) {
    if (const auto known = find(name); known != FriendsList.end()) FriendsList.erase(known);
    command("removebuddy " + std::string(name));
}

int Friends::ignoreModeOf(std::string_view name) {
    for (const IgnoreListEntry& entry : get_ignore_list())
        if (lower(entry.name) == lower(name)) return entry.mode;
    return 0;
}
