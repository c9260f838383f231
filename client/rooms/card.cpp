#include "client/base/files.h"
#include "client/base/outside.h"
#include "client/data/downloader.h"
#include "client/home/home.h"
#include "client/menu/place.h"
#include "client/rooms/internal.h"
#include "engine/console.h"
#include "engine/downloads.h"
#include "engine/window.h"

// The card of a player in the room: who he is, and below it what can be done.

using namespace QueueListInternal;

namespace {

constexpr double headSide = 60, beside = 15; // between it and the texts

// His looks may have to be fetched first.
void showHead(const ElementRef& box, const Area& area, const PlayerInfo& player) {
    constexpr double around = 10; // room for hats
    auto place = addPart(box, centred(area, headSide));
    auto view = place->addChild({.size = {headSide + 2 * around, headSide + 2 * around}});
    placeFrom(*view, -around, -around);
    const auto draw = [view, player] { MVMenu::showPlayerHeadAvatar(view, player); };
    draw();
    const std::string folder = customFolder(player.username);
    const std::string name = lower(player.username);
    if (folder.empty() || (Files::Open(folder + "/item.dat") && !Downloader::isOwed(name + "/head.tga"))) return;
    download_head(name);
    Downloader::await(
        name + "/item.dat",
        [view, draw](bool hasCome) {
            if (!hasCome) return;
            view->kill(true);
            draw();
        },
        view);
}

void addClan(const ElementRef& box, const Area& place, const QueueListPlayerInfo& player) {
    const PlayerInfoClan& clan = player.pInfo.clan;
    std::string text = clan.tag + " " + clan.name;
    if (clan.isleader) text += " (" + tr("QUEUELISTDROPDOWNCLANLEADER") + ")";
    auto row = addPart(box, place,
                       {.bgColor = MV_MENU_DEFAULT_BG_COLOR,
                        .hoverColor = MV_MENU_DEFAULT_DARKER_COLOR,
                        .pressedColor = MV_MENU_DEFAULT_LIGHTER_COLOR,
                        .interactive = true});
    MVMenu::spawnLabel(row, inColumns({row, 0, 5}, {headSide, REST, 0}, beside)[1], text,
                       {.font = FONTS::LMEDIUM, .align = LEFTMID, .minscale = 0.55});
    row->addMouseUpHandler([name = "[" + clan.tag + "]" + player.pInfo.username] {
        DestroyPopup();
        ARG1 = "clans " + name;
        open_menu(MenuId::DISPLAY_MAIN);
    });
}

ElementRef addBadge(const ElementRef& holder, const QueueListInfoField& field) {
    constexpr double height = 20;
    const Color color = field.color.value_or(MV_MENU_DEFAULT_INACTIVE_COLOR_DARK);
    auto badge = holder->addChild({.size = {holder->size.w, height},
                                   .bgColor = color,
                                   .shapeType = ROUNDED,
                                   .rounded = height / 2,
                                   .uiColor = get_color_contrast_ratio(color) > 0.66 ? UICOLORBLACK : UICOLORWHITE});
    const auto [icon, label, margin] = inColumns(badge, {height, REST, 0}, 5);
    showBadge(badge, icon, field);
    auto text =
        MVMenu::spawnLabel(badge, label, tr(field.text), {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.6});
    text->size.w = MVMenu::getTextSize(*text).w + 2;
    badge->size.w = height + text->size.w + 15;
    auto veil =
        badge->addChild({.bgColor = {1, 1, 1, 0.01}, .hoverColor = Color{1, 1, 1, 0.2}, .interactive = true}, true);
    MVMenu::displayPopup(veil, tr(field.desc), {.side = POPUP_BELOW});
    return badge;
}

// In as many lines as they take.
void addBadges(const ElementRef& box, Area& rest, const QueuePlayerInfo& player) {
    constexpr double lineHeight = 23, gap = 5;
    auto holder = addPart(box, Area(rest, 10, gap).takeTop(lineHeight));
    double x = 0, y = 0;
    for (const QueueListInfoField& field : InfoFields) {
        if (!(player.*field.title)) continue;
        const ElementRef badge = addBadge(holder, field);
        if (x > 0 && x + badge->size.w > holder->size.w) {
            x = 0;
            y += lineHeight;
        }
        badge->moveTo(x, y);
        x += badge->size.w + gap;
    }
    holder->size.h = y + lineHeight + 2;
    if (x > 0) rest.takeTop(gap + holder->size.h);
}

void addPlayerInfos(const ElementRef& box, Area& rest, const QueueListPlayerRef& player) {
    auto [head, texts, margin] = inColumns(rest.takeTop(headSide), {headSide, REST, 0}, beside);
    const auto [name, belt] = inRows(texts, {35, REST});
    PlayerInfo& info = player->pInfo;
    info.getClan();
    MVMenu::spawnLabel(box, name, info.username,
                       {.font = FONTS::BIG, .align = LEFTMID, .maxscale = MVMenu::headingScale(1)});
    MVMenu::spawnLabel(
        box, belt, PlayerInfo::getBeltFromQi(player->games_played).title() + ", " + num(player->games_played) + " Qi",
        {.align = LEFTMID});
    if (info.clan.id > 0) {
        const Area clan = rest.takeTop(30);
        addClan(box, clan, *player);
        head.h += clan.h;
    }
    showHead(box, head, info);
    addBadges(box, rest, *player);
}
}

void QueueListInternal::DestroyPopup() {
    if (const ElementRef card = std::exchange(PopupWindow, nullptr)) card->kill();
}

void QueueList::show(const QueueListPlayerRef& player) {
    const QueueListPlayerRef me = getCurrentPlayerInfo();
    if (!player || player->pInfo.username.empty() || !me) return;
    DestroyPopup();
    PopupWindow = UIElement::make({.size = {WIN_W, WIN_H}, .window = true, .interactive = true});
    PopupWindow->addMouseUpHandler(DestroyPopup);
    PopupWindow->addMouseUpRightHandler(DestroyPopup);

    const double width = std::min(0.22 * WIN_W, 450.);
    auto edge = PopupWindow->addChild({.pos = {MOUSE_X - 50 - width, MOUSE_Y - 20},
                                       .size = {width, 60},
                                       .bgColor = MV_MENU_DEFAULT_DARKER_COLOR,
                                       .shapeType = ROUNDED,
                                       .rounded = 4,
                                       .interactive = true});
    auto box = edge->addChild({.shift = {2, 2}, .bgColor = MV_MENU_DEFAULT_BG_COLOR}, true);
    Area rest(box);
    addPlayerInfos(box, rest, player);
    addPlayerControls(box, rest, *player, *me);
    box->size.h = rest.y; // where they end
    edge->size.h = box->size.h + 4;
    const WindowSafeSize safe = get_window_safe_size();
    const double lowest = safe.y + safe.height - 10 - edge->size.h;
    if (edge->shift.y > lowest) edge->moveTo({}, std::max(lowest, 0.));
}
