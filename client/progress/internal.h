#pragma once
#include "client/progress/progress.h"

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

namespace Notifications {
MessageText fixBBCode(std::string_view text);
std::vector<MessageLine> layOutMessage(const MessageText& text, double width); // in FONTS::LMEDIUM
inline constexpr double messageScale = 0.8;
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
void DeleteMessage(const NotificationMessageRef& message);
void forget();
}

namespace Notifications {
// ---- notifications.cpp
void forgetCounts();
// ---- inboxscreen.cpp
void prepareNotifications(bool forceReload = false); // in the current section
// ---- messageview.cpp
void showNotificationText(const ElementRef& view, const NotificationMessageRef& message);
}
