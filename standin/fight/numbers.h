#pragma once
#include "client/base/text.h"
#include <vector>

// The numbers of a line, between blanks or commas. What isn't one counts as 0.
inline std::vector<double> numbersIn(std::string_view text) {
    std::vector<double> numbers;
    while (true) {
        const size_t from = text.find_first_not_of(" ,\t\r");
        if (from == text.npos) return numbers;
        const size_t to = std::min(text.find_first_of(" ,\t\r", from), text.size());
        numbers.push_back(numberOr(text.substr(from, to - from), 0));
        text.remove_prefix(to);
    }
}
