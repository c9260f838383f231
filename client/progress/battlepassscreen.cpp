#include "client/base/helpers.h"
#include "client/data/player.h"
#include "client/events/events.h"
#include "client/menu/layout.h"
#include "client/menu/menu.h"
#include "client/progress/battlepass.h"
#include "client/store/store.h"
#include "client/tutorials/tutorials.h"

// The battle pass: how far the player has come, and what each level brings.

using namespace BattlePass;

namespace {

constexpr double gap = 10;

// ---- The bar across the top

void addExperience(const ElementRef& view) {
    const BattlePassUserData& user = *UserData;
    const BattlePassLevel *reached = levelAt(user.level), *next = levelAt(user.level + 1);
    const double h = view->size.h, thickness = std::min(10., h / 5);
    const auto [above, texts, between, track] = inRows(view, {0.1 * h, 0.5 * h, 0.1 * h, thickness});
    const auto [caption, amount, margin] = inColumns(texts, {REST, REST, 0}, 5);
    const auto addText = [&](const Area& place, std::string_view text, int align, const Color& color) {
        addPart(view, place, {.uiColor = color})->addAdaptedText(text, {.align = align, .maxscale = 0.9});
    };
    addText(caption, tr("BATTLEPASSEXPERIENCE") + ":", LEFTMID, UICOLORWHITE);
    addText(amount, numberFormat(user.xp) + (next ? " / " + numberFormat(next->xp_total) : ""), RIGHTMID,
            MV_MENU_DEFAULT_YELLOW);

    const double gained = user.xp - (reached ? reached->xp_total : 0),
                 progress = std::clamp(gained / std::max(1, next ? next->xp : 1), 0., 1.);
    const auto addTrack = [&](const Area& place, const Color& color) {
        addPart(view, place, {.bgColor = color, .shapeType = ROUNDED, .rounded = thickness / 2});
    };
    addTrack(track, {0, 0, 0, 0.4});
    if (progress > 0) addTrack(Area(track).takeLeft(std::max(track.w * progress, thickness)), MV_MENU_DEFAULT_ORANGE);
}

ElementRef addAction(const ElementRef& bar, const Rect& rect, std::string_view text, Callback<void()> action,
                     bool isOrange) {
    const ButtonColors orange{MV_MENU_DEFAULT_ORANGE, MV_MENU_DEFAULT_DARKER_ORANGE, MV_MENU_DEFAULT_DARKEST_ORANGE},
        dark{MV_MENU_DEFAULT_DARKEST_COLOR, MV_MENU_DEFAULT_DARKER_COLOR, MV_MENU_DEFAULT_LIGHTER_COLOR};
    auto button = MVMenu::spawnButton(bar, rect, {}, std::move(action), isOrange ? orange : dark);
    button->uiColor = isOrange ? UICOLORBLACK : UICOLORWHITE;
    button->addChild({.shift = {10, 5}})->addAdaptedText(text, {.maxscale = 0.9});
    return button;
}

void showProgress(const ElementRef& bar) {
    const BattlePassUserData& user = *UserData;
    const double share = bar->size.w / 5;
    Area rest(bar, 0, 10, gap, 10);
    const Area level = rest.takeLeft(share, gap);
    const Area premium = user.premium ? Area() : rest.takeRight(share, gap), next = rest.takeRight(share, 2 * gap);
    MVMenu::spawnTitle(bar, Area(level, gap, 0), tr("BATTLEPASSLEVEL") + " " + num(user.level), 0.7);
    addExperience(addPart(bar, rest));

    if (hasReward())
        addAction(bar, next, tr("BATTLEPASSCLAIMREWARD"), spawnPrizeClaimWindow, true);
    else {
        auto buy = addAction(bar, next, tr("BATTLEPASSPURCHASELEVEL"), spawnPurchaseLevelWindow, false);
        if (!levelAt(user.level + 1)) {
            buy->inactiveColor = MV_MENU_DEFAULT_INACTIVE_COLOR_DARK;
            buy->deactivate(true);
            MVMenu::displayPopup(buy, tr("BATTLEPASSREACHEDMAXLEVEL"),
                                 {.side = POPUP_BELOW, .forceManualPosCheck = true});
        }
    }
    if (!user.premium) addAction(bar, premium, tr("BATTLEPASSPURCHASEPREMIUM"), spawnPurchasePrimeWindow, true);
}

// ---- The levels

// What a tile of a level's track says, but for the reward itself.
BattlePassReward stateOf(const BattlePassLevel& level, bool premium) {
    const BattlePassUserData& user = *UserData;
    return {.claimed = (premium ? user.level_premium : user.level) >= level.level,
            .locked = user.level_available < level.level || (premium && !user.premium),
            .premium = premium};
}
// The rewards of a track, each by itself.
std::vector<BattlePassReward> rewardsOf(const BattlePassLevel& level, bool premium) {
    std::vector<BattlePassReward> rewards;
    const auto add = [&](int BattlePassReward::*kind, int amount) {
        if (amount <= 0) return;
        rewards.push_back(stateOf(level, premium));
        rewards.back().*kind = amount;
    };
    add(&BattlePassReward::st, premium ? level.st_premium : level.st);
    add(&BattlePassReward::qc, premium ? level.qc_premium : level.qc);
    add(&BattlePassReward::itemid, premium ? level.itemid_premium : level.itemid);
    return rewards;
}

constexpr double levelHeight = 30;
void addLevelName(const ElementRef& column, int level) {
    MVMenu::spawnLabel(column, Area(Area(column).takeTop(levelHeight), 2, 2), tr("BATTLEPASSLVL") + " " + num(level),
                       {.maxscale = 0.8});
}

// One below the other in equal shares of a column's part.
void stack(const ElementRef& column, const Area& part, const std::vector<BattlePassReward>& rewards) {
    const std::vector<Area> places = inRows(part, rewards.size());
    for (size_t i = 0; i < rewards.size(); ++i) showPrizeItem(addPart(column, Area(places[i], 5, 2.5)), rewards[i]);
}

// The level's name, the free rewards, and those of the premium track.
std::array<Area, 3> partsOf(const ElementRef& column) {
    return inRows(column, {levelHeight, std::min(200., (column->size.h - levelHeight) / MaxLevelPrizes()), REST});
}
void addTrackNames(const ElementRef& bar) {
    const auto [level, free, premium] = partsOf(bar);
    MVMenu::spawnLabel(bar, Area(free, 5), tr("BATTLEPASSTRACKFREE"));
    MVMenu::spawnLabel(bar, Area(premium, 5), tr("BATTLEPASSTRACKPREMIUM"));
}

void showLevelPrize(const ElementRef& column, const BattlePassLevel& level) {
    addLevelName(column, level.level);
    const auto [name, upper, lower] = partsOf(column);
    addPart(column, {column, 2, levelHeight, 2, 0}, {.bgColor = MV_MENU_DEFAULT_DARKER_COLOR});
    BattlePassReward free = stateOf(level, false);
    free.qc = level.qc;
    free.st = level.st;
    free.itemid = level.itemid;
    if (free.qc || free.st || free.itemid) stack(column, upper, {free});
    stack(column, lower, rewardsOf(level, true));
}

// The next level whose number is a multiple of five, or the last one.
const BattlePassLevel& milestone() {
    for (const BattlePassLevel& level : *LevelData)
        if (level.level % 5 == 0 && level.level >= UserData->level) return level;
    return LevelData->back();
}
void showMilestone(const ElementRef& panel) {
    const BattlePassLevel& level = milestone();
    addLevelName(panel, level.level);
    std::vector<BattlePassReward> rewards = rewardsOf(level, false);
    for (BattlePassReward& reward : rewardsOf(level, true)) rewards.push_back(reward);
    for (BattlePassReward& reward : rewards) reward.static_ = true;
    const Area place(panel, 0, levelHeight, 0, 0);
    stack(panel, centred(place, place.w, std::min(place.h, place.w * double(rewards.size()))), rewards);
}

// The levels vanish towards a bar beside them.
void addFade(const ElementRef& bar, const Area& place, bool toTheRight) {
    const Color color = *bar->bgColor, none{color.r, color.g, color.b, 0};
    addPart(bar->parent, place,
            {.bgGradient = toTheRight ? Gradient{none, color} : Gradient{color, none},
             .bgGradientMode = BODYPARTS::R_BICEPS}); // that is across
}

void showPrizes(const ElementRef& view) {
    const double width = std::min(120., WIN_W / 12);
    const ScrollableList list = MVMenu::prepareScrollableList(
        view, {.firstBarSize = width, .scrollSize = 16, .orientation = SCROLL_HORIZONTAL});
    const ElementRef holder = list.listingHolder;
    const auto build = [holder, width, levels = *LevelData](size_t place) { // a next season may have fewer
        auto column = holder->addChild({.pos = {double(place) * width, 0}, .size = {width, holder->size.h}});
        showLevelPrize(column, levels[place]);
        return column;
    };
    const ElementRef bar =
        MVMenu::scrollRows(list, RowsOnDemand{LevelData->size(), width, build}, {.scrollSpeed = 0.4});
    holder->moveTo(-std::max(0, UserData->level - 1) * width, {}, true); // the player's level comes first
    bar->listReload();
    Area between(view, width, 0);
    addFade(list.firstBar, between.takeLeft(12), false);
    addFade(list.secondBar, between.takeRight(12), true);
    addTrackNames(list.firstBar);
    showMilestone(list.secondBar->addChild({.bgColor = MV_MENU_DEFAULT_DARKEST_COLOR}));
}

// ---- Around them

void addSeasonLine(const ElementRef& line) {
    line->addCustomDisplay([label = line->addChild({}), shown = std::string()]() mutable {
        const int left = getTimeLeft();
        const std::string text =
            left > 0 ? tr("BATTLEPASSTIMELEFT") + " " + MVMenu::getTime(left, 3) : tr("BATTLEPASSTIMEOVER");
        if (std::exchange(shown, text) != text) label->addAdaptedText(text, {.font = FONTS::LMEDIUM});
    });
}

void showQuests() {
    constexpr int ofBattlePass = 4;
    MV_MENU_QUESTS_ACTIVE_SECTION = ofBattlePass;
    Quests::showMain(true, [] {
        MVMenu::clearNavSection();
        MVMenu::showNavigationBar();
        BattlePass::showMain();
    });
}

bool isCurrent() { return UserData && UserData->qi == MV_MENU_PLAYER_INFO.data.qi; }
void awaitUserData(const ElementRef& section) {
    const ElementRef view = MVMenu::spawnPanel(section);
    const auto ask = [view] { getUserData(view); };
    MVMenu::awaitData(
        view,
        {.message = tr("BATTLEPASSLOADING"), .isThere = isCurrent, .show = BattlePass::showMain, .askAgain = ask});
    ask();
}
}

