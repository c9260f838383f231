#include "client/data/webpage.h"
#include "client/home/home.h"
#include "client/settings/internal.h"
#include "engine/console.h"
#include "engine/network.h"
#include "engine/platform.h"
#include "engine/text.h"
#include <cmath>

// The player's account: what the server tells of it, and where it is managed.

namespace {

int leadsBackTo = SideScreen::NONE;

void leaveAccount() {
    MV_MENU_SPECIAL_SCREEN_ISOPEN = leadsBackTo;
    MVMenu::clearNavSection();
    MVMenu::showNavigationBar();
    MVMenu::openMenu(MV_LAST_MENU_SCREEN_OPEN);
}

// ---- What the server tells

ElementRef spawnLine(const ElementRef& row, const Rect& rect, const ServerUserinfoRow& info, const ButtonColors& colors,
                     const TopBottom& rounded) {
    auto line = addPart(row, rect,
                        {.bgColor = colors.normal,
                         .hoverColor = colors.hover,
                         .pressedColor = colors.pressed,
                         .shapeType = ROUNDED,
                         .rounded = rounded,
                         .interactive = bool(info.action)});
    if (info.action) line->addMouseUpHandler(info.action);
    return line;
}

ElementRef addFact(const ElementRef& row, const ServerUserinfoRow& info) {
    const bool isWarning = !info.hint.empty();
    auto line =
        spawnLine(row, Area(row, 10, 2, 2, isWarning ? -0.1 : 2), info,
                  {info.customColor.value_or(MV_MENU_DEFAULT_DARKER_COLOR),
                   info.customHoverColor.value_or(MV_MENU_DEFAULT_DARKEST_COLOR), MV_MENU_DEFAULT_LIGHTER_COLOR},
                  isWarning ? TopBottom(5, 0) : TopBottom(5));
    if (info.customUiColor) line->uiColor = *info.customUiColor;
    const Color faint = withAlpha(line->uiColor ? **line->uiColor : UICOLORWHITE, 0.8);
    const auto [name, value] = inColumns({line, 10}, {line->size.w * 0.4 - 10, REST});
    MVMenu::spawnLabel(line, name, info.name, {.align = LEFTMID, .maxscale = 0.8, .col1 = faint});
    MVMenu::spawnLabel(line, value, info.value, {.align = LEFTMID});
    return line;
}

// Both lines of a warning are one button.
void addHint(const ElementRef& row, const ElementRef& first, const ServerUserinfoRow& info) {
    auto line = spawnLine(
        row, Area(row, 10, 0, 2, 2), info,
        {MV_MENU_DEFAULT_INACTIVE_COLOR_DARK, MV_MENU_DEFAULT_DARKEST_COLOR, MV_MENU_DEFAULT_LIGHTER_COLOR}, {0, 5});
    line->addChild({.shift = {10, 4}})
        ->addAdaptedText(info.hint, {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.65});
    auto strip = addPart(first, Area(first).takeBottom(4), {.bgColor = *info.customColor});
    strip->addCustomDisplay(
        [strip = strip.get(), first = first.get(), line = line.get()] {
            if (first->hoverState != line->hoverState && line->displayed) {
                UIElement *from = first, *to = line;
                if (first->hoverState < line->hoverState) std::swap(from, to);
                to->hoverState = from->hoverState;
                to->hoverClock = from->hoverClock;
            }
            *strip->bgColor = line->hoverState == BTN_DN ? **line->pressedColor : *line->animateColor;
        },
        true);
}

void showRows(const ScrollableList& list, double height) {
    const ElementRef& holder = list.listingHolder;
    for (const ServerUserinfoRow& info : MVMenu::UserAccountInfo->rows()) {
        const ElementRef line = addFact(addRow(holder, height), info);
        if (!info.hint.empty()) addHint(addRow(holder, height), line, info);
    }
    MVMenu::scrollRows(list, holder->child);
}

// The answer may have been asked for at the login.
void awaitRows(const ScrollableList& list, const ElementRef& refresh, double height) {
    auto& info = MVMenu::UserAccountInfo;
    if (!info || info->failed || info->timestamp + MVMenu::AccountInfoStalePeriod < UIElement::clock)
        info = PlayerInfo::getServerUserinfo();
    const auto show = [=] {
        showRows(list, height);
        refresh->activate(true);
    };
    if (info->ready) return show();
    refresh->deactivate(true);
    const UILoadingMark mark = MVMenu::displayLoadingMark(list.listingView, tr("ACCOUNTGETTINGINFO"));
    auto watcher = list.listingView->addChild({});
    watcher->addCustomDisplay([=, watcher = watcher.get()] {
        const auto now = MVMenu::UserAccountInfo; // another login may have asked anew
        if (!now || !now->ready) return;
        watcher->kill();
        mark.kill();
        if (!now->failed) return show();
        list.listingView->addChild({.shift = {20, 20}})
            ->addAdaptedText(now->reply.empty() ? tr("ACCOUNTINFOERROR") : now->reply);
    });
}

// ---- The bars

void addPlatformButton(const ElementRef& bar, const char* icon, std::string_view text, const ButtonColors& colors,
                       const Color& textColor, Callback<void()> action) {
    const Area place = Area(bar, 10, 5).takeLeft(bar->size.w / 2 - 20);
    auto button = MVMenu::spawnButton(bar, place, {}, std::move(action), colors);
    const auto [logo, words, margin] = inColumns(button, {place.h, REST, 5}, 5);
    addPart(button, Area(logo, 5, 5), {.bgImage = icon});
    auto label = addPart(button, words, {.uiColor = textColor});
    label->addAdaptedText(text, {.font = 11, .maxscale = 0.65});
    label->size.w = MVMenu::getTextSize(*label).w + 4;
    button->size.w = place.h + label->size.w + 15;
}

void addPlatform(const ElementRef& bar) {
    if (is_gamecenter_available())
        addPlatformButton(bar, "../textures/menu/logos/gamecenter.tga", tr("GAMECENTERDOOPEN"),
                          {UICOLORWHITE, MV_MENU_DEFAULT_ORANGE, MV_MENU_DEFAULT_DARKER_ORANGE}, UICOLORBLACK,
                          open_gamecenter_dashboard);
    else if (PLATFORM == "ANDROID")
        addPlatformButton(bar, "../textures/menu/logos/googleplayservices.tga", tr("ACCOUNTSHOWACHIEVEMENTS"),
                          {MV_MENU_DEFAULT_DARKER_COLOR, MV_MENU_DEFAULT_DARKEST_COLOR, MV_MENU_DEFAULT_DARKEST_COLOR},
                          UICOLORWHITE, open_achievements);
}

void addDelete(const ElementRef& bar) {
    const double width = shownWidth(tr("ACCOUNTDELETEBUTTON"), FONTS::LMEDIUM) * 0.7 + 40;
    MVMenu::spawnButton(
        bar, Area(bar, 10, 5).takeRight(width), {},
        [] { MVMenu::showConfirmationWindow(tr("ACCOUNTDELETECONFIRMATION"), initiate_delete_account); },
        {MV_MENU_DEFAULT_DARKER_COLOR, UICOLORRED, MV_MENU_DEFAULT_DARKEST_COLOR})
        ->addAdaptedText(tr("ACCOUNTDELETEBUTTON"), {.font = FONTS::LMEDIUM, .maxscale = 0.7});
}

// ---- Where it is managed

void addWay(const ElementRef& column, size_t place, std::string_view title, std::string_view desc,
            Callback<void()> action) {
    auto button =
        MVMenu::spawnButton(column, inRows(column, 3, 10)[place], {}, std::move(action),
                            {MV_MENU_DEFAULT_BG_COLOR, MV_MENU_DEFAULT_DARKER_COLOR, MV_MENU_DEFAULT_DARKEST_COLOR});
    if (place == 2) MVMenu::addBottomBloodSmudge(button, 2); // under the texts
    const auto [upper, lower] = inRows({button, 25}, {0.6 * REST, 0.4 * REST});
    MVMenu::spawnLabel(
        button, upper, title,
        {.font = FONTS::BIG, .align = RIGHTBOT, .maxscale = MVMenu::headingScale(0.9), .intensity = 0.6});
    MVMenu::spawnLabel(button, lower, desc, {.font = FONTS::LMEDIUM, .align = RIGHTMID});
}

void addWays(const ElementRef& column) {
    addWay(column, 0, tr("ACCOUNTINFOLOGINSCREEN"), tr("ACCOUNTINFOLOGINSCREENDESC"),
           [] { open_menu(MenuId::DISPLAY_LOGIN); });
    addWay(column, 1, tr("ACCOUNTPAYMENTHISTORY"), tr("ACCOUNTPAYMENTHISTORYDESC"), MVMenu::showAccountPayments);
    addWay(column, 2, tr("ACCOUNTINFOMANAGE"), tr("ACCOUNTINFOMANAGEDESC"),
           [] { openPage(FORUM + "profile.php", true); });
}
}

