#include "standin/fight/rules.h"
#include "client/base/text.h"
#include <algorithm>
#include <optional>

namespace {

struct Number {
    std::string_view name;
    int Rules::*field;
    int low, high;
};
constexpr int force = 1000000000, longest = 1000000, longestGhost = 500;
constexpr Number numbers[] = {
    {"matchframes", &Rules::matchframes, 1, longest},
    {"flags", &Rules::flags, 0, 15},
    {"grip", &Rules::grip, 0, 1},
    {"dismemberment", &Rules::dismemberment, 0, 1},
    {"fracture", &Rules::fracture, 0, 1},
    {"disqualification", &Rules::disqualification, 0, 1},
    {"dqtimeout", &Rules::dqtimeout, 0, 1000000},
    {"dqflag", &Rules::dqflag, 0, 1},
    {"dismemberthreshold", &Rules::dismemberthreshold, 0, force},
    {"fracturethreshold", &Rules::fracturethreshold, 0, force},
    {"pointthreshold", &Rules::pointthreshold, 0, force},
    {"winpoint", &Rules::winpoint, 0, force},
    {"dojotype", &Rules::dojotype, 0, 1},
    {"dojosize", &Rules::dojosize, 0, 100000},
    {"engagedistance", &Rules::engagedistance, -100000, 100000},
    {"engageheight", &Rules::engageheight, 0, 100000},
    {"engagerotation", &Rules::engagerotation, -3600, 3600},
    {"damage", &Rules::damage, 0, 2},
    {"sumo", &Rules::sumo, 0, 1},
    {"reactiontime", &Rules::reactiontime, 0, 100000},
    {"drawwinner", &Rules::drawwinner, 0, 2},
    {"maxcontacts", &Rules::maxcontacts, 1, 1000},
    {"ghostlength", &Rules::ghostlength, 0, longestGhost},
    {"ghostspeed", &Rules::ghostspeed, 0, 500},
    {"ghostcustom", &Rules::ghostcustom, 0, 1},
    {"grabmode", &Rules::grabmode, 0, 1},
    {"tearthreshold", &Rules::tearthreshold, 0, force},
    {"numplayers", &Rules::numplayers, 1, 4},
};

const Number* findNumber(std::string_view rule) {
    if (rule == "ed") rule = "engagedistance"; // as players type it
    const Number* found = std::ranges::find(numbers, rule, &Number::name);
    return found == std::end(numbers) ? nullptr : found;
}

// Numbers as players wrote them ("0.00"), as long as they are within the bounds.
std::optional<std::string> plain(std::string_view text, double bound) {
    const auto value = parseNumber(text);
    if (!value) return {};
    const bool simple = text.find_first_not_of("-.0123456789") == text.npos && std::abs(*value) <= bound;
    return simple ? std::string(text) : num(std::clamp(*value, -bound, bound));
}

bool setTurnframes(std::string& field, std::string_view value) {
    std::string lengths;
    for (const std::string_view piece : split(value, ',')) {
        if (piece.empty()) continue;
        const auto length = parseWhole(piece);
        if (!length) return false;
        if (!lengths.empty()) lengths += ',';
        lengths += num(std::clamp(*length, 1, longest));
    }
    if (lengths.empty()) return false;
    field = lengths;
    return true;
}

bool setGravity(std::string& field, std::string_view value) {
    const auto pieces = split(value, value.find(',') == value.npos ? ' ' : ',');
    if (pieces.size() != 3) return false;
    std::string text;
    for (const std::string_view piece : pieces) {
        const auto number = plain(piece, 1000);
        if (!number) return false;
        text += (text.empty() ? "" : " ") + *number;
    }
    field = text;
    return true;
}

// Up to four fighters' x, y and z. One that is left out is 0; nothing but zeros sets nothing.
bool setPlaces(std::string& field, std::string_view value) {
    std::string text;
    bool any = false;
    const auto pieces = split(value, ',');
    for (size_t i = 0; i < std::min<size_t>(pieces.size(), 12); ++i) {
        const auto number = pieces[i].empty() ? "0" : plain(pieces[i], 10000);
        if (!number) return false;
        any |= parseNumber(*number) != 0;
        text += (i ? "," : "") + *number;
    }
    field = any ? text : "";
    return true;
}

struct Text {
    std::string_view name;
    std::string Rules::*field;
    bool (*set)(std::string& field, std::string_view value);
};
constexpr Text texts[] = {
    {"turnframes", &Rules::turnframes, setTurnframes},
    {"gravity", &Rules::gravity, setGravity},
    {"engageplayerpos", &Rules::engageplayerpos, setPlaces},
    {"engageplayerrot", &Rules::engageplayerrot, setPlaces},
};

// The flags and the four rules that they sum up say the same.
void spreadFlags(Rules& rules) {
    rules.disqualification = (rules.flags & GamerulesFlags::DISQUALIFICATION) != 0;
    rules.dismemberment = (rules.flags & GamerulesFlags::DISMEMBERMENT) != 0;
    rules.grip = (rules.flags & GamerulesFlags::NO_GRIP) == 0;
    rules.fracture = (rules.flags & GamerulesFlags::FRACTURE) != 0;
}
void gatherFlags(Rules& rules) {
    rules.flags = rules.disqualification * GamerulesFlags::DISQUALIFICATION +
                  rules.dismemberment * GamerulesFlags::DISMEMBERMENT + !rules.grip * GamerulesFlags::NO_GRIP +
                  rules.fracture * GamerulesFlags::FRACTURE;
}
}

std::string rulebook::text(const Rules& rules, std::string_view rule) {
    if (rule == "mod") return rules.mod;
    if (const Number* number = findNumber(rule)) return num(rules.*number->field);
    for (const Text& text : texts)
        if (text.name == rule) return rules.*text.field;
    return "";
}

bool rulebook::set(Rules& rules, std::string_view rule, std::string_view value) {
    for (const Text& text : texts)
        if (text.name == rule) return text.set(rules.*text.field, value);
    const Number* number = findNumber(rule);
    const auto wanted = parseWhole(value);
    if (!number || !wanted) return false;
    rules.*number->field = std::clamp(*wanted, number->low, number->high);
    if (rule == "flags")
        spreadFlags(rules);
    else
        gatherFlags(rules);
    return true;
}

int rulebook::turnLength(const Rules& rules, int turn) {
    const auto lengths = split(rules.turnframes, ',');
    const size_t which = std::clamp<size_t>(std::max(turn, 0), 0, lengths.size() - 1);
    return std::max(1, wholeNumber(lengths[which], longest, 10));
}
int rulebook::ghostLength(const Rules& rules, int turn) {
    if (rules.ghostcustom && rules.ghostlength) return rules.ghostlength;
    return std::min(turnLength(rules, turn), longestGhost);
}
