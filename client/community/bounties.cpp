#include "client/base/characters.h"
#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/community/internal.h"
#include "client/rooms/rooms.h"

// Bounties, which players put on each other, and one that is about to be placed.

namespace {

constexpr size_t longestText = 32; // bytes

std::optional<PlayerBounty> bountyFromLine(std::string_view text) {
    LineReader line(text);
    PlayerBounty bounty;
    int userid = 0;
    line >> userid >> bounty.player;
    if (!line.ok) return {};
    bounty.reward = parseWhole(line.next()).value_or(0);
    line.skip();
    bounty.claimed = parseWhole(line.next()).value_or(0);
    line >> bounty.claimedby >> bounty.decap;
    return line.ok && !bounty.player.empty() ? std::optional(bounty) : std::nullopt;
}

// The engine takes the four texts in one, with these between them.
std::string withoutSeparators(std::string text) {
    std::erase_if(text, [](char c) { return c == ';' || c == '\n' || c == '\r'; });
    return text;
}
}

void Bounty::ParseBountyData(std::string_view reply) {
    std::vector<std::string_view> users; // whose first bounty is taken
    for (const std::string_view line : linesOf(reply)) {
        const auto bounty = bountyFromLine(line);
        const std::string_view user = line.substr(0, line.find('\t'));
        if (!bounty || in_array(user, users)) continue;
        users.push_back(user);
        DataList.push_back(*bounty);
    }
    findRooms();
    LastUpdate = UIElement::clock;
}

void Bounty::findRooms() {
    std::map<std::string, std::string> rooms;
    for (const RoomListPlayer& player : RoomList::GetPlayers())
        rooms[lowerCase(PlayerInfo::Get(withoutMark(player.username)).username)] = player.room;
    for (PlayerBounty& bounty : DataList) {
        const auto room = rooms.find(lowerCase(bounty.player));
        bounty.room = room == rooms.end() ? "" : room->second;
    }
}

PlayerBountyInfo Bounty::ParseUserStats(std::string_view reply) {
    PlayerBountyInfo info;
    for (const std::string_view text : linesOf(reply)) {
        const WordLine line(text);
        const int value = parseWhole(line.value).value_or(0);
        if (line.is("CLAIMED", 0)) info.claimed = value;
        if (line.is("USERCLAIMED", 0)) info.userClaimed = value;
        if (line.is("USERTOTAL", 0)) info.userTotal = value;
    }
    return info;
}

// Open ones first, the best of them before, and of equal ones those who can be found now.
std::vector<PlayerBounty> Bounty::sorted() {
    return table::qsort(
        DataList,
        {{&PlayerBounty::room, SORT_DESCENDING}, {&PlayerBounty::reward, SORT_DESCENDING}, {&PlayerBounty::claimedby}});
}

std::optional<PlayerBounty> Bounty::GetTarget() {
    const std::vector<PlayerBounty> bounties = sorted();
    std::optional<PlayerBounty> best;
    for (const PlayerBounty& bounty : bounties) {
        if (!bounty.claimedby.empty()) break;
        if (!bounty.room.empty()) return bounty;
        if (!best) best = bounty;
    }
    return best;
}

std::string Bounty::cleanText(std::string_view typed) {
    const std::string text = withoutSeparators(std::string(typed));
    std::string clean;
    for (const std::string_view character : splitCharacters(text)) {
        if (clean.size() + character.size() > longestText) break;
        clean += character;
    }
    return clean;
}

BountyOrder::BountyOrder(std::string_view player, std::string_view amount, std::string_view text,
                         std::string_view claimtext)
    : player(withoutSeparators(std::string(player))),
      amount(parseWhole(amount).value_or(0)),
      text(Bounty::cleanText(text)),
      claimtext(Bounty::cleanText(claimtext)) {}
int BountyOrder::price() const { return amount + (claimtext.empty() ? 0 : Bounty::ClaimTextPrice); }
std::string BountyOrder::data() const { return player + ";" + num(amount) + ";" + text + ";" + claimtext; }
std::string BountyOrder::question() const {
    std::string text = tr("BOUNTYCONFIRM1", {num(amount), tr("WORDQC"), tr("BOUNTYCONFIRM2"), player}) + questionMark();
    if (!claimtext.empty())
        text += MVMenu::EmptyLine + "^33" + tr("MARKETYOUWILLBECHARGED") + " " + num(price()) + " " +
                tr("WORDMORVACREDITS") + ".";
    return text;
}
