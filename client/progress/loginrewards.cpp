#include "client/base/characters.h"
#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/data/request.h"
#include "client/progress/internal.h"
#include "client/store/store.h"
#include "engine/clock.h"
#include "engine/hooks.h"
#include "engine/network.h"
#include "engine/sound.h"

// A reward for each day on which the player logs in, seven in a row.

namespace {

constexpr size_t days = 7;

struct DayReward { // an item, or QC
    int qc = 0, itemid = 0;
};
std::map<size_t, DayReward> Data; // by the day, from 0

// "REWARD", the day, the kind, the QC and the item, each with a tab after it.
void readDay(std::string_view text) {
    LineReader line(text);
    const bool isReward = line.next().starts_with("REWARD");
    const int day = wholeNumber(line.next(), days);
    line.skip();
    const int qc = wholeNumber(line.next()), item = wholeNumber(line.next());
    if (isReward && line.ok && day) Data[size_t(day) - 1] = {qc, item};
}

bool isSubscriber() { return Store::Discounts.Zudid.value_or(false); } // who gets as much again

std::string describe(const DayReward& reward) {
    if (reward.itemid) {
        const StoreItem item = Store::getItemInfo(reward.itemid);
        return item.itemid ? item.itemname : "";
    }
    return reward.qc ? numberFormat(reward.qc) + " " + tr("WORDQC") : "";
}
std::string bonusOf(const DayReward& reward) {
    if (!isSubscriber() || (reward.itemid ? reward.itemid != ITEM_DARIZ_AZIZU : !reward.qc)) return "";
    return "+ " + (reward.itemid ? "1 " + tr("WORDST") : numberFormat(reward.qc) + " " + tr("WORDQC")) + " " +
           tr("REWARDSPRIMEBONUS");
}

// ---- Claiming

constexpr const char* claimName = "loginreward";
std::optional<int> takenUntil; // the time of the reward that was taken: the engine hears of it later
bool isTaken(const LoginRewards& state) { return takenUntil == state.timeLeft; }
bool isToBeRepeated = false;
bool isClaiming() { return isToBeRepeated || Request::isActing(claimName); }

struct ClaimButton {
    ElementRef button, label;
    void say(const std::string& text, bool isActive = false) const {
        label->addAdaptedText(text);
        button->setActive(isActive, true);
    }
};

// "REWARDS 0; 1 2 0": whether it was refused, and why.
enum Answer { TAKEN, NONE_AVAILABLE, TIMEOUT, OTHER, UNREADABLE };
Answer readAnswer(const std::string& reply) {
    const std::string answer = replaced(reply, "REWARDS 0; ", "");
    const auto values = valuesOf(answer);
    const int status = values.empty() ? -1 : wholeNumber(values[0], 1, -1),
              why = values.size() > 1 ? wholeNumber(values[1], 1000, -1) : -1;
    return status < 0 ? UNREADABLE : status == 0 ? TAKEN : why == 0 ? NONE_AVAILABLE : why == 1 ? TIMEOUT : OTHER;
}
std::optional<ActionOutcome> outcomeIn(const std::string& reply) {
    switch (readAnswer(reply)) {
    case TAKEN:
        return ActionOutcome{tr("REWARDSCLAIMSUCCESS"), true};
    case NONE_AVAILABLE:
        return ActionOutcome{tr("REWARDSNOAVAILABLE")};
    case TIMEOUT:
        return ActionOutcome{tr("REWARDSCLAIMTIMEOUT")};
    case OTHER:
        return ActionOutcome{tr("REWARDSCLAIMERROROTHER")};
    default:
        return gatewayOutcome(tr("REWARDSCLAIMSUCCESS"), tr("REWARDSCLAIMERROROTHER"))(reply);
    }
}

void readAnew(const DayReward& reward, bool isTaken) {
    update_qc_balance(true);
    PlayerInfo::awaitBalances();
    if (!isTaken) return;
    takenUntil = PlayerInfo::getLoginRewards().timeLeft;
    MV_MENU_NOTIFICATIONS_COUNT = std::max(0, MV_MENU_NOTIFICATIONS_COUNT - 1);
    const int times = isSubscriber() ? 2 : 1;
    if (reward.itemid == ITEM_DARIZ_AZIZU && !reward.qc) MV_MENU_PLAYER_INFO.data.st += times;
    MV_MENU_PLAYER_INFO.data.qc += reward.qc * times;
    if (MV_MENU_MAIN_ISOPEN) MVMenu::showUserBar();
    Notifications::refreshTabs();
    if (reward.itemid && reward.itemid != ITEM_DARIZ_AZIZU) Store::refreshInventory();
    Quests::updateLoginQuestStatus(true);
    BattlePass::getUserData();
}

void forgetRetry() {
    isToBeRepeated = false;
    remove_hooks(Rewards::HookName);
}

void claim(const ClaimButton& button, const DayReward& reward, bool isRetry = false);

// What the server knows of the player's rewards may be out of date there. It is asked for once more.
void refreshAndRetry(const ClaimButton& button, const DayReward& reward) {
    constexpr double patience = 5;
    refresh_reward();
    isToBeRepeated = true;
    add_hook("draw2d", Rewards::HookName,
             [=, before = PlayerInfo::getLoginRewards().timeLeft, until = clock_real() + patience] {
                 if (PlayerInfo::getLoginRewards().timeLeft == before && clock_real() <= until) return;
                 claim(button, reward, true);
             });
}

void claim(const ClaimButton& button, const DayReward& reward, bool isRetry) {
    forgetRetry(); // this is it, or takes its place
    button.say(tr("REWARDSCLAIMINPROGRESS") + "...");
    const auto succeed = [button] { button.say(tr("REWARDSCLAIMSUCCESS")); };
    const auto fail = [=](const ActionOutcome& outcome) {
        if (readAnswer(outcome.reply) == TIMEOUT && !isRetry) return refreshAndRetry(button, reward);
        if (!outcome.reply.empty()) return button.say(outcome.text);
        MVMenu::showStatusMessage(outcome.text);
        button.say(tr("REWARDSCLAIM"), true);
    };
    Request::act({.call = claim_reward,
                  .name = claimName,
                  .owner = button.button,
                  .changes = [reward](const ActionOutcome& outcome) { readAnew(reward, outcome.isDone); },
                  .outcome = outcomeIn,
                  .done = succeed,
                  .failed = fail,
                  .cancelled = [button] { button.say(tr("REWARDSCLAIM"), true); }});
}

// Who comes back sees that his claim is on its way, and how it ends.
void showState(const ClaimButton& button) {
    const auto show = [button] {
        const LoginRewards state = PlayerInfo::getLoginRewards();
        if (!state.available) return button.say(tr("REWARDSNOAVAILABLE"));
        button.say(isTaken(state) ? tr("REWARDSCLAIMSUCCESS") : tr("REWARDSCLAIM"), !isTaken(state));
    };
    if (!isClaiming()) return show();
    button.say(tr("REWARDSCLAIMINPROGRESS") + "...");
    await(button.button, [show] {
        const bool isOver = !isClaiming();
        if (isOver) show();
        return isOver;
    });
}

void addClaimButton(const ElementRef& panel, const Rect& rect, const LoginRewards& state) {
    ClaimButton claimButton{MVMenu::spawnButton(panel, rect, {}, {}, MV_MENU_BUTTON_TRANS)};
    const ElementRef& button = claimButton.button;
    button->inactiveColor = MV_MENU_DEFAULT_INACTIVE_COLOR_DARK;
    button->downSound = SoundId::SND_MENU_CLICK;
    claimButton.label = button->addChild({.shift = {10, 3}});
    showState(claimButton);
    button->addMouseUpHandler([claimButton, reward = Data[size_t(state.days)]] { claim(claimButton, reward); });
}

// ---- The calendar

void showDay(const ElementRef& tile, const DayReward& reward, std::string_view name) {
    const double h = tile->size.h;
    const auto [title, picture, texts] = inRows({tile, 5, 0}, {std::min(45., h / 6), REST, h / 3}, 5);
    MVMenu::spawnTitle(tile, Area(title, 0, 5, 0, 0), name);
    if (const double side = std::min(tile->size.w - 20, picture.h); side > 32) {
        const Area icon = centred(picture, side);
        if (reward.itemid)
            Store::showItemIcon(tile, icon, reward.itemid);
        else if (reward.qc)
            addPart(tile, icon, {.bgImage = "../textures/store/morvacredit.tga"});
    }
    const std::string bonus = bonusOf(reward);
    const auto [upper, lower] = inRows(texts, {REST, REST});
    MVMenu::spawnLabel(tile, bonus.empty() ? texts : upper, describe(reward));
    addPart(tile, lower, {.uiColor = MV_MENU_DEFAULT_ORANGE})
        ->addAdaptedText(bonus, {.font = FONTS::LMEDIUM, .maxscale = 0.8});
}

std::string nameOf(size_t day) { // begins a line
    const std::string& word = tr("REWARDSTIMEDAY");
    return upperCase(characterRange(word, 0, 1)) + std::string(characterRange(word, 1)) + " " + num(day + 1);
}

void showDays(const ElementRef& area, const LoginRewards& state) {
    area->kill(true);
    constexpr double gap = 10, smaller = 0.88; // of those that aren't today's
    const double share = std::min(area->size.w / days, 220.), height = std::min(area->size.h, 450.);
    const std::vector<Area> columns = inColumns(centred(area, share * days, height), days);
    for (size_t day = 0; day < days; ++day) {
        const bool isToday = day == size_t(state.days);
        const double size = isToday ? 1 : smaller;
        auto tile = addPart(area, centred(columns[day], (share - gap) * size, height * size),
                            {.bgColor = isToday ? MV_MENU_DEFAULT_DARKEST_COLOR : MV_MENU_DEFAULT_DARKER_COLOR,
                             .shapeType = ROUNDED,
                             .rounded = 5});
        showDay(tile, Data[day], !isToday ? nameOf(day) : state.available ? tr("REWARDSTODAY") : tr("REWARDSTOMORROW"));
    }
}

std::string getTime(int seconds, bool isAvailable) {
    if (seconds <= 0) return isAvailable ? tr("REWARDSEXPIRED") : tr("REWARDSAVAILABLERESTART");
    const std::string time = MVMenu::getTime(seconds);
    return isAvailable ? time + " " + tr("REWARDSTIMELEFT") : tr("REWARDSNEXTREWARD") + " " + time;
}
}

