#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/community/internal.h"
#include "client/data/downloader.h"
#include "client/data/player.h"
#include "client/data/request.h"
#include "client/touch/touch.h"
#include "client/ui/stage.h"
#include "engine/clock.h"
#include "engine/console.h"
#include "engine/network.h"
#include "engine/options.h"
#include "engine/platform.h"
#include "engine/rooms.h"
#include <deque>

// A broadcast is announced in the chat of rooms, or asked for again and again in free play. It slides in over the game.

namespace {

enum Mode { POLLED = 2, WITHOUT_TOURNAMENTS = 4 }; // bits of the option "showbroadcast"
int mode() { return int(get_option("showbroadcast")); }

constexpr double period = 60; // seconds between two questions
constexpr const char* trigger = "[global]";

// Of the last "join NAME", "joi NAME" or "jo NAME".
std::string lastRoomIn(const std::string& message, std::string_view join) {
    const std::string text = lower(message);
    std::string room;
    for (size_t at = 0; (at = text.find(join, at)) != text.npos;) {
        const bool isWord = at == 0 || !isLetterOrDigit(text[at - 1]); // a dojo is no room
        at += join.size();
        for (const char c : {'i', 'n'}) at += text[at] == c;
        if (!isWord || text[at] != ' ') continue;
        const auto end = std::find_if_not(message.begin() + std::ptrdiff_t(at) + 1, message.end(), isLetterOrDigit);
        room = std::string(message.begin() + std::ptrdiff_t(at) + 1, end);
    }
    return room;
}
// The command counts more than what else is said of joining.
std::string roomIn(const std::string& message) {
    const std::string room = lastRoomIn(message, "/jo");
    return room.empty() ? lastRoomIn(message, "jo") : room;
}
bool isTournament(const std::string& room) {
    constexpr std::string_view name = "tourney";
    return room.size() == name.size() + 1 && room.starts_with(name) && isDigit(room.back());
}

bool isInRoom(const std::string& name) {
    const auto room = get_room_info();
    return room && room->name == name;
}
ElementRef addJoinButton(const ElementRef& view, const Rect& rect, const std::string& room, Callback<void()> close) {
    auto button = MVMenu::spawnButton(view, rect, tr("BROADCASTSJOIN", {room}), [room, close] {
        runCmd("join " + room);
        close();
    });
    button->inactiveColor = MV_MENU_DEFAULT_INACTIVE_COLOR_DARK;
    if (isInRoom(room)) button->deactivate(true);
    return button;
}
std::string titleOf(const Broadcast& broadcast) { return tr("BROADCASTSBROADCAST") + ": " + broadcast.user; }

// ---- The popup

constexpr double width = 450, titleHeight = 32, lowest = 60, buttonHeight = 35, slideTime = 1;

// Its time begins when it is first seen: not while the menu covers the game.
struct Popup {
    ElementRef view;
    std::optional<double> shown = {}, left = {};

    void leave() {
        if (!left) left = UIElement::clock;
    }
    void move() {
        const double now = UIElement::clock;
        if (!shown) shown = now;
        const double since = now - *shown;
        if (since > Broadcasts::DisplayDuration) leave();
        if (left && now - *left > slideTime) return view->kill();
        if (left)
            view->moveTo(UITween::SineTween(view->pos.x, WIN_W, now - *left));
        else if (since <= slideTime)
            view->moveTo(UITween::SineTween(view->pos.x, WIN_W - width, since));
        else
            view->moveTo(WIN_W - width);
    }
};

void addProgress(const std::shared_ptr<Popup>& popup) {
    auto bar = popup->view->addChild({.pos = {0, -5}, .size = {0, 5}, .bgColor = UICOLORWHITE});
    bar->addCustomDisplay([popup = popup.get(), bar = bar.get()] {
        if (!popup->shown) return;
        const double part = (UIElement::clock - *popup->shown) / Broadcasts::DisplayDuration;
        bar->size.w = std::max(bar->size.w, std::min(part, 1.) * width);
    });
}

std::deque<Broadcast> waiting;
bool isDisplayed = false;
void showNext() {
    isDisplayed = false;
    while (!waiting.empty()) {
        const Broadcast next = std::move(waiting.front());
        waiting.pop_front();
        if (Broadcasts::showBroadcast(next)) return;
    }
}

void showPopup(const Broadcast& broadcast) {
    const bool hasRoom = !broadcast.room.empty();
    auto view = UIElement::make({.globalid = MV_MENU_HUB_GLOBALID,
                                 .pos = {WIN_W, 0},
                                 .size = {width, WIN_H / 2},
                                 .window = true,
                                 .bgColor = MV_MENU_DEFAULT_BG_COLOR,
                                 .interactive = true});
    const auto popup = std::make_shared<Popup>(Popup{view});
    const auto leave = [popup] { popup->leave(); };
    const auto [margin, title, gap, cross] = inColumns(Area(view).takeTop(titleHeight), {10, REST, 5, titleHeight});
    MVMenu::spawnTitle(view, title, titleOf(broadcast), 0.5, LEFTMID);
    MVMenu::spawnCloseButton(view, Area(cross, 1, 1), leave);
    auto text = MVMenu::spawnLabel(view, Area(view, 10, titleHeight + 5).takeTop(WIN_H / 3), broadcast.msg,
                                   {.font = FONTS::LMEDIUM, .align = LEFT, .maxscale = 0.8});
    text->size.h = std::max(45., MVMenu::getTextSize(*text).h);
    view->size.h = titleHeight + text->size.h + (hasRoom ? buttonHeight + 20 : 15);
    view->moveTo({}, WIN_H - lowest - view->size.h);
    if (hasRoom) addJoinButton(view, Area(view, 10, 10).takeBottom(buttonHeight), broadcast.room, leave);
    addProgress(popup);
    view->addCustomDisplay(
        [popup](bool first) {
            if (!first) popup->move();
        },
        true);
    view->atEnd([] { Downloader::SafeCall(showNext); });
    Stage::Changed.listen(view, [v = view.get()] { v->kill(); });
    isDisplayed = true;
}

void fillBanner(const MVHudPopup& banner, const Broadcast& broadcast) {
    const ElementRef& view = banner.view;
    const bool hasRoom = !broadcast.room.empty();
    const double w = view->size.w, h = view->size.h;
    const auto [text, joining] = inColumns(Area(view, 10, 5), {hasRoom ? (w - 50) * 0.7 : w - 20, REST}, 10);
    const auto [title, message] = inRows(text, {h / 3, REST});
    MVMenu::spawnTitle(view, title, titleOf(broadcast), 0.5, LEFTMID);
    MVMenu::spawnLabel(view, message, broadcast.msg, {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.8});
    if (hasRoom) addJoinButton(view, centred(joining, joining.w, h / 2), broadcast.room, banner.Close);
}

bool isFreePlay() { return UIElement::WorldState.game_type == GameType::SINGLEPLAYER && !Stage::isTaken(); }
}

