#include "client/base/files.h"
#include "client/base/guard.h"
#include "client/base/lines.h"
#include "client/base/outside.h"
#include "client/data/player.h"
#include "client/replays/internal.h"

// What the lines of a replay's file say about it. All others are the engine's, and stay as they are.

namespace {

std::string bareName(std::string_view player) { return PlayerInfo::Get(player).username; } // without the clan's tag

// The rules hold the mod's file as one word, with "%20" for its blanks.
std::string modIn(std::string_view rules) {
    constexpr std::string_view ending = ".mvm";
    for (std::string_view word : valuesOf(rules)) {
        const size_t end = word.rfind(ending);
        if (end == word.npos) continue;
        word = word.substr(0, end + ending.size());
        return replaced(std::string(word.substr(word.rfind('/') + 1)), "%20", " ");
    }
    return "classic";
}

// The joints that a fighter lost: his neck is 0, and six joints or more begin like " 1 2 4 5 6 14". A fighter adds one
// tag at most.
std::string_view tagOf(std::string_view torn, bool isDecap) {
    if (torn.starts_with(" 0") && !isDecap) return "decap";
    if (torn.size() < 12) return "";
    for (size_t i = 0; i < 12; ++i)
        if (i % 2 ? torn[i] < '0' || torn[i] > '9' : torn[i] != ' ') return "";
    return "madman";
}

// A fight that the engine has saved by itself is named by its file: "alpha_vs_beta-3_1" is "alpha vs beta (3 - 1)".
std::string nameOfAutosave(const std::string& path) {
    std::string text, name;
    for (const char c : ReplaysInternal::baseNameOf(path))
        if (c != '_' && c != ' ')
            text += c;
        else if (!text.ends_with(' '))
            text += ' ';
    const auto numberAt = [&](size_t from) {
        return from < text.size() ? text.substr(from, text.find_first_not_of("0123456789", from) - from) : "";
    };
    for (size_t i = 0; i < text.size(); ++i) {
        const std::string first = text[i] == '-' ? numberAt(i + 1) : "";
        const size_t between = i + 1 + first.size();
        const std::string second = first.empty() || text[between] != ' ' ? "" : numberAt(between + 1);
        if (second.empty()) {
            name += text[i];
            continue;
        }
        name += " (" + first + " - " + second + ")";
        i = between + second.size();
    }
    return name;
}

void readLine(ReplayInfo& replay, const WordLine& line) {
    const std::string_view value = trimmed(line.value);
    if (line.is("FIGHTNAME", 0)) {
        replay.name = value;
    } else if (line.is("BOUT")) {
        replay.bouts.push_back(bareName(value));
    } else if (line.is("AUTHOR", 0)) {
        if (!value.empty()) replay.author = bareName(value);
    } else if (line.is("NEWGAME")) {
        replay.mod = modIn(value);
    } else if (line.is("CRUSH")) {
        const std::string_view tag = tagOf(line.value, replay.hiddentags.find("decap") != std::string::npos);
        if (tag.empty() || replay.hiddentags.find(tag) != std::string::npos) return;
        replay.hiddentags += (replay.hiddentags.empty() ? "" : " ") + std::string(tag);
    } else if (line.is("FIGHT")) { // of old replays: the name as one word, then the players
        const auto words = valuesOf(value);
        if (!words.empty()) replay.name = words[0];
        for (size_t i = 1; i < words.size(); ++i) replay.bouts.push_back(bareName(words[i]));
    }
}

// An old replay's line has room for one word: the name in full stands in a line after it.
std::string renamed(const std::vector<std::string>& lines, const std::string& name) {
    std::string text;
    size_t afterOldLine = 0; // where the full name is missing
    for (const std::string& old : lines) {
        const WordLine line(old);
        const std::string head = old.substr(0, old.size() - line.value.size()) + " ";
        if (line.is("FIGHTNAME")) {
            text += head + name + "\n";
            if (line.number == 0) afterOldLine = 0;
        } else if (line.is("FIGHT")) {
            const std::string_view value = trimmed(line.value),
                                   players = value.substr(std::min(value.find(' '), value.size()));
            text += head + replaced(name, " ", "_") + std::string(players) + "\n";
            afterOldLine = text.size();
        } else
            text += old + "\n";
    }
    if (afterOldLine) text.insert(afterOldLine, "FIGHTNAME 0; " + name + "\n");
    return text;
}
}

bool ReplayInfo::readHeader() {
    File file = Files::Open("../" + filename);
    const std::string text = file.readText();
    guarded([&] {
        for (const std::string_view line : linesOf(text)) readLine(*this, WordLine(line));
    });
    if (name == "vs") name = nameOfAutosave(filename);
    return bool(file);
}
ReplayInfo ReplayInfo::FromReplay(const std::string& path) {
    ReplayInfo replay(path);
    replay.readHeader();
    return replay;
}

std::optional<std::string> ReplayInfo::UpdateFile() const {
    File file = Files::Open("../" + filename);
    if (!file) return tr("REPLAYSERRORREADINGFILE");
    const std::string text = renamed(file.readAll(), commandText(name));
    file.reopen(FILES_MODE_WRITE);
    if (!file.write(text) || !file.close()) return tr("REPLAYSERRORUPDATINGFILE");
    return {};
}

bool ReplaysInternal::nameSavedReplay(const std::string& path, const std::string& name) {
    File file = Files::Open("../" + path);
    if (!file) return false;
    std::string text;
    for (const std::string& line : file.readAll())
        text += (WordLine(line).is("FIGHTNAME") ? "FIGHTNAME 0; " + name : line) + "\n";
    file.reopen(FILES_MODE_WRITE);
    return file.write(text) && file.close();
}
