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

constexpr double headSide = 60, textLeft = 75;

// His looks may have to be fetched first.
void showHead(const ElementRef& box, double height, const PlayerInfo& player) {
    constexpr double around = 10; // room for hats
    auto place = box->addChild({.pos = {0, std::max(0., (height - headSide) / 2)}, .size = {headSide, headSide}});
    auto view = place->addChild({.size = {headSide + 2 * around, headSide + 2 * around}});
    placeFrom(*view, -around, -around);
    const auto draw = [view, player] { MVMenu::showPlayerHeadAvatar(view, player); };
    draw();
    const std::string folder = customFolder(player.username);
    if (folder.empty() || Files::Open(folder + "/item.dat")) return;
    const std::string name = lower(player.username);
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

void addClan(const ElementRef& box, double y, const QueueListPlayerInfo& player) {
    const PlayerInfoClan& clan = player.pInfo.clan;
    std::string text = clan.tag + " " + clan.name;
    if (clan.isleader) text += " (" + tr("QUEUELISTDROPDOWNCLANLEADER") + ")";
    auto row = box->addChild({.pos = {0, y},
                              .size = {box->size.w, 30},
                              .bgColor = MV_MENU_DEFAULT_BG_COLOR,
                              .hoverColor = MV_MENU_DEFAULT_DARKER_COLOR,
                              .pressedColor = MV_MENU_DEFAULT_LIGHTER_COLOR,
                              .interactive = true});
    MVMenu::spawnLabel(row, {textLeft, 5, row->size.w - textLeft - 15, 20}, text,
                       {.font = FONTS::LMEDIUM, .align = LEFTMID, .minscale = 0.55});
    row->addMouseUpHandler([nick = player.nick] {
        DestroyPopup();
        ARG1 = "clans " + nick;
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
    showBadge(badge, {0, 0, height, height}, field);
    auto text = MVMenu::spawnLabel(badge, {height + 5, 0, badge->size.w - height - 10, height}, tr(field.text),
                                   {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.6});
    text->size.w = MVMenu::getTextSize(*text).w + 2;
    badge->size.w = height + text->size.w + 15;
    auto veil =
        badge->addChild({.bgColor = {1, 1, 1, 0.01}, .hoverColor = Color{1, 1, 1, 0.2}, .interactive = true}, true);
    MVMenu::displayPopup(veil, tr(field.desc), {.side = POPUP_BELOW});
    return badge;
}

// In as many lines as they take. Gives where they end.
double addBadges(const ElementRef& box, double top, const QueuePlayerInfo& player) {
    constexpr double lineHeight = 23, gap = 5;
    auto holder = box->addChild({.pos = {10, top + gap}, .size = {box->size.w - 20, lineHeight}});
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
    return x > 0 ? top + gap + holder->size.h : top;
}

double addPlayerInfos(const ElementRef& box, const QueueListPlayerRef& player) {
    const double width = box->size.w - textLeft - 15;
    PlayerInfo& info = player->pInfo;
    info.getClan();
    MVMenu::spawnLabel(box, {textLeft, 0, width, 35}, info.username, {.font = FONTS::BIG, .align = LEFTMID});
    MVMenu::spawnLabel(box, {textLeft, 35, width, 25},
                       PlayerInfo::getBeltFromQi(player->games_played).title() + ", " + num(player->games_played) +
                           " Qi",
                       {.align = LEFTMID});
    double height = headSide;
    if (info.clan.id > 0) {
        addClan(box, height, *player);
        height += 30;
    }
    showHead(box, height, info);
    return addBadges(box, height, *player);
}
}

void QueueListInternal::DestroyPopup() {
    if (const ElementRef card = std::exchange(PopupWindow, nullptr)) card->kill();
}

void QueueList::show(const QueueListPlayerRef& player) {
    const QueueListPlayerRef me = getCurrentPlayerInfo();
    if (!player || player->pInfo.username.empty() || !me) return;
    DestroyPopup();
    PopupWindow = UIElement::make({.globalid = Globalid, .size = {WIN_W, WIN_H}, .interactive = true});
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
    box->size.h = addPlayerControls(box, addPlayerInfos(box, player), *player, *me);
    edge->size.h = box->size.h + 4;
    const WindowSafeSize safe = get_window_safe_size();
    const double lowest = safe.y + safe.height - 10 - edge->size.h;
    if (edge->shift.y > lowest) edge->moveTo({}, std::max(lowest, 0.));
}
