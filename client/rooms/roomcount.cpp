#include "client/base/helpers.h"
#include "client/rooms/rooms.h"

// Rooms by their names, where lessons and championships send the player.

bool RoomList::isNumberedRoom(std::string_view room, std::string_view kind) {
    for (size_t at = room.find(kind); at != room.npos; at = room.find(kind, at + 1))
        if (const size_t after = at + kind.size(); after < room.size() && isDigit(room[after])) return true;
    return false;
}

std::vector<RoomCount> RoomList::countPlayers(Callback<bool(std::string_view)> isWanted) {
    std::vector<RoomCount> rooms;
    for (const RoomListPlayer& player : RoomList::GetPlayers()) {
        const bool isName = std::ranges::none_of(player.room, isControl);
        if (!isName || !isWanted(player.room)) continue;
        const auto known = std::ranges::find(rooms, player.room, &RoomCount::name);
        if (known == rooms.end())
            rooms.push_back({player.room, 1});
        else
            ++known->players;
    }
    return table::qsort(rooms, {{&RoomCount::players, SORT_DESCENDING}});
}
