#include "client/community/community.h"
#include "client/rooms/internal.h"

// The rooms with a picture over the list: at most one of each kind, and another choice at each visit.

using namespace RoomListInternal;

namespace {

std::vector<RoomRef> featured;

// "qa1", "qa2" ...
bool isNumbered(std::string_view name, std::string_view kind) {
    return name.starts_with(kind) && name.size() > kind.size() && isDigit(name[kind.size()]);
}
bool hasFriend(const RoomListInfo& room) {
    return std::ranges::any_of(room.players, [](std::string_view name) {
        name = withoutMark(name);
        return Friends::isFriend(name) || Friends::isFriend(PlayerInfo::Get(name).username); // with his clan's tag
    });
}

using Kind = bool (*)(const RoomListInfo& room);
constexpr Kind kinds[] = {
    [](const RoomListInfo& r) {
        return in_array(lower(r.name),
                        std::array<std::string_view, 5>{"etourney", "ehotseat", "eduel", "ebets", "elounge"});
    },
    [](const RoomListInfo& r) { return r.is_tournament && r.is_official; },
    [](const RoomListInfo& r) { return isNumbered(r.name, "qa") && r.num_players < r.max_clients; },
    [](const RoomListInfo& r) { return isNumbered(r.name, "public") && r.num_players < r.max_clients / 2.; },
    [](const RoomListInfo& r) { return isNumbered(r.name, "aifight"); },
    hasFriend};

// "judo" of "judo_v2.mvm".
std::string pictureOf(const std::string& mod) {
    const auto first = std::ranges::find_if(mod, isLatinLetter),
               end = std::find_if_not(first, mod.end(), isLatinLetter);
    return "../textures/menu/multiplayer/" + std::string(mod.begin(), end) + "-featured.tga";
}

constexpr double pictureWidth = 900, pictureHeight = 150; // of each half

// The upper and the lower half light up together.
struct Halves {
    ElementRef upper, lower;
};
Halves addPicture(const std::array<ElementRef, 2>& rows, const Area& place, const RoomRef& room) {
    const auto addHalf = [&](size_t i) {
        return addPart(rows[i], place,
                       {.bgImage = {pictureOf(room->mod), "../textures/menu/multiplayer/other-featured.tga"},
                        .imageAtlas = true,
                        .atlas = {0, double(i) * pictureHeight, pictureWidth, pictureHeight},
                        .interactive = true,
                        .clickThrough = true,
                        .hoverThrough = true});
    };
    const Halves halves{addHalf(0), addHalf(1)};
    for (const ElementRef& half : {halves.upper, halves.lower})
        half->addCustomDisplay(
            [half = half.get(), a = halves.upper.get(), b = halves.lower.get()] {
                half->imageColor->a = a->hoverState == BTN_NONE && b->hoverState == BTN_NONE ? 0.8 : 1;
            },
            true);
    return halves;
}
}

void RoomListInternal::chooseFeatured(const std::vector<RoomRef>& rooms) {
    featured.clear();
    std::array<bool, std::size(kinds)> taken = {};
    for (const RoomRef& room : table::shuffle(rooms)) {
        if (room->num_players <= 0) continue;
        for (size_t i = 0; i < taken.size(); ++i) {
            if (taken[i] || !kinds[i](*room)) continue;
            taken[i] = true;
            featured.push_back(room);
            break;
        }
    }
}

std::vector<ElementRef> RoomListInternal::showRoomListFeatured(const ElementRef& holder, double height,
                                                               const Marked& marked) {
    if (featured.empty()) return {};
    constexpr double gap = 10;
    const std::array rows{addRow(holder, height, 0), addRow(holder, height, 1)};
    Area rest(rows[0], gap / 2, 0);
    const double width = 6 * height;
    const size_t most = std::min(featured.size(), size_t(holder->size.w / (width + gap)));
    for (size_t i = 0; i < most; ++i) {
        const RoomRef& room = featured[i];
        const auto [upper, lower] = addPicture(rows, rest.takeLeft(width, gap), room);
        const auto [name, mod, margin] = inRows({lower, 10, 2}, {height * 0.55, REST, 2});
        MVMenu::spawnLabel(lower, name,
                           room->name + "  (" + num(room->num_players) + "/" + num(room->max_clients) + ")",
                           {.align = LEFTBOT, .maxscale = 0.8, .shadow = 2});
        MVMenu::spawnLabel(lower, mod, room->mod,
                           {.font = FONTS::LMEDIUM, .align = LEFT, .maxscale = 0.65, .shadow = 2});
        const auto click =
            selectOrJoin(room, [lower, marked] { marked.mark(lower, *lower->bgColor); }); // unmarks a row
        upper->addMouseUpHandler(click);
        lower->addMouseUpHandler(click);
    }
    return {rows.begin(), rows.end()};
}
