#include "client/base/characters.h"
#include "client/base/helpers.h"
#include "client/data/player.h"
#include "client/market/internal.h"
#include "client/ui/text.h"
#include "engine/console.h"

// Puts items up for sale, or sells one to who has asked for it, and tells what became of them.

namespace {

std::string namesOf(const MarketItems& items) {
    constexpr size_t most = 4;
    if (items.size() > most) return counted(double(items.size()), "STOREITEM"_key, "WORDITEMS"_key);
    std::string names;
    for (size_t i = 0; i < items.size(); ++i)
        names += (i == 0 ? "" : i + 1 == items.size() ? " & " : ", ") + items[i]->item.itemname;
    return names;
}

std::string questionAbout(const MarketItems& items, const MarketOfferRef& target) {
    const std::string price = numberFormat(items[0]->marketPrice) + " " + tr("WORDMORVACREDITS");
    const std::string& before = target ? tr("MARKETDIALOGSELLCONFIRM") : tr("STOREDIALOGMARKETSELL1");
    const std::string after =
        target ? tr("MARKETDIALOGSELLTO", {target->username, tr("STOREPURCHASEFOR"), price}) + questionMark()
        : items.size() > 1 ? tr("STOREDIALOGMARKETSELL2")
                           : tr("STOREDIALOGMARKETSELLFOR", {price}) + questionMark();
    // The box doesn't wrap what it shows.
    return table::implode(textAdapt(before + " " + namesOf(items) + " " + after, FONTS::MEDIUM, 1, WIN_W / 2), "\n");
}

// The errors have a line each, and the ids of their items stand in the same order.
std::string failuresOf(const MarketItems& items, const MarketGatewayReply& reply) {
    const std::vector<std::string> errors = explode(reply.error, "\n"), ids = explode(reply.extra, ",");
    if (reply.error.empty() || reply.extra.empty() || ids.size() < errors.size()) return "";
    std::vector<std::string> failures;
    for (size_t i = 0; i < errors.size(); ++i) {
        const auto item = std::ranges::find(items, wholeNumber(ids[i]), &MarketInventoryItem::inventid);
        if (item != items.end())
            failures.push_back((*item)->item.itemname + " " + withinLine(tr("WORDERROR")) + ": " + errors[i]);
    }
    return table::implode(failures, "\n");
}

void showResult(std::string_view text) {
    constexpr double readable = 0.7;
    const auto [overlay, box, view] = Market::openModal({WIN_W / 2, WIN_H / 3}, true);
    box->deactivate(true); // a click on it closes it too
    auto label = addPart(box, {box, 20, 10, 20, 70});
    const auto fit = [&] { label->addAdaptedText(text, {.maxscale = 0.8}); };
    for (fit(); label->textScale < readable && box->size.h < WIN_H - 200; fit()) {
        box->size.h += 100;
        label->size.h += 100;
        box->moveTo({}, -50, true);
    }
    Market::spawnButtons(box, {{tr("BUTTONCLOSEWINDOW"), Market::clearModal}});
}

std::string outcomeOf(const MarketItems& items, MarketGatewayReply reply) {
    for (std::string* note : {&reply.warning, &reply.info}) note->resize(std::min(note->find('\n'), note->size()));
    const std::string notes = reply.notes(MVMenu::EmptyLine),
                      failures = items.size() > 1 ? failuresOf(items, reply) : "";
    return failures.empty() ? reply.outcome() + notes : reply.success + notes + MVMenu::EmptyLine + failures;
}
}

void Market::doSellItem(const MarketItems& items, const MarketOfferRef& target, Callback<void()> backAction) {
    std::vector<std::string> entries;
    std::string ids;
    for (const MarketItemRef& item : items) {
        entries.push_back(num(item->inventid) + ";" + num(item->marketPrice) + ";" + num(item->userid));
        ids += num(item->inventid) + " ";
    }
    confirmWaiterModal({.action = MARKET_SELL,
                        .message = questionAbout(items, target),
                        .data = table::implode(entries, ":"),
                        .about = ids,
                        .answered = [] { usage_event("marketplace_sell"); },
                        .text = [items](const MarketGatewayReply& reply) { return outcomeOf(items, reply); },
                        .show = items.size() > 1 ? Callback<void(const std::string&)>(showResult) : nullptr,
                        .cancelled = std::move(backAction)});
}
