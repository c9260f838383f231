#include "client/base/characters.h"
#include "client/base/helpers.h"
#include "client/community/internal.h"
#include "engine/console.h"
#include "engine/options.h"
#include "engine/platform.h"
#include <array>
#include <stdexcept>
#include <unordered_map>

// A word is found by its letters in order, each once or more often and in any form that looks like it. All places in a
// word where a match may stand are followed at once, a bit for each: no line takes longer than another of its length.

namespace {

// The first letter stands for all of them.
constexpr std::string_view lookAlikes[] = {"e3её", "a4ãа", "t7т", "g6", "o0о", "s5",
                                           "z2",   "ckск", "pр",  "rг", "kк",  "yу"};
constexpr std::array<std::string_view, 7> grawlix{"!", "@", "#", "$", "^", "&", "*"};

// What players call each other in three languages. No word of another meaning holds one of the first, whichever
// language it is of; the second would be found in many. "dick" and "ass" are everyday German. Letters that look like
// Latin ones are written so, as they are looked for; a capital is that letter alone, for "kunt" is everyday Dutch.
constexpr std::string_view BannedWords[] = {
    "fuck",     "bitch",     "whore",    "asshole", "arsehole", "faggot",  "dickhead", "cocksuck", "retarded",
    "bullshit", "shithead",  "dumbass",  "niggas",  "cunts",    "нaхyй",   "нa хyй",   "пизд",     "бляд",
    "пидop",    "мyдak",     "дoлбoeб",  "caralho", "buceta",   "foda-se", "fodase",   "fodid",    "cuzao",
    "punheta",  "seu viado", "viadinho", "xoxota",  "babaca",   "vtnc"};
constexpr std::string_view BannedWholeWords[] = {"shit",  "Cunt",    "nigger", "niggers", "nigga", "slut",
                                                 "pussy", "bastard", "wanker", "puta",    "merda"};
std::vector<std::string> BannedWordsCustom, BannedWholeWordsCustom;

// ---- Patterns

using Places = std::uint64_t;
constexpr size_t longestWord = 62; // and a place on either side for the letters around it

// Characters that some word asks for have a number of their own, all others are one of these.
constexpr size_t OTHER = 0, OTHER_LETTER = 1, NUMBERED = 2;
std::unordered_map<char32_t, size_t> numbers;

struct Pattern {
    bool isWhole = false;
    bool inAnyCase = false;
    bool isNumber = false;           // or it masks none, whatever its digits look like
    Places first = 0, last = 0;      // where a match begins, and ends
    std::vector<Places> places = {}; // of each character, by its number
};
std::vector<Pattern> patterns;

std::string_view formsOf(std::string_view letter) {
    for (const std::string_view forms : lookAlikes)
        if (forms.starts_with(letter)) return forms;
    return letter;
}
bool isDigit(std::string_view character) { return character[0] >= '0' && character[0] <= '9'; }
bool isBroken(std::string_view character) { return character.size() == 1 && (character[0] & 0x80); }

// A script's own whole word is found as it was written, ours in any case.
void compile(std::string_view word, bool isWhole, bool isOurs) {
    const auto letters = splitCharacters(word);
    if (letters.empty() || letters.size() > longestWord || std::ranges::any_of(letters, isBroken)) return;
    Pattern pattern{isWhole, isOurs || !isWhole, std::ranges::all_of(letters, isDigit)};
    Places place = 2;
    for (const std::string_view letter : letters) {
        for (const std::string_view form : splitCharacters(formsOf(letter))) {
            const char32_t character = codePoint(isOurs ? lowerCase(form) : form);
            const size_t number = numbers.try_emplace(character, NUMBERED + numbers.size()).first->second;
            if (pattern.places.size() <= number) pattern.places.resize(number + 1);
            pattern.places[number] |= place;
        }
        place <<= 1;
    }
    pattern.first = 2;
    pattern.last = place >> 1;
    if (!isWhole) {
        pattern.first |= 1;
        pattern.last |= place;
    }
    patterns.push_back(std::move(pattern));
}

// The rest of a word around a part of it is made of letters, which have all got their numbers by now.
void addSurroundings(Pattern& pattern) {
    pattern.places.resize(NUMBERED + numbers.size());
    if (pattern.isWhole) return;
    const Places around = 1 | (pattern.last & ~(pattern.last >> 1));
    pattern.places[OTHER_LETTER] |= around;
    for (const auto& [character, number] : numbers)
        if (isLetter(characterOf(character))) pattern.places[number] |= around;
}

// ---- Lines

struct Character {
    std::string_view text;
    size_t number = OTHER, inLowerCase = OTHER;
    bool isOfWord = false;
};
struct Line {
    std::string lowered;
    std::vector<Character> characters = {};
    size_t start = 0; // behind the name tag
};

size_t numberOf(std::string_view character) {
    if (isBroken(character)) return OTHER;
    const auto found = numbers.find(codePoint(character));
    return found != numbers.end() ? found->second : isLetter(character) ? OTHER_LETTER : OTHER;
}
bool isOfWord(std::string_view character) { return isLetter(character) || character == "_" || isDigit(character); }

// The first "<" that is closed again, whatever stands in it.
size_t endOfTag(const std::vector<std::string_view>& line) {
    std::vector<size_t> open;
    size_t first = line.size(), end = 0;
    for (size_t i = 0; i < line.size(); ++i) {
        if (line[i] == "<") open.push_back(i);
        if (line[i] != ">" || open.empty()) continue;
        if (open.back() < first) {
            first = open.back();
            end = i + 1;
        }
        open.pop_back();
    }
    return end;
}

Line read(std::string_view text) {
    Line line{lowerCase(text)};
    const auto characters = splitCharacters(text), lowered = splitCharacters(line.lowered);
    line.start = endOfTag(characters);
    for (size_t i = 0; i < characters.size(); ++i)
        line.characters.push_back(
            {characters[i], numberOf(characters[i]), numberOf(lowered[i]), isOfWord(characters[i])});
    return line;
}

// ---- Matches

struct Span {
    size_t begin, end;
};

// The first one from a place on, and as much of it as there is.
std::optional<Span> find(const Pattern& pattern, const std::vector<Character>& line, size_t from) {
    const auto at = [&](size_t i) { return pattern.places[pattern.inAnyCase ? line[i].inLowerCase : line[i].number]; };
    const auto mayBegin = [&](size_t i) { return !pattern.isWhole || i == 0 || !line[i - 1].isOfWord; };
    const auto mayEnd = [&](size_t i) { return !pattern.isWhole || i + 1 == line.size() || !line[i + 1].isOfWord; };

    Places now = 0;
    size_t end = from;
    for (;; ++end) {
        if (end == line.size()) return {};
        now = (now | now << 1 | (mayBegin(end) ? pattern.first : 0)) & at(end);
        if ((now & pattern.last) && mayEnd(end)) break;
    }
    Span span{end, end};
    now = pattern.last & at(end);
    for (size_t i = end; now; now = (now | now >> 1) & at(i)) {
        if ((now & pattern.first) && mayBegin(i)) span.begin = i;
        if (i-- == from) break;
    }
    now = pattern.first & at(span.begin);
    for (size_t i = span.begin; now; now = (now | now << 1) & at(i)) {
        if ((now & pattern.last) && mayEnd(i)) span.end = i;
        if (++i == line.size()) break;
    }
    ++span.end;
    return span;
}

// "455" is no word.
std::optional<Span> findWord(const Pattern& pattern, const std::vector<Character>& line, size_t from) {
    auto found = find(pattern, line, from);
    const auto isNumber = [&] {
        return std::all_of(line.begin() + std::ptrdiff_t(found->begin), line.begin() + std::ptrdiff_t(found->end),
                           [](const Character& character) { return isDigit(character.text); });
    };
    while (found && !pattern.isNumber && isNumber()) found = find(pattern, line, found->end);
    return found;
}

// ---- The chat

enum Censored { WORDS = 1, GAME_MESSAGES = 2 }; // bits of the option "chatcensor"

// Whether the line isn't to be shown as it came.
bool CheckLine(std::string_view line, int msgType, int tabId) {
    const int censored = int(get_option("chatcensor"));
    if (msgType == MSGTYPE::INGAME) return censored & GAME_MESSAGES;
    if (msgType < MSGTYPE::USER || !(censored & WORDS)) return false;
    const ChatIgnore::Filtered filtered = ChatIgnore::FilterInput(line);
    if (!filtered.isChanged) return false;
    if (msgType == MSGTYPE::PLAYER) echo("^02" + tr("CHATCENSOREDMESSAGE"), tabId, true);
    echo(filtered.line, tabId, true);
    return true;
}
}

