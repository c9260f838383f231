#include "client/base/characters.h"
#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/community/internal.h"
#include "client/rooms/rooms.h"

// Friends are kept by the engine, in a file with a name a line.

namespace {

constexpr const char* buddyFile = "../data/buddies.txt";

void command(const std::string& text) { runCmd(text, false, CMD_ECHO_FORCE_DISABLED); }

auto find(std::string_view name) {
    return std::ranges::find_if(Friends::FriendsList,
                                [&](const FriendInfo& known) { return lower(known.username) == lower(name); });
}

// The clan's tag in small letters, if the entry is one.
std::string clanIn(const std::string& entry) {
    for (const std::string_view brackets : {"[]", "()", "{}"})
        if (const size_t open = entry.find(brackets[0]);
            open != entry.npos && entry.find(brackets[1], open) != entry.npos) {
            std::string tag = lower(entry);
            std::erase_if(tag, [](char c) { return !isLetterOrDigit(c); });
            return tag;
        }
    return {};
}

struct OnlinePlayer {
    std::string name, tag; // in small letters
    FriendInfo shown;
};
std::vector<OnlinePlayer> onlinePlayers() {
    std::vector<OnlinePlayer> players;
    for (const RoomListPlayer& player : RoomList::GetPlayers()) {
        const std::string name(withoutMark(player.username));
        const PlayerInfo info = PlayerInfo::Get(name);
        players.push_back({lowerCase(info.username), lowerCase(info.clan.tag), {name, true, player.room}});
    }
    return players;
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

void Friends::updateStates() {
    const std::vector<OnlinePlayer> players = onlinePlayers();
    std::vector<OnlinePlayer> clanFriends;
    for (FriendInfo& known : FriendsList) {
        known.online = false;
        const std::string name = lowerCase(known.username), clan = clanIn(known.username);
        for (const OnlinePlayer& player : players) {
            if (player.name == name) {
                known.online = true;
                known.room = player.shown.room;
                break;
            }
            if (!clan.empty() && player.tag == clan) clanFriends.push_back(player);
        }
    }
    ClanFriends.clear();
    for (const OnlinePlayer& player : clanFriends)
        if (find(player.name) == FriendsList.end()) ClanFriends.push_back(player.shown);
}

bool Friends::isFriend(std::string_view name) { return find(name) != FriendsList.end(); }
void Friends::addFriend(std::string_view name) {
    const std::string known = lowerCase(name);
    if (!isFriend(known)) FriendsList.push_back({known});
    command("addbuddy " + known);
}
void Friends::removeFriend(std::string_view name) {
    if (const auto known = find(name); known != FriendsList.end()) FriendsList.erase(known);
    command("removebuddy " + std::string(name));
}

std::vector<IgnoreListEntry> Friends::getIgnoreList() {
    return table::qsort(get_ignore_list(), {{&IgnoreListEntry::name}});
}
int Friends::ignoreModeOf(std::string_view name) {
    for (const IgnoreListEntry& entry : get_ignore_list())
        if (lower(entry.name) == lower(name)) return entry.mode;
    return 0;
}