void BattlePass::showMain() {
    const ElementRef& section = MVMenu::CurrentSection;
    section->kill(true);
    if (MV_MENU_PLAYER_INFO.username.empty()) return MVMenu::showLoginError(section, tr("BATTLEPASSTITLE"));
    if (!levelAt(1)) UserData.reset();
    if (!isCurrent()) return awaitUserData(section);
    if (!Store::Ready) return Store::awaitCatalogue(section, showMain);

    const auto [bar, below] = inRows({section, 5}, {std::min(90., section->size.h / 5), REST}, gap);
    const double infoWidth = (below.h - gap) * 2 / 3 / 0.639;
    const auto [track, side] = inColumns(below, {REST, std::min(below.w * 0.3, infoWidth)}, gap);
    const auto [quests, info] = inRows(side, {REST, 2 * REST}, gap);
    showProgress(addPart(section, bar,
                         {.bgColor = MV_MENU_DEFAULT_BG_COLOR,
                          .bgImage = "../textures/menu/battlepass/qcpattern.tga",
                          .imagePatterned = true,
                          .atlas = {0, 0, 64, 64}}));
    const ElementRef prizes = MVMenu::addPanel(section, track);
    const auto [levels, season] = inRows(prizes, {REST, 30});
    MVMenu::addBottomBloodSmudge(prizes);
    showPrizes(addPart(prizes, levels));
    addSeasonLine(addPart(prizes, Area(season, gap)));
    UserDataChanged.listen(prizes, showMain);
    if (getTimeLeft() <= 0) getUserData(); // the next season may have begun
    if (!UserData->premium) Store::OffersChanged.listen(prizes, [] { getUserData(); }); // a payment renews them

    MVMenu::showHomeButton(MVMenu::spawnTile(section, quests), {.title = tr("BATTLEPASSQUESTS"),
                                                                .subtitle = tr("BATTLEPASSQUESTSDESC"),
                                                                .ratio = 0.5,
                                                                .action = showQuests,
                                                                .disableUnload = true});
    MVMenu::showHomeButton(MVMenu::spawnTile(section, info),
                           {.image = "../textures/menu/battlepass/battlepassinfolarge.tga",
                            .ratio = 0.639,
                            .action = Events::showBattlepassInfo,
                            .disableUnload = true},
                           {.smudge = 2});
}
