#include "client/base/characters.h"
#include "client/base/lines.h"
#include "client/replays/internal.h"

namespace {

// The list for what has a word there; none for a replay without it.
ReplayList* listFor(const ReplayInfo& replay, std::string_view word, ReplaySearchResults& results) {
    const auto has = [word](const std::string& text) { return lowerCase(text).find(word) != std::string::npos; };
    if (has(replay.name)) return &results.name;
    if (has(replay.filename)) return &results.filename;
    if (has(replay.author)) return &results.author;
    if (has(replay.mod)) return &results.mod;
    if (has(replay.tags)) return &results.tags;
    if (has(replay.hiddentags)) return &results.hiddentags;
    return std::ranges::any_of(replay.bouts, has) ? &results.bouts : nullptr;
}

void search(const ReplayDirectory& folder, const std::vector<std::string_view>& words, ReplaySearchResults& results) {
    for (const ReplayDirectoryRef& below : folder.folders) search(*below, words, results);
    for (const ReplayRef& replay : folder.replays) {
        ReplayList* list = nullptr; // by the first word; the others may stand anywhere
        const auto has = [&](std::string_view word) {
            ReplayList* const found = listFor(*replay, word, results);
            if (!list) list = found;
            return found != nullptr;
        };
        if (std::ranges::all_of(words, has)) list->push_back(replay);
    }
}
}

ReplaySearchResults Replays::findReplays(std::string_view text, const ReplayDirectory& folder) {
    ReplaySearchResults results;
    const std::string wanted = lowerCase(text);
    const std::vector<std::string_view> words = valuesOf(wanted);
    if (!words.empty()) search(folder, words, results);
    return results;
}
