#pragma once
#include "client/base/text.h"
#include "engine/types.h"
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

// What every screen needs now and then.

// Gives the console a command, or the server of the player's room. Line breaks and zero bytes within it are dropped:
// they would begin another one. By default the command isn't shown; the last mode also swallows what it prints.
enum CmdEchoMode { CMD_ECHO_DISABLED, CMD_ECHO_ENABLED, CMD_ECHO_FORCE_DISABLED };
void runCmd(std::string_view command, bool online = false, CmdEchoMode echo = CMD_ECHO_DISABLED);

// The engine's dialog box; "\n" written as two characters is a line break.
void show_dialog_box(int id, std::string_view msg, std::string_view data = {}, bool network = false);

void print(std::string_view text); // into the chat, as one line whatever others have written in it
inline void print(double value) { print(num(value)); }

std::string generate_uid();

// Texts.
std::vector<std::string> explode(std::string_view text, std::string_view delimiter); // empty parts stay
std::string stripColors(std::string_view text);                                      // without colour codes
// "1,234,567.50": decimals are cut, never rounded.
std::string numberFormat(std::string_view number, int decimals = 0);
inline std::string numberFormat(double number, int decimals = 0) { return numberFormat(num(number), decimals); }
// Local time, "2030-01-31T09:05:00", perhaps followed by "Z" or "+01".
std::string getTimeISO(std::optional<std::int64_t> timestamp = {}, bool withTimezoneOffset = false);

// Colours.
Color get_color_from_hex(std::string_view hex); // "ff8000"; nine digits give channels above 1, for glowing colours
std::string get_hex_from_color(const Color& color);
double get_color_contrast_ratio(const Color& color); // brightness: above 0.66 black text reads better than white

namespace math {
inline double round(double x) { return x < 0 ? std::ceil(x - 0.5) : std::floor(x + 0.5); }
inline double clamp(double x, double low, double high) { return std::min(std::max(x, low), high); }
}

// Lists.
template <class T, class List>
bool in_array(const T& needle, const List& haystack) {
    return std::ranges::find(haystack, needle) != std::ranges::end(haystack);
}

inline constexpr bool SORT_ASCENDING = false, SORT_DESCENDING = true;

namespace table {
using SortValue = std::variant<double, std::string>;

// A number, text or truth of an entry: `&Room::name`, or a function of it. Texts are compared without regard to case.
template <class T>
class SortKey {
    std::function<SortValue(const T&)> valueOf;

public:
    bool order;
    template <class F>
    SortKey(F f, bool order = SORT_ASCENDING)
        : valueOf([f](const T& item) -> SortValue {
              const auto& value = std::invoke(f, item);
              using V = std::decay_t<decltype(value)>;
              if constexpr (std::is_same_v<V, bool>)
                  return value ? 1. : -1.;
              else if constexpr (std::is_arithmetic_v<V>)
                  return double(value);
              else
                  return lower(value);
          }),
          order(order) {}
    SortValue operator()(const T& item) const { return valueOf(item); }
};

// Below, at or above 0: how a stands to b. A 0 comes last in either order, unless zeros are included.
int compareSortValues(const SortValue& a, const SortValue& b, bool order, bool includeZeros);

// The entries in a new order. The last key counts most; those that are equal in all keys stay as they were.
//     table::qsort(friends, {{&Friend::username}, {&Friend::online, SORT_DESCENDING}})
template <class T>
std::vector<T> qsort(const std::vector<T>& list, const std::vector<SortKey<std::type_identity_t<T>>>& keys,
                     bool includeZeros = false) {
    struct Entry {
        size_t place;
        std::vector<SortValue> values;
    };
    std::vector<Entry> entries;
    for (size_t i = 0; i < list.size(); ++i) {
        entries.push_back({i, {}});
        for (const auto& key : keys) entries.back().values.push_back(key(list[i]));
    }
    std::ranges::stable_sort(entries, [&](const Entry& a, const Entry& b) {
        for (size_t k = keys.size(); k-- > 0;)
            if (const int c = compareSortValues(a.values[k], b.values[k], keys[k].order, includeZeros)) return c < 0;
        return false;
    });
    std::vector<T> sorted;
    for (const Entry& entry : entries) sorted.push_back(list[entry.place]);
    return sorted;
}

template <class T>
std::vector<T> reverse(std::vector<T> list) {
    std::ranges::reverse(list);
    return list;
}
size_t randomPlace(size_t count); // 0 to count - 1
template <class T>
std::vector<T> shuffle(std::vector<T> list) {
    for (size_t i = list.size(); i > 1; --i) std::swap(list[i - 1], list[randomPlace(i)]);
    return list;
}
// Empty texts at the start leave no delimiter behind, so that a tag can be appended to nothing.
std::string implode(const std::vector<std::string>& list, std::string_view delimiter);
}