bool ChatIgnore::BanWord(std::string_view word, int ignoreMode) {
    if (word.empty()) throw std::invalid_argument("Invalid word specified");
    if (ignoreMode != ModeWholeWord && ignoreMode != ModeAnyPart)
        throw std::invalid_argument("Invalid ignore mode specified");
    auto& words = ignoreMode == ModeWholeWord ? BannedWholeWordsCustom : BannedWordsCustom;
    if (!in_array(word, words)) words.emplace_back(word);
    return true;
}

void ChatIgnore::PopulateLists() {
    numbers.clear();
    patterns.clear();
    for (const std::string_view word : BannedWords) compile(word, false, true);
    for (const std::string& word : BannedWordsCustom) compile(word, false, false);
    for (const std::string_view word : BannedWholeWords) compile(word, true, true);
    for (const std::string& word : BannedWholeWordsCustom) compile(word, true, false);
    for (Pattern& pattern : patterns) addSurroundings(pattern);
}

ChatIgnore::Filtered ChatIgnore::FilterInput(std::string_view text) {
    Line line = read(text);
    std::vector<Character>& characters = line.characters;
    std::vector<std::string_view> mask;
    for (const Pattern& pattern : patterns)
        for (auto found = findWord(pattern, characters, line.start); found;) {
            if (mask.empty()) mask = table::shuffle(std::vector(grawlix.begin(), grawlix.end()));
            const size_t shown = std::min(found->end - found->begin, mask.size()), end = found->begin + shown;
            for (size_t i = 0; i < shown; ++i)
                characters[found->begin + i] = {mask[i], numberOf(mask[i]), numberOf(mask[i])};
            characters.erase(characters.begin() + std::ptrdiff_t(end), characters.begin() + std::ptrdiff_t(found->end));
            if (shown > 1 && characters[end - 1].text == "^") // before digits it would be a colour
                std::swap(characters[end - 2], characters[end - 1]);
            found = findWord(pattern, characters, end);
        }
    if (mask.empty()) return {std::string(text)};
    Filtered filtered{.isChanged = true};
    for (const Character& character : characters) filtered.line += character.text;
    return filtered;
}

void ChatIgnore::load() {
    PopulateLists();
    if (is_mobile()) return; // where the touch HUD's chat filters what it shows
    add_hook("console", HookName,
             [](std::string_view line, int msgType, int tabId) -> int { return CheckLine(line, msgType, tabId); });
}
