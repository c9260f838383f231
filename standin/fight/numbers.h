#pragma once
#include "client/base/text.h"
#include <algorithm>
#include <vector>

// The numbers of a line, between blanks or commas; `other` stands for what isn't one.
inline std::vector<double> numbersIn(std::string_view text, double other = 0) {
    std::vector<double> numbers;
    while (true) {
        const size_t from = text.find_first_not_of(" ,\t\r");
        if (from == text.npos) return numbers;
        const size_t to = std::min(text.find_first_of(" ,\t\r", from), text.size());
        numbers.push_back(numberOr(text.substr(from, to - from), other));
        text.remove_prefix(to);
    }
}
inline int toInt(double value) { return static_cast<int>(std::clamp(value, -1e9, 1e9)); }
