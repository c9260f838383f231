/*
 * Small helpers around the engine: console commands, splitting and formatting text, dates, colours
 * and sorting. Each works on its arguments and hands back a new value, so hardly anything is
 * shared between calls. The exception is the console hook that runCmd sets, which lasts only as
 * long as the call.
 */
#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/base/outside.h"
#include "engine/clock.h"
#include "engine/console.h"
#include "engine/hooks.h"
#include <cmath>
#include <cstdio>
#include <ctime>

namespace {

constexpr const char* hookSet = "__uiManager";

// While it lives, nothing that the console prints is shown.
struct SilentConsole {
    SilentConsole() {
        add_hook("console", hookSet, [] { return 1; });
    }
    ~SilentConsole() { remove_hook("console", hookSet); }
};
}

void runCmd(std::string_view command, bool online, CmdEchoMode echo) {
    // Empty in the other modes, so the hook is set only on demand. It lives to the end of the
    // function and so covers the whole of run_cmd, even if that throws.
    std::optional<SilentConsole> silence;
    if (echo == CMD_ECHO_FORCE_DISABLED) silence.emplace();
    run_cmd(commandText(command) + (online ? "\n" : ""), online, echo != CMD_ECHO_ENABLED);
}

void show_dialog_box(int id, std::string_view msg, std::string_view data, bool network) {
    // A backslash and an n, as two characters in the message, become a real line break; `data` is
    // passed on as it is.
    open_dialog_box(id, replaced(std::string(msg), "\\n", "\n"), data, network);
}

void print(std::string_view text) { echo(oneLine(text)); }

std::string generate_uid() {
    constexpr char digits[] = "0123456789abcdef";
    // The form of a random UUID, version 4: the 4 stays, and y may only be 8, 9, a or b, hence 8
    // plus 0 to 3 below.
    std::string uid = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx";
    for (char& c : uid)
        if (c == 'x')
            c = digits[table::randomPlace(16)];
        else if (c == 'y')
            c = digits[8 + table::randomPlace(4)];
    return uid;
}

std::vector<std::string> explode(std::string_view text, std::string_view delimiter) {
    std::vector<std::string> parts;
    // An empty delimiter would be found everywhere, so the text stays in one piece.
    if (delimiter.empty()) return {std::string(text)};
    size_t end = text.size();
    // Splitting "a:::b" at "::" gives "a:" and "b", where a search from the left would give "a"
    // and ":b". The check of `end` keeps the subtraction from going below zero. Parts are gathered
    // last to first and reversed at the end.
    for (size_t at = text.rfind(delimiter); at != text.npos; // from the right, where delimiters overlap
         at = end < delimiter.size() ? text.npos : text.rfind(delimiter, end - delimiter.size())) {
        parts.emplace_back(text.substr(at + delimiter.size(), end - at - delimiter.size()));
        end = at;
    }
    parts.emplace_back(text.substr(0, end));
    return table::reverse(std::move(parts));
}

std::string stripColors(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i)
        if (const auto code = colorCodeAt(text, i); !code.empty())
            i += code.size() - 1;
        else
            plain += text[i];
    return plain;
}

// Only the first run of digits is formatted, and what stands around it stays. With two decimals
// "1234567.5" becomes "1,234,567.50".
std::string numberFormat(std::string_view number, int decimals) {
    std::string text(number);
    const auto digitsEnd = [&](size_t at) {
        return size_t(std::find_if_not(text.begin() + at, text.end(), isDigit) - text.begin());
    };
    const size_t first = std::ranges::find_if(text, isDigit) - text.begin(), end = digitsEnd(first);
    // No digit at all: both searches stop at the text's end.
    if (first == end) return text;
    if (decimals > 0) {
        const size_t fractionEnd = text.compare(end, 1, ".") == 0 ? digitsEnd(end + 1) : end;
        std::string fraction = text.substr(end, fractionEnd - end);
        // One place for the dot and the rest for the decimals, filled up with zeros or cut off,
        // not rounded: 1.999 with two becomes 1.99. Without a fraction the string is empty so far,
        // which is why the dot is set afterwards.
        fraction.resize(1 + decimals, '0');
        fraction[0] = '.';
        text.replace(end, fractionEnd - end, fraction);
    }
    // From the right, so a comma that is put in doesn't shift the places still to come. "1234"
    // gets one at 1, and "123" none, as 3 isn't more than 3.
    for (size_t at = end; at > first + 3;) text.insert(at -= 3, ",");
    return text;
}

std::string getTimeISO(std::optional<std::int64_t> timestamp, bool withTimezoneOffset) {
    const std::time_t time = timestamp.value_or(clock_date());
    std::tm local{};
    localtime_r(&time, &local);
    char text[40];
    std::strftime(text, sizeof text, "%Y-%m-%dT%H:%M:%S", &local);
    if (!withTimezoneOffset) return text;
    // The sign is dropped here and written separately below. An offset of -12600 seconds makes 210
    // minutes and gives "-03:30"; 7200 gives "+02", without the minutes.
    const long minutes = std::labs(local.tm_gmtoff) / 60;
    if (minutes == 0) return std::string(text) + "Z";
    char offset[16];
    std::snprintf(offset, sizeof offset, minutes % 60 ? "%c%02ld:%02ld" : "%c%02ld", local.tm_gmtoff < 0 ? '-' : '+',
                  minutes / 60, minutes % 60);
    return std::string(text) + offset;
}

Color get_color_from_hex(std::string_view hex) {
    if (hex.starts_with('#')) hex.remove_prefix(1);
    // More than six digits mean three for each channel. Divided by 256, "100" is exactly 1 in that
    // form, while "ff" in the short one comes just below it.
    const size_t width = hex.size() > 6 ? 3 : 2;
    double channels[3] = {};
    // A channel that the text is too short for stays 0.
    for (size_t i = 0; i < 3 && (i + 1) * width <= hex.size(); ++i)
        channels[i] = double(std::strtol(std::string(hex.substr(i * width, width)).c_str(), nullptr, 16)) / 256;
    return {channels[0], channels[1], channels[2], 1};
}
std::string get_hex_from_color(const Color& c) {
    char text[40];
    std::snprintf(text, sizeof text, "%02x%02x%02x", unsigned(c.r * 255), unsigned(c.g * 255), unsigned(c.b * 255));
    return text;
}
// The weights add up to 1000, so channels from 0 to 1 give a brightness from 0 to 1. Green counts
// most: alone it makes 0.587.
double get_color_contrast_ratio(const Color& c) { return (299 * c.r + 587 * c.g + 114 * c.b) / 1000; }

int table::compareSortValues(const SortValue& a, const SortValue& b, bool order, bool includeZeros) {
    if (a == b) return 0;
    // Asked before the order is, so zeros come last either way: 0, 2 and 5 sort to 2, 5, 0
    // ascending and to 5, 2, 0 descending.
    if (!includeZeros && a == SortValue(0.)) return 1;
    if (!includeZeros && b == SortValue(0.)) return -1;
    return (a < b) == (order == SORT_ASCENDING) ? -1 : 1;
}
// The upper bound keeps a random number of 1 from pointing past the last place. The count should
// be at least 1, as an empty list has no place to give.
size_t table::randomPlace(size_t count) { return std::min(size_t(random_number() * double(count)), count - 1); }
std::string table::implode(const std::vector<std::string>& list, std::string_view delimiter) {
    std::string text;
    for (const std::string& part : list) {
        if (!text.empty()) text += delimiter;
        text += part;
    }
    return text;
}
