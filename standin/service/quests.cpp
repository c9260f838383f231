/*
 * Keeps the player's quests: what they ask for comes from the service's file, how far he is from a
 * file of his account. After each fight count adds what it brought, and claimQuests pays for
 * finished quests. Both read the states, change them in memory and write them back, so nothing is
 * held between calls. file and globalFile turn the same data into the tables that the client
 * reads. Fights count only after watch has set its hook.
 */
#include "standin/service/quests.h"
#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/menu/defines.h"
#include "client/store/store.h"
#include "engine/game.h"
#include "engine/hooks.h"
#include "standin/clock.h"
#include "standin/fight/fighters.h"
#include "standin/fight/match.h"
#include "standin/folder.h"
#include "standin/service/account.h"
#include "standin/service/battlepass.h"
#include "standin/service/inventory.h"
#include "standin/service/server.h"
#include "standin/talk/console.h"
#include "standin/talk/words.h"
#include <map>

namespace {

// The numbers are those of the "type" field in the file. A quest without a type has 0 and never
// moves.
enum Type { PLAY = 1, WIN, SCORE, DISMEMBER };

struct Quest {
    // These values hold for fields that the file leaves out: a quest without a requirement is
    // finished at 1.
    int id = 0, type = 0, requirement = 1, decap = 0, dq = 0, reward = 0, rewardid = 0, xp = 0;
    int daily = 0,
        global = 0; // begins anew every day; is done once and for all. Others begin anew once they are claimed
    std::string mod = {}, name = {}, description = {};
};
// From a word in the file to its member. A new numeric field needs a member and an entry here;
// without it the line is passed over.
constexpr std::pair<std::string_view, int Quest::*> questNumbers[] = {
    {"type", &Quest::type},     {"requirement", &Quest::requirement},
    {"decap", &Quest::decap},   {"dq", &Quest::dq},
    {"reward", &Quest::reward}, {"rewardid", &Quest::rewardid},
    {"xp", &Quest::xp},         {"daily", &Quest::daily},
    {"global", &Quest::global}};
constexpr std::pair<std::string_view, std::string Quest::*> questTexts[] = {
    {"mod", &Quest::mod}, {"name", &Quest::name}, {"description", &Quest::description}};

std::vector<Quest> allQuests() {
    std::vector<Quest> quests;
    const std::string lines = server::kept("service/quests.txt").value_or("");
    for (std::string_view value : linesOf(lines)) {
        const std::string_view field = takeWord(value);
        // Such a line begins a new quest, and those after it belong to it until the next: "quest
        // 7", "type 2", "requirement 5". Fields before the first quest are skipped.
        if (field == "quest") quests.push_back({.id = wholeNumber(value)});
        if (quests.empty()) continue;
        for (const auto& [name, number] : questNumbers)
            if (name == field) quests.back().*number = wholeNumber(value);
        for (const auto& [name, text] : questTexts)
            if (name == field) quests.back().*text = value;
    }
    return quests;
}

// What a player has done, a line a quest.
struct State {
    int progress = 0;
    // The day to which the progress belongs; it is compared only for daily quests.
    std::int64_t day = 0;
    bool claimed = false;
};
using States = std::map<int, State>;
std::string statesFile() { return account::file(".quests.txt"); }

States readStates() {
    States states;
    const std::string text = folder::read(statesFile()).value_or("");
    for (const std::string_view line : linesOf(text)) {
        const auto values = valuesOf(line);
        // Quest, progress, day and claimed, as saveStates writes them: "7 3 20000 0" is quest 7 at
        // 3, not claimed. Lines with another number of values are dropped.
        if (values.size() == 4)
            states[wholeNumber(values[0])] = {wholeNumber(values[1]), wholeNumber(values[2]), values[3] == "1"};
    }
    // A daily quest from another day starts from nothing, its claim included. This happens in
    // memory; the file follows with the next saveStates.
    for (const Quest& quest : allQuests())
        if (quest.daily && states[quest.id].day != clocks::today()) states[quest.id] = {.day = clocks::today()};
    return states;
}
void saveStates(const States& states) {
    std::string text;
    for (const auto& [id, state] : states)
        text += num(id) + " " + num(state.progress) + " " + num(state.day) + " " + num(int(state.claimed)) + "\n";
    folder::write(statesFile(), text);
}

// The last value is followed by a tab as well.
std::string line(const std::vector<std::string>& values) { return table::implode(values, "\t") + "\t\n"; }

// ---- What a fight brings

struct Fight {
    bool isWon, byDq, byPoints;
    int score, torn;
    bool decapitated;
    std::string mod;
};

std::optional<Fight> lastFight(int type) {
    const std::string& me = account::service.nick;
    // No fight counts without a login, in a replay or in the tutorial.
    if (me.empty() || match::world.replay_mode || TUTORIAL_ISACTIVE) return {};
    const auto fighter = std::ranges::find(fighters::all, me, &Fighter::name);
    if (fighter == fighters::all.end()) return {}; // he watched
    // His place in the list is also his player number, which the winner and the joints go by.
    const int player = int(fighter - fighters::all.begin());
    Fight fight{.isWon = match::world.winner == player,
                .byDq = type == GAMEOVER_TYPE::END_DQ,
                .byPoints = type == GAMEOVER_TYPE::END_SCORE,
                .score = int(fighter->score),
                .mod = get_game_rules().mod};
    // Leaves the bare name, as the quests have it: "folder/some.mvm" becomes "some". Without a
    // slash rfind gives npos, and npos + 1 is 0, so the whole name is kept.
    fight.mod = fight.mod.substr(fight.mod.rfind('/') + 1);
    fight.mod = fight.mod.substr(0, fight.mod.rfind(".mvm"));
    // Adds up the torn joints of all the others; his own don't count.
    for (int other = 0; other < int(fighters::all.size()); ++other)
        for (int joint = 0; other != player && joint < 20; ++joint) fight.torn += get_joint_dismember(other, joint);
    for (int other = 0; other < int(fighters::all.size()); ++other)
        fight.decapitated |= other != player && get_joint_dismember(other, JOINTS::NECK);
    return fight;
}

int gain(const Quest& quest, const Fight& fight) {
    if (!quest.mod.empty() && quest.mod != fight.mod) return 0;
    // With dq at 0 each fight counts. Otherwise he must have won: by disqualification if dq is 1,
    // by points for other values.
    const bool counts = quest.dq == 0 || (fight.isWon && (quest.dq == 1 ? fight.byDq : fight.byPoints));
    switch (quest.type) {
    case PLAY:
        return counts;
    case WIN:
        return counts && fight.isWon && (!quest.decap || fight.decapitated);
    case SCORE:
        return fight.score;
    case DISMEMBER:
        // With decap a fight brings 1 at most, otherwise as much as joints were torn.
        return quest.decap ? fight.decapitated : fight.torn;
    default:
        return 0;
    }
}

void count(int type) {
    const auto fight = lastFight(type);
    if (!fight) return;
    States states = readStates();
    std::vector<std::string> moved;
    for (const Quest& quest : allQuests()) {
        State& state = states[quest.id];
        // Stops at the requirement: 8 of 10 and a gain of 5 make 10, not 13. A finished quest
        // therefore no longer changes and isn't reported again.
        const int progress = std::min(state.progress + gain(quest, *fight), quest.requirement);
        if (state.claimed || progress == state.progress) continue;
        state.progress = progress;
        // Progress of global quests is saved too, but the popup doesn't hear of it.
        if (!quest.global) moved.push_back(num(quest.id) + ":" + num(progress));
    }
    saveStates(states);
    // After saving, so that the popup finds the new states in the file. It gets pairs such as "7:3
    // 9:10".
    if (!moved.empty()) console::runScript("system/quest_popup", table::implode(moved, " "));
}

// ---- Claims

void payOut(const Quest& quest) {
    // Without a rewardid the reward is ordinary money, with that of the azizu it is azizus. For
    // other ids one such item is added and the amount isn't used.
    if (quest.rewardid == 0)
        account::earn(quest.reward);
    else if (quest.rewardid == ITEM_DARIZ_AZIZU)
        account::earn(0, quest.reward);
    else
        inventory::add(quest.rewardid);
    if (quest.xp) battlepass::earn(quest.xp);
}

std::string claimQuests(std::string_view ids) {
    // All or nothing: this is a copy, and each refusal returns before it is saved or anything is
    // paid.
    States states = readStates();
    const std::vector<Quest> quests = allQuests();
    std::vector<Quest> done;
    for (const std::string& id : explode(ids, ",")) {
        const auto quest = std::ranges::find(quests, wholeNumber(id), &Quest::id);
        if (quest == quests.end()) return "GATEWAY 0; 1 There is no such quest";
        State& state = states[quest->id];
        if (state.claimed) return "GATEWAY 0; 1 You have this reward already";
        if (state.progress < quest->requirement) return "GATEWAY 0; 1 This quest isn't finished yet";
        // Daily and global quests stay claimed, the others begin again at 0. This is done within
        // the loop, so a daily quest named twice, as in "7,7", is refused the second time.
        state.claimed = quest->daily || quest->global;
        if (!state.claimed) state.progress = 0;
        done.push_back(*quest);
    }
    // Written before the rewards are paid, so they are marked as claimed by the time they are
    // handed out.
    saveStates(states);
    std::ranges::for_each(done, payOut);
    return "GATEWAY 0; 0";
}
}

