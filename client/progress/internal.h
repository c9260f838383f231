#pragma once
#include "client/menu/layout.h"
#include "client/progress/progress.h"
#include "client/ui/listen.h"
#include "engine/clock.h"

// What the area's files share with nobody else, file by file.

// ---- markup.cpp: the forum's markup as blocks of plain text, and the links in them

struct NotificationMessageBit {
    std::string text = {};
    double indent = 0;
    bool quote = false, list = false; // an item of a list
};
struct NotificationMessageAttachment {
    size_t mbitidx = 0; // the block that the link stands in
    int pos = 0;        // where its text begins there, in characters
    std::string url = {};
    bool isInventory = false; // leads to the player's own items
    std::string word = {};    // its text, also a part of the block's
};
struct MessageText {
    std::vector<NotificationMessageBit> bits; // at least one
    std::vector<NotificationMessageAttachment> attachments;
};

// A line of a message as it is shown, and the part of it that can be clicked.
struct MessageLine {
    std::string text;
    size_t bit = 0;
    std::optional<size_t> attachment = {};
    int from = 0, to = 0; // in characters
};

inline constexpr double period = 120, never = -1000; // seconds: messages and counts are asked for anew after the first

namespace Notifications {
MessageText fixBBCode(std::string_view text);
std::vector<MessageLine> layOutMessage(const MessageText& text, double width); // in FONTS::LMEDIUM
inline constexpr double messageScale = 0.8;
}

// ---- quests.cpp

enum QuestDQMode { QUESTS_DQ_ANY, QUESTS_DQ, QUESTS_POINTS }; // how a fight must end

// What is to be done. Types from SPECIAL on are rewarded by the server itself.
namespace QuestType {
enum { LOGIN, PLAY, WIN, SCORE, DISMEMBER, BOUNTY_CLAIMS, BOUNTY_REWARDS, MARKET, BOUNTY_WINS, SPECIAL = 1000 };
}

struct QuestData {
    int id = 0, type = QuestType::LOGIN, progress = 0, requirement = 1;
    bool global = false;
    int timeleft = 0;   // seconds, as the server said; 0: for ever
    double expires = 0; // by the engine's clock
    int modid = 0;      // 0: any mod
    std::string modname = {};
    bool decap = false, matchmake = false, official = false, ranked = false; // what kind of fights count
    int dq = QUESTS_DQ_ANY;
    int reward = 0, rewardid = 0; // an amount of MorvaCredits or of Dariz Azizus, or an item
    int bp_xp = 0;
    std::string name = {}, description = {}; // of its own, if it has them
    bool claimed = false, available = false;

    double progresspercentage() const { return std::min(1., double(progress) / requirement); }
    bool hasExpired() const { return timeleft && clock_real() >= expires; }
    bool canBeClaimed() const; // and nobody does yet
};
using QuestRef = std::shared_ptr<QuestData>;
using QuestList = std::vector<QuestRef>;

namespace Quests {
inline constexpr int LoginQuest = 2000;
inline constexpr double PopupDisplayDuration = 2.5; // seconds

// Nothing until they have come.
inline std::optional<QuestList> QuestsData, QuestsGlobalData;
inline Change QuestsChanged;    // both lists
inline int QuestDataErrors = 0; // how often a file was missing

inline struct {
    double time = -1000; // when newer ones were last asked for, or the global ones read
    int qi = 0;          // the player's, then
    bool requireUpdate = false;
} QUESTS_LASTUPDATE;

void load();
bool download(bool override = false); // asks for newer ones, every five seconds at most unless told to
bool requiresGlobalDataUpdate();
bool areThere(); // and no newer ones are on their way
void recount();  // how many can be claimed
QuestRef getQuestById(int id);
void setQuestProgress(QuestData& quest, int progress);

// The server gives the rewards. One of several may have been given before it refuses. The screen shows what has come of
// it, if it is still there.
void claim(QuestList quests, const ElementRef& screen = nullptr, Callback<void()> ended = {});
bool isBeingClaimed(const QuestData& quest);

// ---- questtexts.cpp
std::string getQuestName(const QuestData& quest);
std::string getQuestObjective(const QuestData& quest);
std::string descriptionOf(const QuestData& quest); // its own, or the objective; global ones may have none
}

// ---- loginrewards.cpp
namespace Rewards {
void forget();
bool isWaiting(); // today's can be claimed
}

// ---- questpopup.cpp
namespace QuestPopup {
void run(); // ARG has the quests that have moved, and how far: "12:3 15:7"
void forget();
}

// ---- inbox.cpp: the player's messages, the newest first

struct NotificationMessage {
    int id = 0;
    std::string title = {}, user = {}, date = {};
    bool read = true;
    std::optional<Color> nameColor = {};
    Color textColor = UICOLORWHITE;       // of the title
    std::optional<MessageText> text = {}; // once it was opened
};
using NotificationMessageRef = std::shared_ptr<NotificationMessage>;

namespace Inbox {
const std::vector<NotificationMessageRef>& messages();
bool isCurrent(); // otherwise the server is to be asked
// Adds what is new in the server's listing. False when that can't be read to its end.
bool getNetworkNotifications(std::string_view listing);
inline Change Changed;                                                  // one was deleted
void DeleteMessage(const NotificationMessageRef& message, bool isSure); // otherwise the next listing tells
void forget();
}

namespace Notifications {
// ---- notifications.cpp
void forgetCounts();
void refreshTabs(); // their counts, if they are seen
// ---- inboxscreen.cpp
void prepareNotifications(bool forceReload = false); // in the current section
// ---- messageview.cpp
void showNotificationText(const ElementRef& view, const NotificationMessageRef& message);
}
