/*
 * Keeps the effects of an owned item within its line: a bit mask of the effects it has, their
 * colours, and a digit for the form of each. Fusing moves effects and colours from a capsule into
 * an item, and upgrading chooses forms, which cost less the more games the item has. Both check
 * the request before they take the payment, and change the lines only after it. The caller passes
 * the lines in and has to save them afterwards.
 */
#include "client/base/helpers.h"
#include "standin/service/account.h"
#include "standin/service/items.h"
#include <array>
#include <span>

namespace {

struct Form {
    const char* name;
    int games; // with which it is free
};
constexpr int formCount = 3;
// The row is the effect's number, counted from 0, and effect n is bit 1 << n of EFFECTS. The
// column is the form, which is stored as a digit.
constexpr Form forms[][formCount] = {{{"Two tones", 0}, {"Comic", 150}, {"Ink", 500}},
                                     {{"Faint", 0}, {"Bright", 150}, {"Blazing", 500}},
                                     {{"Fine dots", 0}, {"Coarse dots", 150}, {"Blocks", 500}},
                                     {{"Wide ripples", 0}, {"Ripples", 150}, {"Fine ripples", 500}},
                                     {{"Calm", 0}, {"Lively", 150}, {"Restless", 500}}};
constexpr int effectCount = int(std::size(forms)), fuseCost = 500;

int formOf(const Line& item, int effect) {
    const std::string& chosen = item[EFFECT_FORMS];
    // Items without a digit for the effect have form 0, and a digit beyond the last form counts as
    // the last.
    return size_t(effect) < chosen.size() ? math::clamp(chosen[size_t(effect)] - '0', 0, formCount - 1) : 0;
}
void setForm(Line& item, int effect, int form) {
    // The forms go into the last value of a line of 25, so an empty one is added behind them to
    // keep the tab at the end. Form 2 of effect 1 on an item without forms gives "02000".
    if (item.size() == OWNED_VALUES + 1) item.push_back(""); // what stands after the last tab
    item[EFFECT_FORMS].resize(effectCount, '0');
    item[EFFECT_FORMS][size_t(effect)] = char('0' + form);
}

// Which effects have a colour, and where the item's line has it.
std::optional<size_t> colorPlace(int effect) {
    if (effect == 1) return EFFECT_COLORS;
    // Effects 3 and 4 have the second and third colour, at 22 and 23.
    if (effect >= 3) return EFFECT_COLORS + size_t(effect) - 2;
    return {};
}
constexpr const char* tooDear = "ERROR 0;You can't afford this";
}

std::string effects::details(const Line& item) {
    std::string reply;
    for (int effect = 0; effect < effectCount; ++effect) {
        reply += "EFFECTID " + num(effect + 1) + ";" + num(1 << effect) + "\n";
        // The option's number is effect * 10 + form, which upgrade takes apart again: 12 is form 2
        // of effect 1.
        for (int form = 0; form < formCount; ++form)
            reply += "EFFECTUPGRADE 0;" + num(effect * 10 + form) + (formOf(item, effect) == form ? "\t1\t" : "\t0\t") +
                     num(forms[effect][form].games) + "\t" + forms[effect][form].name + "\n";
    }
    return reply + "FUSECOST 0;" + num(fuseCost) + "\n";
}

std::string effects::fuse(std::vector<Line>& items, const Line& idsAndPrice) {
    Line* item = idsAndPrice.size() > 1 ? withId(items, idsAndPrice[0]) : nullptr;
    const Line* capsule = item ? withId(items, idsAndPrice[1]) : nullptr;
    if (!capsule || !wholeNumber((*capsule)[EFFECTS])) return "ERROR 0;This can't be fused";
    if (!account::pay(&PlayerMasterInfo::qc, fuseCost)) return tooDear;
    // The masks are joined, so 2 and 8 make 10, and effects that the item had stay. Below, a
    // colour is copied only for an effect that the capsule brings.
    const int added = wholeNumber((*capsule)[EFFECTS]);
    (*item)[EFFECTS] = num(wholeNumber((*item)[EFFECTS]) | added);
    for (int effect = 0; effect < effectCount; ++effect)
        if (const auto place = colorPlace(effect); place && added >> effect & 1) (*item)[*place] = (*capsule)[*place];
    // Comes last, since erasing moves the lines that item and capsule point to.
    std::erase_if(items, [&](const Line& other) { return other[INVENTID] == idsAndPrice[1]; });
    return "SUCCESS 0;";
}

std::string effects::upgrade(std::vector<Line>& items, std::string_view orders) {
    struct Order {
        Line* item;
        int effect, form;
    };
    // Orders are gathered first and carried out after the payment, so one bad order leaves the
    // items as they were. The pointers hold because no line is added to items or erased in
    // between.
    std::vector<Order> wanted;
    int price = 0;
    for (const std::string& text : explode(orders, "|")) {
        if (text.empty()) continue;
        const Line order = explode(text, ";");
        Line* item = order.size() == 3 ? withId(items, order[0]) : nullptr;
        const int option = item ? wholeNumber(order[1], 1'000'000'000, -1) : -1, effect = option / 10,
                  form = option % 10;
        if (option < 0 || effect >= effectCount || form >= formCount) return "ERROR 0;There is no such effect";
        // Each started hundred of missing games costs 1: a form for 500 games on an item with 120
        // lacks 380, and (380 + 99) / 100 is 4.
        const int missing = std::max(0, forms[effect][form].games - wholeNumber((*item)[GAMES]));
        price += (missing + 99) / 100;
        wanted.push_back({item, effect, form});
    }
    if (!account::pay(&PlayerMasterInfo::st, price)) return tooDear;
    for (const auto& [item, effect, form] : wanted) setForm(*item, effect, form);
    return "SUCCESS 0;";
}

std::string effects::lineFor(int slot, const Line& item) {
    constexpr std::array glow{8, 13, 20}, dots{1, 2, 4}, ripples{4, 7, 12}, seconds{8, 4, 2};
    if (!wholeNumber(item[EFFECTS])) return "";
    const auto formed = [&](std::span<const int> values, int effect) {
        return num(values[size_t(formOf(item, effect))]);
    };
    return "EFFECT" + num(slot) + " 0; 1 " +
           table::implode({item[EFFECTS], item[EFFECT_COLORS], formed(glow, 1), formed(dots, 2), formed(ripples, 3),
                           item[EFFECT_COLORS + 1], item[EFFECT_COLORS + 2], formed(seconds, 4)},
                          " ") +
           "\n";
}