namespace Rewards {
void forget() {
    takenUntil.reset();
    forgetRetry();
}

bool isWaiting() {
    const LoginRewards state = PlayerInfo::getLoginRewards();
    return state.available && !isTaken(state);
}

bool ParseData() {
    if (Data.empty())
        for (const std::string& line : Files::Open("system/loginrewards.txt").readAll()) readDay(line);
    return !Data.empty();
}

void showMain(const ElementRef& view, LoginRewards state) {
    if (!MVMenu::isAlive(view)) return;
    view->kill(true);
    state.days = std::max(0, state.days) % int(days);
    const ElementRef panel = MVMenu::spawnPanel(view);
    const auto [title, calendar, line, button, margin] = inRows({panel, 10, 5}, {45, REST, 30, 50, 5}, 5);
    MVMenu::spawnTitle(panel, title, tr("REWARDSDAILYTITLE"), 0.65);
    const ElementRef area = addPart(panel, calendar);
    showDays(area, state);
    Store::OffersChanged.listen(area, [area, state] { showDays(area, state); }); // tells of his subscription
    auto time = addPart(panel, line);
    time->addCustomDisplay([time = time.get(), state] { // which the server counts from the game's start
        time->uiText(getTime(state.timeLeft - int(std::ceil(clock_real())), state.available),
                     {.font = FONTS::LMEDIUM, .scale = 0.9});
    });
    addClaimButton(panel, centred(button, std::min(400., panel->size.w / 2), button.h), state);
}
}
