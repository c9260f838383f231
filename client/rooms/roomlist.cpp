#include "client/rooms/internal.h"
#include "engine/clock.h"
#include "engine/console.h"

// What is known of the rooms on offer, and which of them the player wants to see.

using namespace RoomListInternal;

namespace {

struct Filter {
    RoomListFilterState RoomListFilters::*state;
    bool (*holds)(const RoomListInfo& room);
};
constexpr Filter filters[] = {
    {&RoomListFilters::MatchesBelt, matchesBelt},
    {&RoomListFilters::HasEntryFee, [](const RoomListInfo& r) { return r.entry_fee != 0; }},
    {&RoomListFilters::DuelMode, [](const RoomListInfo& r) { return r.is_duel_mode; }},
    {&RoomListFilters::PasswordProtected, [](const RoomListInfo& r) { return r.is_password_protected; }},
    {&RoomListFilters::IsTournament, [](const RoomListInfo& r) { return r.is_tournament; }},
    {&RoomListFilters::IsOfficial, [](const RoomListInfo& r) { return r.is_official; }},
    {&RoomListFilters::IsRanked, [](const RoomListInfo& r) { return r.is_ranked; }}};

bool passes(const RoomListInfo& room) {
    return std::ranges::all_of(filters, [&](const Filter& filter) {
        const RoomListFilterState wanted = RoomList::Filters.*filter.state;
        return !wanted || *wanted == filter.holds(room);
    });
}

table::SortKey<RoomRef> sortKey(std::string_view field, bool order) {
    const auto by = [order](auto member) {
        return table::SortKey<RoomRef>([member](const RoomRef& room) { return (*room).*member; }, order);
    };
    using Room = RoomListInfoExtended;
    if (field == "name") return by(&Room::name);
    if (field == "desc_clean") return by(&Room::desc_clean);
    if (field == "mod") return by(&Room::mod);
    if (field == "min_belt") return by(&Room::min_belt);
    if (field == "max_belt") return by(&Room::max_belt);
    if (field == "num_players") return by(&Room::num_players);
    if (field == "is_official") return by(&Room::is_official);
    return by(&Room::id);
}

void CacheRooms() {
    const int count = get_roomlist_num_rooms().value_or(0);
    for (int i = 0; i < count; ++i) {
        const auto room = get_roomlist_room_info(i);
        if (!room) continue;
        RoomListInfoExtended known{*room, stripColors(room->desc), room->gamerules.mod};
        ++known.id;
        Cache.push_back(std::make_shared<RoomListInfoExtended>(std::move(known)));
    }
}
void update(const std::string& error) {
    ResetCache();
    UpdateError = error;
    if (error.empty()) CacheRooms();
    Updated.tell();
}
}

bool RoomListInternal::matchesBelt(const RoomListInfo& room) {
    const int qi = MV_MENU_PLAYER_INFO.data.qi;
    return room.min_belt <= qi && (!room.max_belt || room.max_belt >= qi);
}

void RoomListInternal::RefreshData() { refresh_roomlist(); }
void RoomListInternal::ResetCache(bool reload) {
    Cache.clear();
    UpdateError.clear();
    UpdateTimestamp = reload ? never : clock_real();
}
bool RoomListInternal::isStale() { return UpdateTimestamp + RoomList::RefreshPeriod < UIElement::clock; }

void RoomListInternal::chooseSorting(std::string_view field, bool order) {
    RoomListFilters& f = RoomList::Filters;
    const auto there = std::ranges::find(f.SortBy, field);
    if (there != f.SortBy.end()) order = !f.SortOrder[size_t(there - f.SortBy.begin())];
    f.SortBy = {std::string(field)};
    f.SortOrder = {order};
    UpdateTimestamp = UIElement::clock; // who looks for a room isn't interrupted by a new list
}

void RoomListInternal::Connect(const RoomListInfo& room) {
    runCmd("co " + replaced(room.hostname, ":", " "));
    close_menu();
}

bool RoomList::RefreshIfNeeded() {
    if (!isStale()) return false;
    RefreshData();
    return true;
}
std::vector<RoomRef> RoomList::GetRooms() { return Cache; }
std::vector<RoomListPlayer> RoomList::GetPlayers() {
    std::vector<RoomListPlayer> players;
    for (const RoomRef& room : Cache)
        for (const std::string& name : room->players) players.push_back({name, room->name});
    return players;
}

std::vector<RoomRef> RoomList::getFilteredList() {
    std::vector<RoomRef> rooms;
    for (const RoomRef& room : Cache)
        if (passes(*room)) rooms.push_back(room);
    std::vector<table::SortKey<RoomRef>> keys;
    for (size_t i = 0; i < Filters.SortBy.size(); ++i) keys.push_back(sortKey(Filters.SortBy[i], Filters.SortOrder[i]));
    return table::qsort(rooms, keys, true);
}
void RoomList::resetFilters() {
    Filters.SortBy = {"is_official", "id"};
    Filters.SortOrder = {SORT_DESCENDING, SORT_ASCENDING};
}

void RoomList::load() {
    MVMenu::SideScreens[SideScreen::ROOMLIST] = {.open = showMain, .owner = MVMenu::Screen::MEMBERS};
    resetFilters();
    add_hook("roomlist_update", HookName, update);
}
