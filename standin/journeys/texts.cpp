#include "client/base/characters.h"
#include "client/base/helpers.h"
#include "engine/text.h"
#include "standin/journeys/screen.h"
#include "standin/journeys/script.h"
#include <algorithm>
#include <numeric>
#include <utility>

namespace screen {
namespace {

bool hasCode(std::string_view text) { return stripColors(text).size() < text.size(); }

// What counts only where the journey writes it: colour codes, and the cursor in a text that is being typed.
struct Counted {
    bool codes = false, cursor = false;
};

// Adds what of a text counts: no blanks, no line ends, no separators of paragraphs, everything in lower case.
void appendLetters(std::string& letters, std::string_view text, Counted counted) {
    constexpr std::string_view separator = "\uE000";
    const size_t begin = letters.size();
    bool isPlain = true;
    while (!text.empty()) {
        if (const auto code = colorCodeAt(text); !counted.codes && !code.empty()) {
            text.remove_prefix(code.size());
            continue;
        }
        if (text.starts_with(separator)) {
            text.remove_prefix(separator.size());
            continue;
        }
        const char c = text[0];
        text.remove_prefix(1);
        if (c == ' ' || (c >= '\t' && c <= '\r') || (c == '|' && !counted.cursor)) continue;
        letters += c >= 'A' && c <= 'Z' ? char(c + 'a' - 'A') : c;
        isPlain &= static_cast<unsigned char>(c) < 128;
    }
    if (!isPlain) letters.replace(begin, letters.npos, lowerCase(std::string_view(letters).substr(begin)));
}

// The same of a text that is read from the right and written as it is seen: each line from its end. So the words of a
// paragraph follow each other whatever lines it is broken into.
void appendFromTheRight(std::string& letters, std::string_view text, Counted counted) {
    while (!text.empty()) {
        const std::string_view line = text.substr(0, text.find('\n'));
        text.remove_prefix(std::min(line.size() + 1, text.size()));
        std::string seen;
        appendLetters(seen, line, counted);
        const auto characters = splitCharacters(seen);
        for (auto c = characters.rbegin(); c != characters.rend(); ++c) letters += *c;
    }
}

// The texts of a frame that a player sees, one after another: without shadows and repeats.
struct Stream {
    struct Text {
        size_t begin; // in the letters
        Seen seen;
        const Drawn* call;
    };
    std::vector<Text> texts;
    std::string letters;

    explicit Stream(Counted counted, bool fromTheRight = false) {
        for (const Drawn& call : journal::drawn)
            if (const auto seen = textOf(call))
                add(call, *seen, counted, fromTheRight ? appendFromTheRight : appendLetters);
    }

    void add(const Drawn& call, const Seen& seen, Counted counted, decltype(appendLetters) append) {
        const size_t begin = letters.size();
        append(letters, journal::drawn.text(call, 0), counted);
        if (letters.size() == begin) return;
        const std::string_view all = letters, text = all.substr(begin);
        const bool isAgain = !texts.empty() && all.substr(texts.back().begin, begin - texts.back().begin) == text &&
                             isSamePlace(texts.back().seen.box, seen.box);
        if (!isAgain) {
            texts.push_back({begin, seen, &call});
            return;
        }
        letters.resize(begin);
        const Seen& before = texts.back().seen;
        const bool wasShadow = before.font != seen.font || before.box.x != seen.box.x || before.box.y != seen.box.y;
        if (wasShadow) texts.back() = {texts.back().begin, seen, &call};
    }

    size_t beginOf(size_t text) const { return text < texts.size() ? texts[text].begin : letters.size(); }
    std::string_view between(size_t from, size_t to) const {
        return std::string_view(letters).substr(texts[from].begin, beginOf(to) - texts[from].begin);
    }
};

// A text as a journey writes it: what stands between its stars.
struct Wanted {
    std::vector<std::string> pieces;
    Counted counted;

