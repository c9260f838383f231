#include "client/rooms/internal.h"

// Who is in the player's own room, as the engine knows it, and how each of them is marked.

using namespace QueueListInternal;

namespace {

QueueListPlayerRef entryOf(std::optional<QueuePlayerInfo> known, int id, bool spectator) {
    if (!known) return nullptr;
    const auto player = std::make_shared<QueueListPlayerInfo>(QueueListPlayerInfo{std::move(*known), id, spectator});
    player->nick = withoutMark(player->nick);
    player->isMe = player->netid == get_current_netid();
    player->pInfo = PlayerInfo::Get(player->nick);
    return player;
}

bool InfoChanged(const QueuePlayerInfo& now, const QueuePlayerInfo& before) {
    const auto shown = [](const QueuePlayerInfo& p) {
        return std::tie(p.nick, p.perms_bitfield, p.afk, p.muted, p.multiclient);
    };
    return shown(now) != shown(before);
}

// Records of those who are as they were stay, and with them what is shown of them.
void renew(std::vector<QueueListPlayerRef>& players, size_t count, bool spectators) {
    const auto remove = [](const QueueListPlayerRef& player) {
        if (player && player->button) player->button->kill();
    };
    for (size_t i = count; i < players.size(); ++i) remove(players[i]);
    players.resize(count);
    for (int i = 0; i < int(count); ++i) {
        QueueListPlayerRef& known = players[size_t(i)];
        auto now = entryOf(spectators ? get_spectator_info(i) : get_bout_info(i), i, spectators);
        if (!now || (known && !InfoChanged(*now, *known))) continue;
        remove(known);
        known = std::move(now);
    }
}
}

bool QueueListInternal::readRoom() {
    QueueListCache& cache = QueueList::Cache;
    const auto room = get_room_info();
    if (!room) return false;
    QueueListCachePlayers& players = cache.Players;
    if (cache.Room && cache.Room->ip != room->ip) { // nobody of the last one is here
        renew(players.Bouts, 0, false);
        renew(players.Specs, 0, true);
    }
    cache.Room = room;
    renew(players.Bouts, get_bouts().size(), false);
    renew(players.Specs, get_spectators().size(), true);
    players.total = int(players.Bouts.size() + players.Specs.size());
    return true;
}

QueueListPlayerRef QueueList::getCurrentPlayerInfo() {
    for (const auto* players : {&Cache.Players.Bouts, &Cache.Players.Specs})
        for (const QueueListPlayerRef& player : *players)
            if (player && player->isMe) return player;
    return nullptr;
}

const QueueListInfoField* QueueListInternal::GetStatusIcon(const QueuePlayerInfo& player) {
    const auto field = std::ranges::find_if(InfoFields, [&](const QueueListInfoField& f) { return player.*f.title; });
    return field == std::end(InfoFields) ? nullptr : field;
}
ElementRef QueueListInternal::showBadge(const ElementRef& holder, const Rect& rect, const QueueListInfoField& field) {
    return addPart(
        holder, rect,
        {.bgImage = "../textures/statusicons.tga", .imageAtlas = true, .atlas = {double(field.atlasX), 0, 64, 64}});
}

Color QueueListInternal::getNameColor(const QueueListPlayerInfo& player) {
    for (const QueueListInfoField& field : InfoFields)
        if (player.*field.title && field.color) return *field.color;
    if (player.isMe) return UICOLORGREEN;
    if (player.spectator || player.id > 1) return UICOLORBLACK;
    return player.id ? MV_MENU_DEFAULT_BLUE : MV_MENU_DEFAULT_BG_COLOR;
}

std::string QueueListInternal::captionOf(const QueueListPlayerInfo& player) {
    std::string marks = player.spectator && player.afk ? "[afk]" : "";
    if (player.multiclient) marks += "[MC]";
    return player.nick + (marks.empty() ? "" : " ^08" + marks);
}
