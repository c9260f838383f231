/*
 * Shows the player the messages that lie as files in a shared folder, and notes in a file of his
 * account which ones he has read or deleted. The message files themselves are never changed, so a
 * deletion holds for one player alone. Each call reads the folder and the notes anew, and deleted
 * messages are sorted out before anything else looks at the list.
 */
#include "standin/service/inbox.h"
#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "standin/folder.h"
#include "standin/service/account.h"
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>

namespace {

struct Message {
    int id = 0;
    std::string title, sender, date, text;
};

// A file has the title, the sender and the date, a line each, and below an empty line the text.
Message readMessage(const std::filesystem::path& file) {
    // The id comes from the file's name: "12.txt" is message 12.
    Message message{.id = wholeNumber(file.stem().string())};
    std::ifstream in(file);
    std::string empty;
    // The fourth line read is the empty one, so that the text begins right below it.
    for (std::string* line : {&message.title, &message.sender, &message.date, &empty}) std::getline(in, *line);
    message.text = std::string(std::istreambuf_iterator<char>(in), {});
    return message;
}

// What the player has done with them: lines "read 3", "deleted 4".
std::string deedsFile() { return account::file(".inbox.txt"); }
std::string deeds() { return folder::read(deedsFile()).value_or(""); }
bool has(std::string_view deed, int id) {
    const std::string text = deeds();
    // Whole lines are compared, so "read 3" isn't found in "read 30".
    return in_array(std::string(deed) + " " + num(id), linesOf(text));
}
void note(std::string_view deed, int id) {
    if (!has(deed, id)) folder::write(deedsFile(), deeds() + std::string(deed) + " " + num(id) + "\n");
}

std::vector<Message> messages() {
    std::vector<Message> all;
    // With the error code, a folder that can't be opened gives an empty list instead of an
    // exception.
    std::error_code none;
    for (const auto& file : std::filesystem::directory_iterator(launch.game / "service/messages", none))
        all.push_back(readMessage(file.path()));
    std::erase_if(all, [](const Message& message) { return has("deleted", message.id); });
    std::ranges::sort(all, {}, &Message::id);
    return all;
}
}

std::optional<std::string> inbox::answer(const Call& call) {
    if (account::service.nick.empty()) return {};
    if (call.name == "get_notifications_count")
        return "TOTALMSGS 0;" +
               num(std::ranges::count_if(messages(), [](const Message& m) { return !has("read", m.id); }));
    if (call.name == "get_notifications") {
        std::string list;
        for (const Message& m : messages())
            list += num(m.id) + "\t" + m.title + "\t" + m.sender + "\t" + (has("read", m.id) ? "1" : "0") + "\t" +
                    m.date + "\n";
        return list;
    }
    if (call.name != "get_notifications_pmtext" && call.name != "delete_notification") return {};
    const int id = wholeNumber(call.args[0]);
    const bool isDeletion = call.name == "delete_notification";
    // Deleted messages are no longer in this list, so deleting one again gives "0". Asking for a
    // text is what marks the message as read.
    for (const Message& m : messages()) {
        if (m.id != id) continue;
        note(isDeletion ? "deleted" : "read", id);
        return isDeletion ? "1" : m.text;
    }
    return isDeletion ? "0" : "";
}
