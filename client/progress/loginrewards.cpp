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
    return reward.qc ? num(reward.qc) + " " + tr("WORDQC") : "";
}
std::string bonusOf(const DayReward& reward) {
    if (!isSubscriber() || (reward.itemid ? reward.itemid != ITEM_DARIZ_AZIZU : !reward.qc)) return "";
    return "+ " + (reward.itemid ? "1 " + tr("WORDST") : num(reward.qc) + " " + tr("WORDQC")) + " " +
           tr("REWARDSPRIMEBONUS");
}

// ---- Claiming

struct ClaimButton {
    ElementRef button, label;
    DayReward reward;
    void say(const std::string& text, bool isActive = false) const {
        label->addAdaptedText(text);
        button->setActive(isActive, true);
    }
};

void succeed(const ClaimButton& claimed) {
    const DayReward& reward = claimed.reward;
    MV_MENU_NOTIFICATIONS_COUNT = std::max(0, MV_MENU_NOTIFICATIONS_COUNT - 1);
    if (!claimed.label->destroyed) {
        claimed.say(tr("REWARDSCLAIMSUCCESS"));
        Notifications::showNavigation(Notifications::getNavigationButtons(false, true));
    }
    // The engine hears of it later.
    update_qc_balance(true);
    const int times = isSubscriber() ? 2 : 1;
    if (reward.itemid == ITEM_DARIZ_AZIZU && !reward.qc) MV_MENU_PLAYER_INFO.data.st += times;
    MV_MENU_PLAYER_INFO.data.qc += reward.qc * times;
    if (MV_MENU_MAIN_ISOPEN) MVMenu::showUserBar();
    if (reward.itemid && reward.itemid != ITEM_DARIZ_AZIZU) Store::refreshInventory();
    Quests::updateLoginQuestStatus(true);
    BattlePass::getUserData();
}

void claim(const ClaimButton& button, bool isRetry = false);

// What the server knows of the player's rewards may be out of date there. It is asked for once more.
void refreshAndRetry(const ClaimButton& button) {
    constexpr double patience = 5;
    refresh_reward();
    add_hook("draw2d", Rewards::HookName,
             [button, before = PlayerInfo::getLoginRewards().timeLeft, until = clock_real() + patience] {
                 if (PlayerInfo::getLoginRewards().timeLeft == before && clock_real() <= until) return;
                 remove_hooks(Rewards::HookName);
                 claim(button, true);
             });
}

// "REWARDS 0; 1 2 0": whether it was refused, and why.
void readAnswer(const ClaimButton& button, bool isRetry, const std::string& reply) {
    enum { NONE_AVAILABLE, TIMEOUT };
    const std::string answer = replaced(reply, "REWARDS 0; ", "");
    const auto values = valuesOf(answer);
    const int status = values.empty() ? -1 : wholeNumber(values[0], 1, -1),
              why = values.size() > 1 ? wholeNumber(values[1], 1000, -1) : -1;
    if (status == 0) return succeed(button);
    if (button.label->destroyed) return;
    if (status < 0) return button.say(tr("REWARDSCLAIM"), true);
    if (why == TIMEOUT && !isRetry) return refreshAndRetry(button);
    button.say(why == NONE_AVAILABLE ? tr("REWARDSNOAVAILABLE")
               : why == TIMEOUT      ? tr("REWARDSCLAIMTIMEOUT")
                                     : tr("REWARDSCLAIMERROROTHER"));
}

void claim(const ClaimButton& button, bool isRetry) {
    Request::send({.call = claim_reward,
                   .name = "loginreward",
                   .ofPlayer = true,
                   .success = [=](const std::string& reply) { readAnswer(button, isRetry, reply); },
                   .failure = [=](const std::string&) { button.say(tr("REWARDSCLAIMERROROTHER")); }});
}

