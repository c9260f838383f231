#include "client/base/lines.h"
#include "client/data/player.h"
#include "client/data/request.h"
#include "client/market/internal.h"
#include "engine/network.h"

// What all windows of the market have in common: that there is one at a time, how an action is confirmed, and what
// others pay for an item.

// ---- Windows

void Market::clearModal() {
    if (const ElementRef modal = std::exchange(MARKET_ACTIVE_MODAL, nullptr)) modal->kill();
}
bool Market::isModalOpen() { return MVMenu::isAlive(MARKET_ACTIVE_MODAL); }

MenuWindow Market::openModal(const UIElementSize& size, bool closesOnClickBeside) {
    clearModal();
    const MenuWindow window =
        MVMenu::spawnWindow({std::min(size.w, WIN_W - 20), std::min(size.h, WIN_H - 20)}, {}, closesOnClickBeside);
    MARKET_ACTIVE_MODAL = window.overlay;
    return window;
}

void Market::awaitNoModal(const ElementRef& owner, Callback<void()> then) {
    if (!isModalOpen()) return then();
    auto wait = owner->addChild({});
    wait->addCustomDisplay([wait, then] {
        if (isModalOpen()) return;
        wait->kill();
        then();
    });
}

ElementRef Market::spawnWaiter() {
    const MenuWindow window = openModal({WIN_W / 3, WIN_H / 5});
    MVMenu::displayLoadingMarkSmall(window.view, tr("NETWORKLOADING"));
    return window.overlay;
}

void Market::enableWhile(const ElementRef& button, Callback<bool()> isPossible) {
    button->addCustomDisplay([button = button.get(), isPossible] {
        if (const bool can = isPossible(); can != button->isActive()) button->setActive(can);
    });
}
void Market::explain(const ElementRef& button, std::string_view text, bool isPossible, int side) {
    button->inactiveColor = MV_MENU_DEFAULT_INACTIVE_COLOR_DARK;
    if (!isPossible) button->deactivate(true);
    if (text.empty()) return;
    const ElementRef place = isPossible ? button // one that is inactive hears of no pointer
                                        : button->parent->addChild({.pos = button->getPos(),
                                                                    .size = button->size,
                                                                    .interactive = true,
                                                                    .clickThrough = true,
                                                                    .hoverThrough = true});
    MVMenu::displayPopup(place, text, {.side = side});
}
std::vector<ElementRef> Market::spawnButtons(const ElementRef& view, const Buttons& buttons, double height) {
    constexpr double gap = 10;
    const auto [above, bar] = inRows(view, {REST, height});
    const auto spawned =
        MVMenu::spawnButtons(view, inColumns({bar, gap, gap}, buttons.size(), gap), buttons, MV_MENU_BUTTON_TRANS);
    for (const ElementRef& button : spawned) button->inactiveColor = MV_MENU_DEFAULT_INACTIVE_COLOR_DARK;
    return spawned;
}

ElementRef Market::spawnLink(const ElementRef& parent, const Rect& rect, std::string_view text, Callback<void()> action,
                             AdaptedTextOptions options) {
    auto link = addPart(parent, rect,
                        {.bgColor = UICOLORWHITE,
                         .hoverColor = MV_MENU_DEFAULT_ORANGE,
                         .pressedColor = MV_MENU_DEFAULT_YELLOW,
                         .interactive = true,
                         .clickThrough = true,
                         .hoverThrough = true});
    Tint color = UICOLORWHITE;
    options.col1 = color.share();
    link->addCustomDisplay([link = link.get(), color]() mutable { *color = **link->getButtonColor(); }, true);
    options.override = true;
    link->addAdaptedText(text, options);
    const double width = MVMenu::getTextSize(*link).w, free = link->size.w - width;
    link->size.w = width;
    if (options.align % 3) link->moveTo(options.align % 3 == 1 ? free / 2 : free, {}, true);
    link->addMouseUpHandler(std::move(action));
    return link;
}

// ---- Actions

namespace {

std::string requestOf(int action) {
    switch (action) {
    case MARKET_SELL:
        return "marketplace_sell";
    case MARKET_BUY:
        return "marketplace_purchase";
    case MARKET_UPDATE:
        return "marketplace_update";
    case MARKET_CANCEL:
        return "marketplace_cancel";
    default:
        return "marketplace_saveshop";
    }
}
}

