#include "client/base/lines.h"
#include "client/data/datafile.h"
#include "client/data/downloader.h"
#include "client/data/request.h"
#include "client/progress/internal.h"
#include "client/store/store.h"
#include "engine/clock.h"
#include "engine/downloads.h"
#include "engine/hooks.h"
#include "engine/network.h"
#include "engine/scripts.h"

// The player's quests: what the server's files say of them, and the claims of their rewards.

bool QuestData::canBeClaimed() const {
    return !claimed && progress >= requirement && !hasExpired() && !Quests::isBeingClaimed(*this);
}

namespace Quests {
namespace {

constexpr double pause = 5, period = 300; // seconds

bool isQuest(std::string_view line) {
    return line.starts_with('#') || (!line.empty() && parseWhole(line.substr(0, line.find('\t'))));
}
bool isGlobalQuest(std::string_view line) { return line.starts_with("questid") || isQuest(line); }
std::optional<double> asked; // when the player's own ones were. Their file may also come unasked
void askForQuests() {
    asked = clock_real();
    download_quest(MV_MENU_PLAYER_INFO.username);
}

constexpr const char *ownPath = "data/quest.txt", *globalPath = "data/quests_global.dat";
DataFile ownFile(ownPath, isQuest, askForQuests, true),
    globalFile(globalPath, isGlobalQuest, download_global_quests, true);

// The values of a line, with tabs between them. What is missing is 0 or empty.
class Fields {
    std::vector<std::string> values;
    size_t at = 0;

public:
    explicit Fields(std::string_view line) : values(explode(line, "\t")) {}
    std::string next() { return at < values.size() ? values[at++] : ""; }
    Fields& operator>>(int& number) {
        number = wholeNumber(next());
        return *this;
    }
    Fields& operator>>(bool& flag) {
        flag = next() == "1";
        return *this;
    }
    Fields& operator>>(std::string& text) {
        text = next();
        return *this;
    }
};

void settle(QuestData& quest) {
    quest.requirement = std::max(quest.requirement, 1);
    if (quest.type >= QuestType::SPECIAL && quest.progress >= quest.requirement) quest.claimed = true;
}

QuestRef readOwn(std::string_view line, double written) {
    QuestData q;
    Fields(line) >> q.id >> q.type >> q.progress >> q.requirement >> q.timeleft >> q.modid >> q.modname >> q.decap >>
        q.matchmake >> q.official >> q.reward >> q.rewardid >> q.name >> q.ranked >> q.dq >> q.bp_xp >> q.description;
    q.expires = written + q.timeleft;
    settle(q);
    return std::make_shared<QuestData>(std::move(q));
}
QuestRef readGlobal(std::string_view line) { // whose last value ends with a tab too
    QuestData q{.global = true};
    Fields(line.substr(0, line.rfind('\t'))) >> q.id >> q.type >> q.name >> q.requirement >> q.progress >> q.modid >>
        q.claimed >> q.available >> q.rewardid >> q.reward >> q.description;
    q.requirement = std::max(q.requirement, 1);
    return std::make_shared<QuestData>(std::move(q));
}

int countClaimable(const QuestList& quests) {
    return int(std::ranges::count_if(quests, [](const QuestRef& quest) { return quest->canBeClaimed(); }));
}
void sortOwn() {
    QuestsData = table::qsort(
        *QuestsData,
        {{&QuestData::timeleft}, {&QuestData::progresspercentage, SORT_DESCENDING}, {&QuestData::claimed}});
}

void refreshOwn();
// When the time of one is over, the next day's has begun.
void renewAtNextEnd() {
    constexpr const char* set = "__mvQuestsNextDay";
    constexpr double margin = 5; // seconds: for the server's clock
    std::optional<double> end;
    for (const QuestRef& quest : *QuestsData)
        if (quest->timeleft && !quest->hasExpired()) end = std::min(quest->expires, end.value_or(quest->expires));
    remove_hooks(set);
    if (!end) return;
    add_hook("pre_draw", set, [due = *end + margin] {
        if (clock_real() < due) return;
        remove_hooks(set);
        refreshOwn();
    });
}
void getQuests() {
    const auto lines = ownFile.lines();
    if (!ownFile) return void(++QuestDataErrors);
    const double written = std::exchange(asked, {}).value_or(clock_real());
    QuestsData.emplace();
    for (const std::string_view line : lines)
        if (!line.starts_with('#') && isQuest(line)) QuestsData->push_back(readOwn(line, written));
    renewAtNextEnd();
    if (BattlePass::UserData) addBattlePassQuests();
    sortOwn();
    recount();
    QuestsChanged.tell();
}
void getGlobalQuests() {
    const auto lines = globalFile.lines();
    if (!globalFile) return void(++QuestDataErrors);
    QuestsGlobalData.emplace();
    for (const std::string_view line : lines)
        if (!line.starts_with("questid") && isGlobalQuest(line)) QuestsGlobalData->push_back(readGlobal(line));
    QuestsGlobalData =
        table::qsort(*QuestsGlobalData, {{&QuestData::type}, {&QuestData::progresspercentage, SORT_DESCENDING}});
    QUESTS_LASTUPDATE = {clock_real(), MV_MENU_PLAYER_INFO.data.qi, false};
    recount();
    QuestsChanged.tell();
}

// What isn't coming after it was asked for is current.
void refreshOwn() {
    if (MV_MENU_PLAYER_INFO.username.empty()) return;
    askForQuests();
    if (!Downloader::isComing(ownPath)) return getQuests();
    Downloader::await(ownPath, [](bool hasCome) { QuestDataErrors += !hasCome; });
}
void refreshGlobal() {
    if (requiresGlobalDataUpdate()) {
        download_global_quests();
        if (Downloader::isComing(globalPath))
            return Downloader::await(globalPath, [](bool hasCome) { QuestDataErrors += !hasCome; });
    }
    getGlobalQuests();
}

// ---- Claims

struct Claim {
    QuestList quests;
    size_t done = 0;
    ElementRef screen;
    Callback<void()> ended;
};
using ClaimRef = std::shared_ptr<Claim>;

// Newer records may come meanwhile.
std::vector<std::pair<int, bool>> onTheirWay; // by id, and whether it is a global one
std::pair<int, bool> keyOf(const QuestData& quest) { return {quest.id, quest.global}; }

void finish(const Claim& claim) {
    bool hasItem = false, hasXp = false;
    for (size_t i = 0; i < claim.quests.size(); ++i) {
        QuestData& quest = *claim.quests[i];
        std::erase(onTheirWay, keyOf(quest));
        quest.claimed = i < claim.done;
        hasItem |= quest.rewardid > 0 && quest.rewardid != ITEM_DARIZ_AZIZU;
        hasXp |= quest.bp_xp > 0;
        QUESTS_LASTUPDATE.requireUpdate |= quest.global;
    }
    recount();
    PlayerInfo::refreshBalances();
    download(true);
    if (hasItem) Store::refreshInventory();
    if (hasXp) BattlePass::getUserData();
}

// Global ones go one by one, all others together.
void claimNext(const ClaimRef& claim) {
    const bool isGlobal = claim->quests[claim->done]->global;
    const size_t end = isGlobal ? claim->done + 1 : claim->quests.size();
    std::vector<int> ids;
    for (size_t i = claim->done; i < end; ++i) ids.push_back(claim->quests[i]->id);
    const auto goOn = [claim, end](const ActionOutcome& outcome) {
        if (outcome.isDone) claim->done = end;
        outcome.isDone&& end < claim->quests.size() ? claimNext(claim) : finish(*claim);
    };
    const auto refuse = [claim](const ActionOutcome& outcome) {
        MVMenu::showStatusMessage(outcome.text);
        claim->ended();
    };
    Request::act({.call = [ids, isGlobal] { isGlobal ? claim_quest_global(ids[0]) : claim_quest(ids); },
                  .name = (isGlobal ? "questclaimglobal" : "questclaim") + num(ids[0]),
                  .owner = claim->screen,
                  .changes = goOn,
                  .outcome = gatewayOutcome(tr("REWARDSCLAIMSUCCESS"), tr("REWARDSCLAIMERROROTHER")),
                  .done = claim->ended,
                  .failed = refuse,
                  .cancelled = [claim] { finish(*claim); }});
}
}

void load() {
    ownFile.load(getQuests);
    globalFile.load(getGlobalQuests);
    refreshOwn(); // fights tell what has moved since
    add_script("system/quest_popup", QuestPopup::run);
    forgetWithPlayer([] {
        ownFile.forget();
        globalFile.forget();
        QuestsData.reset();
        QuestsGlobalData.reset();
        QUESTS_LASTUPDATE = {};
        onTheirWay.clear();
        QuestPopup::forget();
        QuestsChanged.tell();
        Downloader::SafeCall(refreshOwn);
    });
}

bool download(bool override) {
    if (!override && clock_real() - QUESTS_LASTUPDATE.time < pause) return false;
    const bool areComing = Downloader::isComing(ownPath), areGlobalComing = Downloader::isComing(globalPath);
    if (areComing && areGlobalComing) return false;
    QUESTS_LASTUPDATE.time = clock_real();
    if (!areComing) refreshOwn();
    if (!areGlobalComing) refreshGlobal();
    return true;
}

bool requiresGlobalDataUpdate() {
    const auto& last = QUESTS_LASTUPDATE;
    return !QuestsGlobalData || last.requireUpdate || last.qi != MV_MENU_PLAYER_INFO.data.qi ||
           clock_real() - last.time > period;
}
bool areThere() { return QuestsData && QuestsGlobalData && !Downloader::isComing(ownPath); }
void recount() {
    const int before = MV_MENU_QUESTS_COUNT + MV_MENU_QUESTS_GLOBAL_COUNT;
    if (QuestsData) MV_MENU_QUESTS_COUNT = countClaimable(*QuestsData);
    if (QuestsGlobalData) MV_MENU_QUESTS_GLOBAL_COUNT = countClaimable(*QuestsGlobalData);
    if (MV_MENU_QUESTS_COUNT + MV_MENU_QUESTS_GLOBAL_COUNT != before) Notifications::refreshTabs();
}

void addBattlePassQuests() {
    if (!QuestsData) return;
    const LoginRewards rewards = PlayerInfo::getLoginRewards();
    const QuestRef known = getQuestById(LoginQuest);
    // The engine hears later than the quest that the reward was taken.
    if (known && known->timeleft == rewards.timeLeft && (known->claimed || rewards.available)) return;
    std::erase(*QuestsData, known);
    QuestsData->push_back(std::make_shared<QuestData>(QuestData{.id = LoginQuest,
                                                                .progress = !rewards.available,
                                                                .timeleft = rewards.timeLeft,
                                                                .expires = double(rewards.timeLeft), // since the start
                                                                .bp_xp = 10,
                                                                .description = tr("QUESTSLOGIN"),
                                                                .claimed = !rewards.available}));
    QuestsChanged.tell();
}
bool updateLoginQuestStatus(bool completed) {
    const QuestRef quest = QuestsData ? getQuestById(LoginQuest) : nullptr;
    if (!quest) return false;
    quest->progress = quest->claimed = completed;
    sortOwn();
    return true;
}

QuestRef getQuestById(int id) {
    if (!QuestsData) return nullptr;
    const auto found = std::ranges::find(*QuestsData, id, [](const QuestRef& quest) { return quest->id; });
    return found == QuestsData->end() ? nullptr : *found;
}
void setQuestProgress(QuestData& quest, int progress) {
    quest.progress = std::min(quest.requirement, progress);
    settle(quest);
    recount();
}

bool isBeingClaimed(const QuestData& quest) { return in_array(keyOf(quest), onTheirWay); }
void claim(QuestList quests, const ElementRef& screen, Callback<void()> ended) {
    std::erase_if(quests, [](const QuestRef& quest) { return !quest->canBeClaimed(); });
    if (quests.empty()) return;
    for (const QuestRef& quest : quests) onTheirWay.push_back(keyOf(*quest));
    recount();
    claimNext(std::make_shared<Claim>(Claim{std::move(quests), 0, screen, std::move(ended)}));
}
}
