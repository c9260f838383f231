#include "standin/journeys/words.h"
#include "client/base/characters.h"
#include "client/base/text.h"
#include <algorithm>

namespace {

// With the texts that stand for its keys.
std::string filled(std::string_view word) {
    std::string pattern;
    for (size_t i = 0; i < word.size(); ++i) {
        if (word[i] != '{') {
            pattern += word[i];
            if (word[i] == '\\') pattern += word[++i];
            continue;
        }
        const size_t end = word.find('}', i);
        const bool inCapitals = word[i + 1] == '^';
        const std::string text = language_text(word.substr(i + 1 + inCapitals, end - i - 1 - inCapitals));
        pattern += escaped(inCapitals ? upperCase(text) : text);
        i = end;
    }
    return pattern;
}
}

const Word& Words::next() {
    if (words.empty()) throw JourneyError("something is missing at its end");
    const Word& word = words.front();
    words = words.subspan(1);
    return word;
}
void Words::end() const {
    if (!words.empty()) throw JourneyError("it takes no \"" + plain(words.front().text) + "\" there");
}

bool Words::take(std::string_view keyword) {
    if (words.empty() || !words.front().is(keyword)) return false;
    words = words.subspan(1);
    return true;
}
bool Words::isNumber() const { return !words.empty() && !words.front().quoted && parseNumber(words.front().text); }

std::string Words::pattern() { return filled(next().text); }
std::string Words::text() { return plain(pattern()); }
double Words::number() {
    const std::string word = text();
    const auto number = parseNumber(word);
    if (!number) throw JourneyError("\"" + word + "\" is no number");
    return *number;
}

std::optional<Words::Field> Words::field(std::span<const std::string_view> names) {
    if (words.empty() || words.front().equals == std::string::npos) return {};
    const std::string_view word = words.front().text;
    const std::string_view name = word.substr(0, words.front().equals);
    if (!names.empty() && std::ranges::find(names, name) == names.end()) return {};
    words = words.subspan(1);
    return Field{std::string(name), filled(word.substr(name.size() + 1))};
}
