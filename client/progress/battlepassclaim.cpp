#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/data/player.h"
#include "client/menu/layout.h"
#include "client/menu/menu.h"
#include "client/progress/battlepass.h"
#include "client/store/store.h"
#include "engine/network.h"

// Claiming the rewards that wait, buying a level or the premium pass. Each shows first what it brings.

namespace {

constexpr double buttonHeight = 45;

using BattlePass::RewardsIf;

// As many as there is room for; the last place tells how many there are besides.
void showRewards(const ElementRef& row, const std::vector<BattlePassReward>& rewards) {
    const double side = std::min(80., row->size.h), step = side + 5;
    const size_t room = std::max(size_t(row->size.w / step), size_t(1)), used = std::min(room, rewards.size()),
                 shown = rewards.size() > room ? room - 1 : used;
    const std::vector<Area> places = inColumns(centred(row, double(used) * step - 5, side), used, 5);
    for (size_t i = 0; i < shown; ++i) BattlePass::showPrizeItem(addPart(row, places[i]), rewards[i]);
    if (shown < rewards.size())
        MVMenu::spawnLabel(row, places[shown],
                           tr("BATTLEPASSANDMORE1") + " " + num(rewards.size() - shown) + "\n" +
                               tr("BATTLEPASSANDMORE2"),
                           {.maxscale = 0.9});
}

// Killing its parent closes it.
ElementRef spawnPrizeConfirmationWindow(std::string_view title, std::string_view message,
                                        Callback<void(const ElementRef& window)> confirm,
                                        const RewardsIf& override = {}) {
    const std::vector<BattlePassReward> rewards = BattlePass::getUserAvailableRewards(override);
    const double whole = std::min(300., WIN_H / 2), row = rewards.empty() ? 0 : whole / 4,
                 height = whole - (rewards.empty() ? whole / 4 : 0);
    const ElementRef overlay = MVMenu::spawnWindowOverlay();
    const ElementRef window = addPart(overlay, centred(overlay, WIN_W / 2, height),
                                      {.bgColor = MV_MENU_DEFAULT_BG_COLOR, .shapeType = ROUNDED, .rounded = 4});
    const auto [heading, text, prizes, gap, buttons, margin] =
        inRows({window, 10, 5}, {40, REST, row, 10, buttonHeight, 5});
    MVMenu::spawnTitle(window, heading, title);
    MVMenu::spawnLabel(window, text, message);
    if (row > 0) showRewards(addPart(window, prizes), rewards);
    MVMenu::spawnButtons(window, inColumns(buttons, {REST, REST}, 10),
                         {{tr("BUTTONCANCEL"), [overlay] { overlay->kill(); }},
                          {tr("BUTTONCONTINUE"), [window, confirm] { confirm(window); }}});
    return window;
}

void showFailure(const ElementRef& window, const std::string& text) {
    window->kill(true);
    window->show(true);
    const auto [message, button] = inRows({window, 10, 10}, {REST, buttonHeight}, 10);
    MVMenu::spawnLabel(window, message, text);
    MVMenu::spawnButton(window, centred(button, window->size.w / 2, buttonHeight), tr("BUTTONOK"),
                        [window] { window->parent->kill(); });
}

void showDone(const ElementRef& window, const ActionOutcome& outcome) {
    window->parent->kill();
    MVMenu::showStatusMessage(outcome.text);
}
void readAnew() {
    if (BattlePass::UserData) BattlePass::UserData->qi = -1; // out of date: the screen waits, but its tab stays
    BattlePass::UserDataChanged.tell();
    BattlePass::getUserData();
    Store::refreshPossessions();
    Notifications::getTotalNotifications(true);
}

void claim(const ElementRef& window) {
    window->kill(true);
    MVMenu::displayLoadingMark(window, tr("REWARDSCLAIMINPROGRESS"));
    Request::act({.call = battlepass_claim_reward,
                  .name = "battlepass_claimreward",
                  .owner = window,
                  .changes = readAnew,
                  .outcome = gatewayOutcome(tr("BATTLEPASSCLAIMSUCCESS"), tr("BATTLEPASSCLAIMERROR"), "\n"),
                  .done = [window](const ActionOutcome& outcome) { showDone(window, outcome); },
                  .failed = [window](const ActionOutcome& outcome) { showFailure(window, outcome.text); },
                  .cancelled = [window] { window->parent->kill(); }});
}

void purchaseLevel(const ElementRef& window, int level, int price) {
    const auto wait = [window] {
        window->kill(true);
        window->show(true);
        MVMenu::displayLoadingMarkSmall(window, tr("NETWORKLOADING"));
    };
    wait(); // the box may have to wait for its turn
    Request::act({.action = BATTLEPASS_PURCHASE_LEVEL,
                  .message = tr("BATTLEPASSUPGRADECONFIRM", {num(level)}) + questionMark() + "\n\n^35" +
                             tr("MARKETYOUWILLBECHARGED") + " " + num(price) + " " + tr("WORDDARIZAZIZUS"),
                  .data = num(price),
                  .name = "battlepass_purchaselevel",
                  .owner = window,
                  .changes = readAnew,
                  .outcome = gatewayOutcome(tr("BATTLEPASSPURCHASELEVELSUCCESS"), "", ""),
                  .done = [window](const ActionOutcome& outcome) { showDone(window, outcome); },
                  .failed = [window](const ActionOutcome& outcome) { showFailure(window, outcome.text); },
                  .cancelled = [window] { window->parent->kill(); },
                  .opening = [window] { window->hide(true); },
                  .confirmed = wait});
}
}

void BattlePass::spawnPrizeClaimWindow() {
    spawnPrizeConfirmationWindow(tr("BATTLEPASSCLAIMREWARDTITLE"), tr("BATTLEPASSYOUWILLRECEIVEREWARDS"), claim);
}

void BattlePass::spawnPurchaseLevelWindow() {
    if (!UserData) return;
    const int level = UserData->level_available + 1, price = UserData->upgrade_price;
    spawnPrizeConfirmationWindow(
        tr("BATTLEPASSPURCHASELEVELTITLE") + " " + num(level),
        tr("BATTLEPASSPURCHASELEVELINFO") + MVMenu::EmptyLine + tr("BATTLEPASSYOUWILLRECEIVEREWARDS"),
        [level, price](const ElementRef& window) { purchaseLevel(window, level, price); }, {.level = level});
}

void BattlePass::spawnPurchasePrimeWindow() {
    const StoreItem item = Store::getItemInfo(BATTLEPASS_SUBSCRIPTION_ITEM);
    const std::string price = Store::realMoneyPrice(item);
    if (!item.itemid || price.empty()) return MVMenu::showStatusMessage(tr("STOREITEMNOTAVAILABLE"));
    spawnPrizeConfirmationWindow(tr("BATTLEPASSPURCHASEPREMIUM"),
                                 tr("STOREPURCHASECONFIRM", {item.itemname, tr("STOREPURCHASEFOR"), price}) +
                                     questionMark(),
                                 [item](const ElementRef& window) {
                                     window->parent->kill();
                                     Store::InitUSDPurchase(item);
                                 },
                                 {.premium = true});
}
