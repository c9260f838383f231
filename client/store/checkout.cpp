#include "client/base/helpers.h"
#include "client/data/player.h"
#include "client/data/webpage.h"
#include "client/home/home.h"
#include "client/progress/progress.h"
#include "client/settings/settings.h"
#include "client/store/internal.h"
#include "client/ui/listen.h"
#include "engine/clock.h"
#include "engine/hooks.h"
#include "engine/platform.h"
#include "engine/purchases.h"
#include <limits>

// Buying for real money. The platform takes it and the server hands out the item, while the game waits.

namespace {

constexpr double patience = 30; // seconds, after which the player may close what is still waiting
const std::string set = std::string(Store::HookName) + "Payment";

struct Payment {
    StoreItem item;
    Callback<void()> onSuccess;
    ElementRef panel;
    std::string player = MV_MENU_PLAYER_INFO.username;
    double until = UIElement::clock + patience; // another one must wait; when this is paid, to its end
    void close() const { panel->parent->kill(); }
    bool isOfPlayer() const { return player == MV_MENU_PLAYER_INFO.username; }
    void tell(std::string_view text) const {
        if (isOfPlayer()) MVMenu::showStatusMessage(text);
    }
};
using PaymentRef = std::shared_ptr<Payment>;
std::weak_ptr<Payment> running; // held by the hooks that wait for its end
bool isPaying() {
    const PaymentRef payment = running.lock();
    return payment && UIElement::clock < payment->until;
}

// Fills the panel, and gives what is left above the button.
ElementRef addButton(const ElementRef& panel, Callback<void()> action) {
    panel->kill(true);
    const auto [rest, button] = inRows({panel, 10, 10}, {REST, 40}, 10);
    MVMenu::spawnButton(panel, centred(button, panel->size.w / 2, button.h), tr("BUTTONOK"), [panel, action] {
        panel->parent->kill();
        action();
    });
    return addPart(panel, rest);
}

void showWaiting(const ElementRef& panel, const std::string& text) {
    panel->kill(true);
    MVMenu::displayLoadingMark(panel, text);
    inEachFrame(panel, [panel, text, until = UIElement::clock + patience] {
        if (UIElement::clock >= until) MVMenu::displayLoadingMark(addButton(panel, {}), text, 15);
    });
}

void refreshAccount() {
    Store::GetPlayerOffers();
    Store::Paid.tell();
    MVMenu::forgetPayments();
}
void succeed(const Payment& payment) {
    if (!payment.isOfPlayer()) return;
    MVMenu::showStatusMessage(payment.item.itemname + " " + tr("STOREITEMPURCHASESUCCESSFUL"));
    refreshAccount();
    Notifications::getTotalNotifications(true);
    payment.onSuccess();
}

// ---- Steam

// Its own window takes the pointer while it is open. So who moves it is back, unless the window hasn't opened yet: an
// early movement counts when nothing comes for long. What Steam tells later is heard all the same.
void awaitSteam(const PaymentRef& payment) {
    constexpr double opening = 3, patience = 15; // seconds
    const Shared<double> moved = 0.;             // after how many
    add_hook("mouse_move", set, [moved, began = clock_real()] { *moved = clock_real() - began; });
    add_hook("pre_draw", set, [payment, moved, began = clock_real()] {
        const int state = get_purchase_done();
        const bool isBack = *moved > opening || (*moved > 0 && clock_real() - began > patience);
        if (state == PurchaseCompleteState::PURCHASE_UNKNOWN && !isBack) return;
        if (state != PurchaseCompleteState::PURCHASE_UNKNOWN) remove_hooks(set);
        if (state == PurchaseCompleteState::PURCHASE_COMPLETE) {
            payment->close();
            PlayerInfo::awaitBalances();
            succeed(*payment);
        } else if (!payment->panel->destroyed) {
            payment->close();
            payment->until = 0;
            payment->tell(tr("STOREPURCHASECANCELLED"));
        }
    });
}

// ---- Phones

std::string describeFailure(int error) {
    const bool onAndroid = PLATFORM == "ANDROID";
    if (error == (onAndroid ? 1 : 2)) return tr("STOREPURCHASECANCELLED");
    if (onAndroid && (error == 2 || error == 3 || error == 12)) return tr("STOREERRORPURCHASEMTXINIT");
    return tr("STOREPURCHASEERROR") + " err " + num(error);
}

void finish(const Payment& payment, int state) {
    payment.close();
    // What the game's server hasn't taken note of, Android pays back.
    if (state == PurchaseCompleteState::PURCHASE_ERROR)
        return payment.tell(PLATFORM == "ANDROID" ? tr("STOREPURCHASEERRORANDROID")
                                                  : tr("STOREPURCHASEERRORCONTACTSUPPORT"));
    const std::string message = get_purchase_message();
    if (message == "finalized") {
        PlayerInfo::refreshBalances();
        return succeed(payment);
    }
    payment.tell(message);
    payment.onSuccess();
}

// It is paid, so its end is awaited even when the panel is gone.
void awaitServer(const PaymentRef& payment) {
    payment->until = std::numeric_limits<double>::infinity();
    if (MVMenu::isAlive(payment->panel)) showWaiting(payment->panel, tr("STOREPURCHASEFINALIZING"));
    add_hook("pre_draw", set, [payment] {
        const int state = get_purchase_done();
        if (state == PurchaseCompleteState::PURCHASE_UNKNOWN) return;
        remove_hooks(set);
        finish(*payment, state);
    });
}

void awaitPlatform(const PaymentRef& payment) {
    add_hook("purchase_status", Store::HookName, [payment](bool isPaid, int error) {
        remove_hook("purchase_status", Store::HookName);
        if (isPaid) return awaitServer(payment);
        payment->close();
        payment->tell(describeFailure(error));
    });
}
}

void Store::InitUSDPurchase(const StoreItem& item, Callback<void()> onSuccess) {
    if (isPaying()) return MVMenu::showStatusMessage(tr("REQUESTSTILLRUNS"));
    const ElementRef panel = StoreInternal::spawnCoveringPanel({400, 150});
    const std::optional<int> fault = buy_platform_mtx(item.itemid);
    if (!fault && !is_steam()) {
        openPage(WEBSITE + "morva_shop.php?action=process&item=" + num(item.itemid), true);
        return addButton(panel,
                         [] {
                             PlayerInfo::refreshBalances();
                             refreshAccount();
                         })
            ->addAdaptedText(tr("STORECOMPLETEPURCHASEINBROWSER"));
    }
    if (fault.value_or(0)) return addButton(panel, {})->addAdaptedText(tr("STOREERRORPURCHASEMTXINIT"));
    showWaiting(panel, tr("MESSAGEPLEASEWAIT"));
    const auto payment = std::make_shared<Payment>(Payment{item, std::move(onSuccess), panel});
    running = payment;
    if (fault) return awaitPlatform(payment);
    runCmd("steam purchase " + num(item.itemid));
    awaitSteam(payment);
}
