#include "client/base/text.h"
#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>

std::string num(double value) {
    char text[32];
    std::snprintf(text, sizeof text, "%.14g", value == 0 ? 0. : value); // no "-0"
    return text;
}

std::optional<double> parseNumber(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n\v\f";
    const auto first = text.find_first_not_of(blanks);
    if (first == text.npos) return {};
    text = text.substr(first, text.find_last_not_of(blanks) - first + 1);
    if (text.starts_with('+')) text.remove_prefix(1);
    double value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(value)) return {};
    return value;
}

std::optional<int> parseWhole(std::string_view text, int least, int most) {
    const auto number = parseNumber(text);
    return number && *number >= least && *number <= most ? std::optional(int(*number)) : std::nullopt;
}

std::string lower(std::string_view text) {
    std::string result(text);
    for (char& c : result)
        if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
    return result;
}

std::string replaced(std::string text, std::string_view what, std::string_view by) {
    for (size_t at = 0; (at = text.find(what, at)) != text.npos; at += by.size()) text.replace(at, what.size(), by);
    return text;
}

std::string inLines(std::string_view first, std::string_view second) {
    return std::string(first) + (first.empty() || second.empty() ? "" : "\n") + std::string(second);
}

std::string_view trimmed(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n\v\f";
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    return text.substr(0, text.find_last_not_of(blanks) + 1);
}

std::vector<std::string_view> split(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    for (size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1))
        parts.push_back(text.substr(0, end));
    parts.push_back(text);
    return parts;
}

std::string_view colorCodeAt(std::string_view text, size_t at) {
    const size_t length = text[at] == '^' ? 3 : text[at] == '%' ? 4 : 0;
    const std::string_view code = text.substr(at, length);
    return length && code.size() == length && std::ranges::all_of(code.substr(1), isDigit) ? code : std::string_view();
}