ElementRef MVMenu::spawnRefreshButton(const ElementRef& bar, double margin, double height, Callback<void()> action) {
    const std::string& text = tr("WORDREFRESHACTION");
    const double words = std::min(shownWidth(text, FONTS::MEDIUM) * 0.8, 180 - height), width = words + 20 + height;
    auto button = spawnButton(bar, Area(bar, margin, margin).takeRight(width).takeTop(height), {}, std::move(action));
    button->inactiveColor = MV_MENU_DEFAULT_INACTIVE_COLOR_DARK;
    spawnLabel(button, {10, 0, words + 4, height}, text, {.align = LEFTMID, .maxscale = 0.8});
    addPart(button, Area(button, 4, 4).takeRight(height - 8),
            {.bgImage = "../textures/menu/general/buttons/reload.tga"});
    return button;
}

void MVMenu::showAccountMain() {
    if (MV_MENU_PLAYER_INFO.username.empty()) {
        MV_MENU_SPECIAL_SCREEN_ISOPEN = SideScreen::NONE;
        MV_LAST_MENU_SCREEN_OPEN = MenuSection::PLAY;
        clearNavSection();
        showNavigationBar();
        return openMenu(MenuSection::PLAY);
    }
    const int before = MV_MENU_SPECIAL_SCREEN_ISOPEN;
    leadsBackTo = before == SideScreen::ACCOUNT ? int(SideScreen::NONE) : before;
    const ElementRef section =
        beginSideScreen(SideScreen::ACCOUNT,
                        {{.text = tr("NAVBUTTONBACK"), .action = leaveAccount},
                         {.text = tr("ACCOUNTMAININFO"), .sectionId = 1, .action = showAccountMain, .right = true}},
                        {.customNav = true, .customNavHighlight = true, .selectedId = 1});

    const double row = std::min(section->size.h / 10, 50.);
    const auto [info, ways] = inColumns({section, 5}, {REST, std::min(WIN_W * 0.4, 500.)}, 10);
    const ScrollableList list =
        prepareScrollableList(addPanel(section, info), {.firstBarSize = row, .accentColor = MV_MENU_DEFAULT_BG_COLOR});
    spawnTitle(list.firstBar, Area(list.firstBar, 10, 0, 210, 0), tr("ACCOUNTMAININFO"), 0.6, LEFTMID);
    const ElementRef refresh = spawnRefreshButton(list.firstBar, 5, row - 10, [] {
        UserAccountInfo = nullptr;
        showAccountMain();
    });
    addBottomBloodSmudge(list.secondBar);
    addPlatform(list.secondBar);
    addDelete(list.secondBar);
    addWays(addPart(section, ways));
    awaitRows(list, refresh, row);
}