    explicit Wanted(std::string_view pattern) {
        std::vector<std::string> written{""};
        for (size_t i = 0; i < pattern.size(); ++i) {
            if (pattern[i] == '*') {
                written.emplace_back();
                continue;
            }
            if (pattern[i] == '\\' && i + 1 < pattern.size()) ++i;
            written.back() += pattern[i];
        }
        counted = {std::ranges::any_of(written, hasCode), pattern.find('|') != pattern.npos};
        pieces.assign(written.size(), "");
        for (size_t i = 0; i < written.size(); ++i) appendLetters(pieces[i], written[i], counted);
    }
    std::string letters() const { return std::accumulate(pieces.begin(), pieces.end(), std::string()); }
};

// The text before which the first match ends that begins with a given one; 0 if there is none. The wanted text begins
// there, as far as its first star.
size_t endOfMatch(const Stream& stream, const Wanted& wanted, size_t from) {
    const std::string_view letters = stream.letters;
    size_t at = stream.texts[from].begin + wanted.pieces[0].size();
    for (size_t i = 1; i + 1 < wanted.pieces.size(); ++i) {
        at = letters.find(wanted.pieces[i], at);
        if (at == letters.npos) return 0;
        at += wanted.pieces[i].size();
    }
    const bool hasStar = wanted.pieces.size() > 1;
    if (hasStar) at += wanted.pieces.back().size();
    for (size_t to = from + 1; to <= stream.texts.size(); ++to) {
        const size_t end = stream.beginOf(to);
        if (end < at) continue;
        if (!hasStar) return end == at ? to : 0;
        if (letters.substr(0, end).ends_with(wanted.pieces.back())) return to;
    }
    return 0;
}

struct Match {
    size_t from, to;
};
std::vector<Match> numbersBetween(const Stream& stream, const journal::Pattern& range) {
    std::vector<Match> found;
    for (size_t i = 0; i < stream.texts.size(); ++i)
        if (range.fits(stream.between(i, i + 1))) found.push_back({i, i + 1});
    return found;
}
std::vector<Match> matches(const Stream& stream, const Wanted& wanted) {
    std::vector<Match> found;
    const bool hasStar = wanted.pieces.size() > 1;
    for (size_t from = 0; from < stream.texts.size(); ++from) {
        if (!std::string_view(stream.letters).substr(stream.beginOf(from)).starts_with(wanted.pieces[0])) continue;
        if (const size_t to = endOfMatch(stream, wanted, from))
            found.push_back({from, to});
        else if (hasStar)
            break; // what begins later has less to choose from
    }
    size_t least = stream.texts.size() + 1; // of several that end alike, a star means the shortest
    for (size_t i = found.size(); i-- > 0;) {
        if (found[i].to < least)
            least = found[i].to;
        else if (hasStar)
            found.erase(found.begin() + long(i));
    }
    return found;
}

// Those of a text that is read from the right, as the game shows it or as it is written.
std::vector<Match> matchesFromTheRight(Stream& stream, Wanted& wanted, std::string_view pattern) {
    const std::string text = plain(pattern), turned = localize_rtl(text);
    if (turned == text || wanted.pieces.size() > 1) return {};
    stream = Stream(wanted.counted, true);
    for (const std::string& way : {text, turned}) {
        wanted.pieces[0].clear();
        appendFromTheRight(wanted.pieces[0], way, wanted.counted);
        if (const auto found = matches(stream, wanted); !found.empty()) return found;
    }
    return {};
}

// Texts side by side may read as what stands elsewhere in one piece: the buttons 1 and 2 aren't the button 12.
void leaveOutNeighbours(const Stream& stream, std::vector<Match>& found) {
    const auto isOne = [](const Match& match) { return match.to == match.from + 1; };
    const auto isRow = [&](const Match& match) {
        return !isOne(match) &&
               screen::isSameRow(stream.texts[match.from].seen.box, stream.texts[match.to - 1].seen.box);
    };
    if (std::ranges::any_of(found, isOne)) std::erase_if(found, isRow);
}

Seen whole(const Stream& stream, const Match& match) {
    Seen seen = stream.texts[match.from].seen;
    for (size_t i = match.from + 1; i < match.to; ++i) seen.box = around(seen.box, stream.texts[i].seen.box);
    return seen;
}

size_t editDistance(std::string_view a, std::string_view b) {
    std::vector<size_t> row(b.size() + 1);
    std::iota(row.begin(), row.end(), 0);
    for (size_t i = 0; i < a.size(); ++i) {
        size_t diagonal = std::exchange(row[0], i + 1);
        for (size_t j = 0; j < b.size(); ++j) {
            const size_t replaced = diagonal + (a[i] != b[j]);
            diagonal = row[j + 1];
            row[j + 1] = std::min({replaced, diagonal + 1, row[j] + 1});
        }
    }
    return row.back();
}
}

std::vector<Seen> texts(std::string_view pattern) {
    Wanted wanted(pattern);
    const journal::Pattern number(pattern);
    Stream stream(wanted.counted);
    std::vector<Seen> found;
    std::vector<std::string_view> letters;
    std::vector<Match> all = number.isRange() ? numbersBetween(stream, number) : matches(stream, wanted);
    if (all.empty()) all = matchesFromTheRight(stream, wanted, pattern);
    if (wanted.pieces.size() == 1) leaveOutNeighbours(stream, all);
    for (const Match& match : all) {
        const Seen seen = whole(stream, match);
        const std::string_view text = stream.between(match.from, match.to);
        size_t same = 0; // the same text may be drawn again over others
        while (same < found.size() && !(letters[same] == text && isSamePlace(found[same].box, seen.box))) ++same;
        if (same < found.size()) continue;
        found.push_back(seen);
        letters.push_back(text);
    }
    return found;
}

std::string nearestText(std::string_view pattern) {
    const Wanted wanted(pattern);
    const Stream stream(wanted.counted);
    const std::string letters = wanted.letters();
    size_t least = letters.size(); // what has less in common isn't near
    Match nearest{0, 0};
    for (size_t from = 0, to = 0; from < stream.texts.size(); ++from) {
        to = std::max(to, from + 1);
        while (to < stream.texts.size() && stream.beginOf(to) - stream.beginOf(from) < letters.size()) ++to;
        for (const size_t end : {from + 1, to}) {
            const size_t distance = editDistance(letters, stream.between(from, end));
            if (distance < least) least = distance, nearest = {from, end};
        }
    }
    std::string text;
    for (size_t i = nearest.from; i < nearest.to; ++i) text += journal::drawn.text(*stream.texts[i].call, 0);
    return text;
}
}
