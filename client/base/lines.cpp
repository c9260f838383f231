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

GatewayAnswer::GatewayAnswer(std::string_view reply) {
    for (std::string_view line : linesOf(reply)) {
        const WordLine status(line);
        if (status.is("GATEWAY")) {
            isDone = status.value.starts_with(" 0");
            line = status.value.substr(std::min(status.value.size(), std::string_view(" 0").size()));
            if (line.starts_with(' ')) line.remove_prefix(1);
        } else if (line.starts_with("SUCCESS") || line.starts_with("ERROR")) {
            if (!isDone) isDone = line.starts_with("SUCCESS");
            if (status.word != line) line = status.value;
        }
        if (!line.empty()) text.append(text.empty() ? "" : "\n").append(line);
    }
}

std::optional<std::string> refusalIn(std::string_view reply) {
    constexpr std::string_view bare = "ERROR;";
    const WordLine answer(reply);
    if (!answer.is("ERROR") && !reply.starts_with(bare)) return {};
    const std::string_view text = answer.is("ERROR") ? answer.value : reply.substr(bare.size());
    return std::string(text.substr(0, text.find_last_not_of("\r\n") + 1));
}

bool isErrorPage(std::string_view text) {
    const size_t start = text.find_first_not_of(" \t\r\n");
    if (start == text.npos || text[start] != '<' || start + 1 == text.size()) return false;
    const char next = text[start + 1];
    return next == '!' || next == '?' || isLatinLetter(next);
}