Broadcast Broadcast::FromReply(std::string_view reply) {
    Broadcast broadcast{.time = clock_date()};
    for (const std::string_view text : linesOf(reply)) {
        const WordLine line(text);
        if (line.is("BROADCASTID", 0)) broadcast.id = digitsIn(line.value).value_or(0);
        if (line.is("BROADCASTMSG", 0)) broadcast.msg = stripColors(line.value);
        if (line.is("BROADCASTUSER", 0)) broadcast.user = line.value;
        if (!line.is("BROADCASTQI", 0)) continue;
        const auto limits = valuesOf(line.value);
        const auto least = limits.size() > 1 ? parseWhole(limits[0]) : std::nullopt,
                   most = limits.size() > 1 ? parseWhole(limits[1]) : std::nullopt;
        if (least && most) {
            broadcast.minqi = *least;
            broadcast.maxqi = *most;
        }
    }
    broadcast.room = roomIn(broadcast.msg);
    return broadcast;
}

bool Broadcasts::isMeantForPlayer(const Broadcast& broadcast) {
    const int qi = MV_MENU_PLAYER_INFO.data.qi;
    if ((mode() & WITHOUT_TOURNAMENTS) && isTournament(broadcast.room)) return false;
    return broadcast.minqi <= qi && (!broadcast.maxqi || broadcast.maxqi >= qi);
}

void Broadcasts::fetchBroadcast() {
    const auto show = [](const std::string& reply) {
        const Broadcast broadcast = Broadcast::FromReply(reply);
        if (isMeantForPlayer(broadcast))
            showBroadcast(broadcast);
        else
            LastBroadcast = std::max(LastBroadcast, broadcast.id);
    };
    Request::send({.call = [] { download_server_info("last_broadcast"); },
                   .name = "broadcast",
                   .success = show,
                   .failure = [] {},
                   .once = true});
}

bool Broadcasts::showBroadcast(const Broadcast& broadcast) {
    if (Stage::isTaken() || broadcast.msg.empty() || broadcast.id <= LastBroadcast ||
        double(clock_date() - broadcast.time) > StalePeriod)
        return false;
    if (is_mobile())
        fillBanner(MVHudPopup::New(DisplayDuration), broadcast);
    else if (isDisplayed) {
        waiting.push_back(broadcast);
        return true;
    } else
        showPopup(broadcast);
    LastBroadcast = broadcast.id;
    return true;
}

void Broadcasts::load() {
    remove_hooks(HookName);
    if (!(mode() & ~WITHOUT_TOURNAMENTS)) return;
    add_hook("console", HookName, [](std::string_view line, int type) {
        if (type == MSGTYPE::SERVER && line.find(trigger) != line.npos) fetchBroadcast();
    });
    if (!(mode() & POLLED)) return;
    add_hook("draw2d", HookName, [due = UIElement::clock]() mutable {
        if (!isFreePlay() || UIElement::clock < due) return;
        due = UIElement::clock + period;
        fetchBroadcast();
    });
}
