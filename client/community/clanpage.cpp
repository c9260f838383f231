#include "client/base/helpers.h"
#include "client/community/internal.h"
#include "client/data/player.h"
#include "client/data/webpage.h"
#include "engine/options.h"

// The page of a clan, in its own colour: its logo, how far it has come, and who is in it.

namespace {

constexpr double gap = 10, sideWidth = 276, titleBar = 60;
constexpr ButtonColors buttonColors{{0, 0, 0, 0.1}, {0, 0, 0, 0.3}, {1, 0, 0, 0.1}};
constexpr Color barEdge{0.1, 0.1, 0.1, 0.5};

Area titlePlace(const ElementRef& column) { return Area(column, gap, 5).takeTop(titleBar - 10); }
Color shaded(const Color& color, double by) { return {color.r + by, color.g + by, color.b + by, color.a}; }

void leave() {
    MV_LAST_MENU_SCREEN_OPEN = MenuSection::CLANS;
    MVMenu::leaveSideScreen();
}

// ---- Left: its logo, and the way into it

bool mayJoin(const Clan& clan) {
    return clan.join_mode == CLAN_JOINMODE_FREEFORALL && Clans::hasRoom(clan) && MV_MENU_PLAYER_INFO.clan.id != clan.id;
}

void addJoinButton(const ElementRef& column, const Area& place, const Clan& clan) {
    auto button = MVMenu::spawnButton(
        column, place, {}, [id = clan.id] { openPage(FORUM + "clan.php?clanid=" + num(id) + "&join=1"); },
        buttonColors);
    if (mayJoin(clan)) return MVMenu::showTextExternal(button, tr("CLANSJOINCLAN"), true);
    button->inactiveColor = buttonColors.normal;
    button->deactivate(true);
    const bool isOpen = clan.join_mode == CLAN_JOINMODE_FREEFORALL;
    button->addAdaptedText(tr(isOpen ? "CLANSTATEFREEFORALL"_key : "CLANSTATEINVITEONLY"_key));
}

void addReloadVeil(const ElementRef& logo, int clanid) {
    auto veil = logo->addChild(
        {.bgColor = {0, 0, 0, 0}, .hoverColor = {0, 0, 0, 0.3}, .pressedColor = {1, 0, 0, 0.1}, .interactive = true});
    veil->addCustomDisplay([veil = veil.get()] {
        const double opacity = veil->animateColor->a * 2;
        if (opacity > 0 && veil->hoverState != BTN_NONE)
            veil->uiText(tr("CLANSRELOADLOGO"), {.col1 = Tint(1, 1, 1, std::min(opacity, 1.))});
    });
    veil->addMouseUpHandler([logo, clanid] { Clans::loadClanLogo(clanid, logo, true); });
}

void showClanInfoLeft(const ElementRef& column, const Clan& clan) {
    const auto [logo, joining] = inRows(Area(column, gap, titleBar, gap, gap), {REST, 70}, gap);
    const std::string tag = clan.is_official ? "[" + clan.tag + "]" : "(" + clan.tag + ")";
    MVMenu::spawnTitle(column, titlePlace(column), tag + " " + clan.name);
    addJoinButton(column, joining, clan);
    if (logo.h <= 0) return;
    addReloadVeil(Clans::showClanLogo(column, centred(logo, std::min(256., logo.h)), clan.id), clan.id);
}

// ---- Middle: how far it has come

void addExperience(const ElementRef& column, const Area& place, const Clan& clan) {
    const ClanLevel* now = nullptr;
    const ClanLevel* next = nullptr;
    if (clan.level < Clans::highestLevel()) {
        next = &Clans::Levels[clan.level + 1];
        if (const auto found = Clans::Levels.find(clan.level); found != Clans::Levels.end()) now = &found->second;
    }
    const double from = now ? now->min_xp : 0, needed = next ? next->min_xp - from : 0;
    const double progress = needed > 0 ? math::clamp((clan.xp - from) / needed, 0, 1) : 1;

    const auto own = [&](double by, const Color& otherwise) {
        return clan.bgColor ? shaded(*clan.bgColor, by) : otherwise;
    };
    auto edge = addPart(column, place, {.bgColor = barEdge, .shapeType = ROUNDED, .rounded = 10});
    auto body = edge->addChild({.shift = {2, 2}, .bgColor = own(0.05, {0.5, 0.1, 0.1, 1})}, true);
    if (progress > 0)
        body->addChild({.size = {body->size.w * progress, body->size.h},
                        .bgColor = own(-0.1, {0.78, 0.05, 0.08, 1}),
                        .innerShadow = {4, 4},
                        .shadowColor = {{own(0.1, {0.91, 0.34, 0.24, 1}), own(-0.2, {0.33, 0, 0, 1})}}},
                       true);
    const std::string target = next ? " / " + num(next->min_xp) : "";
    MVMenu::spawnLabel(edge, Area(edge, 10, 5), num(clan.xp) + target + " " + tr("CLANSLEGENDXP"),
                       {.font = FONTS::BIG, .maxscale = MVMenu::headingScale(0.6), .shadow = 2});
}

void addAchievement(const ElementRef& block, const Clan& clan) {
    const double h = block->size.h;
    const AdaptedTextOptions small{.font = FONTS::LMEDIUM, .maxscale = 0.7};
    if (!clan.top_achievement) return block->addAdaptedText(tr("CLANSTOPACHMISSING"), small);
    const double side = h >= 110 ? 100 : h - gap;
    const auto [icon, texts] = inColumns({block, gap}, {side, REST}, gap);
    const std::string picture = "../textures/clans/achievements/" + num(clan.top_achievement) + ".tga";
    addPart(block, centred(icon, side), {.bgImage = picture});
    const auto achievement = Clans::Achievements.find(clan.top_achievement);
    if (achievement == Clans::Achievements.end()) return;
    const auto [name, description] = inRows(texts, {REST, REST});
    MVMenu::spawnLabel(block, name, achievement->second.name, {.align = CENTERBOT, .maxscale = 0.9});
    MVMenu::spawnLabel(block, description, achievement->second.description,
                       {.font = FONTS::LMEDIUM, .align = CENTER, .maxscale = 0.7});
}

void showClanInfoMid(const ElementRef& column, const Clan& clan) {
    const auto [experience, wars, achievement] = inRows(Area(column, 30, titleBar, 30, gap), {60, REST, REST}, gap);
    const auto [left, right] = inColumns(titlePlace(column), {REST, REST}, 2 * gap);
    const std::string rank = clan.rank < 1 ? tr("CLANSTATEUNRANKED") : tr("CLANSLEGENDRANK") + " " + num(clan.rank);
    MVMenu::spawnTitle(column, left, rank);
    MVMenu::spawnTitle(column, right, tr("CLANSLEGENDLEVEL") + " " + num(clan.level));
    addExperience(column, experience, clan);
    const auto button = MVMenu::spawnButton(
        column, wars, {}, [id = clan.id] { openPage(FORUM + "clan_war.php?clanid=" + num(id)); }, buttonColors);
    MVMenu::showTextExternal(button, tr("CLANSVIEWWARSFORUM"), true);
    addAchievement(addPart(column, achievement), clan);
}

// ---- Right: who is in it

constexpr double memberHeight = 40;

// Heads are drawn over all that is flat. Cubes in the bars' corners keep them in the list; without shaders these would
// have another colour than the bars, and heads that aren't wholly in the list are left out.
bool hasCorners() { return get_option("shaders") == 1; }
void addCorner(const ElementRef& bar, double height, const Color& color) {
    if (!hasCorners()) return;
    auto holder = bar->addChild({.size = {memberHeight, height}, .viewport = true});
    UIElement3D::makeViewport(holder, {.globalid = bar->globalid})
        ->addChild({.pos = {0, 0, 10}, .size = {2, 2, 2}, .shapeType = CUBE, .bgColor = color});
}
void keepInList(const ElementRef& head, const ElementRef& list) {
    if (hasCorners()) return;
    head->parent->addCustomDisplay([head, row = head->parent.get(), list] {
        const bool isInside = row->pos.y >= list->pos.y && row->pos.y + memberHeight <= list->pos.y + list->size.h;
        if (head->displayed != isInside) head->setVisible(isInside, true);
    });
}

struct RosterRow {
    std::string text;
    bool isTitle = false;
    double tint = 0;
};
std::vector<RosterRow> rowsOf(const Clan& clan) {
    std::vector<RosterRow> rows;
    const auto add = [&](const std::vector<std::string>& names, const std::string& own, std::string_view one,
                         std::string_view several, double tint) {
        if (names.empty()) return;
        rows.push_back({own.empty() ? tr(names.size() > 1 ? several : one) : own, true});
        for (const std::string& name : names) rows.push_back({name, false, rows.size() % 2 ? 0 : tint});
    };
    add(clan.leaders, clan.leaderscustom, "CLANLEADER"_key, "CLANLEADERS"_key, 0.1);
    add(clan.members, clan.memberscustom, "CLANMEMBER"_key, "CLANMEMBERS"_key, 0.05);
    return rows;
}

std::string countOf(const Clan& clan) {
    const auto level = Clans::Levels.find(clan.level);
    const bool isLimited = !Clans::isBeginnerClan(clan.id) && level != Clans::Levels.end();
    return num(clan.members_total) + (isLimited ? "/" + num(level->second.max_members) : "");
}

void showClanMemberlist(const ElementRef& column, const Clan& clan) {
    const Color color = clan.bgColor.value_or(MV_MENU_DEFAULT_DARKER_COLOR);
    const ScrollableList list = MVMenu::prepareScrollableList(
        column, {.firstBarSize = titleBar, .secondBarSize = memberHeight, .scrollSize = 15, .accentColor = color});
    MVMenu::spawnTitle(list.firstBar, Area(list.firstBar, memberHeight, 5),
                       tr("CLANSLEGENDROSTER") + " (" + countOf(clan) + ")");
    addCorner(list.firstBar, titleBar, color);
    addCorner(list.secondBar, memberHeight, color);

    const std::vector<RosterRow> rows = rowsOf(clan);
    if (rows.empty()) return list.listingView->addChild({.shift = {gap, gap}})->addAdaptedText(tr("CLANSMEMBERSEMPTY"));
    std::vector<std::string> names = clan.leaders;
    names.insert(names.end(), clan.members.begin(), clan.members.end());
    const Clans::RosterHeads heads(column, std::move(names));
    const auto build = [holder = list.listingHolder, view = list.listingView, rows, heads](size_t place) {
        const RosterRow& row = rows[place];
        auto element = addRow(holder, memberHeight, place);
        element->bgColor = {0, 0, 0, row.tint};
        if (row.isTitle) {
            MVMenu::spawnLabel(element, Area(element, 5, 2), row.text, {.maxscale = 0.9});
            return element;
        }
        const auto [head, name] = inColumns(element, {memberHeight, REST});
        keepInList(heads.showPlayerAvatar(element, memberHeight, row.text), view);
        MVMenu::spawnLabel(element, Area(name, 5), row.text,
                           {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.7});
        return element;
    };
    MVMenu::scrollRows(list, RowsOnDemand{rows.size(), memberHeight, build});
}
}

