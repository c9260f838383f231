#include "client/community/internal.h"
#include "engine/console.h"
#include "engine/draw.h"

// How the area comes into the menu, and what its screens share.

void Community::load() {
    Friends::Init();
    ChatIgnore::load();
    Clans::load();
    MVMenu::SideScreens[SideScreen::FRIENDS] = {.open = Friends::showMain, .owner = MVMenu::Screen::MEMBERS};
    MVMenu::SideScreens[SideScreen::BOUNTIES] = {.open = [] { Bounty::prepare(); }, .owner = MVMenu::Screen::MEMBERS};
    Broadcasts::load();
}

ElementRef Community::spawnIconButton(const ElementRef& parent, const Rect& rect, const char* icon,
                                      Callback<void()> action) {
    auto button = MVMenu::spawnButton(parent, rect, {}, std::move(action), MV_MENU_BUTTON_TRANS);
    button->addChild({.shift = {rect.w / 5, rect.h / 5}, .bgImage = icon});
    return button;
}

void Community::spawnJoinButton(const ElementRef& parent, const Rect& rect, const std::string& room) {
    const auto join = [room] {
        runCmd("jo " + room);
        close_menu();
    };
    MVMenu::spawnButton(parent, rect, tr("FRIENDSLISTJOINROOM"), join, MV_MENU_BUTTON_TRANS);
}

void Community::addOnlineMark(const ElementRef& row, const Area& place, const Color& color) {
    constexpr double side = 12;
    auto mark = addPart(row, centred(place, side));
    mark->addCustomDisplay(true, [mark = mark.get(), color] {
        setColor(color);
        draw_disk(mark->pos.x + side / 2, mark->pos.y + side / 2, 0, side / 2, 30, 1, 0, 360, 0);
    });
}
