#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/base/outside.h"
#include "client/data/player.h"
#include "client/data/webpage.h"
#include "client/settings/internal.h"
#include "client/store/store.h"
#include "engine/network.h"
#include "engine/text.h"
#include <cmath>
#include <ctime>

// What the player has paid for with real money.

namespace {

constexpr int namePlace = 0, fields = 7;

std::string itemNameOf(const std::string& item) {
    const auto id = parseWhole(item, 0);
    return id ? Store::getItemInfo(*id).itemname : item;
}

// A line that ends early isn't a payment: nobody knows of which receipt.
std::optional<HistoryPayment> paymentIn(std::string_view line) {
    std::vector<std::string> values = explode(line, "\t");
    if (values.size() < fields) return {};
    return HistoryPayment{.name = itemNameOf(values[namePlace]),
                          .price = numberOr(values[1], 0),
                          .currency = values[2],
                          .provider = values[3] == "steam" ? "steam" : "paypal",
                          .recurring = values[4] == "1",
                          .time = std::int64_t(math::clamp(numberOr(values[5], 0), 0, 1e11)),
                          .id = values[6]};
}

// ---- The window

void openReceipt(const HistoryPayment& payment) {
    openPage(WEBSITE + "receipt?" + param("transaction_id", payment.id).substr(1) + "&" + payment.provider, true);
}

void fillPurchase(const ElementRef& row, const HistoryPayment& payment) {
    auto line = addPart(row, {row, 10, 2, 2, 0},
                        {.bgColor = MV_MENU_DEFAULT_DARKER_COLOR, .shapeType = ROUNDED, .rounded = {4, 0}});
    const std::string price = MVMenu::priceOf(payment);
    Area rest(line, 10, 0, 5, 0);
    const Area logo = rest.takeRight(line->size.h - 10, 5);
    addPart(line, centred(logo, logo.w), {.bgImage = "../textures/menu/logos/" + payment.provider + ".tga"});
    MVMenu::spawnLabel(line, rest.takeRight(shownWidth(price, FONTS::MEDIUM) + 2, 10), price, {.align = RIGHTMID});
    MVMenu::spawnLabel(line, rest, payment.name, {.align = LEFTMID, .minscale = 1});
}

void fillReceipt(const ElementRef& row, const HistoryPayment& payment) {
    auto line = addPart(row, {row, 10, 0, 2, 2},
                        {.bgColor = MV_MENU_DEFAULT_DARKER_COLOR, .shapeType = ROUNDED, .rounded = {0, 4}});
    const auto [time, receipt] = inColumns({line, 0, 0, 0, 5}, {REST, REST});
    MVMenu::spawnLabel(line, Area(time, 10, 0), MVMenu::timeOf(payment),
                       {.font = FONTS::LMEDIUM, .align = LEFTBOT, .maxscale = 0.55, .col1 = Color{1, 1, 1, 0.8}});
    const std::string& text = tr("ACCOUNTPAYMENTVIEWRECEIPT");
    const double width = std::min(shownWidth(text, FONTS::LMEDIUM) * 0.65 + 50, receipt.w - 5);
    MVMenu::spawnButton(line, Area(receipt, 5, 0).takeRight(width), {}, [payment] { openReceipt(payment); },
                        {MV_MENU_DEFAULT_DARKEST_COLOR, MV_MENU_DEFAULT_BG_COLOR, MV_MENU_DEFAULT_LIGHTER_COLOR})
        ->addAdaptedText(text, {.font = FONTS::LMEDIUM, .maxscale = 0.65});
}

void showPayments(const ElementRef& overlay, const ElementRef& window) {
    const std::vector<HistoryPayment>& payments = MVMenu::UserPaymentHistory->payments;
    if (payments.empty()) {
        MVMenu::addBottomBloodSmudge(window);
        return window->addChild({.shift = {20, 20}})->addAdaptedText(tr("NOTHINGTOSHOW"));
    }
    const double height = std::min(MVMenu::CurrentSection->size.h / 10, 45.);
    const ScrollableList list = MVMenu::prepareScrollableList(
        window, {.firstBarSize = 60, .secondBarSize = height, .accentColor = MV_MENU_DEFAULT_BG_COLOR});
    MVMenu::spawnTitle(list.firstBar, Area(list.firstBar, 10, 0, 220, 0), tr("ACCOUNTPAYMENTHISTORY"), 0.7, LEFTMID);
    MVMenu::spawnRefreshButton(list.firstBar, 10, 40, [overlay] {
        overlay->kill();
        MVMenu::UserPaymentHistory.reset();
        MVMenu::showAccountPayments();
    });
    const ElementRef& holder = list.listingHolder;
    const auto build = [=](size_t place) { // two rows for each payment
        const ElementRef row = addRow(holder, height, place);
        (place % 2 ? fillReceipt : fillPurchase)(row, payments[place / 2]);
        return row;
    };
    MVMenu::scrollRows(list, RowsOnDemand{2 * payments.size(), height, build});
}

void requestPayments(const ElementRef& overlay, const ElementRef& window) {
    const auto keep = [overlay, username = MV_MENU_PLAYER_INFO.username](const std::string& reply) {
        MVMenu::UserPaymentHistory = {username, MVMenu::readPayments(reply)};
        overlay->kill();
        MVMenu::showAccountPayments();
    };
    const auto tell = [window](const std::string& text) {
        window->addChild({.shift = {20, 20}})->addAdaptedText(text);
    };
    Request::send({.call = download_payments_history,
                   .name = "paymentHistory",
                   .during = MVMenu::displayLoadingMark(window, tr("ACCOUNTINFOPAYMENTSLOADING")).view,
                   .ofPlayer = true,
                   .success = keep,
                   .refused = tell,
                   .failure = [tell] { tell(tr("ACCOUNTINFOERROR")); }});
}
}

std::vector<HistoryPayment> MVMenu::readPayments(std::string_view reply) {
    std::vector<HistoryPayment> payments;
    for (const std::string_view line : linesOf(reply)) {
        if (line.empty() || line.starts_with('#')) continue;
        if (auto payment = paymentIn(line)) payments.push_back(std::move(*payment));
    }
    return payments;
}

std::string MVMenu::priceOf(const HistoryPayment& payment) {
    return payment.currency == "USD" ? "$" + num(payment.price) : num(payment.price) + " " + payment.currency;
}

std::string MVMenu::timeOf(const HistoryPayment& payment) {
    const std::time_t time = payment.time;
    std::tm local{};
    localtime_r(&time, &local);
    char text[60];
    std::strftime(text, sizeof text, "%b %d, %Y @ %I:%M%p", &local);
    return text;
}

void MVMenu::showAccountPayments() {
    const auto overlay = spawnWindowOverlay({.withMouseHandler = true});
    const Area place(overlay, 0, 120, 0, 80);
    auto window = addPart(overlay, centred(place, std::clamp(WIN_W / 3, 600., 800.), place.h),
                          {.bgColor = MV_MENU_DEFAULT_BG_COLOR, .shapeType = ROUNDED, .rounded = 4});
    const bool isKnown = UserPaymentHistory && UserPaymentHistory->username == MV_MENU_PLAYER_INFO.username;
    isKnown ? showPayments(overlay, window) : requestPayments(overlay, window);
}
