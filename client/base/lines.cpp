#include "client/base/lines.h"
#include <algorithm>
#include <iterator>

namespace {
constexpr std::string_view digits = "0123456789";
}

std::vector<std::string_view> linesOf(std::string_view text) {
    std::vector<std::string_view> lines;
    while (!text.empty()) {
        const size_t end = std::min(text.find('\n'), text.size());
        lines.push_back(text.substr(0, end));
        if (lines.back().ends_with('\r')) lines.back().remove_suffix(1);
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return lines;
}

std::optional<int> digitsIn(std::string_view text) {
    std::string number;
    std::ranges::copy_if(text, std::back_inserter(number), [](char c) { return digits.find(c) != digits.npos; });
    return parseWhole(number);
}

std::string oneLine(std::string_view text) {
    std::string line = replaced(std::string(text), "\\n", "/n"); // which is shown as a line break
    std::ranges::replace_if(
        line, [](char c) { return c == '\n' || c == '\r'; }, ' ');
    return line;
}

std::vector<std::string_view> valuesOf(std::string_view text) {
    constexpr std::string_view blanks = " \t";
    std::vector<std::string_view> values;
    for (size_t from; (from = text.find_first_not_of(blanks)) != text.npos;) {
        text.remove_prefix(from);
        values.push_back(text.substr(0, text.find_first_of(blanks)));
        text.remove_prefix(values.back().size());
    }
    return values;
}

std::string_view LineReader::next() {
    const size_t end = rest.find('\t');
    if (end == rest.npos) {
        ok = false;
        return {};
    }
    const std::string_view value = rest.substr(0, end);
    rest.remove_prefix(end + 1);
    return value;
}
LineReader& LineReader::skip(int values) {
    while (values--) next();
    return *this;
}
LineReader& LineReader::operator>>(std::string& field) {
    field = next();
    return *this;
}
LineReader& LineReader::operator>>(bool& field) {
    field = next() == "1";
    return *this;
}
LineReader& LineReader::operator>>(double& field) {
    const auto number = parseNumber(next());
    ok = ok && number;
    field = number.value_or(0);
    return *this;
}
LineReader& LineReader::operator>>(int& field) {
    const auto number = parseWhole(next(), -2'000'000'000, 2'000'000'000);
    ok = ok && number;
    field = number.value_or(0);
    return *this;
}

WordLine::WordLine(std::string_view line) : word(line) {
    const size_t blank = line.find(' ');
    if (blank == line.npos) return;
    const size_t end = line.find_first_not_of(digits, blank + 1);
    if (end == line.npos || end == blank + 1 || line[end] != ';') return;
    word = line.substr(0, blank);
    number = wholeNumber(line.substr(blank + 1, end - blank - 1));
    value = line.substr(end + 1);
}

namespace {
// What follows the word of "ERROR 0;No such player", "ERROR;No such player" or a bare "ERROR". Another line is a text.
std::string_view textAfter(std::string_view word, std::string_view line) {
    if (const WordLine status(line); status.is(word)) return status.value;
    const std::string_view rest = line.substr(word.size());
    return rest.empty() ? rest : rest.starts_with(';') ? rest.substr(1) : line;
}
bool isRefusal(std::string_view line) { // a player may be called "ERROR", and begin a line of values
    constexpr std::string_view word = "ERROR";
    return line.starts_with(word) &&
           (line.size() == word.size() || line[word.size()] == ' ' || line[word.size()] == ';');
}
}

GatewayAnswer::GatewayAnswer(std::string_view reply) {
    for (std::string_view line : linesOf(reply)) {
        const bool isRefused = isRefusal(line);
        if (const WordLine status(line); status.is("GATEWAY")) {
            isDone = status.value.starts_with(" 0");
            line = trimmed(status.value);
            // A status is one digit, and its text may follow at once: "1Too few". A longer number belongs to the text.
            const bool hasCode = !line.empty() && isDigit(line[0]) && (line.size() == 1 || !isDigit(line[1]));
            if (hasCode) line = trimmed(line.substr(1));
        } else if (isRefused || line.starts_with("SUCCESS")) {
            if (!isDone) isDone = !isRefused;
            line = textAfter(isRefused ? "ERROR" : "SUCCESS", line);
        }
        std::string& part = isRefused && *isDone ? refused : text;
        part = inLines(part, line);
    }
}

std::optional<std::string> refusalIn(std::string_view reply) {
    if (GatewayAnswer(reply.substr(0, reply.find('\n'))).isDone != false) return {};
    return GatewayAnswer(reply).text;
}

bool isErrorPage(std::string_view text, bool isWritten) {
    text = trimmed(text);
    if (text.starts_with('<')) return text.starts_with("<!") || text.starts_with("<?") || text.find("</") != text.npos;
    if (text.starts_with("{\"")) return text.ends_with('}');
    if (isWritten) return false; // "500 QC for your hat"
    // "503 Service Unavailable"
    const bool isStatus = text.size() > 4 && (text[0] == '4' || text[0] == '5') && text.find_first_not_of(digits) == 3;
    return isStatus && text[3] == ' ' &&
           std::ranges::all_of(text.substr(4), [](char c) { return c == ' ' || c == '-' || isLatinLetter(c); });
}