void Clans::showClan(int clanid) {
    const ElementRef section =
        MVMenu::beginSideScreen(SideScreen::NONE, {{.text = tr("NAVBUTTONBACK"), .action = leave}});
    MVMenu::OpenAgain = [clanid] { showClan(clanid); };
    const auto isThere = [clanid] { return isReady() && Data.contains(clanid); };
    if (!isThere()) return awaitClans(section, tr("NETWORKLOADING"), isThere, [clanid] { showClan(clanid); });

    const Clan clan = Data[clanid];
    auto page = section->addChild({.uiColor = clan.colorNegative ? UICOLORBLACK : UICOLORWHITE,
                                   .uiShadowColor = clan.colorNegative ? UICOLORWHITE : UICOLORBLACK});
    DataChanged.listen(page, [clanid] { showClan(clanid); });
    ProfileChanged.listen(page, [clanid, own = MV_MENU_PLAYER_INFO.clan.id] { // who is in it can't join it
        if (MV_MENU_PLAYER_INFO.clan.id != own) showClan(clanid);
    });
    const auto add = [&](const Rect& column) {
        return addPart(page, column, {.bgColor = clan.bgColor.value_or(MV_MENU_DEFAULT_BG_COLOR)});
    };
    const double rest = page->size.w - sideWidth - 30;
    const auto [left, middle, roster] =
        inColumns({page, 5}, {sideWidth, REST, std::min(rest * 2 / 3 < 200 ? 200 : rest / 3, sideWidth)}, 10);
    showClanInfoLeft(add(left), clan);
    showClanMemberlist(add(roster), clan);
    showClanInfoMid(add(middle), clan);
}
