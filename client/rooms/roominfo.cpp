#include "client/rooms/internal.h"

// What the list can't tell of a room.

using namespace RoomListInternal;

namespace {

ElementRef RoomInfoView;

// "Silver - Gold", of a ranked room's limits; empty for one without any.
std::string tiersOf(const RoomListInfo& room) {
    const auto least = Ranking::GetTierFromElo(room.min_elo), most = Ranking::GetTierFromElo(room.max_elo);
    if (!least || !most) return {};
    if (room.min_elo > 0 && room.max_elo > 0)
        return least->title + (least->title == most->title ? "" : " " + tr("WORDRANGETO") + " " + most->title);
    if (room.min_elo > 0) return least->title + "+";
    if (room.max_elo <= 0) return {};
    const auto below = Ranking::GetTierFromElo(room.max_elo - 0.1); // a limit is where the next tier begins
    return (below ? below : most)->title + "-";
}

void addPlayers(std::vector<std::string>& lines, const RoomListInfo& room) {
    if (room.num_players <= 0) return;
    lines.insert(lines.end(), {"", tr("ROOMLISTROOMPLAYERS")});
    const std::string faded = "^" + num(COLORS::QUICKSILVER);
    for (const bool spectators : {false, true})
        for (const std::string& name : room.players)
            if (name.starts_with(SPECTATOR_MARK) == spectators)
                lines.push_back("\uE000  " + (spectators ? faded : "") + std::string(withoutMark(name)));
}

std::vector<std::string> linesAbout(const RoomListInfoExtended& room) {
    constexpr int usualReactionTime = 15;
    std::vector<std::string> lines = {tr("ROOMLISTROOMNAME") + ": " + room.name, room.desc_clean,
                                      tr("ROOMLISTROOMMOD") + ": " + room.mod};
    if (room.is_password_protected) lines.push_back(tr("ROOMLISTPRIVATEINFO"));
    if (room.is_tournament) lines.push_back(tr("ROOMLISTTOURNAMENT"));
    if (room.is_duel_mode)
        lines.push_back(tr("ROOMLISTDUELMODEON") +
                        (room.duel_amount ? ": " + numberFormat(*room.duel_amount) + " " + tr("WORDQC") : ""));
    if (room.is_ranked) {
        const std::string tiers = tiersOf(room);
        lines.push_back((tiers.empty() ? "" : tiers + " ") + tr("ROOMLISTRANKED"));
    }
    if (room.gamerules.reactiontime < usualReactionTime) lines.push_back(tr("ROOMLISTQUICKREACTIONROOM"));
    addPlayers(lines, room);
    return lines;
}

// Long ones go on in the next rows.
std::vector<std::string> wrapped(const std::vector<std::string>& lines, double width) {
    std::vector<std::string> rows;
    for (const std::string& line : lines) {
        const auto parts = textAdapt(line, FONTS::SMALL, 1, width);
        rows.insert(rows.end(), parts.begin(), parts.end());
        if (parts.empty()) rows.emplace_back();
    }
    return rows;
}
}

void RoomListInternal::prepareInfoView(const ElementRef& column) {
    MVMenu::addBottomBloodSmudge(column, 2);
    const auto [info, create] = inRows({column, 10, 10}, {REST, 50}, 10);
    RoomInfoView = addPart(column, info);
    MVMenu::spawnButton(column, create, tr("ROOMLISTCREATEROOM"), RoomList::createRoom);
}

void RoomListInternal::showRoomInfo(const RoomRef& room) {
    if (!MVMenu::isAlive(RoomInfoView)) return;
    RoomInfoView->kill(true);
    if (!room) return;
    const double height = math::clamp(WIN_H / 40, 20, 32);
    const ScrollableList list = MVMenu::prepareScrollableList(
        RoomInfoView, {.firstBarSize = 0, .secondBarSize = 50, .accentColor = MV_MENU_DEFAULT_BG_COLOR});
    const ElementRef &holder = list.listingHolder, &bar = list.secondBar;
    const auto rows = wrapped(linesAbout(*room), holder->size.w - 20);
    const auto build = [holder, rows, height](size_t place) {
        const ElementRef row = addRow(holder, height, place);
        MVMenu::spawnLabel(row, Area(row, 10, 0, 0, 0), rows[place], {.font = FONTS::SMALL, .align = LEFTMID});
        return row;
    };
    MVMenu::scrollRows(list, RowsOnDemand{rows.size(), height, build});
    MVMenu::spawnButton(bar, Area(bar), tr("FRIENDSLISTJOINROOM"), [room] { Connect(*room); });
}
