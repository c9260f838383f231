#include "standin/talk/players.h"
#include "client/base/text.h"
#include "engine/chat.h"
#include "standin/folder.h"
#include "standin/journal.h"
#include "standin/talk/words.h"
#include <algorithm>

// Players by name, in small files: friends and those that are ignored. Upper and lower case make no difference in a
// name.

namespace {

constexpr const char *buddyFile = "data/buddies.txt", *ignoreFile = "data/ignored.txt";

void save(const char* file, const std::string& lines) {
    if (!folder::write(file, lines)) log_line("can't write " + std::string(file));
}

// A line a friend: the name, and two numbers that older games kept there.
std::vector<std::string> buddies() {
    std::vector<std::string> names;
    for (const std::string& read : linesOfFile(buddyFile)) {
        std::string_view line = read;
        if (const auto name = takeWord(line); !name.empty()) names.emplace_back(name);
    }
    return names;
}
void saveBuddies(const std::vector<std::string>& names) {
    std::string lines;
    for (const std::string& name : names) lines += name + " 0 0\n";
    save(buddyFile, lines);
}

std::vector<IgnoreListEntry> readIgnored() {
    std::vector<IgnoreListEntry> list;
    for (const std::string& read : linesOfFile(ignoreFile)) {
        std::string_view line = read;
        const std::string_view name = takeWord(line);
        const int mode = wholeNumber(line) & IGNORE_MODE::ALL;
        if (mode) list.push_back({std::string(name), mode});
    }
    return list;
}
std::vector<IgnoreListEntry>& ignored() {
    static auto list = readIgnored();
    return list;
}
auto findIgnored(std::string_view name) { return std::ranges::find(ignored(), lower(name), &IgnoreListEntry::name); }
}

void players::befriend(std::string_view name) {
    auto names = buddies();
    const auto isThis = [&](const std::string& known) { return lower(known) == lower(name); };
    if (std::ranges::none_of(names, isThis)) names.emplace_back(name);
    saveBuddies(names);
}
void players::unfriend(std::string_view name) {
    auto names = buddies();
    std::erase_if(names, [&](const std::string& known) { return lower(known) == lower(name); });
    saveBuddies(names);
}

void players::ignore(std::string_view name, int mode) {
    auto entry = findIgnored(name);
    if (entry == ignored().end()) entry = ignored().insert(entry, {lower(name), 0});
    entry->mode = mode & IGNORE_MODE::ALL;
    std::erase_if(ignored(), [](const IgnoreListEntry& known) { return !known.mode; });
    std::string lines;
    for (const auto& [known, bits] : ignored()) lines += known + ' ' + num(bits) + '\n';
    save(ignoreFile, lines);
}
int players::ignoredFor(std::string_view name) {
    const auto entry = findIgnored(name);
    return entry == ignored().end() ? 0 : entry->mode;
}

std::vector<IgnoreListEntry> get_ignore_list() { return ignored(); }
void add_ignore_list(std::string_view name, int mode) {
    journal::call("add_ignore_list", name, mode);
    players::ignore(name, players::ignoredFor(name) | mode);
}
void remove_ignore_list(std::string_view name, int mode) {
    journal::call("remove_ignore_list", name, mode);
    players::ignore(name, players::ignoredFor(name) & ~mode);
}

// Discord's friends: nobody asks, and nothing is told to anybody.
void set_discord_rpc(std::string_view state, std::string_view detail) {
    journal::call("set_discord_rpc", state, detail);
}
void discord_accept_join(std::string_view user) { journal::call("discord_accept_join", user); }
void discord_reject_join(std::string_view user) { journal::call("discord_reject_join", user); }
