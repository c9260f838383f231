#include "client/base/lines.h"
#include "client/progress/internal.h"
#include "engine/clock.h"

// What the player's messages are. Nobody but their screen asks.

namespace {

double listed = never;
std::vector<NotificationMessageRef> inbox;

// The game's own senders.
struct Account {
    std::string_view name, color;
};
constexpr Account systemAccounts[] = {{"MorvaBot", "E430E4"}, {"Galvory", "AD36AF"}, {"Brellmont", "3FA741"}};

void beautifySystemAccounts(NotificationMessage& message) {
    const auto account = std::ranges::find(systemAccounts, message.user, &Account::name);
    if (account == std::end(systemAccounts)) return;
    message.nameColor = get_color_from_hex(account->color);
    message.textColor = MV_MENU_DEFAULT_YELLOW;
}

bool isKnown(int id) { return std::ranges::find(inbox, id, &NotificationMessage::id) != inbox.end(); }
}

const std::vector<NotificationMessageRef>& Inbox::messages() { return inbox; }
bool Inbox::isCurrent() { return clock_real() - listed <= period; }
void Inbox::forget() {
    inbox.clear();
    listed = never;
}
void Inbox::DeleteMessage(const NotificationMessageRef& message, bool isSure) {
    std::erase(inbox, message);
    if (!isSure) listed = never;
    Changed.tell();
}

bool Inbox::getNetworkNotifications(std::string_view listing) {
    bool isWhole = true;
    for (const std::string_view text : linesOf(listing)) {
        if (text.empty()) continue;
        auto fields = explode(text, "\t"); // the last ones may be missing
        fields.resize(std::max<size_t>(fields.size(), 5));
        const auto id = parseWhole(fields[0], 1);
        isWhole = id.has_value();
        if (!isWhole) break;
        if (isKnown(*id)) continue;
        const auto message = std::make_shared<NotificationMessage>(NotificationMessage{.id = *id,
                                                                                       .title = stripColors(fields[1]),
                                                                                       .user = fields[2],
                                                                                       .date = fields[4],
                                                                                       .read = fields[3] != "0"});
        beautifySystemAccounts(*message);
        inbox.push_back(message);
    }
    std::ranges::stable_sort(inbox, std::greater(), &NotificationMessage::id);
    if (isWhole) listed = clock_real();
    return isWhole;
}
