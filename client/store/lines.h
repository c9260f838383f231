#pragma once
#include "client/base/text.h"
#include <cmath>
#include <string>
#include <string_view>

// Reads the values of a line one after the other. Each ends with a tab; what follows the last tab is none.
//
//     LineReader line(text);
//     line.skip() >> item.itemid >> item.itemname;
//     if (!line.ok) return {};
class LineReader {
    std::string_view rest;

public:
    bool ok = true; // false once a value was missing, or a number none

    explicit LineReader(std::string_view line) : rest(line) {}

    std::string_view next() {
        const size_t end = rest.find('\t');
        if (end == rest.npos) {
            ok = false;
            return {};
        }
        const std::string_view value = rest.substr(0, end);
        rest.remove_prefix(end + 1);
        return value;
    }
    LineReader& skip(int values = 1) {
        while (values--) next();
        return *this;
    }
    LineReader& operator>>(std::string& field) {
        field = next();
        return *this;
    }
    LineReader& operator>>(bool& field) {
        field = next() == "1";
        return *this;
    }
    LineReader& operator>>(double& field) {
        const auto number = parseNumber(next());
        ok = ok && number;
        field = number.value_or(0);
        return *this;
    }
    LineReader& operator>>(int& field) {
        double number = 0;
        *this >> number;
        ok = ok && std::abs(number) <= 2'000'000'000;
        field = ok ? int(number) : 0;
        return *this;
    }
};
