#include "client/progress/internal.h"

// What a quest is called, and what has to be done for it.

namespace {

// The pieces that there are, with blanks between them, behind the text that begins it.
class Sentence {
    std::string_view beginning;
    std::string text;

public:
    explicit Sentence(std::string_view beginning) : beginning(beginning) {}
    Sentence& add(std::string_view piece) {
        if (!text.empty() && !piece.empty()) text += " ";
        text += piece;
        return *this;
    }
    Sentence& addIf(bool condition, std::string_view key) { return condition ? add(tr(key)) : *this; }
    std::string str() const { return tr(beginning, {text}); }
};

Sentence taskOf(const QuestData& quest) {
    const double count = quest.requirement;
    const auto begin = [&](std::string_view key) { return Sentence(key).add(numberFormat(count)); };
    const auto fights = [&](std::string_view one, std::string_view many) {
        const std::string& word = tr(forCount(count, one, many));
        return quest.ranked ? tr(forCount(count, "WORDRANKEDONE"_key, "WORDRANKED"_key), {word}) : word;
    };
    const bool isDq = quest.dq == QUESTS_DQ;
    switch (quest.type) {
    case QuestType::PLAY:
        return begin(isDq ? "QUESTSDQREQGAME"_key : "QUESTSPLAYREQ"_key).add(fights("WORDGAME"_key, "WORDGAMES"_key));
    case QuestType::WIN:
        return begin(isDq ? "QUESTSDQREQ"_key : "QUESTSWINREQ"_key)
            .add(fights("WORDFIGHT"_key, "WORDFIGHTS"_key))
            .addIf(quest.dq == QUESTS_POINTS, "QUESTSPOINTSREQ"_key)
            .addIf(quest.decap, "QUESTSBYDECAP"_key)
            .addIf(quest.decap && quest.ranked, "QUESTSRANKEDMODE"_key);
    case QuestType::SCORE:
        return begin("QUESTSGETREQ"_key).add(tr("QUESTSGETREQ2")).addIf(quest.ranked, "QUESTSRANKEDMODE"_key);
    case QuestType::DISMEMBER:
        return begin(quest.decap ? "QUESTSDECAPREQ"_key : "QUESTSDISMEMBERREQ"_key)
            .add(tr(forCount(count, "WORDTIME"_key, "WORDTIMES"_key)))
            .addIf(quest.ranked, "QUESTSRANKEDMODE"_key);
    case QuestType::BOUNTY_CLAIMS:
        return begin("QUESTSBOUNTYCLAIMREQ1"_key)
            .add(tr(forCount(count, "QUESTSBOUNTYCLAIMONE"_key, "QUESTSBOUNTYCLAIMREQ2"_key)));
    case QuestType::BOUNTY_REWARDS:
        return begin("QUESTSBOUNTYGET1"_key).add(tr("QUESTSBOUNTYGET2"));
    case QuestType::MARKET:
        return begin("QUESTSMARKETSPEND1"_key).add(tr("WORDMORVACREDITS")).add(tr("QUESTSMARKETSPEND2"));
    case QuestType::BOUNTY_WINS:
        return begin("QUESTSWINREQ"_key).add(fights("WORDFIGHT"_key, "WORDFIGHTS"_key)).add(tr("QUESTSBOUNTYPLAY"));
    default:
        return Sentence("");
    }
}
}

std::string Quests::getQuestObjective(const QuestData& quest) {
    Sentence text = taskOf(quest);
    if (quest.modid) text.add(tr("WORDIN")).add(quest.modname);
    return text.addIf(quest.matchmake, "QUESTSMATCHMAKEREQ"_key)
        .addIf(quest.official && !quest.matchmake, "QUESTSOFFICIALREQ"_key)
        .str();
}

std::string Quests::getQuestName(const QuestData& quest) {
    if (quest.global || quest.name.size() > 1) return quest.name;
    switch (quest.type) {
    case QuestType::PLAY:
        return tr("QUESTSNAMETYPE1");
    case QuestType::WIN:
        return tr("QUESTSNAMETYPE2");
    case QuestType::SCORE:
        return tr("QUESTSNAMETYPE3");
    case QuestType::DISMEMBER:
        return tr(quest.decap ? "QUESTSNAMETYPEDECAP"_key : "QUESTSNAMETYPE4"_key);
    case QuestType::MARKET:
        return tr("QUESTNAMETYPEMARKET");
    default:
        return quest.id == LoginQuest ? tr("QUESTSDAILYPLAYER") : tr("QUESTSDEFAULTQUESTNAME");
    }
}

std::string Quests::descriptionOf(const QuestData& quest) {
    return quest.global || !quest.description.empty() ? quest.description : getQuestObjective(quest);
}