void addClaimButton(const ElementRef& panel, const Rect& rect, const LoginRewards& state) {
    ClaimButton claimButton{MVMenu::spawnButton(panel, rect, {}, {}), {}, Data[size_t(state.days)]};
    const ElementRef& button = claimButton.button;
    button->inactiveColor = MV_MENU_DEFAULT_INACTIVE_COLOR_DARK;
    button->downSound = SoundId::SND_MENU_CLICK;
    claimButton.label = button->addChild({.shift = {10, 3}});
    claimButton.say(state.available ? tr("REWARDSCLAIM") : tr("REWARDSNOAVAILABLE"), state.available);
    button->addMouseUpHandler([claimButton] {
        claimButton.say(tr("REWARDSCLAIMINPROGRESS") + "...");
        claim(claimButton);
    });
}

// ---- The calendar

void showDay(const ElementRef& tile, const DayReward& reward, std::string_view name) {
    const double w = tile->size.w, h = tile->size.h, label = std::min(45., h / 6), text = h / 3;
    MVMenu::spawnTitle(tile, {5, 5, w - 10, label - 5}, name);
    const double room = h - label - text - 10, icon = std::min(w - 20, room);
    if (icon > 32) {
        const Rect place{(w - icon) / 2, label + 5 + (room - icon) / 2, icon, icon};
        if (reward.itemid)
            Store::showItemIcon(tile, place, reward.itemid);
        else if (reward.qc)
            tile->addChild(
                {.pos = {place.x, place.y}, .size = {icon, icon}, .bgImage = "../textures/store/morvacredit.tga"});
    }
    const std::string bonus = bonusOf(reward);
    const double line = bonus.empty() ? text : text / 2;
    MVMenu::spawnLabel(tile, {5, h - text, w - 10, line}, describe(reward));
    tile->addChild({.pos = {5, -text / 2}, .size = {w - 10, text / 2}, .uiColor = MV_MENU_DEFAULT_ORANGE})
        ->addAdaptedText(bonus, {.font = FONTS::LMEDIUM, .maxscale = 0.8});
}

std::string nameOf(size_t day) { // begins a line
    const std::string& word = tr("REWARDSTIMEDAY");
    return upperCase(characterRange(word, 0, 1)) + std::string(characterRange(word, 1)) + " " + num(day + 1);
}

void showDays(const ElementRef& area, const LoginRewards& state) {
    area->kill(true);
    constexpr double gap = 10, smaller = 0.88; // of those that aren't today's
    const double share = std::min(area->size.w / days, 220.), height = std::min(area->size.h, 450.),
                 left = (area->size.w - share * days) / 2;
    for (size_t day = 0; day < days; ++day) {
        const bool isToday = day == size_t(state.days);
        const double w = (share - gap) * (isToday ? 1 : smaller), h = height * (isToday ? 1 : smaller);
        auto tile = area->addChild({.pos = {left + share * double(day) + (share - w) / 2, (area->size.h - h) / 2},
                                    .size = {w, h},
                                    .bgColor = isToday ? MV_MENU_DEFAULT_DARKEST_COLOR : MV_MENU_DEFAULT_DARKER_COLOR,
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
    constexpr double title = 55, line = 30, button = 50;
    const double w = panel->size.w, h = panel->size.h, below = h - line - button - 20;
    MVMenu::spawnTitle(panel, {10, 5, w - 20, title - 10}, tr("REWARDSDAILYTITLE"), 0.65);
    const ElementRef area = panel->addChild({.pos = {10, title}, .size = {w - 20, below - title - 5}});
    showDays(area, state);
    Store::OffersChanged.listen(area, [area, state] { showDays(area, state); }); // tells of his subscription
    auto time = panel->addChild({.pos = {10, below}, .size = {w - 20, line}});
    time->addCustomDisplay([time = time.get(), state] { // which the server counts from the game's start
        time->uiText(getTime(state.timeLeft - int(std::ceil(clock_real())), state.available),
                     {.font = FONTS::LMEDIUM, .scale = 0.9});
    });
    const double width = std::min(400., w / 2);
    addClaimButton(panel, {(w - width) / 2, below + line + 5, width, button}, state);
}
}
