#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/data/player.h"
#include "client/data/request.h"
#include "client/store/store.h"
#include "client/tools/internal.h"

// A designed flame is bought: the server makes it an item of the player's.

namespace {

using namespace Flames;

struct Order {
    std::string name;
    int price = 0;
    FlameSettings flame;
    ElementRef window; // the forge's
};

constexpr std::pair<std::string_view, std::string_view> refusals[] = {{"1", "FLAMESERRORPRICEMISMATCH"_key},
                                                                      {"2", "ERRORINSUFFICIENTFUNDS"_key},
                                                                      {"3", "ERRORBUYINGITEM"_key},
                                                                      {"4", "ERRORTRANSFERRINGMONEY"_key},
                                                                      {"5", "FLAMESERRORSPAWNING"_key}};
const std::string& messageOf(std::string_view code) {
    const auto refusal = std::ranges::find(refusals, code, &std::pair<std::string_view, std::string_view>::first);
    return refusal == std::end(refusals) ? tr("REQUESTUNKNOWNERROR") : tr(refusal->second);
}

std::optional<ActionOutcome> readAnswer(const std::string& reply) {
    auto outcome = gatewayOutcome(tr("STOREPURCHASESUCCESSFUL"), "", "")(reply);
    if (outcome && !outcome->isDone) outcome->text = messageOf(outcome->text);
    return outcome;
}

void offerToWear(const std::string& name, const std::string& inventid) {
    constexpr int activate = 2;
    const std::string& after = tr("STOREDIALOGACTIVATE2");
    const std::string question =
        tr("STOREDIALOGACTIVATE1") + " " + name + (after.empty() || after == " " ? "" : " " + after) + questionMark();
    MVMenu::showConfirmationWindow([] { return tr("STOREPURCHASESUCCESSFUL"); },
                                   [=] { Store::spawnInventoryUpdateWaiter(activate, question, inventid); },
                                   {.globalid = MV_MENU_HUB_GLOBALID});
}

void buy(const Order& order) {
    const auto cover = MVMenu::spawnWindowOverlay({.globalid = MV_MENU_HUB_GLOBALID});
    const auto box = addPart(cover, centred(cover, 400, 100),
                             {.bgColor = MV_MENU_DEFAULT_BG_COLOR, .shapeType = ROUNDED, .rounded = 5});
    const auto say = [box](std::string_view text) {
        box->kill(true);
        MVMenu::displayLoadingMarkSmall(box, text);
    };
    say(tr("REQUESTFINISHINGACTIVE"));
    const std::string price = num(order.price);
    Request::act({.action = FLAME_DIALOG_FORGE,
                  .message = tr("FLAMESFORGINGCONFIRM1") + " '" + order.name + "' " + tr("FLAMESFORGINGCONFIRM2") +
                             " " + price + " " + tr("WORDMORVACREDITS") + ".\n" + tr("CONFIRMAREYOUSURE"),
                  .data = order.name + ";" + price + ";" + textOf(order.flame),
                  .name = "flameforge" + textOf(order.flame),
                  .cover = cover,
                  .owner = order.window,
                  .changes = Store::refreshPossessions,
                  .outcome = readAnswer,
                  .done = [name = order.name](
                              const ActionOutcome& outcome) { offerToWear(name, GatewayAnswer(outcome.reply).text); },
                  .opening = [say] { say(tr("NETWORKLOADING")); }});
}
}

void Flames::forge() {
    Order order{
        .price = getFlameCostEstimate(currentFlame()), .flame = currentFlame(), .window = FLAMES_MENU_MAIN_ELEMENT};
    const auto charge = [price = num(order.price)] {
        return tr("FLAMESFORGINGCHARGED1") + " " + price + " " + tr("WORDMORVACREDITS") + " " +
               tr("FLAMESFORGINGCHARGED2");
    };
    const auto prompt = MVMenu::showConfirmationWindowInput(
        [] { return tr("FLAMESFORGINGFLAME"); }, [] { return tr("FLAMESFLAMENAME"); }, charge,
        [order](const std::string& typed) mutable {
            order.name = replaced(typed, ";", "");
            if (order.name.empty()) return MVMenu::showStatusMessage(tr("FLAMESFORGINGNAMEEMPTY"));
            buy(order);
        },
        {.globalid = MV_MENU_HUB_GLOBALID});
    FLAMES_MENU_MAIN_ELEMENT->atEnd([prompt] { prompt->kill(); });
}