void Market::confirmWaiterModal(MarketQuestion question) {
    const auto read = [text = question.text,
                       done = question.done](const std::string& reply) -> std::optional<ActionOutcome> {
        MarketGatewayReply answer = parseGatewayResponse(reply);
        if (!answer.isAnswer) return {};
        if (answer.is_success && answer.success.empty()) answer.success = done;
        return ActionOutcome{text(answer), answer.is_success};
    };
    const auto end = [show = question.show](const ActionOutcome& outcome) {
        show && !outcome.reply.empty() ? show(outcome.text) : MVMenu::showStatusMessage(outcome.text);
    };
    const auto changes = [action = question.action, answered = question.answered](const ActionOutcome& outcome) {
        const bool isKnown = !outcome.reply.empty();
        if (isKnown) answered(parseGatewayResponse(outcome.reply));
        if (!isKnown || action == MARKET_SELL || action == MARKET_BUY) OwnShopChanged.tell();
        if (action == MARKET_SAVESHOP) return;
        MARKET_OFFERS_HOME.reset(); // there are others now
        Store::refreshPossessions();
    };
    Request::act({.action = question.action,
                  .message = question.message,
                  .data = question.data,
                  .name = requestOf(question.action) + question.about,
                  .cover = spawnWaiter(),
                  .changes = changes,
                  .outcome = read,
                  .done = end,
                  .failed = end,
                  .cancelled = question.cancelled});
}

// ---- What others pay

MarketPriceHintsRef Market::getPriceSuggestions(int itemid) {
    const auto hints = std::make_shared<MarketPriceHints>();
    Request::send(
        {.call = [itemid] { download_market_info("get_prices=" + num(itemid)); },
         .name = "marketplace_priceinfo_" + num(itemid),
         .success =
             [hints, itemid](const std::string& reply) {
                 const StoreItem item = Store::getItemInfo(itemid);
                 hints->info = parsePriceInfo(reply);
                 if (!item.hidden && !item.locked && item.price > 0) hints->info->shopPrice = num(item.price);
             },
         .refused = [hints](const std::string& why) { hints->error = why; },
         .failure = [hints](const std::string& error) { hints->error = tr("REQUESTCONNECTIONERROR") + "\n" + error; }});
    return hints;
}

void Market::showModalPriceSuggestions(const ElementRef& holder, const MarketPriceHintsRef& hints,
                                       const MarketHintOptions& options) {
    holder->kill(true);
    const auto say = [&](std::string_view text) {
        MVMenu::spawnLabel(holder, Area(holder, 10), text, {.font = FONTS::LMEDIUM, .maxscale = 0.65});
    };
    if (!hints->error.empty()) return say(hints->error);
    if (!hints->info) {
        const ElementRef wait = holder->addChild({});
        MVMenu::displayLoadingMarkSmall(wait, tr("MARKETLOADINGPRICESUGGESTIONS"), FONTS::LMEDIUM, 20, 0.65);
        return wait->addCustomDisplay([=] {
            if (hints->info || !hints->error.empty()) showModalPriceSuggestions(holder, hints, options);
        });
    }
    const std::vector<Area> columns = inColumns({holder, 10, 5}, 2, 10);
    size_t count = 0;
    for (const auto& [name, price] : {std::pair{"MARKETPRICELOWESTSALE"_key, hints->info->lowestSale},
                                      {"MARKETPRICEHIGHESTBUY"_key, hints->info->highestBuy},
                                      {"MARKETPRICELASTSEEN"_key, hints->info->lastSeen},
                                      {"MARKETPRICESHOPPRICE"_key, hints->info->shopPrice}}) {
        if (price.empty()) continue;
        const size_t row = count % 2, column = count / 2;
        spawnLink(holder, inRows(columns[column], 2)[row], tr(name) + ": " + price + " " + tr("WORDQC"),
                  [choose = options.choose, price] { choose(price); },
                  {.font = FONTS::LMEDIUM, .align = column ? int(RIGHTMID) : LEFTMID, .maxscale = 0.65});
        ++count;
    }
    if (!count && options.showNothing) say(tr("NOTHINGTOSHOW"));
}
