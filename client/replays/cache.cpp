#include "client/base/characters.h"
#include "client/base/files.h"
#include "client/base/lines.h"
#include "client/replays/internal.h"

// What is known of each replay, a line each that begins with its file. Tags are kept nowhere else.

namespace {

std::string_view fileIn(std::string_view line) { return line.substr(0, line.find('\t')); }

// `change` gives what takes a line's place; `added` comes after all of them. Gives the text for what has gone wrong.
template <class F>
std::optional<std::string_view> editCache(F change, const std::string& added = {}) {
    File file = Files::Open(ReplaysInternal::CacheFile);
    if (!file) return "REPLAYSERRORREADINGCACHE"_key;
    const std::string before = file.readText();
    std::string text;
    for (const std::string_view line : linesOf(before))
        if (const std::optional<std::string> next = change(std::string(line))) text += *next + "\n";
    if (!added.empty()) text += added + "\n";
    if (text == before) return {};
    file.reopen(FILES_MODE_WRITE);
    if (!file.write(text) || !file.close()) return "REPLAYSERRORUPDATINGTAGS"_key;
    return {};
}

// The file itself, or a folder that it lies in.
auto findPlace(const ReplaysInternal::Moves& places, std::string_view file) {
    auto found = places.find(file);
    for (size_t end = file.rfind('/'); found == places.end() && end != file.npos; end = file.rfind('/')) {
        file = file.substr(0, end);
        found = places.find(file);
    }
    return found;
}
}

std::string ReplayInfo::ToString() const {
    std::string line;
    for (const std::string& value : {filename, name, author, mod, table::implode(bouts, " "), tags, hiddentags,
                                     std::string(uploaded ? "1" : "0")}) {
        for (const char c : value) line += c == '\t' || c == '\n' || c == '\r' ? ' ' : c;
        line += '\t';
    }
    return line;
}

std::optional<ReplayInfo> ReplayInfo::FromString(std::string_view text) {
    const auto values = std::ranges::count(text, '\t');
    if (values < 7) return {};
    ReplayInfo replay;
    LineReader line(text);
    line >> replay.filename >> replay.name >> replay.author >> replay.mod;
    replay.bouts = explode(line.next(), " ");
    if (values == 9) replay.bouts = {table::implode(replay.bouts, " "), std::string(line.next())}; // by older versions
    replay.tags = lowerCase(line.next());
    replay.hiddentags = lowerCase(line.next());
    line >> replay.uploaded;
    return replay;
}

bool Replays::updateReplayCache(const ReplayInfo& replay, const ReplayInfo* newReplay) {
    const auto fail = [](const std::string& text) {
        MVMenu::showStatusMessage(text);
        return false;
    };
    if (newReplay && newReplay->name != replay.name)
        if (const auto problem = newReplay->UpdateFile())
            return fail(tr("REPLAYSERRORUPDATINGNAME") + ":\n" + *problem);
    std::string next = newReplay ? newReplay->ToString() : "";
    const auto change = [&](const std::string& line) -> std::optional<std::string> {
        const std::string_view file = fileIn(line);
        const bool isOld = file == replay.filename;
        if (!isOld && !(newReplay && file == newReplay->filename)) return line;
        if (!isOld || next.empty()) return {};
        return std::exchange(next, "");
    };
    const auto problem = editCache(change, next);
    return !problem || fail(tr(*problem));
}

void ReplaysInternal::followInCache(const Moves& moves) {
    Moves taken; // by what was moved there
    for (const auto& move : moves) taken[move.second];
    if (!Files::Exists(CacheFile)) return;
    const auto problem = editCache([&](const std::string& line) -> std::optional<std::string> {
        const auto move = findPlace(moves, fileIn(line));
        if (move == moves.end())
            return findPlace(taken, fileIn(line)) == taken.end() ? std::optional(line) : std::nullopt;
        return move->second.empty() ? std::nullopt : std::optional(move->second + line.substr(move->first.size()));
    });
    if (problem) MVMenu::showStatusMessage(tr(*problem));
}
