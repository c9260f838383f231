#include "client/progress/internal.h"
#include "client/store/store.h"
#include "client/ui/finger.h"
#include "engine/clock.h"
#include "engine/console.h"

// The quests: their categories, beside the quests of one.

namespace {

constexpr double questHeight = 46, categoryHeight = 36, questGap = 5;

struct Category {
    std::string name;
    QuestList quests = {};

    QuestList canBeClaimed() const {
        QuestList claimable;
        std::ranges::copy_if(quests, std::back_inserter(claimable), &QuestData::canBeClaimed);
        return claimable;
    }
};
enum { REPEATING, LIMITED, RANKED, BATTLE_PASS, GLOBAL_ACTIVE, GLOBAL_COMPLETED };

struct QuestsScreen {
    bool navBack = false;
    Callback<void()> backFunc = {};
    std::vector<Category> categories = {};
    size_t open = REPEATING;      // it stays when newer quests come,
    Shared<double> position = 0.; // and so does where its list is scrolled to
    ElementRef types = {}, list = {};
    Marked marked = {}; // its button
};
using QuestsScreenRef = std::shared_ptr<QuestsScreen>;

int categoryOf(const QuestData& quest) {
    if (quest.global) return quest.claimed ? GLOBAL_COMPLETED : GLOBAL_ACTIVE;
    return quest.ranked ? RANKED : quest.bp_xp ? BATTLE_PASS : quest.timeleft ? LIMITED : REPEATING;
}

std::vector<Category> findCategories() {
    std::vector<Category> categories = {{tr("QUESTSREPEATING")},    {tr("QUESTSLIMITED")},
                                        {tr("QUESTSRANKED")},       {tr("QUESTSBATTLEPASS")},
                                        {tr("QUESTSGLOBALACTIVE")}, {tr("QUESTSGLOBALCOMPLETED")}};
    for (const auto& list : {Quests::QuestsData, Quests::QuestsGlobalData})
        for (const QuestRef& quest : *list) categories[categoryOf(*quest)].quests.push_back(quest);
    QuestList& completed = categories[GLOBAL_COMPLETED].quests;
    completed = table::qsort(completed, {{&QuestData::requirement}, {&QuestData::type}});
    return categories;
}

// ---- One quest, in one row or two

void showQuestList(const QuestsScreenRef& screen);

ElementRef addBackground(const ElementRef& row, double top, double bottom, TopBottom corners) {
    return addPart(row, {row, questGap, top, questGap, bottom},
                   {.bgColor = MV_MENU_DEFAULT_DARKER_COLOR, .shapeType = ROUNDED, .rounded = corners});
}

void claim(const QuestsScreenRef& screen, const QuestList& quests) {
    Quests::claim(quests, screen->list, [screen] { showQuestList(screen); });
    showQuestList(screen);
}

void addBar(const ElementRef& view, const Rect& place, const QuestsScreenRef& screen, const QuestRef& quest) {
    auto bar = addPart(view, place, {.bgColor = MV_MENU_DEFAULT_DARKEST_COLOR, .shapeType = ROUNDED, .rounded = 4});
    const bool isClaimable = quest->canBeClaimed(), isOver = !quest->claimed && quest->hasExpired(),
               isOnItsWay = Quests::isBeingClaimed(*quest);
    const double part = quest->claimed ? 1 : quest->progresspercentage();
    ElementRef fill;
    if (part > 0) {
        fill = addPart(bar, Area(bar).takeLeft(std::max(8., place.w * part)),
                       {.bgColor = isClaimable ? MV_MENU_DEFAULT_ORANGE : MV_MENU_DEFAULT_BG_COLOR,
                        .hoverColor = MV_MENU_DEFAULT_DARKER_ORANGE,
                        .pressedColor = MV_MENU_DEFAULT_YELLOW,
                        .shapeType = ROUNDED,
                        .rounded = 4,
                        .interactive = isClaimable});
        if (isClaimable) fill->addMouseUpHandler([screen, quest] { claim(screen, {quest}); });
    }
    if (isOver)
        for (const ElementRef& e : {bar, fill})
            if (e) e->bgColor = MV_MENU_DEFAULT_INACTIVE_COLOR_DARK;
    if (isOnItsWay) return void(MVMenu::displayLoadingMarkSmall(fill, ""));
    const std::string text = quest->claimed ? tr("REWARDSCLAIMSUCCESS")
                             : isClaimable  ? tr("QUESTSCLAIMREWARD")
                                            : num(quest->progress) + " / " + num(quest->requirement);
    auto label = (isClaimable ? fill : bar)->addChild({.shift = {10, 3}});
    if (isClaimable) label->uiColor = UICOLORBLACK;
    label->addAdaptedText(text, {.maxscale = 0.8});
}

void addRewards(const ElementRef& view, const QuestData& quest) {
    Area rest(view, 2, 2);
    const auto add = [&](BattlePassReward reward) {
        reward.claimed = quest.claimed;
        reward.static_ = true;
        reward.bgColor = quest.canBeClaimed() ? MV_MENU_DEFAULT_ORANGE : MV_MENU_DEFAULT_BG_COLOR;
        reward.bgOutlineColor = MV_MENU_DEFAULT_DARKEST_COLOR;
        BattlePass::showPrizeItem(addPart(view, rest.takeRight(rest.h, questGap)), reward);
    };
    if (quest.reward > 0)
        add(quest.rewardid == 0                  ? BattlePassReward{.qc = quest.reward}
            : quest.rewardid == ITEM_DARIZ_AZIZU ? BattlePassReward{.st = quest.reward}
                                                 : BattlePassReward{.itemid = quest.rewardid});
    if (quest.bp_xp > 0) add({.bpxp = quest.bp_xp});
}

// Its bar turns grey when the quest's time is over, and the second row tells of it.
void showQuest(const ElementRef& row, const QuestsScreenRef& screen, const QuestRef& quest, bool hasMore) {
    auto view = addBackground(row, questGap, hasMore ? 0 : questGap, {4, hasMore ? 0 : 4});
    const auto [name, bar, rewards] =
        inColumns({0, 0, view->size.w, questHeight - 2 * questGap}, {REST, 2 * REST, REST});
    MVMenu::spawnLabel(view, Area(name, 10), Quests::getQuestName(*quest), {.align = LEFTMID, .maxscale = 0.85});
    addBar(view, Area(bar, 0, 4), screen, quest);
    addRewards(addPart(view, rewards), *quest);
    if (!quest->timeleft || quest->hasExpired()) return;
    row->addCustomDisplay([quest, isOver = false]() mutable {
        if (isOver || !quest->hasExpired()) return;
        isOver = true;
        Quests::recount(); // its reward is lost
        Quests::QuestsChanged.tell();
    });
}
void showDetails(const ElementRef& row, const QuestData& quest) {
    auto view = addBackground(row, 0, questGap, {0, 4});
    Area rest(view, 10, 0, 10, 4);
    const Area time = quest.timeleft ? rest.takeRight(view->size.w / 3 - 10, 10) : Area();
    const AdaptedTextOptions small{.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.75};
    MVMenu::spawnLabel(view, rest, Quests::descriptionOf(quest), small);
    if (!quest.timeleft) return;
    auto line = addPart(view, time);
    line->addCustomDisplay(true, [line = line.get(), expires = quest.expires] {
        const double left = expires - clock_real();
        const std::string text =
            left > 0 ? tr("QUESTEXPIRESIN") + " " + MVMenu::getTime(left, 2) : tr("QUESTEXPIREDMSG");
        if (left <= 0) Quests::QUESTS_LASTUPDATE.requireUpdate = true;
        line->uiText(text, {.font = FONTS::LMEDIUM, .align = RIGHTMID, .scale = 0.65});
    });
}

// ---- The quests of a category

void showQuestList(const QuestsScreenRef& screen) {
    const Category& category = screen->categories[screen->open];
    struct Row {
        QuestRef quest;
        bool isFirst, hasMore;
    };
    std::vector<Row> rows;
    for (const QuestRef& quest : category.quests) {
        const bool hasMore = !quest->global || !quest->description.empty();
        rows.push_back({quest, true, hasMore});
        if (hasMore) rows.push_back({quest, false, false});
    }
    const auto fill = [screen, rows](const ElementRef& row, size_t place) {
        const Row& r = rows[place];
        row->about = num(r.quest->id);
        r.isFirst ? showQuest(row, screen, r.quest, r.hasMore) : showDetails(row, *r.quest);
    };
    screen->list->kill(true);
    const ScrollableList list = MVMenu::showList(screen->list, {.title = category.name,
                                                                .count = rows.size(),
                                                                .rowHeight = questHeight,
                                                                .fill = fill,
                                                                .clickable = false,
                                                                .smudge = 2,
                                                                .position = screen->position});
    if (category.canBeClaimed().empty()) return;
    const ElementRef& bar = list.secondBar;
    MVMenu::spawnButton(bar, centred(bar, std::min(300., bar->size.w - 20), 40), tr("EVENTSCLAIMALL"),
                        [screen] { claim(screen, screen->categories[screen->open].canBeClaimed()); });
}

// ---- The categories

void addCount(const ElementRef& button, const Category& category) {
    const double side = button->size.h * 0.6;
    auto badge = addPart(button, centred(Area(button, 10, 0).takeRight(side), side),
                         {.bgColor = MV_MENU_DEFAULT_BG_COLOR, .shapeType = ROUNDED, .rounded = side / 2});
    badge->addChild({.shift = {3, 3}})->addAdaptedText(num(category.quests.size()), {.maxscale = 0.7});
    if (category.canBeClaimed().empty()) return;
    addPart(badge, Area(badge).takeRight(side / 3).takeTop(side / 3),
            {.bgColor = MV_MENU_DEFAULT_ORANGE, .shapeType = ROUNDED, .rounded = side / 6});
}

void showCategory(const ElementRef& row, const QuestsScreenRef& screen, size_t place) {
    const Category& category = screen->categories[place];
    auto button = MVMenu::spawnButton(row, Area(row, questGap, 2), {}, {});
    button->about = category.name;
    MVMenu::spawnLabel(button, inColumns({button, 10, 0}, {REST, button->size.h})[0], category.name,
                       {.align = LEFTMID, .maxscale = 0.8});
    addCount(button, category);
    if (place == screen->open) screen->marked.mark(button, MV_MENU_DEFAULT_DARKEST_COLOR);
    button->addMouseUpHandler([screen, place, b = button.get()] {
        if (screen->open == place) return;
        screen->marked.mark(b->shared_from_this(), MV_MENU_DEFAULT_DARKEST_COLOR);
        screen->open = place;
        *screen->position = 0;
        MV_MENU_QUESTS_ACTIVE_SECTION = place < GLOBAL_ACTIVE ? int(place) + 1 : 0;
        showQuestList(screen);
    });
}

void showCategories(const QuestsScreenRef& screen) {
    std::vector<Callback<void(const ElementRef& row)>> rows;
    const auto addTitle = [&](std::string_view text) {
        rows.push_back([text = std::string(text)](const ElementRef& row) {
            MVMenu::spawnTitle(row, Area(row, 10, 3), text, 0.45, LEFTMID);
        });
    };
    const auto addButtons = [&](size_t from, size_t to) {
        for (size_t place = from; place <= to; ++place)
            if (!screen->categories[place].quests.empty())
                rows.push_back([screen, place](const ElementRef& row) { showCategory(row, screen, place); });
    };
    addTitle(tr("QUESTSREGULAR"));
    addButtons(REPEATING, BATTLE_PASS);
    rows.push_back([](const ElementRef&) {});
    addTitle(tr("QUESTSGLOBAL"));
    addButtons(GLOBAL_ACTIVE, GLOBAL_COMPLETED);
    MVMenu::showList(screen->types, {.title = tr("NAVBUTTONQUESTS"),
                                     .count = rows.size(),
                                     .rowHeight = fingerRow(categoryHeight),
                                     .fill = [rows](const ElementRef& row, size_t place) { rows[place](row); },
                                     .clickable = false});
}

// ---- The screen

void showNavigation(const QuestsScreen& screen) {
    Notifications::showNavigation(Notifications::getNavigationButtons(screen.navBack, screen.backFunc),
                                  Notifications::QUESTS);
}

void showQuests(const QuestsScreenRef& screen) {
    const ElementRef section = MVMenu::CurrentSection;
    section->kill(true);
    showNavigation(*screen);
    screen->categories = findCategories();
    if (screen->categories[screen->open].quests.empty()) screen->open = REPEATING;
    const auto [types, list] = MVMenu::addPanels(section, {REST, 3 * REST}, true);
    screen->types = types;
    screen->list = list;
    showCategories(screen);
    showQuestList(screen);
    Quests::QuestsChanged.listen(screen->list, [screen] {
        if (Quests::areThere()) return showQuests(screen);
        if (!Quests::QuestsData) Quests::showMain(screen->navBack, screen->backFunc); // another player's will come
    });
}

void awaitQuests(const ElementRef& view, const QuestsScreenRef& screen) {
    constexpr double patience = 10; // seconds
    MVMenu::displayLoadingMark(view, tr("QUESTSUPDATING"));
    view->addCustomDisplay([view = view.get(), screen, until = clock_real() + patience, isOver = false]() mutable {
        if (isOver) return;
        if (Quests::areThere()) return showQuests(screen);
        isOver = clock_real() > until && Quests::QuestDataErrors > 0;
        if (!isOver) return;
        view->kill(true);
        view->addChild({.shift = {20, 20}})->addAdaptedText(tr("ERRORTRYAGAIN"));
        MVMenu::addBottomBloodSmudge(view->shared_from_this());
    });
}
}

void Quests::showMain(bool navBack, Callback<void()> backFunc) {
    usage_event("quests");
    const auto screen =
        std::make_shared<QuestsScreen>(QuestsScreen{.navBack = navBack, .backFunc = std::move(backFunc)});
    int& section = MV_MENU_QUESTS_ACTIVE_SECTION;
    if (section < 1 || section > GLOBAL_ACTIVE) section = 1;
    screen->open = size_t(section) - 1;
    if (BattlePass::UserData) addBattlePassQuests();
    if (areThere() && !requiresGlobalDataUpdate()) return showQuests(screen);
    MVMenu::CurrentSection->kill(true);
    showNavigation(*screen);
    download();
    awaitQuests(MVMenu::spawnPanel(MVMenu::CurrentSection), screen);
}
