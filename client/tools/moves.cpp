#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/tools/internal.h"
#include "engine/game.h"

// The file of stored moves.

namespace {

using namespace MoveMemoryInternal;

std::string_view without(std::string_view word, std::string_view line) {
    return line.starts_with(word) ? line.substr(word.size()) : line;
}
std::string modOf(std::string_view file) {
    return std::string(file.substr(0, file.ends_with(".mvm") ? file.size() - 4 : file.npos));
}

// "TURN 2; 4 1 20 0 ": pairs of what and how.
void readTurn(MemoryMove& move, std::string_view line) {
    line = without("TURN ", line);
    const size_t end = line.find(';');
    const std::string_view number = line.substr(0, end);
    if (end == line.npos || number.empty() || number.find_first_not_of("0123456789") != number.npos) return;
    const auto turn = parseWhole(number);
    if (!turn) return;
    MemoryMove::Turn& entries = move.movements[*turn] = {};
    const auto values = valuesOf(line.substr(end + 1));
    for (size_t i = 0; i + 1 < values.size(); i += 2) {
        const auto what = parseWhole(values[i]), how = parseWhole(values[i + 1]);
        if (!what || !how) return;
        entries[*what] = *how;
    }
}

std::string textOf(const MemoryMove& move) {
    std::string text = "\nNAME " + oneLine(move.name) + "\n";
    if (!move.desc.empty()) text += "DESC " + oneLine(move.desc) + "\n";
    if (!move.mod.empty()) text += "MOD " + oneLine(move.mod) + "\n";
    for (const auto& [turn, entries] : move.movements) {
        text += "TURN " + num(turn) + "; ";
        for (const auto& [what, how] : entries) text += num(what) + " " + num(how) + " ";
        text += "\n";
    }
    return text;
}

// Without a file one is begun, with what an older game may have left.
std::optional<std::string> readFile() {
    auto text = Tools::readWhole(file);
    if (!text || Files::Exists(file)) return text;
    text = Tools::readWhole(legacyFile);
    if (!text || !Tools::replaceWhole(file, *text)) return {};
    return text;
}
}

std::vector<MemoryMove> MoveMemoryInternal::read(std::string_view text) {
    std::vector<MemoryMove> moves;
    for (const std::string_view line : linesOf(text)) {
        if (line.starts_with("NAME"))
            moves.push_back({.id = int(moves.size()) + 1, .name = std::string(without("NAME ", line))});
        else if (moves.empty())
            continue;
        else if (line.starts_with("DESC"))
            moves.back().desc = without("DESC ", line);
        else if (line.starts_with("MOD"))
            moves.back().mod = modOf(without("MOD ", line));
        else if (line.starts_with("TURN"))
            readTurn(moves.back(), line);
    }
    std::erase_if(moves, [](const MemoryMove& move) { return move.movements.empty(); });
    return moves;
}
std::string MoveMemoryInternal::modName() { return modOf(get_game_rules().mod); }

bool MemoryMove::writeToFile() const { return !name.empty() && Tools::append(file, textOf(*this)); }

bool MoveMemory::getOpeners() {
    const auto text = readFile();
    Storage = read(text.value_or(""));
    StoragePopulated = text.has_value();
    if (!text) MVMenu::showStatusMessage(tr("MOVEMEMORYLOADERROR"));
    return StoragePopulated;
}

bool MoveMemory::isMoveStored(const MemoryMove& move) {
    if (!StoragePopulated && !getOpeners()) return false;
    return std::ranges::any_of(Storage, [&](const MemoryMove& stored) {
        return stored.name == move.name && stored.mod == move.mod && stored.turns() == move.turns();
    });
}

bool MoveMemory::deleteMove(MemoryMove move) {
    const auto isIt = [&](const MemoryMove& stored) { // whose place in the file may be another one by now
        return std::tie(stored.name, stored.desc, stored.mod, stored.movements) ==
               std::tie(move.name, move.desc, move.mod, move.movements);
    };
    const auto now = Tools::readWhole(file); // it may hold more than was read
    if (now) Storage = read(*now);
    if (const auto found = std::ranges::find_if(Storage, isIt); found != Storage.end()) Storage.erase(found);
    std::string text;
    for (const MemoryMove& stored : Storage)
        if (!stored.name.empty()) text += textOf(stored);
    if (now && Tools::replaceWhole(file, text)) return true;
    MVMenu::showStatusMessage(tr("MOVEMEMORYERRORUPDATINGDATA"));
    return false;
}

std::vector<MemoryMove> MoveMemory::getSuggestedMoves() {
    const std::string mod = modName();
    std::vector<MemoryMove> moves;
    std::ranges::copy_if(Storage, std::back_inserter(moves),
                         [&](const MemoryMove& move) { return !move.mod.empty() && mod.find(move.mod) != mod.npos; });
    return moves;
}
