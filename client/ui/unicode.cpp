#include "client/ui/unicode.h"
#include "client/base/characters.h"
#include "engine/types.h"
#include <charconv>
#include <cstdio>

UnicodeString UnicodeString::FromUTF8(std::string_view text) {
    UnicodeString escaped;
    for (size_t at = 0; at < text.size();) {
        const auto first = static_cast<unsigned char>(text[at]);
        const size_t length = first < 0x80 ? 1 : (first & 0xE0) == 0xC0 ? 2 : (first & 0xF0) == 0xE0 ? 3 : 0;
        if (length == 0 || at + length > text.size()) return {};
        char escape[8];
        std::snprintf(escape, sizeof escape, "\\u%04x", unsigned(codePoint(text.substr(at, length))));
        escaped.data += escape;
        at += length;
    }
    return escaped;
}

std::string UnicodeString::ToUTF8() const {
    std::string text;
    for (size_t at = 0; at < data.size();) {
        const bool isMarked = (data[at] == '\\' || data[at] == '%') && data.compare(at + 1, 1, "u") == 0;
        if (!isMarked) {
            text += data[at++];
            continue;
        }
        const std::string_view digits = std::string_view(data).substr(at + 2, 4);
        unsigned code = 0;
        const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), code, 16);
        if (error == std::errc() && end == digits.data() + digits.size()) {
            text += characterOf(code);
            at += 2 + digits.size();
        } else {
            text.append(data, at, 2);
            at += 2;
        }
    }
    return text;
}

namespace {

int positionIn(std::string_view text, int position) {
    if (position <= 0) position += int(text.size()) + 1;
    if (position < 1 || position > int(text.size())) throw ScriptError("bad index to string (out of range)");
    return position;
}

// The last position of the character that begins here, which may lie beyond a text that is cut short; 0 if none does.
int endOfCharacter(std::string_view text, int position) {
    position = positionIn(text, position);
    const auto first = static_cast<unsigned char>(text[position - 1]);
    if (first < 0x80) return position;
    if (first < 0xC2 || first > 0xF4) return 0;
    const int end = position + (first < 0xE0 ? 1 : first < 0xF0 ? 2 : 3);
    for (int i = position + 1; i <= std::min(end, int(text.size())); ++i)
        if ((text[i - 1] & 0xC0) != 0x80) return 0;
    return end;
}
}

std::string UTF8::Char(const std::vector<long>& codePoints) {
    std::string text;
    for (size_t i = 0; i < codePoints.size(); ++i) {
        if (codePoints[i] < 0 || codePoints[i] > 0x10FFFF)
            throw ScriptError("bad argument #" + std::to_string(i + 1) + " to char (out of range)");
        text += characterOf(char32_t(codePoints[i]));
    }
    return text;
}

std::vector<UTF8::Code> UTF8::Codes(std::string_view text) {
    std::vector<Code> codes;
    for (int at = 1; at <= int(text.size());) {
        const int end = endOfCharacter(text, at);
        if (!end) throw ScriptError("invalid UTF-8 code");
        codes.push_back({at, text.substr(at - 1, end - at + 1)});
        at = end + 1;
    }
    return codes;
}

int UTF8::Bytes(std::string_view character) {
    const int end = endOfCharacter(character, 1);
    return end ? end - 1 : 0;
}

std::vector<long> UTF8::Codepoint(std::string_view text, int i, std::optional<int> j) {
    std::vector<long> codes;
    const int last = positionIn(text, j.value_or(i));
    for (int at = positionIn(text, i);;) {
        const int end = endOfCharacter(text, at);
        if (!end || end > int(text.size())) throw ScriptError("invalid UTF-8 code");
        codes.push_back(long(codePoint(text.substr(at - 1, end - at + 1))));
        if (end >= last) return codes;
        at = end + 1;
    }
}

int UTF8::Len(std::string_view text, int i, int j) {
    if (text.empty()) return 0;
    const int last = positionIn(text, j);
    int count = 0;
    for (int at = positionIn(text, i);;) {
        const int end = endOfCharacter(text, at);
        if (!end) return -1;
        ++count;
        if (end >= last) return count;
        at = end + 1;
    }
}

std::optional<int> UTF8::Offset(std::string_view text, int n, std::optional<int> i) {
    int at = positionIn(text, i.value_or(n >= 0 ? 1 : int(text.size())));
    if (n == 0) {
        while (at >= 1 && !endOfCharacter(text, at)) --at;
        return at ? std::optional(at) : std::nullopt;
    }
    if (!endOfCharacter(text, at)) throw ScriptError("initial position is not beginning of a valid sequence");
    for (int left = std::abs(n); at >= 1 && at <= int(text.size()); at += n > 0 ? 1 : -1)
        if (endOfCharacter(text, at) && --left == 0) return at;
    return {};
}

std::string UTF8::Sub(std::string_view text, int i, std::optional<int> j) {
    if (i == 0 && j == 0) return {};
    i = std::max(i, 1);
    if (Len(text) < i) return {};
    const int start = *Offset(text, i);
    if (!j) return std::string(text.substr(start - 1));
    const auto last = *j < 0 ? Offset(text, *j, Offset(text, 0, -1)) : Offset(text, *j);
    if (!last) return *j < 0 ? std::string() : std::string(text.substr(start - 1));
    const int end = endOfCharacter(text, *last);
    return end < start ? std::string() : std::string(text.substr(start - 1, end - start + 1));
}

std::string UTF8::Force(std::string_view text) {
    std::string whole;
    for (int at = 1; at <= int(text.size());) {
        const int end = endOfCharacter(text, at);
        whole += end ? text.substr(at - 1, end - at + 1) : "\xEF\xBF\xBD";
        at = std::max(end, at) + 1;
    }
    return whole;
}
