/*
 * Lets the player buy for money without taking any. Both ways in, the platform's purchase on
 * mobile devices and the web shop's address elsewhere, lead to the dialog box of ask_to_pay. Its
 * outcome is kept in `state`, which the scripts ask for with get_purchase_done and
 * get_purchase_message. Replies set by a journey replace what the query functions would give.
 */
#include "standin/service/purchases.h"
#include "client/base/text.h"
#include "engine/hooks.h"
#include "engine/platform.h"
#include "engine/purchases.h"
#include "standin/folder.h"
#include "standin/service/account.h"
#include "standin/service/items.h"
#include "standin/service/network.h"
#include "standin/talk/console.h"
#include "standin/talk/words.h"
#include <SDL.h>
#include <algorithm>

namespace {

// What the scripts have registered last; only these items have a price.
std::vector<int> sold;
int state = PurchaseCompleteState::PURCHASE_UNKNOWN;

// Journeys have the last word on what these calls give.
std::string result(const Call& call, std::string_view otherwise) {
    const auto reply = network::replyFor(call);
    return reply ? reply->text : std::string(otherwise);
}

constexpr std::string_view webShop = "/morva_shop.php?action=process&item=";
// The reason that goes with an unpaid purchase in the purchase_status event; it differs by
// platform.
int cancelled() { return PLATFORM == "ANDROID" ? 1 : 2; }
}

void ask_to_pay(int item, Callback<void(bool isPaid)> then) {
    // Reset before each question, so the outcome of an earlier purchase isn't taken for this one.
    // Without the service it stays unknown and `then` isn't called.
    state = PurchaseCompleteState::PURCHASE_UNKNOWN;
    if (!launch.service) return;
    const Line sold = soldAs(num(item));
    const std::string shop =
        is_steam() ? "Steam" : spoken(is_mobile() ? "The app store" : "The web shop in your browser");
    dialog::ask(
        shop + "\n" + sold[NAME] + ": $" + sold[DOLLARS] + "\n" + spoken("Here it is a sample, which takes no money."),
        spoken("Pay"),
        [item, then] {
            // Delivered first: when `then` runs, the item and the state are already in place.
            account::deliver(item);
            state = PurchaseCompleteState::PURCHASE_COMPLETE;
            then(true);
        },
        [then] {
            state = PurchaseCompleteState::PURCHASE_ERROR;
            then(false);
        });
}

void register_platform_mtx(const std::vector<int>& items) {
    journal::call("register_platform_mtx", items);
    sold = items;
}
std::string get_platform_item_price(int item) {
    if (!is_mobile() || std::ranges::find(sold, item) == sold.end()) return "";
    // Without the service there is no price, unless a journey names one.
    return result({"get_platform_item_price", {num(item)}}, !launch.service ? "" : "$" + soldAs(num(item))[DOLLARS]);
}
std::optional<int> buy_platform_mtx(int item) {
    journal::call("buy_platform_mtx", item);
    if (!is_mobile()) return {};
    // A journey can make the purchase fail at once by replying with a number other than 0; then no
    // dialog box opens.
    const int fault = static_cast<int>(numberOr(result({"buy_platform_mtx", {num(item)}}, "0"), 0));
    if (fault) return fault;
    // The box opens in a later frame, after the caller has got its 0. A hold on this call keeps
    // the box back as well.
    network::startQuietly({"buy_platform_mtx", {num(item)}}, [item](const network::Answer&) {
        ask_to_pay(item, [](bool isPaid) { call_hook("purchase_status", isPaid, isPaid ? 0 : cancelled()); });
    });
    return 0;
}
int get_purchase_done() { return static_cast<int>(numberOr(result({"get_purchase_done", {}}, num(state)), 0)); }
std::string get_purchase_message() {
    // Goes through get_purchase_done, so a journey that replies there gets the fitting message
    // too.
    const bool complete = get_purchase_done() == PurchaseCompleteState::PURCHASE_COMPLETE;
    return result({"get_purchase_message", {}}, complete ? "finalized" : "");
}

void open_url(std::string_view address, bool login) {
    journal::call("open_url", address, login);
    if (!launch.service) return;
    const std::string url(address);
    // Checked before journeys are turned away, so they can buy this way too. An address that ends
    // in "&item=1234" asks for item 1234; the number is read from the rest of the address.
    if (const size_t item = url.find(webShop); item != url.npos)
        return ask_to_pay(wholeNumber(url.substr(item + webShop.size())));
    if (launch.journey) return; // there is no browser
    // Only web addresses reach the system, which might otherwise open files or programs; others
    // are just logged.
    if (!url.starts_with("https://") && !url.starts_with("http://"))
        log_line("open_url: no web address: " + url);
    else if (SDL_OpenURL(url.c_str()) != 0)
        log_line("open_url: " + std::string(SDL_GetError()));
}