void quests::watch() { add_hook("end_game", "standin quests", count); }

std::string quests::file() {
    std::string text = "#id\ttype\tprogress\trequirement\ttimeleft\n";
    States states = readStates();
    for (const Quest& q : allQuests()) {
        const State& state = states[q.id];
        if (q.global || state.claimed) continue; // it comes back tomorrow
        // Seconds until the next day begins, or 0 for a quest that has no end.
        const std::int64_t left = q.daily ? clocks::secondsUntil(clocks::today() + 1) : 0;
        // The order of the columns is what counts, as the heading names only the first few. A new
        // value must not shift the others.
        text += line({num(q.id), num(q.type), num(state.progress), num(q.requirement), num(left),
                      num(int(!q.mod.empty())), q.mod, num(q.decap), "0", "0", num(q.reward), num(q.rewardid), q.name,
                      "0", num(q.dq), num(q.xp), q.description});
    }
    return text;
}
std::string quests::globalFile() {
    std::string text = "questid\ttype\tname\trequirement\tprogress\n";
    // Not const, since looking up a quest that he hasn't begun adds an empty state. Claimed quests
    // stay in this table with their flag, unlike in file.
    States states = readStates();
    for (const Quest& q : allQuests())
        if (q.global)
            text += line({num(q.id), num(q.type), q.name, num(q.requirement), num(states[q.id].progress), "0",
                          num(int(states[q.id].claimed)), "1", num(q.rewardid), num(q.reward), q.description});
    return text;
}

// Both calls are handled alike, since a quest's own fields tell whether it is global. An empty
// result leaves the call to others.
std::optional<std::string> quests::answer(const Call& call) {
    if (call.name != "claim_quest" && call.name != "claim_quest_global") return {};
    if (account::service.nick.empty() || call.args[0] == "-1") return {}; // that is a championship's
    return claimQuests(call.args[0]);
}
